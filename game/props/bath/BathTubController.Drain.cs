/*
 * Lets the water out of the bath, either by a lever or by a plug on an attach point. ListenToDrain
 * settles which of the two is used and must run before either can open the drain; the bath calls
 * it on enabling and StopListeningToDrain on disabling. Opening starts DrainAsync, which takes
 * water out each frame until it is stopped. Sound and particles need both an open drain and water,
 * so they are switched from here and from UpdateSurfaceLevel.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// The way out, by a lever that lifts a stopper or by a plug.
public partial class BathTubController
{
    private const float SecondsToLift = 0.1f, SecondsToGurgle = 0.25f, SecondsToFallSilent = 1f;

    [Authored] private bool drainUsingLeverNotAttachPoint = true;
    [Authored] private AttachPoint drainAttachPoint;
    [Authored] private GrabbableHinge drainLever;
    [Authored] private GrabbableSlider drainStopperSlider;
    [Authored] private Transform drainPourSpot;
    [Authored] private ParticleSystem[] drainingPFX = [];
    [Authored] private SoundClip drainingSoundLoop;

    private Routine drainingRoutine;
    private AudioSourceHelper tempAudioSourceHelper;
    private bool areDrainingEffectsRunning;

    /// <summary>When the guest left. It goes on when they are back.</summary>
    private bool wasDraining;

    private bool IsDraining => drainingRoutine is { IsRunning: true };

    /// <summary>
    /// The choice falls to the other way only if the chosen one is missing and the other is there.
    /// With neither, an error is logged and nothing is listened to. Objects are switched after
    /// that, so that only those of the way in use are seen.
    /// </summary>
    private void ListenToDrain()
    {
        if (drainUsingLeverNotAttachPoint && drainLever == null && drainAttachPoint != null)
        {
            Log.Warning("Tried to use lever for draining bath, but no lever assigned. Switching to using attach point.", this);
            drainUsingLeverNotAttachPoint = false;
        }
        else if (!drainUsingLeverNotAttachPoint && drainAttachPoint == null && drainLever != null)
        {
            Log.Warning("Tried to use attach point for draining bath, but no point assigned. Switching to using lever.", this);
            drainUsingLeverNotAttachPoint = true;
        }
        if (drainAttachPoint != null) drainAttachPoint.SceneObject.SetActive(!drainUsingLeverNotAttachPoint);
        if (drainLever != null) drainLever.SceneObject.SetActive(drainUsingLeverNotAttachPoint);
        if (drainStopperSlider != null) drainStopperSlider.SceneObject.SetActive(drainUsingLeverNotAttachPoint);

        if (drainUsingLeverNotAttachPoint && drainLever != null)
        {
            drainLever.OnUpperLocked += RaiseDrain;
            drainLever.OnLowerLocked += LowerDrain;
        }
        else if (!drainUsingLeverNotAttachPoint && drainAttachPoint != null)
        {
            drainAttachPoint.OnChildAttached += Plugged;
            drainAttachPoint.OnChildDetached += Unplugged;
        }
        else Log.Error(drainUsingLeverNotAttachPoint ? "No drain lever specified" : "No drain attach point specified", this);
    }

    /// <summary>
    /// Lets go of both ways without asking which was in use: removing a handler that was never
    /// added does nothing.
    /// </summary>
    private void StopListeningToDrain()
    {
        if (drainLever is not null)
        {
            drainLever.OnUpperLocked -= RaiseDrain;
            drainLever.OnLowerLocked -= LowerDrain;
        }
        if (drainAttachPoint is not null)
        {
            drainAttachPoint.OnChildAttached -= Plugged;
            drainAttachPoint.OnChildDetached -= Unplugged;
        }
    }

    /// <summary>
    /// isInitial is not looked at, so the drain opens in either case.
    /// </summary>
    private void RaiseDrain(GrabbableHinge lever, bool isInitial)
    {
        OpenDrain();
        drainStopperSlider.TweenToNormalizedAxisValue(1f, SecondsToLift);
    }

    private void LowerDrain(GrabbableHinge lever, bool isInitial)
    {
        Stop(drainingRoutine);
        drainStopperSlider.TweenToNormalizedAxisValue(0f, SecondsToLift);
    }

    private void Plugged(AttachPoint point, Attachment attachment) => Stop(drainingRoutine);
    private void Unplugged(AttachPoint point, Attachment attachment) => OpenDrain();

    /// <summary>
    /// The old routine is stopped first; two at once would drain at double speed, and only the
    /// newer could be stopped.
    /// </summary>
    private void OpenDrain()
    {
        Stop(drainingRoutine);
        drainingRoutine = Start(DrainAsync());
    }

    /// <summary>
    /// Runs on when the bath is empty, so water that comes in later drains too. At 10000 mL a
    /// second, a frame of 0.01 seconds takes 100 mL.
    /// </summary>
    private IEnumerator DrainAsync()
    {
        try
        {
            // An open drain in an empty bath stays silent; UpdateSurfaceLevel turns the effects on
            // once there is water.
            SetDrainingEffects(areVisualsOn);
            while (true)
            {
                fluidContainer.ManualPourLiquid(maxDrainMLperSecond * Time.Delta, drainPourSpot.Position);
                yield return null;
            }
        }
        finally
        {
            // Stopping the routine is how the drain is closed, so the effects are ended here and
            // not by each caller.
            SetDrainingEffects(false);
        }
    }

    private void SetDrainingEffects(bool areOn)
    {
        // Without this check a second start would overwrite tempAudioSourceHelper, and the first
        // loop could no longer be faded out.
        if (areOn == areDrainingEffectsRunning) return;

        areDrainingEffectsRunning = areOn;
        if (areOn)
        {
            tempAudioSourceHelper = AudioManager.Instance.PlayLooping(drainingSoundLoop, drainPourSpot);
            if (tempAudioSourceHelper) tempAudioSourceHelper.ApplyVolumeCurve(CommonCurves.Ease, SecondsToGurgle);
        }
        else if (tempAudioSourceHelper) tempAudioSourceHelper.FadeOutAndStop(SecondsToFallSilent);
        foreach (var effect in drainingPFX)
        {
            if (!effect) continue;

            if (areOn) effect.Play();
            else effect.Stop();
        }
    }
}
