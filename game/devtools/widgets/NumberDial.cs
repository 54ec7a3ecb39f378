/*
 * Turns the hinge's normalized position into a number between two bounds, then shows and announces
 * it; the base class asks for this on each move and once shortly after enabling.
 */
using System.Globalization;
using QuillfenVR;

namespace Experimental;

/// <summary>A number between two others, set by turning.</summary>
public class NumberDial : AxisReader
{
    [Authored] private GrabbableHinge hinge;
    [Authored] private float minValue, maxValue = 1f;
    [Authored] private bool roundNumbers;

    public event Action<float> OnValueChanged;

    public float Value { get; private set; }

    protected override LimitedIndirectGrabbableController Control => hinge;

    /// <param name="normalizedValue">0 for the smallest, 1 for the largest.</param>
    public void SetValue(float normalizedValue) => hinge.SetNormalizedAxisValue(normalizedValue);

    protected override void UpdateValue()
    {
        float value = Maths.Lerp(minValue, maxValue, Maths.Clamp01(hinge.NormalizedAxisValue));
        // Between 10 and 20, a position of 0.25 gives 12.5, which rounds to 12, as MathF.Round
        // takes halves to the even neighbour.
        Value = roundNumbers ? MathF.Round(value) : value;
        Write(Value.ToString("0.####", CultureInfo.InvariantCulture));
        OnValueChanged?.Invoke(Value);
    }
}
