using QuillfenVR;

public enum ItemOwnerType { None, Player, TradeShop, Stolen, Bots }

/// <summary>Says whose an item is.</summary>
public class OwnedItem : PropertyItem
{
    /// <summary>Never saved: its place says anew who owns what.</summary>
    [Authored] public ItemOwnerType ownerType;
}

public static class OwnershipExtensions
{
    public static void SetItemOwnership(this PickupableItem item, ItemOwnerType owner)
    {
        var owned = item.WorldItem.GetPropertyItem<OwnedItem>();
        if (owned == null) owned = item.Add<OwnedItem>();
        owned.ownerType = owner;
        owned.StateChanged();
    }
}

/// <summary>What the player has taken is the player's.</summary>
public class ChangeOwnershipOnGrabbed : Component
{
    [Authored] private PickupableItem pickupable;
    [Authored] private ItemOwnerType targetOwnership = ItemOwnerType.Player;

    protected override void OnEnabled() => pickupable.OnGrabbed += Pickupable_OnGrabbed;
    protected override void OnDisabled() => pickupable.OnGrabbed -= Pickupable_OnGrabbed;

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => pickupable.SetItemOwnership(targetOwnership);
}
