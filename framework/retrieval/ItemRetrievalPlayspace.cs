using PSC;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>What the player can reach from one teleport zone. Its portals enclose it, the floor among them.</summary>
/// <remarks>The manager makes one for each zone. Items become members as they pass a portal; what has lain here from the start needs no notice.</remarks>
public class ItemRetrievalPlayspace : ItemRetrievalZone
{
    private const float CenterHeight = TeleportZone.ROOM_HEIGHT * 0.5f;

    // For zones that clear the way for the player: metres a second, towards the middle and up.
    [Authored] private float pushOnTeleportForce = 100f, pushOnTeleportLift = 10f;
    [Authored] private PickupableItemCollectionZone floorZone;

    /// <summary>Strips along the inner edges.</summary>
    [Authored] private PickupableItemCollectionZone[] wallZones = [];
    [Authored] private ItemRetrievalPortal[] portals = [];
    [Authored] private ItemRetrievalSpotDefinition[] retrievalSpots = [];

    private readonly List<PickupableItem> itemsInPlayspace = [];
    private List<PickupableItem> itemsOnFloorInDefaultState;
    private Transform thisSceneTransientRoot;
    private bool areBoundsCached;
    private Bounds playspaceBounds, droppedZoneBounds;

    public event Action<PickupableItem, ItemRetrievalPlayspace> OnItemEnteredFloorZone;
    public event Action<PickupableItem, ItemRetrievalPlayspace> OnItemExitedFloorZone;

    /// <summary>What lies in it, in the order in which it came.</summary>
    public IReadOnlyList<PickupableItem> ItemsInPlayspace => itemsInPlayspace;
    public TeleportZone AssociatedTeleportZone { get; private set; }
    public PickupableItemCollectionZone FloorZone => floorZone;
    public IReadOnlyList<PickupableItemCollectionZone> WallZones => wallZones;

    public Bounds PlayspaceBounds
    {
        get
        {
            CacheBoundsIfNeeded();
            return playspaceBounds;
        }
    }

    /// <summary>What lies in here is dropped; beyond, it is lost.</summary>
    public Bounds DroppedZoneBounds
    {
        get
        {
            CacheBoundsIfNeeded();
            return droppedZoneBounds;
        }
    }

    private bool IsDebugged => AssociatedTeleportZone != null && AssociatedTeleportZone.DebugItemRetrieval;

    // ---- life ----

    /// <summary>Called once, before the playspace wakes.</summary>
    public void AssociateWithTeleportZone(TeleportZone zone)
    {
        AssociatedTeleportZone = zone;
        Transform.SetParent(zone.Transform.Parent);
        thisSceneTransientRoot = zone.GetTransientSceneRoot();
        UseSpotsOf(zone);
        SceneObject.RemoveCloneFromName();
        Name += $"_{zone.TeleportZoneData.UniqueName}";
        CacheBounds();
    }

    private void UseSpotsOf(TeleportZone zone)
    {
        if (zone.AllBelow<ItemRetrievalSpotDefinition>() is { Length: > 0 } own)
        {
            foreach (var spot in retrievalSpots) DestroyNow(spot.SceneObject);
            retrievalSpots = own;
            return;
        }
        foreach (var spot in retrievalSpots) spot.Transform.LocalPosition = MathUtils.SetY(spot.Transform.LocalPosition, zone.ItemDropOffHeight);
    }

    protected override void OnEnabled()
    {
        foreach (var portal in portals)
        {
            portal.OnItemEnteredPortalTrigger += ItemEnteredPortal;
            portal.OnItemExitedPortalTrigger += ItemExitedPortal;
        }
        ItemRetrievalManager.Instance.RegisterPlayspace(this);
        foreach (var spot in retrievalSpots) spot.RefreshClosestPlayspace(); // those of the zone were there before
        if (AssociatedTeleportZone == null) return;

        AssociatedTeleportZone.OnPlayerEntered += NudgeItems;
        AssociatedTeleportZone.OnRepositioned += ZoneMoved;
        CacheBoundsIfNeeded();
    }

    protected override void OnDisabled()
    {
        foreach (var portal in portals)
        {
            portal.OnItemEnteredPortalTrigger -= ItemEnteredPortal;
            portal.OnItemExitedPortalTrigger -= ItemExitedPortal;
        }
        ItemRetrievalManager.Instance?.UnregisterPlayspace(this);
        if (AssociatedTeleportZone is null) return;

        AssociatedTeleportZone.OnPlayerEntered -= NudgeItems;
        AssociatedTeleportZone.OnRepositioned -= ZoneMoved;
    }

    // ---- geometry ----
    private void CacheBoundsIfNeeded()
    {
        if (!areBoundsCached) CacheBounds();
    }

