namespace Tidewick.Engine;

/// <summary>Two colliders touching, as told to one side. Valid during the call only: copy what you keep.</summary>
public sealed class Contact
{
    private readonly ContactPoint[] points = new ContactPoint[4];
    private int count;

    /// <summary>The collider on the side that is told.</summary>
    public Collider Own { get; private set; } = null!;
    public Collider Other { get; private set; } = null!;

    /// <summary>The other side's body; null when that stands still in the world.</summary>
    public Body? OtherBody => Other.Owner;

    /// <summary>How the other side came towards this one, in metres per second; zero when the contact has ended.</summary>
    public Vector3 RelativeVelocity { get; private set; }

    /// <summary>What this side got from the other as they met, in newton seconds.</summary>
    public Vector3 Impulse { get; private set; }

    /// <summary>Where they touch: one to four points; none when the contact has ended.</summary>
    public ReadOnlySpan<ContactPoint> Points => points.AsSpan(0, count);

    /// <param name="side">1 if the touch is described from this side, -1 if from the other.</param>
    internal void Fill(Collider own, Collider other, ContactWatch.Touch touch, float side, bool hasBegun)
    {
        (Own, Other) = (own, other);
        count = hasBegun ? touch.PointCount : 0;
        for (int i = 0; i < count; i++) points[i] = touch.Points[i] with { Normal = touch.Points[i].Normal * side };
        RelativeVelocity = hasBegun ? touch.Approach * -side : default;
        Impulse = hasBegun ? touch.Impulse * side : default;
    }
}

/// <summary>A point at which two colliders touch. The normal points towards the side that is told.</summary>
public readonly record struct ContactPoint(Vector3 Position, Vector3 Normal);
