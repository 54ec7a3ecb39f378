using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static QuillfenVR.TrackedRetrievableItem;

namespace QuillfenVR;

// The look at what is out of reach, several times a second: has it come to rest, does the player see it, is it gone for good?
public partial class ItemRetrievalManager
{
    /// <summary>Real seconds.</summary>
    public const float CHECK_INTERVAL = 0.3f;

    /// <summary>Metres along any axis.</summary>
    public const float MAX_DISTANCE_TO_ALLOW_BEFORE_DESTROY = 5000f;

    /// <summary>Seconds after which an item counts as at rest, however fast it is.</summary>
    [Authored] private float velocityThresholdTimeoutWhenLost = 2f, velocityThresholdTimeoutWhenDropped = 4f;

    /// <summary>Metres a second at which it is at rest anyhow.</summary>
    [Authored] private float minVelocityBeforeRetrieving = 1f;

    /// <summary>Seconds that the player looks at it before it comes back.</summary>
    [Authored] private float minTimeBeforeRetrieving = 1.4f;
    [Authored] private bool requireGazeBeforeRetrieval = true;

    /// <summary>Degrees from where the head points.</summary>
    [Authored] private float gazeConeAngle = 45f;

    private readonly List<TrackedRetrievableItem> trackedItems = [];
    private float lastCheckTime = -1f;

    public event Action<TrackedRetrievableItem> OnItemBecameDropped;
    public event Action<TrackedRetrievableItem> OnItemBecameLost;
    public event Action<TrackedRetrievableItem> OnItemWentBelowVelocityThreshold;

    public void RefreshTrackedItems(bool resetAutoRefreshTimer)
    {
        CheckTrackedItems();
        FireEventsForCheckResults();
        if (resetAutoRefreshTimer) lastCheckTime = Time.RealNow;
    }

    private void CheckTrackedItems()
    {
        bool hasRetrieved = false;
        for (int i = 0; i < trackedItems.Count; i++)
        {
            var tracked = trackedItems[i];
            if (tracked.Item == null || !Check(tracked, ref hasRetrieved) || tracked.IsSettled) trackedItems.Remove(tracked);

            // Whoever went away, this one or others with it: the next one has moved up.
            if (i >= trackedItems.Count || trackedItems[i] != tracked) i--;
        }
    }

    /// <summary>False once the item is destroyed.</summary>
    private bool Check(TrackedRetrievableItem tracked, ref bool hasRetrieved)
    {
        if (IsSceneAsleep(tracked.Item)) return true;

        var position = tracked.Item.Transform.Position;
        if (position != tracked.PreviouslyCheckedPosition)
        {
            tracked.PreviouslyCheckedPosition = position;
            Locate(tracked, position);
            if (tracked.PositionState == PositionStates.Lost && IsOutOfBounds(position) && tracked.Item.Get<ItemRetrievalDontDestroy>() == null)
            {
                Log.Warning($"{tracked.Item.Name} went out of bounds ({position.x}, {position.y}, {position.z}), Destroying", this);
                Destroy(tracked.Item.SceneObject);
                return false;
            }
        }
        tracked.LastVisibleState = !requireGazeBeforeRetrieval || IsSeen(position);

        bool isAtRest = IsAtRest(tracked);
        if (isAtRest != tracked.IsBelowVelocityThreshold || !tracked.HasDoneFirstVelocityCheck)
        {
            (tracked.IsBelowVelocityThreshold, tracked.HasDoneFirstVelocityCheck) = (isAtRest, true);
            tracked.EventFlaggedRest |= isAtRest;
        }
        if (tracked.PositionState == PositionStates.Dropped) ConsiderRetrieval(tracked, ref hasRetrieved);
        else if (WasLeftInFlight(tracked) && !IsPlayerLeaving) BringBackIfMissed(tracked); // on the way back, the spots where it is missed still sleep
        return true;
    }

    /// <summary>What lies in a place that sleeps isn't lost, however far away: it waits there for the player.</summary>
    private static bool IsSceneAsleep(PickupableItem item) => item.GetSceneController() is { SceneObject.ActiveInHierarchy: false };

    /// <summary>How far has it strayed? In a zone that decides over its state, that is no news.</summary>
    private void Locate(TrackedRetrievableItem tracked, Vector3 position)
    {
        var state = IsItemLost(position) ? PositionStates.Lost : PositionStates.Dropped;
        if (tracked.ActualPositionState == PositionStates.InReach || tracked.ActualPositionState == state) return;

        tracked.SetPositionalState(state);
        if (tracked.IsUsingOverrideZone) return;

        if (state == PositionStates.Lost) tracked.EventFlaggedLost = true;
        else tracked.EventFlaggedDropped = true;
    }

