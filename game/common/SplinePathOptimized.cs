/// <summary>A path as it was when this was made, quick to ask each frame.</summary>
public class SplinePathOptimized
{
    private const int Keys = 40, LengthSamples = 50;

    private readonly Curve positionCurveX, positionCurveY, positionCurveZ;

    public SplinePathOptimized(SplinePath path)
    {
        IsLooping = path.Loop;
        var spline = path.GetSpline() ?? new Spline([path.Transform.Position]);
        SplineLength = GetSplineLength(spline, LengthSamples);

        var points = new Vector3[Keys];
        for (int i = 0; i < Keys; i++) points[i] = spline.PointAt(i / (Keys - 1f));
        positionCurveX = Through(points, static p => p.x);
        positionCurveY = Through(points, static p => p.y);
        positionCurveZ = Through(points, static p => p.z);
    }

    /// <summary>The whole way, in metres.</summary>
    public float SplineLength { get; }

    /// <summary>The path's end is its beginning.</summary>
    public bool IsLooping { get; }

    /// <summary>Where the path is after so much of the way, 0 to 1.</summary>
    public Vector3 GetPoint(float normalizedProgress) =>
        new(positionCurveX.Evaluate(normalizedProgress), positionCurveY.Evaluate(normalizedProgress), positionCurveZ.Evaluate(normalizedProgress));

    public Vector3 GetForward(float normalizedProgress) => GetForward(GetPoint(normalizedProgress), normalizedProgress);

    /// <summary>The way for one who is beside the path: to the point just ahead of that progress.</summary>
    public Vector3 GetForward(Vector3 startingFrom, float normalizedProgress)
    {
        var way = normalizedProgress == 1f ? startingFrom - GetPoint(0.99f) : GetPoint(normalizedProgress + 0.01f) - startingFrom;
        return way.Length > 0.00001f ? way.Normalized : Vector3.Zero;
    }

    private static float GetSplineLength(Spline spline, int samples)
    {
        float length = 0f;
        for (int i = 0; i < samples; i++)
            length += Vector3.Distance(spline.PointAt((float)i / samples), spline.PointAt((i + 1f) / samples));
        return length;
    }

    /// <summary>Each key leans as the line between its neighbours.</summary>
    private static Curve Through(Vector3[] points, Func<Vector3, float> axis)
    {
        Span<CurveKey> keys = stackalloc CurveKey[Keys];
        for (int i = 0; i < Keys; i++)
        {
            int before = Math.Max(i - 1, 0), after = Math.Min(i + 1, Keys - 1);
            float slope = (axis(points[after]) - axis(points[before])) * (Keys - 1) / (after - before);
            keys[i] = new(i / (Keys - 1f), axis(points[i]), slope, slope);
        }
        return new(keys);
    }
}