    private void CacheBounds()
    {
        if (AssociatedTeleportZone == null) return;

        var size = Room.HasActiveConfiguration ? Room.ActiveRoom.Configuration.SizeInMeters : TeleportZone.DEFAULT_LAYOUT_SIZE;
        var center = Transform.Position + (Vector3.Up * CenterHeight);
        playspaceBounds = new Bounds(center, new Vector3(size.x, TeleportZone.ROOM_HEIGHT, size.y) * 0.5f);
        droppedZoneBounds = new Bounds(center + AssociatedTeleportZone.ItemLostThresholdOffset, AssociatedTeleportZone.ItemLostThresholdSize * 0.5f);
        areBoundsCached = true;
    }

    private void ZoneMoved(TeleportZone zone) => CacheBounds();

    public bool IsItemPhysicallyInsidePlayspace(PickupableItem item) => IsPositionInsidePlayspace(item.Transform.Position) || IsItemWithinAnyTrigger(item);

    private bool IsPositionInsidePlayspace(Vector3 position)
    {
        for (int i = 0; i < portals.Length; i++)
        {
            if (portals[i].IsPositionInside(position)) continue;

            if (IsDebugged)
                Log.Info($"{Time.FrameCount}: point is outside portal #{i} (itemPosition={position}, portal={portals[i].DividingPlanePosition})", this);
            return false;
        }
        return true;
    }

    private bool IsItemWithinAnyTrigger(PickupableItem item)
    {
        foreach (var portal in portals)
            if (portal.ItemZone.CollectionList.Contains(item)) return true;
        return false;
    }

    // ---- members ----
    public bool ForceItemEnter(PickupableItem item) => InternalItemEnter(item);
    public bool ForceItemExit(PickupableItem item) => InternalItemExit(item);

    /// <summary>False for one that was here already.</summary>
    internal bool InternalItemEnter(PickupableItem item)
    {
        if (item == null) return false;

        bool isNew = !itemsInPlayspace.Contains(item);
        if (isNew)
        {
            itemsInPlayspace.RemoveAll(static gone => gone == null);
            itemsInPlayspace.Add(item);
            SendItemEnteredEvent(item);
        }
        AssignItemToMySceneIfNeeded(item);
        return isNew;
    }

    internal bool InternalItemExit(PickupableItem item)
    {
        if (item == null || !itemsInPlayspace.Remove(item)) return false;

        SendItemExitedEvent(item);
        return true;
    }

    /// <summary>An item belongs to the scene in which it lies, or it would go with another.</summary>
    public void AssignItemToMySceneIfNeeded(PickupableItem item)
    {
        if (!MultiSceneController.Instance || thisSceneTransientRoot == null || item.SceneObject.Scene.BuildIndex < 0) return;
        if (!item.SceneObject.ActiveInHierarchy) return; // somebody has put it away, as a river its fish, or it sleeps where it lies
        // As a net's second grip, or fruit in a bowl on the way to another place: it goes with that.
        if ((item.WorldItem is { IsPart: true } || item.PhysicsItem is { HasRigidbody: false }) && item.Transform.Parent?.GetAbove<PickupableItem>() is not null) return;
        if (item.IsCurrInHand && TeleportManager.Instance.IsTeleporting) return; // the place that is being left may be about to sleep
        // The player brings it to a place that still sleeps, also as a tool on the hand, or drops it before the door or the wall to one, and would lose it there.
        if (!thisSceneTransientRoot.SceneObject.ActiveInHierarchy && (item.PhysicsItem is { IsBeingHeld: true } || !IsBeyondPlayer(item.Transform.Position))) return;
        if (!item.IsCurrInHand && !IsKeptBelow(thisSceneTransientRoot, item)) return;

        if (item.GetTransientSceneRoot() != thisSceneTransientRoot && !AttachItem.IsItemAttachedToParent(item.WorldItem))
            item.Transform.SetParent(thisSceneTransientRoot);
    }

    /// <summary>Whether someone there remembers it. Else it stays with the place that has it: nobody has been in the other one yet, or it is no place but the open between them.</summary>
    internal static bool IsKeptBelow(Transform root, PickupableItem item) =>
        root.GetAbove<ScenePlace>(includeInactive: true) is { } place
            ? root.SceneObject.ActiveInHierarchy || place.WasAwake
            : root.SceneObject.Scene != item.SceneObject.Scene || item.GetAbove<ScenePlace>(includeInactive: true) == null;

