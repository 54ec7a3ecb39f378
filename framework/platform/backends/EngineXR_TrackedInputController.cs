namespace QuillfenVR;

/// <summary>A hand's input from the engine's own devices: a real controller, a script, or mouse and keys that play one.</summary>
public class EngineXR_TrackedInputController : TrackedController
{
    private const float ThumbTouchPressFactor = 1f, IndexTouchPressFactor = 0.5f;
    private const float StrongestPulse = 800f; // microseconds that already give full vibration
    private const float HandTrackingTimeoutSeconds = 60f;

    [Authored] private HandController handController;

    private FingerPress thumb = new(ThumbTouchPressFactor), index = new(IndexTouchPressFactor), middle = new(0f);

    private TrackedHandVisibility bareHand;

    private bool IsLeft => handController.Handedness == Handedness.Left;
    private TrackedHand Device => IsLeft ? Input.LeftHand : Input.RightHand;

    protected override void OnFrame()
    {
        // A bare hand may rest out of sight for a while.
        bool ready = handController.IsUsingHandTracking(out var bare) ? bare.GetTimeSinceLastTracking() < HandTrackingTimeoutSeconds : Device.IsValid;
        if (ready != isControllerReady)
        {
            isControllerReady = ready;
            handController.InteractionHandController.SceneObject.SetActive(ready);
            OnControllerReadyChanged(this, ready);
        }
        bool thumbRests = GetButtonTouch(ControllerButton.Joystick) || GetButtonTouch(ControllerButton.AButton) || GetButtonTouch(ControllerButton.BButton);
        thumb.Update(0f, thumbRests);
        middle.Update(GetButtonRaw(ControllerButton.Grip), false);
        // A finger that only rests on the trigger bends when the hand grips, not when it points.
        index.Update(GetButtonRaw(ControllerButton.Trigger), middle.Factor > IndexTouchPressFactor && GetButtonTouch(ControllerButton.Trigger));
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (handController.InteractionHandController != null) handController.InteractionHandController.SceneObject.SetActive(true);
    }

    public override float GetFingerPressFactor(FingerID finger) => handController.IsUsingHandTracking(out var bare) ? bare.Grab.FingerCurlPercentage[(int)finger] : finger switch
    {
        FingerID.Thumb => thumb.Factor,
        FingerID.Index => index.Factor,
        _ => middle.Factor,
    };

    public override Vector2 GetTrackPadPos() => Device.Stick * 32767f;
    public override bool IsControllerTracked() => handController.IsUsingHandTracking(out var bare) ? bareHand.Update(bare) : Device.IsTracked;

    public override void TriggerHapticPulse(float usDurationMicroSec) =>
        Device.Vibrate(MathF.Min(usDurationMicroSec / StrongestPulse, 1f), usDurationMicroSec / 1000f);

    public override void ClearHaptics() => Device.StopVibrating();

    private HandControl? Find(ControllerButton button, bool isTouch) => button switch
    {
        ControllerButton.Trigger or ControllerButton.InteractCustom or ControllerButton.MouseClick => isTouch ? HandControl.TriggerTouch : HandControl.Trigger,
        ControllerButton.Grip or ControllerButton.GrabCustom => HandControl.Grip,
        ControllerButton.Joystick => isTouch ? HandControl.StickTouch : HandControl.StickPress,
        ControllerButton.BButton or ControllerButton.YButton => isTouch ? HandControl.SecondaryTouch : HandControl.Secondary,
        ControllerButton.Menu => IsLeft ? HandControl.Menu : null,
        ControllerButton.Trackpad or ControllerButton.AButton or ControllerButton.XButton => isTouch ? HandControl.PrimaryTouch : HandControl.Primary,
        _ => null,
    };

    protected override bool GetButtonDetailedControllerIsReady(ControllerButton button, ButtonStates state, bool isTouch)
    {
        // For the menu, headsets have a gesture of their own, which comes as the button.
        if (button != ControllerButton.Menu && handController.IsUsingHandTracking(out var bare)) return GetGesture(bare, button, state);
        if (Find(button, isTouch) is not { } found) return false;

        var control = Device[found];
        switch (state)
        {
            case ButtonStates.Current: return control.IsDown;
            case ButtonStates.Up: return control.WentUp;
            case ButtonStates.Down: return control.WentDown;
            default:
                Log.Error($"Unsupported button state: {state}");
                return false;
        }
    }

    /// <summary>A bare hand has no buttons, but what it does can mean the same: its pinch is the trigger, too, or it could use nothing that it holds.</summary>
    private static bool GetGesture(HandTrackingController hand, ControllerButton button, ButtonStates state)
    {
        HandTracking.GestureState gesture = button switch
        {
            ControllerButton.Trackpad => hand.Teleport,
            ControllerButton.Trigger or ControllerButton.InteractCustom or ControllerButton.MouseClick => hand.MouseClick,
            _ => null,
        };
        return gesture is not null && state switch { ButtonStates.Up => gesture.WentUp, ButtonStates.Down => gesture.WentDown, _ => gesture.IsDown };
    }

    protected override float GetButtonDetailedRawControllerIsReady(ControllerButton button) =>
        Find(button, isTouch: false) is { } found ? Device[found].Value : 0f;
}
