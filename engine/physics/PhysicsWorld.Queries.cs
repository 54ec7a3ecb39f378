/*
 * Answers ray, sweep, overlap and penetration questions about the solver's shapes. Ray, sweep and
 * overlap queries start with Ask, which settles what changed, stores the filter and opens a new
 * search; the solver's tree then yields candidates, IsAsked sifts them and an exact test of the
 * shape decides. A collider can have several parts, so its FoundIn is stamped with the running
 * search to give it one entry in the buffer. Candidate list, search number and filter are shared,
 * so one query has to end before the next begins.
 */
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <remarks>
/// Answers into a caller's buffer are counted and never go beyond its end.
/// A layer mask has one bit for each layer. Triggers answer only when they are asked for.
/// </remarks>
public sealed partial class PhysicsWorld
{
    private readonly DynamicTree.RayCastFilterPre isAsked;
    /// <summary>
    /// A zero normal marks a ray that starts inside the shape. Refusing it here lets the tree go on
    /// to what lies behind.
    /// </summary>
    private readonly DynamicTree.RayCastFilterPost isOutside = static hit => hit.Normal != JVector.Zero;

    /// <summary>The solver's tree has another order with each start of the program, and callers may take the first.</summary>
    private static readonly Comparison<RayHit> OldestFirst = static (a, b) => a.Collider.Id.CompareTo(b.Collider.Id);

    private TriggerWatch.Sink found = new([]);
    /// <summary>
    /// Goes down from 0, so the first search is -1. A collider whose FoundIn equals it already has
    /// its entry in the caller's buffer.
    /// </summary>
    private int search;
    /// <summary>
    /// Kept in fields because the tree hands its filter nothing but the proxy.
    /// </summary>
    private int askedLayers;
    private bool asksTriggers;

