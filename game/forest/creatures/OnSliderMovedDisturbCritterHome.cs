using QuillfenVR;

/// <summary>Whoever moves the slider startles what lives on it.</summary>
public class OnSliderMovedDisturbCritterHome : Component
{
    [Authored] private CritterHome home;
    [Authored] private GrabbableSlider slider;

    protected override void OnEnabled() => slider.OnAxisValueChanged += Disturb;
    protected override void OnDisabled() => slider.OnAxisValueChanged -= Disturb;

    // It also moves when it finds its place at the start.
    private void Disturb(LimitedIndirectGrabbableController moved)
    {
        if (moved.Grabbable.IsCurrInHand) home.HomeDisturbed();
    }
}
