/*
 * Keeps one kind of item present at one spot. Destroyed, strayed or moved items, teleports and
 * scene changes book a delayed check, which asks the closest playspace or counts the items in the
 * world, and calls Refill when one is missing. Refill makes a new item and RetrieveExistingItem
 * brings an old one back; both first go through TryToMakeAvailable, which may clear an attach
 * point. The flag isInvokingCheck allows one booked check at a time, and isInitialCheck marks the
 * first look after a start, a re-enabling or a scene change, whose refill plays no effect.
 */
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static QuillfenVR.TrackedRetrievableItem;

namespace QuillfenVR;

/// <summary>Where one kind of item belongs. It takes that kind back, and sees to it that there always is one.</summary>
public class ItemHomePoint : ItemRetrievalSpotDefinition
{
    public enum HomePointType
    {
        /// <summary>A box that must be free.</summary>
        ClearArea,
        AttachPoint,

        /// <summary>Takes items whatever is there.</summary>
        PointInSpace,
    }

    public enum ItemRule
    {
        /// <summary>One must be in this playspace.</summary>
        RequiredNonUnique,

        /// <summary>There must be so many in the world that the player can get at.</summary>
        RequiredUnique,
    }

    /// <summary>
    /// Seconds before a check, which EnforcePresenceAfterTime still scales by priority.
    /// </summary>
    private const float REPLACE_DELAY_TIME_AFTER_TELEPORT = 0.5f, REPLACE_DELAY_TIME_AFTER_LOST = 0.15f, InitialDelay = 0.1f;

    [Authored] private HomePointType pointType;
    [Authored] private bool homeIsOnFloor;
    [Authored] private ItemRule itemRule;
    [Authored] private WorldItemData worldItemDataToMonitor;
    [Authored] private AttachPoint attachPoint;

    /// <summary>One of them is chosen. An attach point has its own.</summary>
    [Authored] private SceneObject[] prefabToSpawnAsReplacement = [];

    /// <summary>From -1 to 1. Of several homes, the most important one looks first, and the others then find the item there.</summary>
    [Authored] private float priority;
    /// <summary>
    /// Read only under RequiredUnique; the other rule is content with one item in the playspace.
    /// </summary>
    [Authored] private int uniqueQuantity = 1;
    [Authored] private bool _enforceItemPresenceInstantlyOnTeleport;
    [Authored] private bool debugChecks;

    private bool hasStartRun, isInvokingCheck, isRemovingOccupant, isInitialCheck;

    public event Action<ItemHomePoint, WorldItem> OnReplacementCreated;

    /// <summary>What was lost or left on the floor is here again.</summary>
    public event Action<ItemHomePoint, WorldItem> OnItemRetrieved;

    /// <summary>For who rearranges things here: no check is made meanwhile.</summary>
    public bool BypassAutoChecks { get; set; }
    public WorldItemData WorldItemDataToMonitor => worldItemDataToMonitor;
    public ItemRule HomeItemRule => itemRule;
    public bool HomeIsOnFloor => homeIsOnFloor;
    public float Priority => priority;
    /// <summary>
    /// An attach point refills itself in RefillAttachPoint, while the other types spawn from
    /// prefabToSpawnAsReplacement.
    /// </summary>
    public bool NeedsDefinedPrefab => pointType != HomePointType.AttachPoint;

    private static ItemRetrievalManager Manager => ItemRetrievalManager.Instance;

    public void SetWorldItemDataToMonitor(WorldItemData kind) => worldItemDataToMonitor = kind;
    public void SetPrefabToSpawnAsReplacement(SceneObject[] templates) => prefabToSpawnAsReplacement = templates;

    // ---- life ----
    protected override void OnEnabled()
    {
        base.OnEnabled();
        WorldItemTrackingManager.Instance.OnItemDestroyed += ItemDestroyed;
        Manager.OnItemBecameLost += ItemStrayed;
        Manager.OnItemWentBelowVelocityThreshold += ItemStrayed;
        Manager.OnItemEnteredPlayspace += ItemEnteredPlayspace;
        TeleportManager.Instance.OnTeleport += Teleported;
        MultiSceneController.Instance.OnSceneGroupTransitionSettlingTimeBegan += SettlingTimeBegan;
        // On the first enabling OnStarted books the check; only later ones book it here.
        if (hasStartRun) EnforceRulesForFreshState();
    }