    /// <summary>Playspaces of small rooms reach through each other's walls.</summary>
    private bool IsBeyondPlayer(Vector3 position) =>
        IsPositionInsidePlayspace(position)
        && ItemRetrievalManager.Instance.GetPlayspaceByTeleportZone(TeleportManager.Instance.CurrentZone)?.IsPositionInsidePlayspace(position) != true;

    private void ItemEnteredPortal(PickupableItem item, ItemRetrievalPortal portal)
    {
        // While scenes come in, things of theirs pass through places where others stand.
        if (MultiSceneController.Instance && MultiSceneController.Instance.IsLoadingGroup && World.Current.Scenes.Active != SceneObject.Scene) return;

        InternalItemEnter(item);
        if (IsDebugged)
            Log.Info($"{Time.FrameCount}: {item.Name} entered portal ({portal}), must be inside. "
                + $"Inside playspace test: {IsPositionInsidePlayspace(item.Transform.Position)}, itemHeld={item.IsCurrInHand}", this);
        if (portal.ItemZone == floorZone) OnItemEnteredFloorZone?.Invoke(item, this);
    }

    private void ItemExitedPortal(PickupableItem item, ItemRetrievalPortal portal)
    {
        bool isAsleep = !item.SceneObject.ActiveInHierarchy; // with its place, where it still lies
        bool isInside = isAsleep || IsPositionInsidePlayspace(item.Transform.Position);
        if (isInside) InternalItemEnter(item);
        else InternalItemExit(item);
        if (IsDebugged)
            Log.Info($"{Time.FrameCount}: {item.Name} exited portal ({portal}{(isInside ? ") remaining inside playspace. (itemPosition=" : "), leaving playspace. (itemPosition=")}"
                + $"{item.Transform.Position}, itemHeld={item.IsCurrInHand}, checked {portals.Length} portals)", this);
        if (portal.ItemZone == floorZone) OnItemExitedFloorZone?.Invoke(item, this);
    }

    public bool DoesItemExistInsidePlayspace(WorldItemData kind, bool excludeFloorItems)
    {
        foreach (var item in itemsInPlayspace)
            if (item != null && item.WorldItem.Data == kind && !(excludeFloorItems && floorZone.CollectionList.Contains(item))) return true;
        return false;
    }

    public void ForceRefreshItemsInsidePlayspace()
    {
        if (!WorldItemTrackingManager.Instance) return;

        // By number: who hears of it may make or destroy items.
        var items = WorldItemTrackingManager.Instance.AllWorldItems;
        for (int i = 0; i < items.Count; i++)
            if (items[i] != null
                && items[i].PickupableItem.Alive is { } item
                && !itemsInPlayspace.Contains(item)
                && IsItemPhysicallyInsidePlayspace(item))
            {
                InternalItemEnter(item);
            }
    }

    // ---- floor ----
    public PickupableItem GetItemOnFloorByWID(WorldItemData kind) => floorZone.CollectionList.Find(item => item.WorldItem.Data == kind);

    /// <summary>What lies on the floor now, belongs there.</summary>
    public void CaptureItemsOnFloorAsDefaultState() => itemsOnFloorInDefaultState = [.. floorZone.CollectionList];

    /// <param name="kinds">Only these; null for all.</param>
    /// <returns>How many.</returns>
    public int DestroyAllItemsOnFloor(List<WorldItemData> kinds = null)
    {
        int count = 0;
        foreach (var item in floorZone.CollectionList.ToArray())
        {
            if (item == null
                || item.PhysicsItem.IsBeingHeldIncludingParents
                || AttachItem.IsItemAttachedToParent(item.WorldItem)
                || itemsOnFloorInDefaultState?.Contains(item) == true)
            {
                continue;
            }

            if (kinds is not null && !kinds.Contains(item.WorldItem.Data)) continue;
            if (!ItemRetrievalSettings.ShouldDestroyIfLeftOnFloorWhenChangingSceneGroup(item.WorldItem, defaultSetting: true)) continue;

            Destroy(item.SceneObject);
            count++;
        }
        return count;
    }

    // ---- arrival ----
    private void NudgeItems(TeleportZone zone, TeleportZone enteredFrom)
    {
        if (!zone.NudgeItemsInOnArrival) return;

        foreach (var wall in wallZones)
            foreach (var item in wall.CollectionList) NudgeItemInwards(item);
    }

    private void NudgeItemInwards(PickupableItem item)
    {
        if (AttachItem.IsItemAttachedToAnything(item.WorldItem) || item.Rigidbody is not { IsKinematic: false } body || !body) return;

        var outwards = MathUtils.SetY(item.Transform.Position - AssociatedTeleportZone.Position, 0f).Normalized;
        body.Velocity += (outwards * -pushOnTeleportForce) + (Vector3.Up * pushOnTeleportLift);
    }
}
