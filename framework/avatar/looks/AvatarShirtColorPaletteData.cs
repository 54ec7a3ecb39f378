using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>What covers body and arms, with a second colour for trimmings.</summary>
[CreateAssetPathDataLookup]
public class AvatarShirtColorPaletteData : AvatarColorPaletteData
{
    [Authored] private Color mainRimColor, mainAmbientColor, secondaryColor;

    public Color MainRimColor => mainRimColor;
    public Color MainAmbientColor => mainAmbientColor;
    public Color SecondaryColor => secondaryColor;

    protected override void OnLoaded()
    {
        base.OnLoaded();
        MixMissing(ref mainRimColor, ref mainAmbientColor);
    }
}
