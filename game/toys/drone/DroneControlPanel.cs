using QuillfenVR;

/// <summary>Levers for a drone: how high, how fast ahead, and which way round. Its button works the claw.</summary>
public class DroneControlPanel : Component
{
    [Authored] private Drone drone;
    [Authored] private GrabbableSlider heightSlider;
    [Authored] private GrabbableHinge rotationHinge, movementHinge;
    [Authored] private PushableButton grappleButton;

    public event Action OnGrapple = delegate { };

    /// <summary>-1 to 1; below zero it flies backwards.</summary>
    public float MoveSpeed => (movementHinge.NormalizedAxisValue - 0.5f) * 2f;
    public float TurnSpeed => (rotationHinge.NormalizedAxisValue - 0.5f) * 2f;
    public float HeightRatio => heightSlider.NormalizedAxisValue;

    protected override void OnStarted() => drone.Init(this);
    protected override void OnEnabled() => grappleButton.OnButtonPushed += GrappleButton_OnButtonPushed;
    protected override void OnDisabled() => grappleButton.OnButtonPushed -= GrappleButton_OnButtonPushed;

    private void GrappleButton_OnButtonPushed(PushableButton button) => OnGrapple();
}
