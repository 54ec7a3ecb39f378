/*
 * Pours one timed portion per push: the button's event sets the liquid and starts a pour of
 * timeToDispense seconds, and the dispenser's own Enabled marks it as busy.
 */
using QuillfenVR;

/// <summary>A tap with a button: each push gives a drink of the same size.</summary>
public class DispenseFluidOnButton : Component
{
    [Authored] private PushableButton button;
    [Authored] private GravityDispensingItem fluidDispenser;
    [Authored] private float timeToDispense = 1f;
    [Authored] private WorldItemData fluidToDispense;

    protected override void OnEnabled() => button.OnButtonPushed += Button_OnPushed;
    /// <summary>
    /// Off from the start, or the first push would be taken for one during a pour.
    /// </summary>
    protected override void OnStarted() => fluidDispenser.Enabled = false;

    protected override void OnDisabled() => button.OnButtonPushed -= Button_OnPushed;

    private void Button_OnPushed(PushableButton pushed)
    {
        if (fluidDispenser.Enabled) return;

        fluidDispenser.SetFluidToDispense(fluidToDispense);
        Start(fluidDispenser.PourFor(timeToDispense));
    }
}