    protected override void OnStarted()
    {
        hasStartRun = true;
        EnforceRulesForFreshState();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // A booked check would otherwise still run, and could refill a home that is switched off.
        CancelInvokingCheck();
        WorldItemTrackingManager.Instance?.OnItemDestroyed -= ItemDestroyed;
        TeleportManager.Instance?.OnTeleport -= Teleported;
        MultiSceneController.Instance?.OnSceneGroupTransitionSettlingTimeBegan -= SettlingTimeBegan;
        // When everything is torn down the manager may go first, and then there is nothing to
        // unsubscribe from.
        if (!Manager) return;

        Manager.OnItemBecameLost -= ItemStrayed;
        Manager.OnItemWentBelowVelocityThreshold -= ItemStrayed;
        Manager.OnItemEnteredPlayspace -= ItemEnteredPlayspace;
    }

    // ---- as a spot ----
    public override bool ReliesOnClearAreaChecker => pointType == HomePointType.ClearArea;

    public override bool IsAvailable(WorldItemData kind)
    {
        // A null kind asks about the spot itself, whatever would be put there.
        if (kind != null && kind != worldItemDataToMonitor) return false;

        return pointType switch
        {
            HomePointType.ClearArea => IsClear,
            HomePointType.AttachPoint => attachPoint.IsFreeToBeParent,
            _ => true,
        };
    }

    /// <summary>
    /// Only an attach point can be cleared. A home without a monitored kind gives way to anything;
    /// otherwise only the monitored kind may push others out, and not when one of that kind already
    /// hangs here.
    /// </summary>
    public override bool CouldRemoveCurrentOccupant(WorldItemData kindInExchange)
    {
        if (isRemovingOccupant || pointType != HomePointType.AttachPoint) return false;
        if (worldItemDataToMonitor == null) return true;

        return kindInExchange == worldItemDataToMonitor
            && !attachPoint.AttachedPoints.Exists(p => attachPoint.IsParent && p.AttachItem.WorldItem.Data == worldItemDataToMonitor);
    }

    /// <summary>What hangs here and doesn't belong here goes to another spot.</summary>
    private bool TryToMakeAvailable(WorldItemData kind)
    {
        if (IsAvailable(kind)) return true;
        if (!CouldRemoveCurrentOccupant(kind)) return false;

        DebugLog($"Removing attached items from {this}");
        // Finding new spots for the occupants may lead back to this home. While the flag is set
        // CouldRemoveCurrentOccupant answers no, so the clearing can't start again inside itself.
        isRemovingOccupant = true;
        // The list is copied before the detaching, which takes the points off the attach point and
        // would leave nothing to go through.
        var occupants = attachPoint.AttachedPoints.ConvertAll(static p => p.AttachItem);
        attachPoint.ForceDetachChildren(playEffects: true);
        foreach (var occupant in occupants)
            if (occupant != null && occupant.PickupableItem != null) Manager.TryRetrieveItem(occupant.PickupableItem, spotToIgnore: this);
        isRemovingOccupant = false;
        return true;
    }

    public override bool RetrieveExistingItem(PickupableItem item, OneShotEffect effect)
    {
        // Room is made first, so a wrong kind or a blocked spot ends here with the item left where
        // it is.
        if (!TryToMakeAvailable(item.WorldItem.Data)) return false;
        if (pointType != HomePointType.AttachPoint)
        {
            base.RetrieveExistingItem(item, effect);
            OnItemRetrieved?.Invoke(this, item.WorldItem);
            return true;
        }
        if (item.WorldItem.GetPropertyItem<AttachItem>() is not { } attachItem || attachItem.ForceAttachTo(attachPoint, playEffects: true, mute: false) is null)
            return false;

        PlayEffect(effect, Transform.Rotation);
        return true;
    }

    /// <summary>Of some things there is one only, and a host may just be holding it.</summary>
    private bool IsOnlyOneElsewhere =>
        Array.Exists(prefabToSpawnAsReplacement, static t =>
            t != null
            && t.TryGet(out UniqueObject only)
            && UniqueObjectManager.Instance.UniqueObjectExists(only.UniqueObjectData));

