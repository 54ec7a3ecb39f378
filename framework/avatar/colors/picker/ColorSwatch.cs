namespace QuillfenVR;

/// <summary>A spot of colour to begin with: a click on it takes that colour.</summary>
public class ColorSwatch : Component, ITakesClicks
{
    [Authored] private Color swatchColor;

    /// <summary>Takes the picked colour. Unless set, the manager above, or that of the group.</summary>
    [Authored] private ColorManager cm;
    [Authored] private Renderer swatchRenderer;

    private Collider surface;

    protected override void OnCreated()
    {
        surface = Get<Collider>();
        swatchRenderer.Material.Color = swatchColor;
    }

    protected override void OnEnabled() => HandPointer.Instance.Clicked += Click;

    protected override void OnDisabled() => HandPointer.Instance?.Clicked -= Click;

    private void Click(RayHit hit)
    {
        if (hit.Collider == surface) UpdateColor(swatchColor);
    }

    public void UpdateColor(Color color)
    {
        if (cm == null) cm = GetAbove<ColorManager>();
        if (cm == null && GetAbove<ColorSwatchManager>() is { } group) cm = group.ColorManager;
        if (cm != null) cm.SetColor(new(color));
        else
            Log.Error("Cannot update color from swatch because color manager is not set. "
                + "Please set the color manager or add a ColorSwatchManager component to the root object of this swatch's group.", this);
    }
}
