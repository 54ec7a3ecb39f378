using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

internal sealed partial class PuttingDown
{
    private const float NearItsPlace = 0.15f, ThickestTop = 0.08f, HighestLip = 0.04f, TallestCabinet = 0.5f, WidestPlace = 0.3f; // metres
    private const float SteepestSlope = 0.25f, SlightestSlope = 0.8f; // a wall is steeper
    private const float LeastForSeveral = 0.06f; // metres: what comes on top of others would roll out of a dish
    private const float FarthestFloor = 3f; // metres from the eyes
    private const float MostSeenOver = 0.12f; // for each metre of the line of sight
    private const float ClearlyNearer = 0.8f;

    private readonly Collider[] aroundPointer = new Collider[32];
    private readonly RayHit[] under = new RayHit[48];

    /// <summary>Where a thing goes that the player lets go of. The first rule that finds a place decides; without any, the thing falls, or flies.</summary>
    private Rule[] Rules => field ??=
    [
        // Where it was.
        new(When.Always, Back, "it lies again as it lay"),
        new(When.NoSlotTakesIt, AmongOthers, "it is where the pointer was, or in the nearest room among what hangs there"),
        new(When.NoSlotTakesIt, BackIntoItsSlot, "it is in the slot from which it came"),
        new(When.NoSlotTakesIt, OntoItsPile, "the pointer was on a pile of its kind"),
        new(When.NoSlotTakesIt, BesideItsGiver, "it stuck out of this, which doesn't take it back"),

        // Nothing is where the pointer is.
        new(When.NoSlotTakesIt, WhereSeen, "the player has only just come, and pointed at nothing yet, or held it out to a host who didn't want it: here one sees it again"),

        // Not quite where the pointer is.
        new(When.IsInReach, AtMeantPlace, "what the pointer was on has a place for it elsewhere"),
        new(When.IsInReach, OffButton, "the pointer was on a button, which it would have pushed: it is beside that, back, or where one sees it"),
        new(When.IsInReach, BackFromTapping, "one taps what the pointer was on, and puts nothing there: it is back where it was taken"),
        new(When.Always, BackFromPouring, "it was poured onto what the pointer was on, and isn't to stand in that: it is back where it was taken"),
        new(When.NoSlotTakesIt, IntoSlotInFront, "the front that the pointer was on has a slot for it"),
        new(When.IsOnFurniture, OverEdge, "the pointer was at an edge or on something narrow, and there it is on firm ground", IsMakeshift: true),
        new(When.IsOutOfReach, PastEdge, "the pointer was out of reach, right past the edge, the rim or the slot of this", IsMakeshift: true),
        new(When.NoSlotTakesIt, StraightDown, "it hung in the air over this", IsMakeshift: true),
        new(When.IsOutOfReach, TowardsPointer, "it would have fallen to the player's feet; here one sees it, as near to the pointer as the hand gets", IsMakeshift: true),
        new(When.IsOnFurniture, OffFront, "the pointer was on a front, a slope or a handle, on which nothing lies: it is before that, on its top, beside it, or back", IsMakeshift: true),
        new(When.IsOnThing, OffUnsteady, "it would have fallen off what the pointer was on", IsMakeshift: true),

        // Where the hand was about to put it anyway.
        new(When.HandIsOnItsWay, IntoSlot, "there is a slot for it"),
        new(When.HandIsOnItsWay, NearPointer, "this is the nearest room beside the pointer", IsMakeshift: true),
        new(When.HandIsOnItsWay, BackFromCrowd, "it had no room near the pointer", IsMakeshift: true),
        new(When.HandIsOnItsWay, UnderPointer, "the pointer was here"),
    ];

    private delegate Aim? PlaceFinder(in Aim aim, PhysicsItem held);

    /// <param name="Why">A sentence for who asks.</param>
    /// <param name="IsMakeshift">It doesn't go right where the pointer is. If it lay there, it goes back instead.</param>
    private readonly record struct Rule(When When, PlaceFinder Find, string Why, bool IsMakeshift = false);

    /// <summary>What has to be so for a rule to be asked: mostly of the pointer, and then no slot takes the thing.</summary>
    private enum When { Always, HandIsOnItsWay, NoSlotTakesIt, IsOutOfReach, IsInReach, IsOnThing, IsOnFurniture }

