using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Numerics = System.Numerics;

namespace Tidewick.Engine;

/// <summary>Two floats: a point on a surface, a stick's deflection, a texture coordinate.</summary>
public struct Vector2(float x, float y) : IEquatable<Vector2>
{
    public float x = x, y = y;

    public static Vector2 Zero => default;
    public static Vector2 One => new(1, 1);
    public static Vector2 Right => new(1, 0);
    public static Vector2 Left => new(-1, 0);
    public static Vector2 Up => new(0, 1);
    public static Vector2 Down => new(0, -1);

    public readonly float Length => MathF.Sqrt(LengthSquared);
    public readonly float LengthSquared => (x * x) + (y * y);

    /// <summary>The direction alone; zero for a vector too short to have one.</summary>
    public readonly Vector2 Normalized => Length is > 1e-5f and var length ? this / length : Zero;

    /// <summary>The components by number, to read or to set.</summary>
    [UnscopedRef]
    public ref float this[int axis]
    {
        get
        {
            if (axis == 0) return ref x;
            if (axis == 1) return ref y;
            throw new ArgumentOutOfRangeException(nameof(axis));
        }
    }

    public static Vector2 operator +(Vector2 a, Vector2 b) => new(a.x + b.x, a.y + b.y);
    public static Vector2 operator -(Vector2 a, Vector2 b) => new(a.x - b.x, a.y - b.y);
    public static Vector2 operator -(Vector2 a) => new(-a.x, -a.y);
    public static Vector2 operator *(Vector2 a, float k) => new(a.x * k, a.y * k);
    public static Vector2 operator *(float k, Vector2 a) => new(a.x * k, a.y * k);
    public static Vector2 operator /(Vector2 a, float k) => new(a.x / k, a.y / k);
    public static bool operator ==(Vector2 a, Vector2 b) => (a - b).LengthSquared < Vector3.EqualWithin;
    public static bool operator !=(Vector2 a, Vector2 b) => !(a == b);

    public static float Dot(Vector2 a, Vector2 b) => (a.x * b.x) + (a.y * b.y);
    public static float Distance(Vector2 a, Vector2 b) => (a - b).Length;

    /// <summary>Degrees between two directions, 0 to 180.</summary>
    public static float Angle(Vector2 a, Vector2 b) => Vector3.Angle(a, b);

    /// <summary>Degrees from a to b, positive when b lies to the left of a.</summary>
    public static float SignedAngle(Vector2 a, Vector2 b) => (a.x * b.y) - (a.y * b.x) < 0 ? -Angle(a, b) : Angle(a, b);

    /// <summary>Multiplies component by component.</summary>
    public static Vector2 Scale(Vector2 a, Vector2 b) => new(a.x * b.x, a.y * b.y);
    public static Vector2 Min(Vector2 a, Vector2 b) => new(MathF.Min(a.x, b.x), MathF.Min(a.y, b.y));
    public static Vector2 Max(Vector2 a, Vector2 b) => new(MathF.Max(a.x, b.x), MathF.Max(a.y, b.y));
    public static Vector2 ClampLength(Vector2 v, float most) => v.LengthSquared > most * most ? v.Normalized * most : v;

    /// <summary>From a (t = 0) to b (t = 1); t is clamped.</summary>
    public static Vector2 Lerp(Vector2 a, Vector2 b, float t) => LerpUnclamped(a, b, Maths.Clamp01(t));
    public static Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t) => a + ((b - a) * t);

    /// <summary>Goes towards the target by at most <paramref name="most"/>, never past it.</summary>
    public static Vector2 MoveTowards(Vector2 from, Vector2 target, float most)
    {
        var way = target - from;
        float distance = way.Length;
        return distance <= most || distance == 0 ? target : from + (way / distance * most);
    }

    public static implicit operator Vector3(Vector2 v) => new(v.x, v.y, 0);
    public static explicit operator Vector2(Vector3 v) => new(v.x, v.y);
    public static implicit operator Numerics.Vector2(Vector2 v) => Unsafe.BitCast<Vector2, Numerics.Vector2>(v);
    public static implicit operator Vector2(Numerics.Vector2 v) => Unsafe.BitCast<Numerics.Vector2, Vector2>(v);

    public readonly void Deconstruct(out float x, out float y) => (x, y) = (this.x, this.y);
    public readonly bool Equals(Vector2 other) => x.Equals(other.x) && y.Equals(other.y);
    public override readonly bool Equals(object? other) => other is Vector2 v && Equals(v);
    public override readonly int GetHashCode() => HashCode.Combine(x, y);
    public override readonly string ToString() => FormattableString.Invariant($"({x:F2}, {y:F2})");
}
