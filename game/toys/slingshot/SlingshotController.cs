/*
 * Keeps one item at a time in play between pouch and shot. A zone entry, a zone exit, a grab of
 * the slingshot or a fresh acorn may lead to TrySlingshotItem, which claims
 * currentSlingshottingItem and starts the shot routine. UpdateAcornGrabberState works out from
 * that field, the hand, the hover rings and the attachment whether acorns are on offer, so it has
 * to be called after one of them changes. Subscriptions made in OnEnabled are mirrored in
 * OnDisabled.
 */
using QuillfenVR;

/// <summary>Shoots whatever small thing is pulled back in its pouch, also acorns of its own.</summary>
/// <remarks>Here: what gets into the pouch, and the slingshot itself. Beside it: the shot, the band, and how a pointer does it.</remarks>
public partial class SlingshotController : Component
{
    private const float UntilReady = 0.35f; // seconds

    // Set in the template.
    [Authored] private PickupableItem thisPickupable;
    [Authored] private AttachItem attachItem;
    [Authored] private GoalData grabSlingshotGoal;

    /// <summary>Around the pouch.</summary>
    [Authored] private PickupableItemCollectionZone slingshotDetectionZone;
    [Authored] private bool onlyAllowHeldItemsAsAmmo = true;

    /// <summary>None for anything.</summary>
    [Authored] private WorldItemDataCollection optionalItemWhitelist;

    /// <summary>Whoever reaches there has an acorn in the hand.</summary>
    [Authored] private GrabbableSpawner acornGrabber;

    /// <summary>
    /// In order of entry, without duplicates, and only things that passed CanBeShot.
    /// </summary>
    private readonly List<PickupableItem> itemsInZone = [];
    private PickupableItem currentSlingshottingItem;

    public event Action<PickupableItem> OnItemInSlingshot = delegate { };

    protected override void OnCreated() => SetHoverRingState(false);

    protected override void OnEnabled()
    {
        slingshotDetectionZone.OnPropertyItemEntered += DetectionZone_ItemEnteredZone;
        slingshotDetectionZone.OnPropertyItemExited += DetectionZone_ItemExitedZone;
        thisPickupable.OnGrabbed += Pickupable_OnGrabbed;
        thisPickupable.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnReleased;
        thisPickupable.OnGrabbedUpdate += Pickupable_OnGrabbedUpdate;
        acornGrabber.OnSpawnGrab += GrabbableSpawner_OnSpawned;
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        OneHandManager.Instance.OnAvailableHandsChanged += OneHandManager_OnOneHandModeChanged;
        Rig.OnHandTrackingUseChanged += MasterHMDAndInputController_OnHandTrackingUseChanged;
        itemsInZone.Clear();
        // What already lies in the zone goes through the same handler as a new arrival, so it
        // meets the same checks and the first may be loaded right away. The list is emptied
        // beforehand, or the duplicate check would turn these items down.
        foreach (var item in slingshotDetectionZone.CollectionList) DetectionZone_ItemEnteredZone(item);
        lineRenderer.Enabled = false;
        RecalculateColliders();
        OneHandManager_OnOneHandModeChanged(IsForOneHand); // the other hand may be back since
    }

    protected override void OnDisabled()
    {
        slingshotDetectionZone.OnPropertyItemEntered -= DetectionZone_ItemEnteredZone;
        slingshotDetectionZone.OnPropertyItemExited -= DetectionZone_ItemExitedZone;
        thisPickupable.OnGrabbed -= Pickupable_OnGrabbed;
        thisPickupable.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnReleased;
        thisPickupable.OnGrabbedUpdate -= Pickupable_OnGrabbedUpdate;
        acornGrabber.OnSpawnGrab -= GrabbableSpawner_OnSpawned;
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        // The manager and the rig may be gone before the slingshot is, hence the checks on both.
        OneHandManager.Instance?.OnAvailableHandsChanged -= OneHandManager_OnOneHandModeChanged;
        if (Rig) Rig.OnHandTrackingUseChanged -= MasterHMDAndInputController_OnHandTrackingUseChanged;
        itemsInZone.Clear();
    }

    // ---- the pouch ----

    private void DetectionZone_ItemEnteredZone(PickupableItem item)
    {
        if (!CanBeShot(item) || attachItem.IsAttached || itemsInZone.Contains(item)) return;

        itemsInZone.Add(item);
        // Only an arrival in an empty list is tried; a second item waits there until an exit
        // leaves it as the only one.
        if (itemsInZone.Count == 1) TrySlingshotItem(item);
    }

    private void DetectionZone_ItemExitedZone(PickupableItem item)
    {
        if (CanBeShot(item) && itemsInZone.Remove(item) && itemsInZone.Count == 1) TrySlingshotItem(itemsInZone[0]);
    }

    /// <summary>
    /// Keeps the slingshot out of its own pouch, whatever the whitelist says.
    /// </summary>
    private bool CanBeShot(PickupableItem item) =>
        item != thisPickupable
        && (optionalItemWhitelist == null || optionalItemWhitelist.Contains(item.WorldItem.Data, topLevelSearch: true));

    public void TrySlingshotItem(PickupableItem item)
    {
        // A refused item is not queued here: it needs another event to be tried again.
        if ((onlyAllowHeldItemsAsAmmo && !item.IsCurrInHand) || currentSlingshottingItem) return;

        // Claimed before the event is raised, so that a listener that calls back into this method
        // is refused.
        currentSlingshottingItem = item;
        OnItemInSlingshot(item);
        Start(AsyncSlingshotItem(item));
        UpdateAcornGrabberState(); // or fruit would bounce off the acorn in the pouch
    }

    private void GrabbableSpawner_OnSpawned(GrabbableItem acorn, GrabbableSpawner spawner)
    {
        // For the fast flight; SlingshotLoad sets it back to discrete when it restores the item.
        if (acorn.Rigidbody != null) acorn.Rigidbody.Detection = Detection.Continuous;
        if (acorn.TryGet(out BreakableItem shell)) shell.Enabled = true;
        // Loads the acorn without waiting for the zone, whose own event for it then finds the
        // pouch taken. The cast requires the spawner to hand out PickupableItems.
        TrySlingshotItem((PickupableItem)acorn);
    }

    public void UpdateAcornGrabberState()
    {
        bool isOffered = !attachItem.HasParent && (thisPickupable.IsCurrInHand || areHoverRingsActive) && !currentSlingshottingItem;
        // Many handlers call this, so only a real switch goes on to schedule a recalculation. Held
        // with an empty pouch gives true; as soon as an acorn is loaded, false.
        if (isOffered == acornGrabber.SceneObject.ActiveSelf) return;

        acornGrabber.SceneObject.SetActive(isOffered);
        TimeManager.Invoke(RecalculateColliders, UntilReady);
    }

    private void RecalculateColliders() => thisPickupable.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();

    // ---- in the hand ----

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (grabSlingshotGoal != null) GoalManager.Instance.CompleteGoal(grabSlingshotGoal);
        SetHoverRingState(false);
        // Something may have been in the zone before the slingshot was picked up. With two or
        // more, none is chosen.
        if (itemsInZone.Count == 1) TrySlingshotItem(itemsInZone[0]);
        UpdateAcornGrabberState();
    }
}
