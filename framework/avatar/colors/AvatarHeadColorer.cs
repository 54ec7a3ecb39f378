/*
 * Spreads one skin palette over head, cheeks and lips, gathered into a single fade so that they
 * change together.
 */
namespace QuillfenVR;

/// <summary>Colours the face.</summary>
public class AvatarHeadColorer : AvatarPartColorer
{
    private const float Blush = 0.4f; // from the skin towards the lips

    [Authored] private Renderer headRenderer, cheeksRenderer;
    [Authored] private Renderer[] lipsRenderers = [];

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        Begin();
        if (avatarPartColors is not AvatarSkinColorPaletteData skin)
        {
            RefuseKind();
            return;
        }
        SetSkin(headRenderer, skin);
        // Cheeks have no colour in the palette: where skin has 0.5 and lips 1.0 in a channel, they
        // get 0.7.
        Set(cheeksRenderer, ColorName, Color.Lerp(skin.MainColor, skin.LipColor, Blush));
        foreach (var lips in lipsRenderers) SetLips(lips, skin);
        Apply(duration);
    }
}
