namespace QuillfenVR;

/// <summary>Colours what covers the body, and the skin that it leaves bare.</summary>
public class AvatarBustColorer : AvatarPartColorer
{
    // Some cuts have no bare skin, some no trimmings.
    [Authored] private Renderer[] bustRenderers = [];
    [Authored] private Renderer trimRenderer, skinRenderer;

    /// <summary>Sleeves stay plain.</summary>
    [Authored] private bool isPrinted = true;

    private static readonly PropertyName Pattern = new("_Pattern"), PatternColor = new("_PatternColor");

    public Renderer SkinRenderer => skinRenderer;

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        Begin();
        if (avatarPartColors is AvatarSkinColorPaletteData skin) SetSkin(skinRenderer, skin);
        if (avatarPartColors is AvatarShirtColorPaletteData shirt)
        {
            foreach (var cloth in bustRenderers)
            {
                SetCloth(cloth, shirt);
                if (!isPrinted) continue;

                Set(cloth, Pattern, (float)shirt.Pattern);
                Set(cloth, PatternColor, shirt.SecondaryColor);
            }
            Set(trimRenderer, ColorName, shirt.SecondaryColor);
        }
        Apply(duration);
    }
}
