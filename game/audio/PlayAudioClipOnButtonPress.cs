using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A button that is heard when it is pushed.</summary>
public class PlayAudioClipOnButtonPress : Component
{
    [Authored] private PushableButton button;
    [Authored] private SoundClip playClip;

    /// <summary>None lets the sound come from here.</summary>
    [Authored] private AudioSourceHelper optionalAudioSource;

    protected override void OnEnabled() => button.OnButtonPushed += ButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= ButtonPushed;

    protected virtual void ButtonPushed(PushableButton pushed)
    {
        if (playClip == null) return;

        if (optionalAudioSource != null) optionalAudioSource.Play(playClip);
        else AudioManager.Instance.Play(playClip, Transform);
    }
}
