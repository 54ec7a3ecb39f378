/*
 * Blends two sources by one value from 0 to 1, with each side's curve turning that value into its
 * volume. SetClip loads a side, CrossfadeClips picks the side to head for and starts a routine
 * that moves normalizedValue frame by frame, and SetVolume turns each step into starting, stopping
 * or scaling a source. A clip for the coming side has to be set before the crossfade flips
 * fadeDirection. The crossfade and the fade-out share one routine slot, so starting either ends
 * the other.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

public enum CrossFaderTargetSource
{
    /// <summary>Whichever side it doesn't head for now.</summary>
    none,
    A,
    B,
}

/// <summary>Blends two sounds: 0 is all A, 1 all B.</summary>
public class AudioSourceCrossFader : Component
{
    /// <summary>Where in its clip a side begins.</summary>
    public enum CrossFaderSpecialSetting
    {
        none,
        randomizeStartPosition,

        /// <summary>Where it would be if it had never stopped.</summary>
        continuousPlayback,
    }

    private sealed class Side
    {
        public AudioSourceHelper Source;
        public Curve Volume;
        public float ClipSetAt;
    }

    [Authored] private AudioSourceHelper aAudioSourceHelper;
    [Authored] private Curve aFadeOutCurve = CommonCurves.InverseLinear;
    [Authored] private AudioSourceHelper bAudioSourceHelper;
    [Authored] private Curve bFadeInCurve = CommonCurves.Linear;
    [Authored] private float normalizedValue = 0.5f;
    [Authored] private CrossFaderSpecialSetting specialSetting;

    private readonly Side[] sides = [new(), new()];
    private Routine fadeRoutine;
    /// <summary>
    /// Index in sides of the side last headed for, and also the value at which that glide ends: 0
    /// for A, 1 for B. It begins at 0, so a first crossfade without a target goes to B.
    /// </summary>
    private int fadeDirection;

    /// <summary>A glide that began in silence leaves the other side silent.</summary>
    private bool setTargetOnly;

    protected override void OnCreated()
    {
        (sides[0].Source, sides[0].Volume) = (aAudioSourceHelper, aFadeOutCurve);
        (sides[1].Source, sides[1].Volume) = (bAudioSourceHelper, bFadeInCurve);
    }

    public void SetNormalizedValue(float value)
    {
        normalizedValue = Maths.Clamp01(value);
        for (int i = 0; i < sides.Length; i++)
            if (!setTargetOnly || fadeDirection == i) SetVolume(sides[i], sides[i].Volume.Evaluate(normalizedValue));
    }

    public void SetClipA(SoundClip clip, AudioSourceHelper preset = null) => SetClip(sides[0], clip, preset);
    public void SetClipB(SoundClip clip, AudioSourceHelper preset = null) => SetClip(sides[1], clip, preset);

    /// <summary>Gives a clip to the side that comes next.</summary>
    public void SetTargetClip(SoundClip clip, AudioSourceHelper preset = null) => SetClip(sides[1 - fadeDirection], clip, preset);

    public void CrossfadeClips(float fadeTime, SoundClip clip, AudioSourceHelper preset = null)
    {
        // Must come first: the clip goes to side 1 - fadeDirection, and the crossfade below flips
        // fadeDirection to that side.
        SetTargetClip(clip, preset);
        CrossfadeClips(fadeTime);
    }

    public void CrossfadeClips(float fadeTime, CrossFaderTargetSource target = CrossFaderTargetSource.none)
    {
        Stop(fadeRoutine);
        setTargetOnly = !Array.Exists(sides, static s => s.Source.IsPlaying);
        fadeDirection = target switch { CrossFaderTargetSource.A => 0, CrossFaderTargetSource.B => 1, _ => 1 - fadeDirection };
        fadeRoutine = Start(CrossfadeClipsASync(fadeTime));
    }

    public void FadeOutAndStop(float fadeTime)
    {
        Stop(fadeRoutine);
        fadeRoutine = Start(FadeOutASync(fadeTime));
    }

    private IEnumerator CrossfadeClipsASync(float fadeTime)
    {
        // Speed comes from the distance left, so a glide from 0.5 to 1 over 2 seconds runs at 0.25
        // a second and takes the full 2. With a fadeTime of 0 the division gives no usable speed,
        // and the loop jumps straight to the end instead.
        float speed = MathF.Abs(fadeDirection - normalizedValue) / fadeTime;
        while (normalizedValue != fadeDirection)
        {
            SetNormalizedValue(fadeTime > 0f ? Maths.MoveTowards(normalizedValue, fadeDirection, speed * Time.Delta) : fadeDirection);
            yield return null;
        }
    }

    private IEnumerator FadeOutASync(float fadeTime)
    {
        // Both volumes are taken once, so the balance holds on the way down: 0.8 and 0.2 are 0.4
        // and 0.1 halfway.
        var (a, b) = (sides[0].Source.VolumeScale, sides[1].Source.VolumeScale);
        yield return Wait.Over(fadeTime, way =>
        {
            if (sides[0].Source.IsPlaying) sides[0].Source.VolumeScale = a * (1f - way);
            if (sides[1].Source.IsPlaying) sides[1].Source.VolumeScale = b * (1f - way);
        });
        foreach (var side in sides) side.Source.Stop(); // or the next glide would bring the old sound back
    }

    private void SetVolume(Side side, float volume)
    {
        if (volume <= 0f)
        {
            side.Source.Stop();
            return;
        }
        side.Source.VolumeScale = volume;
        if (side.Source.IsPlaying || side.Source.Paused) return;

        side.Source.Play();
        // Wraps the time since ClipSetAt into the clip: set at 10, started at 75, a length of 30
        // gives 65, which wraps to 5.
        if (specialSetting == CrossFaderSpecialSetting.continuousPlayback) side.Source.Time = Maths.Repeat(Time.Now - side.ClipSetAt, side.Source.Clip.Length);
        if (specialSetting == CrossFaderSpecialSetting.randomizeStartPosition) side.Source.PlayFromAnywhere();
    }

    private void SetClip(Side side, SoundClip clip, AudioSourceHelper preset)
    {
        if (preset != null && preset != side.Source.Preset) side.Source.Preset = preset;
        // An idle side only stores the clip; SetVolume starts it once its volume is above 0.
        if (!side.Source.IsPlaying)
        {
            side.Source.Clip = clip;
            return;
        }
        side.Source.Play(clip);
        if (specialSetting == CrossFaderSpecialSetting.continuousPlayback) side.ClipSetAt = Time.Now;
        if (specialSetting == CrossFaderSpecialSetting.randomizeStartPosition) side.Source.PlayFromAnywhere();
    }
}
