/*
 * Watches what is attached to the surface of a bed and what pots stand in its zone. A blossom is
 * set on a new stem, which is attached in its place; other things get a ShrubItem and leaves.
 * State changes of blossoms, shrubs and pots are passed on as changes of the station itself, so
 * each subscription made on arrival has its counterpart on leaving. The static questions and the
 * board count afresh each time, with no stored total.
 */
using QuillfenVR;

/// <summary>A bed that makes a garden of anything: blossoms get a stem, all else turns into a shrub. A board counts the shrubs.</summary>
public class FlowerStation : PropertyItem
{
    [Authored] private AttachPoint surfaceAttach;
    [Authored] private GardenFlowerStem flowerStemPrefab;
    [Authored] private OneShotEffect grow1FX;
    [Authored] private PlantingPotCollectionZone potCollectionZone;

    /// <summary>Its width is the share of shrubs.</summary>
    [Authored] private Transform feedbackBoardScalingTransform;
    /// <summary>
    /// The board is full at this many: 3 shrubs of 5 give a width of 0.6, and a sixth changes
    /// nothing since counting stops at 5. It is a divisor, so it must be above zero.
    /// </summary>
    [Authored] private int maxShrubsToGetBoardComplete = 5;

    // ---- what brains ask ----
    public static bool HasNumAttachedPlants(WorldItem worldItem, int count) =>
        worldItem.GetPropertyItem<FlowerStation>() is { } station && station.CountPlants(count) >= count;
    /// <summary>
    /// False for an item that is no station; a count of 0 is met by any station.
    /// </summary>
    public static bool HasNumAttachedShrubs(WorldItem worldItem, int count) =>
        worldItem.GetPropertyItem<FlowerStation>() is { } station && station.CountShrubs(count) >= count;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        potCollectionZone.OnPropertyItemEntered += Zone_OnPotEntered;
        potCollectionZone.OnPropertyItemExited += Zone_OnPotExited;
        surfaceAttach.OnChildAttached += Surface_OnChildAttached;
        surfaceAttach.OnChildDetached += Surface_OnChildDetached;
        // Pots already in the zone are subscribed here, since their entering may have gone unheard
        // while the station was disabled.
        foreach (var pot in potCollectionZone.CollectionList) pot.OnPropertyStateChanged += Plant_OnStateChanged;
        UpdateShrubberyInfoBoard(maxShrubsToGetBoardComplete);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        potCollectionZone.OnPropertyItemEntered -= Zone_OnPotEntered;
        potCollectionZone.OnPropertyItemExited -= Zone_OnPotExited;
        surfaceAttach.OnChildAttached -= Surface_OnChildAttached;
        surfaceAttach.OnChildDetached -= Surface_OnChildDetached;
        // Pots that left earlier were unsubscribed by Zone_OnPotExited, so those still in the list
        // are what remains.
        foreach (var pot in potCollectionZone.CollectionList) pot.OnPropertyStateChanged -= Plant_OnStateChanged;
    }

    private void Zone_OnPotEntered(PlantingPot pot) => pot.OnPropertyStateChanged += Plant_OnStateChanged;
    private void Zone_OnPotExited(PlantingPot pot) => pot.OnPropertyStateChanged -= Plant_OnStateChanged;
    private void Plant_OnStateChanged(PropertyItem plant) => StateChanged();

    // ---- what is put into the bed ----
    private void Surface_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        var item = attachment.ChildItem;
        if (item.TryGet(out FlowerItem flower))
        {
            flower.OnPropertyStateChanged += Plant_OnStateChanged;
            // A stem that arrives at the surface comes through this handler too. The last test
            // lets it pass, or the stem would itself become a shrub.
            GardenFlowerStem.GrowUnder(flowerStemPrefab, item).AttachItem.ForceAttachTo(surfaceAttach.AttachItem, playEffects: false, mute: true);
        }
        else if (!item.TryGet(out GardenFlowerStem _)) MakeShrub(item);
    }

    private void MakeShrub(AttachItem item)
    {
        // Something that is a shrub already, such as one put back into the bed, skips the growing
        // effect but still sheds leaves.
        if (!item.TryGet(out ShrubItem shrub))
        {
            shrub = item.Add<ShrubItem>();
            if (grow1FX != null) OneShotEffectManager.Instance?.PlayEffect(grow1FX, item.Transform.Position);
        }
        shrub.SpawnLeafPFX(shrub.Transform);
        if (item.PickupableItem != null) item.PickupableItem.Enabled = true;
        shrub.OnPropertyStateChanged += Plant_OnStateChanged;
        // Comes after the component is added, because CountShrubs recognises a shrub by its
        // ShrubItem.
        UpdateShrubberyInfoBoard(maxShrubsToGetBoardComplete);
    }

    private void Surface_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem is not { } item) return;

        if (item.Get<FlowerItem>() is { } flower) flower.OnPropertyStateChanged -= Plant_OnStateChanged;
        // Only shrubs matter to the board, so it stays as it is when anything else leaves.
        if (item.Get<ShrubItem>() is not { } shrub) return;

        shrub.OnPropertyStateChanged -= Plant_OnStateChanged;
        UpdateShrubberyInfoBoard(maxShrubsToGetBoardComplete);
    }

    // ---- counting, as far as it matters ----
    public void UpdateShrubberyInfoBoard(int maximum) => feedbackBoardScalingTransform.LocalScale = new Vector3(CountShrubs(maximum) / (float)maximum, 1f, 1f);

    private List<AttachPoint> Planted => surfaceAttach.IsParent ? surfaceAttach.AttachedPoints : [];

    private int CountShrubs(int most)
    {
        int count = 0;
        foreach (var point in Planted)
            if (count < most && point.AttachItem.TryGet(out ShrubItem _)) count++;
        return count;
    }

    /// <summary>
    /// A pot counts for what grows in it, anything else in the bed for 1: a shrub, a pot of 2 in
    /// the bed and a pot of 3 beside it make 6. The result can exceed most, since a pot is added
    /// whole; the caller only asks whether it is enough.
    /// </summary>
    private int CountPlants(int most)
    {
        int count = 0;
        foreach (var point in Planted)
            if (count < most) count += point.AttachItem.TryGet(out PlantingPot pot) ? pot.GetNumPlants() : 1;
        foreach (var pot in potCollectionZone.CollectionList)
            if (count < most && pot.AttachItem.ParentItem != surfaceAttach.AttachItem) count += pot.GetNumPlants(); // those in the bed are counted
        return count;
    }
}
