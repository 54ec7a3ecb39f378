/*
 * Keeps the mixed colour as hue, saturation and brightness, and derives primaryColor from it.
 * Every setter ends in ApplyColor, which updates primaryColor before it raises OnColorChanged, so
 * listeners can read either form.
 */
namespace QuillfenVR;

/// <summary>Holds a colour that is being mixed, and tells everybody when it changes.</summary>
public class ColorManager : Component
{
    [Authored] private Color primaryColor = Color.White;
    [Authored] private bool setColorOnStart = true;

    /// <summary>
    /// The hue lives here because black has none to give back: an HSBColor made from black has hue
    /// 0, while dragging the brightness to 0 here leaves h as it was.
    /// </summary>
    private HSBColor hsbColor;

    public event Action<ColorManager, HSBColor> OnColorChanged = delegate { };

    public Color PrimaryColor => primaryColor;
    public HSBColor HsbColor => hsbColor;

    protected override void OnCreated() => hsbColor = new(primaryColor);

    protected override void OnStarted()
    {
        if (setColorOnStart) ApplyColor();
    }

    public void SetColor(HSBColor color)
    {
        hsbColor = color;
        ApplyColor();
    }

    public void SetHue(float hue) => SetColor(hsbColor with { h = hue });
    public void SetSaturationBrightness(float saturation, float brightness) => SetColor(hsbColor with { s = saturation, b = brightness });

    public void ApplyColor()
    {
        primaryColor = hsbColor.ToColor();
        OnColorChanged(this, hsbColor);
    }
}
