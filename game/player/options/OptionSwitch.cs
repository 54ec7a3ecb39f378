using System.Collections;
using QuillfenVR;

/// <summary>A switch that shows a setting of somebody else, and changes it.</summary>
public abstract class OptionSwitch : Component
{
    [Authored] protected GrabbableHinge switchHinge;

    protected abstract bool Setting { get; set; }

    protected override void OnEnabled()
    {
        Show();
        switchHinge.OnHingeActivated += OnSwitchFlipped;
        switchHinge.OnHingeDeactivated += OnSwitchFlipped;
    }

    protected override void OnDisabled()
    {
        switchHinge.OnHingeActivated -= OnSwitchFlipped;
        switchHinge.OnHingeDeactivated -= OnSwitchFlipped;
    }

    /// <summary>For who hears that the setting has changed elsewhere.</summary>
    protected void Show()
    {
        // A hand that held on would turn it back.
        if (switchHinge.IsHeld && Setting != switchHinge.IsActivated)
            switchHinge.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        if (Setting) switchHinge.ForceHingeActivated();
        else switchHinge.ForceHingeDeactivated();
    }

    private void OnSwitchFlipped(GrabbableHinge hinge)
    {
        if (Setting == hinge.IsActivated) return;

        // A saved game knows where the switch was, not what is set today.
        if (hinge.IsBeingRestored) Start(ShowOnceRestored());
        else Setting = hinge.IsActivated;
    }

    private IEnumerator ShowOnceRestored()
    {
        yield return null;
        Show();
    }
}
