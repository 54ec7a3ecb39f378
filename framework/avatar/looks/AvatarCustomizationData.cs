/*
 * Holds the parts and palettes that make up one look, with null for a slot that is left out.
 * PaletteOf and SetPalette let callers reach a palette by its ColorableAvatarPart instead of by
 * field, and IsLike uses PaletteOf to compare two looks colour by colour. The fields refer to
 * shared assets, so Copy gives a look whose slots can be changed on their own, while a change
 * inside a palette shows in both.
 */
using QuillfenVR.Saving;
using static QuillfenVR.PlayerAvatarController;

namespace QuillfenVR;

/// <summary>One look of an avatar. What is left out stays as it is.</summary>
[SaveAndLoadSupportedClass]
public class AvatarCustomizationData
{
    [SaveAndLoad] public AvatarPartData BustPartDefinition, HairPartDefinition, BeardPartDefinition, GlassesPartDefinition;
    [SaveAndLoad] public AvatarSkinColorPaletteData SkinColorPalette;
    [SaveAndLoad] public AvatarHairColorPaletteData HairColorPalette, HairColor2Palette, BeardColorPalette;
    [SaveAndLoad] public AvatarVisorColorPaletteData VisorColorPalette, GlassesColorPalette;
    [SaveAndLoad] public AvatarShirtColorPaletteData ShirtColorPalette;

    /// <summary>Combed to the other side.</summary>
    [SaveAndLoad] public bool HairFlipped;

    /// <summary>As it is now, whatever becomes of the avatar.</summary>
    public AvatarCustomizationData Copy() => (AvatarCustomizationData)MemberwiseClone();

    /// <summary>
    /// Parts are compared as a tuple, slot by slot, and two empty slots count as equal. The
    /// palettes are then walked by the values of the enum and the walk ends at the first
    /// difference. The other look must not be null.
    /// </summary>
    public bool IsLike(AvatarCustomizationData other) =>
        (BustPartDefinition, HairPartDefinition, BeardPartDefinition, GlassesPartDefinition)
            == (other.BustPartDefinition, other.HairPartDefinition, other.BeardPartDefinition, other.GlassesPartDefinition)
        && Array.TrueForAll(Enum.GetValues<ColorableAvatarPart>(), part => PaletteOf(part) == other.PaletteOf(part));

    /// <summary>
    /// Looks through the four slots whatever place the part is meant for. Null matches as soon as
    /// one slot is empty.
    /// </summary>
    public bool Wears(AvatarPartData part) =>
        part == BustPartDefinition
        || part == HairPartDefinition
        || part == BeardPartDefinition
        || part == GlassesPartDefinition;

    /// <summary>
    /// Has to keep the same pairs as SetPalette, or a palette would be stored in one field and read
    /// from another. A value without a case of its own ends at the visor in both.
    /// </summary>
    public AvatarColorPaletteData PaletteOf(ColorableAvatarPart part) => part switch
    {
        ColorableAvatarPart.Skin => SkinColorPalette,
        ColorableAvatarPart.Hair => HairColorPalette,
        ColorableAvatarPart.Hair2 => HairColor2Palette,
        ColorableAvatarPart.Beard => BeardColorPalette,
        ColorableAvatarPart.Shirt => ShirtColorPalette,
        ColorableAvatarPart.Glasses => GlassesColorPalette,
        _ => VisorColorPalette,
    };

    /// <summary>A palette of the wrong kind leaves the part without one.</summary>
    public void SetPalette(ColorableAvatarPart part, AvatarColorPaletteData palette)
    {
        // The casts with "as" give null instead of throwing. A shirt palette set for Hair
        // therefore empties HairColorPalette, whereas a hair palette fits Hair, Hair2 and Beard
        // alike.
        switch (part)
        {
            case ColorableAvatarPart.Skin: SkinColorPalette = palette as AvatarSkinColorPaletteData; break;
            case ColorableAvatarPart.Hair: HairColorPalette = palette as AvatarHairColorPaletteData; break;
            case ColorableAvatarPart.Hair2: HairColor2Palette = palette as AvatarHairColorPaletteData; break;
            case ColorableAvatarPart.Beard: BeardColorPalette = palette as AvatarHairColorPaletteData; break;
            case ColorableAvatarPart.Shirt: ShirtColorPalette = palette as AvatarShirtColorPaletteData; break;
            case ColorableAvatarPart.Glasses: GlassesColorPalette = palette as AvatarVisorColorPaletteData; break;
            default: VisorColorPalette = palette as AvatarVisorColorPaletteData; break;
        }
    }

    public override string ToString() =>
        $"AvatarCustomizationData: \nBustPart: {ObjName(BustPartDefinition)}\nHairPart: {ObjName(HairPartDefinition)}"
        + $"\nBeardPart: {ObjName(BeardPartDefinition)}\nGlassesPart: {ObjName(GlassesPartDefinition)}"
        + $"\nGlassesColor: {ObjName(GlassesColorPalette)}\nSkinColor: {ObjName(SkinColorPalette)}"
        + $"\nHairColor: {ObjName(HairColorPalette)}\nHairColor2: {ObjName(HairColor2Palette)}"
        + $"\nBeardColor: {ObjName(BeardColorPalette)}\nVisorColor: {ObjName(VisorColorPalette)}\nShirtColor: {ObjName(ShirtColorPalette)}\nHairFlipped: {HairFlipped}\n";

    /// <summary>
    /// Lets ToString print a look with empty slots without failing on a missing name.
    /// </summary>
    public static string ObjName(Asset asset) => asset == null ? "null" : asset.Name;
}
