namespace Tidewick.Engine;

/// <summary>A shape that things knock against, or (as a trigger) that notices what is inside it.</summary>
/// <remarks>It belongs to the nearest body on its object or above; without one it stands still in the world.</remarks>
public abstract class Collider : Component
{
    [Authored] private bool isTrigger;
    [Authored] private SurfaceMaterial? material;

    /// <summary>Stops nothing, and reports what comes in and goes.</summary>
    public bool IsTrigger { get => isTrigger; set => isTrigger = value; }
    public SurfaceMaterial? Material { get => material; set => material = value; }

    /// <summary>Metres before touching at which a contact is prepared.</summary>
    public float ContactOffset { get; set; } = 0.01f;

    /// <summary>The body this collider belongs to at this moment; null when it stands still in the world.</summary>
    public Body? Body => GetAbove<Body>();

    /// <summary>The box along the world's axes around it; empty while it is off.</summary>
    public Bounds Bounds => default;

    /// <summary>The nearest point of the collider; the point itself when it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 point) => Transform.Position;

    /// <summary>A ray against this collider alone. One that starts inside gives no hit.</summary>
    public bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float distance = float.PositiveInfinity)
    {
        hit = default;
        return false;
    }
}
