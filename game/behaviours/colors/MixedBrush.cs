using QuillfenVR;

/// <summary>A brush that paints in the colour that is being mixed.</summary>
public class MixedBrush : ColorListener
{
    [Authored] private ColorPickerItem brush;

    public override void SetColor(HSBColor color) => brush.SetColor(color.ToColor());
}
