/*
 * Holds four floats and does their arithmetic component by component; operators return new values
 * and leave their operands alone. Lengths, distances and the == operator all come down to Dot, so
 * w counts as much as x, y and z. Conversions link the type to Vector3, Color and the
 * System.Numerics vector.
 */
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Numerics = System.Numerics;

namespace Tidewick.Engine;

/// <summary>Four floats that travel together, mostly to a shader.</summary>
public struct Vector4(float x, float y, float z, float w) : IEquatable<Vector4>
{
    public float x = x, y = y, z = z, w = w;

    public Vector4(Vector3 xyz, float w) : this(xyz.x, xyz.y, xyz.z, w) { }

    public static Vector4 Zero => default;
    public static Vector4 One => new(1, 1, 1, 1);

    public readonly float Length => MathF.Sqrt(LengthSquared);
    public readonly float LengthSquared => Dot(this, this);

    /// <summary>The components by number, to read or to set.</summary>
    [UnscopedRef]
    public ref float this[int axis]
    {
        // Hands out a reference to the field itself, so v[3] = 1 changes v.w in place.
        get
        {
            if (axis == 0) return ref x;
            if (axis == 1) return ref y;
            if (axis == 2) return ref z;
            if (axis == 3) return ref w;
            throw new ArgumentOutOfRangeException(nameof(axis));
        }
    }

    public static Vector4 operator +(Vector4 a, Vector4 b) => new(a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w);
    public static Vector4 operator -(Vector4 a, Vector4 b) => new(a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w);
    public static Vector4 operator -(Vector4 a) => new(-a.x, -a.y, -a.z, -a.w);
    public static Vector4 operator *(Vector4 a, float k) => new(a.x * k, a.y * k, a.z * k, a.w * k);
    public static Vector4 operator *(float k, Vector4 a) => a * k;
    public static Vector4 operator /(Vector4 a, float k) => new(a.x / k, a.y / k, a.z / k, a.w / k);
    /// <summary>
    /// Tolerant: a gap of 5e-6 in one component squares to 2.5e-11, below the limit, and counts as
    /// equal. A NaN component makes this false, even against itself.
    /// </summary>
    public static bool operator ==(Vector4 a, Vector4 b) => (a - b).LengthSquared < Vector3.EqualWithin;
    public static bool operator !=(Vector4 a, Vector4 b) => !(a == b);

    public static float Distance(Vector4 a, Vector4 b) => (a - b).Length;
    public static float Dot(Vector4 a, Vector4 b) => (a.x * b.x) + (a.y * b.y) + (a.z * b.z) + (a.w * b.w);

    /// <summary>From a (t = 0) to b (t = 1); t is clamped.</summary>
    public static Vector4 Lerp(Vector4 a, Vector4 b, float t) => a + ((b - a) * Maths.Clamp01(t));

    public static implicit operator Vector4(Vector3 v) => new(v, 0);
    /// <summary>
    /// Drops w without dividing by it: (2, 4, 6, 2) becomes (2, 4, 6).
    /// </summary>
    public static explicit operator Vector3(Vector4 v) => new(v.x, v.y, v.z);
    public static implicit operator Vector4(Color c) => new(c.r, c.g, c.b, c.a);
    public static implicit operator Color(Vector4 v) => new(v.x, v.y, v.z, v.w);
    /// <summary>
    /// Reinterprets the 16 bytes, so the fields must stay four floats in the order x, y, z, w;
    /// BitCast throws when sizes differ.
    /// </summary>
    public static implicit operator Numerics.Vector4(Vector4 v) => Unsafe.BitCast<Vector4, Numerics.Vector4>(v);
    public static implicit operator Vector4(Numerics.Vector4 v) => Unsafe.BitCast<Numerics.Vector4, Vector4>(v);

    /// <summary>
    /// Exact, unlike ==, and NaN equals NaN here. Hashed collections need this match with
    /// GetHashCode, as nearly equal vectors can hash differently.
    /// </summary>
    public readonly bool Equals(Vector4 other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z) && w.Equals(other.w);
    public override readonly bool Equals(object? other) => other is Vector4 v && Equals(v);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, z, w);
    public override readonly string ToString() => FormattableString.Invariant($"({x:F2}, {y:F2}, {z:F2}, {w:F2})");
}
