/*
 * Ties a subclass's SetColor to a ColorManager for as long as the component is enabled.
 */
namespace QuillfenVR;

/// <summary>Shows what colour is being mixed, or does something with it.</summary>
public abstract class ColorListener : Component
{
    [Authored] protected ColorManager colorManager;

    public abstract void SetColor(HSBColor color);

    protected override void OnEnabled()
    {
        if (colorManager == null) return;

        colorManager.OnColorChanged += SetColor;
        // Changes made while this was disabled went unheard, so the present colour is fetched at
        // once.
        SetColor(colorManager.HsbColor);
    }

    protected override void OnDisabled()
    {
        if (colorManager is not null) colorManager.OnColorChanged -= SetColor;
    }

    private void SetColor(ColorManager manager, HSBColor color) => SetColor(color);
}
