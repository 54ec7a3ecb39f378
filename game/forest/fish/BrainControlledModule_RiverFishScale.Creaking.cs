/*
 * Makes a scale creak by how fast its body moves. OnFrame measures the speed while the body is
 * awake, eases velocityInfluence towards it, and maps that share from 0 to 1 onto the volume and
 * pitch of one looped sound. Once the body sleeps, Rest fades the sound and clears the measure.
 */
using QuillfenVR.Audio;

// It creaks while it moves: the faster, the louder and higher.
public partial class BrainControlledModule_RiverFishScale
{
    private const float FadeSeconds = 0.1f;

    [Authored] private Body scaleRigidbody;
    [Authored] private AudioSourceHelper audioSourceHelper;

    /// <summary>How much a metre a second counts.</summary>
    [Authored] private float scaler = 1f;
    [Authored] private float minPitch = 0.7f, maxPitch = 1.5f, minVolumeScale, maxVolumeScale = 1f;

    /// <summary>Each frame the sound follows by this share of the way, and at most so far.</summary>
    [Authored] private float audioVelocitySmoothing = 0.8f, volumeClippingSize = 0.05f;

    private Vector3 lastPos;
    private float velocityInfluence;
    private bool isPlaying, isVelocityCounterReset;

    protected override void OnFrame()
    {
        if (scaleRigidbody.IsAsleep) Rest();
        else Creak();
    }

    private void Creak()
    {
        isVelocityCounterReset = false;
        var place = scaleRigidbody.Position;
        // At 1 metre a second, with the defaults, wanted is 1; from 0 the step would be 0.8 but is
        // cut to 0.05, so full volume takes some twenty frames.
        float wanted = MathF.Min(Vector3.Distance(place, lastPos) / Time.Delta * scaler, 1f), step = (wanted - velocityInfluence) * Maths.Clamp01(audioVelocitySmoothing);
        velocityInfluence += Math.Clamp(step, -volumeClippingSize, volumeClippingSize);
        lastPos = place;
        if (velocityInfluence is 0f or float.NaN) return;

        if (isPlaying)
        {
            audioSourceHelper.VolumeScale = Maths.Lerp(minVolumeScale, maxVolumeScale, velocityInfluence);
            audioSourceHelper.PitchScale = Maths.Lerp(minPitch, maxPitch, velocityInfluence);
            return;
        }
        audioSourceHelper.StopVolumeCurve();
        (audioSourceHelper.Loop, audioSourceHelper.VolumeScale, isPlaying) = (true, 0f, true);
        audioSourceHelper.Play();
    }

    private void Rest()
    {
        // The work below is done once for each sleep. It takes the present place as lastPos, so
        // the first frame awake measures only its own movement.
        if (isVelocityCounterReset) return;

        audioSourceHelper.FadeOutAndStop(FadeSeconds);
        (isPlaying, isVelocityCounterReset, lastPos, velocityInfluence) = (false, true, scaleRigidbody.Position, 0f);
    }
}
