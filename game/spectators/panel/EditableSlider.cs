/*
 * Couples a slider with a text field, and the slider holds the value. Typed text goes to the
 * slider, whose change event writes the number into the field, unless that has the focus, and
 * raises Changed.
 */
using System.Globalization;

namespace UI;

/// <summary>A slider whose number can also be typed.</summary>
public class EditableSlider : Component
{
    // Set in the template.
    [Authored] private Slider slider;
    [Authored] private TextField inputField;

    public event Action<float> Changed;

    public float Value
    {
        get => slider.Value;
        set
        {
            if (slider.Value == value) return;

            slider.Value = value;
            // Needed besides Slid, which leaves a focused field alone and isn't listening while
            // this is disabled.
            Write(value);
        }
    }

    protected override void OnEnabled()
    {
        slider.OnChanged += Slid;
        inputField.OnChanged += Typed;
        if (TextField.Focused != inputField) Write(slider.Value);
    }

    protected override void OnDisabled()
    {
        slider.OnChanged -= Slid;
        inputField.OnChanged -= Typed;
    }

    private void Slid(float value)
    {
        if (TextField.Focused != inputField) Write(value); // or "0." would turn into "0" under the hand that writes
        Changed?.Invoke(value);
    }

    private void Typed(string text)
    {
        // "1,5" counts as 1.5, and text that is no number leaves the slider as it was.
        if (float.TryParse(text.Replace(',', '.'), NumberStyles.Float, CultureInfo.InvariantCulture, out float value)) slider.Value = value;
    }

    private void Write(float value) => inputField.Value = value.ToString("0.##", CultureInfo.InvariantCulture);
}