    /// <summary>The rule that decided last. Null until something is let go, and empty where none did.</summary>
    public string Decided { get; private set; }

    /// <summary>For who asks why a thing went there.</summary>
    public string Why => (CaughtBySlot ?? Decided) switch
    {
        null => "Nothing was let go since the last click",
        "" => "No rule: it stayed there, fell, flew, or somebody took it",
        var rule => $"{rule}: {Array.Find(Rules, r => r.Find.Method.Name == rule).Why}{(HasFallen ? ", but it fell from there" : "")}",
    };

    private bool HasFallen => left.Thing.Alive is { IsCurrInHand: false } thing && thing.Transform.Position.y < left.Height - Hollows.Deepest;

    /// <summary>Wherever a rule sent it: what comes near its slot on the way, or hasn't left it, hangs there.</summary>
    private string CaughtBySlot =>
        Decided is not null
        && left.Thing.Alive is { IsCurrInHand: false, WorldItem: { } item }
        && item.GetPropertyItem<AttachItem>() is { HasParent: true, ParentPoint: var slot }
        && slot != left.Meant
            ? slot == left.From ? nameof(BackIntoItsSlot) : nameof(IntoSlot) : null;

    private Aim? FindPlace(in Aim aim)
    {
        if (Hand.Held is PositionalGrabbableController) return null; // on its rail it stays where it is
        if (Hand.Held is not PickupableItem { PhysicsItem: { } held } || player.Throwing.IsBeforeWallInWater(Hand.Held, aim)) return null;

        inSight = null;
        Taken.TurnRest();
        foreach (var (when, find, _, isMakeshift) in Rules)
        {
            if (!IsSo(when, aim, held) || find(aim, held) is not { } place) continue;

            Decided = LeadsToHolder(place) ? nameof(BackIntoItsSlot) : find.Method.Name;
            return (isMakeshift ? BackInstead(aim, held, place) : null) ?? place;
        }
        // Where the hand is there already, it only has to open.
        bool isThere = aim.Touches && Reaches(aim.Hit.Point);
        Decided = Receiver != null ? nameof(IntoSlot) : isThere ? nameof(UnderPointer) : "";
        return null;
    }

    private bool IsSo(When when, in Aim aim, PhysicsItem held)
    {
        if (when == When.Always) return true;
        if (when is When.HandIsOnItsWay or When.IsOnFurniture && player.Throwing.FindMeantThrow(aim) is not null) return false; // nothing stays there
        bool isInReach = aim.Touches && Reaches(aim.Hit.Point);
        if (when == When.HandIsOnItsWay) return IsLedSomewhere || (isInReach && (player.HasToLieDown(Hand) || HangsElsewhere(aim, held))); // it has yet to be laid down
        if (Receiver != null) return false;

        return when switch
        {
            When.IsOutOfReach => !isInReach && player.Greeting.FindHostBefore(aim) is null, // who lets go there hands it over
            When.IsInReach => isInReach,
            When.IsOnThing => isInReach && IsThing(aim.Hit),
            When.IsOnFurniture => isInReach && !IsThing(aim.Hit) && !IsHollow(aim.Hit, held),
            _ => true,
        };
    }

    private bool IsLedSomewhere => !player.Pouring.Glass
        && (IsUnderWay
            || player.Placing.IsCrowded
            || player.Pouring.IsOverDrain // under a tap, its middle is to stand where its lip was
            || StepsCloser);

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
        if (isTaken && there.y > Room.LowestTable && Hand.TakenFrom is not { Among.Length: > 0 }) return null; // it would fall off what stands there now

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

    /// <summary>Whoever lets go before having led the pointer anywhere means nothing that happens to be ahead, unless that is a table with room for it.
    /// And what a host doesn't want is to lie at hand again.</summary>
    private Aim? WhereSeen(in Aim aim, PhysicsItem held)
    {
        if (player.Travelling.HasPointed ? !IsHeldOut(aim) : !Falls) return null;

        bool isOverTable = aim.Touches
            && aim.Hit.Point.y > Room.LowestTable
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
        inSight = AtHand(held, isBelowPicture: false) ?? AtHand(held, isBelowPicture: true);
        return inSight is not null;
    }

