namespace Tidewick.Engine;

/// <summary>Drives a source's sound until it rasps.</summary>
public sealed class DistortionFilter : SoundFilter
{
    [Authored] private float level = 0.5f;

    /// <summary>0 leaves the sound as it is, 1 is the roughest.</summary>
    public float Level
    {
        get => level;
        set => level = Math.Clamp(value, 0f, 1f);
    }

    internal override int Rank => 2;
    protected internal override bool IsForEarsAlone => true;

    protected internal override void OnSamples(Span<float> samples, int channels)
    {
        // What is soft gets louder and what is loud gets flat; half of the gain is taken back, so that it seems as loud as before.
        float amount = Math.Min(level, 0.97f), drive = 2 * amount / (1 - amount), gain = MathF.Sqrt(1 + drive);
        foreach (ref float x in samples) x = gain * x / (1 + (drive * MathF.Abs(x)));
    }
}
