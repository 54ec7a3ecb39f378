/*
 * Builds a PIN from key presses and hands it to the login that the base station runs. Each press
 * passes through Show, which sets currentPin and redraws the display together, so the two keep in
 * step. The base decides when the keys appear, through ShowPIN, and when to refuse, through
 * TellWrongPIN; the lever only passes on what has been typed.
 */
using QuillfenVR;

/// <summary>A desk that posts photos. It has keys for the PIN, and a lever that confirms it.</summary>
public class FeedPhotoManager : FeedPhotoStation
{
    /// <summary>A key, and what it types.</summary>
    public class ButtonToNumber
    {
        public PushableButton button;
        public string number;
    }

    [Authored] private ButtonToNumber[] pinEntryButtons = [];
    [Authored] private PushableButton backspaceButton;
    [Authored] private GrabbableHinge pinConfirmHinge;
    [Authored] private int pinMaxLength = 7;
    [Authored] private Text pinEntryText;
    [Authored] private SceneObject pinEntryContainer;

    private string currentPin = "";

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var key in pinEntryButtons) key.button.OnButtonPushed += Type;
        backspaceButton.OnButtonPushed += TakeBack;
        pinConfirmHinge.OnLowerLocked += Confirm;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var key in pinEntryButtons) key.button.OnButtonPushed -= Type;
        backspaceButton.OnButtonPushed -= TakeBack;
        pinConfirmHinge.OnLowerLocked -= Confirm;
    }

    protected override void ShowPIN(bool isOn)
    {
        pinEntryContainer.SetActive(isOn);
        Show("");
    }

    protected override void TellWrongPIN()
    {
        Show("");
        // Comes after Show, which would otherwise overwrite it with "_"; the PIN is already empty,
        // so the next key starts afresh.
        pinEntryText.Value = "Try again";
    }

    private void Type(PushableButton pushed)
    {
        if (currentPin.Length < pinMaxLength) Show(currentPin + Array.Find(pinEntryButtons, k => k.button == pushed).number);
    }

    private void TakeBack(PushableButton pushed)
    {
        if (currentPin.Length > 0) Show(currentPin[..^1]);
    }

    private void Show(string pin)
    {
        currentPin = pin;
        // The underscore marks room for more: with a maximum of 7, "12" shows as "12_", and seven
        // digits show bare.
        pinEntryText.Value = pin.Length < pinMaxLength ? pin + "_" : pin;
    }

    private void Confirm(GrabbableHinge lever, bool isInitial)
    {
        // A lever that starts out lowered, or is pulled while no PIN is wanted, sends nothing.
        if (!isInitial && pinEntryContainer.ActiveSelf) EnterPIN(currentPin);
    }
}
