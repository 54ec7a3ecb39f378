namespace Tidewick.Engine;

/// <summary>Drives a source's sound until it rasps.</summary>
public sealed class DistortionFilter : SoundFilter
{
    [Authored] private float level = 0.5f;

    /// <summary>0 leaves the sound as it is, 1 is the roughest.</summary>
    public float Level { get => level; set => level = Math.Clamp(value, 0f, 1f); }

    protected internal override void OnSamples(Span<float> samples, int channels) { }
}
