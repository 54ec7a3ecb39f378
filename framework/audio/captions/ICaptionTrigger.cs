namespace QuillfenVR.Audio;

/// <summary>Plays sounds with words in them, and says when, so that a <see cref="CaptionableItem"/> can show the words.</summary>
public interface ICaptionTrigger
{
    event Action<Component> OnCaptionTriggerEnabled;
    event Action<Component> OnCaptionTriggerDisabled;

    /// <summary>Comes after the source has started the clip.</summary>
    event Action<Component, AudioSourceHelper> OnBeganPlayingCaptionedAudio;
    event Action<Component, AudioSourceHelper> OnStoppedPlayingCaptionedAudio;
}
