using System.Runtime.CompilerServices;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>Hands values to the solver and back.</summary>
/// <remarks>
/// The solver is made for things of a metre and more: it lets them sink in by a centimetre, which would swallow half a saucer.
/// So all lengths are greater in there, by a power of two, which costs no digit. Times, masses and angles are the same;
/// hence speeds and forces grow with the lengths, torques and inertia with their square.
/// </remarks>
internal static class SolverValues
{
    public const float Scale = 8f;
    public const float ScaleSquared = Scale * Scale;

    // Places, ways, sizes, speeds, forces.
    public static JVector ToSolver(this Vector3 v) => Unsafe.BitCast<Vector3, JVector>(v * Scale);
    public static Vector3 ToEngine(this JVector v) => Unsafe.BitCast<JVector, Vector3>(v) / Scale;

    // Directions and angular speeds.
    public static JVector ToSolverAxis(this Vector3 v) => Unsafe.BitCast<Vector3, JVector>(v);
    public static Vector3 ToEngineAxis(this JVector v) => Unsafe.BitCast<JVector, Vector3>(v);

    public static JQuaternion ToSolver(this Quaternion q) => Unsafe.BitCast<Quaternion, JQuaternion>(q);
    public static Quaternion ToEngine(this JQuaternion q) => Unsafe.BitCast<JQuaternion, Quaternion>(q);

    /// <summary>A rotation as an axis whose length is the angle in radians.</summary>
    public static Vector3 RotationVector(this Quaternion q)
    {
        var axis = new Vector3(q.x, q.y, q.z) * (q.w < 0 ? -1f : 1f);
        float sine = axis.Length;
        return sine < 1e-7f ? axis * 2f : axis * (2f * MathF.Atan2(sine, MathF.Abs(q.w)) / sine);
    }

    /// <summary>Whether two maps differ by no more than rounding.</summary>
    public static bool IsNear(this in Matrix4x4 a, in Matrix4x4 b)
    {
        for (int column = 0; column < 4; column++)
            for (int row = 0; row < 3; row++)
                if (MathF.Abs(a[row, column] - b[row, column]) > 1e-5f * (1f + MathF.Abs(a[row, column]))) return false;
        return true;
    }
}
