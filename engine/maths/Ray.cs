namespace Tidewick.Engine;

/// <summary>A half-line from a point in a direction of length 1.</summary>
public struct Ray(Vector3 origin, Vector3 direction)
{
    public Vector3 origin = origin, direction = direction.Normalized;

    /// <summary>The point so many metres along.</summary>
    public readonly Vector3 At(float distance) => origin + (direction * distance);

    public override readonly string ToString() => $"from {origin} to {direction}";
}
