/*
 * Maps drags to saturation along x and brightness along y, and follows the manager in return, with
 * the background showing the hue.
 */
namespace QuillfenVR;

/// <summary>A field of all shades of a hue: pale to full, and dark to bright.</summary>
public class ColorSaturationBrightnessPicker : ColorListener
{
    [Authored] private Renderer pickerBackground;
    [Authored] private Draggable draggable;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        draggable.OnDrag += Drag;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        draggable.OnDrag -= Drag;
    }

    private void Drag(Draggable control, Vector2 value) => colorManager.SetSaturationBrightness(value.x, value.y);

    public override void SetColor(HSBColor color)
    {
        SetHue(color.h);
        draggable.SetDragPoint(new(color.s, color.b));
    }

    /// <summary>
    /// Full saturation and brightness show the pure hue, whatever shade is being mixed. It only
    /// paints the background; the manager's hue is left alone.
    /// </summary>
    public void SetHue(float hue) => pickerBackground.Material.Color = new HSBColor(hue, 1f, 1f).ToColor();
}
