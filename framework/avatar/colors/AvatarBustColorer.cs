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

    /// <summary>Clothes change at once: between two prints there is nothing. Skin that is still on its way arrives first.</summary>
    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        if (avatarPartColors is AvatarShirtColorPaletteData)
        {
            Finish();
            duration = 0f;
        }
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
