/*
 * Lets brains play sounds, fade volumes and steer the music. The verbs pass the work to
 * AudioManager, MusicManager or a source in the scene. Those that take time complete after the
 * length of the sound or fade, so the next effect starts when it is over; switches complete at
 * once. The demo fade is the exception in that it runs here, as a coroutine that writes two mixer
 * channels. FadeOutDemoAudioChannels takes no effect and so is no verb, but other code can call it
 * directly.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Plays sounds and changes the mix for brains.</summary>
public class BrainControlledModule_Audio : BrainControlledModule
{
    /// <summary>
    /// These have to match the parameter names in the spatializer mixer, which SetChannels sets by
    /// name.
    /// </summary>
    private const string Ambience = "AmbVolume", Effects = "SFXVolume";
    /// <summary>
    /// In decibels: 0 leaves a channel's level as it is, and -80 leaves a ten-thousandth of its
    /// amplitude.
    /// </summary>
    private const float Silent = -80f, Full = 0f;

    /// <summary>
    /// Leaves the preset out, which passes null for it.
    /// </summary>
    public void PlaySoundAtLocation(BrainEffectInstance effect, SoundClip sound, UniqueObjectData location, float volume = 1f, float pitch = 1f) =>
        PlaySoundAtLocationWithPreset(effect, sound, location, volume, pitch);

    public void PlaySoundAtLocationWithPreset(
        BrainEffectInstance effect, SoundClip sound, UniqueObjectData location,
        float volume = 1f, float pitch = 1f, AudioSourceHelper optionalAudioPreset = null)
    {
        var thing = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location);
        if (thing != null) AudioManager.Instance.Play(sound, optionalAudioPreset, thing.Transform, volume, pitch);
        // With no place or no sound there is nothing to wait for, so the wait is 0 seconds and the
        // brain still goes on.
        CompleteAfter(effect, thing != null && sound != null ? sound.Length : 0f);
    }

    public void PlaySoundFromAudioSource(BrainEffectInstance effect, SoundClip sound, UniqueObjectData uniqueAudioSource, float volume = 1f, float pitch = 1f)
    {
        var source = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<AudioSourceHelper>(uniqueAudioSource);
        // A missing sound is logged here, while a missing source only skips the playing. Either
        // way the effect completes after 0 seconds.
        if (sound == null) Log.Error(BuildDebugMessageWithStack(effect, "There is no sound to play", formatHeader: false), SceneObject);
        else if (source != null)
        {
            (source.VolumeScale, source.PitchScale) = (volume, pitch);
            source.Play(sound);
        }
        CompleteAfter(effect, source != null && sound != null ? sound.Length : 0f);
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

    // ---- music ----

    /// <summary>At the default place when none is given.</summary>
    public void PlaySongCollection(
        BrainEffectInstance effect, MusicSongCollectionData musicSongCollection,
        UniqueObjectData musicSourceUniqueData, float fadeOut, float fadeIn, bool crossfade, float delay)
    {
        if (musicSongCollection != null)
            MusicManager.Instance.Play(musicSongCollection, musicSourceUniqueData, fadeOut, fadeIn, crossfade, delay, MusicManager.NextSong);
        else Log.Error(BuildDebugMessageWithStack(effect, "There is no music to play", formatHeader: false), SceneObject);
        // Completes at once, even with a delay or fades: the brain does not wait for the music to
        // change.
        Complete(effect);
    }

    public void ReturnToDefaultMusic(BrainEffectInstance effect, float fadeOutTime = 1f, float fadeInTime = 1f)
    {
        MusicManager.Instance.ReturnToDefaultMusic(fadeOutTime, fadeInTime);
        // The two fades are counted one after the other, so the defaults of 1 and 1 make the brain
        // wait 2 seconds.
        CompleteAfter(effect, fadeOutTime + fadeInTime);
    }

    public void StopMusic(BrainEffectInstance effect, float fadeOutTime = 0f)
    {
        MusicManager.Instance.StopOrFadeOut(fadeOutTime);
        CompleteAfter(effect, fadeOutTime);
    }

    public void MasterMusicEnabler(BrainEffectInstance effect, bool isEnabled)
    {
        MusicManager.Instance.IsMasterMusicEnabled = isEnabled;
        Complete(effect);
    }

    // ---- demo ----

    /// <summary>Silences the place and its things, but not the voices.</summary>
    public void DEMOFadeOutChannels(BrainEffectInstance effect, float duration, Curve optionalFadeCurve = null)
    {
        FadeOutDemoAudioChannels(duration, optionalFadeCurve);
        // The fade runs on its own; the effect only waits for the same length of time.
        CompleteAfter(effect, duration);
    }

    public void DEMOFixAudioChannels(BrainEffectInstance effect)
    {
        // Brings both channels back to 0 decibels in one step, without a fade.
        SetChannels(Full);
        Complete(effect);
    }

    public void FadeOutDemoAudioChannels(float duration, Curve fadeCurve = null)
    {
        // A duration of zero or less skips the coroutine and silences the channels at once.
        // Without a curve the common inverse ease is used.
        if (duration > 0f) Start(FadeOutChannels(duration, fadeCurve ?? CommonCurves.InverseEase));
        else SetChannels(Silent);
    }

    private static IEnumerator FadeOutChannels(float duration, Curve curve)
    {
        // The curve gives the share of full volume that is left, so it should fall from 1 to 0. At
        // 0.5 the channels stand at -40 decibels, halfway between -80 and 0.
        yield return Wait.Over(duration, way => SetChannels(Maths.Lerp(Silent, Full, curve.Evaluate(way))));
        // Makes the end exact, whatever value the curve finishes on.
        SetChannels(Silent);
    }

    private static void SetChannels(float decibels)
    {
        // Without a spatializer mixer nothing is set, and a verb that fades still waits out its
        // duration.
        if (AudioManager.Instance.MixerSettings is not { SpatializerMixer: { } mixer }) return;

        mixer.Set(Ambience, decibels);
        mixer.Set(Effects, decibels);
    }
}
