/*
 * Listens to a zone and breaks the item when something enters whose data is on the accepted list,
 * passing on what hit it.
 */
using QuillfenVR;

/// <summary>Breaks something when the right thing gets near, as a hammer to a piggy bank.</summary>
public class BreakOnHitBy : Component
{
    [Authored] private BaseCollectionZone hitZone;
    [Authored] private BreakableItem breakableItem;
    [Authored] private List<WorldItemData> acceptedHitItemDatas = [];

    protected override void OnEnabled() => hitZone.OnItemEnterTrigger += HitZone_OnItemEnterTrigger;
    protected override void OnDisabled() => hitZone.OnItemEnterTrigger -= HitZone_OnItemEnterTrigger;

    private void HitZone_OnItemEnterTrigger(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem == null || !acceptedHitItemDatas.Contains(item.WorldItem.Data)) return;

        // Let go before breaking, so that another hit doesn't break it again; OnDisabled may then
        // remove the handler once more without harm.
        hitZone.OnItemEnterTrigger -= HitZone_OnItemEnterTrigger;
        breakableItem.Break(item.WorldItem);
    }
}
