/*
 * Turns each change of wind into the volume and pitch of one sound, by looking up the speed, as a
 * share of MAX_WIND_SPEED, in two curves.
 */
using QuillfenVR.Audio;

namespace QuillfenVR.Environment;

/// <summary>The wind as it is heard.</summary>
public class WindAudioController : WindListener
{
    [Authored] private AudioSourceHelper audioSourceHelper;

    // Over the wind's speed, where 1 is full wind.
    [Authored] private Curve volumeCurve = new(CommonCurves.Linear.Keys);
    [Authored] private Curve pitchCurve = new(CommonCurves.One.Keys);

    protected override void WindSampler_OnWindChanged(WindSampler sampler, Vector3 wind) =>
        ReflectNormalizedWindSpeed(wind.Length / WindManager.MAX_WIND_SPEED);

    private void ReflectNormalizedWindSpeed(float normWindSpeed)
    {
        // A calm is silent, whatever the curve gives at 0.
        float volume = normWindSpeed > 0f ? volumeCurve.Evaluate(normWindSpeed) : 0f;
        if (volume <= 0f)
        {
            audioSourceHelper.Stop();
            return;
        }
        // Started only when it isn't playing, so that a change of wind doesn't begin the sound
        // anew.
        if (!audioSourceHelper.IsPlaying) audioSourceHelper.Play();
        audioSourceHelper.Volume = volume;
        audioSourceHelper.Pitch = pitchCurve.Evaluate(normWindSpeed);
    }
}
