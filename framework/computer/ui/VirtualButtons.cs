/*
 * Keeps the buttons as bits of two masks, now and before. SetButton changes the first, the down
 * and up queries compare both, and Update must follow those queries to begin the next frame.
 */
namespace QuillfenVR.UI;

/// <summary>Which of 32 buttons are down, and which were a frame ago.</summary>
public class VirtualButtons
{
    private int buttonState, previousButtonState;

    /// <summary>
    /// Numbers wrap at 32: button 33 shares bit 1 with button 1.
    /// </summary>
    public static int ButtonToBit(int button) => 1 << (button % 32);

    public void SetButton(int button, bool down) => buttonState = down ? buttonState | ButtonToBit(button) : buttonState & ~ButtonToBit(button);
    public bool GetButton(int button) => (buttonState & ButtonToBit(button)) != 0;
    public bool GetButtonDown(int button) => (buttonState & ~previousButtonState & ButtonToBit(button)) != 0;
    public bool GetButtonUp(int button) => (~buttonState & previousButtonState & ButtonToBit(button)) != 0;
    public void Update() => previousButtonState = buttonState;
}