    /// <summary>The nearest hit. Colliders in which the ray starts don't count.</summary>
    public bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float distance = float.PositiveInfinity,
        int layers = AllLayers, bool triggers = false)
    {
        Ask(layers, triggers);
        hit = default;
        var ray = new Ray(origin, direction);
        // Start and way grow alike in the solver, so it answers in metres.
        if (!solver.DynamicTree.RayCast(ray.origin.ToSolver(), ray.direction.ToSolver(), MathF.Min(distance, float.MaxValue), isAsked, isOutside,
            out var part, out var normal, out float reach)) return false;

        hit = Describe((RigidBodyShape)part!, ray, reach, normal);
        return true;
    }

    /// <summary>One hit for each collider, the oldest collider first.</summary>
    public int RaycastAll(Vector3 origin, Vector3 direction, Span<RayHit> hits, float distance = float.PositiveInfinity,
        int layers = AllLayers, bool triggers = false)
    {
        Ask(layers, triggers);
        var ray = new Ray(origin, direction);
        // The tree is given no limit here; the distance comes in below, as the value that a first
        // hit has to beat.
        solver.DynamicTree.Query(ref found, ray.origin.ToSolver(), ray.direction.ToSolver());
        int count = 0;
        foreach (var proxy in found.Proxies)
        {
            if (!IsAsked(proxy)) continue;

            var collider = ((IColliderPart)proxy).Collider;
            bool isKnown = collider.FoundIn == search;
            // A collider's first part has to beat the limit, a later one the hit already stored.
            // With a limit of 10, a part at 6 is taken, then one at 4 replaces it, while one at 8
            // would not.
            var hit = isKnown ? hits[collider.LastSeen.Place] : new RayHit { Distance = distance };
            if (!Try((RigidBodyShape)proxy, ray, ref hit)) continue;

            if (!isKnown)
            {
                // A full buffer doesn't end the loop: further parts may still bring nearer hits
                // for colliders that have a place.
                if (count == hits.Length) continue;

                (collider.FoundIn, collider.LastSeen) = (search, (search, count++));
            }
            hits[collider.LastSeen.Place] = hit;
        }
        // Sorting comes last, since LastSeen.Place points into the unsorted buffer.
        hits[..count].Sort(OldestFirst);
        return count;
    }

    /// <summary>
    /// A radius of zero or less is raised to the thinnest form, so this can also ask about a point.
    /// </summary>
    public int OverlapSphere(Vector3 center, float radius, Span<Collider> found, int layers = AllLayers, bool triggers = false) =>
        Overlap(new SupportPrimitives.Sphere(MathF.Max(radius, FormPlace.Thinnest) * SolverValues.Scale), center, Quaternion.Identity, found, layers, triggers);

    public int OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Span<Collider> found,
        int layers = AllLayers, bool triggers = false) => Overlap(Box(halfSize), center, rotation, found, layers, triggers);

    /// <param name="start">Centre of one round end.</param>
    /// <param name="end">Centre of the other.</param>
    public int OverlapCapsule(Vector3 start, Vector3 end, float radius, Span<Collider> found, int layers = AllLayers, bool triggers = false)
    {
        // Measured between the centres of the ends, without the radius: ends 2 m apart with radius
        // 0.5 give a half length of 1 and a capsule 3 m long.
        float halfLength = Vector3.Distance(start, end) / 2f;
        var capsule = new SupportPrimitives.Capsule(MathF.Max(radius, FormPlace.Thinnest) * SolverValues.Scale, halfLength * SolverValues.Scale);
        return Overlap(capsule, (start + end) / 2f, Quaternion.FromTo(Vector3.Up, end - start), found, layers, triggers);
    }

    /// <summary>What a box meets on its way, those included that it overlaps at its start (distance 0).</summary>
    public int SweepBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, float distance, Span<RayHit> hits,
        int layers = AllLayers, bool triggers = false)
    {
        Ask(layers, triggers);
        var box = Box(halfSize);
        var way = direction.Normalized;
        int count = 0;
        foreach (var proxy in FindNear(box, center, rotation, way * distance))
        {
            if (!IsAsked(proxy)) continue;

            var part = (RigidBodyShape)proxy;
            var collider = ((IColliderPart)part).Collider;
            // This stands for an overlap at the start: Distance stays 0, and the box's own centre
            // and the reversed way serve as point and normal.
            var hit = new RayHit { Collider = collider, Point = center, Normal = -way };
            if (!Overlaps(box, center, rotation, part))
            {
                // The way has length 1 before scaling, so reach comes out in metres. The negated
                // comparison also drops NaN, and a hit at exactly the full distance counts.
                if (!part.Sweep(box, rotation.ToSolver(), center.ToSolver(), way.ToSolver(), out _, out var point, out var normal, out float reach)
                    || !(reach <= distance))
                {
                    continue;
                }

                (hit.Point, hit.Normal, hit.Distance) = (point.ToEngine(), -normal.ToEngineAxis(), reach);
            }
            if (collider.FoundIn == search)
            {
                // Places hold until the sort, so the stored hit can be replaced right in the
                // caller's buffer.
                ref var known = ref hits[collider.LastSeen.Place];
                if (hit.Distance < known.Distance) known = hit;
                continue;
            }
            if (count == hits.Length) continue;

            (collider.FoundIn, collider.LastSeen) = (search, (search, count));
            hits[count++] = hit;
        }
        hits[..count].Sort(OldestFirst);
        return count;
    }

    /// <summary>The shortest way to move a collider out of another one.</summary>
    public bool FindPenetration(Collider a, Collider b, out Vector3 direction, out float depth)
    {
        // Only Settle is needed: the parts are compared pair by pair without the tree, so layers
        // and the trigger setting play no role.
        Settle();
        (direction, depth) = (default, 0);
        foreach (var partA in a.Parts)
        {
            foreach (var partB in b.Parts)
            {
                // The deepest pair wins. Penetration is in solver units and depth in metres: 0.4
                // is kept as 0.05 m, and a later 0.3 is passed over because 0.05 * 8 is more.
                if (!FindPenetration(partA, partB, out var normal, out float penetration) || penetration <= depth * SolverValues.Scale) continue;

                (direction, depth) = (-normal.ToEngineAxis(), penetration / SolverValues.Scale);
            }
        }
        return depth > 0;
    }

    /// <summary>Two round forms that are deep in each other have no nearest side for the solver. The box around one of them has.</summary>
    private static bool FindPenetration(RigidBodyShape a, RigidBodyShape b, out JVector normal, out float depth)
    {
        var (bodyA, bodyB) = (a.RigidBody, b.RigidBody);
        if (NarrowPhase.Collision(a, b, bodyA.Orientation, bodyB.Orientation, bodyA.Position, bodyB.Position, out _, out _, out normal, out depth)) return true;
        // Tells forms that are apart from those for which the solver merely found no way out.
        if (!NarrowPhase.Overlap(a, b, bodyA.Orientation, bodyB.Orientation, bodyA.Position, bodyB.Position)) return false;

        // The box is already aligned to the world, hence the identity rotation below. The depth
        // then leads out of this box, not out of the round form itself.
        ShapeHelper.CalculateBoundingBox(b, bodyB.Orientation, bodyB.Position, out var box);
        return NarrowPhase.Collision(a, new SupportPrimitives.Box((box.Max - box.Min) * 0.5f), bodyA.Orientation, JQuaternion.Identity, bodyA.Position, box.Center, out _, out _, out normal, out depth);
    }

    /// <summary>Takes a part's hit if it is nearer than the one found so far.</summary>
    internal static bool Try(RigidBodyShape part, in Ray ray, ref RayHit nearest)
    {
        if (!part.RayCast(ray.origin.ToSolver(), ray.direction.ToSolver(), out var normal, out float reach)) return false;
        // The caller puts its limit into nearest.Distance beforehand; a hit at exactly that
        // distance is refused.
        if (reach >= nearest.Distance || normal == JVector.Zero) return false;

        nearest = Describe(part, ray, reach, normal);
        return true;
    }

    private static RayHit Describe(RigidBodyShape part, in Ray ray, float distance, JVector normal)
    {
        var hit = new RayHit { Collider = ((IColliderPart)part).Collider, Point = ray.At(distance), Normal = normal.ToEngineAxis(), Distance = distance };
        if (part is TrianglePart triangle) hit.Uv = triangle.UvAt(hit.Point);
        return hit;
    }

    /// <summary>
    /// Has to run before each gathering of candidates, as the list is emptied here and not in
    /// FindIn.
    /// </summary>
    internal void Ask(int layers, bool triggers)
    {
        // Comes first, so that the tree knows of objects moved since the last step.
        Settle();
        (askedLayers, asksTriggers) = (layers, triggers);
        search--; // triggers count their searches upwards
        found.Proxies.Clear();
    }

    internal bool IsAsked(IDynamicTreeProxy proxy)
    {
        var part = (IColliderPart)proxy;
        var collider = part.Collider;
        // Layer 3 passes with mask 8, as 8 >> 3 is 1. AllLayers is -1, which keeps its ones when
        // shifted, so it lets each layer through.
        return (asksTriggers || !collider.IsTrigger) && ((askedLayers >> collider.SceneObject.Layer) & 1) != 0 && !part.IsLeftBehind;
    }

    private int Overlap<T>(T form, Vector3 center, Quaternion rotation, Span<Collider> colliders, int layers, bool triggers) where T : ISupportMappable
    {
        Ask(layers, triggers);
        int count = 0;
        foreach (var proxy in FindNear(form, center, rotation, default))
        {
            var collider = ((IColliderPart)proxy).Collider;
            // Stopping is right here, unlike in the sweep: an overlap has no distance that a later
            // part could better.
            if (count == colliders.Length) break;
            if (collider.FoundIn == search || !IsAsked(proxy) || !Overlaps(form, center, rotation, (RigidBodyShape)proxy)) continue;

            // Stamped only after a real overlap, so a part that misses leaves the collider's other
            // parts their chance.
            collider.FoundIn = search;
            colliders[count++] = collider;
        }
        colliders[..count].Sort(static (a, b) => a.Id.CompareTo(b.Id));
        return count;
    }

    /// <summary>Gathers the parts whose boxes a form touches on its way.</summary>
    internal List<IDynamicTreeProxy> FindNear<T>(in T form, Vector3 center, Quaternion rotation, Vector3 way) where T : ISupportMappable
    {
        ShapeHelper.CalculateBoundingBox(form, rotation.ToSolver(), center.ToSolver(), out var box);
        var to = way.ToSolver();
        // Spans the box at the start and at the end: -4 to 4 with a way of 2 m, 16 in the solver,
        // becomes -4 to 20.
        return FindIn(new JBoundingBox(JVector.Min(box.Min, box.Min + to), JVector.Max(box.Max, box.Max + to)));
    }

    /// <summary>
    /// Returns the shared list itself, which the next Ask empties.
    /// </summary>
    internal List<IDynamicTreeProxy> FindIn(in JBoundingBox box)
    {
        solver.DynamicTree.Query(ref found, box);
        return found.Proxies;
    }

    private static bool Overlaps<T>(in T form, Vector3 center, Quaternion rotation, RigidBodyShape part) where T : ISupportMappable =>
        NarrowPhase.Overlap(form, part, rotation.ToSolver(), part.RigidBody.Orientation, center.ToSolver(), part.RigidBody.Position);

    /// <summary>
    /// Each side is raised to the thinnest by itself, so a flat box keeps its other two.
    /// </summary>
    private static SupportPrimitives.Box Box(Vector3 halfSize) => new(Vector3.Max(halfSize, Vector3.One * FormPlace.Thinnest).ToSolver());
}
