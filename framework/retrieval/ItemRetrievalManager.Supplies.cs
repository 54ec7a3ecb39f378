using System.Collections;
using QuillfenVR.SceneManagement;
using static QuillfenVR.TrackedRetrievableItem;

namespace QuillfenVR;

// Items without end, and floors that must not fill up: what is too much shrinks away, one after the other.
public partial class ItemRetrievalManager
{
    [Authored] private int maxNumberOfItemsOnZoneFloor = 8, maxNumberOfItemsOnDLCZoneFloor = 6;

    /// <summary>So many items that were dropped last are safe from every clean-up.</summary>
    [Authored] private int recentlyDiscardedItemBufferSize = 2;
    [Authored] private int continuouslySuppliedLimitPerArea = 5;
    [Authored] private OneShotEffect floorCleanupDestroyEffect;

    /// <summary>Size over time of an item that goes.</summary>
    [Authored] private Curve floorCleanupScaleOutCurve = Curve.Ease(0f, 1f, 0.35f, 0f);

    private readonly List<IContinuousItemSupplier> itemSuppliers = [];

    /// <summary>Kinds of which somebody makes more, whether or not a set says how many may lie about.</summary>
    private readonly HashSet<WorldItemData> renewedKinds = [];

    /// <summary>Kinds that come with or out of another thing, as lids, corks and letters, whether or not anybody wants them; and as what each is counted.</summary>
    private readonly Dictionary<WorldItemData, WorldItemData> byproducts = [];

    /// <summary>The sets of each kind, with the most generous one last: that one governs the kind.</summary>
    private readonly Dictionary<WorldItemData, List<ContinuouslySuppliedItemSetDefinition>> suppliedItemSetLookup = [];

    /// <summary>On the floors of all playspaces, the longest there first; only kinds that are supplied or have a home.</summary>
    private readonly List<PickupableItem> orderedItemsOnFloor = [];

    /// <summary>The newest first.</summary>
    private WorldItem[] recentlyDiscardedItems = [];
    private readonly List<WorldItem> suppliedItemDestroyQueue = [];
    private WorldItem suppliedItemBeingDestroyed;
    private Routine destroying;

    public int ContinuouslySuppliedLimitPerArea => continuouslySuppliedLimitPerArea;
    public bool IsItemContinuouslySupplied(WorldItemData kind) => kind != null && suppliedItemSetLookup.ContainsKey(kind);

    /// <summary>To be called by who makes one after the other, for nothing. What a guest made of something else isn't one of many.</summary>
    public void NoteRenewal(SceneObject template)
    {
        if (WorldItemData.GetWorldItemDataOfPrefab(template) is { } kind && renewedKinds.Add(kind)) NoteWhatComesWith(template);
    }

    /// <summary>Who gets another pot gets another lid, and who breaks another egg, another yolk.</summary>
    public void NoteWhatComesWith(SceneObject thing)
    {
        foreach (var part in thing.AllBelow<WorldItem>(includeInactive: true))
            if (part.SceneObject != thing) NoteByproduct(part.SceneObject);
        foreach (var point in thing.AllBelow<AttachPoint>(includeInactive: true))
            if (point.InitialChildCount > 0) point.ChildPrefabs.ForEach(t => NoteByproduct(t));
        foreach (var piece in thing.Get<BreakableItem>()?.Pieces ?? []) NoteByproduct(piece);
    }

    /// <param name="countedAs">Another kind, for what may be anything.</param>
    public void NoteByproduct(SceneObject template, WorldItemData countedAs = null)
    {
        var kind = WorldItemData.GetWorldItemDataOfPrefab(template);
        if (template != null && (kind is null || byproducts.TryAdd(kind, countedAs ?? kind))) NoteWhatComesWith(template); // a handful of sweets is no kind
    }

    /// <summary>There is always another one.</summary>
    public bool IsRenewed(WorldItemData kind) => renewedKinds.Contains(kind) || IsItemContinuouslySupplied(kind);

    /// <summary>None for what somebody takes because he wants it.</summary>
    public WorldItemData FindByproduct(WorldItemData kind) => kind is null ? null : byproducts.GetValueOrDefault(kind);

