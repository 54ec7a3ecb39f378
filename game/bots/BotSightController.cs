using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A bot's eyes: notice what the player holds up before them for a while, as long as somebody wants to see such a thing.</summary>
public class BotSightController : ItemRequestSystem
{
    private const float InstantlySeen = 10f, ReachBehind = 1f;

    // Set in the template.
    [Authored] private WorldItem worldItem;

    /// <summary>Looks out also while nobody wants anything, where the hardware can afford it.</summary>
    [Authored] private bool systemIsAlwaysActive;
    [Authored] private PerformanceLevel systemAlwaysActiveRequiredPerformance;
    [Authored] private SceneObject sightSystemRoot;
    [Authored] private PickupableItemCollectionZone sightTrigger, instantlyNoticeTrigger;
    [Authored] private SphereCollider sightSphere;
    [Authored] private float timeToNotice = 1f;

    /// <summary>Degrees by which an item may be turned away; open unless set.</summary>
    [Authored] private float min = -360f, max = 360f;

    private readonly List<Tracked> trackedItems = [];
    private float initialSightSphereRadius;

    /// <summary>A wanted item in sight, and the seconds that it has been held there.</summary>
    private sealed record Tracked(WorldItem Item, PickupableItem Pickupable)
    {
        public float Seconds { get; set; }
    }

    protected override void OnCreated()
    {
        systemIsAlwaysActive &= FenPlatformManager.GetPerformanceLevel() >= systemAlwaysActiveRequiredPerformance;
        base.OnCreated();
        initialSightSphereRadius = sightSphere.Radius;
        SetRadiusMultiplier(1f);
    }

    protected override void OnEnabled()
    {
        sightTrigger.OnPropertyItemEntered += ItemEntered;
        sightTrigger.OnPropertyItemExited += ItemLeft;
        if (instantlyNoticeTrigger != null) instantlyNoticeTrigger.OnPropertyItemEntered += ItemSeenAtOnce;
        OnRequestRemoved += RequestRemoved;
    }

    protected override void OnDisabled()
    {
        sightTrigger.OnPropertyItemEntered -= ItemEntered;
        sightTrigger.OnPropertyItemExited -= ItemLeft;
        if (instantlyNoticeTrigger != null) instantlyNoticeTrigger.OnPropertyItemEntered -= ItemSeenAtOnce;
        OnRequestRemoved -= RequestRemoved;
        trackedItems.Clear(); // what is still there enters anew when the bot wakes
    }

    protected override void SetSystemActiveState(bool isActive)
    {
        if (systemIsAlwaysActive) return;

        sightSystemRoot.Transform.SetParent(isActive ? Transform : this.GetTransientSceneRoot(), keepWorldPose: false);
        sightSystemRoot.Transform.SetToDefaultPosRotScale();
        sightSystemRoot.SetActive(isActive);
    }

    /// <summary>Grows ahead; behind the bot it always reaches a metre.</summary>
    public void SetRadiusMultiplier(float multiplier)
    {
        sightSphere.Radius = initialSightSphereRadius * multiplier;
        sightSphere.Center = new Vector3(0f, 0f, sightSphere.Radius - ReachBehind);
    }

    private void ItemEntered(PickupableItem item)
    {
        if (DoesAnyRequestWantSpecificItem(item.WorldItem) && !trackedItems.Exists(t => ReferenceEquals(t.Pickupable, item)))
            trackedItems.Add(new(item.WorldItem, item));
    }

    private void ItemLeft(PickupableItem item) => trackedItems.RemoveAll(t => ReferenceEquals(t.Pickupable, item));
    private void RequestRemoved(ItemRequestSystem system, ItemRequest request) =>
        trackedItems.RemoveAll(t => t.Item != null && t.Item.Data == request.WorldItemData);

    private void ItemSeenAtOnce(PickupableItem item)
    {
        if (!DoesAnyRequestWantSpecificItem(item.WorldItem)) return;

        Report(item.WorldItem, InstantlySeen);
        DoItemAddedEvent(item.WorldItem);
    }

    protected override void OnFrame()
    {
        // From the end: who hears of an item may drop requests, and with them what is tracked.
        for (int i = trackedItems.Count - 1; i >= 0; i--)
        {
            if (i >= trackedItems.Count) continue;

            var tracked = trackedItems[i];
            if (tracked.Item == null || tracked.Pickupable == null) trackedItems.RemoveAt(i);
            else if (tracked.Pickupable.IsCurrInHand && IsTurnedThisWay(tracked.Item)) Watch(tracked);
        }
    }

    private bool IsTurnedThisWay(WorldItem item)
    {
        float angle = Maths.DeltaAngle(0f, -90f - item.Transform.EulerAngles.y);
        return min < angle && angle < max;
    }

    private void Watch(Tracked tracked)
    {
        tracked.Seconds += Time.Delta;
        Report(tracked.Item, tracked.Seconds);
        if (tracked.Seconds < timeToNotice) return;

        tracked.Seconds = 0f;
        DoItemAddedEvent(tracked.Item);
    }

    private void Report(WorldItem item, float amount) =>
        WorldEventsManager.Instance.EventOccurredItemAppliedToItemWithAmount(worldItem.Data, item.Data, WorldEvents.SEEN_BY, amount);
}
