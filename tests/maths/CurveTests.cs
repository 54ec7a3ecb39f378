/*
 * Compares Curve and Gradient with values worked out by hand, at keys, between them, beyond the
 * ends and at jumps, with Wave and Ramp as samples for looping and for turning back.
 */
namespace Tidewick.Tests.MathsTests;

public class CurveTests
{
    /// <summary>
    /// A time outside 0 to 1 is brought back into the one round given here, so 1.25 reads as 0.25
    /// and -0.25 as 0.75.
    /// </summary>
    private static readonly Curve Wave = new(
        new CurveKey(0f, 0f, 6f, 6f), new CurveKey(0.25f, 1f), new CurveKey(0.5f, 0f, -6f, -6f), new CurveKey(0.75f, -1f), new CurveKey(1f, 0f, 6f, 6f))
    {
        Before = CurveEnd.Loop,
        After = CurveEnd.Loop,
    };

    /// <summary>
    /// The slopes of 1 make a straight line from (1, 2) to (3, 4). Time 0 is mirrored at the first
    /// key to 2, which gives 3. After is not set, and the last value holds.
    /// </summary>
    private static readonly Curve Ramp = new(new CurveKey(1f, 2f, 0f, 1f), new CurveKey(3f, 4f, 1f, 0f)) { Before = CurveEnd.PingPong };

    [Theory]
    [InlineData(0.25f, 1f)]
    [InlineData(0.75f, -1f)]
    [InlineData(1.25f, 1f)]
    [InlineData(-0.25f, -1f)]
    [InlineData(0.125f, 0.6875f)] // (0 + 1) / 2 + 6 * 0.25 / 8
    public void WaveLoops(float time, float value) => Assert.Equal(value, Wave.Evaluate(time), 1e-6f);

    [Theory]
    [InlineData(2f, 3f)]
    [InlineData(3f, 4f)]
    [InlineData(9f, 4f)] // holds
    [InlineData(0f, 3f)] // turns back at the first key
    [InlineData(-1f, 4f)]
    public void RampTurnsBackBeforeAndHoldsAfter(float time, float value) => Assert.Equal(value, Ramp.Evaluate(time), 1e-6f);

    [Fact]
    public void SegmentsAreCubic()
    {
        // The cubic through (0, 0) and (1, 1) with flat ends is 3t² - 2t³; with slopes 0 and 2 it is t².
        var ease = Curve.Ease(0f, 0f, 1f, 1f);
        // The later key comes first, so the curve has to order them by time itself.
        var square = new Curve(new CurveKey(1f, 1f, 2f, 2f), new CurveKey(0f, 0f));
        for (float t = 0f; t <= 1f; t += 0.01f)
        {
            Assert.Equal(t * t * (3f - (2f * t)), ease.Evaluate(t), 1e-6f);
            Assert.Equal(t * t, square.Evaluate(t), 1e-6f);
        }
    }

    [Fact]
    public void JumpsWhereKeysShareATimeOrSlopesAreInfinite()
    {
        // An infinite slope holds the 1 right up to the next key. Of the two keys at time 1 the
        // second, 7, counts from there on.
        var steps = new Curve(
            new CurveKey(0f, 1f, 0f, float.PositiveInfinity), new CurveKey(1f, 5f), new CurveKey(1f, 7f), new CurveKey(2f, 7f));
        Assert.Equal((1f, 1f, 7f, 7f), (steps.Evaluate(0f), steps.Evaluate(0.99f), steps.Evaluate(1f), steps.Evaluate(1.5f)));
        Assert.Equal(0f, new Curve().Evaluate(3f));
    }

    [Fact]
    public void GradientMixesColorAndAlphaApart()
    {
        // The colour keys are out of order, and their own alpha of 0 is not used. At 0.75 the
        // colour is halfway from red to blue, while alpha, with keys of its own, is 0.75.
        var gradient = new Gradient(
            [new ColorKey(1f, new Color(0, 0, 1, 0)), new ColorKey(0.5f, new Color(1, 0, 0, 0))], [new AlphaKey(0f, 0f), new AlphaKey(1f, 1f)]);
        Assert.Equal(new Color(1, 0, 0, 0.25f), gradient.Evaluate(0.25f));
        Assert.Equal(new Color(0.5f, 0, 0.5f, 0.75f), gradient.Evaluate(0.75f));
        Assert.Equal(new Color(0, 0, 1, 1), gradient.Evaluate(2f));
        Assert.Equal(Color.White, new Gradient().Evaluate(0.5f));
    }
}
