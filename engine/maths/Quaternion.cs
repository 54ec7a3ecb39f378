using System.Runtime.CompilerServices;
using Numerics = System.Numerics;

namespace Tidewick.Engine;

/// <summary>A rotation. In <c>a * b</c>, b acts first.</summary>
/// <remarks>Saved games store this type by name with exactly these fields: add no field and no settable property.</remarks>
public struct Quaternion(float x, float y, float z, float w) : IEquatable<Quaternion>
{
    public float x = x, y = y, z = z, w = w;

    public static Quaternion Identity => new(0, 0, 0, 1);

    /// <summary>The opposite rotation (of a unit quaternion).</summary>
    public readonly Quaternion Inverse => new(-x, -y, -z, w);

    public readonly Quaternion Normalized =>
        MathF.Sqrt(Dot(this, this)) is > 1e-5f and var length ? new(x / length, y / length, z / length, w / length) : Identity;

    /// <summary>Turns about z, then x, then y; degrees.</summary>
    public static Quaternion Euler(float x, float y, float z)
    {
        const float half = Maths.ToRadians / 2f;
        var (sx, cx) = MathF.SinCos(x * half);
        var (sy, cy) = MathF.SinCos(y * half);
        var (sz, cz) = MathF.SinCos(z * half);
        return new Quaternion(0, sy, 0, cy) * new Quaternion(sx, 0, 0, cx) * new Quaternion(0, 0, sz, cz);
    }

    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.x, degrees.y, degrees.z);

    /// <summary>Degrees about x, y and z, each from 0 up to 360, in the order of <see cref="Euler(float,float,float)"/>.</summary>
    public readonly Vector3 EulerAngles
    {
        get
        {
            float sinX = 2f * ((w * x) - (y * z));
            float upSide = 2f * ((w * z) + (x * y)), upUp = 1f - (2f * ((x * x) + (z * z)));
            float cosX = MathF.Sqrt((upSide * upSide) + (upUp * upUp));

            // Looking straight up or down, y and z turn about the same axis: call it all y.
            return cosX < 1e-4f
                ? Degrees(MathF.CopySign(MathF.PI / 2f, sinX), MathF.Atan2((w * y) - (x * z), 0.5f - (y * y) - (z * z)), 0f)
                : Degrees(MathF.Atan2(sinX, cosX), MathF.Atan2(2f * ((w * y) + (x * z)), 1f - (2f * ((x * x) + (y * y)))), MathF.Atan2(upSide, upUp));

            static Vector3 Degrees(float x, float y, float z) =>
                new(Maths.Repeat(x * Maths.ToDegrees, 360f), Maths.Repeat(y * Maths.ToDegrees, 360f), Maths.Repeat(z * Maths.ToDegrees, 360f));
        }
    }

    /// <summary>Points z along <paramref name="forward"/>, with y as near to <paramref name="up"/> as can be.</summary>
    public static Quaternion LookRotation(Vector3 forward, Vector3 up)
    {
        var z = forward.Normalized;
        if (z == Vector3.Zero) return Identity;

        var x = Vector3.Cross(up, z).Normalized;
        if (x == Vector3.Zero) return FromTo(Vector3.Forward, z);

        var y = Vector3.Cross(z, x);
        return Numerics.Quaternion.CreateFromRotationMatrix(new Numerics.Matrix4x4(
            x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, 0, 0, 0, 1));
    }

    public static Quaternion LookRotation(Vector3 forward) => LookRotation(forward, Vector3.Up);

    /// <summary>The shortest turn that brings one direction onto another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        var (a, b) = (from.Normalized, to.Normalized);
        float cos = Vector3.Dot(a, b);
        if (cos < -0.999999f)
        {
            var side = Vector3.Cross(MathF.Abs(a.x) < 0.9f ? Vector3.Right : Vector3.Up, a).Normalized;
            return new(side.x, side.y, side.z, 0);
        }
        var axis = Vector3.Cross(a, b);
        return new Quaternion(axis.x, axis.y, axis.z, 1f + cos).Normalized;
    }

    /// <summary>A turn of so many degrees about an axis.</summary>
    public static Quaternion AngleAxis(float degrees, Vector3 axis)
    {
        var (sin, cos) = MathF.SinCos(degrees * Maths.ToRadians / 2f);
        var unit = axis.Normalized;
        return unit == Vector3.Zero ? Identity : new(unit.x * sin, unit.y * sin, unit.z * sin, cos);
    }

    /// <summary>The turn as one axis and so many degrees about it.</summary>
    public readonly void ToAngleAxis(out float degrees, out Vector3 axis)
    {
        var along = new Vector3(x, y, z);
        degrees = 2f * MathF.Atan2(along.Length, w) * Maths.ToDegrees;
        axis = along.LengthSquared > 0f ? along / along.Length : Vector3.Right;
    }

    /// <summary>Degrees between two rotations, 0 to 180; rotations nearly alike count as equal.</summary>
    public static float Angle(Quaternion a, Quaternion b) =>
        MathF.Abs(Dot(a, b)) is var cos && cos > 0.999999f ? 0f : MathF.Acos(cos) * 2f * Maths.ToDegrees;

    /// <summary>The short way from a to b at an even pace; t is clamped.</summary>
    public static Quaternion Slerp(Quaternion a, Quaternion b, float t) => SlerpUnclamped(a, b, Maths.Clamp01(t));
    public static Quaternion SlerpUnclamped(Quaternion a, Quaternion b, float t) => Numerics.Quaternion.Slerp(a, b, t);

    /// <summary>The short way from a to b, a little faster in the middle, and cheaper than <see cref="Slerp"/>; t is clamped.</summary>
    public static Quaternion Lerp(Quaternion a, Quaternion b, float t) => Numerics.Quaternion.Lerp(a, b, Maths.Clamp01(t));

    /// <summary>Turns towards the target by at most so many degrees, never past it.</summary>
    public static Quaternion RotateTowards(Quaternion from, Quaternion target, float mostDegrees) =>
        Angle(from, target) is > 0f and var way ? SlerpUnclamped(from, target, MathF.Min(1f, mostDegrees / way)) : target;

    public static float Dot(Quaternion a, Quaternion b) => (a.x * b.x) + (a.y * b.y) + (a.z * b.z) + (a.w * b.w);

    public static Quaternion operator *(Quaternion a, Quaternion b) => new(
        (a.w * b.x) + (a.x * b.w) + (a.y * b.z) - (a.z * b.y),
        (a.w * b.y) + (a.y * b.w) + (a.z * b.x) - (a.x * b.z),
        (a.w * b.z) + (a.z * b.w) + (a.x * b.y) - (a.y * b.x),
        (a.w * b.w) - (a.x * b.x) - (a.y * b.y) - (a.z * b.z));

    public static Vector3 operator *(Quaternion q, Vector3 v)
    {
        var axis = new Vector3(q.x, q.y, q.z);
        var t = 2f * Vector3.Cross(axis, v);
        return v + (q.w * t) + Vector3.Cross(axis, t);
    }

    public static bool operator ==(Quaternion a, Quaternion b) => Dot(a, b) > 0.999999f;
    public static bool operator !=(Quaternion a, Quaternion b) => !(a == b);

    public static implicit operator Numerics.Quaternion(Quaternion q) => Unsafe.BitCast<Quaternion, Numerics.Quaternion>(q);
    public static implicit operator Quaternion(Numerics.Quaternion q) => Unsafe.BitCast<Numerics.Quaternion, Quaternion>(q);

    public readonly bool Equals(Quaternion other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z) && w.Equals(other.w);
    public override readonly bool Equals(object? other) => other is Quaternion q && Equals(q);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, z, w);
    public override readonly string ToString() => FormattableString.Invariant($"({x:F5}, {y:F5}, {z:F5}, {w:F5})");
}
