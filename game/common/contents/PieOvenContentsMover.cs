/*
 * Things are nested as they enter the zone, on each update while the door's handle is held, and
 * when the hinge begins to animate. They are let go one by one as they leave the zone, or all
 * together when the animation stops with the handle free. Things on the ignore list are exempt
 * only from the first of these ways out.
 */
using QuillfenVR;

/// <summary>What lies on an oven's rack rides along when the rack comes out with the door.</summary>
public class PieOvenContentsMover : ContentsMover
{
    [Authored] private PickupableItemCollectionZone looseItemsZone;

    /// <summary>The door's handle, and what moves with the door.</summary>
    [Authored] private GrabbableItem grabItem;
    [Authored] private AnimateBasedOnHinge hingeMover;
    [Authored] private Transform parentOverride;

    /// <summary>What the oven has put away itself: it stays where it is, even out of the zone.</summary>
    public readonly List<PickupableItem> ignoreItems = [];

    protected override Transform Carrier => parentOverride ? parentOverride : Transform;
    protected override bool TakesBodies => false;

    public void AddPickupableItemToIgnoreList(PickupableItem pickupableItem) => ignoreItems.Add(pickupableItem);
    public void ClearIgnoreItemsList() => ignoreItems.Clear();

    /// <summary>
    /// What already belongs to another physics item moves with that one, and would be torn from it
    /// here.
    /// </summary>
    protected override bool CanNest(PhysicsItem item) => base.CanNest(item) && !item.HasPhysicsItemParent;

    protected override void OnEnabled()
    {
        looseItemsZone.OnPropertyItemEntered += ItemEntered;
        looseItemsZone.OnPropertyItemExited += ItemExited;
        grabItem.OnGrabbedUpdate += DoorHeld;
        hingeMover.OnBeginAnimating += BeginAnimating;
        hingeMover.OnStopAnimating += StopAnimating;
    }

    protected override void OnDisabled()
    {
        looseItemsZone.OnPropertyItemEntered -= ItemEntered;
        looseItemsZone.OnPropertyItemExited -= ItemExited;
        grabItem.OnGrabbedUpdate -= DoorHeld;
        hingeMover.OnBeginAnimating -= BeginAnimating;
        hingeMover.OnStopAnimating -= StopAnimating;
    }

    private void ItemEntered(PickupableItem item) => TryNest(item.PhysicsItem);

    private void ItemExited(PickupableItem item)
    {
        // Switching the oven off can make things exit the zone too, though nothing has moved, so
        // they are kept then.
        if (SceneObject.ActiveInHierarchy && !ignoreItems.Contains(item)) Unnest(item.PhysicsItem);
    }

    private void DoorHeld(GrabbableItem handle, InteractionHandController hand)
    {
        // Repeated on each update because CanNest may have refused a thing earlier that it accepts
        // now.
        NestAll(looseItemsZone.BaseCollectionZone);
        // Bodies are kept awake while the handle is held, so that none sleeps through the rack's
        // movement.
        foreach (var entry in looseItemsZone.BaseCollectionZone.ActivePhysicsItemsTriggerInfo)
            if (entry.PhysicsItem.HasRigidbody) entry.PhysicsItem.PrimaryRigidbody.Wake();
    }

    private void BeginAnimating() => NestAll(looseItemsZone.BaseCollectionZone);

    private void StopAnimating()
    {
        // A door that stops while still in the hand may move on at once, so its load stays nested.
        if (!grabItem.IsCurrInHand) UnnestAll();
    }
}
