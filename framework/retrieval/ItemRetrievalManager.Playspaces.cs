using PSC;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static QuillfenVR.TrackedRetrievableItem;

namespace QuillfenVR;

// Playspaces: one for each teleport zone, who is in them, and what happens when the player leaves.
public partial class ItemRetrievalManager
{
    // When the player goes to another group of scenes.
    [Authored] private bool destroyAllLostItemsWhenChangingSceneGroup = true;
    [Authored] private bool destroyAllFloorItemsWhenChangingSceneGroup;

    /// <summary>Those whose home will make new ones.</summary>
    [Authored] private bool destroyAllHomedItemsOnFloorWhenChangingSceneGroup = true;

    /// <summary>What the player holds during a teleport goes along from one playspace to the other.</summary>
    [Authored] private bool firePlayspaceEventsForHeldItems = true;

    /// <summary>A kind of which there are no more is rare.</summary>
    private const int MostRareItems = 3;
    private const float LongestFlight = 5f; // seconds

    private readonly List<ItemRetrievalPlayspace> playspaces = [];
    private readonly List<ItemRetrievalStateOverrideZone> overrideZones = [];
    private readonly List<TeleportZone> teleportZonesProcessed = [];

    /// <summary>Where it is now doesn't count: it is on its way.</summary>
    private PickupableItem itemForcingTransition;
    private float lastArrivalTime;

    public event Action<WorldItem, ItemRetrievalPlayspace> OnItemEnteredPlayspace;
    public event Action<WorldItem, ItemRetrievalPlayspace> OnItemExitedPlayspace;

    /// <summary>The scenes of a group are there, and every spot knows to which playspace it belongs.</summary>
    public event Action OnRetrievalZonesBecomeReady;

    // ---- geometry ----
    private static float GetDistanceFromPointToPlayspace(ItemRetrievalPlayspace playspace, Vector3 point) =>
        MathF.Sqrt(playspace.PlayspaceBounds.DistanceSquared(point));

    private bool IsItemLost(Vector3 position)
    {
        foreach (var playspace in playspaces)
            if (playspace.DroppedZoneBounds.Contains(position)) return false;
        return true;
    }

    public ItemRetrievalPlayspace GetClosestPlayspace(Vector3 position) => GetClosestPlayspace(position, out _);

    public ItemRetrievalPlayspace GetClosestPlayspace(Vector3 position, out float distance)
    {
        (ItemRetrievalPlayspace closest, distance) = (null, float.PositiveInfinity);
        foreach (var playspace in playspaces)
        {
            if (playspace == null) continue;

            float there = GetDistanceFromPointToPlayspace(playspace, position);
            if (there <= distance) (closest, distance) = (playspace, there);
        }
        return closest;
    }

    public ItemRetrievalPlayspace GetPlayspaceByTeleportZone(TeleportZone zone)
    {
        foreach (var playspace in playspaces)
            if (playspace.AssociatedTeleportZone == zone) return playspace;
        return null;
    }

    // ---- entering and leaving ----
    public void RegisterPlayspace(ItemRetrievalPlayspace playspace)
    {
        if (playspaces.Contains(playspace)) return;

        playspaces.Add(playspace);
        playspace.OnItemEnteredZone += ItemEnteredPlayspace;
        playspace.OnItemExitedZone += ItemExitedPlayspace;
        playspace.OnItemEnteredFloorZone += ItemEnteredFloor;
        playspace.OnItemExitedFloorZone += ItemExitedFloor;
    }

    public void UnregisterPlayspace(ItemRetrievalPlayspace playspace)
    {
        if (!playspaces.Remove(playspace)) return;

        playspace.OnItemEnteredZone -= ItemEnteredPlayspace;
        playspace.OnItemExitedZone -= ItemExitedPlayspace;
        playspace.OnItemEnteredFloorZone -= ItemEnteredFloor;
        playspace.OnItemExitedFloorZone -= ItemExitedFloor;
        foreach (var item in playspace.ItemsInPlayspace)
            if (item != null) BeginTrackingItemOrGetEntry(item); // the next look decides what becomes of it
    }

    private void ItemEnteredPlayspace(PickupableItem item, ItemRetrievalZone zone)
    {
        if (zone is not ItemRetrievalPlayspace playspace)
        {
            Log.Error($"ItemEnteredAPlayspace was called but the zone was not a playspace: {zone} (triggered by {item})", zone);
            return;
        }
        IsInReachAgain(item);

        ItemRetrievalSettings.ReceiveEnteredPlayspaceEvent(item.WorldItem, playspace);
        OnItemEnteredPlayspace?.Invoke(item.WorldItem, playspace);
    }

