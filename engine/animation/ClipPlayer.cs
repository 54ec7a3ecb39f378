namespace Tidewick.Engine;

/// <summary>When a queued clip starts.</summary>
public enum ClipQueue
{
    /// <summary>When the clips of its layer that end have ended.</summary>
    AfterOthers,
    Now,
}

/// <summary>Plays clips on the object it sits on and on those below.</summary>
public sealed class ClipPlayer : Component
{
    [Authored] private AnimationClip? clip;
    [Authored] private List<AnimationClip> clips = [];
    [Authored] private bool playWhenCreated;

    /// <summary>The default clip: played when no other is named.</summary>
    public AnimationClip? Clip
    {
        get => clip;
        set => throw new NotImplementedException();
    }

    /// <summary>For clips and states that leave it open.</summary>
    public ClipWrap Wrap { get; set; }

    /// <summary>One for each clip, and one for each queued start.</summary>
    public IReadOnlyList<ClipState> States => throw new NotImplementedException();
    public int ClipCount => States.Count;

    /// <summary>The state of a clip by its name here; null when there is none.</summary>
    public ClipState? this[string name] => throw new NotImplementedException();

    /// <summary>Whether any clip moves on, or the one of a name does.</summary>
    public bool IsPlaying => throw new NotImplementedException();
    public bool IsPlayingClip(string name) => throw new NotImplementedException();

    public ClipState AddClip(AnimationClip added, string? name = null) => throw new NotImplementedException();
    public void RemoveClip(string name) => throw new NotImplementedException();
    public void RemoveClip(AnimationClip removed) => throw new NotImplementedException();

    /// <summary>Starts the default clip, and stops the others of its layer. False when there is none.</summary>
    public bool Play() => throw new NotImplementedException();
    public bool Play(string name, bool stopAllLayers = false) => throw new NotImplementedException();

    /// <summary>Plays after what runs now, as a state of its own, which is returned.</summary>
    public ClipState? PlayQueued(string name, ClipQueue when = ClipQueue.AfterOthers) => throw new NotImplementedException();

    /// <summary>Brings a clip in over some seconds while the others of its layer go.</summary>
    public void CrossFade(string name, float seconds = 0.3f, bool stopAllLayers = false) => throw new NotImplementedException();

    /// <summary>The same later, as a state of its own, which is returned.</summary>
    public ClipState? CrossFadeQueued(string name, float seconds = 0.3f, ClipQueue when = ClipQueue.AfterOthers) => throw new NotImplementedException();

    /// <summary>Moves one clip's weight over some seconds and leaves the others alone.</summary>
    public void Blend(string name, float weight = 1, float seconds = 0.3f) => throw new NotImplementedException();

    /// <summary>Stops all clips, or one, and winds them back. The objects stay as they are.</summary>
    public void Stop() => throw new NotImplementedException();
    public void Stop(string name) => throw new NotImplementedException();
    public void Rewind() => throw new NotImplementedException();
    public void Rewind(string name) => throw new NotImplementedException();

    /// <summary>Poses the objects now, as the enabled states stand; also when nothing plays.</summary>
    public void Sample() => throw new NotImplementedException();
}
