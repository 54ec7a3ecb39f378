/*
 * Turns pushes of buttons into key reports. OnCreated builds keyCodes from keyInfos, and Pushed
 * and Returned look up the button there to raise OnKeyStateChanged with its code. The buttons are
 * subscribed to only between OnEnabled and OnDisabled, so a disabled keyboard reports nothing.
 */
namespace QuillfenVR.Computer;

/// <summary>A keyboard of push buttons.</summary>
public class BasicComputerKeyboardController : ComputerKeyboard
{
    public class KeyInfo
    {
        public PushableButton Button;

        /// <summary>See <see cref="ComputerKeys"/>.</summary>
        public int KeyCode;
    }

    [Authored] private KeyInfo[] keyInfos = [];

    /// <summary>
    /// Must hold every button of keyInfos, as the handlers index it directly; a button listed twice
    /// keeps the last code.
    /// </summary>
    private readonly Dictionary<PushableButton, int> keyCodes = [];

    public override event KeyStateHandler OnKeyStateChanged;

    protected override void OnCreated()
    {
        foreach (var info in keyInfos) keyCodes[info.Button] = info.KeyCode;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var info in keyInfos)
        {
            info.Button.OnButtonPushed += Pushed;
            info.Button.OnButtonReturnedToRestingPosition += Returned;
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var info in keyInfos)
        {
            info.Button.OnButtonPushed -= Pushed;
            info.Button.OnButtonReturnedToRestingPosition -= Returned;
        }
    }

    private void Pushed(PushableButton button) => OnKeyStateChanged?.Invoke(this, keyCodes[button], true);
    private void Returned(PushableButton button) => OnKeyStateChanged?.Invoke(this, keyCodes[button], false);
}
