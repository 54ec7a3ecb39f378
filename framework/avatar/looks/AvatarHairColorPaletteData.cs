/*
 * Keeps the colours of one kind of hair; on loading, MixMissing derives the rim and ambient shades
 * from the main colour where their alpha is zero, while the colour of the tips stays as authored.
 */
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Hair of the head, brows, beard.</summary>
[CreateAssetPathDataLookup]
public class AvatarHairColorPaletteData : AvatarColorPaletteData
{
    [Authored] private Color mainRimColor, mainAmbientColor;

    /// <summary>The colour of the tips.</summary>
    [Authored] private Color secondaryColor;

    public Color MainRimColor => mainRimColor;
    public Color MainAmbientColor => mainAmbientColor;
    public Color SecondaryColor => secondaryColor;

    protected override void OnLoaded()
    {
        base.OnLoaded();
        MixMissing(ref mainRimColor, ref mainAmbientColor);
    }
}
