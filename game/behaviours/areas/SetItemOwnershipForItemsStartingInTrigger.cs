using System.Collections;
using QuillfenVR;

/// <summary>Says whose everything is that lies here from the start, and is gone. What a guest has bought and left here stays the guest's.</summary>
public class SetItemOwnershipForItemsStartingInTrigger : Component
{
    [Authored] private PickupableItemCollectionZone zone;
    [Authored] private ItemOwnerType desiredOwnerType = ItemOwnerType.TradeShop;

    protected override void OnStarted() => Start(Mark());

    private IEnumerator Mark()
    {
        yield return null; // the zone has to find them first

        foreach (var item in zone.CollectionList)
            if (item != null && item.GetItemOwnership() == ItemOwnerType.None) item.SetItemOwnership(desiredOwnerType);
        yield return null;

        Destroy(SceneObject);
    }
}
