/*
 * Lets the shared door moves drive a slider, and hides or shows the contents as it locks or
 * unlocks at its lower end. A holding hand is made to let go first, so it doesn't stop the move as
 * it does with a hinge.
 */
using QuillfenVR;

/// <inheritdoc/>
public class LooseContentsSwitcher_SliderDoor() : LooseContentsSwitcher_HandDoor(secondsToMove: 0.3f)
{
    [Authored] private GrabbableSlider doorSlider;

    protected override LimitedIndirectGrabbableController Door => doorSlider;

    /// <summary>Takes it out of the hand that holds it.</summary>
    protected override bool TryFreeDoor()
    {
        doorSlider.Grabbable?.LeaveHand(applyReleaseForces: true);
        return true;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        doorSlider.OnLowerLocked += Door_OnShut;
        doorSlider.OnLowerUnlocked += Door_OnOpened;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        doorSlider.OnLowerLocked -= Door_OnShut;
        doorSlider.OnLowerUnlocked -= Door_OnOpened;
    }
}
