/*
 * Puts random parts and colours on the player's avatar at the start and at each press of R,
 * keeping a copy of the look it had. PutBack returns that look and forgets the copy, both before a
 * save and on disabling, so that the player's own look is on the avatar again by then. The next
 * Randomize takes a new copy.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>For whoever works on the avatar: dresses it by chance, and anew with R.</summary>
public class AvatarRandomizer : Component
{
    // What isn't given stays as it is.
    [Authored] private AvatarPartCollection possibleHairParts, possibleBeardParts, possibleGlassesParts;
    [Authored] private AvatarColorPaletteCollection skinColorPalettes, hairColorPalettes, visorColorPalettes;

    private PlayerAvatarController avatar;
    private AvatarCustomizationData ownLook; // the player goes on with it elsewhere

    protected override void OnStarted()
    {
        avatar = Rig.Head.Avatar;
        Randomize();
    }

    protected override void OnEnabled() => SaveStateManager.Instance.OnPreprocessSave += PutBackFirst;

    protected override void OnDisabled()
    {
        SaveStateManager.Instance?.OnPreprocessSave -= PutBackFirst;
        PutBack();
    }

    private void PutBackFirst(ProposedSave save) => PutBack();

    private void PutBack()
    {
        // Without a copy there is nothing to undo, and the avatar may be gone before this
        // component is.
        if (ownLook is not null && avatar) avatar.ApplyCustomizationData(ownLook, saveChange: true);
        ownLook = null;
    }

    protected override void OnFrame()
    {
        if (Input.Keys[Key.R].WentDown) Randomize();
    }

    private void Randomize()
    {
        // Copied only if none is kept: a second press of R would otherwise take the random look
        // for the player's own.
        ownLook ??= avatar.CustomizationData.Copy();
        foreach (var collection in new[] { possibleHairParts, possibleBeardParts, possibleGlassesParts })
            if (collection != null) avatar.ChangePart(MathUtils.Random(collection.Parts), destroyOldPart: true, saveChange: true);
        Paint(skinColorPalettes, PlayerAvatarController.ColorableAvatarPart.Skin);
        Paint(hairColorPalettes, PlayerAvatarController.ColorableAvatarPart.Hair);
        // Drawn apart from the hair, so the two may differ in colour.
        Paint(hairColorPalettes, PlayerAvatarController.ColorableAvatarPart.Beard);
        Paint(visorColorPalettes, PlayerAvatarController.ColorableAvatarPart.Visor);
    }

    private void Paint(AvatarColorPaletteCollection palettes, PlayerAvatarController.ColorableAvatarPart part)
    {
        if (palettes != null) avatar.UpdatePartColor(MathUtils.Random(palettes.Datas), part, fadeDuration: 0f, saveChange: true);
    }
}
