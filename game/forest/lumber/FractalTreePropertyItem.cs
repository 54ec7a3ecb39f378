/*
 * Holds the six numbers a tree is grown from and measures how far two such sets lie apart.
 * Differences turns each pair into a distance, with 0 for equal, and both the single score and the
 * right-or-wrong answers are built on those distances. The second tree is the wanted one: its
 * flags decide what counts, so the two arguments can't simply be swapped.
 */
using QuillfenVR;

/// <summary>What a tree was grown with, and how near another one comes to it.</summary>
public class FractalTreePropertyItem : PropertyItem
{
    /// <summary>Parameters that don't count in a comparison with this tree.</summary>
    [Flags]
    public enum FractalTreeIgnoreFlags { IgnoreIterations = 1, IgnoreRatio1 = 2, IgnoreRatio2 = 4, IgnoreAngle1 = 8, IgnoreAngle2 = 16, IgnoreJitter = 32 }

    /// <summary>
    /// A ratio's distance is taken against the span of 0.4 between the limits, so a threshold of
    /// 0.05 lets it be off by about 0.02; an angle, out of 90 degrees, by 4.5.
    /// </summary>
    private const float minimumRatio = 0.5f, maximumRatio = 0.9f, correctThreshold = 0.05f;
    private const float MostIterations = 6f, WidestAngle = 90f;
    private const int Parameters = 7;

    [Authored] private int iterations;
    [Authored] private float ratio1, ratio2, angle1, angle2, jitter;
    [Authored] private FractalTreeIgnoreFlags ignoreFlags;

    public FractalTreeIgnoreFlags IgnoreFlags => ignoreFlags;

    /// <summary>How the tree grows, in numbers for a picture.</summary>
    internal (int Iterations, float Ratio1, float Ratio2, float Angle1, float Angle2) Form => (iterations, ratio1, ratio2, angle1, angle2);

    public void Init(int newIterations, float newRatio1, float newRatio2, float newAngle1, float newAngle2, float newJitter) =>
        (iterations, ratio1, ratio2, angle1, angle2, jitter) = (newIterations, newRatio1, newRatio2, newAngle1, newAngle2, newJitter);

    /// <summary>1 for trees that are alike.</summary>
    /// <param name="wanted">Says which parameters count.</param>
    public static float GetFracralTreeScore(FractalTreePropertyItem tree, FractalTreePropertyItem wanted)
    {
        if (tree == null || wanted == null) return 0f;

        var d = Differences(tree, wanted);
        // Ignored parameters add 0 to the sum and leave the divisor as well, so they don't raise
        // the score. With all six flags set, 7 - 6 still leaves 1 to divide by.
        return 1f - ((d.Iterations + d.Ratio1 + d.Ratio2 + d.Angle1 + d.Angle2 + d.Jitter) / (Parameters - SumBits((int)wanted.ignoreFlags)));
    }

    public static FractalTreeScore GetFractalTreeScores(FractalTreePropertyItem tree, FractalTreePropertyItem wanted)
    {
        // With a tree missing, each field stays false, and so does AreAllRight.
        if (tree == null || wanted == null) return new();

        var d = Differences(tree, wanted);
        // Iterations have to be equal, since one too many is already 1/6 away. An ignored
        // parameter has distance 0 and passes.
        return new()
        {
            iterations = d.Iterations == 0f,
            ratio1 = d.Ratio1 <= correctThreshold,
            ratio2 = d.Ratio2 <= correctThreshold,
            angle1 = d.Angle1 <= correctThreshold,
            angle2 = d.Angle2 <= correctThreshold,
            jitter = d.Jitter <= correctThreshold,
        };
    }

    public static bool ShouldLevelUp(FractalTreePropertyItem tree, FractalTreePropertyItem wanted) => GetFractalTreeScores(tree, wanted).AreAllRight;
    public static bool HasFlag(FractalTreeIgnoreFlags flags, FractalTreeIgnoreFlags flag) => (flags & flag) == flag;
    public static int SumBits(int value) => System.Numerics.BitOperations.PopCount((uint)value);

    private static (float Iterations, float Ratio1, float Ratio2, float Angle1, float Angle2, float Jitter) Differences(FractalTreePropertyItem a, FractalTreePropertyItem b)
    {
        const float ratios = maximumRatio - minimumRatio;
        return (Of(a.iterations, b.iterations, MostIterations, FractalTreeIgnoreFlags.IgnoreIterations),
            Of(a.ratio1, b.ratio1, ratios, FractalTreeIgnoreFlags.IgnoreRatio1), Of(a.ratio2, b.ratio2, ratios, FractalTreeIgnoreFlags.IgnoreRatio2),
            Of(a.angle1, b.angle1, WidestAngle, FractalTreeIgnoreFlags.IgnoreAngle1), Of(a.angle2, b.angle2, WidestAngle, FractalTreeIgnoreFlags.IgnoreAngle2),
            HasFlag(b.ignoreFlags, FractalTreeIgnoreFlags.IgnoreJitter) ? 0f : MathF.Abs(a.jitter - b.jitter));

        // Capped at 1, so that one value far off weighs no more than a whole parameter: 30 against
        // 75 degrees gives 45 / 90 = 0.5.
        float Of(float one, float other, float most, FractalTreeIgnoreFlags flag) =>
            HasFlag(b.ignoreFlags, flag) ? 0f : MathF.Min(MathF.Abs(one - other) / most, 1f);
    }
}
