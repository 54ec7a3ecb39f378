/*
 * Does exact whole-number arithmetic on pairs and converts to and from Vector2. Going to floats is
 * implicit, while coming back takes a choice between Floor and Round. They part below zero too:
 * -0.3 floors to -1 but rounds to 0.
 */
namespace Tidewick.Engine;

/// <summary>Two whole numbers: a cell of a board, a size in pixels.</summary>
public struct Vector2Int(int x, int y) : IEquatable<Vector2Int>
{
    public int x = x, y = y;

    public static Vector2Int Zero => default;
    public static Vector2Int One => new(1, 1);

    public static Vector2Int operator +(Vector2Int a, Vector2Int b) => new(a.x + b.x, a.y + b.y);
    public static Vector2Int operator -(Vector2Int a, Vector2Int b) => new(a.x - b.x, a.y - b.y);
    public static Vector2Int operator -(Vector2Int a) => new(-a.x, -a.y);
    public static Vector2Int operator *(Vector2Int a, int k) => new(a.x * k, a.y * k);
    /// <summary>
    /// Exact, whereas == of Vector2 lets nearly equal values pass.
    /// </summary>
    public static bool operator ==(Vector2Int a, Vector2Int b) => a.Equals(b);
    public static bool operator !=(Vector2Int a, Vector2Int b) => !a.Equals(b);

    /// <summary>The cell that holds a point.</summary>
    public static Vector2Int Floor(Vector2 v) => new((int)MathF.Floor(v.x), (int)MathF.Floor(v.y));
    /// <summary>
    /// Halves go to the even neighbour: 0.5 gives 0, 1.5 and 2.5 both give 2.
    /// </summary>
    public static Vector2Int Round(Vector2 v) => new((int)MathF.Round(v.x), (int)MathF.Round(v.y));

    /// <summary>
    /// Floats hold every whole number only up to 16777216; larger components may be rounded.
    /// </summary>
    public static implicit operator Vector2(Vector2Int v) => new(v.x, v.y);

    public readonly void Deconstruct(out int x, out int y) => (x, y) = (this.x, this.y);
    public readonly bool Equals(Vector2Int other) => x == other.x && y == other.y;
    public override readonly bool Equals(object? other) => other is Vector2Int v && Equals(v);
    public override readonly int GetHashCode() => HashCode.Combine(x, y);
    public override readonly string ToString() => $"({x}, {y})";
}
