using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A fist draws back before what it could hit. It punches when it is used, and when the mouse gets there fast.</summary>
internal sealed class Punching(DesktopPlayer player)
{
    private const float DrawnBack = 0.22f, Through = 0.2f, KnucklesOverTable = 0.03f; // metres
    private const float LongestBlow = 0.4f; // seconds
    private const float PunchFrom = 2.5f; // half pictures a second

    private float struckAt = float.NegativeInfinity;
    private Vector3 mark; // in the play space

    /// <summary>False for what isn't a fist, and for one that is only to be put down.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, Quaternion carried, float seconds)
    {
        if (hand.Held.Get<IWorksAtTip>() is not { Punches: true } fist) return false;

        var shoulder = player.Shoulder(hand);
        bool reaches = aim.Touches
            && player.Posture.CanReach(shoulder, aim.Hit.Point), isBeforeThing = reaches
            && (IsLoose(aim.Hit.Body) || ItemAt(aim.Hit) != null);
        bool strikes = Time.RealNow < struckAt + LongestBlow;
        if (!strikes && (player.Controls.use.WentDown || (isBeforeThing && player.View.Speed.Length > PunchFrom)))
            (strikes, struckAt, mark) = (true, Time.RealNow, reaches ? aim.Hit.Point : aim.Eye + (aim.Way * Reach));
        if (!strikes && !isBeforeThing) return false;

        var goal = strikes ? mark : aim.Hit.Point;
        player.Posture.LeanTowards(shoulder, goal);
        // What lies on a table is hit from beside: a blow from above would only press it down.
        var way = (goal - shoulder).Normalized;
        if (way.y < 0f) (way, goal.y) = (MathUtils.SetY(way, 0f).Normalized, goal.y + KnucklesOverTable);
        var palm = hand.Interaction.Transform;
        var rotation = Quaternion.FromTo(carried * palm.ToLocalDirection(fist.Tip.direction), way) * carried;
        var position = goal + (way * (strikes ? Through : -DrawnBack)) - (rotation * palm.ToLocalPoint(fist.Tip.origin));
        if (strikes && Vector3.Distance(hand.Position, position) < Arrived) struckAt = float.NegativeInfinity;
        if (!strikes) position.y += LiftToTurn(Quaternion.Angle(hand.Rotation, rotation));
        hand.Follow(strikes ? position : hand.PastThings(position), rotation, seconds, strikes ? float.PositiveInfinity : 2f * CalmHand);
        return true;
    }
}
