/*
 * Ties one hand of the rig to its side, its input source, its form and the other hand. It starts
 * on the hardware's controller with the embedded form, if there is one, and with its side unknown
 * until SetHandedness is called. Changes of side or partner are announced by events, which carry
 * no past state: a late subscriber reads the current value itself, as HandFingers and HandFollower
 * do. Debug mode swaps the input source, so readers should ask TrackedController again rather than
 * keep it.
 */
namespace QuillfenVR;

/// <summary>
/// GetOpposite calculates with these numbers: Left is 0 and Right is 1.
/// </summary>
public enum Handedness { Unknown = -1, Left, Right }

public static class HandednessUtils
{
    public const string LEFT_HAND = "Left", RIGHT_HAND = "Right", UNKNOWN_HAND = "Unknown";

    public static string GetStringNameOfHand(Handedness hand) => hand switch
    {
        Handedness.Left => LEFT_HAND,
        Handedness.Right => RIGHT_HAND,
        _ => UNKNOWN_HAND,
    };

    /// <summary>
    /// 1 - 0 turns Left into Right, and 1 - 1 turns Right into Left. Unknown is kept apart, as 1 -
    /// (-1) would give 2, which names no hand.
    /// </summary>
    public static Handedness GetOpposite(Handedness hand) => hand == Handedness.Unknown ? Handedness.Unknown : 1 - hand;
}

/// <summary>One hand of the rig: its side, its controller, and the other hand.</summary>
public class HandController : Component
{
    [Authored] private TrackedController trackedController;
    [Authored] private InteractionHandController interactionHandController;
    [Authored] private HandTrackingController handTrackingController;

    /// <summary>The shape that the hand has from the start.</summary>
    [Authored] private HandFormController embeddedHandForm;

    /// <summary>
    /// Its type is the only record of debug mode: DebugModeEnabled looks at nothing else.
    /// </summary>
    private TrackedController currentTrackedController;
    private Debug_TrackedInputController debugTrackedController;

    public event Action<Handedness> OnHandednessChange;
    public event Action<HandController> OnOtherHandChange;

    public HandController OtherHand { get; private set; }
    public InteractionHandController InteractionHandController => interactionHandController;
    public HandTrackingController HandTrackingController => handTrackingController;
    public HandFormController CurrentHandForm { get; private set; }
    public Transform TrackedTransform { get; private set; }
    public Handedness Handedness { get; private set; } = Handedness.Unknown;

    /// <summary>What the hand's input is read from: the hardware's controller, or a simulated one.</summary>
    public TrackedController TrackedController => currentTrackedController;
    public TrackedController GetHardwareTrackedController() => trackedController;
    public Debug_TrackedInputController GetDebugTrackedController() => debugTrackedController;

    protected override void OnCreated()
    {
        TrackedTransform = Transform;
        currentTrackedController = trackedController;
        if (embeddedHandForm != null) SetHandForm(embeddedHandForm);
    }

    /// <summary>
    /// The old form is disconnected while it is still the current one, and the new one is already
    /// current when it connects. Null leaves the hand without a form.
    /// </summary>
    public void SetHandForm(HandFormController form)
    {
        if (ReferenceEquals(form, CurrentHandForm)) return;

        if (CurrentHandForm != null) CurrentHandForm._DisconnectFromHand();
        CurrentHandForm = form;
        if (form != null) form._ConnectToHand(this);
    }

    /// <summary>
    /// Unlike the other setters it doesn't compare first, so listeners run even if the side stays
    /// the same. They can already read the new side from the hand.
    /// </summary>
    public void SetHandedness(Handedness hand)
    {
        SceneObject.Name = "Hand" + HandednessUtils.GetStringNameOfHand(hand);
        Handedness = hand;
        OnHandednessChange?.Invoke(hand);
    }

    /// <summary>
    /// Links one way only: for a pair, call it on both hands.
    /// </summary>
    public void SetOtherHandPointer(HandController other)
    {
        if (ReferenceEquals(other, OtherHand)) return;

        OtherHand = other;
        OnOtherHandChange?.Invoke(other);
    }

    public bool IsUsingHandTracking() => handTrackingController != null && handTrackingController.IsUsingHand;

    public bool IsUsingHandTracking(out HandTrackingController controller)
    {
        controller = IsUsingHandTracking() ? handTrackingController : null;
        return controller is not null;
    }

    /// <summary>The hand is moved and closed by code instead of hardware.</summary>
    public bool DebugModeEnabled
    {
        get => currentTrackedController is Debug_TrackedInputController;
        set
        {
            // Without this, enabling twice would add a second simulated controller.
            if (value == DebugModeEnabled) return;

            if (value) EnableDebugMode();
            else DisableDebugMode();
        }
    }

    private void EnableDebugMode()
    {
        // The object may be inactive, as it is left when debug mode ends without ready hardware.
        SceneObject.SetActive(true);
        trackedController.Enabled = false;
        debugTrackedController = trackedController.Add<Debug_TrackedInputController>();
        SetMoverEnabled(false);
        currentTrackedController = debugTrackedController;
    }

    private void DisableDebugMode()
    {
        if (!trackedController.IsControllerReady()) SceneObject.SetActive(false);
        debugTrackedController.Enabled = false;
        Destroy(debugTrackedController);
        SetMoverEnabled(true);
        trackedController.Enabled = true;
        currentTrackedController = trackedController;
    }

    private void SetMoverEnabled(bool enabled)
    {
        if (TryGet(out TrackedRigidbodyMover mover)) mover.Enabled = enabled;
    }
}
