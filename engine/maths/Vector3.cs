using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Numerics = System.Numerics;

namespace Tidewick.Engine;

/// <summary>A point or direction in metres: x right, y up, z forward (left-handed).</summary>
/// <remarks>Saved games store this type by name with exactly these fields: add no field and no settable property.</remarks>
public struct Vector3(float x, float y, float z) : IEquatable<Vector3>
{
    public float x = x, y = y, z = z;

    /// <summary>Two vectors are equal when their squared distance is below this.</summary>
    internal const float EqualWithin = 9.9999994e-11f;

    public static Vector3 Zero => default;
    public static Vector3 One => new(1, 1, 1);
    public static Vector3 Right => new(1, 0, 0);
    public static Vector3 Left => new(-1, 0, 0);
    public static Vector3 Up => new(0, 1, 0);
    public static Vector3 Down => new(0, -1, 0);
    public static Vector3 Forward => new(0, 0, 1);
    public static Vector3 Back => new(0, 0, -1);

    public readonly float Length => MathF.Sqrt(LengthSquared);
    public readonly float LengthSquared => (x * x) + (y * y) + (z * z);

    /// <summary>The direction alone; zero for a vector too short to have one.</summary>
    public readonly Vector3 Normalized => Length is > 1e-5f and var length ? this / length : Zero;

    public readonly float Largest => MathF.Max(x, MathF.Max(y, z));
    public readonly float Smallest => MathF.Min(x, MathF.Min(y, z));

    /// <summary>The components by number, to read or to set.</summary>
    [UnscopedRef]
    public ref float this[int axis]
    {
        get
        {
            if (axis == 0) return ref x;
            if (axis == 1) return ref y;
            if (axis == 2) return ref z;
            throw new ArgumentOutOfRangeException(nameof(axis));
        }
    }

    public static Vector3 operator +(Vector3 a, Vector3 b) => new(a.x + b.x, a.y + b.y, a.z + b.z);
    public static Vector3 operator -(Vector3 a, Vector3 b) => new(a.x - b.x, a.y - b.y, a.z - b.z);
    public static Vector3 operator -(Vector3 a) => new(-a.x, -a.y, -a.z);
    public static Vector3 operator *(Vector3 a, float k) => new(a.x * k, a.y * k, a.z * k);
    public static Vector3 operator *(float k, Vector3 a) => new(a.x * k, a.y * k, a.z * k);
    public static Vector3 operator /(Vector3 a, float k) => new(a.x / k, a.y / k, a.z / k);
    public static bool operator ==(Vector3 a, Vector3 b) => (a - b).LengthSquared < EqualWithin;
    public static bool operator !=(Vector3 a, Vector3 b) => !(a == b);

    public static float Dot(Vector3 a, Vector3 b) => (a.x * b.x) + (a.y * b.y) + (a.z * b.z);
    public static Vector3 Cross(Vector3 a, Vector3 b) =>
        new((a.y * b.z) - (a.z * b.y), (a.z * b.x) - (a.x * b.z), (a.x * b.y) - (a.y * b.x));
    public static float Distance(Vector3 a, Vector3 b) => (a - b).Length;

    /// <summary>Multiplies component by component.</summary>
    public static Vector3 Scale(Vector3 a, Vector3 b) => new(a.x * b.x, a.y * b.y, a.z * b.z);
    public static Vector3 Min(Vector3 a, Vector3 b) => new(MathF.Min(a.x, b.x), MathF.Min(a.y, b.y), MathF.Min(a.z, b.z));
    public static Vector3 Max(Vector3 a, Vector3 b) => new(MathF.Max(a.x, b.x), MathF.Max(a.y, b.y), MathF.Max(a.z, b.z));

    public static Vector3 Abs(Vector3 v) => new(MathF.Abs(v.x), MathF.Abs(v.y), MathF.Abs(v.z));
    public static Vector3 ClampLength(Vector3 v, float most) => v.LengthSquared > most * most ? v.Normalized * most : v;

    /// <summary>Degrees between two directions, 0 to 180; 0 when one is too short to have any.</summary>
    public static float Angle(Vector3 a, Vector3 b)
    {
        float lengths = MathF.Sqrt(a.LengthSquared * b.LengthSquared);
        return lengths < 1e-15f ? 0f : MathF.Acos(Math.Clamp(Dot(a, b) / lengths, -1f, 1f)) * Maths.ToDegrees;
    }

