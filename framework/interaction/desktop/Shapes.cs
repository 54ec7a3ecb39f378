using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>What things are like for a hand: whether they lie loose, stand on their own, can be carried off.</summary>
internal static class Shapes
{
    /// <summary>Longer than wide by so much: a stick, to knock about with.</summary>
    private const float StickLength = 3.5f;

    /// <summary>Height of a plate or tray by its width.</summary>
    private const float Flat = 0.4f;

    /// <summary>Thickness of a photo by its width, at most.</summary>
    private const float Sheet = 0.1f;

    private const float WidestHandle = 0.1f; // metres

    /// <summary>Too little for its height, to stand on.</summary>
    public const float Thin = 0.2f;

    /// <summary>What a hand grabs through what it points at. Some things, as waffles, have grips of their own around their solid parts.</summary>
    public static GrabbableItem ItemAt(in RayHit hit) => ItemOn(hit.Collider);

    public static GrabbableItem ItemOn(Collider collider)
    {
        var item = collider.TryGet(out InteractableColliderPointer pointer) ? pointer.GrabbableItem : collider.Body?.Get<PickupableItem>();
        return item ? item : null;
    }

    public static bool HangsOn(Collider collider, GrabbableItem rack) =>
        collider is not null && ItemOn(collider) is { } hung && hung != rack && hung.Transform.IsBelow(rack.Transform);

    /// <summary>The hand has to close right around a handle, and around what it takes from the side.</summary>
    public static bool LeadsToHandle(in RayHit hit) => ItemAt(hit) is { } item
        && (IsTethered(item) || hit.Normal.y < MostlyUp);

    /// <summary>A hand closes around it to move what it belongs to. A lid or a drawer is wider, and carries things, unless they fall through it, as through the grip of a paddle.</summary>
    public static bool IsHandle(in RayHit hit)
    {
        if (hit.Collider.SceneObject.Layer == HandleOnly) return true;
        if (ItemAt(hit) is not { } item || !IsTethered(item)) return false;

        var size = hit.Collider.LocalBounds.Size;
        return size.x + size.y + size.z - size.Largest - size.Smallest < WidestHandle;
    }

    /// <summary>What can't come along: a wheel, a cord, a thing on a rail.</summary>
    public static bool IsTethered(GrabbableItem held) =>
        held is not PickupableItem or PositionalGrabbableController
        || (held.Get<BodyLink>() is { } link && !Trails(link.ConnectedBody, held));

    /// <summary>It comes along behind the held thing, as the ball on a paddle's string. A rope hangs somewhere.</summary>
    public static bool Trails(Body other, GrabbableItem held) =>
        other is { IsKinematic: false }
        && !(other.Mass > held.Rigidbody?.Mass)
        && other.GetAbove<Rope>() is null;

    public static bool IsLoose(Body body) => body is { IsKinematic: false } && !IsButton(body) && !OnlyGivesWay(body);

    /// <summary>It sinks under what lies on it, and can't tip over, as the tray of a scale.</summary>
    private static bool OnlyGivesWay(Body body) => (body.FrozenAxes | FrozenAxes.PositionY) == FrozenAxes.All;

    /// <summary>From above, as a wind chime: it gives way to what comes from beside, and nothing gets over it. A button only has its guide up there.</summary>
    public static bool Hangs(Body body) =>
        body is not null
        && !IsButton(body)
        && body.TryGet(out BodyLink link)
        && link.Transform.ToWorldPoint(link.Anchor).y > body.WorldCenterOfMass.y + Clearance;

    /// <summary>It doesn't move before somebody takes it, as a slice on its pile.</summary>
    public static bool IsFixedUntilTaken(in RayHit hit) => !IsButton(hit.Body) && ItemAt(hit) is { } item && !IsTethered(item);

    /// <summary>It is pressed, played or turned round again and again, and stays where it is. A door or a lever is elsewhere after a click.</summary>
    public static bool IsPlayed(in RayHit hit) =>
        hit.Body is not null
        && (ItemAt(hit) is { } item ? item.Get<ITurnsRound>() is not null : !IsLoose(hit.Body));

    /// <summary>It stands firm. So does what comes and goes as a whole, as a kitchen with its tray.</summary>
    public static bool IsFurniture(in RayHit hit) =>
        hit.Body is null
        || (hit.Body.IsKinematic && !IsButton(hit.Body) && ItemAt(hit) == null);

    /// <summary>Something to take, loose or on a pile or a stand, and no furniture.</summary>
    public static bool IsThing(in RayHit hit) => IsThing(hit.Body, hit.Collider);

    public static bool IsThing(Body body) => IsThing(body, body);

    private static bool IsThing(Body body, Component part) =>
        IsLoose(body)
        || (part?.GetAbove<PickupableItem>() is { } item && !IsTethered(item));

    /// <summary>A lever or a dial of something that a hand would push over.</summary>
    public static bool IsOnLooseThing(in RayHit hit) =>
        !IsButton(hit.Body)
        && ItemAt(hit) is { } handle
        && IsTethered(handle)
        && handle.Transform.Parent is { } parent
        && IsLoose(parent.GetAbove<Body>());

    public static bool IsButton(Body body) => body is not null && body.TryGet<PushableButton>(out _);

