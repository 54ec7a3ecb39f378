using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>What covers body and arms, with a second colour for trimmings.</summary>
[CreateAssetPathDataLookup]
public class AvatarShirtColorPaletteData : AvatarColorPaletteData
{
    [Authored] private Color mainRimColor, mainAmbientColor, secondaryColor;

    /// <summary>What is printed on it, for each cut of clothes. Without a picture it stays plain.</summary>
    [Authored] private Texture[] shirtTextureInfos = [];

    public Color MainRimColor => mainRimColor;
    public Color MainAmbientColor => mainAmbientColor;
    public Color SecondaryColor => secondaryColor;
    public bool IsPrinted => shirtTextureInfos.Length > 0;

    /// <summary>Null for a cut that stays plain.</summary>
    public Texture GetPrint(int costumeIndex) => shirtTextureInfos.ElementAtOrDefault(costumeIndex);

    protected override void OnLoaded()
    {
        base.OnLoaded();
        MixMissing(ref mainRimColor, ref mainAmbientColor);
    }
}
