namespace QuillfenVR;

/// <summary>Colours what covers the body, and the skin that it leaves bare.</summary>
public class AvatarBustColorer : AvatarPartColorer
{
    // Some cuts have no bare skin, some no trimmings.
    [Authored] private Renderer[] bustRenderers = [];
    [Authored] private Renderer trimRenderer, skinRenderer;

    /// <summary>Which of a palette's prints this cut wears. Sleeves have none.</summary>
    [Authored] public int CostumeIndex = -1;

    private static readonly PropertyName Print = new("_Print"), IsPrinted = new("_IsPrinted");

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
                var print = shirt.GetPrint(CostumeIndex);
                cloth.Material.SetTexture(Print, print);
                cloth.Material.SetFloat(IsPrinted, print is null ? 0f : 1f);
            }
            Set(trimRenderer, ColorName, shirt.SecondaryColor);
        }
        Apply(duration);
    }
}
