/*
 * Keeps a rectangle as one corner and a size, and derives the far corner and the centre from them
 * on each read, so moving x or y shifts the whole and leaves the size alone. Nothing orders or
 * checks the size: with a width or height of zero or less, no point counts as inside.
 */
namespace Tidewick.Engine;

/// <summary>An upright rectangle; y grows upwards.</summary>
public struct Rect(float x, float y, float width, float height) : IEquatable<Rect>
{
    /// <summary>The corner with the least x and y.</summary>
    public float x = x, y = y;
    public float width = width, height = height;

    public Rect(Vector2 corner, Vector2 size) : this(corner.x, corner.y, size.x, size.y) { }

    /// <summary>
    /// The corners are not sorted: a max below min gives a negative size.
    /// </summary>
    public static Rect FromMinMax(Vector2 min, Vector2 max) => new(min, max - min);

    public readonly Vector2 Min => new(x, y);
    public readonly Vector2 Max => new(x + width, y + height);
    public readonly Vector2 Size => new(width, height);
    public readonly Vector2 Center => new(x + (width * 0.5f), y + (height * 0.5f));

    /// <summary>Whether a point lies inside; the upper and right edges belong to the neighbour.</summary>
    public readonly bool Contains(Vector2 p) => p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;

    /// <summary>
    /// Strict comparisons, so rectangles that only touch do not overlap: x 0 with width 1 against x
    /// 1 fails at 1 &lt; 1.
    /// </summary>
    public readonly bool Overlaps(Rect other) =>
        other.x < x + width && x < other.x + other.width && other.y < y + height && y < other.y + other.height;

    public static bool operator ==(Rect a, Rect b) => a.x == b.x && a.y == b.y && a.width == b.width && a.height == b.height;
    public static bool operator !=(Rect a, Rect b) => !(a == b);

    /// <summary>
    /// Differs from == for NaN, which equals itself here, as hashed collections need in order to
    /// find a key again.
    /// </summary>
    public readonly bool Equals(Rect other) => x.Equals(other.x) && y.Equals(other.y) && width.Equals(other.width) && height.Equals(other.height);
    public override readonly bool Equals(object? other) => other is Rect r && Equals(r);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, width, height);
    public override readonly string ToString() => FormattableString.Invariant($"(x {x:F2}, y {y:F2}, width {width:F2}, height {height:F2})");
}
