namespace QuillfenVR;

/// <summary>From one number to another, both included.</summary>
public struct FloatRange(float min, float max)
{
    public float min = min, max = max;

    public readonly float Random() => SharedRandom.Range(min, max);
    public readonly float Lerp(float t) => Maths.Lerp(min, max, t);
    public readonly float LerpUnclamped(float t) => Maths.LerpUnclamped(min, max, t);
    public readonly float InverseLerp(float value) => Maths.InverseLerp(min, max, value);
    public readonly float Clamp(float value) => value < min ? min : value > max ? max : value;
    public readonly bool Contains(float value) => min <= value && value <= max;
    public void GrowToContain(float value) => (min, max) = (MathF.Min(min, value), MathF.Max(max, value));
}

/// <summary>From one whole number to another, both included, except in a draw.</summary>
public struct IntRange(int min, int max)
{
    public int min = min, max = max;

    /// <summary>Never the upper end, unless it is also the lower one.</summary>
    public readonly int Random() => SharedRandom.Range(min, max);
    public readonly int Lerp(float t) => (int)Maths.Lerp(min, max, t);
    public readonly int LerpUnclamped(float t) => (int)Maths.LerpUnclamped(min, max, t);

    /// <summary>1 from the upper end on, else 0: the fraction is cut off.</summary>
    public readonly int InverseLerp(float value) => (int)Maths.InverseLerp(min, max, value);
    public readonly int Clamp(int value) => value < min ? min : value > max ? max : value;
    public readonly bool Contains(float value) => min <= value && value <= max;
    public void GrowToContain(int value) => (min, max) = (Math.Min(min, value), Math.Max(max, value));
}

/// <summary>A range to draw from, edited between the limits of a <see cref="MinMaxRangeAttribute"/>.</summary>
public struct MinMaxRangedFloat(float min, float max)
{
    public float minValue = min, maxValue = max;

    public readonly float GetRandomInRange() => SharedRandom.Range(minValue, maxValue);
}
