using QuillfenVR;

/// <summary>Starts a slider somewhere else than at its end.</summary>
public class SetSliderOffsetOnStart : Component
{
    [Authored] private GrabbableSlider slider;

    /// <summary>Metres along its axis.</summary>
    [Authored] private float offsetAmount;

    protected override void OnStarted() =>
        slider.SetNormalizedAxisValue(Maths.InverseLerp(slider.LowerLimit, slider.UpperLimit, offsetAmount), suppressSounds: true);
}
