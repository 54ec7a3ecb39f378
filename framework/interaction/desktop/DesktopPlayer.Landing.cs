namespace QuillfenVR;

// Whoever lets go is faster than the hand: it opens when it is there. What would tip over on a glass or on its neighbours comes to stand beside them.
public partial class DesktopPlayer
{
    private const int Sides = 16, Rings = 7;
    private const float BetweenRings = 0.04f, NotOnItsPlace = 0.1f; // metres
    private const float UnmovedWithin = 1.5f; // degrees
    private const float ThickestTop = 0.08f, LowestTable = 0.3f; // metres
    private const float MostOverEdge = 0.7f; // of half its width
    private const float MostSeenOver = 0.12f; // for each metre of the line of sight

    private Aim? landing; // where the thing goes of which the player has let go
    private bool isLanding, hasLanded;
    private float letGoAt;
    private PhysicsItem neighbour; // beside which it is to stand
    private (RayHit Ground, Vector3 Item, Vector3 Way)? takenFrom;
    private bool wasAtFace; // what the hand holds

    private Aim Land(in Aim aim)
    {
        if (controls.grab.WentUp && !throwing.IsThrowing && (BackToItsPlace(aim) ?? OverEdge(aim) ?? PastEdge(aim)) is { } there) (isLanding, letGoAt, neighbour, landing) = (true, Time.RealNow, null, there);
        else if (controls.grab.WentUp && !throwing.IsThrowing && (isUnderWay || isCrowded || pouring.Glass))
        {
            (isLanding, letGoAt, neighbour) = (true, Time.RealNow, pouring.Glass);
            landing = pouring.Glass ? null : isCrowded && aim.Touches ? FindRoom(aim.Hit.Point, 0f, aim) ?? aim : aim;
        }
        else if (controls.grab.IsDown || Time.RealNow > letGoAt + MostSecondsOnTheWay || Hand.Held == null || (landing is not null && !isUnderWay)) (isLanding, landing) = (false, null);

        // A jug leaves its glass once it stands upright.
        if (isLanding && landing is null && !pouring.IsLeaning)
        {
            (landing, letGoAt) = (FindRoomBeside(neighbour, aim), Time.RealNow);
            isLanding = landing is not null;
        }
        (isUnderWay, isCrowded, pouring.Glass) = (false, false, null);
        hasLanded = !controls.grab.IsDown && (hasLanded || isLanding);
        return landing ?? aim;
    }

    /// <summary>Whoever takes a sip and lets go, with the mouse where it was, means the glass to stand where it stood.</summary>
    private Aim? BackToItsPlace(in Aim aim) =>
        wasAtFace && IsUnmoved(aim) && takenFrom is var (ground, item, _) && Hand.Held != null
        && Vector3.Distance(rig.Origin.ToLocalPoint(Hand.Held.Transform.Position), item) > NotOnItsPlace ? aim with { Touches = true, Hit = ground } : null;

    /// <summary>Whoever points at the edge of a table means the table, and not the floor before it.</summary>
    private Aim? OverEdge(in Aim aim)
    {
        var hit = aim.Hit;
        if (!aim.Touches || IsLoose(hit.Body) || receiver != null || Hand.Held is not PickupableItem { PhysicsItem: { } held } || !CanReach(Shoulder(Hand), hit.Point) || FindHollow(hit, held, out _)) return null;
        if (hit.Normal.y > MostlyUp) return HangsOver(hit.Point, HalfWidth(held) * MostOverEdge) ? FindRoom(hit.Point, 0f, aim) : null;

        var inwards = MathUtils.SetY(-hit.Normal, 0f).Normalized * (HalfWidth(held) + ItemOverSurface);
        if (!FindSurface(hit.Point + inwards + (Vector3.Up * ThickestTop), Vector3.Down, out var top, ThickestTop) || top.Normal.y < MostlyUp || IsLoose(top.Body)) return null;

        return FindRoom(top.Point, 0f, aim with { Hit = top }) ?? aim with { Hit = top };
    }

    private bool HangsOver(Vector3 place, float width)
    {
        foreach (var way in ToWalls)
            if (!FindSurface(place + (way * width) + (Vector3.Up * ThickestTop), Vector3.Down, out _, SmallItem)) return true;
        return false;
    }

