using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Numerics = System.Numerics;

namespace Tidewick.Engine;

/// <summary>A matrix that maps column vectors: in <c>a * b</c>, b acts first.</summary>
/// <remarks>Its 16 floats lie column by column, as the graphics card takes them, and as System.Numerics keeps the same map for row vectors.</remarks>
public struct Matrix4x4 : IEquatable<Matrix4x4>
{
    private Numerics.Matrix4x4 rows;

    public static Matrix4x4 Identity => Numerics.Matrix4x4.Identity;

    /// <summary>Scales, then turns, then moves.</summary>
    public static Matrix4x4 PositionRotationScale(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Numerics.Matrix4x4 m = Numerics.Matrix4x4.CreateFromQuaternion(rotation);
        m.X *= scale.x;
        m.Y *= scale.y;
        m.Z *= scale.z;
        m.W = new(position, 1f);
        return m;
    }

    /// <summary>One of the 16 numbers, to read or to set.</summary>
    [UnscopedRef]
    public ref float this[int row, int column]
    {
        get
        {
            ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)row, 3u);
            ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)column, 3u);
            return ref Unsafe.Add(ref rows.M11, (column * 4) + row);
        }
    }

    public readonly Vector3 Position => rows.Translation;

    /// <summary>The turn alone, of a matrix made from position, rotation and positive scale.</summary>
    public readonly Quaternion Rotation => Quaternion.LookRotation(Vector(Vector3.Forward), Vector(Vector3.Up));

    /// <summary>How much longer each axis gets.</summary>
    public readonly Vector3 Scale => new(Vector(Vector3.Right).Length, Vector(Vector3.Up).Length, Vector(Vector3.Forward).Length);
    public readonly float Determinant => rows.GetDeterminant();

    /// <summary>The opposite map; all zeros where there is none, or none that numbers can hold.</summary>
    public readonly Matrix4x4 Inverse =>
        Numerics.Matrix4x4.Invert(rows, out var inverse) && float.IsFinite(inverse.M44) ? inverse : default(Numerics.Matrix4x4);

    public readonly Vector3 Point(Vector3 p) => Numerics.Vector3.Transform(p, rows);
    public readonly Vector3 Vector(Vector3 v) => Numerics.Vector3.TransformNormal(v, rows);


    /// <summary>The product of two maps that keep parallels parallel: all but projections. Faster than the operator.</summary>
    internal static void Combine(in Matrix4x4 a, in Matrix4x4 b, out Matrix4x4 product)
    {
        ref readonly var m = ref b.rows;
        Numerics.Vector4 x = a.rows.X, y = a.rows.Y, z = a.rows.Z;
        Numerics.Matrix4x4 p;
        Unsafe.SkipInit(out p);
        p.X = (x * m.M11) + (y * m.M12) + (z * m.M13);
        p.Y = (x * m.M21) + (y * m.M22) + (z * m.M23);
        p.Z = (x * m.M31) + (y * m.M32) + (z * m.M33);
        p.W = (x * m.M41) + (y * m.M42) + (z * m.M43) + a.rows.W;
        product = p;
    }

    /// <summary>The full product, for projections: divide the result by its w.</summary>
    public static Vector4 operator *(Matrix4x4 m, Vector4 v) => Numerics.Vector4.Transform(v, m.rows);
    public static Matrix4x4 operator *(Matrix4x4 a, Matrix4x4 b) => b.rows * a.rows;
    public static bool operator ==(Matrix4x4 a, Matrix4x4 b) => a.rows == b.rows;
    public static bool operator !=(Matrix4x4 a, Matrix4x4 b) => a.rows != b.rows;

    public static implicit operator Numerics.Matrix4x4(Matrix4x4 m) => m.rows;
    public static implicit operator Matrix4x4(Numerics.Matrix4x4 m) => Unsafe.BitCast<Numerics.Matrix4x4, Matrix4x4>(m);

    public readonly bool Equals(Matrix4x4 other) => rows.Equals(other.rows);
    public override readonly bool Equals(object? other) => other is Matrix4x4 m && Equals(m);
    public override readonly int GetHashCode() => rows.GetHashCode();
}
