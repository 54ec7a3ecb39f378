/*
 * Keeps the mirror and the safe's door out of each other's way by listening to the mirror slider.
 * Grabbing the mirror takes the door out of the hand and makes it untouchable until the mirror is
 * released. When the mirror leaves its upper end, the door is swung shut. The same lock events
 * show or hide the object that belongs to each end.
 */
using QuillfenVR;

/// <summary>A mirror that slides aside, and the safe behind it. While a hand is on the mirror, the safe's door stays out of its way.</summary>
public class WardrobeController : Component
{
    private const float SecondsToShut = 0.15f;

    [Authored] private GrabbableSlider mirrorSlider;

    /// <summary>Shut at its upper end.</summary>
    [Authored] private LimitedIndirectGrabbableController safeDoor;
    [Authored] private Collider[] safeDoorColliders = [];

    // Not there while the mirror rests at that end.
    [Authored] private SceneObject lowerLockedInactive, upperLockedInactive;

    protected override void OnEnabled()
    {
        mirrorSlider.Grabbable.OnGrabbed += MirrorGrabbed;
        mirrorSlider.Grabbable.OnReleased += MirrorReleased;
        mirrorSlider.OnLowerUnlocked += LeftLowerEnd;
        mirrorSlider.OnLowerLocked += AtLowerEnd;
        mirrorSlider.OnUpperUnlocked += LeftUpperEnd;
        mirrorSlider.OnUpperLocked += AtUpperEnd;
    }

    protected override void OnDisabled()
    {
        mirrorSlider.Grabbable.OnGrabbed -= MirrorGrabbed;
        mirrorSlider.Grabbable.OnReleased -= MirrorReleased;
        mirrorSlider.OnLowerUnlocked -= LeftLowerEnd;
        mirrorSlider.OnLowerLocked -= AtLowerEnd;
        mirrorSlider.OnUpperUnlocked -= LeftUpperEnd;
        mirrorSlider.OnUpperLocked -= AtUpperEnd;
        // If the mirror is held at this moment, its release is no longer heard, and the door would
        // stay untouchable.
        LetDoorBeTouched(true);
    }

    private void MirrorGrabbed(GrabbableItem mirror, InteractionHandController hand)
    {
        // The door leaves the hand before its grabbable is disabled.
        safeDoor.Grabbable.LeaveHand(applyReleaseForces: true);
        LetDoorBeTouched(false);
    }

    private void MirrorReleased(GrabbableItem mirror, InteractionHandController hand) => LetDoorBeTouched(true);

    /// <summary>
    /// Colliders and grabbable are switched together, so the door neither blocks the mirror nor can
    /// be taken.
    /// </summary>
    private void LetDoorBeTouched(bool can)
    {
        foreach (var collider in safeDoorColliders) collider.Enabled = can;
        safeDoor.Grabbable.Enabled = can;
    }

    private void LeftLowerEnd(GrabbableSlider mirror) => lowerLockedInactive.SetActive(true);
    private void AtLowerEnd(GrabbableSlider mirror, bool isInitial) => lowerLockedInactive.SetActive(false);
    private void AtUpperEnd(GrabbableSlider mirror, bool isInitial) => upperLockedInactive.SetActive(false);

    private void LeftUpperEnd(GrabbableSlider mirror)
    {
        // A restricted mirror neither shows the object nor moves the door.
        if (mirror.IsRestricted) return;

        upperLockedInactive.SetActive(true);
        // 1 is the door's shut end.
        safeDoor.TweenToNormalizedAxisValue(1f, SecondsToShut);
    }
}
