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

    public event Action<PullRopeController> OnPulled = delegate { };

    protected override void OnCreated()
    {
        deployedPivotPos = pivot.LocalPosition;
        if (!startDeployed) pivot.LocalPosition += Vector3.Up * retractDistance;
    }

    protected override void OnStarted() => slider.Grabbable.Enabled = startDeployed;
    protected override void OnEnabled() => slider.OnSliderActivated += SliderActivated;
    protected override void OnDisabled() => slider.OnSliderActivated -= SliderActivated;

    private void SliderActivated(GrabbableSlider pulled) => OnPulled(this);

    public void Deploy()
    {
        StopRoutines();
        Start(Move(isDown: true));
    }

    public void Retract()
    {
        StopRoutines();
        slider.Grabbable.Enabled = false;
        Start(Move(isDown: false));
    }

    private IEnumerator Move(bool isDown)
    {
        yield return null;
        for (float progress = 0f; progress < 1f;)
        {
            progress = MathF.Min(progress + (Time.Delta / deployDuration), 1f);
            float height = isDown ? 1f - CommonCurves.Deceleration.Evaluate(progress) : CommonCurves.Acceleration.Evaluate(progress);
            pivot.LocalPosition = deployedPivotPos + (Vector3.Up * (height * retractDistance));
            yield return null;
        }
        slider.Grabbable.Enabled = isDown;
    }
}
