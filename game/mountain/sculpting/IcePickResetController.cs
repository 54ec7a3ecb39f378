using QuillfenVR;

/// <summary>With each new block a pick that lies about goes back to its holder.</summary>
public class IcePickResetController : Component
{
    [Authored] private IceSculptingStationController iceSculptingStation;
    [Authored] private AttachPoint icePickAttachPoint;
    [Authored] private PickupableItemCollectionZone collectionZone;
    [Authored] private WorldItemData icePickData;

    protected override void OnEnabled() => iceSculptingStation.OnReset += Station_OnReset;
    protected override void OnDisabled() => iceSculptingStation.OnReset -= Station_OnReset;

    private void Station_OnReset()
    {
        if (icePickAttachPoint.HasChildren) return;

        foreach (var item in collectionZone.CollectionList)
        {
            if (item == null || item.IsCurrInHand || item.WorldItem.Data != icePickData) continue;

            item.WorldItem.GetPropertyItem<AttachItem>().ForceAttachTo(icePickAttachPoint, playEffects: true, mute: false);
            return;
        }
    }
}
