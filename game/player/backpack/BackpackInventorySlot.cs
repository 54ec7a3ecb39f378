using QuillfenVR;

/// <summary>A slot of the backpack: knows what is in it, and reports what comes and goes.</summary>
public class BackpackInventorySlot : Component
{
    [Authored] private AttachPoint attachPoint;

    private AttachItemAssimilator itemAssimilator;

    public AttachPoint AttachPoint => attachPoint;
    public PickupableItem Item { get; private set; }
    public bool HasItem => Item != null;

    /// <summary>A hand behind the shoulder packs things while it is closed.</summary>
    protected override void OnCreated() => attachPoint.OnChildWillAttach += TakeUpLoad;

    protected override void OnEnabled()
    {
        attachPoint.OnChildAttached += AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached += AttachPoint_OnChildDetached;
        Item = attachPoint.HasChildren ? attachPoint.FirstAttachedItem.PickupableItem : null;
        HoldTogether();
    }

    protected override void OnDisabled()
    {
        attachPoint.OnChildAttached -= AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached -= AttachPoint_OnChildDetached;
    }

    /// <summary>Teaches things to hang in a backpack that don't know how.</summary>
    public void SetItemAssimilator(AttachItemAssimilator assimilator) => itemAssimilator = assimilator;

    /// <param name="doForceAttach">Puts it here in place of what there is; otherwise it hangs here already.</param>
    public void SetItem(PickupableItem item, bool doForceAttach)
    {
        if (item == Item) return;

        if (doForceAttach)
        {
            var attachItem = itemAssimilator == null ? item.WorldItem.GetPropertyItem<AttachItem>() : itemAssimilator.Assimilate(item.WorldItem)?.AttachItem;
            if (attachItem == null)
            {
                Log.Error($"Item '{item.Name}' could not be assimilated into backpack attach relation.", this);
                return;
            }
            attachPoint.ForceDetachChildren(playEffects: true);
            attachItem.ForceAttachTo(attachPoint, playEffects: true, mute: false);
        }
        Item = item;
    }

    /// <summary>The fruit in a bowl is packed with it, and as small in there that only the whole can be taken out.</summary>
    private void TakeUpLoad(AttachPoint point, Attachment attachment) => HostedContentsMover.TakeUp(attachment.ChildItem.WorldItem);

    private void HoldTogether()
    {
        if (HasItem) Item.Get<HostedContentsMover>()?.HoldTogether();
    }

    private void AttachPoint_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        SetItem(attachment.ChildItem.PickupableItem, doForceAttach: false);
        HoldTogether();
        if (attachment.ChildItem.WorldItem.GetPropertyItem<CameraPicture>() is { } photo) PhotoStorageManager.Instance?.SavePhoto(photo);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_ITEM_ADDED_TO_BACKPACK, AnalyticsEvents.DATA_ITEM_ADDED_TO_BACKPACK, attachment.ChildItem.WorldItem.Data.ItemName);
    }

    private void AttachPoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        Item = null;
        AnalyticsManager.CustomEvent(
            AnalyticsEvents.EVENT_ITEM_REMOVED_FROM_BACKPACK,
            AnalyticsEvents.DATA_ITEM_REMOVED_FROM_BACKPACK,
            attachment.ChildItem.WorldItem.Data.ItemName);
    }
}
