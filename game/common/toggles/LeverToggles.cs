/*
 * Switches objects by the state of a hinge or slider, opens and shuts a teleport link with a
 * hinge, and swaps two objects at a button press. The LeverToggle subclasses and the lock toggle
 * read the present state when enabled, then follow events until disabled. The link toggle starts
 * shut and goes by hinge events alone. Lists are switched through the SetActive extensions of
 * ToggleLists.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Two sets of things, of which one is there at a time, wherever they are.</summary>
public abstract class LeverToggle : Component
{
    [Authored] private SceneObject[] objectsToBeActiveOnToggleOn = [], objectsToBeInactiveOnToggleOn = [];
    [Authored] private UniqueObjectData[] uniqueObjectsToBeActiveOnToggleOn = [], uniqueObjectsToBeInactiveOnToggleOn = [];

    /// <summary>
    /// On shows the first list of each pair and hides the second; off does the reverse. Gaps in the
    /// object arrays are skipped without a warning.
    /// </summary>
    protected void Apply(bool isOn)
    {
        objectsToBeActiveOnToggleOn.SetActive(isOn);
        objectsToBeInactiveOnToggleOn.SetActive(!isOn);
        // Looked up anew at each switch, so an object that has turned up since the last one is
        // included, and one that isn't found is left out.
        uniqueObjectsToBeActiveOnToggleOn.Find().SetActive(isOn);
        uniqueObjectsToBeInactiveOnToggleOn.Find().SetActive(!isOn);
    }
}

public class ToggleObjectBasedOnHingeState : LeverToggle
{
    /// <summary>Whether it is on while the hinge is activated, or while it isn't.</summary>
    [Authored] private bool toggleOnHingeActivated;
    [Authored] private GrabbableHinge hinge;

    protected override void OnEnabled()
    {
        // Equality serves both settings of the flag. With it false, a hinge that isn't activated
        // gives false == false, so on; an activated one gives true == false, so off. The two
        // handlers pass the same results without reading the hinge.
        Apply(hinge.IsActivated == toggleOnHingeActivated);
        hinge.OnHingeActivated += Activated;
        hinge.OnHingeDeactivated += Deactivated;
    }

    protected override void OnDisabled()
    {
        hinge.OnHingeActivated -= Activated;
        hinge.OnHingeDeactivated -= Deactivated;
    }

    private void Activated(GrabbableHinge lever) => Apply(toggleOnHingeActivated);
    private void Deactivated(GrabbableHinge lever) => Apply(!toggleOnHingeActivated);
}

public class ToggleObjectBasedOnSliderState : LeverToggle
{
    [Authored] private bool toggleOnSliderActivated;
    [Authored] private GrabbableSlider slider;

    protected override void OnEnabled()
    {
        // Needed at each enabling, because a slider moved in the meantime had no handler here to
        // tell. With the flag true and the slider not activated, false == true gives off.
        Apply(slider.IsActivated == toggleOnSliderActivated);
        slider.OnSliderActivated += Activated;
        slider.OnSliderDeactivated += Deactivated;
    }

    protected override void OnDisabled()
    {
        slider.OnSliderActivated -= Activated;
        slider.OnSliderDeactivated -= Deactivated;
    }

    private void Activated(GrabbableSlider lever) => Apply(toggleOnSliderActivated);
    private void Deactivated(GrabbableSlider lever) => Apply(!toggleOnSliderActivated);
}

/// <summary>Shows at which end a slider is locked.</summary>
public class ToggleObjectBasedOnSliderLockState : Component
{
    [Authored] private GrabbableSlider slider;
    [Authored] private SceneObject[] activeGOsOnUpperLock = [], inactiveGOsOnUpperLock = [], activeGOsOnLowerLock = [], inactiveGOsOnLowerLock = [];

    protected override void OnEnabled()
    {
        slider.OnUpperLocked += Locked;
        slider.OnLowerLocked += Locked;
        slider.OnUpperUnlocked += Unlocked;
        slider.OnLowerUnlocked += Unlocked;
        Review(); // it may have got to its end while nobody was here
    }

    protected override void OnDisabled()
    {
        slider.OnUpperLocked -= Locked;
        slider.OnLowerLocked -= Locked;
        slider.OnUpperUnlocked -= Unlocked;
        slider.OnLowerUnlocked -= Unlocked;
    }

    protected override void OnStarted() => Review();
    private void Locked(GrabbableSlider moved, bool isInitial) => Review();
    private void Unlocked(GrabbableSlider moved) => Review();

    /// <summary>One that a hand holds at its end is locked, too.</summary>
    private void Review()
    {
        // The ends are judged apart: locked at the upper one, isUp is true and isDown false, while
        // between the ends both are false and both inactive lists show. An object in more than one
        // list ends up as the last call leaves it.
        bool isUp = slider.IsUpperLocked || slider.IsUpperSoftLocked, isDown = slider.IsLowerLocked || slider.IsLowerSoftLocked;
        activeGOsOnUpperLock.SetActive(isUp);
        inactiveGOsOnUpperLock.SetActive(!isUp);
        activeGOsOnLowerLock.SetActive(isDown);
        inactiveGOsOnLowerLock.SetActive(!isDown);
    }
}

/// <summary>A way to another place that is open only while its door is.</summary>
public class ToggleTeleportLinkBasedOnHinge : Component
{
    [Authored] private TeleportZoneDataPair linkToToggle;
    [Authored] private GrabbableHinge hinge;

    /// <summary>
    /// Shuts the link first, so that this component opens it only when the hinge reports being
    /// activated. The TeleportManager has to exist by now.
    /// </summary>
    protected override void OnCreated() => SetOpen(false);

    protected override void OnEnabled()
    {
        hinge.OnHingeActivated += Opened;
        hinge.OnHingeDeactivated += Shut;
    }

    protected override void OnDisabled()
    {
        hinge.OnHingeActivated -= Opened;
        hinge.OnHingeDeactivated -= Shut;
    }

    private void Opened(GrabbableHinge door) => SetOpen(true);
    private void Shut(GrabbableHinge door) => SetOpen(false);
    private void SetOpen(bool isOpen) => TeleportManager.Instance.SetEnabledStateOfLink(linkToToggle, isOpen);
}

/// <summary>Changes one thing for another when a button is pressed, to compare them.</summary>
public class ToggleObjectsAfterTime : Component
{
    [Authored] private SceneObject a, b;

    protected override void OnCreated()
    {
        // One has to be on and the other off from the start, because Swap flips each by its own
        // state: if both were on, both would go off together.
        b.SetActive(false);
        a.SetActive(true);
    }

    protected override void OnFrame()
    {
        // Rig is tested first because the controller is reached through it. Only the button leads
        // to a swap here; no time is measured.
        if (Rig && Rig.Hands[1].TrackedController.GetButtonDown(TrackedController.ControllerButton.AButton)) Swap();
    }

    public void Swap()
    {
        a.SetActive(!a.ActiveSelf);
        b.SetActive(!b.ActiveSelf);
    }
}
