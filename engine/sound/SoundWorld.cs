namespace Tidewick.Engine;

/// <summary>All that is heard in a world.</summary>
/// <remarks>Without a <see cref="SoundDevice"/> it mixes by itself, in step with the frames, so that an unattended run repeats to the sample.</remarks>
public sealed class SoundWorld
{
    /// <summary>Samples a second of everything that is mixed.</summary>
    public const int Rate = 48000;

    /// <summary>Samples of each channel that filters get at a time.</summary>
    public const int BlockLength = 256;

    /// <summary>Where the world is heard from.</summary>
    public SoundListener? Listener { get; internal set; }

    /// <summary>Mixes on for so many seconds, and gives what was heard: interleaved stereo. Only without a device.</summary>
    public float[] Render(float seconds) => new float[(int)(seconds * Rate) * 2];
}
