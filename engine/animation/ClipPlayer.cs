namespace Tidewick.Engine;

/// <summary>When a queued clip starts.</summary>
public enum ClipQueue
{
    /// <summary>When the clips of its layer that end have ended.</summary>
    AfterOthers,
    Now,
}

/// <summary>Plays clips on the object it sits on and on those below.</summary>
/// <remarks>Disabled, it keeps the pose as it is.</remarks>
public sealed class ClipPlayer : Component
{
    // Set in the template.
    [Authored] private AnimationClip? clip;
    [Authored] private List<AnimationClip> clips = [];
    [Authored] private bool playWhenCreated;
    [Authored] private ClipWrap wrap;

    private ClipMixer? mixer;

    /// <summary>The default clip: played when no other is named.</summary>
    public AnimationClip? Clip
    {
        get => clip;
        set
        {
            clip = value;
            if (value != null) AddClip(value!);
        }
    }

    /// <summary>For states that leave it open; itself left open, each clip decides.</summary>
    public ClipWrap Wrap
    {
        get => wrap;
        set => wrap = Mixer.Wrap = value;
    }

    /// <summary>One for each clip, and one for each queued start.</summary>
    public IReadOnlyList<ClipState> States => Mixer.States;
    public int ClipCount => Mixer.States.Count;

    /// <summary>The state of a clip by its name here; null when there is none.</summary>
    public ClipState? this[string name] => Mixer.Find(name);

    /// <summary>Whether any clip moves on, or the one of a name does.</summary>
    public bool IsPlaying => Mixer.IsPlaying;

    public bool IsPlayingClip(string name)
    {
        foreach (var state in Mixer.States)
            if (state.Enabled && state.Name == name) return true;
        return false;
    }

    // Others may use the player before it wakes.
    private ClipMixer Mixer
    {
        get
        {
            if (mixer is not null) return mixer;

            mixer = new ClipMixer(this) { Wrap = wrap };
            if (clip != null) mixer.Add(clip!, clip!.Name);
            foreach (var one in clips)
                if (one != null) mixer.Add(one, one.Name);
            return mixer;
        }
    }

    /// <summary>A clip that is there already keeps its state; another one of that name is replaced.</summary>
    public ClipState AddClip(AnimationClip added, string? name = null) => Mixer.Add(added, name ?? added.Name);

    public void RemoveClip(AnimationClip removed)
    {
        for (int i = Mixer.States.Count - 1; i >= 0; i--)
            if (Mixer.States[i].Clip == removed) Mixer.Remove(Mixer.States[i]);
    }

    /// <summary>Starts the default clip, and stops the others of its layer. False when there is none.</summary>
    public bool Play() => clip != null && Play(clip!.Name);

    public bool Play(string name, bool stopAllLayers = false)
    {
        if (Find(name) is not { } state) return false;

        Mixer.Play(state, 0, stopAllLayers);
        return true;
    }

    /// <summary>Brings a clip in over some seconds while the others of its layer go.</summary>
    public void CrossFade(string name, float seconds = 0.3f, bool stopAllLayers = false)
    {
        if (Find(name) is { } state) Mixer.Play(state, seconds, stopAllLayers);
    }

    /// <summary>Fades to a clip later, as a state of its own, which is returned.</summary>
    public ClipState? CrossFadeQueued(string name, float seconds = 0.3f, ClipQueue when = ClipQueue.AfterOthers) =>
        Find(name) is { } state ? Mixer.PlayQueued(state, seconds, when) : null;

    /// <summary>Moves one clip's weight over some seconds and leaves the others alone.</summary>
    public void Blend(string name, float weight = 1, float seconds = 0.3f)
    {
        if (Find(name) is not { } state) return;

        if (!state.Enabled) state.Weight = 0;
        state.Start();
        state.FadeTo(weight, seconds);
    }

    /// <summary>Stops all clips, or one, and winds them back. The objects stay as they are.</summary>
    public void Stop() => Mixer.StopAll();

    public void Stop(string name)
    {
        for (int i = Mixer.States.Count - 1; i >= 0; i--)
            if (Mixer.States[i].Name == name) Mixer.Stop(Mixer.States[i]);
    }

    public void Rewind()
    {
        foreach (var state in Mixer.States) state.Time = 0;
    }

    public void Rewind(string name)
    {
        if (Find(name) is { } state) state.Time = 0;
    }

    /// <summary>Poses the objects now, as the enabled states stand; also when nothing plays.</summary>
    public void Sample() => Mixer.Sample();

    protected internal override void OnCreated()
    {
        if (playWhenCreated) Play();
    }

    protected internal override void OnAnimate() => Mixer.Advance(Time.Delta);

    private ClipState? Find(string name)
    {
        var state = Mixer.Find(name);
        if (state is null) Log.Error($"{Name} has no clip '{name}'", this);
        return state;
    }
}
