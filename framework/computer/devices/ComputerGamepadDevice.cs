/*
 * Turns the reports of connected gamepads into events and polled state that name a gamepad by its
 * port. ConnectHardware fills a port's slot and subscribes; from then on ButtonStateChanged and
 * AxisValueChanged compare each report with the slot, store it and pass on only real changes.
 * IsButtonDown and GetAxisValue read the same slots. DisconnectHardware brings everything back to
 * rest before it empties the slot.
 */
namespace QuillfenVR.Computer;

/// <summary>Knows the buttons and axes of the gamepads, one at each port.</summary>
public class ComputerGamepadDevice : ComputerDevice
{
    public delegate void ButtonEventHandler(int gamepad, int button);
    public delegate void AxisValueChangedEventHandler(int gamepad, int axis, float value);

    private sealed record GamepadState(ComputerGamepad Gamepad, bool[] ButtonStates, float[] AxisValues);

    /// <summary>
    /// One slot for each port, null where no gamepad is connected. Empty until OnCreated sizes it,
    /// so ConnectHardware must come later.
    /// </summary>
    private GamepadState[] gamepadStates = [];

    public event ButtonEventHandler OnButtonDown;
    public event ButtonEventHandler OnButtonUp;
    public event AxisValueChangedEventHandler OnAxisValueChanged;

    public override Type[] GetRelevantHardwareTypes() => [typeof(ComputerGamepad)];

    /// <summary>
    /// False for an empty port, a port out of range or a button that this gamepad lacks.
    /// </summary>
    public bool IsButtonDown(int gamepad, int button) =>
        StateOf(gamepad) is { } state && MathUtils.IsIndexInRange(state.ButtonStates, button) && state.ButtonStates[button];

    public float GetAxisValue(int gamepad, int axis) =>
        StateOf(gamepad) is { } state && MathUtils.IsIndexInRange(state.AxisValues, axis) ? state.AxisValues[axis] : 0f;

    public override void ConnectHardware(ComputerHardwareComponent hardware, int portIndex)
    {
        // A port keeps its gamepad until that one is disconnected; other kinds of hardware are
        // ignored.
        if (gamepadStates[portIndex] is not null || hardware is not ComputerGamepad gamepad) return;

        gamepadStates[portIndex] = new GamepadState(gamepad, new bool[gamepad.NumButtons], new float[gamepad.NumAxes]);
        gamepad.OnButtonStateChanged += ButtonStateChanged;
        gamepad.OnAxisValueChanged += AxisValueChanged;
    }

    public override void DisconnectHardware(ComputerHardwareComponent hardware)
    {
        int port = PortOf(hardware);
        if (port < 0) return;

        var (gamepad, buttons, axes) = gamepadStates[port];
        gamepad.OnButtonStateChanged -= ButtonStateChanged;
        gamepad.OnAxisValueChanged -= AxisValueChanged;
        // Goes through the normal handlers, so listeners get an up event for each held button and
        // a zero for each axis that is off zero. The slot must still be filled here, as the
        // handlers find the port through it.
        for (int i = 0; i < buttons.Length; i++) ButtonStateChanged(gamepad, i, isDown: false);
        for (int i = 0; i < axes.Length; i++) AxisValueChanged(gamepad, i, 0f);
        gamepadStates[port] = null;
    }

    protected override void OnCreated() => gamepadStates = new GamepadState[maxHardwareConnections];

    private GamepadState StateOf(int gamepad) => MathUtils.IsIndexInRange(gamepadStates, gamepad) ? gamepadStates[gamepad] : null;
    private int PortOf(ComputerHardwareComponent hardware) => Array.FindIndex(gamepadStates, s => s is not null && ReferenceEquals(s.Gamepad, hardware));

    private void ButtonStateChanged(ComputerGamepad gamepad, int button, bool isDown)
    {
        int port = PortOf(gamepad);
        if (gamepadStates[port].ButtonStates[button] == isDown) return;

        gamepadStates[port].ButtonStates[button] = isDown;
        (isDown ? OnButtonDown : OnButtonUp)?.Invoke(port, button);
    }

    private void AxisValueChanged(ComputerGamepad gamepad, int axis, float value)
    {
        int port = PortOf(gamepad);
        if (gamepadStates[port].AxisValues[axis] == value) return;

        gamepadStates[port].AxisValues[axis] = value;
        OnAxisValueChanged?.Invoke(port, axis, value);
    }
}
