namespace QuillfenVR;

// Where it has room.
public partial class PhysicsItem
{
    private const int Sides = 16, Rings = 10;
    private const float BetweenRings = 0.05f, DeepestGround = 0.5f, SameGround = 0.06f, OffGround = 0.01f, Apart = 0.02f; // metres
    private const float Level = 0.999f; // how far up level ground looks, at least

    private static readonly int Solid = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "IgnoreHands", "Water"), Water = LayerSettings.Mask("Water");

    /// <summary>For conditions that mean only what is done here.</summary>
    public static bool IsNearLocation(WorldItem item, UniqueObjectData place, float maxDistance) =>
        UniqueObjectManager.Instance.UniqueObjects.TryGetValue(place, out var there)
        && Vector3.Distance(item.Transform.Position, there.Transform.Position) <= maxDistance;

    /// <summary>What comes back to where it lay stays there, also on a plate or a pile. If others are in its way by now, or it would roll off a heap of them, it goes beside.</summary>
    public void LieHereAgain()
    {
        var space = LocalBounds.Transformed(Transform.ToWorld);
        var (hits, others) = (new RayHit[32], new Collider[32]);
        bool isOnHeap = FindGroundBelow(space.center, DeepestGround, hits, IsOther) is { Body.IsKinematic: false } below
            && (below.Normal.y < Level || below.Point.y < space.Min.y - SameGround);
        int count = Physics.OverlapBox(space.center, space.extents, Quaternion.Identity, others, Solid);
        if (isOnHeap || Array.Exists(others[..count], IsInTheWay)) GoBesideOthers();

        bool IsOther(Body body) => body != primaryRigidbody;
        bool IsInTheWay(Collider other) => other.Body is { IsKinematic: false } body && IsOther(body)
            && AllColliders.Exists(c => !c.IsTrigger && Physics.FindPenetration(c, other, out var way, out float depth) && (way.y < Level || depth > OffGround));
    }

    /// <summary>What has just come to be where other things lie goes beside them, on the same ground. Where all is full, it stays.</summary>
    public void GoBesideOthers()
    {
        var space = LocalBounds.Transformed(Transform.ToWorld);
        var (hits, others) = (new RayHit[32], new Collider[32]);
        if (FindGround(Vector3.Zero) is not { } ground || IsFree(Vector3.Zero, ground, static c => c.Body is { IsKinematic: false })) return;

        for (int i = 0; i < Sides * Rings; i++)
        {
            var aside = Quaternion.Euler(0f, 360f * i / Sides, 0f) * Vector3.Forward * (BetweenRings * (1 + (i / Sides)));
            if (FindGround(aside) is not { } there || MathF.Abs(there - ground) > SameGround || !IsFree(aside, there, static _ => true)) continue;

            Transform.Position += aside + (Vector3.Up * (there + OffGround - space.Min.y)); // from high up it would roll into them
            return;
        }

        float? FindGround(Vector3 aside) => FindGroundBelow(space.center + aside, DeepestGround, hits)?.Point.y;

        bool IsFree(Vector3 aside, float height, Predicate<Collider> counts)
        {
            var (bottom, top) = (space.Min with { y = height + OffGround }, space.Max);
            var column = Bounds.FromMinMax(bottom, top);
            var apart = aside == Vector3.Zero ? Vector3.Zero : new Vector3(Apart, 0f, Apart);
            int count = Physics.OverlapBox(column.center + aside, column.extents + apart, Quaternion.Identity, others, Solid);
            return !Array.Exists(others[..count], c => c.Body != primaryRigidbody && counts(c));
        }
    }

    /// <summary>Where the ground slopes, it would roll off before anybody can take it. There it is laid down, and lies until something takes or hits it.</summary>
    public void RestOnSlope()
    {
        var space = LocalBounds.Transformed(Transform.ToWorld);
        if (FindGroundBelow(space.center, 2f * DeepestGround, new RayHit[32]) is not { Body: null, Normal: { y: < Level } up } ground) return;
        if (Physics.Raycast(space.center, Vector3.Down, out _, ground.Distance, Water, triggers: true)) return; // it floats

        var turn = Quaternion.FromTo(Vector3.Up, up);
        var middle = ground.Point + (up * (space.extents.y + OffGround));
        primaryRigidbody.SetPose(middle + (turn * (Transform.Position - space.center)), turn * Transform.Rotation);
        primaryRigidbody.Sleep();
        primaryRigidbody.IsLaidDown = true;
    }

    /// <summary>What lies loose is no ground, unless it counts: it may be taken at any time.</summary>
    private static RayHit? FindGroundBelow(Vector3 place, float depth, RayHit[] hits, Predicate<Body> counts = null)
    {
        RayHit? highest = null;
        foreach (var hit in hits.AsSpan(0, Physics.RaycastAll(place, Vector3.Down, hits, depth, Solid)))
            if ((hit.Body is not { IsKinematic: false } || counts?.Invoke(hit.Body) == true) && !(hit.Point.y <= highest?.Point.y)) highest = hit;
        return highest;
    }
}