    /// <summary>What only hung somewhere until a hand took it falls, as all else does.</summary>
    public static bool StaysInAir(Component thing) => thing.Get<IHangsInAir>() is { StaysWhereLetGo: true };

    /// <summary>A tool or a camera has its own place in the hand, which aims it. All else stays as it was taken.</summary>
    public static bool IsAimed(Component held) => held.TryGet(out AutoOrientPickupable _);

    public static bool CracksInHand(GrabbableItem held) => held.WorldItem.GetPropertyItem<BreakableItem>() is { CracksInHand: true };

    public static bool IsStick(Vector3 size)
    {
        float longest = MathF.Max(size.x, MathF.Max(size.y, size.z)), shortest = MathF.Min(size.x, MathF.Min(size.y, size.z));
        return longest > StickLength * (size.x + size.y + size.z - longest - shortest);
    }

    public static bool IsFlat(Vector3 size) => size.y < Flat * MathF.Min(size.x, size.z);

    /// <summary>All over, as an egg.</summary>
    public static bool IsRound(PhysicsItem item) => HasRoundPart(item) && item.AllColliders.TrueForAll(static p => p.IsTrigger || p.IsRound);

    public static bool HasRoundPart(PhysicsItem item) => item.AllColliders.Exists(static p => !p.IsTrigger && p.IsRound);

    /// <summary>A flat box below says that a tall thing is made to stand on that, as a candle.</summary>
    public static bool HasFoot(PhysicsItem item)
    {
        var whole = item.LocalBoundsNoChildren;
        if (whole.Size.y <= MathF.Max(whole.Size.x, whole.Size.z)) return false;

        foreach (var part in item.AllColliders)
            if (part is BoxCollider { IsTrigger: false } box
                && box.Transform == item.Transform
                && IsFlat(box.Size)
                && box.Center.y < whole.Min.y + box.Size.y) return true;
        return false;
    }

    /// <summary>Upright, it would stand on a thin end, as a lollipop. What hangs in the air needs no foot.</summary>
    public static bool FallsOver(PhysicsItem item)
    {
        var (size, toItem) = (item.LocalBounds.extents, item.Transform.ToWorld.Inverse);
        return size.y > MathF.Max(size.x, size.z)
            && !StaysInAir(item)
            && (IsLikeAnEgg(item) || FallsOver(item, part => part.LocalBounds.Transformed(toItem * part.Transform.ToWorld), size.y));
    }

    /// <summary>It doesn't stay on its tip, and rolls a little on its side.</summary>
    public static bool IsLikeAnEgg(PhysicsItem item) => item.AllColliders.FindAll(static p => !p.IsTrigger) is [CapsuleCollider { Axis: 1 }];

    public static Vector3 LongSideOf(Vector3 size) =>
        size.x == size.Largest ? Vector3.Right : size.y == size.Largest ? Vector3.Up : Vector3.Forward;

    /// <param name="around">The box around one of its parts, as it will stand.</param>
    /// <param name="height">Half of the whole.</param>
    public static bool FallsOver(PhysicsItem item, Converter<Collider, Bounds> around, float height)
    {
        var parts = item.AllColliders.FindAll(static p => p is { IsTrigger: false, IsActive: true }).ConvertAll(around);
        if (parts.Count == 0 || HasFoot(item)) return false;

        var foot = parts.MinBy(static p => p.Min.y);
        float lowest = foot.Min.y;
        foreach (var part in parts)
            if (part.Min.y < lowest + Clearance) foot.Encapsulate(part);
        return MathF.Max(foot.extents.x, foot.extents.z) < height * Thin;
    }

    /// <summary>The way that the front of a photo or card looks, or its back; null for what is thicker, and could stand on its edge.</summary>
    public static Vector3? FaceOf(PhysicsItem item)
    {
        var size = item.LocalBounds.extents;
        var way = size.x < MathF.Min(size.y, size.z) ? Vector3.Right : size.y < size.z ? Vector3.Up : Vector3.Forward;
        return Vector3.Dot(size, way) < Sheet * (size.x + size.y + size.z - size.Largest - Vector3.Dot(size, way)) ? way : null;
    }

    /// <summary>Whoever lays down a photo sees the same side of it as before.</summary>
    /// <param name="turn">As it is held, in the play space.</param>
    public static Quaternion LaidOpen(PhysicsItem item, Quaternion turn, Quaternion heading)
    {
        if (FaceOf(item) is not { } face) return turn;

        var side = turn * face;
        return Quaternion.FromTo(side, Vector3.Dot(side, Vector3.Up + (heading * Vector3.Back)) < 0f ? Vector3.Down : Vector3.Up) * turn;
    }

    public static float HalfWidth(PhysicsItem item) => MathF.Max(item.LocalBounds.extents.x, item.LocalBounds.extents.z);

    public static Vector3 SizeOf(PhysicsItem held, Quaternion turn)
    {
        var size = held.LocalBounds.extents;
        return (Vector3.Abs(turn * Vector3.Right) * size.x) + (Vector3.Abs(turn * Vector3.Up) * size.y) + (Vector3.Abs(turn * Vector3.Forward) * size.z);
    }

    public static float Footprint(PhysicsItem item)
    {
        var size = item.LocalBounds.Size;
        return size.x * size.y * size.z / MathF.Min(size.x, MathF.Min(size.y, size.z));
    }
}
