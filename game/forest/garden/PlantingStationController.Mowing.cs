/*
 * Clears the box with a bar that a pulled slider sets off. While the slider is held, its position
 * previews the start of the bar's animation and sets the strength of the haptic; letting go early
 * rolls the bar back. Activating it starts MowAsync, which plays the rest of the animation and
 * calls MowBehindBar at every step. IsMowing keeps the slider from moving the bar meanwhile.
 * WatchMower and ForgetMower subscribe and unsubscribe the same four handlers and belong together
 * as a pair.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// Pull the handle, and a bar rolls over the box. Nothing is left where it has been, but what lives.
public partial class PlantingStationController
{
    [Authored] private GrabbableSlider resetSlider;

    /// <summary>The part of the sweep that the handle already moves while it is pulled.</summary>
    [Authored] private FloatRange resetPreviewAnimationTimeRange = new(0f, 0.1f);

    /// <summary>What the hand feels, from the handle's rest to its end.</summary>
    [Authored] private FloatRange resetHapticStrength = new(0f, 650f);

    /// <summary>Moves the mower from the box's left end to its right one.</summary>
    [Authored] private ClipPlayer mowBarAnimation;
    [Authored] private Transform mowBarTransform;
    [Authored] private OneShotEffect plantDestroy1FX;
    [Authored] private ParticleSystem mowBarPFX;
    [Authored] private AudioSourceHelper mowBarAudioSourceHelper;
    [Authored] private Curve audioFadeCurve = CommonCurves.Arc;

    private readonly HapticInfoObject resetHapticInfo = new(0f);
    /// <summary>
    /// Filled and emptied within one call of MowBehindBar, and kept only to be used again.
    /// </summary>
    private readonly List<PlantableItem> plantsToDestroy = [];
    private Routine resetMowerRoutine;

    private bool IsMowing => resetMowerRoutine is { IsRunning: true };

    private void WatchMower()
    {
        resetSlider.Grabbable.OnGrabbed += Slider_OnGrabbed;
        resetSlider.Grabbable.OnReleased += Slider_OnReleased;
        resetSlider.OnAxisValueChanged += Slider_OnAxisValueChanged;
        resetSlider.OnSliderActivated += Slider_OnSliderActivated;
    }

    private void ForgetMower()
    {
        resetSlider.Grabbable.OnGrabbed -= Slider_OnGrabbed;
        resetSlider.Grabbable.OnReleased -= Slider_OnReleased;
        resetSlider.OnAxisValueChanged -= Slider_OnAxisValueChanged;
        resetSlider.OnSliderActivated -= Slider_OnSliderActivated;
        mowBarAnimation.SetToNormalizedTimeAndSample(0f);
        // Once unsubscribed, the release is no longer heard, so a hand that still holds the slider
        // must lose its haptic here.
        if (resetSlider.Grabbable.CurrInteractableHand is { } hand) hand.HapticsController.RemoveHaptic(resetHapticInfo);
    }

    private void Slider_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        RefreshHaptic();
        hand.HapticsController.AddNewHaptic(resetHapticInfo);
    }

    private void Slider_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // Back from where the preview left the bar; a sweep under way is not disturbed.
        if (!IsMowing) mowBarAnimation.PlayBackwards(fromNormalizedTime: PulledTime);
        hand.HapticsController.RemoveHaptic(resetHapticInfo);
    }

    private void Slider_OnAxisValueChanged(LimitedIndirectGrabbableController slider)
    {
        // Out of the hand the slider may still move, but then the bar is already rolling back by
        // itself.
        if (resetSlider.Grabbable.IsCurrInHand && !IsMowing) mowBarAnimation.SetToNormalizedTimeAndSample(PulledTime);
        RefreshHaptic();
    }

    private void Slider_OnSliderActivated(GrabbableSlider slider)
    {
        if (slider.IsBeingRestored) return;

        // Started before the hand is made to let go, so that Slider_OnReleased finds it mowing and
        // doesn't roll the bar back.
        if (!IsMowing) resetMowerRoutine = Start(MowAsync());
        slider.Grabbable.LeaveHand();
    }

    /// <summary>
    /// The axis is 1 at rest and 0 at the end. At 0.25 the handle is pulled by 0.75, which gives
    /// time 0.075 and haptic strength 487.5 with the default ranges.
    /// </summary>
    private float Pulled => 1f - resetSlider.NormalizedAxisValue;
    private float PulledTime => resetPreviewAnimationTimeRange.Lerp(Pulled);
    private void RefreshHaptic() => resetHapticInfo.PulseRateMicroSec = resetHapticStrength.Lerp(Pulled);

    private IEnumerator MowAsync()
    {
        // The sweep goes on from the preview and keeps the clip's own speed: from 0.1, a clip of 4
        // seconds has 3.6 left.
        float length = mowBarAnimation.Clip.Length, from = PulledTime, duration = length * (1f - from);
        mowBarAnimation.Stop();
        mowBarPFX.Play();
        (mowBarAudioSourceHelper.PitchScale, mowBarAudioSourceHelper.VolumeScale) = (0f, 0f);
        mowBarAudioSourceHelper.Play();
        mowBarAudioSourceHelper.ApplyPitchCurve(audioFadeCurve, duration);
        mowBarAudioSourceHelper.ApplyVolumeCurve(audioFadeCurve, duration);
        try
        {
            yield return Wait.Over(duration, way =>
            {
                mowBarAnimation.SetToNormalizedTimeAndSample(Maths.Lerp(from, 1f, way));
                // After the sampling, because the animation is what moves the bar.
                MowBehindBar();
            });
        }
        finally
        {
            // In a finally block, so it also happens when the enumerator is disposed in mid-sweep.
            mowBarPFX.Stop();
            mowBarAudioSourceHelper.Stop();
        }
    }

    /// <summary>Left and right are the box's own, however it stands.</summary>
    private void MowBehindBar()
    {
        // Compared in the box's own space: with the bar at -0.2, a plant at -0.3 goes and one at
        // 0.1 stays until the bar has passed it.
        float bar = Transform.ToLocalPoint(mowBarTransform.Position).x;
        foreach (var plant in dirtBoxPlantPatch.Plants)
            if (plant != null
                && !LivingThingController.IsLivingThing(plant.WorldItem)
                && Transform.ToLocalPoint(plant.Transform.Position).x < bar)
            {
                // Only gathered here, since destroying a plant raises OnPlantDestroyed, and a
                // listener could change the list while it is being walked through.
                plantsToDestroy.Add(plant);
            }
        foreach (var plant in plantsToDestroy)
        {
            // Living things that hang on the plant are taken off first, or they would be destroyed
            // with it.
            LivingThingController.DetachLivingThingsInChildren(plant.Get<PhysicsItem>());
            if (plantDestroy1FX != null) OneShotEffectManager.Instance?.PlayEffect(plantDestroy1FX, plant.Transform.Position, plant.Transform.Rotation);
            Destroy(plant.SceneObject);
        }
        plantsToDestroy.Clear();
    }
}
