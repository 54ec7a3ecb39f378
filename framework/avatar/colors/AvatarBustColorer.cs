namespace QuillfenVR;

/// <summary>Colours what covers the body, and the skin that it leaves bare.</summary>
public class AvatarBustColorer : AvatarPartColorer
{
    // Some cuts have no bare skin, some no trimmings.
    [Authored] private Renderer[] bustRenderers = [];
    [Authored] private Renderer trimRenderer, skinRenderer;

    public Renderer SkinRenderer => skinRenderer;

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        Begin();
        if (avatarPartColors is AvatarSkinColorPaletteData skin) SetSkin(skinRenderer, skin);
        if (avatarPartColors is AvatarShirtColorPaletteData shirt)
        {
            foreach (var cloth in bustRenderers) SetCloth(cloth, shirt);
            Set(trimRenderer, ColorName, shirt.SecondaryColor);
        }
        Apply(duration);
    }
}
