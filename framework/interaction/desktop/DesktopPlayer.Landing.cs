namespace QuillfenVR;

// Whoever lets go is faster than the hand: it opens when it is there. What would tip over on a glass or on its neighbours comes to stand beside them.
public partial class DesktopPlayer
{
    private const int Sides = 16, Rings = 10;
    private const float BetweenRings = 0.04f, NotOnItsPlace = 0.1f, NearItsPlace = 0.15f; // metres
    private const float UnmovedWithin = 1.5f, LeastMove = 0.03f; // degrees; half pictures, however far the player bends meanwhile
    private const float MostSecondsIntoSlot = 1.8f; // as far as from one side of the player to the other
    private const float ThickestTop = 0.08f, HighestLip = 0.04f, LowestTable = 0.3f, HighestFront = 0.7f, TallestCabinet = 0.5f; // metres
    private const float BelowHolder = 0.35f; // metres: what hangs on a wheel or stands in a rack has nothing else beside it
    private const float MostOverEdge = 0.7f; // of half its width
    private const float Slender = 3f, StraightDown = -20f; // height for its depth; for each metre ahead
    private const float SteepestSlope = 0.25f, SlightestSlope = 0.8f; // a wall is steeper
    private const float LowestRim = 0.005f; // metres, for a bottle to tip over
    private const float Steepest = 0.2f; // rise for each metre, under what would tip over
    private const float LeastForSeveral = 0.06f; // metres: what comes on top of others would roll out of a dish
    private const float MostSeenOver = 0.12f; // for each metre of the line of sight

    private Aim? landing; // where the thing goes of which the player has let go
    private bool isLanding, hasLanded;
    private Component next; // that was clicked already: the hand takes or presses it once it has put this one down
    private Component reachedFor; // the same, from then on
    private Vector3 spotOfNext; // on it, where the pointer was
    private bool isOverRest; // and has only to come down, between the neighbours that it had
    private float letGoAt;
    private PhysicsItem neighbour; // beside which it is to stand
    private (RayHit Ground, Vector3 Item, Vector3 Way)? takenFrom;
    private (Vector3 Item, Quaternion Turn, Vector3 Way)? rest; // how it lay when it was taken
    private (AttachPoint Slot, Vector3 Middle)? takenOff; // and where in it the thing's middle was
    private Vector3? laidAlong; // where a long tool will point; null for straight ahead
    private bool wasAtFace, hasStood; // what the hand holds
    private Vector2 movedSinceTaken; // the mouse

    private Aim Land(in Aim aim)
    {
        if (controls.grab.WentDown) next = hasLanded && !Hand.KeepsHold ? FindNext(aim) : null;
        bool holdsOn = controls.grab.IsDown && next == null, letsGo = controls.grab.WentUp && next == null && !throwing.IsThrowing && !TakesFromAir;
        stepsCloser = letsGo ? IsTableStepAway(aim) : stepsCloser && isLanding;
        if (letsGo && FindPlaceMeant(aim) is { } there) (isLanding, letGoAt, neighbour, landing) = (true, Time.RealNow, null, there);
        else if (letsGo && (isUnderWay || isCrowded || pouring.Glass || pouring.IsOverDrain)) // under a tap, its middle is to stand where its lip was
        {
            (isLanding, letGoAt, neighbour) = (true, Time.RealNow, pouring.Glass);
            landing = pouring.Glass ? null : aim.Touches && (isCrowded || IsFarOff(aim)) ? FindRoom(aim.Hit.Point, 0f, aim) ?? (IsFarOff(aim) ? null : WhereTaken(aim) ?? OntoItsHolder(aim)) ?? aim : aim;
        }
        else if (holdsOn || Hand.Held == null) (isLanding, landing, laidAlong) = (false, null, null);
        else if (Time.RealNow > letGoAt + (receiver != null || (landing is { } end && LiesAtRest(end)) ? MostSecondsIntoSlot : MostSecondsOnTheWay) || (landing is not null && !isUnderWay))
        {
            if (isShort && !GoesBack && WouldFall && (WhereTaken(aim) ?? OntoItsHolder(aim)) is { } back) (landing, letGoAt) = (back, Time.RealNow);
            else isLanding = false;
            if (Hand.KeepsHold || IsTethered(Hand.Held)) landing = null; // else it opens there, and not a moment later on its way back to the pointer
        }

        // A jug leaves its glass once it stands upright.
        if (isLanding && landing is null && !pouring.IsLeaning)
        {
            (landing, letGoAt) = (RoomOnTable(aim) ?? FindRoomBeside(neighbour, aim, Heading * Vector3.Right * Hand.SideSign), Time.RealNow);
            isLanding = landing is not null;
        }
        (isUnderWay, isCrowded, isShort, isOverRest, pouring.Glass) = (false, false, false, false, null);
        hasLanded = !holdsOn && (hasLanded || isLanding);
        if (landing is { } goal && receiver != null) landing = OntoHost(goal);
        return landing ?? aim;
    }