    /// <summary>Makes a new item.</summary>
    public override void Refill(bool immediate, OneShotEffect effect)
    {
        DebugLog($"ItemHomePoint {Name} Refill()");
        // One template whose unique object already exists is enough to stop the refill, even if
        // others could be chosen, because the choice falls only later in SpawnReplacement.
        if (IsOnlyOneElsewhere || !TryToMakeAvailable(worldItemDataToMonitor)) return;

        var item = pointType == HomePointType.AttachPoint ? RefillAttachPoint(immediate) : SpawnReplacement();
        if (item == null) return;

        // The new item is entered into the playspace at once, so that a check soon afterwards
        // finds it and doesn't make another.
        if (item.PickupableItem != null && ClosestPlayspace is { } playspace) playspace.ForceItemEnter(item.PickupableItem);
        if (!isInitialCheck) PlayEffect(effect, Transform.Rotation);
    }

    private WorldItem RefillAttachPoint(bool immediate)
    {
        attachPoint.ForceRefill(immediate, playAudio: true);
        // The refill's result is read back from the attach point; null, when nothing alive hangs
        // there, makes Refill end without entering an item or playing an effect.
        return attachPoint.LastAttachedItem.Alive is { } child ? child.WorldItem : null;
    }

    private WorldItem SpawnReplacement()
    {
        if (prefabToSpawnAsReplacement.Length == 0)
        {
            Log.Error($"{this} needed to spawn a replacement, but prefabToSpawnAsReplacement does not define any.", this);
            return null;
        }
        int choice = SharedRandom.Range(0, prefabToSpawnAsReplacement.Length);
        var item = SpawnUtils.SpawnFromTemplate<WorldItem>(prefabToSpawnAsReplacement[choice], Transform.Position, Transform.Rotation, this.GetTransientSceneRoot());
        if (item == null) Log.Error($"Failed to spawn replacement prefab on {this} (prefab #{choice}), it may not be assigned correctly", this);
        else OnReplacementCreated?.Invoke(this, item);
        return item;
    }

    // ---- when to look ----
    public void EnforceRulesForFreshState()
    {
        // Set before booking: if a check is already waiting, no second one is booked, but the
        // waiting one then counts as the initial one.
        isInitialCheck = true;
        EnforcePresenceAfterTime(InitialDelay);
    }

    private void EnforcePresenceAfterTime(float seconds)
    {
        // A request during a booked check is dropped, even if its own delay is shorter, so a burst
        // of events leads to one look.
        if (BypassAutoChecks || isInvokingCheck || !IsActive) return; // the journey that is being told may just have put it to sleep

        DebugLog($"{this} EnforcePresenceAfterTime({seconds})");
        isInvokingCheck = true;
        // Priority stretches or shortens the delay: after a teleport, 0.5 seconds become 0.25 at
        // priority 1, stay 0.5 at 0 and become 0.75 at -1. The later homes then find what the
        // first one made.
        TimeManager.Invoke(EnforceItemPresenceIfNeeded, seconds * (1f - (0.5f * priority)));
    }

    private void CancelInvokingCheck()
    {
        DebugLog($"{this} CancelInvokingCheck (isInvoking={isInvokingCheck})");
        if (isInvokingCheck) TimeManager.CancelInvoke(EnforceItemPresenceIfNeeded);
        isInvokingCheck = false;
    }

    private void SettlingTimeBegan(SceneGroupDefinition from, SceneGroupDefinition to) => EnforceRulesForFreshState();

    private void ItemDestroyed(WorldItem item)
    {
        if (item.Data == worldItemDataToMonitor) EnforcePresenceAfterTime(REPLACE_DELAY_TIME_AFTER_LOST);
    }

    private void ItemStrayed(TrackedRetrievableItem tracked)
    {
        // Being lost and coming to rest are told by separate events, in either order. Both lead
        // here, and only when both hold is a check booked, so an item still in flight isn't
        // replaced.
        if (tracked.IsBelowVelocityThreshold
            && (tracked.PositionState == PositionStates.Lost || AttachItem.IsItemAttachedToParent(tracked.Item.WorldItem)) // what sticks out there won't come back by itself
            && Manager.GetItemDataWithProxy(tracked.Item.WorldItem) == worldItemDataToMonitor)
        {
            EnforcePresenceAfterTime(REPLACE_DELAY_TIME_AFTER_LOST);
        }
    }

