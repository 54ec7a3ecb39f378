namespace Tidewick.Engine.Mixing;

/// <summary>Makes what is louder than a threshold softer, and then everything louder.</summary>
internal sealed class Compressor
{
    private const int Stride = 32; // samples between two looks at the level
    private const float Ratio = 4;

    private float level, gain = 1;

    /// <param name="threshold">dB; from 0 on nothing is held down.</param>
    /// <param name="lift">dB on everything.</param>
    public void Run(Span<float> left, Span<float> right, float threshold, float lift)
    {
        if (threshold >= 0 && lift == 0 && gain == 1) return;

        for (int start = 0; start < left.Length; start += Stride)
        {
            Span<float> l = left.Slice(start, Stride), r = right.Slice(start, Stride);
            float peak = 0;
            for (int i = 0; i < Stride; i++) peak = MathF.Max(peak, MathF.Max(MathF.Abs(l[i]), MathF.Abs(r[i])));
            float power = peak * peak;
            level += (power - level) * (power > level ? 0.2f : 0.005f); // up within 3 ms, down within 130

            float over = MathF.Max(0, (10 * MathF.Log10(level + 1e-9f)) - threshold);
            float target = Decibels.ToGain(lift - (threshold < 0 ? over * (1 - (1 / Ratio)) : 0)), change = (target - gain) / Stride;
            for (int i = 0; i < Stride; i++, gain += change)
            {
                l[i] *= gain;
                r[i] *= gain;
            }
            gain = target;
        }
    }
}
