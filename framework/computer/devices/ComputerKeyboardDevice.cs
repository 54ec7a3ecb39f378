/*
 * Keeps the last reported state of each key and raises OnKeyDown or OnKeyUp only when it changes.
 * KeyStateChanged writes the states while a keyboard is connected. OnDisconnecting releases what
 * is still held and forgets all keys.
 */
namespace QuillfenVR.Computer;

/// <summary>Knows which keys of the keyboard are down. Keys as in <see cref="ComputerKeys"/>.</summary>
public class ComputerKeyboardDevice : ComputerDevice<ComputerKeyboard>
{
    public delegate void KeyEventHandler(int key);

    private readonly Dictionary<int, bool> keyStatesByKeyCode = [];

    public event KeyEventHandler OnKeyDown;
    public event KeyEventHandler OnKeyUp;

    public bool IsKeyDown(int key) => keyStatesByKeyCode.GetValueOrDefault(key);

    protected override void OnConnected(ComputerKeyboard hardware) => hardware.OnKeyStateChanged += KeyStateChanged;

    protected override void OnDisconnecting(ComputerKeyboard hardware)
    {
        hardware.OnKeyStateChanged -= KeyStateChanged;
        // The copy keeps the loop valid if the dictionary changes while listeners run.
        foreach (var (key, isDown) in keyStatesByKeyCode.ToArray())
            if (isDown) OnKeyUp?.Invoke(key);
        keyStatesByKeyCode.Clear();
    }

    private void KeyStateChanged(ComputerKeyboard keyboard, int key, bool isDown)
    {
        // A key that was never reported counts as up, so a first report of up raises nothing.
        if (IsKeyDown(key) == isDown) return;

        keyStatesByKeyCode[key] = isDown;
        (isDown ? OnKeyDown : OnKeyUp)?.Invoke(key);
    }
}
