using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Knows every item of the loaded world, and how many there are of each kind.</summary>
public class WorldItemTrackingManager : SingletonBehaviour<WorldItemTrackingManager>
{
    private readonly Dictionary<WorldItemData, WorldItemTrackingEntry> worldItemLookup = [];
    private readonly List<WorldItem> allWorldItems = [];

    public event Action<WorldItem> OnItemCreated;
    public event Action<WorldItem> OnItemDestroyed;
    public event Action<WorldItemData> OnItemQuantityChangedFromAdd;

    /// <summary>With whether the item only changes its kind.</summary>
    public event Action<WorldItemData, bool> OnItemQuantityChangedFromRemove;
    public event Action<WorldItemData, bool> OnItemQuantityChangedFromDestroy;

    public IReadOnlyDictionary<WorldItemData, WorldItemTrackingEntry> WorldItemLookup => worldItemLookup;
    public IReadOnlyList<WorldItem> AllWorldItems => allWorldItems;
    public bool ApplicationIsQuitting { get; private set; }

    protected override void OnQuitting() => ApplicationIsQuitting = true;

    public int GetCurrentNumberOfItems(WorldItemData kind, bool includeDisabled)
    {
        if (!worldItemLookup.TryGetValue(kind, out var entry)) return 0;

        return includeDisabled ? entry.NumberInWorld : entry.NumberEnabled;
    }

    public void ItemAwoke(WorldItem item)
    {
        if (item.Data == null) return;

        allWorldItems.Add(item);
        Entry(item.Data).NumberInWorld++;
        OnItemCreated?.Invoke(item);
    }

    public void ItemBecameEnabled(WorldItem item) => InternalItemBecameEnabled(item.Data);
    public void ItemBecameDisabled(WorldItem item, bool isBeingSwitched) => InternalItemBecameDisabled(item.Data, isBeingSwitched);

    public void InternalItemBecameEnabled(WorldItemData kind)
    {
        if (kind == null) return;

        Entry(kind).NumberEnabled++;
        OnItemQuantityChangedFromAdd?.Invoke(kind);
    }

    public void InternalItemBecameDisabled(WorldItemData kind, bool isBeingSwitched)
    {
        if (kind == null) return;

        if (worldItemLookup.TryGetValue(kind, out var entry)) entry.NumberEnabled--;
        if (!ApplicationIsQuitting) OnItemQuantityChangedFromRemove?.Invoke(kind, isBeingSwitched);
    }

    public void ItemDestroyed(WorldItem item, bool isBeingSwitched, bool suppressEvents)
    {
        if (ApplicationIsQuitting) return;

        if (item.Data != null && worldItemLookup.TryGetValue(item.Data, out var entry) && --entry.NumberInWorld <= 0) worldItemLookup.Remove(item.Data);
        allWorldItems.Remove(item);
        if (suppressEvents) return;

        OnItemDestroyed?.Invoke(item);
        OnItemQuantityChangedFromDestroy?.Invoke(item.Data, isBeingSwitched);
    }

    /// <summary>Counts an item that is there but hidden in another, as one frozen into a block of ice.</summary>
    public void ForceItemEnabledEvent(WorldItemData kind) => InternalItemBecameEnabled(kind);
    public void ForceItemDisabledEvent(WorldItemData kind) => InternalItemBecameDisabled(kind, isBeingSwitched: false);

    /// <summary>Builds saved states ahead of a save, for at most so many real seconds.</summary>
    public void RebuildDirtyWorldItems(float maxTimeToSpend) => StandStill.During(() => Rebuild(maxTimeToSpend));

    private void Rebuild(float maxTimeToSpend)
    {
        var clock = System.Diagnostics.Stopwatch.StartNew();
        // Who quits on the way has packed what was in the hand: its state outlives it.
        foreach (var item in allWorldItems)
        {
            if (!item || !item.IsDirty || item.SceneObject.IsDoomed || item.TryGet<IBuiltForEachSave>(out _)) continue;
            if (clock.Elapsed.TotalSeconds >= maxTimeToSpend) return;

            item.BuildWorldItemState();
        }
    }

    private WorldItemTrackingEntry Entry(WorldItemData kind)
    {
        if (!worldItemLookup.TryGetValue(kind, out var entry)) worldItemLookup[kind] = entry = new WorldItemTrackingEntry(kind);
        return entry;
    }
}

/// <summary>How many items there are of one kind.</summary>
public class WorldItemTrackingEntry(WorldItemData worldItemData)
{
    public WorldItemData WorldItemData { get; } = worldItemData;
    public int NumberInWorld { get; set; }
    public int NumberEnabled { get; set; }
}
