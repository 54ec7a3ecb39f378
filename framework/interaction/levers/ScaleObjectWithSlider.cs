namespace QuillfenVR;

/// <summary>Grows and shrinks an object by how far a slider is out.</summary>
public class ScaleObjectWithSlider : Component
{
    [Authored] private GrabbableSlider slider;
    [Authored] private Transform scaleTransform;
    [Authored] private Vector3 lowerLockedScale = Vector3.One, upperLockedScale = Vector3.One;

    // The value changes with each lock as well.
    protected override void OnEnabled() => slider.OnAxisValueChanged += Slider_OnAxisValueChanged;
    protected override void OnDisabled() => slider.OnAxisValueChanged -= Slider_OnAxisValueChanged;

    private void Slider_OnAxisValueChanged(LimitedIndirectGrabbableController slider) => ForceUpdateScale();

    public void ForceUpdateScale() => scaleTransform.LocalScale = Vector3.Lerp(lowerLockedScale, upperLockedScale, slider.NormalizedAxisValue);
}
