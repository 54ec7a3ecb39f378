using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

// Where the player sees the thing again, wherever they pointed.
internal sealed partial class PlaceFinder
{
    /// <summary>Whoever lets go before having led the pointer anywhere means nothing that happens to be ahead, unless that is a table with room for it.
    /// And what a host doesn't want is to lie at hand again.</summary>
    private Aim? WhereSeen(in Aim aim, PhysicsItem held)
    {
        if (player.Travelling.HasPointed ? !IsHeldOut(aim) : !Falls) return null;

        bool isOverTable = aim.Touches
            && aim.Hit.Point.y > RoomFinder.LowestTable
            && Reaches(aim.Hit.Point)
            && Room.IsFree(aim.Hit.Point + (Vector3.Up * Clearance), held, Room.Turn, null, SmallItem, out _);
        if (isOverTable) return null;

        return (player.Travelling.HasPointed && LiesOnCounter(held)) || LiesInView(held) ? aim : InSight(aim);
    }

    /// <summary>To a host, who doesn't want it.</summary>
    private bool IsHeldOut(in Aim aim) =>
        !(aim.Touches && Reaches(aim.Hit.Point))
        && player.Greeting.FindHostBefore(aim) is { } host
        && host.GetBelow<ITakesGifts>()?.Wants(Hand.Held.WorldItem) != true
        && IsDropped;

    /// <summary>Where one press takes it again; also what is too large for the tables there, as a sun hat.</summary>
    private bool LiesAtHand(PhysicsItem held)
    {
        inSight = AtHand(held, inPicture: true) ?? AtHand(held, inPicture: false);
        return inSight is not null;
    }

    /// <summary>In a crate on it, rather than on the ground before it.</summary>
    private bool LiesOnCounter(PhysicsItem held)
    {
        var turn = UprightTurn(held);
        inSight = AtHand(held, inPicture: true)
            ?? (Room.FindAtHand(held, turn, inPicture: false, onTable: true, forLater: true) is { Point: var ground } ? LaidOn(ground, held, turn) : null);
        return inSight is not null;
    }

    /// <summary>At hand, or where whoever comes back would find it.</summary>
    private bool LiesInView(PhysicsItem held)
    {
        if (!LiesAtHand(held)) inSight = player.FindPlaceToLeave(Hand.Interaction);
        return inSight is not null;
    }

    /// <summary>In the picture, or where a nod shows it.</summary>
    private (Vector3, Quaternion)? AtHand(PhysicsItem held, bool inPicture)
    {
        var turn = UprightTurn(held);
        return Room.FindAtHand(held, turn, inPicture) is { Point: var ground } ? LaidOn(ground, held, turn) : null;
    }

    private Quaternion UprightTurn(PhysicsItem held) => Leaving.Upright(held, LaidOpen(held, player.Origin.Rotation.Inverse * held.Transform.Rotation, player.Heading));

    private (Vector3, Quaternion) LaidOn(Vector3 ground, PhysicsItem held, Quaternion turn)
    {
        var middle = ground + (Vector3.Up * (SizeOf(held, turn).y + RoomFinder.LowestRim));
        return (player.Origin.ToWorldPoint(middle - (turn * held.LocalBounds.center)), player.Origin.Rotation * turn);
    }

    /// <param name="but">Not on this.</param>
    private Aim? InSight(in Aim aim, AttachItem but = null)
    {
        var room = Room.FindInSight(aim, but);
        StepsCloser |= room is { Hit.Point: var place } && !Reaches(place);
        return room;
    }
}