    /// <summary>In a crate on it, rather than on the ground before it.</summary>
    private bool LiesOnCounter(PhysicsItem held)
    {
        var turn = UprightTurn(held);
        inSight = AtHand(held, isBelowPicture: false)
            ?? (Room.FindAtHand(held, turn, inPicture: false, onTable: true, forLater: true) is { Point: var ground }
                ? LaidOn(ground, held, turn, !Room.IsWellInSight(ground)) : null);
        return inSight is not null;
    }

    /// <summary>At hand, or where whoever comes back would find it.</summary>
    private bool LiesInView(PhysicsItem held)
    {
        if (!LiesAtHand(held) && player.FindPlaceToLeave(Hand.Interaction) is var (place, turn))
            inSight = (place, turn, !Room.IsWellInSight(player.Origin.ToLocalPoint(place)));
        return inSight is not null;
    }

    /// <summary>In the picture, or where a nod shows it.</summary>
    private (Vector3, Quaternion, bool)? AtHand(PhysicsItem held, bool isBelowPicture)
    {
        var turn = UprightTurn(held);
        return Room.FindAtHand(held, turn, !isBelowPicture) is { Point: var ground } ? LaidOn(ground, held, turn, isBelowPicture) : null;
    }

    private Quaternion UprightTurn(PhysicsItem held) => Leaving.Upright(held, LaidOpen(held, player.Origin.Rotation.Inverse * held.Transform.Rotation, player.Heading));

    private (Vector3, Quaternion, bool) LaidOn(Vector3 ground, PhysicsItem held, Quaternion turn, bool isBelowPicture)
    {
        var middle = ground + (Vector3.Up * (SizeOf(held, turn).y + Room.LowestRim));
        return (player.Origin.ToWorldPoint(middle - (turn * held.LocalBounds.center)), player.Origin.Rotation * turn, isBelowPicture);
    }

    /// <summary>The place that the thing under the pointer says is meant, as by the bell of a press,
    /// on which nothing stands. Behind a closed door it isn't.</summary>
    private Aim? AtMeantPlace(in Aim aim, PhysicsItem held)
    {
        if (aim.Hit.Collider.GetAbove<MeansPlace>() is not { } sign || !sign.IsMeantFor(held.WorldItem)) return null;

        var place = player.Origin.ToLocalPoint(sign.Place.Position);
        var over = place + (Vector3.Up * ThickestTop);
        bool isShut = player.FindSurface(over, player.Heading * Vector3.Back, out var door, WidestPlace, pastThings: true) && ItemAt(door) != null && !IsThing(door);
        if (isShut || !player.FindSurface(over, Vector3.Down, out var ground, HighestRoof, pastThings: true)) return null;

        var there = aim with { Hit = ground };
        if (!player.Hollows.Find(ground, held, out var opening)) return Room.Find(ground.Point, 0f, there) ?? BackAgain(aim);

        if (!player.FindSurface(over, Vector3.Down, out var heap, HighestRoof) || !IsLoose(heap.Body)) return there;
        if (heap.Point.y > place.y || FallsOverOthers(opening, ground.Body, held)) return BackAgain(aim); // it would roll off

        ground.Point += player.Heading * Vector3.Right * (Hand.SideSign * 2f * Clearance); // right on top of another, an apple would balance
        return aim with { Hit = ground };
    }

    private Aim? OffButton(in Aim aim, PhysicsItem held) =>
        IsButton(aim.Hit.Body) ? OffTop(aim) ?? BackAgain(aim) ?? (LiesAtHand(held) ? aim : null) : null;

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

    /// <summary>Nothing lies on the front of a thing: whoever lets go there means the slot in it, as the keyhole beside a padlock.</summary>
    private Aim? IntoSlotInFront(in Aim aim, PhysicsItem held)
    {
        if (!aim.Touches || aim.Hit.Normal.y > MostlyUp) return null;
        if (Hand.Held.WorldItem.GetPropertyItem<AttachItem>() is not { } item) return null;

        return player.Slots.FindInFront(aim.Hit, item) is { } slot && Reaches(PlaceOf(slot)) ? Towards(slot, aim) : null;
    }

