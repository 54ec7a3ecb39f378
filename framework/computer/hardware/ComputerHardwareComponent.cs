namespace QuillfenVR.Computer;

/// <summary>Base of every physical piece of a computer. A piece is switched on while its component is active.</summary>
public abstract class ComputerHardwareComponent : Component
{
    public delegate void EnabledStateChangedEventHandler(ComputerHardwareComponent hardware, bool isOn);

    public event EnabledStateChangedEventHandler OnEnabledStateChanged;

    // A class that overrides these calls its base first.
    protected override void OnEnabled() => OnEnabledStateChanged?.Invoke(this, true);
    protected override void OnDisabled() => OnEnabledStateChanged?.Invoke(this, false);
}
