using System.Collections;
using QuillfenVR;

namespace Experimental;

/// <summary>From here to there: two sliders on one rail, which don't pass each other.</summary>
public class RangeSlider : Component
{
    private const float Hair = 0.0001f;

    [Authored] private GrabbableSlider rangeLower, rangeUpper;

    /// <summary>The bar between them, a metre long along z.</summary>
    [Authored] private Transform centerScaler;

    /// <summary>With both ends, from 0 to 1.</summary>
    public event Action<float, float> OnValueChanged;

    public float LowerAmount => Maths.Clamp01(rangeLower.NormalizedAxisValue);
    public float UpperAmount => Maths.Clamp01(rangeUpper.NormalizedAxisValue);

    protected override void OnEnabled()
    {
        rangeLower.OnAxisValueChanged += LowerMoved;
        rangeUpper.OnAxisValueChanged += UpperMoved;
        Start(ReadOnceSettled());
    }

    protected override void OnDisabled()
    {
        rangeLower.OnAxisValueChanged -= LowerMoved;
        rangeUpper.OnAxisValueChanged -= UpperMoved;
    }

    private IEnumerator ReadOnceSettled()
    {
        yield return null;
        yield return null;
        UpdateCenterGraphic();
    }

    private void LowerMoved(LimitedIndirectGrabbableController moved) => Moved(rangeLower);
    private void UpperMoved(LimitedIndirectGrabbableController moved) => Moved(rangeUpper);

    private void Moved(GrabbableSlider slider)
    {
        // It may come to rest a rounding beyond the other.
        if (LowerAmount <= UpperAmount + Hair) UpdateCenterGraphic();
        else slider.SetNormalizedAxisValue(slider == rangeLower ? UpperAmount : LowerAmount);
    }

    private void UpdateCenterGraphic()
    {
        var (from, to) = (rangeLower.Transform.Position, rangeUpper.Transform.Position);
        centerScaler.Position = (from + to) * 0.5f;
        centerScaler.LocalScale = MathUtils.SetZ(centerScaler.LocalScale, Vector3.Distance(from, to));
        OnValueChanged?.Invoke(LowerAmount, UpperAmount);
    }
}
