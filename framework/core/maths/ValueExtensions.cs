/*
 * Small helpers on vectors, quaternions, bounds and rectangles. The tests and conversions only
 * read their value and return a result, while the bounds and rectangle methods take theirs by ref
 * and overwrite it, so they must be called on a variable that can be assigned. Growing a rectangle
 * by a point goes through growing it by a rectangle of no size.
 */
using System.Globalization;
using System.Runtime.InteropServices;

namespace QuillfenVR;

public static class Vector3Extensions
{
    public static bool IsAnyPartNaN(this Vector3 v) => float.IsNaN(v.x) || float.IsNaN(v.y) || float.IsNaN(v.z);

    /// <summary>
    /// Strict: a part that equals amount doesn't count. Comparing with NaN gives false, so a NaN
    /// part goes unnoticed here; IsAnyPartNaN finds it.
    /// </summary>
    public static bool IsAnyPartAbsGreaterThan(this Vector3 v, float amount) =>
        MathF.Abs(v.x) > amount || MathF.Abs(v.y) > amount || MathF.Abs(v.z) > amount;

    /// <summary>With all decimals there are.</summary>
    public static string ToStringPrecise(this Vector3 v) => string.Create(CultureInfo.InvariantCulture, $"({v.x}, {v.y}, {v.z})");
}

public static class QuaternionExtensions
{
    public static Vector4 ToVector4(this Quaternion q) => new(q.x, q.y, q.z, q.w);
    public static Quaternion ToQuaternion(this Vector4 v) => new(v.x, v.y, v.z, v.w);
}

public static class BoundsExtensions
{
    /// <summary>Makes these the smallest bounds around the points, whatever they were before.</summary>
    public static void EncapsulateListOfPoints(this ref Bounds bounds, List<Vector3> points) =>
        bounds = Bounds.Around(CollectionsMarshal.AsSpan(points));
}

public static class RectExtensions
{
    /// <summary>Grows to hold another rectangle.</summary>
    public static void Encapsulate(this ref Rect rect, Rect other) =>
        rect = Rect.FromMinMax(Vector2.Min(rect.Min, other.Min), Vector2.Max(rect.Max, other.Max));

    /// <summary>Grows to hold a point.</summary>
    public static void Encapsulate(this ref Rect rect, Vector2 point) => rect.Encapsulate(new Rect(point, Vector2.Zero));
}