    /// <summary>Where the thing is to go when that isn't simply where the pointer is. The first that applies.</summary>
    private Aim? FindPlaceMeant(in Aim aim) =>
        BackToItsPlace(aim) ?? BackToItsRest(aim) ?? BackIntoItsSlot(aim)
        ?? BelowHandle(aim) ?? IntoNearestSlot(aim)
        ?? OverEdge(aim) ?? BeforeFront(aim) ?? PastEdge(aim) ?? BelowIt(aim) ?? OffThingBelow(aim) ?? AboveFront(aim)
        ?? OffUnsteady(aim) ?? OffSteep(aim)
        ?? (stepsCloser ? aim : null);

    private static Component WorkedThrough(in RayHit hit) => ItemAt(hit)?.GrabbedInstead ?? (Component)hit.Body?.Get<PushableButton>();

    /// <summary>What the pointer is on, unless it still is on what the hand holds.</summary>
    private Component FindNext(in Aim aim)
    {
        if (Hand.Held is not PickupableItem { PhysicsItem: { } held }) return null;

        var sight = new Ray(held.Transform.ToLocalPoint(rig.Origin.ToWorldPoint(aim.Eye)), held.Transform.ToLocalDirection(rig.Origin.ToWorldDirection(aim.Way)));
        if (held.LocalBounds.Grown(Clearance).Intersects(sight, out _)) return null;

        var meant = aim.Touches && WorkedThrough(aim.Hit) != null ? aim : FindSmall(aim);
        if (!meant.Touches || WorkedThrough(meant.Hit) is not { } item) return null;

        spotOfNext = item.Transform.ToLocalPoint(rig.Origin.ToWorldPoint(meant.Hit.Point));
        return item;
    }

    /// <summary>Whoever has gone on to the next thing may move the mouse before the hand is there: it goes for that thing all the same, and after a short click, too, if that is enough for it.</summary>
    private Aim TowardsNext(in Aim aim)
    {
        if (Hand.Held != null || !(controls.grab.IsDown || levers.IsClicked || buttons.IsPressing) || !reachedFor || Time.RealNow > lastClick + MostSecondsOnTheWay)
        {
            reachedFor = null;
            return aim;
        }
        var way = (rig.Origin.ToLocalPoint(reachedFor.Transform.ToWorldPoint(spotOfNext)) - aim.Eye).Normalized;
        return FindSurface(aim.Eye, way, out var hit) && WorkedThrough(hit) == reachedFor ? new Aim(aim.Eye, way, true, hit) : aim;
    }

    /// <summary>What was caught on its way to the table, or on a neighbour there, once the hand opens.</summary>
    private bool WouldFall => Hand.Held is PickupableItem { PhysicsItem: { } held }
        && !(FindSurface(MiddleOf(held), Vector3.Down, out var below, SizeWhenPutDown(held).y + HighestStep) && below.Normal.y > MostlyUp && !IsLoose(below.Body));

    /// <summary>Who makes room for a guest that comes near takes along the head on which the hat goes.</summary>
    private Aim OntoHost(in Aim aim)
    {
        var hit = aim.Hit;
        if (hit.Collider?.GetAbove<HandGestureListener>() is not { } host || !receiver.Transform.IsBelow(host.Transform)) return aim;

        hit.Point = rig.Origin.ToLocalPoint(receiver.Transform.Position);
        return aim with { Way = (hit.Point - aim.Eye).Normalized, Hit = hit };
    }

    /// <summary>Whoever takes a sip and lets go, with the mouse where it was, means the glass to stand where it stood. So does who bent or took a step to a table for it, and lets go over the floor, or over its place again.</summary>
    private Aim? BackToItsPlace(in Aim aim)
    {
        if (takenFrom is not var (ground, item, _) || Hand.Held is not PickupableItem { PhysicsItem: { } held }) return null;

        bool isFar = ground.Point.y > KneeHeight && !CanReach(Shoulder(Hand), ground.Point);
        bool isMeant = IsUnmoved(aim) ? wasAtFace || isFar
            : aim.Touches && !IsStick(held.LocalBounds.Size) && Vector3.Distance(aim.Hit.Point, ground.Point) < NearItsPlace && (isFar || !StandsOn(ground.Point + (Vector3.Up * ThickestTop), ground, SizeWhenPutDown(held), SmallItem));
        return isMeant && Vector3.Distance(rig.Origin.ToLocalPoint(Hand.Held.Transform.Position), item) > NotOnItsPlace ? aim with { Touches = true, Hit = ground } : null;
    }

    /// <summary>Whoever lets go of a thing where they took it means it to lie as it lay, and a fishing rod not to fall into the river. Nor does who brings that back to its fork.</summary>
    private Aim? BackToItsRest(in Aim aim) =>
        rest is var (item, _, way) && ((receiver == null && LiesAtRest(aim)) || (movedSinceTaken.Length < LeastMove && !IsSelfie(Hand)) || (takenFrom is null && IsAtRest(aim))) && CanReach(Shoulder(Hand), item) ? aim with { Way = way } : null;

