using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What cracks as easily as an egg is knocked on whatever it is held over, with "use".</summary>
internal sealed class Knocking(DesktopPlayer player)
{
    private const float Raised = 0.15f, Through = 0.1f, Deepest = 0.3f; // metres
    private const float FastKnock = 2.5f; // metres a second
    private const float LongestKnock = 0.7f, Up = 0.3f; // seconds

    private Vector3 over;
    private float endsAt = float.NegativeInfinity, depth;
    private bool comesDown;

    public bool Lead(DesktopHand hand, float seconds)
    {
        if (!CracksInHand(hand.Held)) return false;
        if (Time.RealNow > endsAt)
        {
            if (!player.Controls.use.WentDown) return false;

            player.Travelling.TakeOffShelf(hand.Held); // out of its cup
            (over, endsAt, comesDown) = (hand.Position, Time.RealNow + LongestKnock, false);
            depth = Through + (player.FindSurface(player.MiddleOf(hand.Held.PhysicsItem), Vector3.Down, out var below, Deepest) ? below.Distance : 0f);
        }
        var raised = over + (Vector3.Up * Raised);
        comesDown |= Vector3.Distance(hand.Position, raised) < Arrived && Time.RealNow > endsAt - LongestKnock + Up;
        hand.Follow(comesDown ? over + (Vector3.Down * depth) : raised, hand.Rotation, seconds, FastKnock);
        return true;
    }

    /// <summary>Once it is cracked, the emptied hand goes up again, through what has come into the pan.</summary>
    public bool DrawBack(DesktopHand hand, in Aim aim, float seconds)
    {
        if (Time.RealNow > endsAt) return false;

        if (comesDown) hand.Place(hand.Position, hand.Rotation); // at once
        comesDown = false;
        hand.Guide.IsSoft = true;
        hand.Follow(over + (Vector3.Up * Raised), hand.Rotation, seconds, FastKnock);
        return true;
    }
}
