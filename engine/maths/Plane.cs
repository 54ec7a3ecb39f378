namespace Tidewick.Engine;

/// <summary>All points p with <c>dot(normal, p) + distance = 0</c>. Its front is where the normal points.</summary>
public struct Plane(Vector3 normal, float distance)
{
    public Vector3 normal = normal;
    public float distance = distance;

    public Plane(Vector3 normal, Vector3 point) : this(normal.Normalized, -Vector3.Dot(normal.Normalized, point)) { }

    /// <summary>Metres from the plane, negative behind it.</summary>
    public readonly float DistanceTo(Vector3 p) => Vector3.Dot(normal, p) + distance;
    public readonly bool IsInFront(Vector3 p) => DistanceTo(p) > 0;

    /// <summary>Whether a ray meets the plane, and how far along; negative when the plane lies behind its start.</summary>
    public readonly bool Intersects(Ray ray, out float along)
    {
        float approach = Vector3.Dot(ray.direction, normal);
        along = MathF.Abs(approach) < 1e-6f ? 0 : -DistanceTo(ray.origin) / approach;
        return along > 0;
    }
}
