using QuillfenVR;

namespace Experimental;

/// <summary>Yes in the upper half of its way, no in the lower.</summary>
public class BoolSlider : AxisReader
{
    [Authored] private GrabbableSlider slider;

    public event Action<bool> OnValueChanged;

    public bool Value { get; private set; }

    protected override LimitedIndirectGrabbableController Control => slider;

    protected override void UpdateValue()
    {
        Value = slider.NormalizedAxisValue >= 0.5f;
        Write(Value ? "Yes" : "No");
        OnValueChanged?.Invoke(Value);
    }
}
