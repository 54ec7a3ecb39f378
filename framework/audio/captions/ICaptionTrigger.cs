namespace QuillfenVR.Audio;

/// <summary>Plays sounds with words in them, and says when, so that a <see cref="CaptionableItem"/> can show the words.</summary>
public interface ICaptionTrigger
{
    /// <summary>What the trigger tells its listeners by: <c>Captions.Begin(this, source)</c>.</summary>
    CaptionEvents Captions { get; }

    event Action<Component> OnCaptionTriggerEnabled { add => Captions.Enabled += value; remove => Captions.Enabled -= value; }
    event Action<Component> OnCaptionTriggerDisabled { add => Captions.Disabled += value; remove => Captions.Disabled -= value; }
    event Action<Component, AudioSourceHelper> OnBeganPlayingCaptionedAudio { add => Captions.Began += value; remove => Captions.Began -= value; }
    event Action<Component, AudioSourceHelper> OnStoppedPlayingCaptionedAudio { add => Captions.Ended += value; remove => Captions.Ended -= value; }
}

/// <summary>The events of an <see cref="ICaptionTrigger"/>, which holds one.</summary>
public sealed class CaptionEvents
{
    internal Action<Component> Enabled, Disabled;
    internal Action<Component, AudioSourceHelper> Began, Ended;

    public void Enable(Component trigger) => Enabled?.Invoke(trigger);

    /// <summary>Takes away all that is still to be read.</summary>
    public void Disable(Component trigger) => Disabled?.Invoke(trigger);

    /// <summary>Comes after the source has started the clip.</summary>
    public void Begin(Component trigger, AudioSourceHelper source) => Began?.Invoke(trigger, source);
    public void End(Component trigger, AudioSourceHelper source) => Ended?.Invoke(trigger, source);
}
