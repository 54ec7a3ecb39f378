using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

// Where the thing was, or where it comes from.
internal sealed partial class PlaceFinder
{
    private const float ClearlyNearer = 0.8f;

    /// <summary>A thing that is let go over its place, or with the mouse where it was, is to lie there again as it lay.</summary>
    public Aim? Back(in Aim aim, PhysicsItem held)
    {
        bool isRestInReach = Taken.Rest is var (item, _, _) && Reaches(item);
        if (!(isRestInReach && IsMeantToRest(aim)) && !GoingBack.IsMeantBack(aim, held)) return null;
        if (Taken.Slot is var (slot, _) && !GoingBack.FindsRoomIn(slot)) return null;
        if (isRestInReach && Taken.IsRestTaken(held)) return null;

        return isRestInReach ? aim with { Way = Taken.Rest.Value.Way } : aim with { Touches = true, Hit = Taken.Place.Value.Ground };
    }

    /// <summary>Where it lay is nearer than the makeshift place: on the ground there, to what the pointer is on; else to the line of sight, which goes on past it.</summary>
    private Aim? BackInstead(in Aim aim, PhysicsItem held, in Aim makeshift)
    {
        if (Taken.Rest is not var (item, turn, way) || !Reaches(item)) return null;

        var (lay, pointed) = (item + (turn * held.LocalBounds.center), aim.Hit.Point);
        bool isOnGround = aim.Touches && Vector3.Distance(pointed, lay) < WidestPlace && MathF.Abs(lay.y - SizeOf(held, turn).y - pointed.y) < Arrived;
        var (from, along, most) = isOnGround ? (pointed, Vector3.Up, 1f) : (aim.Eye, aim.Way, ClearlyNearer);
        var there = inSight is var (laid, _) ? player.Origin.ToLocalPoint(laid) : makeshift.Hit.Point + (Vector3.Up * Room.SizeThere(held).y);
        bool isNearer = makeshift.Touches && Off(lay) < most * Off(there);
        bool isBehindEdge = makeshift.Touches && makeshift.Hit.Point.y < lay.y - SizeOf(held, turn).y - HighestStep && Taken.PassesRest(aim); // as behind a narrow rim
        if (!isNearer && !isBehindEdge && (isOnGround || !Taken.PassesLowerHalfOfRest(aim))) return null;

        bool isTaken = Taken.IsRestTaken(held);
        if (isTaken && there.y > RoomFinder.LowestTable && Hand.TakenFrom is not { Among.Length: > 0 }) return null; // it would fall off what stands there now

        if (!isTaken) Decided = nameof(Back); // else it comes to lie on what has slid there, as in a heap
        (StepsCloser, inSight) = (false, null);
        return aim with { Way = way };

        float Off(Vector3 place) => Vector3.ProjectOnPlane(place - from, along).Length;
    }

    /// <summary>Where it lay is all that is there, as the fork of a fishing rod: beside it, the rod would fall into the river.
    /// And what a host doesn't want lies again where the player sees it lie.</summary>
    private bool IsMeantToRest(in Aim aim) =>
        (Receiver == null && Taken.LeadsToRest(aim))
        || (Taken.IsStill && !Hand.IsSelfie)
        || (Taken.Place is null && Taken.PassesRest(aim))
        || (IsHeldOut(aim) && Room.IsWellInSight(Taken.Rest.Value.Item));

    private Aim? AmongOthers(in Aim aim, PhysicsItem held)
    {
        if (player.Slots.FindRoom(aim, held) is not var (slot, room)) return null;

        var hit = aim.Hit;
        (hit.Point, hit.Normal) = (player.Origin.ToLocalPoint(room), Vector3.Up);
        bool isInReach = Reaches(hit.Point);
        if (!isInReach && !player.Posture.IsStepAway(player.Shoulder(Hand), hit.Point)) return null;

        (StepsCloser, Bed) = (!isInReach, (slot, room));
        return aim with { Way = (hit.Point - aim.Eye).Normalized, Hit = hit };
    }

    /// <summary>Whoever lets go of a stick over a xylophone, or of a crystal at the stone it touches, is done with it.</summary>
    private Aim? BackFromTapping(in Aim aim, PhysicsItem held) =>
        aim.Hit.Collider.GetAbove<TappedInTurn>() is null ? null : GoingBack.WhereTaken(aim) ?? GoingBack.OntoItsHolder(aim);

    /// <summary>Whoever has poured batter onto a griddle is done with the bottle, which would stand on the pancake, and a watering can
    /// would take root among the flowers. A glass has it beside it. A mug may stand in a sink, but a drink maker would grind it.</summary>
    private Aim? BackFromPouring(in Aim aim, PhysicsItem held)
    {
        bool isMeant = player.Pouring.IsMeant;
        if (player.Pouring.Glass || (player.Pouring.IsOverDrain && !isMeant) || !player.Pouring.IsWherePoured(aim)) return null;

        var onto = aim.Hit.Collider.GetAbove<AttachItem>();
        if (onto is null && !isMeant && !IsThing(aim.Hit)) return null;

        while (onto is { HasParent: true }) onto = onto.ParentItem; // a grown blossom hangs on its stem, and that in the bed
        return GoingBack.WhereTaken(aim) ?? GoingBack.OntoItsHolder(aim) ?? InSight(aim, onto);
    }

    public Aim? BackFromCrowd(in Aim aim, PhysicsItem held) => aim.Touches && player.Placing.IsCrowded && !IsHeldBack(aim, held) ? BackAgain(aim) : null;

    /// <summary>And what was brought from afar, to the nearest table with room for it.</summary>
    public Aim? BackAgain(in Aim aim) => GoingBack.WhereTaken(aim) ?? GoingBack.OntoItsHolder(aim) ?? GoingBack.OntoItsFork(aim) ?? InSight(aim);
}
