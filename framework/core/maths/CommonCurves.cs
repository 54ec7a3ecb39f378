/*
 * Builds the curves once, when the class is first used. Straight ones come from Curve.Line, single
 * bends from Between, which sets a value and a slope at each end, and endless waves from Swinging,
 * which loops five keys.
 */
namespace QuillfenVR;

/// <summary>Ready-made curves over 0 to 1, shared by all: sample them, never change them.</summary>
public static class CommonCurves
{
    public static readonly Curve Zero = Curve.Line(0f, 0f, 1f, 0f);
    public static readonly Curve One = Curve.Line(0f, 1f, 1f, 1f);
    public static readonly Curve Linear = Curve.Line(0f, 0f, 1f, 1f);
    public static readonly Curve InverseLinear = Curve.Line(0f, 1f, 1f, 0f);
    /// <summary>
    /// Both ends are zero and only the slopes lift it: a cubic through them peaks at 0.25, not at
    /// 1.
    /// </summary>
    public static readonly Curve Arc = Between(0f, 1f, 0f, -1f);

    /// <summary>Swings between -1 and 1 for ever.</summary>
    public static readonly Curve Wave = Swinging(0f, 1f);

    /// <summary>Swings between 0 and 1 for ever.</summary>
    public static readonly Curve Wave01 = Swinging(0.5f, 0.5f);

    public static readonly Curve Ease = Between(0f, 0f, 1f, 0f);
    public static readonly Curve InverseEase = Between(1f, 0f, 0f, 0f);
    /// <summary>
    /// A cubic with these ends is time squared; the steep one below, with end slope 3, is time
    /// cubed.
    /// </summary>
    public static readonly Curve Acceleration = Between(0f, 0f, 1f, 2f);
    public static readonly Curve Deceleration = Between(0f, 2f, 1f, 0f);
    public static readonly Curve SteepAcceleration = Between(0f, 0f, 1f, 3f);
    public static readonly Curve SteepDeceleration = Between(0f, 3f, 1f, 0f);
    /// <summary>
    /// It reaches 1 while falling, so it has been above 1 shortly before the end.
    /// </summary>
    public static readonly Curve Overshoot = Between(0f, 2f, 1f, -0.5f);

    private static Curve Between(float start, float startSlope, float end, float endSlope) =>
        new(new CurveKey(0f, start, startSlope, startSlope), new CurveKey(1f, end, endSlope, endSlope));

    private static Curve Swinging(float middle, float reach)
    {
        // Close to a sine of the same reach, which crosses its middle with a slope of 2 pi, about
        // 6.28, times the reach.
        float slope = reach * 6f;
        // The last key repeats the value and slope of the first, so the loop has no jump or kink.
        // Wave01 runs through 0.5, 1, 0.5, 0 and 0.5, so it starts halfway up.
        return new(
            new CurveKey(0f, middle, slope, slope),
            new CurveKey(0.25f, middle + reach),
            new CurveKey(0.5f, middle, -slope, -slope),
            new CurveKey(0.75f, middle - reach),
            new CurveKey(1f, middle, slope, slope))
        { Before = CurveEnd.Loop, After = CurveEnd.Loop };
    }
}