    private bool IsAtRest(in Aim aim)
    {
        if (rest is not var (item, turn, _)) return false;

        var sight = new Ray(turn.Inverse * (aim.Eye - item), turn.Inverse * aim.Way);
        return Hand.Held.PhysicsItem.LocalBounds.Grown(NotOnItsPlace).Intersects(sight, out float distance) && (!aim.Touches || distance < Vector3.Distance(aim.Eye, aim.Hit.Point));
    }

    /// <summary>Whoever lets go over the gap that a thing left among others means it to be there again, though the pointer is on one of them. A stick out of a holder stands nowhere else.</summary>
    private Aim? BackIntoItsSlot(in Aim aim)
    {
        if (receiver != null || takenOff is not var (slot, middle) || !slot || !slot.IsFreeToBeParent || Hand.Held is not PickupableItem { PhysicsItem: { } held }) return null;

        var (size, gap) = (held.LocalBounds.extents, rig.Origin.ToLocalPoint(slot.Transform.ToWorldPoint(middle)) - aim.Eye);
        float longest = MathF.Max(size.x, MathF.Max(size.y, size.z));
        bool stood = middle.z > longest / 2f; // and didn't lie there, as a fish on a scale
        bool isMeant = Vector3.ProjectOnPlane(gap, aim.Way).Length < longest
            || (IsStick(size) && stood && slot.Transform.Forward.y > MostlyUp && !(aim.Touches && Greeting.IsHost(aim.Hit)));
        return isMeant && CanReach(Shoulder(Hand), aim.Eye + gap)
            ? Towards(slot, aim) : null;
    }

    private Aim Towards(AttachPoint slot, in Aim aim) => aim with { Way = (rig.Origin.ToLocalPoint(slot.Transform.Position) - aim.Eye).Normalized, Touches = false };

    /// <summary>Whoever lets go of a key on the padlock of a chest means the keyhole beside it: there is nothing to lie on.</summary>
    private Aim? IntoNearestSlot(in Aim aim)
    {
        if (receiver != null || !aim.Touches || aim.Hit.Normal.y > MostlyUp || Hand.Held == null || Hand.Held.WorldItem.GetPropertyItem<AttachItem>() is not { } item || aim.Hit.Collider.GetAbove<AttachItem>() is not { } owner) return null;

        var hit = rig.Origin.ToWorldPoint(aim.Hit.Point);
        AttachPoint nearest = null;
        foreach (var slot in owner.AttachPoints)
            if (slot.IsFreeToBeParent && !HasRoomAround(slot) && Vector3.Distance(slot.Transform.Position, hit) < (nearest == null ? AlongStem : Vector3.Distance(nearest.Transform.Position, hit)) && FindPointFor(slot, item) is not null) nearest = slot;
        return nearest != null && CanReach(Shoulder(Hand), rig.Origin.ToLocalPoint(nearest.Transform.Position)) ? Towards(nearest, aim) : null;
    }

    /// <summary>To where the thing was taken, however far the player had to bend for it.</summary>
    private bool GoesBack => landing is { Hit: var there } && takenFrom is var (ground, _, _) && Vector3.Distance(there.Point, ground.Point) < Arrived;

    private bool LiesAtRest(in Aim aim) => Hand.Held != null && rest is var (_, _, way) && Vector3.Angle(aim.Way, way) < UnmovedWithin;

    private bool ReturnsToRest(DesktopHand hand, float seconds)
    {
        if (toFace.IsDown || IsSelfie(hand) || landing is not { } there || !LiesAtRest(there) || rest is not var (item, turn, _)) return false;

        var rotation = turn * hand.Interaction.TurnInGrip.Inverse;
        var position = item - (rotation * hand.Interaction.FindInGrip(Vector3.Zero));
        float toTurn = Quaternion.Angle(hand.Rotation, rotation);
        isUnderWay = Vector3.Distance(hand.Position, position) > Landed || toTurn > Upright;
        // It turns right over the ledge on which it lay, and neither against that nor against what stands on the way.
        isOverRest = MathUtils.SetY(hand.Position - position, 0f).Length < RightBefore;
        bool isLoaded = IsLoaded(hand.Held);
        hand.Follow(PastThings(hand, position + (Vector3.Up * (MathF.Max(0f, toTurn - AsGoodAsTurned) * LiftPerDegree))), isOverRest ? rotation : hand.Rotation, seconds, isLoaded ? LoadedHand : LandingHand, isLoaded);
        return true;
    }

