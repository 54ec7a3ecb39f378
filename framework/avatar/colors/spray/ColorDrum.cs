namespace QuillfenVR;

/// <summary>A wheel of colours. The one that comes to rest at the top is chosen.</summary>
public class ColorDrum : ColorPickerBase
{
    [Authored] private GrabbableSpinner wheel;

    /// <summary>The colours in the order of the wheel's segments.</summary>
    [Authored] private Color[] swatches = [];

    protected override void OnEnabled()
    {
        wheel.OnBeginSnap += Wheel_OnBeginSnap;
        Wheel_OnBeginSnap(0f);
    }

    protected override void OnDisabled() => wheel.OnBeginSnap -= Wheel_OnBeginSnap;

    private void Wheel_OnBeginSnap(float angle)
    {
        int segment = wheel.GetSnappedSegment();
        if (MathUtils.IsIndexInRange(swatches, segment)) selectedColor = swatches[segment];
    }
}
