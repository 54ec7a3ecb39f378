using QuillfenVR;
using static QuillfenVR.PlayerAvatarController;

/// <summary>One page of the customizer: it is enabled while the page is open.</summary>
public abstract class CustomizerPart : Component
{
    protected const float TransitionDur = 0.2f;

    protected static PlayerAvatarController Avatar => Rig.Head.Avatar;

    /// <summary>Offers colours on a dial, with the worn one at the mark.</summary>
    protected static void Show(ColorDial dial, AvatarColorPaletteCollection colors, ColorableAvatarPart part) =>
        dial.Show(colors, Math.Max(Array.IndexOf(colors.Datas, Avatar.CustomizationData.PaletteOf(part)), 0));

    protected static void Dye(AvatarColorPaletteData palette, params ReadOnlySpan<ColorableAvatarPart> parts)
    {
        foreach (var part in parts) Avatar.UpdatePartColor(palette, part, TransitionDur, saveChange: true);
    }
}

/// <summary>A page with parts to choose from on the grid.</summary>
public abstract class CustomizerGridPart : CustomizerPart
{
    [Authored] private CustomizerDisplayGrid displayGrid;
    [Authored] private AvatarPartCollection[] partCollections = [];

    protected CustomizerDisplayGrid Grid => displayGrid;

    protected override void OnEnabled()
    {
        displayGrid.SetPartOptionCollections(partCollections);
        displayGrid.SetNormalizedScroll(1f);
        displayGrid.SetSkinColor(Avatar.CustomizationData.SkinColorPalette.MainColor);
        SelectWorn();
        displayGrid.OnSelectionChanged += DisplayGrid_OnSelectionChanged;
        Avatar.PartChanged += Avatar_OnPartChanged;
    }

    protected override void OnDisabled()
    {
        displayGrid.OnSelectionChanged -= DisplayGrid_OnSelectionChanged;
        if (Avatar is { } avatar && avatar) avatar.PartChanged -= Avatar_OnPartChanged;
    }

    protected virtual void DisplayGrid_OnSelectionChanged(AvatarPartData part, int place) => Avatar.ChangePart(part, destroyOldPart: true, saveChange: true);

    /// <summary>Somebody may choose at another mirror.</summary>
    private void Avatar_OnPartChanged(AvatarPartData part, SceneObject partObject) => SelectWorn();

    private void SelectWorn()
    {
        for (int i = 0; i < displayGrid.Parts.Count; i++)
            if (Avatar.CustomizationData.Wears(displayGrid.Parts[i])) displayGrid.SetSelectedPartNum(i);
    }
}
