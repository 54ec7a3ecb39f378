namespace QuillfenVR.Audio;

/// <summary>A looping sound that is louder and higher the faster something moves, without clicks or jumps.</summary>
/// <remarks>It plays on a source of its own, or on one that the audio manager lends while it lasts.</remarks>
public abstract class MovingSoundController : Component
{
    [Authored] private bool useAudioManagerAudioSource;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private SoundClip sliderClip;
    [Authored] private float minPitch = 0.7f, maxPitch = 1.5f;
    [Authored] private float minVolumeScale, maxVolumeScale = 1f;

    protected bool IsSounding { get; private set; }

    /// <summary>Comes nearer to a speed, 0 to 1, by a share of the way, but not by much at a time: both are those of a usual step, however long this one is.</summary>
    public static float Follow(float from, float target, float smoothing, float mostChange)
    {
        float steps = Time.Delta / Time.UsualStep, share = 1f - MathF.Pow(1f - Maths.Clamp01(smoothing), steps);
        return from + Math.Clamp((MathF.Min(target, 1f) - from) * share, -mostChange * steps, mostChange * steps);
    }

    /// <summary>Starts silent. False when the audio manager has no source left: try again later.</summary>
    protected bool StartLoop(bool anywhere = false)
    {
        if (useAudioManagerAudioSource) audioSourceHelper = AudioManager.Instance.PlayLooping(sliderClip, Transform);
        else
        {
            audioSourceHelper.StopAllCurves();
            audioSourceHelper.Loop = true;
            audioSourceHelper.Play(sliderClip);
            if (anywhere) audioSourceHelper.PlayFromAnywhere();
        }
        if (audioSourceHelper == null) return false;

        audioSourceHelper.VolumeScale = 0f;
        return IsSounding = true;
    }

    /// <param name="speed">0 to 1.</param>
    protected void Sound(float speed)
    {
        if (audioSourceHelper == null) return;

        audioSourceHelper.VolumeScale = Maths.Lerp(minVolumeScale, maxVolumeScale, speed);
        audioSourceHelper.PitchScale = Maths.Lerp(minPitch, maxPitch, speed);
    }

    protected void StopLoop(float fadeTime)
    {
        if (!IsSounding) return;

        IsSounding = false;
        if (audioSourceHelper == null) return;

        audioSourceHelper.FadeOutAndStop(Curve.Ease(0f, audioSourceHelper.VolumeScale, 1f, 0f), fadeTime);
        if (useAudioManagerAudioSource) audioSourceHelper = null;
    }
}
