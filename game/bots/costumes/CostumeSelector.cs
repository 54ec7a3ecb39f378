using QuillfenVR;

/// <summary>Puts the part that is chosen on a <see cref="CostumeDisplayGrid"/> onto a bust, or onto somebody who stands still for it.</summary>
public class CostumeSelector : Component
{
    // Set in the scene.
    [Authored] private CostumeDisplayGrid displayGrid;
    [Authored] private GrabbableSlider scrollSlider;
    [Authored] private AttachItem bustAttachItem;

    /// <summary>Who is dressed instead, if there is no bust.</summary>
    [Authored] private UniqueObjectData model;

    /// <summary>What hangs on the bust by these makes room for the new part.</summary>
    [Authored] private List<AttachRelationData> clearRelationsOnAttach = [];

    private AttachItem Bust =>
        bustAttachItem != null || model == null ? bustAttachItem : UniqueObjectManager.Instance.GetComponentByUniqueObjectData<AttachItem>(model);

    protected override void OnEnabled()
    {
        displayGrid.Enabled = true;
        displayGrid.SetNormalizedScroll(scrollSlider.NormalizedAxisValue); // the slider stays where it was left
        displayGrid.OnSelectionChanged += SelectionChanged;
        scrollSlider.OnAxisValueChanged += SliderMoved;
    }

    protected override void OnStarted()
    {
        if (Bust.Alive is { } bust)
        {
            bust.OnChildAttached += (_, attachment) => Mark(attachment, displayGrid.PartOptionCollections.Find(attachment.ChildItem.WorldItem.Data));
            bust.OnChildDetached += (_, attachment) => Mark(attachment, -1);
        }
        displayGrid.SetSelectedPartNum(0);
    }

    protected override void OnDisabled()
    {
        displayGrid.OnSelectionChanged -= SelectionChanged;
        scrollSlider.OnAxisValueChanged -= SliderMoved;
    }

    private void SliderMoved(LimitedIndirectGrabbableController slider) => displayGrid.SetNormalizedScroll(slider.NormalizedAxisValue);

    /// <summary>The board shows what is worn, also when a saved game or a hand has put it there.</summary>
    private void Mark(Attachment attachment, int part)
    {
        if (clearRelationsOnAttach.Contains(attachment.RelationData)) displayGrid.SelectedPartNum = part;
    }

    private void SelectionChanged(CostumePartData part, int place)
    {
        if (Bust is not { } bust || bust == null) return;

        var item = displayGrid.PartOptionCollections.Spawn(part).Get<AttachItem>();
        if (bust.TryGet(out Bot somebody)) somebody.Outfit.MakeRoomFor(displayGrid.PartOptionCollections, playEffects: false);
        foreach (var point in bust.AttachPoints)
            foreach (var attachment in point.Attachments.ToArray())
                if (clearRelationsOnAttach.Contains(attachment.RelationData))
                    CostumePiece.TakeOff([attachment.ChildItem.Transform], BotCostumeRemovalMethod.Destroy, playEffects: false, world: null);
        if (item.TryGet(out LODController detail)) detail.OverrideLOD(useHigh: true);
        item.ForceAttachTo(bust, playEffects: true, mute: false);
    }
}
