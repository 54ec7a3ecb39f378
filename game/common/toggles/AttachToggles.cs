/*
 * Switches scene objects on and off with the state of an item or attach point: attached, held or
 * owned. Each component listens to its events only while enabled. For attaching and holding, the
 * handlers lead to an Apply that turns one set on and the opposite set off; where the item's shape
 * may have changed, its colliders are then recalculated. Ownership only ever switches off.
 */
using QuillfenVR;

/// <summary>Shows whether a point is filled.</summary>
public class ToggleObjectBasedOnAttachedState : Component
{
    [Authored] private AttachPoint point;
    [Authored] private List<SceneObject> objectsToBeActiveWhenFilled = [], objectsToBeInactiveWhenFilled = [];
    [Authored] private List<UniqueObjectData> uniqueObjectsToBeActiveWhenFilled = [], uniqueObjectsToBeInactiveWhenFilled = [];

    /// <summary>
    /// Empty until OnStarted, so an event that comes earlier switches nothing; OnStarted then
    /// catches up from the point's state.
    /// </summary>
    private SceneObject[] allActiveWhenFilled = [], allInactiveWhenFilled = [];

    protected override void OnEnabled()
    {
        point.OnAttached += Filled;
        // A refill counts as filled, just as attaching does.
        point.OnRefilled += Filled;
        point.OnDetached += Emptied;
    }

    protected override void OnDisabled()
    {
        point.OnAttached -= Filled;
        point.OnRefilled -= Filled;
        point.OnDetached -= Emptied;
    }

    protected override void OnStarted()
    {
        // Unique objects are looked up once and joined with the authored ones; later changes reuse
        // these arrays.
        allActiveWhenFilled = [.. objectsToBeActiveWhenFilled, .. uniqueObjectsToBeActiveWhenFilled.Find()];
        allInactiveWhenFilled = [.. objectsToBeInactiveWhenFilled, .. uniqueObjectsToBeInactiveWhenFilled.Find()];
        // Events only tell of changes, so the state at the start has to be asked for.
        Apply(point.IsAttached);
    }

    private void Filled(AttachPoint filled, Attachment attachment) => Apply(true);
    private void Emptied(AttachPoint emptied, Attachment attachment) => Apply(false);

    private void Apply(bool isFilled)
    {
        allActiveWhenFilled.SetActive(isFilled);
        allInactiveWhenFilled.SetActive(!isFilled);
    }
}

/// <summary>Changes an item's shape while it hangs somewhere, or while something hangs on a point.</summary>
public class ToggleObjectBasedOnAttachedItemState : Component
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private AttachItem attachItem;
    [Authored] private List<SceneObject> objectsToBeActiveWhenAttached = [], objectsToBeInactiveWhenAttached = [];
    [Authored] private List<UniqueObjectData> uniqueObjectsToBeActiveWhenFilled = [], uniqueObjectsToBeInactiveWhenFilled = [];

    private SceneObject[] allActiveWhenFilled = [], allInactiveWhenFilled = [];

    protected override void OnCreated()
    {
        allActiveWhenFilled = [.. objectsToBeActiveWhenAttached, .. uniqueObjectsToBeActiveWhenFilled.Find()];
        allInactiveWhenFilled = [.. objectsToBeInactiveWhenAttached, .. uniqueObjectsToBeInactiveWhenFilled.Find()];
        if (attachPoint) Apply(attachPoint.IsAttached);
        // With both set, the item has the last word here: a filled point and a loose item end up
        // as not attached. Later on, whichever event came last decides.
        if (attachItem) Apply(attachItem.IsAttached);
    }

    protected override void OnEnabled()
    {
        // Either source may be left unset, and each is subscribed on its own.
        if (attachPoint)
        {
            attachPoint.OnAttached += PointAttached;
            attachPoint.OnDetached += PointDetached;
        }
        if (!attachItem) return;

        attachItem.OnAttached += ItemAttached;
        attachItem.OnDetached += ItemDetached;
    }

    protected override void OnDisabled()
    {
        // Asks only whether there is a reference, where OnEnabled asks the object itself, so the
        // handlers also come off a point that has been destroyed.
        if (attachPoint is not null)
        {
            attachPoint.OnAttached -= PointAttached;
            attachPoint.OnDetached -= PointDetached;
        }
        if (attachItem is null) return;

        attachItem.OnAttached -= ItemAttached;
        attachItem.OnDetached -= ItemDetached;
    }

    private void PointAttached(AttachPoint point, Attachment attachment) => Apply(true);
    private void PointDetached(AttachPoint point, Attachment attachment) => Apply(false);
    private void ItemAttached(AttachItem item, Attachment attachment) => Apply(true);
    private void ItemDetached(AttachItem item, Attachment attachment) => Apply(false);

    private void Apply(bool isAttached)
    {
        allActiveWhenFilled.SetActive(isAttached);
        allInactiveWhenFilled.SetActive(!isAttached);

        // What was switched may carry colliders.
        var item = attachItem ? attachItem : attachPoint.AttachItem;
        // Its own item goes first, otherwise whatever hangs on the point, which may be nothing
        // after detaching. This has to follow the switching, or the colliders would be counted as
        // they were before.
        if (item && item.PhysicsItem) item.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }
}

/// <summary>Changes an item's shape while a hand holds it.</summary>
public class ToggleObjectBasedOnGrabbedState : Component
{
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private SceneObject[] objectsToActivateOnGrab = [], objectsToDeactivatOnGrab = [];

    /// <summary>For objects that carry colliders.</summary>
    [Authored] private bool refreshColliders;

    /// <summary>
    /// Starts as not held. The objects to deactivate stay as they were authored until the first
    /// grab or release.
    /// </summary>
    protected override void OnCreated() => objectsToActivateOnGrab.SetActive(false);

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbed += Grabbed;
        // This release event leaves out swaps between hands, so handing the item over doesn't put
        // the shape back for a moment.
        grabbableItem.OnReleasedWasNotSwappedBetweenHands += Released;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= Grabbed;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands -= Released;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => Apply(true);
    private void Released(GrabbableItem item, InteractionHandController hand) => Apply(false);

    private void Apply(bool isHeld)
    {
        objectsToActivateOnGrab.SetActive(isHeld);
        objectsToDeactivatOnGrab.SetActive(!isHeld);
        // Comes last, so that the recalculation sees the objects as they are now. Without the
        // flag, or a PhysicsItem, the colliders are left alone.
        if (refreshColliders && grabbableItem.PhysicsItem) grabbableItem.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }
}

/// <summary>Puts away what was only there until an item had its owner.</summary>
public class ToggleObjectBasedOnOwnership : Component
{
    [Authored] private OwnedItem ownedItem;
    [Authored] private ItemOwnerType targetOwnerType;
    [Authored] private SceneObject[] objectsToDisable = [];

    protected override void OnEnabled() => ownedItem.OnPropertyStateChanged += OwnerChanged;
    protected override void OnDisabled() => ownedItem.OnPropertyStateChanged -= OwnerChanged;

    private void OwnerChanged(PropertyItem item)
    {
        // The event tells of a change in the item's state, not which owner it has, so the owner is
        // checked each time. It goes one way: a later change of owner doesn't bring the objects
        // back.
        if (ownedItem.ownerType == targetOwnerType) objectsToDisable.SetActive(false);
    }
}
