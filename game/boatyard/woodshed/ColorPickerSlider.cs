/*
 * Turns the place of a slider into a fully bright colour, paints the renderers with it and tells
 * the listeners. Enabling and each move of the slider lead to Apply, which acts only when the hue
 * differs from PreviousHue.
 */
using QuillfenVR;

/// <summary>Slides through all the colours of the rainbow.</summary>
public class ColorPickerSlider : Component
{
    [Authored] private GrabbableSlider hueSlider;

    /// <summary>They show what is picked.</summary>
    [Authored] private Renderer[] optionalRenderersToUpdate = [];

    public event Action<Color> OnColorUpdate;

    /// <summary>The chosen hue, from 0 to 1; -1 without a slider.</summary>
    public float CurrentHue => hueSlider == null ? -1f : hueSlider.NormalizedAxisValue;
    /// <summary>
    /// Starts outside the range of hues, so that the first Apply with a slider gets through.
    /// </summary>
    public float PreviousHue { get; private set; } = -1f;
    public Color GetCurrentColor => hueSlider == null ? Color.Clear : Color.FromHsv(Maths.Clamp01(CurrentHue), 1f, 1f);

    protected override void OnEnabled()
    {
        // Catches up with a slider that moved while nobody listened; with the same hue as before,
        // no event goes out.
        Apply();
        if (hueSlider != null) hueSlider.OnAxisValueChanged += Slider_OnAxisValueChanged;
    }

    protected override void OnDisabled()
    {
        if (hueSlider is not null) hueSlider.OnAxisValueChanged -= Slider_OnAxisValueChanged;
    }

    private void Slider_OnAxisValueChanged(LimitedIndirectGrabbableController slider) => Apply();

    private void Apply()
    {
        if (hueSlider == null || CurrentHue == PreviousHue) return;

        PreviousHue = CurrentHue;
        var color = GetCurrentColor;
        foreach (var renderer in optionalRenderersToUpdate) renderer.Material.Color = color;
        OnColorUpdate?.Invoke(color);
    }
}
