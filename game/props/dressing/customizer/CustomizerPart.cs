using QuillfenVR;
using static QuillfenVR.PlayerAvatarController;

/// <summary>One page of the customizer: it is enabled while the page is open.</summary>
public abstract class CustomizerPart : Component
{
    protected const float TransitionDur = 0.2f;

    /// <summary>With which the world hears of a new colour: of skin and eyes, or of hair.</summary>
    private const float OfFace = 0f, OfHair = 2f;

    [Authored] protected CustomizerController customizerController;

    protected static PlayerAvatarController Avatar => Rig.Head.Avatar;

    /// <summary>Offers colours on a dial, with the worn one at the mark. Who wears none of them gets the collection's fallback.</summary>
    protected void Show(ColorDial dial, AvatarColorPaletteCollection colors, ColorableAvatarPart part)
    {
        int worn = Array.IndexOf(colors.Datas, Avatar.CustomizationData.PaletteOf(part));
        if (worn >= 0) Tell(part);
        else if (colors.Fallback != null) Avatar.UpdatePartColor(colors.Fallback, part, 0f, saveChange: true);
        dial.Show(colors, Math.Max(worn, 0));
    }

    protected void Dye(AvatarColorPaletteData palette, params ReadOnlySpan<ColorableAvatarPart> parts)
    {
        foreach (var part in parts) Avatar.UpdatePartColor(palette, part, TransitionDur, saveChange: true);
        Tell(parts[0]);
    }

    private void Tell(ColorableAvatarPart part)
    {
        bool isHair = part is ColorableAvatarPart.Hair or ColorableAvatarPart.Hair2 or ColorableAvatarPart.Beard;
        WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(customizerController.WorldItem.Data, WorldEvents.AMOUNT_CHANGE, isHair ? OfHair : OfFace);
    }
}

/// <summary>A page with parts to choose from on the grid.</summary>
public abstract class CustomizerGridPart : CustomizerPart
{
    [Authored] private CustomizerDisplayGrid displayGrid;
    [Authored] private AvatarPartCollection[] partCollections = [];

    /// <summary>Taken when the page is first opened.</summary>
    private RenderTarget icons;

    protected CustomizerDisplayGrid Grid => displayGrid;

    protected override void OnEnabled()
    {
        displayGrid.SetPartOptionCollections(partCollections);
        displayGrid.UpdateIconAtlas(icons ??= displayGrid.DrawIcons());
        displayGrid.SetNormalizedScroll(1f);
        displayGrid.SetSkinColor(Avatar.CustomizationData.SkinColorPalette.MainColor);
        displayGrid.SetVisorColor(Avatar.CustomizationData.VisorColorPalette.MainColor);
        SelectWorn();
        displayGrid.OnSelectionChanged += DisplayGrid_OnSelectionChanged;
        Avatar.PartChanged += Avatar_OnPartChanged;
    }

    protected override void OnDisabled()
    {
        displayGrid.OnSelectionChanged -= DisplayGrid_OnSelectionChanged;
        if (Avatar.Alive is { } avatar) avatar.PartChanged -= Avatar_OnPartChanged;
    }

    protected override void OnDestroyed() => Destroy(icons);

    protected virtual void DisplayGrid_OnSelectionChanged(AvatarPartData part, int place) => customizerController.Wear(part);

    /// <summary>Somebody may choose at another mirror.</summary>
    private void Avatar_OnPartChanged(AvatarPartData part, SceneObject partObject) => SelectWorn();

    private void SelectWorn()
    {
        for (int i = 0; i < displayGrid.Parts.Count; i++)
            if (Avatar.CustomizationData.Wears(displayGrid.Parts[i])) displayGrid.SetSelectedPartNum(i);
    }
}