    private void IsInReachAgain(PickupableItem item)
    {
        if (FindTracked(item) is not { } tracked) return;

        tracked.SetPositionalState(PositionStates.InReach);
        if (tracked.IsSettled) StopTrackingItem(tracked);
    }

    private void ItemExitedPlayspace(PickupableItem item, ItemRetrievalZone zone)
    {
        var next = FindPlayspaceAround(item);
        if (next == null) Drop(item, zone as ItemRetrievalPlayspace);
        if (zone is ItemRetrievalPlayspace playspace)
        {
            ItemRetrievalSettings.ReceiveExitedPlayspaceEvent(item.WorldItem, playspace);
            OnItemExitedPlayspace?.Invoke(item.WorldItem, playspace);
        }
        if (next != null) next.InternalItemEnter(item);
    }

    /// <summary>To be called for each item that comes out of another while the game runs.</summary>
    public void ForceProcessNewlyCreatedItem(PickupableItem item)
    {
        var playspace = FindPlayspaceAround(item);
        if (playspace != null) playspace.InternalItemEnter(item);
        else Drop(item, from: null);
    }

    private ItemRetrievalPlayspace FindPlayspaceAround(PickupableItem item)
    {
        if (item == itemForcingTransition) return null;

        foreach (var playspace in playspaces)
            if (playspace.IsItemPhysicallyInsidePlayspace(item)) return playspace;
        return null;
    }

    private void Drop(PickupableItem item, ItemRetrievalPlayspace from)
    {
        var tracked = BeginTrackingItemOrGetEntry(item);
        // It may fly on over other places.
        tracked.LeftFrom = (IsThrown(item) ? GetPlayspaceByTeleportZone(TeleportManager.Instance.CurrentZone) : null) ?? from;
        tracked.SetPositionalState(PositionStates.Dropped);
        tracked.HasDoneFirstVelocityCheck = false;
        tracked.SetNotRetrieved();
        OnItemBecameDropped?.Invoke(tracked);
    }

    private static bool IsThrown(PickupableItem item) => Time.Now - item.TimeOfLastRelease < LongestFlight;

    /// <summary>Takes an item from one playspace to the other, wherever it is. Either may be null.</summary>
    public void ForcePlayspaceTransitionForItem(PickupableItem item, ItemRetrievalPlayspace fromPlayspace, ItemRetrievalPlayspace toPlayspace)
    {
        itemForcingTransition = item;
        if (fromPlayspace != null && !fromPlayspace.InternalItemExit(item)) ItemExitedPlayspace(item, fromPlayspace);
        if (toPlayspace != null && !toPlayspace.InternalItemEnter(item)) IsInReachAgain(item); // it came before the player
        itemForcingTransition = null;
    }

    /// <summary>What hangs there, on the player or in the backpack, goes along with them, and was not left behind.</summary>
    public static void TakeAlong(IEnumerable<AttachPoint> points, TeleportZone to, TeleportZone from)
    {
        if (Instance.Alive is not { } retrieval) return;
        if (retrieval.GetPlayspaceByTeleportZone(to) is not { } toPlayspace || retrieval.GetPlayspaceByTeleportZone(from) is not { } fromPlayspace) return;

        foreach (var point in points)
            if (point != null && point.FirstAttachedItem.Alive is { PickupableItem: { } item } && item)
                retrieval.ForcePlayspaceTransitionForItem(item, fromPlayspace, toPlayspace);
    }

    /// <summary>For an item that was moved in a way that no portal saw.</summary>
    public void ForceUpdateCurrentPlayspaceForItem(PickupableItem item)
    {
        for (int i = 0; i < playspaces.Count; i++)
        {
            bool isListed = playspaces[i].ItemsInPlayspace.Contains(item), isInside = playspaces[i].IsItemPhysicallyInsidePlayspace(item);
            if (isListed && !isInside) playspaces[i].InternalItemExit(item);
            else if (!isListed && isInside) playspaces[i].InternalItemEnter(item);
        }
    }

    // ---- zones that decide over the state ----
    public void RegisterOverrideZone(ItemRetrievalStateOverrideZone zone)
    {
        if (overrideZones.Contains(zone)) return;

        overrideZones.Add(zone);
        foreach (var item in zone.CollectionZone.CollectionList) ItemEnteredOverrideZone(item, zone);
        zone.OnItemEnteredZone += ItemEnteredOverrideZone;
        zone.OnItemExitedZone += ItemExitedOverrideZone;
    }

