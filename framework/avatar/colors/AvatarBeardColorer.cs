/*
 * Fades one renderer's material to a hair palette; another kind is refused before Begin, so it
 * leaves a running fade undisturbed.
 */
namespace QuillfenVR;

/// <summary>Colours a beard.</summary>
public class AvatarBeardColorer : AvatarPartColorer
{
    [Authored] private Renderer beardRenderer;

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        if (avatarPartColors is not AvatarHairColorPaletteData hair)
        {
            RefuseKind();
            return;
        }
        Begin();
        SetHair(beardRenderer.Material, hair);
        Apply(duration);
    }
}
