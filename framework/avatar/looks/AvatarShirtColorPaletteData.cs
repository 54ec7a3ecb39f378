using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>What is printed on a shirt, in its second colour.</summary>
public enum ShirtPattern { Plain, Stripes, Dots }

/// <summary>What covers body and arms, with a second colour for trimmings.</summary>
[CreateAssetPathDataLookup]
public class AvatarShirtColorPaletteData : AvatarColorPaletteData
{
    [Authored] private Color mainRimColor, mainAmbientColor, secondaryColor;
    [Authored] private ShirtPattern pattern;

    public Color MainRimColor => mainRimColor;
    public Color MainAmbientColor => mainAmbientColor;
    public Color SecondaryColor => secondaryColor;
    public ShirtPattern Pattern => pattern;

    protected override void OnLoaded()
    {
        base.OnLoaded();
        MixMissing(ref mainRimColor, ref mainAmbientColor);
    }
}
