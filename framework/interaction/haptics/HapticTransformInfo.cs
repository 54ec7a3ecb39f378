/*
 * Measures how far a tracked part has moved or turned since its last tick, and plays a short pulse
 * on the holding hand once a set step is reached, with a sound after a set number of pulses.
 * ManualAwake must come first, as it binds the item and part and creates the haptic; ManualUpdate
 * then does the checking on each call. Letting go stops the pulse and takes a new starting point.
 */
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Makes a held thing tick in the hand as its moving part travels or turns.</summary>
public class HapticTransformInfo
{
    private const float HAPTICS_DURATION = 0.02f;

    [Authored] private int hapticsRateMicroSec = 650;
    [Authored] private bool hapticBasedOnPosition;

    /// <summary>Metres from tick to tick.</summary>
    [Authored] private float distanceToHaptic;
    [Authored] private bool hapticBasedOnAngle;

    /// <summary>Degrees from tick to tick.</summary>
    [Authored] private float angleToHaptic;
    [Authored] private SoundClip tickAudioClip;

    /// <summary>Ticks in the hand for each one that is heard.</summary>
    [Authored] private int hapticFiresPerAudioTick;

    private GrabbableItem grabbableItem;
    private Transform trackedTransform;
    private HapticInfoObject hapticObject;
    private Vector3 lastPosition;
    private Quaternion lastRotation;
    private bool wasHeld;
    private int audioTickBuildup;

    public bool AreHapticSettingsUsed => hapticBasedOnPosition || hapticBasedOnAngle;

    /// <summary>
    /// Call before ManualAwake, which copies the pulse rate into the haptic; a later call changes
    /// the step but not the strength. Both setups share one rate, so the last one called decides
    /// it.
    /// </summary>
    public void SetupAngleHaptic(float degrees, int pulseRate) => (hapticBasedOnAngle, angleToHaptic, hapticsRateMicroSec) = (true, degrees, pulseRate);
    public void SetupDistanceHaptic(float metres, int pulseRate) => (hapticBasedOnPosition, distanceToHaptic, hapticsRateMicroSec) = (true, metres, pulseRate);

    public void ManualAwake(GrabbableItem item, Transform movingPart)
    {
        (grabbableItem, trackedTransform) = (item, movingPart);
        hapticObject = new HapticInfoObject(hapticsRateMicroSec, HAPTICS_DURATION);
        hapticObject.DeactiveHaptic();
        ResetThresholds();
    }

    /// <summary>Ticks at most once for the way and once for the turn, however far they went.</summary>
    public void ManualUpdate()
    {
        if (grabbableItem == null) return;

        if (!grabbableItem.IsCurrInHand)
        {
            // Runs only on the first update after release, since wasHeld is cleared right after.
            if (wasHeld) RemoveHaptic();
            wasHeld = false;
            return;
        }
        if (hapticBasedOnPosition && Vector3.Distance(trackedTransform.Position, lastPosition) >= distanceToHaptic)
        {
            // Whatever exceeds the step is dropped: with a step of 0.01, a jump of 0.035 ticks
            // once and the next tick needs another full 0.01.
            lastPosition = trackedTransform.Position;
            DoHaptic();
        }
        if (hapticBasedOnAngle && Quaternion.Angle(trackedTransform.Rotation, lastRotation) >= angleToHaptic)
        {
            lastRotation = trackedTransform.Rotation;
            DoHaptic();
        }
        wasHeld = true;
    }

    /// <summary>
    /// Needs the item to be in a hand, because the pulse goes to that hand's controller.
    /// </summary>
    public void DoHaptic()
    {
        grabbableItem.CurrInteractableHand.HapticsController.Play(hapticObject);
        // With 3 pulses per sound, the first two return here and the third plays and resets the
        // count; 0 or 1 sounds every time. Without a clip the count stays put.
        if (tickAudioClip == null || ++audioTickBuildup < hapticFiresPerAudioTick) return;

        audioTickBuildup = 0;
        AudioManager.Instance?.Play(tickAudioClip, trackedTransform);
    }

    public void RemoveHaptic()
    {
        // After release there may be no current hand to remove it from. Stopping it below is then
        // enough, since the controller drops stopped haptics that aren't permanent on its next
        // update.
        if (hapticObject.IsRunning && grabbableItem.CurrInteractableHand != null)
            grabbableItem.CurrInteractableHand.HapticsController.RemoveHaptic(hapticObject);
        hapticObject.DeactiveHaptic();
        ResetThresholds();
    }

    /// <summary>Counts from where the part is now.</summary>
    public void ResetThresholds()
    {
        if (trackedTransform != null) (lastPosition, lastRotation) = (trackedTransform.Position, trackedTransform.Rotation);
    }
}