    /// <summary>Nothing stands on a lever or on the bell of a press, but below it there is room.</summary>
    private Aim? BelowHandle(in Aim aim)
    {
        if (!aim.Touches || ItemAt(aim.Hit) is not { PhysicsItem: { } handle } item || !IsTethered(item) || IsLoose(aim.Hit.Body) || receiver != null || !CanReach(Shoulder(Hand), aim.Hit.Point) || FindRoom(aim.Hit.Point, 0f, aim) is not null) return null;

        float height = Vector3.Dot(Vector3.Abs(handle.Transform.ToLocalDirection(Vector3.Up)), handle.LocalBounds.extents);
        return FindSurface(MiddleOf(handle) + (Vector3.Down * height), Vector3.Down, out var ground, HighestRoof) && !IsThing(ground) ? FindRoom(ground.Point, 0f, aim with { Hit = ground }) : null;
    }

    /// <summary>Whoever points at the edge of a table means the table, and not the floor before it.</summary>
    private Aim? OverEdge(in Aim aim)
    {
        var hit = aim.Hit;
        if (!aim.Touches || IsThing(hit) || receiver != null || Hand.Held is not PickupableItem { PhysicsItem: { } held } || !CanReach(Shoulder(Hand), hit.Point) || FindHollow(hit, held, out _)) return null;
        if (hit.Normal.y > MostlyUp)
        {
            // Whoever points at an open oven's door right before its rack means the rack.
            if (ItemAt(hit) is { } door && IsTethered(door) && IsTop(Inwards(-aim.Way), ThickestTop, out var rack) && rack.Point.y > hit.Point.y + Arrived && FindRoom(rack.Point, 0f, aim with { Hit = rack }) is { } inside) return inside;

            var (over, wide) = (hit.Point + (Vector3.Up * ThickestTop), SizeWhenPutDown(held));
            // On the middle of a post it balances.
            return StandsOn(over, hit, wide, SmallItem) ? null : FindRoom(hit.Point, 0f, aim) ?? (StandsOn(over, hit, wide * 0.5f, SmallItem) ? null : OffTop(aim));
        }

        // A stick is laid along the edge. What rises behind a ledge, as a canvas, begins with it; a rack lies a little lower than its front bar.
        var inwards = Inwards(hit.Normal);
        bool isStick = IsStick(held.LocalBounds.extents);
        if (!IsTop(inwards, ThickestTop + HighestLip, out var top) && !(isStick && IsTop(-inwards, 2f * ThickestTop, out top))) return null;

        return FindRoom(top.Point, 0f, aim with { Hit = top }) ?? BeforeFront(aim) ?? OffTop(aim) ?? aim with { Hit = top };

        bool IsTop(Vector3 aside, float depth, out RayHit top) => FindSurface(hit.Point + aside + (Vector3.Up * ThickestTop), Vector3.Down, out top, depth) && top.Normal.y > MostlyUp && !IsThing(top);
    }

    /// <summary>What doesn't stand on a machine or a heap of snow comes to stand beside it, or goes back.</summary>
    private Aim? OffTop(in Aim aim) =>
        FindRoom(aim.Hit.Point, Clearance, aim, Heading * Vector3.Back, HighestFront) is { } room && room.Hit.Point.y > LowestTable ? room : WhereTaken(aim);

    /// <summary>What is let go before a recorder that is full already comes to lie on the table beside it, or goes back.</summary>
    private Aim? BeforeFront(in Aim aim)
    {
        var hit = aim.Hit;
        if (!aim.Touches || IsThing(hit) || hit.Normal.y is < -SteepestSlope or > SteepestSlope || receiver != null || Hand.Held is not PickupableItem { PhysicsItem: { } held } || !CanReach(Shoulder(Hand), hit.Point) || FindHollow(hit, held, out _)) return null;

        return FindTable(hit.Point + (MathUtils.SetY(hit.Normal, 0f).Normalized * Clearance)) is { } table ? FindRoom(table.Point, 0f, aim with { Hit = table }) ?? WhereTaken(aim) : null;
    }

    /// <summary>What is let go before a cabinet on the floor goes onto its top, and before a taller one back: nobody means the floor.</summary>
    private Aim? AboveFront(in Aim aim)
    {
        var hit = aim.Hit;
        if (!aim.Touches || IsThing(hit) || Greeting.IsHost(hit) || hit.Normal.y is < -SteepestSlope or > SteepestSlope || hit.Point.y < LowestTable || receiver != null || Hand.Held is not PickupableItem || !CanReach(Shoulder(Hand), hit.Point) || FindHollow(hit, Hand.Held.PhysicsItem, out _) || IsCollecting(hit.Point)) return null;

        bool hasTop = FindSurface(hit.Point + Inwards(hit.Normal) + (Vector3.Up * TallestCabinet), Vector3.Down, out var top, TallestCabinet) && !IsThing(top) && top.Point.y < Shoulder(Hand).y;
        return (hasTop ? FindRoom(top.Point, 0f, aim with { Hit = top }) : null) ?? WhereTaken(aim) ?? BesideItsPile(aim);
    }

