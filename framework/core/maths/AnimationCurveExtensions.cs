namespace QuillfenVR;

/// <summary>Extremes of a curve's keys. What the curve does between them doesn't count; without keys they are infinite.</summary>
public static class AnimationCurveExtensions
{
    public static float GetMaxValue(this Curve curve)
    {
        float max = float.NegativeInfinity;
        foreach (var key in curve.Keys) max = MathF.Max(max, key.value);
        return max;
    }

    public static float GetMinValue(this Curve curve)
    {
        float min = float.PositiveInfinity;
        foreach (var key in curve.Keys) min = MathF.Min(min, key.value);
        return min;
    }

    /// <summary>From the first key to the last.</summary>
    public static float TotalTime(this Curve curve) => curve.Count == 0 ? float.NegativeInfinity : curve[^1].time - curve[0].time;

    /// <summary>From the lowest to the highest key of all curves.</summary>
    public static MinMaxRangedFloat GetValueRange(this Curve[] curves)
    {
        var range = new MinMaxRangedFloat(float.PositiveInfinity, float.NegativeInfinity);
        foreach (var curve in curves)
        {
            range.minValue = MathF.Min(range.minValue, curve.GetMinValue());
            range.maxValue = MathF.Max(range.maxValue, curve.GetMaxValue());
        }
        return range;
    }
}
