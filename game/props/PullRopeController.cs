using System.Collections;
using QuillfenVR;

/// <summary>A rope that hangs from above: whoever pulls it sets something off. It can be drawn up out of reach.</summary>
public class PullRopeController : Component
{
    [Authored] private float retractDistance = 1f, deployDuration = 2f;
    [Authored] private bool startDeployed = true;
    [Authored] private Transform pivot;
    [Authored] private GrabbableSlider slider;

    private Vector3 deployedPivotPos;
    private bool isDown;

    public event Action<PullRopeController> OnPulled = delegate { };

    protected override void OnCreated()
    {
        deployedPivotPos = pivot.LocalPosition;
        isDown = startDeployed;
        HangAt(isDown ? 0f : 1f);
    }

    protected override void OnStarted() => slider.Grabbable.Enabled = isDown;
    protected override void OnEnabled() => slider.OnSliderActivated += SliderActivated;

    protected override void OnDisabled()
    {
        slider.OnSliderActivated -= SliderActivated;
        Arrive();
    }

    private void SliderActivated(GrabbableSlider pulled)
    {
        if (!pulled.IsBeingRestored) OnPulled(this);
    }

    public void Deploy()
    {
        if (!isDown) slider.SetNormalizedAxisValue(1f, suppressSounds: true); // it was pulled down last time
        Go(isDown: true);
    }

    public void Retract()
    {
        slider.Grabbable.Enabled = false;
        Go(isDown: false);
    }

    private void Go(bool isDown)
    {
        if (isDown == this.isDown) return; // on its way there it would begin anew, and jump

        this.isDown = isDown;
        StopRoutines();
        if (IsActive) Start(Move());
        else Arrive();
    }

    private IEnumerator Move()
    {
        yield return null;
        yield return Wait.Over(deployDuration, way => HangAt(isDown ? 1f - CommonCurves.Deceleration.Evaluate(way) : CommonCurves.Acceleration.Evaluate(way)));
        Arrive();
    }

    private void Arrive()
    {
        HangAt(isDown ? 0f : 1f);
        slider.Grabbable.Enabled = isDown;
    }

    /// <param name="height">From 0, in reach, to 1.</param>
    private void HangAt(float height) => pivot.LocalPosition = deployedPivotPos + (Vector3.Up * (height * retractDistance));
}
