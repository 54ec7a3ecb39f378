using System.Collections;

namespace QuillfenVR;

// Where it has room.
public partial class PhysicsItem
{
    private const float BetweenRings = 0.05f, DeepestGround = 0.5f, SameGround = 0.06f, OffGround = 0.01f, Apart = 0.02f; // metres
    private const int MostPushes = 30;
    private const float Touch = 0.001f, Fall = 0.005f, DeepestFall = 0.1f; // metres
    private const float Small = 0.7f; // of its own size
    private const float Lying = 0.7f; // how far up the ground looks, at least, where nothing slides
    private const float Level = 0.999f; // how far up level ground looks, at least

    private static readonly int Solid = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "IgnoreHands", "Water"), Water = LayerSettings.Mask("Water");

    private Collider[] Solids => Array.FindAll(AllBelow<Collider>(), static c => c.IsActive && !c.IsTrigger);

    /// <summary>The box around it in the world, with what hangs on it.</summary>
    private Bounds Space => Bounds.Around(Solids.Select(static c => c.Bounds));

    /// <summary>For conditions that mean only what is done here.</summary>
    public static bool IsNearLocation(WorldItem item, UniqueObjectData place, float maxDistance) =>
        UniqueObjectManager.Instance.UniqueObjects.TryGetValue(place, out var there)
        && Vector3.Distance(item.Transform.Position, there.Transform.Position) <= maxDistance;

    /// <summary>What comes back to where it lay nestles between what lies there by now, be it in a jar or on a heap, and pushes none of that. Where it could only lie on smaller things, as a plate on its sandwich, it goes beside them. What is fixed in its place, however deep in the furniture, needs that for itself alone.</summary>
    public void LieHereAgain()
    {
        if (primaryRigidbody is { IsKinematic: true })
        {
            if (FindOverlap(static c => c.Body is { IsKinematic: false }) is null) return;

            primaryRigidbody.IsKinematic = false;
            GoBesideOthers();
            return;
        }
        var place = Transform.Position;
        float size = Space.extents.Length;
        for (int i = 0; FindOverlap() is var (other, way, depth); i++)
        {
            bool isStuck = i >= MostPushes; // between others: there may be room above them
            if (Vector3.Distance(place, Transform.Position) > size || (isStuck && other.GetAbove<PhysicsItem>() is { } thing && thing.Space.extents.Length < size * Small))
            {
                Transform.Position = place;
                GoBesideOthers();
                return;
            }
            Transform.Position += isStuck ? Fall * Vector3.Up : depth * way;
        }

        var free = Transform.Position;
        for (float fall = 0f; fall < DeepestFall; fall += Fall)
        {
            Transform.Position += Fall * Vector3.Down;
            if (FindOverlap() is not var (below, way, _)) continue;

            Transform.Position -= Fall * Vector3.Down;
            if (below.GetAbove<PhysicsItem>() is { } thing && thing.WorldItem.IsLeftover && thing.LiesOnFirmGround(orOn: [])) break; // there it would balance on its own core
            if (way.y > Lying || below.Body is { IsKinematic: false }) Start(StayHere());
            return;
        }
        bool isPastEdge = Vector3.Distance(place, free) > Apart;
        Transform.Position = isPastEdge ? place : free;
        if (isPastEdge) GoBesideOthers();
    }

    private IEnumerator StayHere()
    {
        primaryRigidbody.Halt();
        yield return Wait.PhysicsStep; // it has to feel what it lies on, or that would wake it

        if (HasRigidbody && !primaryRigidbody.IsKinematic && !IsBeingHeldIncludingParents) primaryRigidbody.Sleep();
    }

    /// <summary>Of all that it would push, what it is in most deeply, and the way out of that.</summary>
    private (Collider Other, Vector3 Way, float Depth)? FindOverlap(Predicate<Collider> counts = null)
    {
        var (solids, space, others) = (Solids, Space, new Collider[32]);
        (Collider Other, Vector3 Way, float Depth)? deepest = null;
        foreach (var other in others.AsSpan(0, Physics.OverlapBox(space.center, space.extents, Quaternion.Identity, others, Solid)))
            foreach (var own in solids)
                if (!other.Transform.IsBelow(Transform) && counts?.Invoke(other) != false && Physics.Layers.Collide(own.SceneObject.Layer, other.SceneObject.Layer)
                    && Physics.FindPenetration(own, other, out var way, out float depth) && depth > (deepest?.Depth ?? Touch))
                {
                    deepest = (other, way, depth);
                }
        return deepest;
    }

    /// <summary>What has just come to be where other things lie goes beside them, on the same ground. Where all is full, it goes on top of them, or stays if there is no room either.</summary>
    public void GoBesideOthers()
    {
        var space = Space;
        var (hits, others) = (new RayHit[32], new Collider[32]);
        if (FindGround(Vector3.Zero) is not { } ground || IsFree(Vector3.Zero, ground, static c => c.Body is { IsKinematic: false })) return;

        foreach (var aside in Rings.Around(Vector3.Forward, BetweenRings, BetweenRings))
        {
            if (FindGround(aside) is not { } there || there.Body != ground.Body || MathF.Abs(there.Point.y - ground.Point.y) > SameGround || !IsFree(aside, there, static _ => true)) continue;

            Transform.Position += aside + (Vector3.Up * (there.Point.y + OffGround - space.Min.y)); // from high up it would roll into them
            return;
        }

        var place = Transform.Position;
        for (float rise = 0f; rise < DeepestGround && FindOverlap() is ({ Body.IsKinematic: false }, _, _); rise += Fall) Transform.Position += Fall * Vector3.Up;
        if (FindOverlap() is not null) Transform.Position = place;

        RayHit? FindGround(Vector3 aside) => FindGroundBelow(space.center + aside, DeepestGround, hits);

        // It leans as the ground does, or each slope would be in its way.
        bool IsFree(Vector3 aside, RayHit below, Predicate<Collider> counts)
        {
            var (bottom, top) = (space.Min with { y = below.Point.y + OffGround }, space.Max);
            var column = Bounds.FromMinMax(bottom, top);
            var apart = aside == Vector3.Zero ? Vector3.Zero : new Vector3(Apart, 0f, Apart);
            var lean = Quaternion.FromTo(Vector3.Up, below.Normal);
            int count = Physics.OverlapBox(below.Point + (lean * (column.center + aside - below.Point)), column.extents + apart, lean, others, Solid);
            return !Array.Exists(others[..count], c => c.Body != primaryRigidbody && counts(c));
        }
    }

    /// <summary>Where the ground slopes, it would roll off before anybody can take it. There it is laid down, and lies until something takes or hits it.</summary>
    public void RestOnSlope()
    {
        var space = Space;
        if (FindGroundBelow(space.center, 2f * DeepestGround, new RayHit[32]) is not { Body: null, Normal: { y: < Level } up } ground) return;
        if (Physics.Raycast(space.center, Vector3.Down, out _, ground.Distance, Water, triggers: true)) return; // it floats

        var turn = Quaternion.FromTo(Vector3.Up, up);
        var middle = ground.Point + (up * (space.extents.y + OffGround));
        primaryRigidbody.SetPose(middle + (turn * (Transform.Position - space.center)), turn * Transform.Rotation);
        primaryRigidbody.Sleep();
        primaryRigidbody.IsLaidDown = true;
    }

    /// <summary>On what nobody can move: in no drawer, and on no other thing but for these.</summary>
    public bool LiesOnFirmGround(ICollection<Body> orOn)
    {
        var space = LocalBounds.Transformed(Transform.ToWorld);
        return FindGroundBelow(space.center, space.extents.y + SameGround, new RayHit[32], static _ => true) is { Body: var below } && (below is null || orOn.Contains(below));
    }

    /// <summary>What lies loose is no ground, unless it counts: it may be taken at any time. Nor is the thing itself, also while it is kept in place.</summary>
    private RayHit? FindGroundBelow(Vector3 place, float depth, RayHit[] hits, Predicate<Body> counts = null)
    {
        RayHit? highest = null;
        foreach (var hit in hits.AsSpan(0, Physics.RaycastAll(place, Vector3.Down, hits, depth, Solid)))
            if (!hit.Collider.Transform.IsBelow(Transform) && (hit.Body is not { IsKinematic: false } || counts?.Invoke(hit.Body) == true) && !(hit.Point.y <= highest?.Point.y)) highest = hit;
        return highest;
    }
}
