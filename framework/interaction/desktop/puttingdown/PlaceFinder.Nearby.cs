using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

// Not quite where the pointer is: on top of that, before or beside it, on firm ground.
internal sealed partial class PlaceFinder
{
    private const float HighestLip = 0.04f, TallestCabinet = 0.5f; // metres
    private const float FarthestFloor = 3f; // metres from the eyes
    private const float MostSeenOver = 0.12f; // for each metre of the line of sight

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
        if (heap.Point.y > place.y || TakingIn.FallsOverOthers(opening, ground.Body, held)) return BackAgain(aim); // it would roll off

        ground.Point += player.Heading * Vector3.Right * (Hand.SideSign * 2f * Clearance); // right on top of another, an apple would balance
        return aim with { Hit = ground };
    }

    private Aim? OffButton(in Aim aim, PhysicsItem held) =>
        IsButton(aim.Hit.Body) ? OffTop(aim) ?? BackAgain(aim) ?? (LiesAtHand(held) ? aim : null) : null;

    /// <summary>Nothing lies on the front of a thing: whoever lets go there means the slot in it, as the keyhole beside a padlock.</summary>
    private Aim? IntoSlotInFront(in Aim aim, PhysicsItem held)
    {
        if (!aim.Touches || aim.Hit.Normal.y > MostlyUp) return null;
        if (Hand.Held.WorldItem.GetPropertyItem<AttachItem>() is not { } item) return null;

        return player.Slots.FindInFront(aim.Hit, item) is { } slot && Reaches(GoingBack.PlaceOf(slot)) ? GoingBack.Towards(slot, aim) : null;
    }

    /// <summary>Whoever points at the edge of a table means the table, and not the floor before it. Off a
    /// slope, what is flat would slide down and be lost: it goes back.</summary>
    private Aim? OverEdge(in Aim aim, PhysicsItem held)
    {
        var hit = aim.Hit;
        if (IsHandle(hit)) return null; // it has no top

        bool slidesOff = hit.Normal.y is > SteepestSlope and < SlightestSlope && IsFlat(Room.SizeThere(held));
        return (hit.Normal.y > MostlyUp ? OntoTop(aim, held) : OntoTopBehind(aim, held)) ?? (slidesOff ? GoingBack.WhereTaken(aim) : null);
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

        return Room.Find(top.Point, 0f, aim with { Hit = top }) ?? BeforeFront(aim) ?? OffTop(aim) ?? GoingBack.OntoItsHolder(aim) ?? aim with { Hit = top };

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
        for (int i = 0; i < Rings.Sides * 2; i++)
        {
            var aside = player.HeadRotation * Quaternion.Euler(0f, 0f, 360f * i / Rings.Sides) * Vector3.Down * (i < Rings.Sides ? MathF.Min(ThumbWidth, seen) : seen);
            if (!player.FindSurface(eye, (way + aside).Normalized, out var top)) continue;

            // What is let go right beside a thing with a slot for it goes there, as a hat beside a snowman's face; or over the rim of a crate, into it.
            if (Reaches(top.Point)
                && (TakingIn.ShowsSlotFor(top, held) || (!IsThing(top) && WouldStayIn(top, held))))
            {
                return new(eye, (top.Point - eye).Normalized, true, top);
            }

            bool isTable = top.Normal.y >= MostlyUp && IsFurniture(top) && top.Point.y >= RoomFinder.LowestTable; // no lid
            if (!isTable || player.Posture.FindLacking(player.Shoulder(Hand), top.Point) > MostKneeling) continue;
            if (Room.Find(top.Point, 0f, aim with { Hit = top }) is not { } room || !Room.IsWellInSight(room.Hit.Point) || Room.IsSwallowedAt(room.Hit.Point, held)) continue;

            StepsCloser = !Reaches(top.Point);
            return room;
        }
        return null;
    }

    /// <summary>It is no bin, nor steep, as a board with pins, nor full of fruit on which a mug would fall over.</summary>
    private bool WouldStayIn(in RayHit hit, PhysicsItem held) =>
        player.Hollows.Find(hit, held, out var opening)
        && player.FindSurface(opening, Vector3.Down, out var floor, Hollows.Deepest, pastThings: true)
        && floor.Normal.y > MostlyUp
        && !Room.IsSwallowedAt(floor.Point, held)
        && !TakingIn.FallsOverOthers(opening with { y = floor.Point.y + Room.SizeThere(held).y }, floor.Body, held);

    /// <summary>Before a wall or the sky a thing hangs in the air, and nobody means it to fall: it
    /// comes down onto the table below it, and beside what lies there; best in the picture.</summary>
    private Aim? StraightDown(in Aim aim, PhysicsItem held)
    {
        if (!IsDropped || TakingIn.IsCollecting(player.MiddleOf(held))) return null;

        bool isBeforeWall = Placing.IsFixedWall(aim) && !Greeting.IsHost(aim.Hit);
        if (isBeforeWall && !IsHollow(aim.Hit, held) && player.Placing.IntoMouth(Hand, aim.Hit, Quaternion.Identity) is null)
        {
            var room = Room.Find(player.MiddleOf(held), 0f, aim, player.Heading * Vector3.Forward, RoomFinder.HighestFront);
            if (room?.Hit.Point.y > RoomFinder.LowestTable) return room;
        }
        var middle = player.MiddleOf(held);
        if (!IsSo(When.IsOutOfReach, aim, held)
            || !player.FindSurface(middle, Vector3.Down, out var below, middle.y - RoomFinder.LowestTable))
        {
            return null;
        }

        var onto = aim with { Touches = true, Hit = below };
        if (IsSo(When.IsOnThing, onto, held)) return OffUnsteady(onto, held);

        float height = middle.y - below.Point.y + Clearance;
        if (!IsSo(When.IsOnFurniture, onto, held) || Room.Find(middle, 0f, onto, player.Heading * Vector3.Forward, height + Clearance) is not { } there) return null;
        if (Room.IsWellInSight(there.Hit.Point)) return there;

        return Room.FindAtHand(held, UprightTurn(held), inPicture: true, onTable: true) is { } seen ? aim with { Touches = true, Hit = seen } : there;
    }

    /// <summary>Nobody means a thing to fall to their feet, out of sight: they stoop and put it down. Where something stands
    /// in the way of their head, it is there at once.</summary>
    private Aim? TowardsPointer(in Aim aim, PhysicsItem held)
    {
        if (!IsDropped || StaysInAir(Hand.Held)) return null;

        var turn = UprightTurn(held);
        var pointedAt = aim.Touches ? aim.Hit.Point : aim.Eye + (aim.Way * FarthestSight);
        // Who points far away, past a table, doesn't mean the grass beside that.
        bool isAimed = player.FindSurface(aim.Eye, aim.Way, out var far, FarthestFloor), meansFloor = isAimed && far.Point.y < RoomFinder.LowestTable;
        var table = meansFloor ? null : Room.FindAtHand(held, turn, inPicture: true, pointedAt, onTable: true);
        if (table is null && !meansFloor && GoingBack.OntoItsHolder(aim) is { } holder) return holder;

        // Who points at the sky takes no step to a table, but has it back on its own, if that is in the picture.
        bool isTableAtHand = table is { Point: var top } && Reaches(top);
        if (!isAimed && !isTableAtHand && (GoingBack.OntoItsHolder(aim) ?? GoingBack.WhereTaken(aim)) is { } back && (!back.Touches || IsTableInPicture(back.Hit.Point))) return back;
        if ((table ?? Room.FindAtHand(held, turn, inPicture: true, pointedAt)) is not { Point: var place } ground) return BackAgain(aim) ?? (LiesInView(held) ? aim : null);

        bool isInReach = Reaches(place);
        if ((!isInReach && player.Posture.IsHeadInHole) || (place.y < RoomFinder.LowestTable && !player.Posture.CanKneelTo(player.Shoulder(Hand), place)))
        {
            inSight = LaidOn(place, held, turn);
            return aim;
        }
        StepsCloser = !isInReach;
        return aim with { Touches = true, Hit = ground };
    }

    private bool IsTableInPicture(Vector3 place) => place.y >= RoomFinder.LowestTable && Room.IsInPicture(place);

    /// <summary>Nobody means the floor before a front, or below a slope off which the thing would slide: it goes onto the table there, onto the front's top, or back.</summary>
    private Aim? OffFront(in Aim aim, PhysicsItem held)
    {
        var hit = aim.Hit;
        bool isLever = IsHandle(hit) || (ItemAt(hit) is { } lever && IsTethered(lever) && hit.Normal.y < MostlyUp); // round, it is still on a front
        if (!isLever && hit.Normal.y is < -SteepestSlope or > MostlyUp) return null;
        if (BeforeFront(aim) is { } before) return before;
        if (hit.Point.y < RoomFinder.LowestTable || Greeting.IsHost(hit) || TakingIn.IsCollecting(hit.Point)) return null;

        bool hasTop = player.FindSurface(hit.Point + Inwards(hit.Normal, held) + (Vector3.Up * TallestCabinet), Vector3.Down, out var top, TallestCabinet, pastThings: true)
            && !IsThing(top)
            && top.Point.y < player.Shoulder(Hand).y;
        return (hasTop ? Room.Find(top.Point, 0f, aim with { Hit = top }) : null) ?? GoingBack.WhereTaken(aim) ?? GoingBack.BesideItsPile(aim) ?? BackAgain(aim) ?? (LiesAtHand(held) ? aim : null);
    }

    /// <summary>Null without a table there.</summary>
    private Aim? BeforeFront(in Aim aim) =>
        IsUpright(aim.Hit) && Room.FindTable(aim.Hit.Point + (MathUtils.SetY(aim.Hit.Normal, 0f).Normalized * Clearance)) is { } table
            ? Room.Find(table.Point, 0f, aim with { Hit = table }) ?? GoingBack.WhereTaken(aim) : null;

    /// <summary>What would fall off the thing under the pointer goes to where it can stand on that,
    /// or else beside it, or back. What is flat, or belongs there, stays.</summary>
    private Aim? OffUnsteady(in Aim aim, PhysicsItem held)
    {
        var hit = aim.Hit;
        if (player.Pouring.Glass || (Greeting.IsHost(hit) && ItemAt(hit) == null)) return null;
        if (StaysInAir(Hand.Held) && !ITakesPhotos.IsCamera(Hand.Held)) return null; // it hangs above that; a camera was aimed at it from elsewhere

        var below = hit.Collider.GetAbove<PhysicsItem>();
        var size = Room.SizeThere(held);
        bool isWide = hit.Collider is not SphereCollider && (!below || HalfWidth(below) > RoomFinder.MostOverEdge * MathF.Max(size.x, size.z));
        var (top, normal) = player.Placing.PlaceOn(hit);
        bool liesFlat = isWide && IsFlat(size) && normal.y > MostlyUp && Room.StandsOn(top + (Vector3.Up * ThickestTop), hit with { Point = top }, size, ThickestTop);
        if (liesFlat) return null;
        if ((player.Hollows.Find(hit, held, out var opening) && !TakingIn.FallsOverOthers(opening, hit.Body, held))
            || (IsLoose(hit.Body) && TakingIn.LiesInHollow(hit, held))
            || TakingIn.ShowsSlotFor(hit, held)
            || TakingIn.TakesOntoItself(hit, held))
        {
            return null;
        }

        return Room.Find(top, 0f, aim)
            ?? TakingIn.IntoGap(aim, held)
            ?? Room.FindBeside(below, aim, below ? MathUtils.SetY(hit.Point - player.MiddleOf(below), 0f).Normalized : default)
            ?? BackAgain(aim)
            ?? (LiesAtHand(held) ? aim : null);
    }

    /// <summary>What stands there leaves no room right below the pointer.</summary>
    public Aim? NearPointer(in Aim aim, PhysicsItem held) =>
        aim.Touches && (player.Placing.IsCrowded || IsHeldBack(aim, held) || HangsElsewhere(aim, held)) ? Room.Find(aim.Hit.Point, 0f, aim) : null;

    /// <summary>On something firm, else at the glass's side, or back.</summary>
    public Aim? BesideGlass(in Aim aim, PhysicsItem glass) =>
        (aim.Touches && !IsLoose(aim.Hit.Body) && aim.Hit.Normal.y > MostlyUp ? Room.Find(aim.Hit.Point, 0f, aim) : null)
        ?? Room.FindBeside(glass, aim, player.Heading * Vector3.Right * Hand.SideSign)
        ?? BackAgain(aim);

    /// <summary>What doesn't stand on a machine or a heap of snow comes to stand beside it, or goes back.</summary>
    private Aim? OffTop(in Aim aim)
    {
        var room = Room.Find(aim.Hit.Point + (Vector3.Up * ThickestTop), Clearance, aim, player.Heading * Vector3.Back, RoomFinder.HighestFront);
        return room?.Hit.Point.y > RoomFinder.LowestTable ? room : GoingBack.WhereTaken(aim);
    }

    /// <summary>A tool is held before the player, wherever they point, and a lollipop upright: whether it has room there hasn't shown yet.</summary>
    private bool IsHeldBack(in Aim aim, PhysicsItem held) =>
        aim.Hit.Normal.y > MostlyUp && (IsAimed(held) || player.HasToLieDown(Hand)) && !IsHollow(aim.Hit, held);

    /// <summary>It hangs where it could pour onto what the pointer is on, or over what stands there: let go like that, it would fall over.</summary>
    private bool HangsElsewhere(in Aim aim, PhysicsItem held) =>
        aim.Hit.Normal.y > MostlyUp
        && Receiver == null
        && !player.Pouring.Glass // beside that it has a place
        && !IsHollow(aim.Hit, held)
        && player.PuttingDown.PoseOn(aim.Hit, held) is var (place, turn)
        && Vector3.Distance(place + (turn * held.LocalBounds.center), held.Middle) > RightBefore;

    /// <summary>From the edge of what is there to where the held thing would stand on it.</summary>
    private static Vector3 Inwards(Vector3 outwards, PhysicsItem held)
    {
        var size = held.LocalBounds.extents;
        return MathUtils.SetY(-outwards, 0f).Normalized * ((IsStick(size) ? MathF.Min(size.x, size.z) : HalfWidth(held)) + ItemOverSurface);
    }
}