    /// <summary>As the flap of a bin.</summary>
    private bool IsCollecting(Vector3 place)
    {
        int count = Physics.OverlapSphere(rig.Origin.ToWorldPoint(place), PalmOverSurface, aroundPointer, Touchable, triggers: true);
        for (int i = 0; i < count; i++)
            if (aroundPointer[i].Bounds.Size.Length < 2f * LargestMeant && aroundPointer[i].TryGet(out BaseCollectionZone _)) return true;
        return false;
    }

    /// <summary>From the edge of what is there to where the held thing would stand on it.</summary>
    private Vector3 Inwards(Vector3 outwards)
    {
        var size = Hand.Held.PhysicsItem.LocalBounds.extents;
        return MathUtils.SetY(-outwards, 0f).Normalized * ((IsStick(size) ? MathF.Min(size.x, size.z) : HalfWidth(Hand.Held.PhysicsItem)) + ItemOverSurface);
    }

    /// <summary>Below what lies there.</summary>
    private RayHit? FindTable(Vector3 over)
    {
        RayHit? table = null;
        int count = Physics.RaycastAll(rig.Origin.ToWorldPoint(over), Vector3.Down, under, HighestFront, Touchable);
        for (int i = 0; i < count; i++)
            if (!IsThing(under[i]) && !IsHeld(under[i].Collider) && !(under[i].Distance > table?.Distance)) table = under[i];
        if (table is not { } top) return null;

        (top.Point, top.Normal) = (rig.Origin.ToLocalPoint(top.Point), rig.Origin.ToLocalDirection(top.Normal));
        return top.Normal.y > MostlyUp && top.Point.y > LowestTable ? top : null;
    }

    /// <summary>Something to take, loose or on a pile or a stand, and no furniture.</summary>
    private static bool IsThing(in RayHit hit) => IsLoose(hit.Body) || (hit.Collider.GetAbove<PickupableItem>() is { } item && !IsTethered(item));

    /// <summary>Not over an edge, nor aslant on a rim.</summary>
    /// <param name="mostForFlat">Metres up or down: what is flat doesn't tip over.</param>
    private bool StandsOn(Vector3 over, in RayHit ground, Vector3 size, float mostForFlat)
    {
        foreach (var way in ToWalls)
        {
            var aside = Vector3.Scale(way, size) * (IsStick(size) ? 1f : MostOverEdge);
            if (!FindSurface(over + aside, Vector3.Down, out var edge, SmallItem) || MathF.Abs(edge.Point.y - ground.Point.y) > (IsFlat(size) ? mostForFlat : aside.Length * Steepest)) return false;
        }
        return true;
    }

    private static bool IsFlat(Vector3 size) => size.y < Flat * MathF.Min(size.x, size.z);

    /// <summary>Whoever sees a thing over the edge of a table means it to stand there, though the pointer is already on the floor behind, or farther than the arm is long.</summary>
    private Aim? PastEdge(in Aim aim)
    {
        var (eye, way, touches, hit) = aim;
        var shoulder = Shoulder(Hand);
        if (receiver != null || Hand.Held is not PickupableItem { PhysicsItem: { } held } || (touches && (CanReach(shoulder, hit.Point) || Greeting.IsHost(hit))) || throwing.IsAimedAtTarget(aim) || throwing.FindLava(aim) is not null) return null;

        float seen = MathF.Min(HalfWidth(held) / holdDistance, MostSeenOver);
        for (int i = 0; i < Sides * 2; i++)
        {
            var aside = HeadRotation * Quaternion.Euler(0f, 0f, 360f * i / Sides) * Vector3.Down * (i < Sides ? MathF.Min(ThumbWidth, seen) : seen);
            if (!FindSurface(eye, (way + aside).Normalized, out var top)) continue;
            // Whoever lets go of a hat beside a snowman's face means his head.
            if (IsHead(top.Collider) && !Greeting.IsHost(top) && CanReach(shoulder, top.Point) && TakesOntoItself(top, held)) return new(eye, (top.Point - eye).Normalized, true, top);
            // Or over the rim of a crate, into it.
            if (!IsThing(top) && CanReach(shoulder, top.Point) && FindHollow(top, held, out _)) return new(eye, (top.Point - eye).Normalized, true, top);
            if (top.Normal.y < MostlyUp || IsThing(top) || top.Point.y < LowestTable || FindLacking(shoulder, top.Point) > MostKneeling || FindRoom(top.Point, 0f, aim with { Hit = top }) is not { } room) continue;

            stepsCloser = !CanReach(shoulder, top.Point);
            return room;
        }
        return null;
    }

