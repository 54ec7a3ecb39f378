namespace Tidewick.Engine;

/// <summary>How a sound fades from its least to its greatest distance.</summary>
public enum Rolloff
{
    /// <summary>As in life: half as loud at twice the least distance.</summary>
    Natural,
    Linear,

    /// <summary>By the source's own curve.</summary>
    Custom,
}

/// <summary>What of a source can change with the listener's distance.</summary>
public enum DistanceCurve { Rolloff, SpatialBlend, ReverbMix, Spread }

/// <summary>Plays one sound at a time, from where its object is.</summary>
public sealed class SoundSource : Component
{
    [Authored] private SoundClip? clip;
    [Authored] private MixerGroup? output;
    [Authored] private float volume = 1f;
    [Authored] private float pitch = 1f;
    [Authored] private bool loop, mute;
    [Authored] private bool playOnEnable;

    public SoundClip? Clip { get => clip; set => clip = value; }

    /// <summary>The mixer group that it plays into; without one it goes straight to the speakers.</summary>
    public MixerGroup? Output { get => output; set => output = value; }

    /// <summary>1 is as recorded.</summary>
    public float Volume { get => volume; set => volume = value; }

    /// <summary>Speed and pitch together: 2 is an octave up and half as long.</summary>
    public float Pitch { get => pitch; set => pitch = value; }
    public bool Loop { get => loop; set => loop = value; }
    public bool Mute { get => mute; set => mute = value; }

    /// <summary>Starts by itself each time it is enabled.</summary>
    public bool PlayOnEnable { get => playOnEnable; set => playOnEnable = value; }

    /// <summary>0 is heard as recorded, 1 from where the object is.</summary>
    public float SpatialBlend { get; set; }

    /// <summary>Uses the ears' delay and shadow, not only loudness, to place the sound.</summary>
    public bool Spatialize { get; set; } = true;

    /// <summary>-1 left to 1 right, for the part of the sound that has no place.</summary>
    public float Pan { get; set; }

    /// <summary>Metres up to which it is at its loudest.</summary>
    public float MinDistance { get; set; } = 1f;

    /// <summary>Metres at which it stops fading, and the far end of the distance curves.</summary>
    public float MaxDistance { get; set; } = 50f;
    public Rolloff Rolloff { get; set; }

    /// <summary>Degrees over which it spreads: 0 is a point, 180 comes from everywhere.</summary>
    public float Spread { get; set; }

    /// <summary>0 ignores the speeds of source and listener, 1 is as in life.</summary>
    public float Doppler { get; set; } = 1f;

    /// <summary>How much of it reaches the mixer's reverb.</summary>
    public float ReverbMix { get; set; } = 1f;
    public bool BypassFilters { get; set; }
    public bool BypassListenerFilters { get; set; }
    public bool BypassReverb { get; set; }

    /// <summary>False as soon as the clip has ended, and while paused.</summary>
    public bool IsPlaying { get; private set; }
    public bool IsPaused { get; private set; }

    /// <summary>Seconds into the clip, as heard now: a clock for whatever moves with the sound.</summary>
    public float Time { get; set; }
    public int TimeInSamples { get; set; }

    /// <summary>Plays the clip from its start, or from the time set since the last stop.</summary>
    public void Play() => IsPlaying = clip != null;
    public void Stop() => IsPlaying = false;
    public void Pause() { }
    public void Resume() { }

    /// <summary>The latest samples of one channel as they leave the source, for meters and moving mouths.</summary>
    public void ReadOutput(Span<float> into, int channel = 0) => into.Clear();
}
