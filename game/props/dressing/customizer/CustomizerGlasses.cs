/// <summary>Glasses, in the colour of their frames.</summary>
public class CustomizerGlasses : CustomizerGridPart
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Grid.SetPartColor(Avatar.CustomizationData.GlassesColorPalette.GlassesFrameColor);
    }
}