    public void UnregisterOverrideZone(ItemRetrievalStateOverrideZone zone)
    {
        if (!overrideZones.Remove(zone)) return;

        zone.OnItemEnteredZone -= ItemEnteredOverrideZone;
        zone.OnItemExitedZone -= ItemExitedOverrideZone;
        foreach (var item in zone.CollectionZone.CollectionList) ItemExitedOverrideZone(item, zone);
    }

    private void ItemEnteredOverrideZone(PickupableItem item, ItemRetrievalZone zone) =>
        BeginTrackingItemOrGetEntry(item).AddOverrideZone((ItemRetrievalStateOverrideZone)zone);

    private void ItemExitedOverrideZone(PickupableItem item, ItemRetrievalZone zone)
    {
        if (FindTracked(item) is not { } tracked) return;
        if (!zone.IsActive && !item.IsActive) return; // a place fell asleep, and what floats in its fountain is still there

        tracked.RemoveOverrideZone((ItemRetrievalStateOverrideZone)zone);
        if (tracked.IsSettled) StopTrackingItem(tracked);
    }

    // ---- travel ----
    private void Teleported(TeleportZone to, TeleportZone from)
    {
        CleanupNullTrackedItems();
        BringBackMissedItems(alsoAsleep: false); // what floats in the fountain of a place that is about to wake is there
        lastArrivalTime = Time.Now;
        if (!firePlayspaceEventsForHeldItems || to == null || from == null) return;

        var (fromPlayspace, toPlayspace) = (GetPlayspaceByTeleportZone(from), GetPlayspaceByTeleportZone(to));
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem is PickupableItem item && item)
                ForcePlayspaceTransitionForItem(item, fromPlayspace, toPlayspace);
    }

    /// <summary>Who throws the only paint brush into the sea can paint again after a walk. It lies where it was thrown from.</summary>
    private void BringBackMissedItems(bool alsoAsleep)
    {
        foreach (var tracked in trackedItems.ToArray())
            if (tracked.PositionState == PositionStates.Lost
                && (tracked.IsBelowVelocityThreshold || (alsoAsleep && IsThrown(tracked.Item))) // or it would be destroyed in flight
                && (alsoAsleep || tracked.Item.SceneObject.ActiveInHierarchy))
            {
                BringBackIfMissed(tracked);
            }
    }

    /// <summary>Whoever threw it left while it flew or rolled, and is back: no other walk has to bring it.</summary>
    private bool WasLeftInFlight(TrackedRetrievableItem tracked) =>
        tracked is { PositionState: PositionStates.Lost, IsBelowVelocityThreshold: true, Item: { TimeOfLastRelease: > 0f, SceneObject.ActiveInHierarchy: true } }
        && tracked.Item.TimeOfLastRelease < lastArrivalTime;

    private void BringBackIfMissed(TrackedRetrievableItem tracked)
    {
        if (IsMissed(tracked.Item, tracked.LeftFrom)
            && GetClosestAvailableRetrievalSpot((tracked.LeftFrom.Alive ?? (Component)tracked.Item).Transform, tracked.Item.WorldItem.Data, null) is { } spot)
        {
            RetrieveItemToSpotInternal(tracked.Item, spot, ignoreItemInPlayspaceCheck: true);
        }
    }

    /// <summary>For who saves an item: the playspace from which it went out of reach, or no name if nobody knows. Null for what is within reach.</summary>
    public string FindPlayspaceLeft(PickupableItem item) =>
        FindTracked(item) is { PositionState: not PositionStates.InReach } tracked ? tracked.LeftFrom.Alive?.Name ?? "" : null;

    /// <summary>For what a saved game has laid down out of reach. The guest was away since, so what is missed comes back now.</summary>
    public void ProcessRestoredStray(PickupableItem item, string playspaceLeft)
    {
        if (FindPlayspaceAround(item) != null) return;

        Drop(item, playspaces.Find(p => p.Name == playspaceLeft));
        if (item.SceneObject.ActiveInHierarchy && FindTracked(item) is { } tracked) BringBackIfMissed(tracked);
    }

    /// <summary>Nobody makes a new one, and it doesn't vanish by itself.</summary>
    private bool IsMissed(PickupableItem item, ItemRetrievalPlayspace leftFrom) => item.WorldItem.Data is { } kind && !IsSceneAsleep(item)
        && (kind.ComesBack || WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(kind, includeDisabled: true) <= MostRareItems)
        && !HasHomeFor(kind, leftFrom) && !IsItemContinuouslySupplied(kind) && item.GetAbove<DestroyAfterTime>() == null
        && ItemRetrievalSettings.ShouldRetrieveWhenDropped(item.WorldItem)
        && !AttachItem.IsItemAttachedToParent(item.WorldItem)
        && item is { IsCurrInHand: false, Rigidbody.IsKinematic: false };

    /// <summary>What comes back is missed where it was thrown from, though another place has a home for its kind: as the pool's ball, when the court has one.</summary>
    private bool HasHomeFor(WorldItemData kind, ItemRetrievalPlayspace leftFrom) =>
        GetListOfHomePointsForItem(kind) is { } homes && (!kind.ComesBack || leftFrom == null || homes.Exists(home => home.ClosestPlayspace == leftFrom));

    private void CreatePlayspaces(TeleportNetwork network)
    {
        var layout = Room.DefaultLayoutToLoad;
        var template = network.GetOverridePlayspacePrefab(layout);
        if (template == null)
        {
            var fitting = Array.Find(playspacePrefabsPerLayout, p => layout == null || p.layout == layout)
                ?? Array.Find(playspacePrefabsPerLayout, static p => p.layout == null);
            template = fitting?.playspacePrefab;
        }
        if (template == null)
        {
            Log.Error(layout == null ? "No ItemRetrievalPlayspace prefabs defined. Item retrieval will not work."
                : $"ItemRetrievalPlayspace prefab not found for layout '{layout.Name}'. Item retrieval will not work.", this);
            return;
        }
        teleportZonesProcessed.RemoveAll(static zone => zone == null);
        foreach (var zone in network.Zones)
        {
            if (zone.PointType != TeleportZone.TeleportPointTypes.TeleportZone || zone.IsPassage || teleportZonesProcessed.Contains(zone)) continue;

            teleportZonesProcessed.Add(zone);
            var playspace = TemplateDeactivation.InstantiateDeactivated(template, zone.Position, zone.Transform.Rotation, network.Transform);
            playspace.AssociateWithTeleportZone(zone);
            playspace.SceneObject.SetActive(true);
        }
    }

    private void SceneGroupTransitionBegan(SceneGroupDefinition fromGroup, SceneGroupDefinition toGroup)
    {
        CleanupNullTrackedItems();
        BringBackHiddenItems(TeleportManager.Instance.CurrentZone);
        BringBackMissedItems(alsoAsleep: true);
        if (fromGroup is not null && destroyAllLostItemsWhenChangingSceneGroup) DestroyLostItemsOf(fromGroup);
        if (destroyAllFloorItemsWhenChangingSceneGroup)
        {
            int count = DestroyFloorItems(null);
            if (count > 0) Log.Info($"ItemRetrievalManager destroyed {count} items that were left on the floor when exiting the SceneGroup", this);
        }
        else if (destroyAllHomedItemsOnFloorWhenChangingSceneGroup)
        {
            int count = DestroyFloorItems(FindKindsWithHomesOffTheFloor());
            if (count > 0)
                Log.Info($"ItemRetrievalManager destroyed {count} items on the floor (since they have homes that will replace them) when exiting the SceneGroup", this);
        }
    }

    private void DestroyLostItemsOf(SceneGroupDefinition group)
    {
        int count = 0;
        for (int i = trackedItems.Count - 1; i >= 0; i--)
        {
            var (tracked, item) = (trackedItems[i], trackedItems[i].Item);
            if (tracked.PositionState != PositionStates.Lost || item.IsCurrInHand || item.Get<ItemRetrievalDontDestroy>() != null) continue;
            if (AttachItem.IsItemAttachedToParent(item.WorldItem)) continue; // it goes where its thing goes, as a filter in an engine below deck
            if (item.GetSceneController() is not { } scene || MultiSceneController.Instance.GetGroupBySceneController(scene) != group) continue;
            if (!ItemRetrievalSettings.ShouldDestroyIfLostWhenChangingSceneGroup(item.WorldItem, defaultSetting: true)) continue;

            trackedItems.RemoveAt(i);
            Destroy(item.SceneObject);
            count++;
        }
        if (count > 0) Log.Info($"ItemRetrievalManager destroyed {count} Lost items from {group.Name} when exiting the SceneGroup", this);
    }

    private int DestroyFloorItems(List<WorldItemData> kinds)
    {
        int count = 0;
        foreach (var playspace in playspaces) count += playspace.DestroyAllItemsOnFloor(kinds);
        return count;
    }

    private void SceneGroupReady(SceneGroupDefinition group)
    {
        foreach (var playspace in playspaces) playspace.CaptureItemsOnFloorAsDefaultState();
        RefreshAllRetrievalSpots();
        OnRetrievalZonesBecomeReady?.Invoke();
    }

    private void SceneChanged(SceneController scene) => RefreshAllRetrievalSpots();
}
