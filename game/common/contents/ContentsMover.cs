using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Takes loose items along with what they lie in. Until they are let go again they belong to it, and keep their place in it.</summary>
public abstract class ContentsMover : Component
{
    [Authored] private List<WorldItemData> worldItemsToIgnore = [];

    protected readonly List<PhysicsItem> contentsPhysicsItems = [];

    /// <summary>What moves.</summary>
    protected virtual Transform Carrier => Transform;

    /// <summary>Whether items are only parts of the carrier meanwhile, so that nothing can shake them.</summary>
    protected virtual bool TakesBodies => true;

    protected virtual bool CanNest(PhysicsItem item) =>
        item.HasRigidbody && !item.IsBeingHeld && !contentsPhysicsItems.Contains(item)
        && !AttachItem.IsItemAttachedToParent(item.WorldItem) && !worldItemsToIgnore.Contains(item.WorldItem.Data);

    protected void NestAll(BaseCollectionZone zone)
    {
        foreach (var entry in zone.ActivePhysicsItemsTriggerInfo) TryNest(entry.PhysicsItem);
    }

    protected void TryNest(PhysicsItem item)
    {
        if (item && item.WorldItem.GetPropertyItem<PickupableItem>() is { } pickupable && CanNest(item)) Nest(item, pickupable);
    }

    private void Nest(PhysicsItem item, PickupableItem pickupable)
    {
        if (TakesBodies) item.RemoveRigidbody();
        item.Transform.SetParent(Carrier);
        contentsPhysicsItems.Add(item);
        pickupable.OnGrabbed += ItemGrabbed;
    }

    private void ItemGrabbed(GrabbableItem item, InteractionHandController hand) => Unnest(item.PhysicsItem);

    protected void UnnestAll()
    {
        while (contentsPhysicsItems.Count > 0) Unnest(contentsPhysicsItems[0]);
    }

    protected virtual void Unnest(PhysicsItem item)
    {
        if (!contentsPhysicsItems.Remove(item) || !item) return;

        item.WorldItem.GetPropertyItem<PickupableItem>().OnGrabbed -= ItemGrabbed;
        if (TakesBodies) item.WorldItem.PutIntoWorld();
        else if (item.SceneObject.ActiveSelf && !AttachItem.IsItemAttachedToParent(item.WorldItem)) item.Transform.SetParent(Carrier.GetTransientSceneRoot());
    }

    protected override void OnDisabled() => UnnestAll();
}