    /// <summary>Whoever points at the edge of a table means the table, and not the floor before it. Off a
    /// slope, what is flat would slide down and be lost: it goes back.</summary>
    private Aim? OverEdge(in Aim aim, PhysicsItem held)
    {
        var hit = aim.Hit;
        if (IsHandle(hit)) return null; // it has no top

        bool slidesOff = hit.Normal.y is > SteepestSlope and < SlightestSlope && IsFlat(Room.SizeThere(held));
        return (hit.Normal.y > MostlyUp ? OntoTop(aim, held) : OntoTopBehind(aim, held)) ?? (slidesOff ? WhereTaken(aim) : null);
    }

    /// <summary>Off its edge, or off something narrow. Null where the thing can stay.</summary>
    private Aim? OntoTop(in Aim aim, PhysicsItem held)
    {
        var (hit, wide) = (aim.Hit, Room.SizeThere(held));
        var over = hit.Point + (Vector3.Up * ThickestTop);
        if (Room.StandsOn(over, hit, wide, SmallItem)) return null;
        if (Room.Find(hit.Point, 0f, aim) is { } room) return room;

        return Room.StandsOn(over, hit, wide * 0.5f, SmallItem) ? null : OffTop(aim); // on the middle of a post it balances
    }

    private Aim? OntoTopBehind(in Aim aim, PhysicsItem held)
    {
        // A stick is laid along the edge. What rises behind a ledge, as a canvas, begins with it; a rack lies a little lower than its front bar.
        var (hit, inwards) = (aim.Hit, Inwards(aim.Hit.Normal, held));
        bool isStick = IsStick(held.LocalBounds.extents);
        if ((GoesOnAbove(hit) || !IsTop(inwards, ThickestTop + HighestLip, out var top)) && !(isStick && IsTop(-inwards, 2f * ThickestTop, out top))) return null;

        return Room.Find(top.Point, 0f, aim with { Hit = top }) ?? BeforeFront(aim) ?? OffTop(aim) ?? OntoItsHolder(aim) ?? aim with { Hit = top };

        bool IsTop(Vector3 aside, float depth, out RayHit top) =>
            player.FindSurface(hit.Point + aside + (Vector3.Up * ThickestTop), Vector3.Down, out top, depth, pastThings: true)
            && top.Normal.y > SlightestSlope
            && !IsThing(top)
            && top.Collider.GetAbove<MeansPlace>() is null;
    }

    /// <summary>It has no edge there: what lies behind it is the inside of a closed cupboard.</summary>
    private bool GoesOnAbove(in RayHit front)
    {
        var outwards = MathUtils.SetY(front.Normal, 0f).Normalized * Clearance;
        return player.FindSurface(front.Point + (Vector3.Up * ThickestTop) + outwards, -outwards.Normalized, out _, 2f * Clearance);
    }

    /// <summary>Whoever sees a thing over the edge of a table means it to stand there, though the pointer
    /// is already on the floor behind, or farther than the arm is long.</summary>
    private Aim? PastEdge(in Aim aim, PhysicsItem held)
    {
        if (player.Throwing.IsAimedAtTarget(aim) || player.Throwing.FindMeantThrow(aim) is not null) return null;

        var (eye, way) = aim;
        float seen = MathF.Min(HalfWidth(held) / player.HoldDistance, MostSeenOver);
        for (int i = 0; i < Room.Sides * 2; i++)
        {
            var aside = player.HeadRotation * Quaternion.Euler(0f, 0f, 360f * i / Room.Sides) * Vector3.Down * (i < Room.Sides ? MathF.Min(ThumbWidth, seen) : seen);
            if (!player.FindSurface(eye, (way + aside).Normalized, out var top)) continue;

            // What is let go right beside a thing with a slot for it goes there, as a hat beside a snowman's face; or over the rim of a crate, into it.
            if (Reaches(top.Point)
                && (ShowsSlotFor(top, held) || (!IsThing(top) && IsHollow(top, held))))
            {
                return new(eye, (top.Point - eye).Normalized, true, top);
            }

            bool isTable = top.Normal.y >= MostlyUp && !IsThing(top) && top.Point.y >= Room.LowestTable;
            if (!isTable || player.Posture.FindLacking(player.Shoulder(Hand), top.Point) > MostKneeling) continue;
            if (Room.Find(top.Point, 0f, aim with { Hit = top }) is not { } room) continue;

            StepsCloser = !Reaches(top.Point);
            return room;
        }
        return null;
    }

