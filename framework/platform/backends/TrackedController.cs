/*
 * Answers questions about one hand's buttons, touches, fingers and pad through a common set of
 * methods, with the device work left to subclasses. The public button queries funnel into
 * GetButtonDetailed or GetButtonDetailedRaw, which check readiness first and only then call the
 * abstract method that reads the device. Subclasses keep isControllerReady up to date; the virtual
 * methods give neutral answers where a device has nothing to report. Enabling binds the haptics to
 * this controller before tracking starts, and disabling stops tracking.
 */
namespace QuillfenVR;

public enum FingerID { Thumb, Index, Middle, Ring, Pinky }

/// <summary>A hand's input, whatever the hardware calls its buttons. While the controller isn't ready, nothing is pressed.</summary>
public abstract class TrackedController : Component
{
    public enum ControllerButton
    {
        None, Trigger, Grip, Trackpad, Joystick, AButton, BButton, XButton, YButton, GrabCustom, InteractCustom, Menu, MouseClick,
    }

    public enum ButtonStates { Current, Up, Down }

    private const float TrackPadRange = 32767f;

    [Authored] protected HapticsController hapticsController;
    /// <summary>
    /// Starts false, so buttons read as released until a subclass sets it. A subclass that changes
    /// it also has to call OnControllerReadyChanged, since nothing here does.
    /// </summary>
    protected bool isControllerReady;

    /// <summary>The controller came or went.</summary>
    public Action<TrackedController, bool> OnControllerReadyChanged = static (_, _) => { };

    protected override void OnCreated()
    {
        // A reference set in the scene wins over the lookup. It can still be null afterwards,
        // hence the check before each Init.
        if (hapticsController == null) hapticsController = Get<HapticsController>();
        if (hapticsController != null) hapticsController.Init(this);
    }

    protected override void OnEnabled()
    {
        if (hapticsController != null) hapticsController.Init(this);
        EnableTracking();
    }

    protected override void OnDisabled() => DisableTracking();

    /// <summary>Known only to a headset's own controllers.</summary>
    public virtual ControllerModel Model => ControllerModel.Unknown;

    public virtual bool IsControllerReady() => isControllerReady;
    public virtual void EnableTracking() { }
    public virtual void DisableTracking() { }

    /// <summary>How far a finger is bent around the controller, 0 to 1.</summary>
    public virtual float GetFingerPressFactor(FingerID finger) => 0f;
    public virtual Vector2 GetTrackPadPos() => Vector2.Zero;
    public abstract void TriggerHapticPulse(float usDurationMicroSec);
    public virtual void ClearHaptics() { }
    public virtual bool IsControllerTracked() => true;
    /// <summary>
    /// Reached through GetButtonDetailed once the controller is ready, so implementations needn't
    /// test that again.
    /// </summary>
    protected abstract bool GetButtonDetailedControllerIsReady(ControllerButton button, ButtonStates state, bool isTouch);
    protected abstract float GetButtonDetailedRawControllerIsReady(ControllerButton button);

    public bool GetButton(ControllerButton button) => GetButtonDetailed(button, ButtonStates.Current, false);
    public bool GetButtonUp(ControllerButton button) => GetButtonDetailed(button, ButtonStates.Up, false);
    public bool GetButtonDown(ControllerButton button) => GetButtonDetailed(button, ButtonStates.Down, false);
    public bool GetButtonTouch(ControllerButton button) => GetButtonDetailed(button, ButtonStates.Current, true);
    public bool GetButtonTouchUp(ControllerButton button) => GetButtonDetailed(button, ButtonStates.Up, true);
    public bool GetButtonTouchDown(ControllerButton button) => GetButtonDetailed(button, ButtonStates.Down, true);

    /// <summary>
    /// The readiness test comes first and short-circuits, so a device that isn't ready is not
    /// asked. A release is then not reported either: GetButtonUp is false while the controller is
    /// away.
    /// </summary>
    public bool GetButtonDetailed(ControllerButton button, ButtonStates state, bool isTouch) =>
        IsControllerReady() && GetButtonDetailedControllerIsReady(button, state, isTouch);

    /// <summary>How far a button is pressed, 0 to 1.</summary>
    public float GetButtonRaw(ControllerButton button) => GetButtonDetailedRaw(button);
    public float GetButtonDetailedRaw(ControllerButton button) => IsControllerReady() ? GetButtonDetailedRawControllerIsReady(button) : 0f;

    public Vector2 GetTrackPadPosPercentage() => GetTrackPadPos() / TrackPadRange;

    /// <summary>Degrees: right is 0, up is 90.</summary>
    public float GetTrackPadAngleFromCenter()
    {
        var position = GetTrackPadPos();
        // Atan2 gives -180 to 180, so straight down is -90, and (-90 + 360) % 360 = 270. Up is 90
        // + 360 = 450, which wraps back to 90. A centred stick gives 0, the same as right.
        return ((MathF.Atan2(position.y, position.x) * Maths.ToDegrees) + 360f) % 360f;
    }
}

/// <summary>A hand without input.</summary>
public class NoneTrackedController : TrackedController
{
    protected override void OnCreated() { }
    /// <summary>
    /// Leaves out the base method's haptics Init, as OnCreated does, but keeps the tracking call
    /// that OnDisabled undoes.
    /// </summary>
    protected override void OnEnabled() => EnableTracking();
    public override void TriggerHapticPulse(float usDurationMicroSec) { }
    protected override bool GetButtonDetailedControllerIsReady(ControllerButton button, ButtonStates state, bool isTouch) => false;
    protected override float GetButtonDetailedRawControllerIsReady(ControllerButton button) => 0f;
}
