namespace QuillfenVR;

/// <summary>A spot of colour to begin with: a click on it takes that colour.</summary>
public class ColorSwatch : Component
{
    [Authored] private Color swatchColor;

    /// <summary>Unless told, the one above.</summary>
    [Authored] private ColorManager cm;
    [Authored] private Renderer swatchRenderer;

    private Collider surface;

    protected override void OnCreated()
    {
        surface = Get<Collider>();
        if (cm == null) cm = GetAbove<ColorManager>();
        swatchRenderer.Material.Color = swatchColor;
    }

    protected override void OnEnabled() => HandPointer.Instance.Clicked += Click;

    protected override void OnDisabled()
    {
        if (HandPointer.Instance) HandPointer.Instance.Clicked -= Click;
    }

    private void Click(RayHit hit)
    {
        if (hit.Collider == surface) UpdateColor(swatchColor);
    }

    public void UpdateColor(Color color) => cm.SetColor(new(color));
}