    /// <summary>Degrees from a to b, positive when the turn is clockwise as seen from the tip of the axis.</summary>
    public static float SignedAngle(Vector3 a, Vector3 b, Vector3 axis) => Dot(axis, Cross(a, b)) < 0f ? -Angle(a, b) : Angle(a, b);

    /// <summary>The part of v that runs along a direction.</summary>
    public static Vector3 Project(Vector3 v, Vector3 onto) =>
        onto.LengthSquared < float.Epsilon ? Zero : onto * (Dot(v, onto) / onto.LengthSquared);

    /// <summary>What is left of v without the part along the normal.</summary>
    public static Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) => v - Project(v, normal);

    /// <summary>v after a bounce off a surface.</summary>
    public static Vector3 Reflect(Vector3 v, Vector3 normal) => v - (2f * Dot(v, normal) * normal);

    /// <summary>From a (t = 0) to b (t = 1); t is clamped.</summary>
    public static Vector3 Lerp(Vector3 a, Vector3 b, float t) => LerpUnclamped(a, b, Maths.Clamp01(t));
    public static Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) => a + ((b - a) * t);

    /// <summary>From a to b along an arc: direction and length change evenly. t is clamped.</summary>
    public static Vector3 Slerp(Vector3 a, Vector3 b, float t)
    {
        t = Maths.Clamp01(t);
        var turn = Quaternion.Slerp(Quaternion.Identity, Quaternion.FromTo(a, b), t);
        return a.Length is > 1e-5f and var length && b.Length > 1e-5f ? turn * a * (Maths.Lerp(length, b.Length, t) / length) : Lerp(a, b, t);
    }

    /// <summary>Goes towards the target by at most <paramref name="most"/>, never past it.</summary>
    public static Vector3 MoveTowards(Vector3 from, Vector3 target, float most)
    {
        var way = target - from;
        float distance = way.Length;
        return distance <= most || distance == 0f ? target : from + (way / distance * most);
    }

    /// <summary>Turns a direction towards another by at most so many degrees, and its length by at most <paramref name="mostLength"/>.</summary>
    public static Vector3 RotateTowards(Vector3 from, Vector3 target, float mostDegrees, float mostLength = 0f)
    {
        if (from.Length <= 1e-5f || target.Length <= 1e-5f) return MoveTowards(from, target, mostLength);

        var turn = Quaternion.RotateTowards(Quaternion.Identity, Quaternion.FromTo(from, target), mostDegrees);
        return turn * from.Normalized * Maths.MoveTowards(from.Length, target.Length, mostLength);
    }

    /// <summary>Follows a target like a critically damped spring, which never swings. The caller keeps the velocity between calls.</summary>
    /// <param name="smoothTime">About the seconds it lags behind.</param>
    /// <param name="seconds">The time that has passed; that of the frame when left out.</param>
    public static Vector3 SmoothDamp(
        Vector3 from, Vector3 target, ref Vector3 velocity, float smoothTime, float topSpeed = float.PositiveInfinity, float? seconds = null)
    {
        smoothTime = MathF.Max(smoothTime, 0.0001f);
        float time = seconds ?? Time.Delta, omega = 2f / smoothTime, x = omega * time;
        float decay = 1f / (1f + x + (0.48f * x * x) + (0.235f * x * x * x)); // near e^-x

        var lag = ClampLength(from - target, topSpeed * smoothTime);
        var push = (velocity + (omega * lag)) * time;
        var next = from - lag + ((lag + push) * decay);
        if (Dot(target - from, next - target) > 0f)
        {
            // Too fast or too long a frame would carry it past the target.
            velocity = Zero;
            return target;
        }
        velocity = (velocity - (omega * push)) * decay;
        return next;
    }

    // Both types are three floats in this order.
    public static implicit operator Numerics.Vector3(Vector3 v) => Unsafe.BitCast<Vector3, Numerics.Vector3>(v);
    public static implicit operator Vector3(Numerics.Vector3 v) => Unsafe.BitCast<Numerics.Vector3, Vector3>(v);

    public readonly void Deconstruct(out float x, out float y, out float z) => (x, y, z) = (this.x, this.y, this.z);
    public readonly bool Equals(Vector3 other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z);
    public override readonly bool Equals(object? other) => other is Vector3 v && Equals(v);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, z);
    public override readonly string ToString() => FormattableString.Invariant($"({x:F2}, {y:F2}, {z:F2})");
}
