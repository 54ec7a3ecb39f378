namespace QuillfenVR;

// What it carries without holding it.
public partial class PhysicsItem
{
    /// <summary>Metres between two things of which one lies on the other.</summary>
    private const float Touching = 0.025f;

    private static readonly RayHit[] Below = new RayHit[32];

    /// <summary>It lies in this, as fruit in a bowl, or on it, as a sandwich on its plate. A mug between the arms of glasses stands on the table.</summary>
    public bool Carries(Body body)
    {
        var (inside, up) = (Transform.ToLocalPoint(body.WorldCenterOfMass) - LocalBounds.center, Transform.ToLocalDirection(Vector3.Up));
        var size = LocalBounds.extents;
        float above = Vector3.Dot(inside, up);
        var aside = inside - (up * above);
        return above > -Vector3.Dot(Vector3.Abs(up), size)
            && MathF.Abs(aside.x) < size.x
            && MathF.Abs(aside.y) < size.y
            && MathF.Abs(aside.z) < size.z
            && IsUnder(body, above + size.Length);
    }

    /// <summary>Below its floor, too: what a glass has in it, as the end of a stick, doesn't carry the glass.</summary>
    private bool IsUnder(Body body, float depth)
    {
        // A mug's centre is as low as its foot.
        int count = Physics.RaycastAll(body.WorldCenterOfMass + (Vector3.Up * Touching), Vector3.Down, Below, depth + Touching);
        float floor = 0f, lowest = float.NegativeInfinity;
        foreach (ref readonly var hit in Below.AsSpan(0, count))
        {
            if (AllColliders.Contains(hit.Collider)) lowest = MathF.Max(lowest, hit.Distance);
            else if (hit.Body == body) floor = MathF.Max(floor, hit.Distance);
        }
        return lowest >= floor;
    }

    /// <summary>It carries the other one, and that doesn't hang in the air over it.</summary>
    public bool HasOnIt(PhysicsItem item) =>
        item.PrimaryRigidbody is { } body
        && Carries(body)
        && item.Middle.y - Middle.y < LocalBounds.extents.Largest + item.LocalBounds.extents.Largest;

    /// <summary>What lies in it or on it, and what lies on that: the whole heap. A pot upside down is no load of its lid.</summary>
    public IEnumerable<PhysicsItem> FindLoad()
    {
        var heap = new List<PhysicsItem> { this };
        var near = new Collider[64];
        for (int i = 0; i < heap.Count; i++)
        {
            var below = heap[i];
            // From its very bottom, where a slice may lie, to what stands on top.
            var more = Vector3.Up * (Touching / 2f);
            int count = Physics.OverlapBox(below.Middle + more, below.LocalBounds.extents + Vector3.Abs(below.Transform.ToLocalDirection(more)), below.Transform.Rotation, near);
            foreach (var collider in near.AsSpan(0, count))
            {
                if (collider.Body is { IsKinematic: false } body
                    && Carries(body)
                    && body.TryGet(out PhysicsItem item)
                    && !heap.Contains(item)
                    && !Transform.IsBelow(item.Transform))
                {
                    heap.Add(item);
                }
            }
        }
        return heap.Skip(1);
    }
}
