using QuillfenVR.HandTracking;
using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR;

/// <summary>A bare hand in place of a controller. It owns what is known of the hand, and has its processors find that out in each frame.</summary>
/// <remarks>Beside this: when a hand grabs and lets go (Grabbing), and how it throws (Throwing).</remarks>
public partial class HandTrackingController : Component
{
    [Authored] private HandController handController;

    // How the palm lies, as the cosine of an angle.
    [Authored] private float palmFacingHeadDotThreshold = -0.72f, palmBackpackStowDotThreshold = -0.4f, palmUpDotThreshold = 0.75f;

    private readonly List<HandTrackingProcessor> processors = new(8);
    private InputType inputType = InputType.Controllers;

    /// <summary>The player has laid the controller down, or taken it up again.</summary>
    public event Action ControllerTypeChanged = delegate { };
    public event Action TeleportConfirmed = delegate { };

    public HandController HandController => handController;
    public HandSide Side => handController.Handedness.ToHandSide();
    public TrackingState Tracking { get; } = new();
    public GrabInputState Grab { get; } = new();
    public VelocityInputState Velocity { get; } = new();

    public InputType InputType
    {
        get => inputType;
        set
        {
            if (value == inputType) return;

            inputType = value;
            ControllerTypeChanged();
        }
    }

    /// <summary>The hand is seen and drives the rig's hand.</summary>
    public bool IsUsingHand => inputType == InputType.Hands;
    public bool IsTracking => Tracking.Tracking.IsSo;
    public bool IsHighQualityHandTracking => Tracking.HighQuality.IsSo;
    public float GetGrabPercentage() => Grab.GrabPercentage;
    public float GetLowQualityTrackingSustainedTime() => Tracking.LowQuality.Seconds;
    public float GetHighQualityTrackingSustainedTime() => Tracking.HighQuality.Seconds;
    public float GetTimeSinceLastTracking() => Time.Now - Tracking.LastTrackingTime;

    // ---- gestures, as buttons ----
    public GestureButton Teleport, MouseClick, GrabBackpack;
    public bool IsTeleportConfirmed { get; private set; }
    public void CancelTeleportConfirmation() => IsTeleportConfirmed = false;

    internal void ConfirmTeleport()
    {
        IsTeleportConfirmed = true;
        TeleportConfirmed();
    }

    // ---- the palm ----
    private static Transform Eyes => QuillfenVRStorage.Instance.MasterHMDAndInputController.CameraTransform;
    public Vector3 GetPalmForward() => Hands.GetPalmForward(Side);
    public float PalmDotHead => Vector3.Dot(Eyes.Forward, GetPalmForward());
    public float PalmDotSky => Vector3.Dot(Vector3.Up, GetPalmForward());
    public bool IsPalmFacingPlayer => PalmDotHead < palmFacingHeadDotThreshold;
    public bool IsPalmUp => PalmDotSky >= palmUpDotThreshold;
    public bool IsPalmFacingBackpackStowRange => PalmDotHead < palmBackpackStowDotThreshold;

    // ---- processors ----
    public void AddProcessor(HandTrackingProcessor processor)
    {
        if (processors.Contains(processor)) return;

        processors.Add(processor);
        processors.Sort(static (a, b) => a.ExecutionOrder.CompareTo(b.ExecutionOrder));
    }

    public void RemoveProcessor(HandTrackingProcessor processor) => processors.Remove(processor);

    // Before the frame's physics, so that held things are never a frame late.
    protected override void OnEnabled() => World.Current.OnDevicesRead += Process;
    protected override void OnDisabled() => World.Current.OnDevicesRead -= Process;

    private void Process()
    {
        if (Time.Delta <= 0f) return;

        IsTeleportConfirmed = false;
        var type = inputType;
        for (int i = 0; i < processors.Count && type == inputType; i++)
            if (IsUsingHand || processors[i].RunsAlways) processors[i].UpdateProcessor();
    }
}

/// <summary>Finds out one thing about a bare hand, or does one thing with it, in each frame.</summary>
public abstract class HandTrackingProcessor : Component
{
    [Authored] protected HandTrackingController hand;

    /// <summary>Lower comes first.</summary>
    public abstract int ExecutionOrder { get; }

    /// <summary>Even while the player uses controllers.</summary>
    public virtual bool RunsAlways => false;

    public abstract void UpdateProcessor();

    protected override void OnEnabled() => hand.AddProcessor(this);
    protected override void OnDisabled() => hand.RemoveProcessor(this);
}