    /// <summary>Before a wall a thing hangs in the air, and may touch the edge of a table: it comes down onto that, and doesn't fall off it.</summary>
    private Aim? BelowIt(in Aim aim) =>
        IsFixedWall(aim) && !Greeting.IsHost(aim.Hit) && receiver == null && Hand.Guide.Throw is not { LengthSquared: > 0f } && !throwing.IsAimedAtTarget(aim) && Hand.Held is PickupableItem { Falls: true, PhysicsItem: { } held }
        && !IsCamera(Hand.Held) && !FindHollow(aim.Hit, held, out _) && IntoMouth(Hand, aim.Hit, Quaternion.Identity) is null && FindRoom(MiddleOf(held), 0f, aim, Heading * Vector3.Forward, HighestFront) is { } room && room.Hit.Point.y > LowestTable ? room : null;

    /// <summary>Whoever lets go of an orange high over an egg, with the pointer on the sea behind, doesn't mean to break it.</summary>
    private Aim? OffThingBelow(in Aim aim) =>
        !(aim.Touches && (CanReach(Shoulder(Hand), aim.Hit.Point) || Greeting.IsHost(aim.Hit))) && Hand.Guide.Throw is not { LengthSquared: > 0f } && !throwing.IsAimedAtTarget(aim) && Hand.Held is PickupableItem { Falls: true, PhysicsItem: { } held }
        && !IsCamera(Hand.Held) && FindSurface(MiddleOf(held), Vector3.Down, out var below, HighestFront) && IsLoose(below.Body) && below.Point.y > LowestTable ? OffUnsteady(aim with { Touches = true, Hit = below }) : null;

    /// <summary>What would fall off the thing under the pointer goes to where it can stand on that, or else beside it. What is flat, or belongs there, stays.</summary>
    private Aim? OffUnsteady(in Aim aim)
    {
        var hit = aim.Hit;
        if (!aim.Touches || !IsThing(hit) || receiver != null || pouring.Glass || (Greeting.IsHost(hit) && ItemAt(hit) == null) || Hand.Held is not PickupableItem { PhysicsItem: { } held } || !CanReach(Shoulder(Hand), hit.Point)) return null;

        var below = hit.Collider.GetAbove<PhysicsItem>();
        var size = SizeWhenPutDown(held);
        bool isWide = hit.Collider is not SphereCollider && (!below || HalfWidth(below) > MostOverEdge * MathF.Max(size.x, size.z));
        if ((isWide && IsFlat(size)) || (IsStick(held.LocalBounds.Size) && IsLoose(hit.Body) && !held.TryGet(out AutoOrientPickupable _)) || FindHollow(hit, held, out _) || (IsLoose(hit.Body) && LiesInHollow(hit, held)) || TakesOntoItself(hit, held)) return null;

        if (FindRoom(PlaceOn(hit).point, 0f, aim) is { } room) return room;

        return FindRoomBeside(below, aim, below ? MathUtils.SetY(hit.Point - MiddleOf(below), 0f).Normalized : default) ?? (isWide && IsLike(below, held) ? null : WhereTaken(aim));
    }

    /// <summary>What is flat would slide down there and be lost.</summary>
    private Aim? OffSteep(in Aim aim) =>
        aim.Touches && aim.Hit.Normal.y is > SteepestSlope and < SlightestSlope && !IsThing(aim.Hit) && receiver == null && Hand.Held is PickupableItem { PhysicsItem: { } held }
        && IsFlat(SizeWhenPutDown(held)) && CanReach(Shoulder(Hand), aim.Hit.Point) ? WhereTaken(aim) : null;

    /// <summary>A tool is held before the player, wherever they point: whether it has room there hasn't shown yet.</summary>
    private bool IsFarOff(in Aim aim) => receiver == null && aim.Hit.Normal.y > MostlyUp && Hand.Held is PickupableItem { PhysicsItem: { } held } && held.TryGet(out AutoOrientPickupable _) && !FindHollow(aim.Hit, held, out _);

    /// <summary>One weight lies on another.</summary>
    private static bool IsLike(PhysicsItem below, PhysicsItem held) => below && below.WorldItem?.Data is { } kind && kind == held.WorldItem.Data;

    /// <summary>What has no room anywhere near the pointer goes back, and not to the floor.</summary>
    private Aim? WhereTaken(in Aim aim)
    {
        if (takenFrom is not var (ground, _, _) || FindLacking(Shoulder(Hand), ground.Point) > MostKneeling) return null;

        var there = aim with { Touches = true, Hit = ground };
        if (!CanReach(Shoulder(Hand), ground.Point)) return there;

        // Among its neighbours there is just the room that it had.
        return FindRoom(ground.Point, 0f, there) ?? (rest is var (_, _, way) ? there with { Way = way } : there);
    }

    /// <summary>As a coin off a pile that has grown again.</summary>
    private Aim? BesideItsPile(in Aim aim) =>
        takenOff is var (slot, _) && slot && FindTable(rig.Origin.ToLocalPoint(slot.Transform.Position) + (Vector3.Up * ThickestTop)) is { } table && CanReach(Shoulder(Hand), table.Point)
            ? FindRoom(table.Point, 0f, aim with { Hit = table }) : null;

