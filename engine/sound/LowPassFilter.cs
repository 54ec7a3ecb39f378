namespace Tidewick.Engine;

/// <summary>Muffles a source: takes away what lies above a frequency.</summary>
public sealed class LowPassFilter : SoundFilter
{
    [Authored] private float cutoff = 5000f;

    /// <summary>Hz, 10 to 22000.</summary>
    public float Cutoff { get => cutoff; set => cutoff = Math.Clamp(value, 10f, 22000f); }

    protected internal override void OnSamples(Span<float> samples, int channels) { }
}