    // ---- suppliers ----
    public void RegisterContinuousItemSupplier(IContinuousItemSupplier supplier)
    {
        if (itemSuppliers.Contains(supplier)) return;

        itemSuppliers.Add(supplier);
        AddSets(supplier);
        supplier.OnSuppliedItemsWillChange += RemoveSets;
        supplier.OnSuppliedItemsFinishedChanging += AddSets;
    }

    public void UnregisterContinuousItemSupplier(IContinuousItemSupplier supplier)
    {
        if (!itemSuppliers.Remove(supplier)) return;

        supplier.OnSuppliedItemsWillChange -= RemoveSets;
        supplier.OnSuppliedItemsFinishedChanging -= AddSets;
        RemoveSets(supplier);
    }

    private void AddSets(IContinuousItemSupplier supplier)
    {
        foreach (var set in supplier.GetSuppliedItems())
        {
            set.SetHostSupplier(supplier);
            foreach (var kind in set.WorldItemDatasToCombine)
            {
                var sets = ListIn(suppliedItemSetLookup, kind);
                sets.Add(set);
                sets.Sort(static (a, b) => a.GetMaxCount().CompareTo(b.GetMaxCount()));
                CheckContinuouslySuppliedItemLimits(kind);
            }
        }
    }

    private void RemoveSets(IContinuousItemSupplier supplier)
    {
        foreach (var set in supplier.GetSuppliedItems())
        {
            foreach (var kind in set.WorldItemDatasToCombine)
            {
                if (!suppliedItemSetLookup.TryGetValue(kind, out var sets)) continue;

                sets.RemoveAll(s => s.HostSupplier == supplier);
                if (sets.Count == 0) suppliedItemSetLookup.Remove(kind);
            }
        }
    }

    private ContinuouslySuppliedItemSetDefinition GoverningSetOf(WorldItemData kind) =>
        kind != null && suppliedItemSetLookup.TryGetValue(kind, out var sets) ? sets[^1] : null;

    // ---- who is spared ----
    private void LogRecentlyDiscardedItem(WorldItem item)
    {
        if (recentlyDiscardedItems.Length == 0) return;

        Array.Copy(recentlyDiscardedItems, 0, recentlyDiscardedItems, 1, recentlyDiscardedItems.Length - 1);
        recentlyDiscardedItems[0] = item;
    }

    /// <param name="set">None for the strictest rules.</param>
    private bool IsItemProtected(WorldItem item, ContinuouslySuppliedItemSetDefinition set)
    {
        if (Array.IndexOf(recentlyDiscardedItems, item) >= 0 || IsMarked(item) || item.GetPropertyItem<PhysicsItem>() is not { } body) return true;

        return (body.HasPhysicsItemChildren && set is not { AllowCleanupWhenHasChildren: true })
            || (body.HasPhysicsItemParent && set is not { AllowCleanupWhenHasParent: true });
    }

    private bool IsItemBeingDestroyed(WorldItem item) => item == suppliedItemBeingDestroyed || suppliedItemDestroyQueue.Contains(item);
    private static bool DoesItemCountForSet(WorldItem item, ContinuouslySuppliedItemSetDefinition set) => set.WorldItemDatasToCombine.Contains(item.Data);

    private bool ShouldCountForCleanup(WorldItem item, ContinuouslySuppliedItemSetDefinition set) =>
        DoesItemCountForSet(item, set) && !IsItemBeingDestroyed(item) && !IsItemProtected(item, set) && item.PickupableItem != null;

    // ---- in the whole world ----
    private void CheckContinuouslySuppliedItemLimits(WorldItemData kind)
    {
        if (GoverningSetOf(kind) is not { } set || GetOldestIfTooManyDiscardedItems(set) is not { } oldest) return;

        Log.Info($"Too many {kind.Name} present in a discarded state globally, cleaning up oldest", oldest);
        DestroySuppliedItem(oldest);
    }

    /// <summary>What lies out of reach goes first, then what has lain on a floor for the longest time.</summary>
    private WorldItem GetOldestIfTooManyDiscardedItems(ContinuouslySuppliedItemSetDefinition set)
    {
        int count = 0, limit = set.GetMaxCount();
        WorldItem oldest = null;
        foreach (var tracked in trackedItems)
            if (tracked.PositionState != PositionStates.InReach && IsOneTooMany(tracked.Item)) return oldest;
        foreach (var item in orderedItemsOnFloor)
            if (IsOneTooMany(item)) return oldest;
        return null;

        bool IsOneTooMany(PickupableItem item)
        {
            if (item == null || !DoesItemCountForSet(item.WorldItem, set) || IsItemBeingDestroyed(item.WorldItem)) return false;

            if (oldest == null && !IsItemProtected(item.WorldItem, set)) oldest = item.WorldItem;
            return ++count > limit;
        }
    }

