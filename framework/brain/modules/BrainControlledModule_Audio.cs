using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Plays sounds and changes the mix for brains.</summary>
public class BrainControlledModule_Audio : BrainControlledModule
{
    private const string Ambience = "AmbVolume", Effects = "SFXVolume";
    private const float Silent = -80f, Full = 0f;

    public void PlaySoundAtLocation(BrainEffectInstance effect, SoundClip sound, UniqueObjectData location, float volume = 1f, float pitch = 1f) =>
        PlaySoundAtLocationWithPreset(effect, sound, location, volume, pitch);

    public void PlaySoundAtLocationWithPreset(BrainEffectInstance effect, SoundClip sound, UniqueObjectData location, float volume = 1f, float pitch = 1f, AudioSourceHelper optionalAudioPreset = null)
    {
        var thing = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location);
        if (thing != null) AudioManager.Instance.Play(sound, optionalAudioPreset, thing.Transform, volume, pitch);
        CompleteAfter(effect, thing != null ? sound.Length : 0f);
    }

    public void PlaySoundFromAudioSource(BrainEffectInstance effect, SoundClip sound, UniqueObjectData uniqueAudioSource, float volume = 1f, float pitch = 1f)
    {
        var source = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<AudioSourceHelper>(uniqueAudioSource);
        if (source != null)
        {
            (source.VolumeScale, source.PitchScale) = (volume, pitch);
            source.Play(sound);
        }
        CompleteAfter(effect, source != null ? sound.Length : 0f);
    }

    public void FadeInAudioMixerMasterVolume(BrainEffectInstance effect, float duration, Curve optionalFadeCurve = null)
    {
        AudioManager.Instance.FadeInMasterVolume(duration, optionalFadeCurve);
        CompleteAfter(effect, duration);
    }

    public void FadeOutAudioMixerMasterVolume(BrainEffectInstance effect, float duration, Curve optionalFadeCurve = null)
    {
        AudioManager.Instance.FadeOutMasterVolume(duration, optionalFadeCurve);
        CompleteAfter(effect, duration);
    }

    public void ToggleConferenceMix(BrainEffectInstance effect)
    {
        AudioManager.Instance.ToggleConferenceMix();
        Complete(effect);
    }

    public void SetConferenceMix(BrainEffectInstance effect, bool isConferenceMix)
    {
        AudioManager.Instance.SetConferenceMix(isConferenceMix);
        Complete(effect);
    }

    /// <summary>Silences the place and its things, but not the voices.</summary>
    public void DEMOFadeOutChannels(BrainEffectInstance effect, float duration, Curve optionalFadeCurve = null)
    {
        FadeOutDemoAudioChannels(duration, optionalFadeCurve);
        CompleteAfter(effect, duration);
    }

    public void DEMOFixAudioChannels(BrainEffectInstance effect)
    {
        SetChannels(Full);
        Complete(effect);
    }

    public void FadeOutDemoAudioChannels(float duration, Curve fadeCurve = null)
    {
        if (duration > 0f) Start(FadeOutChannels(duration, fadeCurve ?? CommonCurves.InverseEase));
        else SetChannels(Silent);
    }

    private static IEnumerator FadeOutChannels(float duration, Curve curve)
    {
        for (float elapsed = 0f; elapsed < duration; elapsed += Time.Delta)
        {
            SetChannels(Maths.Lerp(Silent, Full, curve.Evaluate(elapsed / duration)));
            yield return null;
        }
        SetChannels(Silent);
    }

    private static void SetChannels(float decibels)
    {
        if (AudioManager.Instance.MixerSettings is not { SpatializerMixer: { } mixer }) return;

        mixer.Set(Ambience, decibels);
        mixer.Set(Effects, decibels);
    }
}
