/*
 * Follows one attach point through its events, so that Item mirrors what hangs there while the
 * slot is enabled; each arrival and departure is also sent to analytics under the item's name, and
 * a photo is stored on arrival.
 */
using QuillfenVR;

/// <summary>A slot of the backpack: knows what is in it, and reports what comes and goes.</summary>
public class BackpackInventorySlot : Component
{
    [Authored] private AttachPoint attachPoint;

    public AttachPoint AttachPoint => attachPoint;
    public PickupableItem Item { get; private set; }
    /// <summary>
    /// Also false when the attached thing has no PickupableItem.
    /// </summary>
    public bool HasItem => Item != null;

    protected override void OnEnabled()
    {
        attachPoint.OnChildAttached += AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached += AttachPoint_OnChildDetached;
        // Whatever came or went while the slot was disabled raised no handler here, so Item is
        // read afresh, without reporting it.
        Item = attachPoint.HasChildren ? attachPoint.FirstAttachedItem.PickupableItem : null;
    }

    protected override void OnDisabled()
    {
        attachPoint.OnChildAttached -= AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached -= AttachPoint_OnChildDetached;
    }

    private void AttachPoint_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        Item = attachment.ChildItem.PickupableItem;
        // Without a living photo manager the picture is not stored, but its arrival is still
        // reported.
        if (attachment.ChildItem.WorldItem.GetPropertyItem<CameraPicture>() is { } photo && PhotoStorageManager.Instance) PhotoStorageManager.Instance.SavePhoto(photo);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_ITEM_ADDED_TO_BACKPACK, AnalyticsEvents.DATA_ITEM_ADDED_TO_BACKPACK, attachment.ChildItem.WorldItem.Data.ItemName);
    }

    private void AttachPoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        Item = null;
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_ITEM_REMOVED_FROM_BACKPACK, AnalyticsEvents.DATA_ITEM_REMOVED_FROM_BACKPACK, attachment.ChildItem.WorldItem.Data.ItemName);
    }
}