    /// <summary>As a hat that has no room beside its stand.</summary>
    private Aim? OntoItsHolder(in Aim aim) =>
        receiver == null && takenOff is var (slot, _) && slot && slot.IsFreeToBeParent && CanReach(Shoulder(Hand), rig.Origin.ToLocalPoint(slot.Transform.Position)) ? Towards(slot, aim) : null;

    /// <summary>As the topmost fruit in a bowl, which makes room.</summary>
    private bool LiesInHollow(in RayHit hit, PhysicsItem held)
    {
        int count = Physics.RaycastAll(rig.Origin.ToWorldPoint(hit.Point), Vector3.Down, under, DeepestHollow, Touchable);
        for (int i = 0; i < count; i++)
        {
            var floor = under[i];
            (floor.Point, floor.Normal) = (rig.Origin.ToLocalPoint(floor.Point), rig.Origin.ToLocalDirection(floor.Normal));
            if (floor.Body != hit.Body && !IsHeld(floor.Collider) && FindHollow(floor, held, out var opening) && opening.y - floor.Point.y > LeastForSeveral) return true;
        }
        return false;
    }

    /// <summary>As bread does with ham.</summary>
    private static bool TakesOntoItself(in RayHit hit, PhysicsItem held)
    {
        if (hit.Collider.GetAbove<AttachItem>() is not { } below || held.Get<AttachItem>() is not { } item) return false;

        foreach (var slot in below.AttachPoints)
            if (slot.IsFreeToBeParent && FindPointFor(slot, item) is not null) return true;
        return false;
    }

    /// <summary>The mouse, since the thing was taken.</summary>
    private bool IsUnmoved(in Aim aim) => takenFrom is var (_, _, way) && (Vector3.Angle(aim.Way, way) < UnmovedWithin || movedSinceTaken.Length < LeastMove);

    private (RayHit, Vector3, Vector3)? PlaceOf(GrabbableItem taken, in Aim aim)
    {
        if (taken is not PickupableItem { PhysicsItem: { } item } || !item || taken.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true }) return null;

