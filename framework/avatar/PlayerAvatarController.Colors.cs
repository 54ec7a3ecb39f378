namespace QuillfenVR;

// The colours of skin, hair, clothes and eyes.
public partial class PlayerAvatarController
{
    public enum ColorableAvatarPart { Skin = 0, Hair = 1, Shirt = 2, Beard = 5, Visor = 6, Hair2 = 7, Glasses = 8 }

    [Authored] private AvatarHeadColorer headColorer;
    [Authored] private AvatarVisorColorer visorColorer;

    /// <summary>Sleeves go with the shirt.</summary>
    [Authored] private AvatarBustColorer sleeveColorer;

    /// <summary>Brows go with the hair, whatever haircut it is.</summary>
    [Authored] private AvatarHairColorer browColorer;

    /// <summary>For what belongs to the player's look elsewhere, with the seconds that the change takes.</summary>
    public event Action<AvatarColorPaletteData, ColorableAvatarPart, float> ColorChanged = delegate { };

    public AvatarHairColorer HairColorer => ColorerIn<AvatarHairColorer>(hairTransformParent);

    /// <summary>What an open collar shows, if the avatar wears one.</summary>
    public Renderer BareSkin => ColorerIn<AvatarBustColorer>(bustTransformParent).Alive is { } bust ? bust.SkinRenderer : null;

    private static T ColorerIn<T>(Transform slot) where T : AvatarPartColorer => slot.GetBelow<T>(includeInactive: true);

    /// <summary>What a new part has to be painted with.</summary>
    private static ColorableAvatarPart[] ColorsOf(AvatarPart part) => part switch
    {
        AvatarPart.Hair => [ColorableAvatarPart.Hair, ColorableAvatarPart.Hair2],
        AvatarPart.Beard => [ColorableAvatarPart.Beard],
        AvatarPart.Bust => [ColorableAvatarPart.Shirt, ColorableAvatarPart.Skin],
        _ => [ColorableAvatarPart.Glasses],
    };

    /// <param name="palette">None paints the part anew in its own colours; one for other parts takes its own away.</param>
    /// <param name="fadeDuration">Seconds.</param>
    public void UpdatePartColor(AvatarColorPaletteData palette, ColorableAvatarPart part, float fadeDuration, bool saveChange)
    {
        if (!Enum.IsDefined(part))
        {
            Log.Warning($"Changing color of this part is unsupported, likely due to being legacy: {part}", this);
            return;
        }
        if (palette != null) look.SetPalette(part, palette);
        if (look.PaletteOf(part) is { } current)
        {
            foreach (var colorer in ColorersOf(part))
                if (colorer != null) colorer.SetPartColors(current, fadeDuration);
            ColorChanged(current, part, fadeDuration);
        }
        Save(saveChange);
    }

    private AvatarPartColorer[] ColorersOf(ColorableAvatarPart part) => part switch
    {
        ColorableAvatarPart.Skin => [headColorer, ColorerIn<AvatarBustColorer>(bustTransformParent)],
        ColorableAvatarPart.Hair => [HairFor(isPrimary: true), browColorer],
        ColorableAvatarPart.Hair2 => [HairFor(isPrimary: false)],
        ColorableAvatarPart.Shirt => [ColorerIn<AvatarBustColorer>(bustTransformParent), sleeveColorer],
        ColorableAvatarPart.Beard => [ColorerIn<AvatarBeardColorer>(beardTransformParent)],
        ColorableAvatarPart.Glasses => [ColorerIn<AvatarGlassesColorer>(glassesTransformParent)],
        _ => [visorColorer],
    };

    private AvatarHairColorer HairFor(bool isPrimary)
    {
        var hair = HairColorer;
        if (hair == null || (!isPrimary && hair.ColorAllMaterials)) return null;

        hair.SetIsAssigningPrimaryColor(isPrimary);
        return hair;
    }
}
