namespace Corvane.Paths;

public static class SplineUtils
{
    public const float DefaultTraverseAlphaSpeed = 0.01f;

    /// <summary>Goes on from a place of the path by so many metres, and turns round at the ends.</summary>
    /// <param name="path">A closed one goes round and round instead.</param>
    /// <param name="alpha">Where it is now.</param>
    /// <param name="speed">Metres.</param>
    /// <param name="reversed">Whether it is on the way back.</param>
    /// <param name="traverseAlphaSpeed">How closely it looks: a part of the path for each second.</param>
    public static float MoveAtFixedSpeed(PathBase path, float alpha, float speed, ref bool reversed, float traverseAlphaSpeed = DefaultTraverseAlphaSpeed)
    {
        float step = traverseAlphaSpeed * Time.Delta;
        if (speed <= 0f || step <= 0f) return alpha;

        var place = path.GetPoint(alpha);
        for (float looked = 0f; speed > 0f && looked < 2f; looked += step) // a path without length has no end
        {
            float next = alpha + (reversed ? -step : step);
            if (path.Loop) next = Maths.Repeat(next, 1f);
            else if (next is < 0f or > 1f)
            {
                float end = reversed ? 0f : 1f;
                Move(path, end, ref place, ref speed);
                next = (2f * end) - next;
                reversed = !reversed;
            }
            Move(path, next, ref place, ref speed);
            alpha = next;
        }
        return alpha;
    }

    /// <summary>Goes straight to a place of the path, if what is left of the way is long enough.</summary>
    public static void Move(PathBase path, float alpha, ref Vector3 prevPos, ref float moveAmount)
    {
        var place = path.GetPoint(alpha);
        float way = Vector3.Distance(prevPos, place);
        if (moveAmount > way) (prevPos, moveAmount) = (place, moveAmount - way);
        else moveAmount = 0f;
    }
}

/// <summary>The same questions to the engine's splines, for who follows one.</summary>
public static class GoSplineUtils
{
    private const float Ahead = 0.01f;

    /// <summary>Closes in on the nearest place from both ends.</summary>
    public static float GetProgressAlongSpline(Spline spline, Vector3 pos, int iterations)
    {
        float low = 0f, high = 1f;
        for (int i = 0; i < iterations; i++)
        {
            bool isNearerToLow = (spline.PointAt(high) - pos).LengthSquared > (spline.PointAt(low) - pos).LengthSquared;
            if (isNearerToLow) high = (low + high) * 0.5f;
            else low = (low + high) * 0.5f;
        }
        return (low + high) * 0.5f;
    }

    public static Vector3 GetForwardAtAlpha(Spline spline, float alpha) => alpha == 1f
        ? (spline.PointAt(1f) - spline.PointAt(1f - Ahead)).Normalized
        : (spline.PointAt(alpha + Ahead) - spline.PointAt(alpha)).Normalized;
}
