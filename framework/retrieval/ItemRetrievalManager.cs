using System.Runtime.CompilerServices;
using PSC;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static QuillfenVR.TrackedRetrievableItem;

namespace QuillfenVR;

/// <summary>Keeps items within the player's reach: what was dropped out of it comes back, and what piles up goes away.</summary>
/// <remarks>
/// Only items that leave every playspace are tracked. Here: settings, life, and what others ask. Beside it: Tracking (the periodic look
/// at dropped and lost items), Hidden (what fell where nobody sees it), Playspaces (who enters and leaves them), Spots (where items come back),
/// Supplies (items without end).
/// </remarks>
[PropertyItemSettings(SaveAndLoad = false)]
public partial class ItemRetrievalManager : SingletonPropertyItem<ItemRetrievalManager>
{
    public class PlayspaceLayoutPairing
    {
        public LayoutConfiguration layout;
        public ItemRetrievalPlayspace playspacePrefab;
    }

    // Set in the template.
    [Authored] private bool visualizeState;
    [Authored] private PlayspaceLayoutPairing[] playspacePrefabsPerLayout = [];

    /// <summary>Where a retrieved item vanishes, and where it arrives.</summary>
    [Authored] private OneShotEffect fxPoofOut, fxPoofIn;

    /// <summary>Kinds that tell conditions of their items; a block of ice counts as what is frozen in it.</summary>
    private readonly ConditionalWeakTable<WorldItem, WorldItemData> proxyItemLookup = [];

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        recentlyDiscardedItems = new WorldItem[recentlyDiscardedItemBufferSize];
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        var (scenes, saves, teleports) = (MultiSceneController.Instance, SaveStateManager.Instance, TeleportManager.Instance);
        scenes.OnSceneGroupTransitionBegan += SceneGroupTransitionBegan;
        scenes.OnSceneGroupReady += SceneGroupReady;
        SceneController.OnAnySceneActivationComplete += SceneChanged;
        SceneController.OnAnySceneDeactivationComplete += SceneChanged;
        saves.OnGameSaved += StateChanged;
        saves.OnGameLoaded += StateChanged;
        teleports.OnWillTeleport += WillTeleport;
        teleports.OnTeleport += Teleported;
        teleports.OnTeleportNetworkRegistered += CreatePlayspaces;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        SceneController.OnAnySceneActivationComplete -= SceneChanged;
        SceneController.OnAnySceneDeactivationComplete -= SceneChanged;
        if (MultiSceneController.Instance.Alive is { } scenes)
        {
            scenes.OnSceneGroupTransitionBegan -= SceneGroupTransitionBegan;
            scenes.OnSceneGroupReady -= SceneGroupReady;
        }
        if (SaveStateManager.Instance.Alive is { } saves)
        {
            saves.OnGameSaved -= StateChanged;
            saves.OnGameLoaded -= StateChanged;
        }
        if (TeleportManager.Instance.Alive is { } teleports)
        {
            teleports.OnWillTeleport -= WillTeleport;
            teleports.OnTeleport -= Teleported;
            teleports.OnTeleportNetworkRegistered -= CreatePlayspaces;
        }
    }

    protected override void OnFrame()
    {
        if (Time.RealNow > lastCheckTime + CHECK_INTERVAL) RefreshTrackedItems(resetAutoRefreshTimer: true);
    }

    // ---- what conditions ask ----

    /// <summary>In a loaded scene, or in the save of another.</summary>
    public static bool DoesItemExistInEntireWorld(WorldItem itemRetrievalManagerWorldItem, UniqueObjectData itemToCheckFor) =>
        SaveStateManager.Instance.SaveState is { } save && save.DoesVirtualInstanceOfUniqueObjectExistWithinSave(itemToCheckFor)
        || UniqueObjectManager.Instance.UniqueObjectExists(itemToCheckFor);

    public static bool DoesAnyInstanceOfItemDataMatchState(WorldItem itemRetrievalManagerWorldItem, WorldItemData itemType, PositionStates state)
    {
        foreach (var tracked in Instance.trackedItems)
            if (tracked.Item != null && tracked.PositionState == state && tracked.Item.WorldItem.Data == itemType) return true;
        return false;
    }

    public static int GetNumberOfItemsThatMatchState(WorldItemData itemType, PositionStates state, bool mustBeRestingVelocity, bool mustBeActive)
    {
        int count = 0;
        foreach (var tracked in Instance.trackedItems)
        {
            if (tracked.Item == null || tracked.PositionState != state || (mustBeRestingVelocity && !tracked.IsBelowVelocityThreshold)) continue;
            if ((!mustBeActive || tracked.Item.SceneObject.ActiveInHierarchy) && Instance.GetItemDataWithProxy(tracked.Item.WorldItem) == itemType) count++;
        }
        return count;
    }

    // ---- items that stand for others ----
    public void SetItemProxy(WorldItem item, WorldItemData countsAs) => proxyItemLookup.AddOrUpdate(item, countsAs);
    public void ClearItemProxy(WorldItem item) => proxyItemLookup.Remove(item);
    public WorldItemData GetItemDataWithProxy(WorldItem item) => proxyItemLookup.TryGetValue(item, out var kind) ? kind : item.Data;
}
