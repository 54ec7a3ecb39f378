using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A thing that is heard when a hand takes it, or for as long as the hand holds it.</summary>
public class PlaySoundOnGrab : Component
{
    [Authored] private SoundClip audioClip;
    [Authored] private GrabbableItem grabbableItem;

    /// <summary>For a sound that lasts while the thing is held, as is the volume. A short one is heard everywhere.</summary>
    [Authored] private AudioSourceHelper optionalPreset;
    [Authored] private float volume = 1f;
    [Authored] private bool loopUntilRelease;
    [Authored] private bool fadeInOnGrab;
    [Authored] private float fadeInTIme = 1f;
    [Authored] private bool fadeOutOnRelease;
    [Authored] private float fadeOutTIme = 1f;

    private AudioSourceHelper tempAudioSourceHelper;

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbed += OnGrabbed;
        grabbableItem.OnReleased += OnReleased;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= OnGrabbed;
        grabbableItem.OnReleased -= OnReleased;
        OnReleased(null, null);
    }

    private void OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        var everywhere = MiscAudioDataManager.Instance.Get2DAudioPreset;
        if (!loopUntilRelease)
        {
            AudioManager.Instance.Play(audioClip, everywhere, Transform);
            return;
        }
        tempAudioSourceHelper = AudioManager.Instance.PlayLooping(audioClip, optionalPreset != null ? optionalPreset : everywhere, Transform, volume);
        if (fadeInOnGrab && tempAudioSourceHelper != null) tempAudioSourceHelper.ApplyVolumeCurve(CommonCurves.Ease, fadeInTIme);
    }

    private void OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (tempAudioSourceHelper == null) return;

        if (fadeOutOnRelease) tempAudioSourceHelper.FadeOutAndStop(Curve.Ease(0f, tempAudioSourceHelper.VolumeScale, 1f, 0f), fadeOutTIme);
        else tempAudioSourceHelper.Stop();
        tempAudioSourceHelper = null;
    }
}
