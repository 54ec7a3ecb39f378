namespace QuillfenVR;

// Who uses the other hand while one holds a rod.
public partial class DesktopPlayer
{
    private const float UprightRod = 78f, LeaningRod = 45f, AcrossTheView = -38f; // degrees

    // From the eyes, for a right hand.
    private static readonly Vector3 AtHip = new(0.42f, -0.55f, 0.2f);

    /// <summary>The rod stands at the player's side, out of the way; with a catch, it leans over, so that the other hand can take that. False for anything else.</summary>
    private bool HoldRod(DesktopHand hand, float seconds)
    {
        if (hand.Held.Get<ICastsFar>() is not { } rod) return false;

        var turn = rod.HasCatch ? Quaternion.Euler(-LeaningRod, AcrossTheView * hand.SideSign, 0f) : Quaternion.Euler(-UprightRod, 0f, 0f);
        hand.Follow(HeadPosition + (Heading * hand.OnItsSide(AtHip)), Heading * turn, seconds, CalmHand);
        return true;
    }
}