    /// <summary>Before a wall or the sky a thing hangs in the air, and nobody means it to fall: it
    /// comes down onto the table below it, and beside what lies there.</summary>
    private Aim? StraightDown(in Aim aim, PhysicsItem held)
    {
        if (!IsDropped || IsCollecting(player.MiddleOf(held))) return null;

        bool isBeforeWall = Placing.IsFixedWall(aim) && !Greeting.IsHost(aim.Hit);
        if (isBeforeWall && !IsHollow(aim.Hit, held) && player.Placing.IntoMouth(Hand, aim.Hit, Quaternion.Identity) is null)
        {
            var room = Room.Find(player.MiddleOf(held), 0f, aim, player.Heading * Vector3.Forward, Room.HighestFront);
            if (room?.Hit.Point.y > Room.LowestTable) return room;
        }
        var middle = player.MiddleOf(held);
        if (!IsSo(When.IsOutOfReach, aim, held)
            || !player.FindSurface(middle, Vector3.Down, out var below, middle.y - Room.LowestTable))
        {
            return null;
        }

        var onto = aim with { Touches = true, Hit = below };
        if (IsSo(When.IsOnThing, onto, held)) return OffUnsteady(onto, held);

        float height = middle.y - below.Point.y + Clearance;
        return IsSo(When.IsOnFurniture, onto, held) ? Room.Find(middle, 0f, onto, player.Heading * Vector3.Forward, height + Clearance) : null;
    }

    /// <summary>Nobody means a thing to fall to their feet, out of sight: they stoop and put it down. Where something stands
    /// in the way of their head, it is there at once.</summary>
    private Aim? TowardsPointer(in Aim aim, PhysicsItem held)
    {
        var middle = player.MiddleOf(held);
        if (!IsDropped
            || StaysInAir(Hand.Held)
            || !player.FindSurface(middle, Vector3.Down, out var below, Room.ToFloor(middle))
            || IsThing(below)
            || IsHollow(below, held)
            || IsCollecting(below.Point))
        {
            return null;
        }

        var turn = UprightTurn(held);
        var pointedAt = aim.Touches ? aim.Hit.Point : aim.Eye + (aim.Way * FarthestSight);
        // Who points far away, past a table, doesn't mean the grass beside that.
        bool isAimed = player.FindSurface(aim.Eye, aim.Way, out var far, FarthestFloor), meansFloor = isAimed && far.Point.y < Room.LowestTable;
        var table = meansFloor ? null : Room.FindAtHand(held, turn, inPicture: true, pointedAt, onTable: true);
        if (table is null && !meansFloor && OntoItsHolder(aim) is { } holder) return holder;

        // Who points at the sky takes no step to a table, but has it back on its own.
        bool isTableAtHand = table is { Point: var top } && Reaches(top);
        if (!isAimed && !isTableAtHand && (OntoItsHolder(aim) ?? WhereTaken(aim)) is { } back && !(back.Touches && back.Hit.Point.y < Room.LowestTable)) return back;
        if ((table ?? Room.FindAtHand(held, turn, inPicture: true, pointedAt)) is not { Point: var place } ground) return BackAgain(aim) ?? (LiesInView(held) ? aim : null);

        bool isInReach = Reaches(place);
        if ((!isInReach && player.Posture.IsHeadInHole) || (place.y < Room.LowestTable && !player.Posture.CanKneelTo(player.Shoulder(Hand), place)))
        {
            inSight = LaidOn(place, held, turn, isBelowPicture: false);
            return aim;
        }
        StepsCloser = !isInReach;
        return aim with { Touches = true, Hit = ground };
    }