        var (place, middle) = (rig.Origin.ToLocalPoint(item.Transform.Position), MiddleOf(item));
        float above = MathF.Max(0f, place.y - middle.y); // the middle of glasses, with their arms, is inside the table
        return FindSurface(middle + (Vector3.Up * above), Vector3.Down, out var ground, SmallItem + above) ? (ground, place, aim.Way) : null;
    }

    /// <summary>What hung before the player when the button went down, as what they held when they last left.</summary>
    private bool hangsInAir;
    private bool hungInAir; // what the hand holds

    private bool TakesFromAir => hangsInAir && Hand.Held == clickedItem && IsClickInTheAir;
    private bool IsClickInTheAir => Time.RealNow - levers.ClosedAt < Levers.LongestClick || (Hand.Held != null && movedSinceTaken.Length < LeastMove);

    /// <summary>A click takes what hangs in the air, and the next one puts it down: there is nothing below it.</summary>
    private void KeepFromFalling()
    {
        if (controls.grab.WentUp) hangsInAir &= !isLanding && IsClickInTheAir;
        if (!hangsInAir || controls.grab.IsDown || Hand.Held == null) return;

        (Hand.KeepsHold, hangsInAir) = (Hand.Held == clickedItem, false);
    }

    private bool HangsInAir(PickupableItem thing)
    {
        if (thing.IsOffered) return true;
        if (thing is not { Rigidbody: { IsAsleep: true, IsKinematic: false, UseGravity: true } body, PhysicsItem: { } item } || IsTethered(thing) || thing.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true }) return false;

        var around = item.LocalBounds.Grown(Clearance);
        int count = Physics.OverlapBox(item.Transform.ToWorldPoint(around.center), around.extents * item.Transform.WorldScale.x, item.Transform.Rotation, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (inTheWay[i].Body != body) return false;
        return true;
    }

    /// <summary>Where the pointer is on something firm.</summary>
    private Aim? RoomOnTable(in Aim aim) => aim.Touches && !IsLoose(aim.Hit.Body) && aim.Hit.Normal.y > MostlyUp ? FindRoom(aim.Hit.Point, 0f, aim) : null;

    private Vector3 MiddleOf(PhysicsItem thing) => rig.Origin.ToLocalPoint(thing.Middle);

    /// <param name="first">The side that is tried first.</param>
    private Aim? FindRoomBeside(PhysicsItem thing, in Aim aim, Vector3 first) =>
        thing ? FindRoom(MiddleOf(thing), HalfWidth(thing) + Clearance, aim, first, thing.Get<AttachItem>() is { HasParent: true } ? BelowHolder : SmallItem) : null;

    /// <summary>The nearest place where the held thing has room; null where there is none. Whoever points into a full tray doesn't mean the table beside it.</summary>
    /// <param name="taken">So far around the middle.</param>
    /// <param name="depth">So far below the middle, at most.</param>
    private Aim? FindRoom(Vector3 middle, float taken, in Aim aim, Vector3? first = null, float depth = SmallItem)
    {
        if (Hand.Held is not PickupableItem { PhysicsItem: { } held }) return null;

        // A long tool is laid along the bench, or across it.
        ReadOnlySpan<Vector3?> ways = IsStick(held.LocalBounds.Size) && Hand.Held.TryGet(out AutoOrientPickupable _) ? [null, Vector3.Left * Hand.SideSign, Vector3.Forward] : [null];
        float width = HalfWidth(held), nearest = taken > 0f ? taken + width : 0f;
        for (int i = 0; i < Sides * Rings; i++)
        {
            int turns = i % 2 == 0 ? -i % Sides / 2 : ((i % Sides) + 1) / 2; // to both sides in turn
            var side = Quaternion.Euler(0f, 360f * turns / Sides, 0f) * (first ?? Heading * Vector3.Right * Hand.SideSign);
            foreach (var way in ways)
            {
                laidAlong = way;
                if (HasRoom(middle + (side * (nearest + (i / Sides * BetweenRings))) + (Vector3.Up * Clearance), held, TurnWhenPutDown, taken > 0f ? null : aim.Hit.Body, depth, out var ground) && (taken > 0f || ground.Body == aim.Hit.Body) && IsWithinReach(ground.Point)) return aim with { Touches = true, Hit = ground };
            }
        }
        laidAlong = null;
        return null;

        // Or at least no farther than what was pointed at, for which the player takes a step.
        bool IsWithinReach(Vector3 place) => CanReach(Shoulder(Hand), place) || FindLacking(Shoulder(Hand), place) < FindLacking(Shoulder(Hand), middle) + Arrived;
    }

    private static float HalfWidth(PhysicsItem item) => MathF.Max(item.LocalBounds.extents.x, item.LocalBounds.extents.z);

    /// <summary>How the held thing will be turned, in the play space. What stood when it was taken stands again, as a party popper.</summary>
    private Quaternion TurnWhenPutDown
    {
        get
        {
            var turn = Carrying(Hand, WayWhenPutDown) * Hand.Interaction.TurnInGrip;
            return hasStood ? Quaternion.FromTo(turn * Vector3.Up, Vector3.Up) * turn : turn;
        }
    }

    /// <summary>A slingshot doesn't stand on its grip, but lies on its face; nor does a pick stand on its point.</summary>
    private Vector3 WayWhenPutDown
    {
        get
        {
            if (laidAlong is { } way) return way;

            var (size, level) = (Hand.Held.PhysicsItem.LocalBounds.Size, MathUtils.SetY(pointing.direction, 0f));
            bool wouldStand = size.y > Slender * size.z && MathF.Abs((Carrying(Hand, level) * Hand.Interaction.TurnInGrip * Vector3.Up).y) > MostlyUp;
            return wouldStand ? MathUtils.SetY(level, StraightDown) : level;
        }
    }

    /// <summary>Half of it, to the right, up and ahead in the play space.</summary>
    private Vector3 SizeWhenPutDown(PhysicsItem held) => SizeOf(held, TurnWhenPutDown);

    private static Vector3 SizeOf(PhysicsItem held, Quaternion turn)
    {
        var size = held.LocalBounds.extents;
        return (Vector3.Abs(turn * Vector3.Right) * size.x) + (Vector3.Abs(turn * Vector3.Up) * size.y) + (Vector3.Abs(turn * Vector3.Forward) * size.z);
    }

    /// <summary>On level ground, with nothing around.</summary>
    /// <param name="base">Loose, too, but meant.</param>
    private bool HasRoom(Vector3 over, PhysicsItem held, Quaternion turn, Body @base, float depth, out RayHit ground)
    {
        if (!FindSurface(over, Vector3.Down, out ground, depth) || (IsLoose(ground.Body) && ground.Body != @base) || ground.Normal.y < MostlyUp) return false;
        // On the rim of a plate it would tip that.
        if (IsLoose(ground.Body) && ground.Body.TryGet(out PhysicsItem below) && MathUtils.SetY(ground.Point - MiddleOf(below), 0f).Length > MostOverEdge * HalfWidth(below)) return false;

        var size = SizeOf(held, turn);
        if (!StandsOn(MathUtils.SetY(over, MathF.Min(over.y, ground.Point.y + SmallItem - Clearance)), ground, size, Arrived)) return false;

        // From far above it can't get below a shelf.
        if (depth > BelowHolder && FindSurface(ground.Point + (Vector3.Up * Clearance), Vector3.Up, out _, depth)) return false;

        int count = Physics.OverlapBox(rig.Origin.ToWorldPoint(ground.Point) + (Vector3.Up * (size.y + LowestRim)), held.LocalBounds.extents, rig.Origin.Rotation * turn, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (inTheWay[i] != ground.Collider && (inTheWay[i].Body is null || inTheWay[i].Body != ground.Body) && !IsHeld(inTheWay[i])) return false;
        return true;
    }
}
