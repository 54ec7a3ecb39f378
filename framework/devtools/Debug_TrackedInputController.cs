/*
 * Turns two public flags into button input like that of a controller in the hand. Other code sets
 * the flags, the frame step shifts them into a current and a previous value, and button queries
 * compare that pair. It reports itself ready as soon as it starts.
 */
namespace QuillfenVR;

/// <summary>A controller whose buttons are pressed by code.</summary>
public class Debug_TrackedInputController : TrackedController
{
    public bool isGrabbing, isTrackpadDown;
    private bool currentIsGrabbing, previousIsGrabbing, currentTrackpadDown, previousTrackpadDown;

    /// <summary>What it passes for.</summary>
    public ControllerModel PlayedModel { get; set; }

    public override ControllerModel Model => PlayedModel;

    protected override void OnStarted()
    {
        isControllerReady = true;
        OnControllerReadyChanged(this, true);
    }

    /// <summary>
    /// A flag set before this step reads Down in that frame (now true, before false), only held in
    /// the next, and Up once it is cleared and stepped again. Set and cleared between two steps, it
    /// goes unseen.
    /// </summary>
    protected override void OnFrame()
    {
        (previousIsGrabbing, currentIsGrabbing) = (currentIsGrabbing, isGrabbing);
        (previousTrackpadDown, currentTrackpadDown) = (currentTrackpadDown, isTrackpadDown);
    }

    protected override bool GetButtonDetailedControllerIsReady(ControllerButton button, ButtonStates state, bool isTouch)
    {
        bool now, before;
        switch (button)
        {
            case ControllerButton.GrabCustom: (now, before) = (currentIsGrabbing, previousIsGrabbing); break;
            case ControllerButton.Trackpad: (now, before) = (currentTrackpadDown, previousTrackpadDown); break;
            default: return false;
        }
        return state switch
        {
            ButtonStates.Down => now && !before,
            ButtonStates.Up => before && !now,
            _ => now,
        };
    }

    protected override float GetButtonDetailedRawControllerIsReady(ControllerButton button) => GetButton(button) ? 1f : 0f;
    public override void TriggerHapticPulse(float usDurationMicroSec) { }
}
