namespace QuillfenVR;

// What stands there stays there: hands go over it, or stop before it.
public partial class DesktopPlayer
{
    private const float Clearance = 0.025f, ClimbSpeed = 1.2f, LoadedClimbSpeed = 0.4f, MostClimb = 0.35f;

    /// <summary>Longer than wide by so much: a stick, to knock about with.</summary>
    private const float StickLength = 3.5f;

    private readonly Collider[] inTheWay = new Collider[32];

    /// <summary>Over what lies between, not through it.</summary>
    private static Vector3 PastThings(DesktopHand hand, Vector3 position) =>
        position.y > hand.Position.y ? UpThenAcross(hand, position) : AcrossThenDown(hand, position);

    /// <summary>A hand that is on its way elsewhere is lifted, or it would sweep along what lies there.</summary>
    private float LiftOnTheWay => MathF.Min(pointerSpeed.Length * LiftPerPointer, MostLift);

    private float RiseOnTheWay(DesktopHand hand, Vector3 position, float surface)
    {
        int steps = Math.Clamp((int)MathF.Ceiling(Vector3.Distance(hand.Position, position) / LongestStep), 1, 5);
        float rise = 0f;
        for (int i = 1; i <= steps; i++) rise = MathF.Max(rise, RiseUnder(hand, Vector3.Lerp(hand.Position, position, i / (float)steps), surface));
        return rise;
    }

    /// <summary>How much higher than a surface anything is that the hand would touch in a place: with its fingers, or with what it holds by the rim.</summary>
    private float RiseUnder(DesktopHand hand, Vector3 position, float surface)
    {
        if (hand.Held == null) return RiseAt(position + (hand.Rotation * Vector3.Forward * FingersBeforeSurface), surface);

        var item = hand.Held.PhysicsItem;
        var bounds = item.LocalBounds;
        var way = position - rig.Origin.ToLocalPoint(hand.Interaction.Transform.Position);
        float rise = RiseAt(rig.Origin.ToLocalPoint(item.Transform.ToWorldPoint(bounds.center)) + way, surface);
        for (int i = 0; i < 8; i++)
        {
            var side = 0.8f * Vector3.Scale(bounds.extents, new Vector3((i & 1) == 0 ? 1 : -1, (i & 2) == 0 ? 1 : -1, (i & 4) == 0 ? 1 : -1));
            rise = MathF.Max(rise, RiseAt(rig.Origin.ToLocalPoint(item.Transform.ToWorldPoint(bounds.center + side)) + way, surface));
        }
        return rise;
    }

    /// <summary>Loose things count, but not those that lie in the held one, and for it also low steps.</summary>
    private float RiseAt(Vector3 place, float surface)
    {
        if (!FindSurface(place + (Vector3.Up * SmallItem), Vector3.Down, out var under)) return 0f;

        float rise = Math.Clamp(under.Point.y - surface, 0f, SmallItem);
        if (under.Body is not { IsKinematic: false } body) return Hand.Held != null && rise < HighestStep ? rise : 0f;
        if (Hand.Held is not { } held) return body == wanted ? 0f : rise;
        return IsInHeld(body, held) ? 0f : rise;
    }

    /// <summary>However fast the mouse is: what the hand carries stops before loose things, and climbs over them. Not while it is being used.</summary>
    private void KeepClear(DesktopHand hand, Vector3 before, float seconds)
    {
        if (controls.use.IsDown || controls.toFace.IsDown || hand.Held is not PickupableItem { PhysicsItem: { } item } || IsStick(item.LocalBounds.Size)) return;

        var step = MathUtils.SetY(hand.Position - before, 0f);
        if (step.LengthSquared < 1e-8f) return;

        var origin = rig.Origin;
        var way = origin.ToWorldDirection(step.Normalized);
        var middle = item.Transform.ToWorldPoint(item.LocalBounds.center) + origin.ToWorldPoint(hand.Position) - hand.Interaction.Transform.Position;
        int count = Physics.OverlapBox(middle + (way * Clearance), item.LocalBounds.extents, item.Transform.Rotation, inTheWay, Touchable);
        float top = float.NegativeInfinity;
        for (int i = 0; i < count; i++)
        {
            if (!IsLoose(inTheWay[i].Body) || IsHeld(inTheWay[i]) || IsInHeld(inTheWay[i].Body, hand.Held)) continue;
            if (Vector3.Dot(inTheWay[i].ClosestPoint(middle) - middle, way) > 0f) top = MathF.Max(top, inTheWay[i].Bounds.Max.y);
        }
        if (float.IsNegativeInfinity(top)) return;

        float climb = top - middle.y + item.LocalBounds.extents.y > MostClimb ? 0f : IsLoaded(hand.Held) ? LoadedClimbSpeed : ClimbSpeed;
        hand.Climb(before, MathF.Max(climb, (hand.Position.y - before.y) / seconds), seconds);
    }

    private static bool IsStick(Vector3 size)
    {
        float longest = MathF.Max(size.x, MathF.Max(size.y, size.z)), shortest = MathF.Min(size.x, MathF.Min(size.y, size.z));
        return longest > StickLength * (size.x + size.y + size.z - longest - shortest);
    }

    /// <summary>Something lies on it, or in it.</summary>
    private bool IsLoaded(GrabbableItem held)
    {
        if (held is not PickupableItem { PhysicsItem: { } item }) return false;

        int count = Physics.OverlapBox(item.Transform.ToWorldPoint(item.LocalBounds.center) + (Vector3.Up * Clearance), item.LocalBounds.extents, item.Transform.Rotation, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (IsLoose(inTheWay[i].Body) && !IsHeld(inTheWay[i]) && IsInHeld(inTheWay[i].Body, held)) return true;
        return false;
    }

    /// <summary>As fruit in a bowl, or a sandwich on its plate.</summary>
    private static bool IsInHeld(Body body, GrabbableItem held)
    {
        var (inside, bounds) = (held.Transform.ToLocalPoint(body.Position), held.PhysicsItem.LocalBounds);
        return inside.y > bounds.Min.y
            && MathF.Max(MathF.Abs(inside.x - bounds.center.x) - bounds.extents.x, MathF.Abs(inside.z - bounds.center.z) - bounds.extents.z) < 0f;
    }
}
