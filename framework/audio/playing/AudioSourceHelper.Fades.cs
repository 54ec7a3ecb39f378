namespace QuillfenVR.Audio;

// Fades follow a curve on the game's clock; only a sound that plays can fade. A duration of 0 is the curve's own.
public partial class AudioSourceHelper
{
    public bool isVolumeFadeRunning, isPitchFadeRunning;
    private bool isFadingOut;

    public void ApplyVolumeFadeToValue(float newVolumeScale, float newDuration) =>
        ApplyVolumeCurve(Curve.Line(0f, VolumeScale, 1f, newVolumeScale), newDuration);

    public void ApplyVolumeCurve(Curve curve, float newDuration = 0f) => Fade(curve, AudioCurveType.VolumeScale, newDuration);

    public void ApplyPitchFadeToValue(float newPitchScale, float newDuration) =>
        ApplyPitchCurve(Curve.Line(0f, PitchScale, 1f, newPitchScale), newDuration);

    public void ApplyPitchCurve(Curve curve, float newDuration = 0f) => Fade(curve, AudioCurveType.PitchScale, newDuration);

    /// <summary>The volume scale stays at 0 until somebody sets it.</summary>
    public void FadeOutAndStop(float duration) => FadeOutAndStop(Curve.Line(0f, VolumeScale, 1f, 0f), duration);
    public void FadeOutAndStop(Curve curve, float duration) => Fade(curve, AudioCurveType.VolumeScale, duration, stopOnComplete: true);

    public void StopVolumeCurve() => AudioSourceFadeController.CancelFade(this, AudioCurveType.VolumeScale);
    public void StopPitchCurve() => AudioSourceFadeController.CancelFade(this, AudioCurveType.PitchScale);
    public void StopAllCurves() => AudioSourceFadeController.CancelAllAudioSourceFades(this);

    private void Fade(Curve curve, AudioCurveType type, float duration, bool stopOnComplete = false)
    {
        if (!IsPlaying) return;

        if (type == AudioCurveType.VolumeScale) isFadingOut = stopOnComplete;
        AudioSourceFadeController.StartFade(this, curve, type, duration, stopOnComplete);
    }

    /// <summary>A fade to the end is that of the sound before: it would soon silence the new one.</summary>
    private void ForgetFadeOut()
    {
        if (isFadingOut) StopVolumeCurve();
        isFadingOut = false;
    }
}
