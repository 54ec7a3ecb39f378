/*
 * Colours hand and sleeve from the avatar's saved palettes at the start, then follows its
 * ColorChanged event until destroyed. Skin and shirt come in separate calls but share the one fade
 * of the base class.
 */
using static QuillfenVR.PlayerAvatarController;

namespace QuillfenVR;

/// <summary>Gives a hand the player's skin, and its sleeve the colours of the shirt.</summary>
public class AvatarHandColorer : AvatarPartColorer
{
    [Authored] private Renderer handRenderer;
    [Authored] private Renderer[] sleeveRenderers = [], cuffRenderers = [];

    private PlayerAvatarController avatar;

    protected override void OnStarted()
    {
        avatar = Rig.Head.Avatar;
        avatar.ColorChanged += Avatar_ColorChanged;
        foreach (var part in (ColorableAvatarPart[])[ColorableAvatarPart.Skin, ColorableAvatarPart.Shirt])
            SetPartColors(avatar.CustomizationData.PaletteOf(part), 0f);
    }

    protected override void OnDestroyed()
    {
        // Destroyed before it started, it has no avatar to leave.
        if (avatar is not null) avatar.ColorChanged -= Avatar_ColorChanged;
    }

    private void Avatar_ColorChanged(AvatarColorPaletteData palette, ColorableAvatarPart part, float duration)
    {
        // Hair and other parts raise the same event and don't concern a hand.
        if (part is ColorableAvatarPart.Skin or ColorableAvatarPart.Shirt) SetPartColors(palette, duration);
    }

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        // Must come before Begin, which would stop a skin fade halfway; a shirt change following
        // it would then leave the hand between two skins.
        Finish();
        Begin();
        if (avatarPartColors is AvatarSkinColorPaletteData skin) SetSkin(handRenderer, skin);
        if (avatarPartColors is AvatarShirtColorPaletteData shirt)
        {
            foreach (var sleeve in sleeveRenderers) SetCloth(sleeve, shirt);
            foreach (var cuff in cuffRenderers) Set(cuff, ColorName, shirt.SecondaryColor);
            duration = 0f; // as the shirt itself
        }
        Apply(duration);
    }
}
