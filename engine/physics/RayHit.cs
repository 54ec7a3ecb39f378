namespace Tidewick.Engine;

/// <summary>Where a ray or a sweep met a collider.</summary>
public record struct RayHit
{
    public Collider Collider;
    public Vector3 Point;
    public Vector3 Normal;
    public float Distance;

    /// <summary>Place in the picture on a mesh that stands still; zero elsewhere.</summary>
    public Vector2 Uv;

    /// <summary>The body that the collider belongs to, if any.</summary>
    public readonly Body? Body => Collider.Body;

    /// <summary>The hit body's transform, or else the collider's own.</summary>
    public readonly Transform Transform => Body is { } body ? body.Transform : Collider.Transform;

    public override readonly string ToString() => Collider == null ? "nothing" : $"{Collider.Name} at {Point}";
}