    /// <summary>Nobody means the floor before a front, or below a slope off which the thing would slide: it goes onto the table there, onto the front's top, or back.</summary>
    private Aim? OffFront(in Aim aim, PhysicsItem held)
    {
        var hit = aim.Hit;
        bool isLever = IsHandle(hit) || (ItemAt(hit) is { } lever && IsTethered(lever) && hit.Normal.y < MostlyUp); // round, it is still on a front
        if (!isLever && hit.Normal.y is < -SteepestSlope or > MostlyUp) return null;
        if (BeforeFront(aim) is { } before) return before;
        if (hit.Point.y < Room.LowestTable || Greeting.IsHost(hit) || IsCollecting(hit.Point)) return null;

        bool hasTop = player.FindSurface(hit.Point + Inwards(hit.Normal, held) + (Vector3.Up * TallestCabinet), Vector3.Down, out var top, TallestCabinet, pastThings: true)
            && !IsThing(top)
            && top.Point.y < player.Shoulder(Hand).y;
        return (hasTop ? Room.Find(top.Point, 0f, aim with { Hit = top }) : null) ?? WhereTaken(aim) ?? BesideItsPile(aim) ?? BackAgain(aim) ?? (LiesAtHand(held) ? aim : null);
    }

    /// <summary>Null without a table there.</summary>
    private Aim? BeforeFront(in Aim aim) =>
        IsUpright(aim.Hit) && Room.FindTable(aim.Hit.Point + (MathUtils.SetY(aim.Hit.Normal, 0f).Normalized * Clearance)) is { } table
            ? Room.Find(table.Point, 0f, aim with { Hit = table }) ?? WhereTaken(aim) : null;

    /// <summary>What would fall off the thing under the pointer goes to where it can stand on that,
    /// or else beside it, or back. What is flat, or belongs there, stays.</summary>
    private Aim? OffUnsteady(in Aim aim, PhysicsItem held)
    {
        var hit = aim.Hit;
        if (player.Pouring.Glass || (Greeting.IsHost(hit) && ItemAt(hit) == null)) return null;
        if (StaysInAir(Hand.Held) && !ITakesPhotos.IsCamera(Hand.Held)) return null; // it hangs above that; a camera was aimed at it from elsewhere

        var below = hit.Collider.GetAbove<PhysicsItem>();
        var size = Room.SizeThere(held);
        bool isWide = hit.Collider is not SphereCollider && (!below || HalfWidth(below) > Room.MostOverEdge * MathF.Max(size.x, size.z));
        var (top, normal) = player.Placing.PlaceOn(hit);
        bool liesFlat = isWide && IsFlat(size) && normal.y > MostlyUp && Room.StandsOn(top + (Vector3.Up * ThickestTop), hit with { Point = top }, size, ThickestTop);
        if (liesFlat) return null;
        if ((player.Hollows.Find(hit, held, out var opening) && !FallsOverOthers(opening, hit.Body, held))
            || (IsLoose(hit.Body) && LiesInHollow(hit, held))
            || ShowsSlotFor(hit, held)
            || TakesOntoItself(hit, held))
        {
            return null;
        }

        return Room.Find(top, 0f, aim)
            ?? IntoGap(aim, held)
            ?? Room.FindBeside(below, aim, below ? MathUtils.SetY(hit.Point - player.MiddleOf(below), 0f).Normalized : default)
            ?? BackAgain(aim)
            ?? (LiesAtHand(held) ? aim : null);
    }

    private Aim? IntoSlot(in Aim aim, PhysicsItem held) => Receiver != null ? aim : null;

    /// <summary>What stands there leaves no room right below the pointer.</summary>
    private Aim? NearPointer(in Aim aim, PhysicsItem held) =>
        aim.Touches && (player.Placing.IsCrowded || IsHeldBack(aim, held) || HangsElsewhere(aim, held)) ? Room.Find(aim.Hit.Point, 0f, aim) : null;

    private Aim? BackFromCrowd(in Aim aim, PhysicsItem held) => aim.Touches && player.Placing.IsCrowded && !IsHeldBack(aim, held) ? BackAgain(aim) : null;

    private Aim? UnderPointer(in Aim aim, PhysicsItem held) => aim;

    /// <summary>On something firm, else at the glass's side, or back.</summary>
    private Aim? BesideGlass(in Aim aim) =>
        (aim.Touches && !IsLoose(aim.Hit.Body) && aim.Hit.Normal.y > MostlyUp ? Room.Find(aim.Hit.Point, 0f, aim) : null)
        ?? Room.FindBeside(neighbour, aim, player.Heading * Vector3.Right * Hand.SideSign)
        ?? BackAgain(aim);

