namespace Tidewick.Engine;

/// <summary>Two colliders touching, as told to one side. Valid during the call only: copy what you keep.</summary>
public sealed class Contact
{
    private readonly ContactPoint[] points = new ContactPoint[4];
    private int count;

    /// <summary>The collider on the side that is told.</summary>
    public Collider Own { get; internal set; } = null!;
    public Collider Other { get; internal set; } = null!;

    /// <summary>The other side's body; null when that stands still in the world.</summary>
    public Body? OtherBody { get; internal set; }

    /// <summary>How the other side moved as seen from this one, before they met; metres per second.</summary>
    public Vector3 RelativeVelocity { get; internal set; }

    /// <summary>What the two gave each other in this step, in newton seconds.</summary>
    public Vector3 Impulse { get; internal set; }

    /// <summary>Where they touch: one to four points; none when the contact has ended.</summary>
    public ReadOnlySpan<ContactPoint> Points => points.AsSpan(0, count);
}

/// <summary>A point at which two colliders touch. The normal points towards the side that is told.</summary>
public readonly record struct ContactPoint(Vector3 Position, Vector3 Normal);
