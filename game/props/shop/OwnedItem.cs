using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Whose an item is. Nobody's belongs to whoever takes it first.</summary>
public enum ItemOwnerType { None, Player, TradeShop, Stolen, Bots }

/// <summary>Says whose an item is.</summary>
public class OwnedItem : PropertyItem
{
    /// <summary>Saved, or what was bought would be the shop's again the next day.</summary>
    [Authored, SaveAndLoad] public ItemOwnerType ownerType;

    private EdibleItem edible;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (PickupableItem) PickupableItem.OnGrabbed += Grabbed;
        if (TryGet(out edible)) edible.OnBiteTaken += Bitten;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (PickupableItem is not null) PickupableItem.OnGrabbed -= Grabbed;
        if (edible is not null) edible.OnBiteTaken -= Bitten;
    }

    public void SetOwnership(ItemOwnerType owner)
    {
        ownerType = owner;
        StateChanged();
    }

    /// <summary>What says nothing about its owner is the player's.</summary>
    public static bool IsOwnedByPlayer(WorldItem item) => item.GetPropertyItem<OwnedItem>() is not { } owned || owned.ownerType == ItemOwnerType.Player;

    /// <summary>Taking something of the shop into the hand is no theft yet.</summary>
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (ownerType == ItemOwnerType.None) SetOwnership(ItemOwnerType.Player);
    }

    /// <summary>Eating it is. What is left of stolen food is the player's.</summary>
    private void Bitten(EdibleItem food, MouthController mouth) => PickupableItem.SetItemOwnership(ItemOwnerType.Player, isBeingStolen: true);
}

public static class OwnershipExtensions
{
    public static ItemOwnerType GetItemOwnership(this PickupableItem item) =>
        item.WorldItem.GetPropertyItem<OwnedItem>() is { } owned ? owned.ownerType : ItemOwnerType.None;

    public static void SetItemOwnership(this PickupableItem item, ItemOwnerType owner) => GetOrAdd(item).SetOwnership(owner);

    /// <summary>Goods of the shop that become the player's without a trade are reported as stolen.</summary>
    public static void SetItemOwnership(this PickupableItem item, ItemOwnerType owner, bool isBeingStolen)
    {
        var owned = GetOrAdd(item);
        var before = owned.ownerType;
        if (owner == before) return;

        owned.SetOwnership(owner);
        if (isBeingStolen && owner == ItemOwnerType.Player && before == ItemOwnerType.TradeShop) item.ReportTheft();
    }

    public static void ReportTheft(this PickupableItem item)
    {
        WorldEventsManager.Instance.EventOccurredNoItem(WorldEvents.STOLE_ITEM_TRADESHOP);
        item.SetItemOwnership(ItemOwnerType.Stolen);
    }

    private static OwnedItem GetOrAdd(PickupableItem item)
    {
        var owned = item.WorldItem.GetPropertyItem<OwnedItem>();
        return owned != null ? owned : item.Add<OwnedItem>();
    }
}