    /// <summary>And what was brought from afar, to the nearest table with room for it.</summary>
    private Aim? BackAgain(in Aim aim) => WhereTaken(aim) ?? OntoItsHolder(aim) ?? OntoItsFork(aim) ?? InSight(aim);

    /// <summary>What lay on its ends only, as a fishing rod, has no ground there.</summary>
    private Aim? OntoItsFork(in Aim aim) =>
        Taken.Place is null && Hand.TakenFrom is not null && Taken.Rest is var (item, _, way) && Reaches(item) ? aim with { Way = way } : null;

    /// <param name="but">Not on this.</param>
    private Aim? InSight(in Aim aim, AttachItem but = null)
    {
        var room = Room.FindInSight(aim, but);
        StepsCloser |= room is { Hit.Point: var place } && !Reaches(place);
        return room;
    }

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

    /// <summary>What doesn't stand on a machine or a heap of snow comes to stand beside it, or goes back.</summary>
    private Aim? OffTop(in Aim aim)
    {
        var room = Room.Find(aim.Hit.Point + (Vector3.Up * ThickestTop), Clearance, aim, player.Heading * Vector3.Back, Room.HighestFront);
        return room?.Hit.Point.y > Room.LowestTable ? room : WhereTaken(aim);
    }

    private Aim Towards(AttachPoint slot, in Aim aim) => aim with { Way = (PlaceOf(slot) - aim.Eye).Normalized, Touches = false };

    private Vector3 PlaceOf(AttachPoint slot) => player.Origin.ToLocalPoint(slot.Transform.Position);

    private bool Reaches(Vector3 place) => player.Posture.CanReach(player.Shoulder(Hand), place);

    private bool IsHollow(in RayHit hit, PhysicsItem held) => player.Hollows.Find(hit, held, out _);

    private static bool IsUpright(in RayHit hit) => hit.Normal.y is >= -SteepestSlope and <= SteepestSlope;

    /// <summary>Not thrown, it would simply fall.</summary>
    private bool IsDropped => Falls && Hand.Guide.Throw is not { LengthSquared: > 0f };

    private bool Falls => Hand.Held is PickupableItem { CachedUseGravity: true } && !ITakesPhotos.IsCamera(Hand.Held);

    /// <summary>A tool is held before the player, wherever they point, and a lollipop upright: whether it has room there hasn't shown yet.</summary>
    private bool IsHeldBack(in Aim aim, PhysicsItem held) =>
        aim.Hit.Normal.y > MostlyUp && (IsAimed(held) || player.HasToLieDown(Hand)) && !IsHollow(aim.Hit, held);

    /// <summary>It hangs where it could pour onto what the pointer is on, or over what stands there: let go like that, it would fall over.</summary>
    private bool HangsElsewhere(in Aim aim, PhysicsItem held) =>
        aim.Hit.Normal.y > MostlyUp
        && Receiver == null
        && !player.Pouring.Glass // beside that it has a place
        && !IsHollow(aim.Hit, held)
        && PoseOn(aim.Hit, held) is var (place, turn)
        && Vector3.Distance(place + (turn * held.LocalBounds.center), held.Middle) > RightBefore;

    /// <summary>From the edge of what is there to where the held thing would stand on it.</summary>
    private static Vector3 Inwards(Vector3 outwards, PhysicsItem held)
    {
        var size = held.LocalBounds.extents;
        return MathUtils.SetY(-outwards, 0f).Normalized * ((IsStick(size) ? MathF.Min(size.x, size.z) : HalfWidth(held)) + ItemOverSurface);
    }

