/*
 * Lets the shared door moves drive a hinge, and hides or shows the contents as it locks or unlocks
 * at its lower end. While a hand holds it, neither CloseDoorsAsync nor OpenDoorsAsync moves it.
 */
using QuillfenVR;

/// <inheritdoc/>
public class LooseContentsSwitcher_HingeDoor() : LooseContentsSwitcher_HandDoor(secondsToMove: 0.5f)
{
    [Authored] private GrabbableHinge doorHinge;

    protected override LimitedIndirectGrabbableController Door => doorHinge;

    /// <summary>Who holds it keeps it.</summary>
    protected override bool TryFreeDoor() => !doorHinge.Grabbable.IsCurrInHand;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        doorHinge.OnLowerLocked += Door_OnShut;
        doorHinge.OnLowerUnlocked += Door_OnOpened;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        doorHinge.OnLowerLocked -= Door_OnShut;
        doorHinge.OnLowerUnlocked -= Door_OnOpened;
    }
}
