using QuillfenVR;

// The dial chooses the wool, of which the balls, the needles' ends and the yarn between them are, too.
public partial class KnittingStationController
{
    private const float YarnAlpha = 0.7f;

    [Authored] private GrabbableHinge colorDial;
    [Authored] private ColorPalette knitColorPalette;

    /// <summary>The yarn's, as it shines; one for each colour of the palette.</summary>
    [Authored] private Color[] yarnHologramColors = [];
    [Authored] private Material coloredMaterial;
    [Authored] private MeshRenderer[] coloredRenderers = [];

    private Material ownColoredMaterial;

    private int ChosenIndex => Math.Max(colorDial.CurrentSnapIndex, 0);
    private Color ChosenColor => knitColorPalette.Colors[ChosenIndex];

    private void DyeStation()
    {
        ownColoredMaterial = new Material(coloredMaterial);
        foreach (var renderer in coloredRenderers) renderer.SharedMaterial = ownColoredMaterial;
        ShowColor();
    }

    private void ColorDial_OnSnapIndexSelected(GrabbableHinge dial, int index)
    {
        if (Item is { } item && item.TryGet(out KnitItem knit)) knit.SetKnitColor(ChosenColor);
        foreach (var material in replicaMats) material.SetColor(KnitColor, ChosenColor);
        ShowColor();
    }

    private void ShowColor()
    {
        ownColoredMaterial.SetColor(KnitColor, ChosenColor);
        needleContactEffect.Color = ChosenColor;
        var yarn = yarnHologramColors[ChosenIndex];
        knitLine.Color = new Color(yarn.r, yarn.g, yarn.b, YarnAlpha);
    }
}