    /// <summary>What is put there is taken in, as by the flap of a bin. What a held shaker takes in doesn't count.</summary>
    private bool IsCollecting(Vector3 place)
    {
        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(place), PalmOverSurface, aroundPointer, Touchable, triggers: true);
        for (int i = 0; i < count; i++)
            if (aroundPointer[i].Bounds.Size.Length < 2f * LargestMeant
                && !player.IsHeld(aroundPointer[i])
                && !IsTooNarrow(aroundPointer[i])
                && aroundPointer[i].TryGet(out BaseCollectionZone zone)
                && (zone.Get<BodyPartItemCollectionZone>() is null || zone.Get<PickupableItemCollectionZone>() is not null)) // and doesn't only wait for a hand
            {
                return true;
            }
        return false;
    }

    /// <summary>A bucket takes in no bowl, which would only slide off its rim.</summary>
    private bool IsTooNarrow(Collider zone) =>
        IsLoose(zone.Body) && Hand.Held is PickupableItem { PhysicsItem: { } held } && HalfWidth(held) > zone.Bounds.Size.Largest;

    /// <summary>It lies among others in something hollow, as the topmost fruit in a bowl, which makes room.</summary>
    private bool LiesInHollow(in RayHit hit, PhysicsItem held)
    {
        foreach (var floor in FindHollowsBelow(hit, held))
        {
            var inside = floor;
            inside.Point.y += LeastForSeveral; // over a crate's low front, too, it would roll out
            if (player.Hollows.Find(inside, held, out var opening)) return !FallsOverOthers(opening, floor.Body, held);
        }
        return false;
    }

    /// <summary>In a shallow one, as a pan, it would roll off what lies there: it goes beside that.</summary>
    private Aim? IntoGap(in Aim aim, PhysicsItem held)
    {
        var size = Room.SizeThere(held);
        foreach (var floor in FindHollowsBelow(aim.Hit, held))
        {
            for (int i = 0; i < Room.Sides * Room.Rings; i++)
            {
                var aside = Quaternion.Euler(0f, 360f * i / Room.Sides, 0f) * player.Heading * Vector3.Right * (i / Room.Sides * Clearance);
                if (player.FindSurface(floor.Point + aside + (Vector3.Up * LeastForSeveral), Vector3.Down, out var gap, 2f * LeastForSeveral)
                    && gap.Body == floor.Body
                    && player.Hollows.Find(gap, held, out var opening)
                    && !HasOthers(opening with { y = gap.Point.y + size.y }, size, gap.Body))
                {
                    return aim with { Hit = gap };
                }
            }
        }
        return null;
    }

    /// <summary>The floors of what this thing lies in.</summary>
    private IEnumerable<RayHit> FindHollowsBelow(RayHit hit, PhysicsItem held)
    {
        int count = Physics.RaycastAll(player.Origin.ToWorldPoint(hit.Point), Vector3.Down, under, Hollows.Deepest, Touchable);
        under.AsSpan(0, count).Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        for (int i = 0; i < count; i++)
        {
            if (under[i].Body == hit.Body || player.IsHeld(under[i].Collider)) continue;

            var inside = player.InPlaySpace(under[i]);
            if (IsHollow(inside, held)) yield return inside;
            if (!IsLoose(under[i].Body)) yield break; // what is farther down doesn't carry it
        }
    }

    /// <summary>What lies in the hollow makes room for one more fruit. What holds a drink is to stand, and would fall over on top of them,
    /// or between them and the rim. Where things are gathered, as on scales, it goes among them all the same.</summary>
    private bool FallsOverOthers(Vector3 opening, Body hollow, PhysicsItem held)
    {
        if (held.WorldItem.GetPropertyItem<FluidContainerController>() is null || IsCollecting(opening)) return false;

        var lower = Room.SizeThere(held);
        lower.y *= 0.5f;
        return HasOthers(opening + (Vector3.Down * lower.y), lower, hollow);
    }

    private bool HasOthers(Vector3 middle, Vector3 size, Body hollow)
    {
        int count = Physics.OverlapBox(player.Origin.ToWorldPoint(middle), size, player.Origin.Rotation, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
            if (aroundPointer[i].Body != hollow && IsLoose(aroundPointer[i].Body) && !player.IsHeld(aroundPointer[i])) return true;
        return false;
    }

    private bool ShowsSlotFor(in RayHit hit, PhysicsItem held) =>
        held.Get<AttachItem>() is { } item
        && player.Slots.FindMeant(hit, item) != null;

    /// <summary>The thing hangs onto it, as ham onto bread.</summary>
    private static bool TakesOntoItself(in RayHit hit, PhysicsItem held)
    {
        if (hit.Collider.GetAbove<AttachItem>() is not { } below || held.Get<AttachItem>() is not { } item) return false;

        foreach (var slot in below.AttachPoints)
            if (Slots.Takes(slot, item)) return true;
        return false;
    }
}
