namespace Tidewick.Engine;

/// <summary>Where a ray met a collider.</summary>
public struct RayHit
{
    public Collider Collider;
    public Vector3 Point;
    public Vector3 Normal;
    public float Distance;

    /// <summary>Place in the picture on a mesh collider; zero on others.</summary>
    public float U, V;

    /// <summary>The body that the collider belongs to, if any.</summary>
    public readonly Body? Body => Collider.Body;
    public readonly Transform Transform => Body is { } body ? body.Transform : Collider.Transform;
}

public sealed partial class PhysicsWorld
{
    /// <summary>The nearest hit. Colliders in which the ray starts don't count.</summary>
    public bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float distance = float.PositiveInfinity,
        int layers = AllLayers, bool triggers = false)
    {
        hit = default;
        return false;
    }

    /// <summary>One hit per collider, in no order.</summary>
    public int RaycastAll(Vector3 origin, Vector3 direction, Span<RayHit> hits, float distance = float.PositiveInfinity,
        int layers = AllLayers, bool triggers = false) => 0;

    public int OverlapSphere(Vector3 center, float radius, Span<Collider> found, int layers = AllLayers, bool triggers = false) => 0;

    public int OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Span<Collider> found,
        int layers = AllLayers, bool triggers = false) => 0;

    /// <param name="start">Center of one round end.</param>
    /// <param name="end">Center of the other.</param>
    public int OverlapCapsule(Vector3 start, Vector3 end, float radius, Span<Collider> found, int layers = AllLayers, bool triggers = false) => 0;

    /// <summary>What a box meets on its way, those included that it overlaps at its start (distance 0).</summary>
    public int SweepBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, float distance, Span<RayHit> hits,
        int layers = AllLayers, bool triggers = false) => 0;

    /// <summary>The shortest way to move a collider out of another one.</summary>
    public bool FindPenetration(Collider a, Collider b, out Vector3 direction, out float depth)
    {
        (direction, depth) = (default, 0);
        return false;
    }
}