    /// <summary>The place is too far away, or no number at all.</summary>
    private static bool IsOutOfBounds(Vector3 position) => !(Vector3.Abs(position).Largest <= MAX_DISTANCE_TO_ALLOW_BEFORE_DESTROY);

    private bool IsSeen(Vector3 position)
    {
        var head = Rig.HMDCamera.Transform;
        return Vector3.Angle(head.Forward, position - head.Position) <= gazeConeAngle;
    }

    private bool IsAtRest(TrackedRetrievableItem tracked) => tracked.Item.Rigidbody == null
        || (tracked.PositionState == PositionStates.Lost && Time.Now >= tracked.TimeBecameLost + velocityThresholdTimeoutWhenLost)
        || (tracked.PositionState == PositionStates.Dropped && Time.Now >= tracked.TimeBecameDropped + velocityThresholdTimeoutWhenDropped)
        || tracked.Item.Rigidbody.Velocity.Length <= minVelocityBeforeRetrieving;

    /// <summary>One at a time comes back, and not while the player is about to leave.</summary>
    private void ConsiderRetrieval(TrackedRetrievableItem tracked, ref bool hasRetrieved)
    {
        var item = tracked.Item;
        if (tracked.RetrievalState == RetrievalStates.Idle)
        {
            if (tracked.LastVisibleState
                && !item.IsCurrInHand
                && tracked.IsBelowVelocityThreshold
                && ItemRetrievalSettings.ShouldRetrieveWhenDropped(item.WorldItem))
            {
                tracked.BeginGaze();
            }
            return;
        }
        if (tracked.RetrievalState != RetrievalStates.Gazing) return;

        if (!tracked.LastVisibleState) tracked.CancelGaze();
        else if (hasRetrieved) return;
        else if (!IsItemLoose(item)) tracked.ResetGazeTimer();
        else if (Time.Now - tracked.LookTimer < minTimeBeforeRetrieving) return;
        else if (IsPlayerLeaving) tracked.CancelGaze();
        else hasRetrieved = TryRetrieveTrackedItem(tracked, ignoreItemInPlayspaceCheck: tracked.IsUsingOverrideZone); // near, and yet out of reach
    }

    private static bool IsPlayerLeaving =>
        TeleportManager.Instance.IsPressingTeleportButton
        || TeleportManager.Instance.IsTeleporting
        || MultiSceneController.Instance.IsChangingSceneOrLoadingGroup;

    private static bool IsItemLoose(PickupableItem item) => item.SceneObject.ActiveInHierarchy && !item.IsCurrInHand
        && !AttachItem.IsItemAttachedToParent(item.WorldItem) && item.Rigidbody is { IsKinematic: false } body && body;

    /// <summary>After the whole look, so that listeners find everything as it is now.</summary>
    private void FireEventsForCheckResults()
    {
        for (int i = 0; i < trackedItems.Count; i++)
        {
            var tracked = trackedItems[i];
            var (isDropped, isLost, isAtRest) = (tracked.EventFlaggedDropped, tracked.EventFlaggedLost, tracked.EventFlaggedRest);
            tracked.EventFlaggedDropped = tracked.EventFlaggedLost = tracked.EventFlaggedRest = false; // a listener may look again at once
            if (isDropped) OnItemBecameDropped?.Invoke(tracked);
            if (isLost) OnItemBecameLost?.Invoke(tracked);
            if (isAtRest) OnItemWentBelowVelocityThreshold?.Invoke(tracked);

            if (tracked.Item == null
                || !(((isDropped || isLost) && tracked.IsBelowVelocityThreshold) || (isAtRest && tracked.PositionState != PositionStates.InReach)))
            {
                continue;
            }

            LogRecentlyDiscardedItem(tracked.Item.WorldItem);
            CheckContinuouslySuppliedItemLimits(tracked.Item.WorldItem.Data);
        }
    }

    // ---- entries, in the order in which tracking began ----
    private TrackedRetrievableItem FindTracked(PickupableItem item)
    {
        foreach (var tracked in trackedItems)
            if (ReferenceEquals(tracked.Item, item)) return tracked;
        return null;
    }

    private TrackedRetrievableItem BeginTrackingItemOrGetEntry(PickupableItem item)
    {
        var tracked = FindTracked(item);
        if (tracked is null) trackedItems.Add(tracked = new TrackedRetrievableItem(item));
        return tracked;
    }

    private void StopTrackingItem(TrackedRetrievableItem tracked) => trackedItems.Remove(tracked);
    private void CleanupNullTrackedItems() => trackedItems.RemoveAll(static tracked => tracked.Item == null);
}
