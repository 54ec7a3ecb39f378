/*
 * Mirrors the connected mouse as polled state plus events. OnConnected takes over the current
 * position and subscribes; ButtonStateChanged and PositionChanged then store each report before
 * they raise the matching event, so listeners that poll see the new state. OnDisconnecting
 * releases the held buttons, while the position stays where it was last.
 */
namespace QuillfenVR.Computer;

/// <summary>Knows where the mouse is, 0 to 1 across the screen and up, and which of its buttons are down.</summary>
public class ComputerMouseDevice : ComputerDevice<ComputerMouse>
{
    public const int MAX_BUTTONS = 3;

    public delegate void ButtonEventHandler(int button);
    public delegate void PositionChangedEventHandler(Vector2 position);

    private readonly bool[] buttonStates = new bool[MAX_BUTTONS];

    public event ButtonEventHandler OnButtonDown;
    public event ButtonEventHandler OnButtonUp;
    public event PositionChangedEventHandler OnPositionChanged;

    public Vector2 NormalizedPosition { get; private set; } = new(0.5f, 0.5f);

    public bool IsButtonDown(int button) => MathUtils.IsIndexInRange(buttonStates, button) && buttonStates[button];

    protected override void OnConnected(ComputerMouse hardware)
    {
        // Read once here, so the position is right before the mouse first moves; this raises no
        // OnPositionChanged.
        NormalizedPosition = hardware.PollNormalizedPosition();
        hardware.OnButtonStateChanged += ButtonStateChanged;
        hardware.OnPositionChanged += PositionChanged;
    }

    protected override void OnDisconnecting(ComputerMouse hardware)
    {
        hardware.OnButtonStateChanged -= ButtonStateChanged;
        hardware.OnPositionChanged -= PositionChanged;
        // Goes through the handler, which raises OnButtonUp only for buttons that are down.
        for (int i = 0; i < MAX_BUTTONS; i++) ButtonStateChanged(hardware, i, isDown: false);
    }

    private void ButtonStateChanged(ComputerMouse mouse, int button, bool isDown)
    {
        // Buttons from MAX_BUTTONS up are dropped, and so are repeats of the known state.
        if (!MathUtils.IsIndexInRange(buttonStates, button) || buttonStates[button] == isDown) return;

        buttonStates[button] = isDown;
        (isDown ? OnButtonDown : OnButtonUp)?.Invoke(button);
    }

    private void PositionChanged(ComputerMouse mouse, Vector2 position)
    {
        NormalizedPosition = position;
        OnPositionChanged?.Invoke(position);
    }
}
