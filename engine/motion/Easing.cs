namespace Tidewick.Engine;

/// <summary>How a movement gathers and loses speed: slow at the start (In), at the end (Out) or at both.</summary>
public enum Easing
{
    Linear,
    SineIn, SineOut, SineInOut,
    QuadIn, QuadOut, QuadInOut,
    CubicIn, CubicOut, CubicInOut,
    QuartIn, QuartOut, QuartInOut,
    QuintIn, QuintOut, QuintInOut,

    /// <summary>These draw back a little first, or go a little too far.</summary>
    BackIn, BackOut, BackInOut,
    BounceIn, BounceOut, BounceInOut,
}

public static class Easings
{
    /// <summary>How much of the way is done when so much of the time is over; both 0 to 1.</summary>
    public static float Evaluate(this Easing easing, float t)
    {
        if (easing == Easing.Linear) return t;

        int family = ((int)easing - 1) / 3;
        return (((int)easing - 1) % 3) switch
        {
            0 => In(family, t),
            1 => 1f - In(family, 1f - t),
            _ => t < 0.5f ? In(family, t * 2f) / 2f : 1f - (In(family, 2f - (t * 2f)) / 2f),
        };
    }

    private static float In(int family, float t) => family switch
    {
        0 => 1f - MathF.Cos(t * MathF.PI / 2f),
        1 => t * t,
        2 => t * t * t,
        3 => t * t * t * t,
        4 => t * t * t * t * t,
        5 => t * t * ((2.70158f * t) - 1.70158f), // a tenth of the way back
        _ => 1f - Bounce(1f - t),
    };

    /// <summary>Falls, then hops three times, each hop half as long as the one before.</summary>
    private static float Bounce(float t)
    {
        const float fall = 2.75f; // the first fall lasts 1 / 2.75 of the time
        float hop = t * fall;
        return hop < 1f ? hop * hop
            : hop < 2f ? Arc(1.5f, 0.75f)
            : hop < 2.5f ? Arc(2.25f, 0.9375f)
            : Arc(2.625f, 0.984375f);

        float Arc(float top, float height) => ((hop - top) * (hop - top)) + height;
    }
}
