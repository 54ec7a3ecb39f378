/*
 * Evaluates quadratic curves from three points and cubic ones from four, giving position or
 * derivative at t without keeping state.
 */
namespace Corvane.Paths;

/// <summary>Curves that leave their first point towards the second, and reach their last from the one before.</summary>
public static class BezierUtils
{
    public static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, float t)
    {
        t = Maths.Clamp01(t);
        float u = 1f - t;
        // The weights sum to 1: at t = 0.5 they are 0.25, 0.5 and 0.25.
        return (p0 * (u * u)) + (p1 * (2f * u * t)) + (p2 * (t * t));
    }

    /// <summary>
    /// t isn't clamped here, so values outside 0 to 1 extrapolate.
    /// </summary>
    public static Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, float t) => ((p1 - p0) * (2f * (1f - t))) + ((p2 - p1) * (2f * t));

    public static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        t = Maths.Clamp01(t);
        float u = 1f - t;
        return (p0 * (u * u * u)) + (p1 * (3f * u * u * t)) + (p2 * (3f * u * t * t)) + (p3 * (t * t * t));
    }

    public static Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        t = Maths.Clamp01(t);
        float u = 1f - t;
        // Not normalized: t = 0 gives 3 * (p1 - p0), which is zero when those points coincide.
        return ((p1 - p0) * (3f * u * u)) + ((p2 - p1) * (6f * u * t)) + ((p3 - p2) * (3f * t * t));
    }
}
