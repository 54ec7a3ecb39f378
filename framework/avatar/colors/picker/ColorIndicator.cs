namespace QuillfenVR;

/// <summary>Wears the colour that is being mixed.</summary>
public class ColorIndicator : ColorListener
{
    [Authored] private Renderer indicatorRenderer;

    public override void SetColor(HSBColor color) => indicatorRenderer.Material.Color = color.ToColor();
}
