namespace QuillfenVR;

// Looking at one's wrist.
public partial class DesktopPlayer
{
    private float showWristUntil = float.NegativeInfinity;

    private bool WantsToSeeWrist => controls.readWatch.IsDown || Time.Now < showWristUntil;

    /// <summary>Lifts the hand with the watch before the player's eyes, if it is free.</summary>
    public void ShowWrist(float seconds) => showWristUntil = Time.Now + seconds;

    /// <summary>The forearm lies across the view, with the back of the hand towards the eyes. False for a hand that has other things to do.</summary>
    private bool LiftWrist(DesktopHand hand, float seconds)
    {
        if (!WantsToSeeWrist || hand.Held != null || Player is not { } player || player.WatchHandedness != hand.Side) return false;

        float inwards = -hand.SideSign;
        var position = new Vector3(0.13f * inwards, 0f, 0.36f);
        var rotation = Quaternion.LookRotation(new Vector3(inwards, 0.12f, 0.1f), new Vector3(0f, 0.35f, -1f));
        hand.Follow(Eyes + (HeadRotation * position), HeadRotation * rotation, seconds);
        return true;
    }

    private PlayerPropertyItem Player => rig.Head != null && rig.Head.WorldItem != null ? rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>() : null;
}
