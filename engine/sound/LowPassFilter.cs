/*
 * Runs a source's stereo blocks through one filter per ear, whose state lasts between blocks, and
 * glides to a changed cutoff within a block.
 */
using Tidewick.Engine.Mixing;

namespace Tidewick.Engine;

/// <summary>Muffles a source: takes away what lies above a frequency.</summary>
public sealed class LowPassFilter : SoundFilter
{
    [Authored] private float cutoff = 5000f;

    private LowPass left, right;
    /// <summary>
    /// Negative until the first block, which then starts at the cutoff itself with no glide.
    /// </summary>
    private float heard = -1;

    /// <summary>Hz, 10 to 22000.</summary>
    public float Cutoff
    {
        get => cutoff;
        set => cutoff = Math.Clamp(value, 10f, 22000f);
    }

    internal override int Rank => 0;
    protected internal override bool IsForEarsAlone => true;

    protected internal override void OnSamples(Span<float> samples, int channels)
    {
        if (heard < 0) heard = cutoff;
        // The glide is spread evenly over the frames: 1024 stereo samples make 512 steps of 1/512
        // of the difference.
        float tuned = LowPass.Tune(heard), change = (LowPass.Tune(cutoff) - tuned) * channels / samples.Length;
        heard = cutoff;
        for (int i = 0; i < samples.Length; i += 2, tuned += change)
        {
            samples[i] = left.Next(samples[i], tuned);
            samples[i + 1] = right.Next(samples[i + 1], tuned);
        }
    }
}
