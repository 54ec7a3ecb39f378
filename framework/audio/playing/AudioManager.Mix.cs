using System.Collections;

namespace QuillfenVR.Audio;

// The master volume and the mix as a whole.
public partial class AudioManager
{
    private const string MasterVolume = "MasterVolume", MasterCompThresh = "MasterCompThresh", MasterCompGain = "MasterCompGain";
    private const float Silent = -80f, Full = 0f;

    private Routine masterFadeCoroutine;

    /// <param name="fadeCurve">Loudness over the duration, 1 to 0; a soft one when left out.</param>
    public void FadeOutMasterVolume(float duration, Curve fadeCurve = null) => FadeMasterVolume(duration, fadeCurve ?? CommonCurves.InverseEase, Silent, false);

    /// <param name="fadeCurve">Loudness over the duration, 0 to 1; a soft one when left out.</param>
    public void FadeInMasterVolume(float duration, Curve fadeCurve = null) => FadeMasterVolume(duration, fadeCurve ?? CommonCurves.Ease, Full, IsReverbRouted);

    /// <summary>Holds loud sounds down and lifts all others, so that a presentation is understood.</summary>
    public void SetConferenceMix(bool isMixForConference)
    {
        isConferenceMix = isMixForConference;
        if (mixerSettings == null || mixerSettings.SpatializerMixer == null) return;

        mixerSettings.SpatializerMixer.Set(MasterCompThresh, isMixForConference ? -10.3f : -6f);
        mixerSettings.SpatializerMixer.Set(MasterCompGain, isMixForConference ? 9f : 6f);
    }

    public void ToggleConferenceMix() => SetConferenceMix(!isConferenceMix);
    public void InitAudioMixerPreference() => SetConferenceMix(isConferenceMix);

    private void FadeMasterVolume(float duration, Curve curve, float end, bool alsoRoutedReverb)
    {
        Stop(masterFadeCoroutine);
        if (duration > 0f) masterFadeCoroutine = Start(FadeMasterVolumeASync(duration, curve, end, alsoRoutedReverb));
        else SetMasterVolume(end, alsoRoutedReverb);
    }

    private IEnumerator FadeMasterVolumeASync(float duration, Curve curve, float end, bool alsoRoutedReverb)
    {
        yield return Wait.Over(duration, way => SetMasterVolume(Maths.Lerp(Silent, Full, curve.Evaluate(way)), alsoRoutedReverb));
        SetMasterVolume(end, alsoRoutedReverb);
    }

    private void SetMasterVolume(float decibels, bool alsoRoutedReverb)
    {
        if (mixerSettings == null) return;

        if (mixerSettings.SpatializerMixer != null) mixerSettings.SpatializerMixer.Set(MasterVolume, decibels);
        if (alsoRoutedReverb && mixerSettings.ReverbRoutedMixer != null) mixerSettings.ReverbRoutedMixer.Set(MasterVolume, decibels);
    }
}
