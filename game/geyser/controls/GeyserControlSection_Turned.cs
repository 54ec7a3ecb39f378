using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>What all controls with wheels share: a sound that lasts as long as they move, and rises as they get on.</summary>
public abstract class GeyserControlSection_Turned : GeyserControlSection
{
    private const float FadeTime = 0.1f;

    [Authored] private AudioSourceHelper loopingSource;
    [Authored] private MinMaxRangedFloat pitchRange;

    /// <summary>Seconds without a move after which it falls silent.</summary>
    [Authored] private float timeToFadeOut;

    private float lastTotalProgress, timeSinceLastUpdate;
    private Routine loopSoundRoutine;

    protected GeyserControlSection_Turned(MinMaxRangedFloat pitchRange, float timeToFadeOut) =>
        (this.pitchRange, this.timeToFadeOut) = (pitchRange, timeToFadeOut);

    protected void UpdateSound(float totalProgress)
    {
        if (totalProgress == lastTotalProgress) return;

        lastTotalProgress = totalProgress;
        loopingSource.PitchScale = Maths.Lerp(pitchRange.minValue, pitchRange.maxValue, Maths.Clamp01(totalProgress));
        timeSinceLastUpdate = 0f;
        StartOnce(ref loopSoundRoutine, PlayLoopingSoundASync());
    }

    private IEnumerator PlayLoopingSoundASync()
    {
        loopingSource.StopAllCurves();
        loopingSource.VolumeScale = 0f;
        loopingSource.Play();
        loopingSource.ApplyVolumeFadeToValue(1f, FadeTime);
        try
        {
            for (; timeSinceLastUpdate < timeToFadeOut; timeSinceLastUpdate += Time.Delta) yield return null;
        }
        finally
        {
            loopingSource.FadeOutAndStop(FadeTime);
        }
    }
}
