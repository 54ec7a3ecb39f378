using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>A shape that things knock against, or (as a trigger) that notices what is inside it.</summary>
/// <remarks>It belongs to the nearest body on its object or above; without one it stands still in the world.</remarks>
public abstract partial class Collider : Component
{
    [Authored] private bool isTrigger;
    [Authored] private SurfaceMaterial? material;

    /// <summary>Stops nothing, and reports what comes in and goes.</summary>
    public bool IsTrigger
    {
        get => isTrigger;
        set
        {
            if (isTrigger == value) return;

            isTrigger = value;
            Rebuild();
        }
    }

    /// <summary>It has neither edges nor flat sides: it rolls, and so does what lies on it.</summary>
    public bool IsRound => this is SphereCollider or CapsuleCollider;

    public SurfaceMaterial? Material
    {
        get => material;
        set
        {
            material = value;
            Physics?.Contacts.RefreshSurface(this);
        }
    }

    /// <summary>Kept for those who read it back: contacts begin at the touch itself, whatever it says.</summary>
    public float ContactOffset { get; set; } = 0.01f;

    /// <summary>The body this collider belongs to at this moment; null when it stands still in the world.</summary>
    public Body? Body
    {
        get
        {
            for (var at = Transform; at is not null; at = at.Parent)
            {
                foreach (var component in at.SceneObject.Components)
                    if (component is Body { IsDead: false, IsDoomed: false, Enabled: true } body) return body;
            }
            return null;
        }
    }

    /// <summary>Touches some other collider.</summary>
    public bool IsTouched => Touches > 0;

    /// <summary>The box along the world's axes around it; empty while it is off.</summary>
    public Bounds Bounds
    {
        get
        {
            Physics?.Settle();
            if (Carrier is null) return default;

            var (min, max) = (new JVector(float.MaxValue), new JVector(float.MinValue));
            foreach (var part in Parts)
            {
                part.CalculateBoundingBox(Carrier.Orientation, Carrier.Position, out var box);
                (min, max) = (JVector.Min(min, box.Min), JVector.Max(max, box.Max));
            }
            return Bounds.FromMinMax(min.ToEngine(), max.ToEngine());
        }
    }

    /// <summary>The box around its shape, in its object's own space.</summary>
    public abstract Bounds LocalBounds { get; }

    /// <summary>The nearest point of the collider; the point itself when it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 point)
    {
        Physics?.Settle();
        var (nearest, least) = (point, float.PositiveInfinity);
        foreach (var part in Parts)
        {
            bool isOutside = part.Distance(new SupportPrimitives.Point(), JQuaternion.Identity, point.ToSolver(),
                out _, out var there, out _, out float distance);
            if (!isOutside) return point;
            if (distance < least) (nearest, least) = (there.ToEngine(), distance);
        }
        return nearest;
    }

    /// <summary>A ray against this collider alone. One that starts inside gives no hit.</summary>
    public bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float distance = float.PositiveInfinity)
    {
        Physics?.Settle();
        var ray = new Ray(origin, direction);
        hit = new RayHit { Distance = distance };
        foreach (var part in Parts) PhysicsWorld.Try(part, ray, ref hit);
        return hit.Collider is not null;
    }
}
