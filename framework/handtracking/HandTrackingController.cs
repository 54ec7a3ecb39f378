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
    private readonly Dictionary<Type, object> states = new(8);
    private readonly InputTypeState inputType;

    public HandTrackingController()
    {
        (inputType, Tracking, Grab, Velocity) = (Make<InputTypeState>(), Make<TrackingState>(), Make<GrabInputState>(), Make<VelocityInputState>());
        (Teleport, MouseClick, GrabBackpack, Place) = (Make<TeleportInputState>(), Make<MouseInputState>(), Make<BackpackInputState>(), Make<TransformState>());
        inputType.TypeChanged += _ => ControllerTypeChanged();
        Teleport.TeleportConfirmed += () => TeleportConfirmed();
    }

    /// <summary>The player has laid the controller down, or taken it up again.</summary>
    public event Action ControllerTypeChanged = delegate { };
    public event Action TeleportConfirmed = delegate { };

    public HandController HandController => handController;
    public HandSide Side => handController.Handedness.ToHandSide();

    // ---- what is known of the hand ----
    public TrackingState Tracking { get; }
    public GrabInputState Grab { get; }
    public VelocityInputState Velocity { get; }
    public TransformState Place { get; }
    public InputType InputType { get => inputType.CurrentInputType; set => inputType.CurrentInputType = value; }

    private T Make<T>() where T : class, new()
    {
        var state = new T();
        states.Add(typeof(T), state);
        return state;
    }

    /// <summary>By its kind; null for kinds that a hand doesn't have.</summary>
    public T GetState<T>() where T : class => states.GetValueOrDefault(typeof(T)) as T;

    /// <summary>The hand is seen and drives the rig's hand.</summary>
    public bool IsUsingHand => inputType.IsUsingHand;
    public bool IsTracking => Tracking.Tracking.IsSo;
    public bool IsHighQualityHandTracking => Tracking.HighQuality.IsSo;
    public float GetGrabPercentage() => Grab.GrabPercentage;
    public float GetLowQualityTrackingSustainedTime() => Tracking.LowQuality.Seconds;
    public float GetHighQualityTrackingSustainedTime() => Tracking.HighQuality.Seconds;
    public float GetTimeSinceLastTracking() => Time.Now - Tracking.LastTrackingTime;

    // ---- gestures, as buttons ----
    public TeleportInputState Teleport { get; }
    public MouseInputState MouseClick { get; }
    public BackpackInputState GrabBackpack { get; }
    public bool IsTeleportConfirmed => Teleport.IsTeleportConfirmed;
    public void CancelTeleportConfirmation() => Teleport.IsTeleportConfirmed = false;

    // ---- the palm ----
    private static Transform Eyes => Rig.CameraTransform;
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

        CancelTeleportConfirmation();
        var type = InputType;
        for (int i = 0; i < processors.Count && type == InputType; i++)
            if (IsUsingHand || processors[i].RunsAlways) processors[i].UpdateProcessor();
    }
}