    /// <summary>Whoever sees a thing over the far edge of a table means it to stand there, though the pointer is already on the floor behind, or farther than the arm is long.</summary>
    private Aim? PastEdge(in Aim aim)
    {
        var (eye, way, touches, hit) = aim;
        var shoulder = Shoulder(Hand);
        if (receiver != null || Hand.Held is not PickupableItem { PhysicsItem: { } held } || (touches && (CanReach(shoulder, hit.Point) || Greeting.IsHost(hit))) || throwing.IsAimedAtTarget(aim)) return null;

        float seen = MathF.Min(HalfWidth(held) / holdDistance, MostSeenOver);
        for (int i = 0; i < Sides * 2; i++)
        {
            var aside = HeadRotation * Quaternion.Euler(0f, 0f, 360f * i / Sides) * Vector3.Down * (i < Sides ? MathF.Min(ThumbWidth, seen) : seen);
            if (FindSurface(eye, (way + aside).Normalized, out var top) && top.Normal.y > MostlyUp && !IsLoose(top.Body) && CanReach(shoulder, top.Point)
                && top.Point.y > LowestTable && FindRoom(top.Point, 0f, aim with { Hit = top }) is { } room) return room;
        }
        return null;
    }

    /// <summary>The mouse, since the thing was taken.</summary>
    private bool IsUnmoved(in Aim aim) => takenFrom is var (_, _, way) && Vector3.Angle(aim.Way, way) < UnmovedWithin;

    private (RayHit, Vector3, Vector3)? PlaceOf(GrabbableItem taken, in Aim aim) =>
        taken is PickupableItem { PhysicsItem: { } item } && item && taken.WorldItem.GetPropertyItem<AttachItem>() is not { HasParent: true }
        && FindSurface(rig.Origin.ToLocalPoint(item.Transform.ToWorldPoint(item.LocalBounds.center)), Vector3.Down, out var ground, SmallItem)
            ? (ground, rig.Origin.ToLocalPoint(item.Transform.Position), aim.Way) : null;

    private Aim? FindRoomBeside(PhysicsItem thing, in Aim aim) =>
        thing ? FindRoom(rig.Origin.ToLocalPoint(thing.Transform.ToWorldPoint(thing.LocalBounds.center)), HalfWidth(thing) + Clearance, aim) : null;

    /// <summary>The nearest place where the held thing has room, first on the hand's own side; null where there is none. Whoever points into a full tray doesn't mean the table beside it.</summary>
    /// <param name="taken">So far around the middle.</param>
    private Aim? FindRoom(Vector3 middle, float taken, in Aim aim)
    {
        if (Hand.Held is not PickupableItem { PhysicsItem: { } held }) return null;

        float width = HalfWidth(held), nearest = taken > 0f ? taken + width : 0f;
        for (int i = 0; i < Sides * Rings; i++)
        {
            var side = Heading * Quaternion.Euler(0f, 360f * i / Sides, 0f) * Vector3.Right * Hand.SideSign;
            if (HasRoom(middle + (side * (nearest + (i / Sides * BetweenRings))) + (Vector3.Up * Clearance), width, out var ground) && (taken > 0f || ground.Body == aim.Hit.Body)) return aim with { Touches = true, Hit = ground };
        }
        return null;
    }

    private static float HalfWidth(PhysicsItem item) => MathF.Max(item.LocalBounds.extents.x, item.LocalBounds.extents.z);

    /// <summary>On level ground, with nothing loose around.</summary>
    private bool HasRoom(Vector3 over, float width, out RayHit ground)
    {
        if (!FindSurface(over, Vector3.Down, out ground, SmallItem) || IsLoose(ground.Body) || ground.Normal.y < MostlyUp) return false;

        foreach (var way in ToWalls)
            if (!FindSurface(over + (way * width), Vector3.Down, out var edge, SmallItem) || MathF.Abs(edge.Point.y - ground.Point.y) > Arrived) return false;

        var room = new Vector3(width + ItemOverSurface, SmallItem * 0.5f, width + ItemOverSurface);
        int count = Physics.OverlapBox(rig.Origin.ToWorldPoint(ground.Point) + (Vector3.Up * (room.y + ItemOverSurface)), room, Quaternion.Identity, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (IsLoose(inTheWay[i].Body) && !IsHeld(inTheWay[i])) return false;
        return true;
    }
}
