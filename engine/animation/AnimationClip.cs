namespace Tidewick.Engine;

/// <summary>What happens when a clip's time runs past its end, or, played backwards, past its start.</summary>
public enum ClipWrap
{
    /// <summary>For a player: each clip decides. For a clip: once.</summary>
    Default,

    /// <summary>Stops and lets go of the objects, which stay as they are.</summary>
    Once,
    Loop,
    PingPong,

    /// <summary>Goes on showing the last pose.</summary>
    Hold,
}

/// <summary>How objects move, turn, change and call out over time.</summary>
public sealed class AnimationClip : Asset
{
    /// <summary>Seconds.</summary>
    public float Length { get; internal init; } = 1;

    /// <summary>Frames a second, for data that counts in frames.</summary>
    public float FrameRate { get; internal init; } = 30;

    public ClipWrap Wrap { get; set; }

    /// <summary>Where a player puts it: clips of higher layers cover those below, and leave them running.</summary>
    public int Layer { get; internal init; }

    internal ClipTrack[] Tracks { get; init; } = [];
    internal ClipEvent[] Events { get; init; } = [];
}