    private void ItemEnteredPlayspace(WorldItem item, ItemRetrievalPlayspace playspace)
    {
        // An item of this kind that turns up in another playspace may have left this one. Under
        // RequiredUnique it still counts wherever it is, so nothing needs checking.
        if (itemRule == ItemRule.RequiredNonUnique && item.Data == worldItemDataToMonitor && playspace != ClosestPlayspace)
            EnforcePresenceAfterTime(REPLACE_DELAY_TIME_AFTER_LOST);
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        // An item brought back from the floor already fills the home, so no check follows.
        if (TryTakeItemFromFloor(to, from)) return;

        if (!_enforceItemPresenceInstantlyOnTeleport) EnforcePresenceAfterTime(REPLACE_DELAY_TIME_AFTER_TELEPORT);
        else if (!BypassAutoChecks)
        {
            // A check still waiting would look a second time after this immediate one. The bypass
            // is tested above because the direct call doesn't pass through
            // EnforcePresenceAfterTime.
            CancelInvokingCheck();
            EnforceItemPresenceIfNeeded();
        }
    }

    /// <summary>Tidied up while the player sees nothing.</summary>
    private bool TryTakeItemFromFloor(TeleportZone to, TeleportZone from)
    {
        if (itemRule != ItemRule.RequiredNonUnique || worldItemDataToMonitor == null || ClosestPlayspace is not { } playspace) return false;
        // Only the playspace being left or entered is tidied, and an item in the hand stays with
        // the player.
        if (playspace.AssociatedTeleportZone is not { } zone
            || (zone != to && zone != from)
            || playspace.GetItemOnFloorByWID(worldItemDataToMonitor) is not { IsCurrInHand: false } item)
        {
            return false;
        }

        DebugLog($"{worldItemDataToMonitor.Name} found on floor during teleport, retrieving to home point {this}");
        return RetrieveExistingItem(item, null);
    }

    // ---- the look ----
    private void EnforceItemPresenceIfNeeded()
    {
        // Cleared before anything else, so that EnforceNumberInWorld can book the next check from
        // within this one.
        isInvokingCheck = false;
        // Without a playspace isInitialCheck stays set, and the next check still counts as the
        // initial one.
        if (ClosestPlayspace is not { } playspace) return;

        if (itemRule == ItemRule.RequiredUnique) EnforceNumberInWorld(playspace);
        else
        {
            // What already lies in the playspace has to be known before the question below, or a
            // second item would be made beside it.
            if (isInitialCheck) playspace.ForceRefreshItemsInsidePlayspace();
            // An item on the floor counts as present; it is fetched home on a teleport, not
            // replaced.
            if (!playspace.DoesItemExistInsidePlayspace(worldItemDataToMonitor, excludeFloorItems: false)) RefillNow();
        }
        isInitialCheck = false;
    }

    private void EnforceNumberInWorld(ItemRetrievalPlayspace playspace)
    {
        if (MultiSceneController.Instance.IsChangingSceneOrLoadingGroup) return;

        // Only resting, active items count as lost, and only enabled ones in the total, so the
        // difference is what the player can get at. With 3 enabled, 2 lost and a quantity of 2, 1
        // is left and the check goes on.
        int lost = ItemRetrievalManager.GetNumberOfItemsThatMatchState(worldItemDataToMonitor, PositionStates.Lost, mustBeRestingVelocity: true, mustBeActive: true);
        int enabled = WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(worldItemDataToMonitor, includeDisabled: false);
        string counts = debugChecks ? $"numberLost={lost}, totalEnabled={enabled}, numberAccessible={enabled - lost}" : "";
        DebugLog($"ItemHomePoint {Name} enforcing: {counts}");
        if (enabled - lost >= uniqueQuantity) return;

        // One within reach here stops the refill, even when the count falls short.
        if (playspace.DoesItemExistInsidePlayspace(worldItemDataToMonitor, excludeFloorItems: false))
        {
            if (debugChecks && uniqueQuantity == 1)
                Log.Error($"Even though {Name} thought it needed to refill an item, one of its WID exists in the playspace! Aborting refill.\n{counts}", this);
            return;
        }
        RefillNow();
        // Each look makes one item at most, so a larger quantity calls for another look.
        if (uniqueQuantity > 1) EnforcePresenceAfterTime(REPLACE_DELAY_TIME_AFTER_LOST);
    }

    private void RefillNow() => Refill(immediate: !SceneObject.ActiveInHierarchy, effect: null);

    private void DebugLog(string message)
    {
        if (debugChecks) Log.Info(message, this);
    }
}
