using QuillfenVR;
using QuillfenVR.Saving;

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

        hitZone.OnItemEnterTrigger -= HitZone_OnItemEnterTrigger;
        breakableItem.Break(item.WorldItem);
    }
}

/// <summary>Is blown up once and for all, also in saved games.</summary>
public class DestructibleItem : PropertyItem
{
    [Authored] private SceneObject explosionFX;
    [Authored] private SceneObject[] objectsToDisableOnExplosion = [];

    [SaveAndLoad] private bool destroyed;

    public static bool IsDestroyed(WorldItem worldItem) => worldItem.GetPropertyItem<DestructibleItem>() is { destroyed: true };

    public void TriggerDestruction(bool ignoreEffects)
    {
        foreach (var thing in objectsToDisableOnExplosion) thing.SetActive(false);
        if (!ignoreEffects) explosionFX.SetActive(true);
        destroyed = true;
        StateChanged();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (destroyed) TriggerDestruction(ignoreEffects: true);
    }
}
