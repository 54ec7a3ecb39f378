using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

// Where the thing was, or where it comes from.
internal sealed partial class PuttingDown
{
    private const float NearItsPlace = 0.15f; // metres
    private const float ClearlyNearer = 0.8f;

    /// <summary>A thing that is let go over its place, or with the mouse where it was, is to lie there again as it lay.</summary>
    private Aim? Back(in Aim aim, PhysicsItem held)
    {
        bool isRestInReach = Taken.Rest is var (item, _, _) && Reaches(item);
        if (!(isRestInReach && IsMeantToRest(aim)) && !IsMeantBack(aim, held)) return null;
        if (Taken.Slot is var (slot, _) && !FindsRoomIn(slot)) return null;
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
        var there = inSight is var (laid, _, _) ? player.Origin.ToLocalPoint(laid) : makeshift.Hit.Point + (Vector3.Up * Room.SizeThere(held).y);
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

    /// <summary>Whoever takes a sip means the glass to stand where it stood. So does who bent or took a step to
    /// a table for it, and lets go over the floor, or over its place again.</summary>
    private bool IsMeantBack(in Aim aim, PhysicsItem held)
    {
        if (Taken.Place is not var (ground, item, _)) return false;
        if (Vector3.Distance(player.Origin.ToLocalPoint(Hand.Held.Transform.Position), item) <= Taken.NotOnItsPlace) return false; // it is still there

        bool isFar = ground.Point.y > KneeHeight && !Reaches(ground.Point);
        if (Taken.IsUnmoved(aim)) return Taken.WasAtFace || isFar;

        return aim.Touches
            && !IsStick(held.LocalBounds.Size)
            && Vector3.Distance(aim.Hit.Point, ground.Point) < NearItsPlace
            && (isFar || !Room.StandsOn(ground.Point + (Vector3.Up * ThickestTop), ground, Room.SizeThere(held), SmallItem));
    }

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

    /// <summary>Whoever lets go over the gap that a thing left among others means it to be there again, though the
    /// pointer is on one of them. A stick out of a holder stands nowhere else, unless there is a new one.</summary>
    private Aim? BackIntoItsSlot(in Aim aim, PhysicsItem held)
    {
        if (Taken.Slot is not var (slot, middle) || held.Get<AttachItem>() is not { } item || Slots.FindPointFor(slot, item, isBack: true) is null) return null;

        var size = held.LocalBounds.extents;
        float longest = size.Largest;
        bool stood = middle.z > longest / 2f; // and didn't lie there, as a fish on a scale
        bool isFree = slot.IsFreeToBeParent; // else whoever lets go near it may mean the thing to stand beside the new one
        bool isMeant = IsAtGap(aim, slot, middle, isFree ? longest : MathF.Min(longest, NearItsPlace))
            || (isFree && IsStick(size) && stood && slot.Transform.Forward.y > MostlyUp && !(aim.Touches && Greeting.IsHost(aim.Hit)));
        var place = PlaceIn(slot, middle);
        bool isStepAway = IsAtGap(aim, slot, middle, NearItsPlace) && player.Posture.FindLacking(player.Shoulder(Hand), place) < MostStooping;
        return isMeant && (isStepAway || Reaches(place)) && FindsRoomIn(slot) ? Towards(slot, aim) : null;
    }

    /// <summary>A slice that lay on the counter belongs onto a pile of slices as much as one that has just come from there.</summary>
    private Aim? OntoItsPile(in Aim aim, PhysicsItem held)
    {
        if (!aim.Touches || held.Get<AttachItem>() is not { HasChildren: false } item || Slots.FindPile(aim.Hit, item) is not { } pile) return null;
        if (!Reaches(PlaceOf(pile)) || !pile.MakeRoomFor(item)) return null;

        Taken.ComeFrom(pile);
        return Towards(pile, aim);
    }

    /// <summary>Whoever lets go of a ticket over its machine doesn't mean it to stand there as if nobody had pulled it.</summary>
    private Aim? BesideItsGiver(in Aim aim, PhysicsItem held)
    {
        if (Taken.Slot is not var (slot, middle) || Taken.Giver.Alive is not { } giver) return null;

        bool isOverIt = IsAtGap(aim, slot, middle, held.LocalBounds.Size.Largest) || (aim.Touches && aim.Hit.Transform.IsBelow(giver.Transform));
        return isOverIt ? Room.FindBeside(giver.PhysicsItem, aim, player.Heading * Vector3.Back) : null;
    }

    private Vector3 PlaceIn(AttachPoint slot, Vector3 middle) => player.Origin.ToLocalPoint(slot.Transform.ToWorldPoint(middle));

    /// <summary>The pointer is where the thing was in its slot.</summary>
    private bool IsAtGap(in Aim aim, AttachPoint slot, Vector3 middle, float size) =>
        Vector3.ProjectOnPlane(PlaceIn(slot, middle) - aim.Eye, aim.Way).Length < size;

    /// <summary>Whoever lets go of a stick over a xylophone, or of a crystal at the stone it touches, is done with it.</summary>
    private Aim? BackFromTapping(in Aim aim, PhysicsItem held) =>
        aim.Hit.Collider.GetAbove<TappedInTurn>() is null ? null : WhereTaken(aim) ?? OntoItsHolder(aim);

    /// <summary>Whoever has poured batter onto a griddle is done with the bottle, which would stand on the pancake, and a watering can
    /// would take root among the flowers. A glass has it beside it. A mug may stand in a sink, but a drink maker would grind it.</summary>
    private Aim? BackFromPouring(in Aim aim, PhysicsItem held)
    {
        bool isMeant = player.Pouring.IsMeant;
        if (player.Pouring.Glass || (player.Pouring.IsOverDrain && !isMeant) || !player.Pouring.IsWherePoured(aim)) return null;

        var onto = aim.Hit.Collider.GetAbove<AttachItem>();
        if (onto is null && !isMeant && !IsThing(aim.Hit)) return null;

        while (onto is { HasParent: true }) onto = onto.ParentItem; // a grown blossom hangs on its stem, and that in the bed
        return WhereTaken(aim) ?? OntoItsHolder(aim) ?? InSight(aim, onto);
    }

    private Aim? BackFromCrowd(in Aim aim, PhysicsItem held) => aim.Touches && player.Placing.IsCrowded && !IsHeldBack(aim, held) ? BackAgain(aim) : null;

    /// <summary>And what was brought from afar, to the nearest table with room for it.</summary>
    private Aim? BackAgain(in Aim aim) => WhereTaken(aim) ?? OntoItsHolder(aim) ?? OntoItsFork(aim) ?? InSight(aim);

    /// <summary>What lay on its ends only, as a fishing rod, has no ground there.</summary>
    private Aim? OntoItsFork(in Aim aim) =>
        Taken.Place is null && Hand.TakenFrom is not null && Taken.Rest is var (item, _, way) && Reaches(item) ? aim with { Way = way } : null;

    /// <summary>What has no room anywhere near the pointer goes back, and not to the floor.</summary>
    private Aim? WhereTaken(in Aim aim)
    {
        if (Taken.Place is not var (ground, _, _)
            || player.Posture.FindLacking(player.Shoulder(Hand), ground.Point) > MostKneeling)
        {
            return null;
        }

        var there = aim with { Touches = true, Hit = ground };
        if (!Reaches(ground.Point)) return there;

        // Among its neighbours there is just the room that it had.
        return Room.Find(ground.Point, 0f, there) ?? (Taken.Rest is var (_, _, way) ? there with { Way = way } : there);
    }

    /// <summary>Back into its slot, as a hat that has no room beside its stand.</summary>
    private Aim? OntoItsHolder(in Aim aim) =>
        Receiver == null && Taken.Slot is var (slot, middle) && slot.IsActive && Reaches(PlaceOf(slot)) && !IsCovered(slot, middle) && FindsRoomIn(slot)
            ? Towards(slot, aim) : null;

    /// <summary>Whichever rule found no other room.</summary>
    private bool LeadsToHolder(in Aim place) => !place.Touches && Taken.Slot is var (slot, _) && Towards(slot, place).Way == place.Way;

    private bool FindsRoomIn(AttachPoint slot) => Hand.Held.WorldItem.GetPropertyItem<AttachItem>() is { } item && slot.MakeRoomFor(item);

    /// <summary>What has come to lie there since, as a banana on the can whose lid it was, would be thrown off.</summary>
    private bool IsCovered(AttachPoint slot, Vector3 middle)
    {
        if (Hand.Held.Get<AttachItem>() is not { } item || Slots.FindPointFor(slot, item) is not { } point) return false;

        var turn = Quaternion.FromTo(point.Transform.Forward, -slot.Transform.Forward) * item.Transform.Rotation;
        int count = Physics.OverlapBox(slot.Transform.ToWorldPoint(middle), item.PhysicsItem.LocalBounds.extents * Slim, turn, aroundPointer, Touchable);
        var holder = slot.GetAbove<Body>();
        for (int i = 0; i < count; i++)
            if (IsLoose(aroundPointer[i].Body) && aroundPointer[i].Body != holder && !player.IsHeld(aroundPointer[i])) return true;
        return false;
    }

    /// <summary>Beside its slot, which is full again, as a coin off a pile that has grown.</summary>
    private Aim? BesideItsPile(in Aim aim) =>
        Taken.Slot is var (slot, _) && Room.FindTable(PlaceOf(slot) + (Vector3.Up * ThickestTop)) is { } table && Reaches(table.Point)
            ? Room.Find(table.Point, 0f, aim with { Hit = table }) : null;
}
