/*
 * Loops a clip while a hand holds a hinge or slider, with volume and pitch that follow how fast
 * its normalized axis moves. A grab starts the positive clip in silence. Each update then measures
 * the speed, swaps the clip when the direction turns, and maps the smoothed speed to the ranges of
 * that direction. The release fades the sound out. The last axis value, the influence and the
 * direction are carried from one update to the next.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Lets a hinge or slider sound while a hand moves it: in one way up, in another down.</summary>
public class TwoSidedSliderOrHingeSoundController : Component
{
    private const float FadeTime = 0.2f;

    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private SoundClip positiveSliderClip, negativeSliderClip;

    /// <summary>Goes before the slider.</summary>
    [Authored] private GrabbableHinge grabbableHinge;
    [Authored] private GrabbableSlider grabbableSlider;
    [Authored] private float scaler = 1f;
    [Authored] private MinMaxRangedFloat positivePitchRange = new(0.7f, 1.5f), positiveVolumeRange = new(0f, 1f);
    [Authored] private MinMaxRangedFloat negativePitchRange = new(0.7f, 1.5f), negativeVolumeRange = new(0f, 1f);
    [Authored] private float VELOCITY_SMOOTHING = 0.15f;
    [Authored] private float volumeClippingSize = 0.05f;

    private LimitedIndirectGrabbableController lever;
    private GrabbableItem grabbableItem;
    private float lastNormalizeAxis, velocityInfluence;
    private bool isPositive = true;

    protected override void OnEnabled()
    {
        lever = grabbableHinge != null ? grabbableHinge : grabbableSlider;
        if (lever == null)
        {
            Log.Warning($"No Grabbable Hinge or Slider set on Sound Controller {Name}", this);
            return;
        }
        grabbableItem = lever.Grabbable;
        lastNormalizeAxis = lever.NormalizedAxisValue;
        grabbableItem.OnGrabbed += OnGrabbed;
        grabbableItem.OnGrabbedUpdate += OnGrabbedUpdate;
        grabbableItem.OnReleased += OnReleased;
    }

    protected override void OnDisabled()
    {
        // Null if no lever was found, as nothing was subscribed then.
        if (grabbableItem != null)
        {
            grabbableItem.OnGrabbed -= OnGrabbed;
            grabbableItem.OnGrabbedUpdate -= OnGrabbedUpdate;
            grabbableItem.OnReleased -= OnReleased;
        }
        if (audioSourceHelper != null) audioSourceHelper.Stop();
    }

    private void OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        // A fade still running from the last release would otherwise work against the new sound.
        audioSourceHelper.StopAllCurves();
        audioSourceHelper.Loop = true;
        isPositive = true; // it begins with this one, whichever way it moved last
        Play(positiveSliderClip);
        audioSourceHelper.VolumeScale = 0f;
        // The lever may have moved since it was let go; the first update would take that for a
        // burst of speed.
        lastNormalizeAxis = lever.NormalizedAxisValue;
    }

    private void OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        // No time has passed, so there is no speed to divide out. The axis isn't stored either,
        // and its movement counts in the next update.
        if (Time.Delta == 0f) return;

        // From 0.50 to 0.53 in 0.02 seconds is a speed of 1.5 a second; downwards it is negative.
        float axis = lever.NormalizedAxisValue, speed = (axis - lastNormalizeAxis) / Time.Delta;
        lastNormalizeAxis = axis;
        // A lever at rest has no direction and keeps its clip, so only a real turn starts the
        // other one.
        if (speed != 0f && speed > 0f != isPositive)
        {
            isPositive = speed > 0f;
            Play(isPositive ? positiveSliderClip : negativeSliderClip);
        }
        velocityInfluence = MovingSoundController.Follow(velocityInfluence, MathF.Abs(speed) * scaler, VELOCITY_SMOOTHING, volumeClippingSize);
        var (volume, pitch) = isPositive ? (positiveVolumeRange, positivePitchRange) : (negativeVolumeRange, negativePitchRange);
        // With the default ranges, an influence of 0.5 gives volume 0.5 and pitch 1.1.
        audioSourceHelper.VolumeScale = Maths.Lerp(volume.minValue, volume.maxValue, velocityInfluence);
        audioSourceHelper.PitchScale = Maths.Lerp(pitch.minValue, pitch.maxValue, velocityInfluence);
    }

    private void OnReleased(GrabbableItem item, InteractionHandController hand) =>
        audioSourceHelper.FadeOutAndStop(Curve.Ease(0f, audioSourceHelper.VolumeScale, 1f, 0f), FadeTime);

    private void Play(SoundClip clip)
    {
        audioSourceHelper.Play(clip);
        audioSourceHelper.PlayFromAnywhere();
        // The new clip swells from the low end of its ranges instead of taking over the speed of
        // the old one.
        velocityInfluence = 0f;
    }
}
