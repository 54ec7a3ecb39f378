using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A fist draws back before what it could hit. It punches when it is used, and when the mouse gets there fast.</summary>
internal sealed class Punching(DesktopPlayer player)
{
    private const float DrawnBack = 0.22f, Through = 0.2f, KnucklesOverTable = 0.03f, OffMark = 0.05f; // metres
    private const float LongestBlow = 0.4f; // seconds
    private const float PunchFrom = 2.5f; // half pictures a second
    private const float SecondsToGetThere = 1.5f;

    private float struckAt = float.NegativeInfinity, cameDownAt = float.NegativeInfinity, swungAt = float.NegativeInfinity;
    private (Vector3 Place, bool IsFromAbove) mark; // in the play space
    private PickupableItem struck;

    /// <summary>False for what isn't a fist, and for one that is only to be put down.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, Quaternion carried, float seconds)
    {
        if (hand.Held.Get<IWorksAtTip>() is not { Punches: true } fist) return false;

        var shoulder = player.Shoulder(hand);
        bool reaches = aim.Touches && player.Posture.CanReach(shoulder, aim.Hit.Point);
        bool strikes = Time.RealNow < struckAt + LongestBlow;
        var thing = reaches ? aim.Hit.Collider.GetAbove<PickupableItem>() : null;
        bool isBeforeThing = fist.Pierces
            ? thing != null && !fist.HasDone(thing.Rigidbody)
            : reaches && (IsLoose(aim.Hit.Body) || ItemAt(aim.Hit) != null);
        (Vector3 Place, bool IsFromAbove) seen = reaches ? FindMark(fist, aim.Hit, thing, isBeforeThing) : (aim.Eye + (aim.Way * Reach), false);
        var tip = player.Origin.ToLocalPoint(fist.Tip.origin);
        float speed = player.View.Speed.Length;
        if (speed > PunchFrom) swungAt = Time.RealNow;
        bool isAtPost = reaches && !seen.IsFromAbove && !IsLoose(aim.Hit.Body);
        // A fist hits whatever it meets. What comes down onto one thing past others means the one where the pointer stops.
        bool isSwung = fist.Pierces
            ? speed < MovedOnPurpose && Time.RealNow < swungAt + SecondsToGetThere && (isAtPost ? Vector3.Distance(tip, seen.Place) < DrawnBack + OffMark : IsOver(seen.Place))
            : speed > PunchFrom;
        if (!strikes && (player.Controls.use.WentDown || (isBeforeThing && isSwung)))
            (strikes, struckAt, swungAt, mark, struck) = (true, Time.RealNow, float.NegativeInfinity, seen, thing);
        if (strikes && mark.IsFromAbove) cameDownAt = Time.RealNow;
        // On its way elsewhere it would sweep off what it hit.
        bool rises = !strikes && !isBeforeThing && Time.RealNow < cameDownAt + LongestBlow && tip.y < mark.Place.y + OffMark;
        if (!strikes && !rises && !isBeforeThing) return false;

        hand.Guide.IsStriking = strikes;
        if ((strikes || rises) && struck.Alive is { Rigidbody: { } body }) hand.Guide.Pointed = body; // the pointer may be past it already
        var (goal, isFromAbove) = strikes || rises ? mark : seen;
        player.Posture.LeanTowards(shoulder, goal);
        // What lies on a table is hit from beside: a fist from above would only press it down.
        var way = (goal - shoulder).Normalized;
        if (isFromAbove) way = (MathUtils.SetY(way, 0f).Normalized + Vector3.Down).Normalized;
        else if (way.y < 0f) (way, goal.y) = (MathUtils.SetY(way, 0f).Normalized, goal.y + KnucklesOverTable);
        var blow = isFromAbove ? Vector3.Down : way;
        var palm = hand.Interaction.Transform;
        var rotation = Quaternion.FromTo(carried * palm.ToLocalDirection(fist.Tip.direction), way) * carried;
        bool isBefore = isFromAbove && !IsOver(goal);
        var position = goal + (blow * (strikes && !isBefore ? Through : -DrawnBack)) - (rotation * palm.ToLocalPoint(fist.Tip.origin));
        bool isDone = Vector3.Distance(hand.Position, position) < Arrived || (isFromAbove && tip.y < goal.y + Clearance);
        if (strikes && !isBefore && isDone) struckAt = float.NegativeInfinity;
        if (!strikes) position.y += LiftToTurn(Quaternion.Angle(hand.Rotation, rotation));
        if (!strikes || isBefore) position = isFromAbove ? hand.UpThenAcross(position) : hand.PastThings(position);
        hand.Follow(position, rotation, seconds, strikes ? float.PositiveInfinity : 2f * CalmHand);
        return true;

        bool IsOver(Vector3 place) => MathUtils.SetY(tip - place, 0f).Length <= OffMark;
    }

    /// <summary>Where a blow lands, and whether it comes down there. Over a bare table that is in the air, or it would sweep off what lies around.</summary>
    private (Vector3 Place, bool IsFromAbove) FindMark(IWorksAtTip fist, in RayHit hit, PickupableItem thing, bool isBeforeThing)
    {
        if (!fist.Pierces) return (hit.Point, false);
        if (hit.Point.y > EyeHeight - (2f * DrawnBack) && !IsLoose(hit.Body)) return (hit.Point, false); // at a post, so high up that what comes from above would leave the picture
        if (player.FindTop(thing, out var top)) return (top.Point, true);

        bool isLevel = hit.Normal.y > MostlyUp;
        return (isLevel && !isBeforeThing ? hit.Point + (Vector3.Up * SmallItem) : hit.Point, isLevel);
    }
}
