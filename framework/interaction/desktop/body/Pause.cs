using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Something hangs before the player's face, as the options or the open backpack. Who would walk into it stands still.</summary>
internal sealed class Pause(DesktopPlayer player)
{
    private float begunAt;

    public bool IsOn { get; private set; }

    /// <summary>What hangs there is read, before the mouse is moved.</summary>
    public bool IsReading => IsOn && player.View.LastPush < begunAt;

    /// <summary>What was in the hand that points waits in the other one.</summary>
    public bool HasFreedHand { get; private set; }

    /// <summary>What the hand that points holds aside, since both were full before the options came.</summary>
    public GrabbableItem Waiting { get; private set; }

    /// <summary>The options want a free hand: what the player holds waits aside meanwhile, and is back in the hand that points once they are gone.</summary>
    public bool IsAtOptions
    {
        get;
        set
        {
            if (field == value || !player.IsPlaying) return;

            field = value;
            var (hand, other) = (player.Hand, player.OtherHand);
            bool changes = value ? hand.Held != null && other.Held == null : HasFreedHand && hand.Held == null && other.Held != null;
            if (changes)
            {
                player.SwitchHands();
                player.OtherHand.StaysInPlace = false;
            }
            HasFreedHand = changes && value;
            Waiting = value && !changes ? player.Hand.Held : null;
        }
    }

    /// <summary>The hands leave a wheel behind what hangs there and come from below, or they would push its
    /// buttons on the way; and a mouse button that was down before presses none.</summary>
    public void Set(bool isOn)
    {
        if (isOn == IsOn) return;

        IsOn = isOn; // first: whoever loses a hand now can tell that it comes back
        if (isOn)
        {
            if (player.IsPlaying) LeaveAll();
            player.View.Remember();
        }
        else if (player.IsPlaying) player.Pairs.GoOn();
    }

    private void LeaveAll()
    {
        (player.Clicks.IsRelieved, begunAt) = (player.Controls.grab.IsDown, Time.RealNow);
        player.Pairs.Rest();
        foreach (var hand in player.Hands)
        {
            if (hand.Held != null && IsTethered(hand.Held)) hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
            if (hand.Held == null) hand.Jump(player.HeadPosition + (player.Heading * hand.Rest), hand.Rotation);
        }
    }
}
