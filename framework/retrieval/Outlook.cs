/*
 * Tells whether a thing can be seen from where somebody in a teleport zone may stand. The
 * constructor spreads once over a grid from the zone's middle and keeps two eye heights for each
 * step it reaches. Shows then casts rays from those eyes, kept in the zone's local space, to
 * points on the thing.
 */
using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR;

/// <summary>What somebody in a zone gets to see, who also crouches and bends over tables. Things, doors and lids hide nothing: they can be moved.</summary>
internal sealed class Outlook
{
    private const float Stride = 0.2f, Crouched = 1.05f, AroundHead = 0.2f, AroundLap = 0.03f, AtEdge = 0.1f; // metres
    private const float AlmostWhole = 0.8f;

    private static readonly Vector3[] Spots = [Vector3.Zero, Vector3.Up, Vector3.Down, Vector3.Right, Vector3.Left, Vector3.Forward, Vector3.Back];

    private readonly Transform middle;
    private readonly List<Vector3> eyes = []; // in the play space
    private readonly Collider[] around = new Collider[32];
    private readonly RayHit[] between = new RayHit[32];

    /// <param name="walks">Goes wherever there is a way on foot, and doesn't just stay in the middle.</param>
    public Outlook(TeleportZone zone, bool walks)
    {
        middle = zone.Transform;
        // Without walking the room is zero, so every neighbour, 0.2 m off, fails HasRoom and only
        // the middle's two eyes remain.
        var room = walks ? zone.GetWorldSpaceBounds().extents - new Vector3(AtEdge, 0f, AtEdge) : Vector3.Zero;
        var steps = new List<(int Right, int Ahead)> { (0, 0) };
        // The list grows while it is walked, so Count must be read anew each round; Contains and
        // the bounds make it end.
        for (int i = 0; i < steps.Count; i++)
        {
            var (right, ahead) = steps[i];
            eyes.Add(At(right, EyeHeight, ahead));
            eyes.Add(At(right, Crouched, ahead));
            foreach (var next in (ReadOnlySpan<(int, int)>)[(right - 1, ahead), (right + 1, ahead), (right, ahead - 1), (right, ahead + 1)])
                if (!steps.Contains(next) && HasRoom(next, room)) steps.Add(next);
        }
    }

    private static Vector3 At(int right, float height, int ahead) => new(right * Stride, height, ahead * Stride);

    private bool HasRoom((int Right, int Ahead) step, Vector3 room)
    {
        var (lap, chest, head) = (At(step.Right, LapHeight, step.Ahead), At(step.Right, ChestHeight, step.Ahead), At(step.Right, EyeHeight, step.Ahead));
        return MathF.Abs(head.x) <= room.x
            && MathF.Abs(head.z) <= room.z
            && !IsFirm(Physics.OverlapCapsule(middle.ToWorldPoint(lap), middle.ToWorldPoint(chest), AroundLap, around, Touchable))
            && !IsFirm(Physics.OverlapSphere(middle.ToWorldPoint(head), AroundHead, around, Touchable));

        // The buffer is shared, so past count it may still hold colliders of earlier queries.
        bool IsFirm(int count) => Array.Exists(around[..count], static c => c.Body is null);
    }

    /// <summary>Whether any part of it is in sight, and near enough to be taken.</summary>
    public bool Shows(PhysicsItem thing)
    {
        var (box, toWorld) = (thing.LocalBounds, thing.Transform.ToWorld);
        // The centre and a point towards each face: a half width of 0.5 m is tested 0.4 m out.
        return Array.Exists(Spots, s => Shows(middle.ToLocalPoint(toWorld.Point(box.center + Vector3.Scale(s, box.extents * AlmostWhole)))));
    }

    private bool Shows(Vector3 place) => eyes.Exists(upright =>
    {
        if (Vector3.Distance(upright, place) > FarthestSight) return false;

        var bent = upright + Vector3.ClampLength(MathUtils.SetY(place - upright, 0f), DeepLean);
        // An eye that can bend freely looks only from there; otherwise it looks from upright.
        return IsFree(IsFree(upright, bent) ? bent : upright, place);
    });

    private bool IsFree(Vector3 from, Vector3 to)
    {
        var start = middle.ToWorldPoint(from);
        var way = middle.ToWorldPoint(to) - start;
        // A place straight below the eye needs no bend, and a ray of no length has no direction,
        // so that way counts as free.
        return way == Vector3.Zero || !Array.Exists(between[..Physics.RaycastAll(start, way.Normalized, between, way.Length, Touchable)], static h => h.Body is null);
    }
}
