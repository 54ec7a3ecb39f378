namespace Tidewick.Engine;

public enum SoundClipState { Unloaded, Loading, Loaded, Failed }

/// <summary>Fills a block of interleaved samples of a clip that is made while it plays. Runs on the audio thread: no allocation, no exception.</summary>
public delegate void SoundFill(Span<float> samples);

/// <summary>A sound that sources can play.</summary>
public sealed class SoundClip : Asset
{
    /// <summary>Seconds.</summary>
    public float Length => (float)SampleCount / Rate;

    /// <summary>Samples of each channel.</summary>
    public int SampleCount { get; private set; }
    public int Channels { get; private set; } = 1;

    /// <summary>Samples a second.</summary>
    public int Rate { get; private set; } = SoundWorld.Rate;
    public SoundClipState State { get; private set; }

    /// <summary>A clip of samples that code has made; those of several channels are interleaved.</summary>
    public static SoundClip FromSamples(string name, float[] samples, int channels = 1, int rate = SoundWorld.Rate) =>
        new() { Name = name, SampleCount = samples.Length / channels, Channels = channels, Rate = rate, State = SoundClipState.Loaded };

    /// <summary>A clip without samples of its own: silence, or what a method makes block by block.</summary>
    public static SoundClip Streamed(string name, int sampleCount, int channels, int rate, SoundFill? fill = null) =>
        new() { Name = name, SampleCount = sampleCount, Channels = channels, Rate = rate, State = SoundClipState.Loaded };

    /// <summary>Has the samples made ready in the background.</summary>
    public void Load() { }

    /// <summary>Frees the samples; whoever plays the clip next loads them again.</summary>
    public void Unload() { }

    /// <summary>Copies interleaved samples from a position on; false when they aren't loaded or end before that many.</summary>
    public bool Read(Span<float> into, int position) => false;
}
