namespace Tidewick.Engine;

/// <summary>Adds wavering copies of a source's sound, as if several played it.</summary>
public sealed class ChorusFilter : SoundFilter
{
    [Authored] private float dry = 0.5f;
    [Authored] private float wet = 0.5f;
    [Authored] private float delay = 40f;
    [Authored] private float rate = 0.8f;
    [Authored] private float depth = 0.03f;

    /// <summary>How much of the sound itself is left.</summary>
    public float Dry { get => dry; set => dry = value; }

    /// <summary>How loud the copies are.</summary>
    public float Wet { get => wet; set => wet = value; }

    /// <summary>Milliseconds by which the copies are late, 0.1 to 100.</summary>
    public float Delay { get => delay; set => delay = value; }

    /// <summary>How often a second they waver.</summary>
    public float Rate { get => rate; set => rate = value; }

    /// <summary>How far they waver, 0 to 1 of the delay.</summary>
    public float Depth { get => depth; set => depth = value; }

    protected internal override void OnSamples(Span<float> samples, int channels) { }
}
