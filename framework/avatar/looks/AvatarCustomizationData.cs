using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>One look of an avatar. What is left out stays as it is.</summary>
[SaveAndLoadSupportedClass]
public class AvatarCustomizationData
{
    [SaveAndLoad] public AvatarPartData BustPartDefinition, HairPartDefinition, BeardPartDefinition, GlassesPartDefinition;
    [SaveAndLoad] public AvatarColorPaletteData SkinColorPalette, HairColorPalette, HairColor2Palette, BeardColorPalette, VisorColorPalette, GlassesColorPalette, ShirtColorPalette;

    /// <summary>Combed to the other side.</summary>
    [SaveAndLoad] public bool HairFlipped;

    /// <summary>As it is now, whatever becomes of the avatar.</summary>
    public AvatarCustomizationData Copy() => (AvatarCustomizationData)MemberwiseClone();
}

/// <summary>A look made by a designer.</summary>
public class AvatarCustomization : Asset
{
    [Authored] private AvatarCustomizationData customizationData = new();
    public AvatarCustomizationData Data => customizationData;
}
