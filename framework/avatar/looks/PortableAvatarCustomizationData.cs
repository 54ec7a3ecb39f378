/*
 * Turns a look into text and back. From replaces assets by their resource paths and ToJson writes
 * these out; FromJson reads them, and ToAvatarCustomizationData loads the assets again. The text
 * holds no colours or models itself, so the reader needs the same assets under the same paths.
 */
using System.Text.Json;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>A look that names its parts by their paths, to be passed on as text.</summary>
public struct PortableAvatarCustomizationData
{
    /// <summary>
    /// The serializer skips public fields unless told otherwise. Without this option ToJson would
    /// write an empty object and FromJson would leave the fields at their defaults.
    /// </summary>
    private static readonly JsonSerializerOptions Fields = new() { IncludeFields = true };

    /// <summary>
    /// These names are the keys in the text. Renaming a field makes text that was passed on earlier
    /// lose that entry, which is then read as null.
    /// </summary>
    public string bustPartResourcesPath, hairPartResourcesPath, beardPartResourcesPath, glassesPartResourcesPath;
    public string skinPaletteResourcesPath, hairPaletteResourcesPath, hair2PaletteResourcesPath, beardPaletteResourcesPath, visorPaletteResourcesPath, shirtPaletteResourcesPath;
    public bool hairFlipped;

    public static PortableAvatarCustomizationData From(AvatarCustomizationData look) => new()
    {
        bustPartResourcesPath = PathOf(look.BustPartDefinition),
        hairPartResourcesPath = PathOf(look.HairPartDefinition),
        beardPartResourcesPath = PathOf(look.BeardPartDefinition),
        glassesPartResourcesPath = PathOf(look.GlassesPartDefinition),
        skinPaletteResourcesPath = PathOf(look.SkinColorPalette),
        hairPaletteResourcesPath = PathOf(look.HairColorPalette),
        hair2PaletteResourcesPath = PathOf(look.HairColor2Palette),
        beardPaletteResourcesPath = PathOf(look.BeardColorPalette),
        visorPaletteResourcesPath = PathOf(look.VisorColorPalette),
        shirtPaletteResourcesPath = PathOf(look.ShirtColorPalette),
        hairFlipped = look.HairFlipped,
    };

    /// <summary>
    /// Asks with the asset's runtime type, since the path is looked up by name and type together.
    /// An empty slot gives null, which Load turns back into an empty slot.
    /// </summary>
    private static string PathOf(Asset asset) => asset == null ? null : SerializationHelper.GetResourcesPathOfAssetFromName(asset.Name, asset.GetType());

    public readonly string ToJson() => JsonSerializer.Serialize(this, Fields);
    /// <summary>
    /// A key that the text lacks leaves its field null or false, while malformed text throws a
    /// JsonException. Paths are not looked up until ToAvatarCustomizationData.
    /// </summary>
    public static PortableAvatarCustomizationData FromJson(string json) => JsonSerializer.Deserialize<PortableAvatarCustomizationData>(json, Fields);

    /// <summary>What a path doesn't name is left out.</summary>
    public readonly AvatarCustomizationData ToAvatarCustomizationData() => new()
    {
        BustPartDefinition = Load<AvatarPartData>(bustPartResourcesPath),
        HairPartDefinition = Load<AvatarPartData>(hairPartResourcesPath),
        BeardPartDefinition = Load<AvatarPartData>(beardPartResourcesPath),
        GlassesPartDefinition = Load<AvatarPartData>(glassesPartResourcesPath),
        SkinColorPalette = Load<AvatarSkinColorPaletteData>(skinPaletteResourcesPath),
        HairColorPalette = Load<AvatarHairColorPaletteData>(hairPaletteResourcesPath),
        HairColor2Palette = Load<AvatarHairColorPaletteData>(hair2PaletteResourcesPath),
        BeardColorPalette = Load<AvatarHairColorPaletteData>(beardPaletteResourcesPath),
        VisorColorPalette = Load<AvatarVisorColorPaletteData>(visorPaletteResourcesPath),
        ShirtColorPalette = Load<AvatarShirtColorPaletteData>(shirtPaletteResourcesPath),
        HairFlipped = hairFlipped,
    };

    /// <summary>
    /// Null and empty paths are answered here and don't reach the asset loader.
    /// </summary>
    private static T Load<T>(string path) where T : Asset => string.IsNullOrEmpty(path) ? null : Assets.Load<T>(path);
}
