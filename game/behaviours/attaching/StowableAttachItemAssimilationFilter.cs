/*
 * Decides whether an item is assimilated by looking up its stow behaviour in a list, which the
 * mode turns into either the accepted or the refused ones.
 */
using QuillfenVR;

/// <summary>Goes by how items are put away.</summary>
public class StowableAttachItemAssimilationFilter : AttachItemAssimilatorFilter
{
    [Authored] private List<StowBehaviour> stowBehaviourList = [];
    [Authored] private FilterListMode filterListMode = FilterListMode.Whitelist;

    /// <summary>
    /// Without a StowableItem, list and mode are passed over and being pickupable is enough.
    /// </summary>
    public override bool ShouldAssimilate(WorldItem worldItem) => worldItem.GetPropertyItem<StowableItem>() is { } stowable
        ? stowBehaviourList.Contains(stowable.Behaviour) == (filterListMode == FilterListMode.Whitelist)
        : worldItem.PickupableItem != null;
}
