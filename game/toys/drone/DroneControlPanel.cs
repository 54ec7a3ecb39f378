using QuillfenVR;

/// <summary>Levers for a drone: how high, how fast ahead, and which way round. Its button works the claw.</summary>
public class DroneControlPanel : Component
{
    [Authored] private Drone drone;
    [Authored] private GrabbableSlider heightSlider;
    [Authored] private GrabbableHinge rotationHinge, movementHinge;
    [Authored] private PushableButton grappleButton;

    /// <summary>Flies it by these numbers in place of the levers, to try things out.</summary>
    [Authored] private bool overrideObjectInput;
    [Authored] private float height, turn, move;
    [Authored] private bool grapple; // one push

    public event Action OnGrapple = delegate { };

    /// <summary>-1 to 1; below zero it flies backwards.</summary>
    public float MoveSpeed => overrideObjectInput ? move : (movementHinge.NormalizedAxisValue - 0.5f) * 2f;
    public float TurnSpeed => overrideObjectInput ? turn : (rotationHinge.NormalizedAxisValue - 0.5f) * 2f;
    public float HeightRatio => overrideObjectInput ? height : heightSlider.NormalizedAxisValue;

    protected override void OnStarted() => drone.Init(this);
    protected override void OnEnabled() => grappleButton.OnButtonPushed += GrappleButton_OnButtonPushed;
    protected override void OnDisabled() => grappleButton.OnButtonPushed -= GrappleButton_OnButtonPushed;

    protected override void OnFrame()
    {
        if (!overrideObjectInput || !grapple) return;

        grapple = false;
        OnGrapple();
    }

    private void GrappleButton_OnButtonPushed(PushableButton button) => OnGrapple();
}
