using QuillfenVR;

/// <summary>Freezes what lies in a zone, one thing after the other. Who owns it says when it is cold: then it is enabled.</summary>
public class FreezeItemsIfBelowTemperature : Component
{
    /// <summary>Seconds from one thing to the next.</summary>
    [Authored] private int itemFreezeInterval = 1;
    [Authored] private int coldTemperature = -25;
    [Authored] private PickupableItemCollectionZone itemZone;
    [Authored] private WorldItemDataCollection iceBlockItemBlacklist;
    [Authored] private IceBlockWithItem iceBlockWithItemPrefab;

    public event Action<FreezeItemsIfBelowTemperature> OnFreezeItems = delegate { };

    public PickupableItemCollectionZone ItemZone => itemZone;

    protected override void OnEnabled() => TimeManager.Invoke(TryFreezeSingleItem, itemFreezeInterval);
    protected override void OnDisabled() => TimeManager.CancelInvoke(TryFreezeSingleItem);

    public void TryFreezeSingleItem()
    {
        foreach (var item in itemZone.CollectionList)
        {
            if (item == null || !TryFreezeItem(item.WorldItem)) continue;

            OnFreezeItems(this);
            break;
        }
        TimeManager.Invoke(TryFreezeSingleItem, itemFreezeInterval);
    }

    public void FreezeAllContainedItems()
    {
        for (int i = itemZone.CollectionList.Count - 1; i >= 0; i--)
            if (i < itemZone.CollectionList.Count && itemZone.CollectionList[i].Alive is { } item) TryFreezeItem(item.WorldItem);
    }

    public bool TryFreezeItem(WorldItem item) => Freeze(item) is not null;

    /// <summary>The block; null for what is frozen already, and for what never freezes, such as whatever has no temperature of its own.</summary>
    public IceBlockWithItem Freeze(WorldItem item)
    {
        if (iceBlockItemBlacklist != null && iceBlockItemBlacklist.Contains(item.Data, topLevelSearch: true)) return null;
        if (item.GetPropertyItem<IceBlockWithItem>() is not null || !StowableItem.IsStowBehaviour(item, StowBehaviour.InventoryItem)) return null;
        if (item.GetPropertyItem<TemperatureItem>() is not { CanBeFrozen: true } temperature) return null;

        // First: the block keeps the item as it is now.
        if (temperature.TemperatureCelsius > coldTemperature) temperature.ForceSetTemperature(coldTemperature);
        return ConvertToIceBlock.Freeze(item, iceBlockWithItemPrefab, coldTemperature);
    }
}
