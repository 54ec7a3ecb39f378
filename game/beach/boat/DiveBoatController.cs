/*
 * Ties the engine's sound and the departure to one lever. Grabbing it starts the engine or brings
 * its volume back, moving it bends the pitch, and letting go starts a routine that fades the sound
 * once the lever has rested long enough. Reaching the hinge's activation point teleports the
 * player, provided the goal is completed and the zones are linked.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A throttle that revs the boat's engine. Pulled all the way it takes the player out to sea, if the boat can go.</summary>
public class DiveBoatController : Component
{
    private const float RefadeIn = 0.1f, PitchFade = 0.15f, FadeOut = 0.5f;

    [Authored] private GrabbableHinge goLever;
    [Authored] private TeleportZoneData destinationData;

    /// <summary>Until then, pulling only reports that nothing happens. Without one, the boat can always go.</summary>
    [Authored] private GoalData goalDataToOperate;
    [Authored] private AudioSourceHelper engineRevSource;
    [Authored] private SoundClip engineStartSound;

    /// <summary>How high the engine sounds with the lever at rest, and all the way.</summary>
    [Authored] private MinMaxRangedFloat revPitch = new(0.5f, 1.5f);

    /// <summary>Seconds for which the engine idles once the lever rests.</summary>
    [Authored] private float waitTimeForFade = 1f;

    private Routine waitForLeverFadeOut;

    /// <summary>
    /// With the default range, a lever at rest gives 0.5, halfway 1.0 and all the way 1.5.
    /// </summary>
    private float Pitch => Maths.Lerp(revPitch.minValue, revPitch.maxValue, Maths.Clamp01(goLever.NormalizedAxisValue));

    protected override void OnEnabled()
    {
        goLever.OnHingeActivated += GoLever_OnHingeActivated;
        goLever.OnAxisValueChanged += GoLever_OnAxisValueChanged;
        goLever.Grabbable.OnGrabbed += GoLever_OnGrabbed;
        goLever.Grabbable.OnReleased += GoLever_OnReleased;
    }

    protected override void OnDisabled()
    {
        goLever.OnHingeActivated -= GoLever_OnHingeActivated;
        goLever.OnAxisValueChanged -= GoLever_OnAxisValueChanged;
        // The hinge may have lost its grabbable by now, and then there is nothing left to
        // unsubscribe from.
        if (goLever.Grabbable is not { } grabbable) return;

        grabbable.OnGrabbed -= GoLever_OnGrabbed;
        grabbable.OnReleased -= GoLever_OnReleased;
    }

    private void GoLever_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        // A fade still pending from the last release would otherwise silence the engine in the
        // player's hand.
        Stop(waitForLeverFadeOut);
        if (engineRevSource.IsPlaying)
        {
            engineRevSource.ApplyVolumeFadeToValue(1f, RefadeIn);
            return;
        }
        (engineRevSource.VolumeScale, engineRevSource.PitchScale) = (0f, Pitch);
        AudioManager.Instance.Play(engineStartSound, engineRevSource.Transform);
        engineRevSource.Play();
        // The running sound rises from silence for as long as the start clip lasts, so the one
        // passes into the other.
        engineRevSource.ApplyVolumeFadeToValue(1f, engineStartSound.Length);
    }

    private void GoLever_OnAxisValueChanged(LimitedIndirectGrabbableController lever)
    {
        if (engineRevSource.IsPlaying) engineRevSource.ApplyPitchFadeToValue(Pitch, PitchFade);
    }

    private void GoLever_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        Stop(waitForLeverFadeOut);
        if (IsActive) waitForLeverFadeOut = Start(FadeOutAtRest());
    }

    private IEnumerator FadeOutAtRest()
    {
        // Only frames with the lever exactly at 0 count, and the sum is not reset: with a wait of
        // 1 s, 0.4 s at rest, a swing of any length and 0.6 s more at rest end it.
        for (float rested = 0f; rested < waitTimeForFade; rested += goLever.NormalizedAxisValue == 0f ? Time.Delta : 0f)
        {
            yield return null;
            // The sound may have been ended elsewhere, for instance by the departure's own fade.
            if (!engineRevSource.IsPlaying) yield break;
        }
        engineRevSource.FadeOutAndStop(FadeOut);
    }

    private void GoLever_OnHingeActivated(GrabbableHinge lever)
    {
        // A lever that is being restored to its pulled position must not send the player off.
        if (lever.IsBeingRestored) return;

        if (goalDataToOperate && !GoalManager.Instance.IsGoalCompleted(goalDataToOperate))
        {
            lever.Get<WorldItem>().Report(WorldEvents.DEACTIVATED);
            return;
        }
        var teleport = TeleportManager.Instance;
        if (!teleport.IsLinkBetweenZonesActive(teleport.CurrentZoneData, destinationData)) return;

        teleport.Teleport(destinationData, instant: false);
        // Silent by half of the blink's duration.
        engineRevSource.FadeOutAndStop(teleport.BlinkDuration * 0.5f);
    }
}
