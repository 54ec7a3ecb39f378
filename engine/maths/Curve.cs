namespace Tidewick.Engine;

/// <summary>A point that a curve passes through, and how steeply it comes and goes.</summary>
public struct CurveKey(float time, float value, float inSlope = 0f, float outSlope = 0f)
{
    public float time = time, value = value;

    /// <summary>Rise per unit of time; an infinite one makes the curve jump instead.</summary>
    public float inSlope = inSlope, outSlope = outSlope;
}

/// <summary>What a curve does beyond its first or last key.</summary>
public enum CurveEnd { Hold, Loop, PingPong }

/// <summary>A value over time, drawn through keys by cubic segments.</summary>
public sealed class Curve
{
    // Copies of a template take these along.
    [Authored] private CurveKey[] keys = [];
    [Authored] private CurveEnd before, after;

    public Curve() { }

    /// <summary>Takes the keys in any order.</summary>
    public Curve(params ReadOnlySpan<CurveKey> keys) => SetKeys(keys);

    /// <summary>What happens before the first key.</summary>
    public CurveEnd Before { get => before; set => before = value; }

    /// <summary>What happens after the last key.</summary>
    public CurveEnd After { get => after; set => after = value; }

    /// <summary>The keys in order of time.</summary>
    public ReadOnlySpan<CurveKey> Keys => keys;
    public int Count => keys.Length;

    /// <summary>Writing a key with another time may change its place.</summary>
    public CurveKey this[int place]
    {
        get => keys[place];
        set
        {
            keys[place] = value;
            Sort();
        }
    }

    /// <summary>A straight line from one point to another.</summary>
    public static Curve Line(float startTime, float startValue, float endTime, float endValue)
    {
        float slope = startTime == endTime ? 0f : (endValue - startValue) / (endTime - startTime);
        return new(new CurveKey(startTime, startValue, slope, slope), new CurveKey(endTime, endValue, slope, slope));
    }

    /// <summary>From one point to another with a soft start and end.</summary>
    public static Curve Ease(float startTime, float startValue, float endTime, float endValue) =>
        new(new CurveKey(startTime, startValue), new CurveKey(endTime, endValue));

    public static Curve Constant(float value) => new(new CurveKey(0f, value));

    public void SetKeys(ReadOnlySpan<CurveKey> from)
    {
        keys = from.ToArray();
        Sort();
    }

    public void Add(CurveKey key)
    {
        keys = [.. keys, key];
        Sort();
    }

    /// <summary>The value at a time; 0 for a curve without keys.</summary>
    public float Evaluate(float time)
    {
        if (keys.Length == 0) return 0f;

        time = Wrap(time);
        if (time <= keys[0].time) return keys[0].value;
        if (time >= keys[^1].time) return keys[^1].value;

        int low = 0, high = keys.Length - 1;
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (keys[middle].time <= time) low = middle;
            else high = middle;
        }
        return Between(in keys[low], in keys[high], time);
    }

    private static float Between(in CurveKey a, in CurveKey b, float time)
    {
        if (float.IsInfinity(a.outSlope) || float.IsInfinity(b.inSlope)) return a.value;

        float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
        return (a.value * ((2f * t3) - (3f * t2) + 1f)) + (a.outSlope * span * (t3 - (2f * t2) + t))
            + (b.value * ((3f * t2) - (2f * t3))) + (b.inSlope * span * (t3 - t2));
    }

    private float Wrap(float time)
    {
        float start = keys[0].time, span = keys[^1].time - start;
        if (span <= 0f || (time >= start && time <= start + span)) return time;

        return (time < start ? Before : After) switch
        {
            CurveEnd.Loop => start + Maths.Repeat(time - start, span),
            CurveEnd.PingPong => start + Maths.PingPong(time - start, span),
            _ => time,
        };
    }

    // Keys at one time keep their order: together they make a jump.
    private void Sort()
    {
        for (int i = 1; i < keys.Length; i++)
            for (int at = i; at > 0 && keys[at - 1].time > keys[at].time; at--)
                (keys[at - 1], keys[at]) = (keys[at], keys[at - 1]);
    }
}
