/*
 * Moves the volume and pitch scales of sources along curves, one step per UpdateFades, which
 * AudioManager calls on each frame that isn't paused. AudioSourceHelper starts and cancels the
 * fades. StartFade only lists a fade; its first value is written at the next update. A fade that
 * ends leaves its list, and stops its source if it was asked to.
 */
namespace QuillfenVR.Audio;

public enum AudioCurveType { VolumeScale, PitchScale }

/// <summary>Runs the fades of all sources. Each source has at most one of its volume and one of its pitch.</summary>
public static class AudioSourceFadeController
{
    /// <summary>
    /// The source's isVolumeFadeRunning and isPitchFadeRunning tell whether it has an entry here.
    /// Change list and flag together, or CancelFade returns early and the old fade runs on.
    /// </summary>
    private static readonly PerWorld<List<AudioSourceFadeContainer>> VolumeFades = new(static () => []), PitchFades = new(static () => []);

    public static void StartFade(AudioSourceHelper audioSourceHelper, Curve curve, AudioCurveType curveType, float duration, bool stopOnComplete)
    {
        // A replaced fade just vanishes: its stopOnComplete no longer stops the source.
        CancelFade(audioSourceHelper, curveType);
        FadesOf(curveType).Add(new AudioSourceFadeContainer(audioSourceHelper, curve, curveType, duration, stopOnComplete));
        Mark(audioSourceHelper, curveType, isRunning: true);
    }

    /// <summary>The scale keeps the value that it has reached.</summary>
    public static void CancelFade(AudioSourceHelper audioSourceHelper, AudioCurveType curveType)
    {
        if (!(curveType == AudioCurveType.VolumeScale ? audioSourceHelper.isVolumeFadeRunning : audioSourceHelper.isPitchFadeRunning)) return;

        var fades = FadesOf(curveType);
        for (int i = fades.Count - 1; i >= 0; i--)
            if (ReferenceEquals(fades[i].Source, audioSourceHelper)) fades.RemoveAt(i);
        Mark(audioSourceHelper, curveType, isRunning: false);
    }

    public static void CancelAllAudioSourceFades(AudioSourceHelper audioSourceHelper)
    {
        CancelFade(audioSourceHelper, AudioCurveType.VolumeScale);
        CancelFade(audioSourceHelper, AudioCurveType.PitchScale);
    }

    public static void UpdateFades()
    {
        UpdateFades(AudioCurveType.VolumeScale);
        UpdateFades(AudioCurveType.PitchScale);
    }

    private static void UpdateFades(AudioCurveType curveType)
    {
        var fades = FadesOf(curveType);
        for (int i = fades.Count - 1; i >= 0; i--)
        {
            var fade = fades[i];
            if (!fade.UpdateFade()) continue;

            // First out of the list: whoever hears of the stop may start another fade.
            fades.RemoveAt(i);
            Mark(fade.Source, curveType, isRunning: false);
            if (fade.StopOnComplete) fade.Source.Stop();
            // Stop calls the OnPlayFinished handlers, which may cancel more fades. If i is 4 and
            // one fade is left, i becomes 1 and the loop goes on at 0, not at a missing 3.
            i = Math.Min(i, fades.Count);
        }
    }

    private static List<AudioSourceFadeContainer> FadesOf(AudioCurveType curveType) =>
        curveType == AudioCurveType.VolumeScale ? VolumeFades.Value : PitchFades.Value;

    private static void Mark(AudioSourceHelper source, AudioCurveType curveType, bool isRunning)
    {
        if (curveType == AudioCurveType.VolumeScale) source.isVolumeFadeRunning = isRunning;
        else source.isPitchFadeRunning = isRunning;
    }
}

/// <summary>One fade on its way.</summary>
internal sealed class AudioSourceFadeContainer(AudioSourceHelper source, Curve curve, AudioCurveType curveType, float duration, bool stopOnComplete)
{
    /// <summary>
    /// The time of the last key; a curve without keys gives 0, and its fade is over at the first
    /// update.
    /// </summary>
    private readonly float originalDuration = curve.Count > 0 ? curve[^1].time : 0f;
    private float evalTime;

    public AudioSourceHelper Source => source;
    public bool StopOnComplete => stopOnComplete;

    /// <summary>True when the fade has ended.</summary>
    public bool UpdateFade()
    {
        // A sound that has ended sends its fade to the end, so the scale still gets the curve's
        // last value.
        if (!source.IsPlaying && !source.Paused) evalTime = originalDuration;
        // Checked before the time moves on: the update that reaches the end still returns false,
        // and the next one writes the exact end value.
        bool isOver = evalTime >= originalDuration;
        if (source.Paused && !isOver) return false;

        if (!isOver) evalTime += Time.Delta / ((duration == 0f ? originalDuration : duration) * originalDuration);
        float value = curve.Evaluate(isOver ? originalDuration : evalTime);
        if (curveType == AudioCurveType.VolumeScale) source.VolumeScale = value;
        else source.PitchScale = value;
        return isOver;
    }
}
