using QuillfenVR;

/// <summary>Around a shop: goods that leave it without a trade are stolen, until somebody brings them back.</summary>
public class TheftZone : Component
{
    [Authored] private PickupableItemCollectionZone zone;

    protected override void OnEnabled()
    {
        zone.OnPropertyItemEntered += Entered;
        zone.OnPropertyItemExited += Exited;
    }

    protected override void OnDisabled()
    {
        zone.OnPropertyItemEntered -= Entered;
        zone.OnPropertyItemExited -= Exited;
    }

    private static void Entered(PickupableItem item)
    {
        if (item.GetItemOwnership() == ItemOwnerType.Stolen) item.SetItemOwnership(ItemOwnerType.TradeShop);
    }

    /// <summary>What falls asleep with the shop, or is gone, leaves the zone as well.</summary>
    private void Exited(PickupableItem item)
    {
        if (IsActive && item && item.IsActive && item.GetItemOwnership() == ItemOwnerType.TradeShop) item.ReportTheft();
    }
}