    // ---- on a floor ----
    private void ItemEnteredFloor(PickupableItem item, ItemRetrievalPlayspace playspace)
    {
        var kind = item.WorldItem.Data;
        if (DoesItemHaveAnyHomePoint(kind) || IsItemContinuouslySupplied(kind))
        {
            orderedItemsOnFloor.Remove(item);
            orderedItemsOnFloor.Add(item);
            LogRecentlyDiscardedItem(item.WorldItem);
            CheckContinuouslySuppliedItemLimits(kind);
        }
        EnforceMaximumItemsInZone(playspace.FloorZone.BaseCollectionZone);
    }

    private void ItemExitedFloor(PickupableItem item, ItemRetrievalPlayspace playspace) => orderedItemsOnFloor.Remove(item);

    /// <summary>Thins a zone out until few enough supplied items lie in it, in the order in which they came.</summary>
    public void EnforceMaximumItemsInZone(BaseCollectionZone zone)
    {
        bool isStrict = zone.GetSceneController() is { HasStrictFloors: true };
        int count = 0, limit = isStrict ? maxNumberOfItemsOnDLCZoneFloor : maxNumberOfItemsOnZoneFloor;
        foreach (var entry in zone.ActivePhysicsItemsTriggerInfo)
            if (ShouldGo(entry.PhysicsItem)) count++;
        if (count <= limit) return;

        foreach (var entry in zone.ActivePhysicsItemsTriggerInfo)
        {
            if (!ShouldGo(entry.PhysicsItem)) continue;

            var item = entry.PhysicsItem.WorldItem;
            if (visualizeState)
                Log.Info($"Too many items in {(isStrict ? "DLC " : "")}zone {zone.Name} ({count}), cleaning up oldest {(isStrict ? "" : "supplied ")}item", item);
            DestroySuppliedItem(item);
            if (--count <= limit) return;
        }

        // Where the rules are strict, every item has to go, whatever it is.
        bool ShouldGo(PhysicsItem body) => body.PickupableItem != null && !body.IsBeingHeldIncludingParents && !IsMarked(body.WorldItem)
            && (isStrict ? !IsItemBeingDestroyed(body.WorldItem) : GoverningSetOf(body.WorldItem.Data) is { } set && ShouldCountForCleanup(body.WorldItem, set));
    }

    // ---- going ----
    private static bool IsMarked(WorldItem item) => item.Get<ItemRetrievalDontDestroy>() != null;

    /// <summary>After all.</summary>
    private static bool IsWanted(WorldItem item) => IsMarked(item) || item.GetPropertyItem<PhysicsItem>() is { IsBeingHeldIncludingParents: true };

    private void DestroySuppliedItem(WorldItem item)
    {
        suppliedItemDestroyQueue.Add(item);
        StartOnce(ref destroying, DestroySuppliedItems());
    }

    private IEnumerator DestroySuppliedItems()
    {
        while (suppliedItemDestroyQueue.Count > 0)
        {
            var item = suppliedItemBeingDestroyed = suppliedItemDestroyQueue[0];
            suppliedItemDestroyQueue.RemoveAt(0);
            if (item == null || IsWanted(item)) continue;

            var scale = item.Transform.LocalScale;
            float duration = floorCleanupScaleOutCurve.TotalTime();
            for (float t = 0f; t < duration && item != null && !IsWanted(item); t += Time.Delta)
            {
                item.Transform.LocalScale = scale * floorCleanupScaleOutCurve.Evaluate(t);
                yield return null;
            }
            if (item == null) continue;

            if (IsWanted(item)) item.Transform.LocalScale = scale;
            else DestroyItemUsingCleanupEffects(item);
        }
        suppliedItemBeingDestroyed = null;
    }

    public void DestroyItemUsingCleanupEffects(WorldItem item)
    {
        if (IsMarked(item)) return;

        if (floorCleanupDestroyEffect != null) OneShotEffectManager.Instance.PlayEffect(floorCleanupDestroyEffect, item.Transform.Position, mute: true);
        Destroy(item.SceneObject);
    }
}
