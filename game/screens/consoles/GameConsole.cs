/*
 * Turns the hinge's two events into power for the console, and tells the television, the
 * GameConsoleManager and the power light about it. The television is looked up in OnStarted, while
 * the hinge is listened to from OnEnabled, so each use of it has to allow for null.
 */
using QuillfenVR;

/// <summary>The console that plays on the television.</summary>
public class GameConsole : CartridgeConsole
{
    /// <summary>Down is on.</summary>
    [Authored] private GrabbableHinge powerSwitch;
    [Authored] private MeshRenderer powerLightRenderer;
    [Authored] private Material offMaterial, onMaterial;
    [Authored] private UniqueObjectData tvUniqueObjectData;

    private TVController tv;

    public bool IsPoweredOn { get; private set; }

    protected override void OnStarted()
    {
        tv = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TVController>(tvUniqueObjectData);
        base.OnStarted();
        GameChanged(); // it may have been switched on already
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        powerSwitch.OnHingeDeactivated += SwitchOn;
        powerSwitch.OnHingeActivated += SwitchOff;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        powerSwitch.OnHingeDeactivated -= SwitchOn;
        powerSwitch.OnHingeActivated -= SwitchOff;
    }

    private void SwitchOn(GrabbableHinge lever)
    {
        // Has to come before GameChanged, which does nothing while IsPoweredOn is false. A lever
        // that is only being restored sets the power but does not turn the television on.
        SetPower(true);
        if (tv != null && !lever.IsBeingRestored) tv.TurnOn(); // before a dark screen the console would seem broken
        GameChanged();
    }

    private void SwitchOff(GrabbableHinge lever)
    {
        SetPower(false);
        if (tv != null) tv.NotifyGameConsolePoweredOff();
    }

    private void SetPower(bool isOn)
    {
        IsPoweredOn = isOn;
        GameConsoleManager.Instance?.PowerStateChangedEvent(isOn);
        powerLightRenderer.SharedMaterial = isOn ? onMaterial : offMaterial;
    }

    protected override void GameChanged()
    {
        // Reached from the switch, from OnStarted and on a change of game; until power and
        // television are both there, the call is dropped, and a later one makes up for it.
        if (IsPoweredOn && tv != null) tv.NotifyGameConsolePoweredOn(this);
    }
}
