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

/// <summary>Breaks in the first hand that takes it, as paper does that is pinned to a wall.</summary>
public class BreakWhenGrabbed : Component
{
    [Authored] private BreakableItem breakableItem;

    protected override void OnEnabled() => breakableItem.Get<GrabbableItem>().OnGrabbed += Grabbable_OnGrabbed;
    protected override void OnDisabled() => breakableItem.Get<GrabbableItem>().OnGrabbed -= Grabbable_OnGrabbed;

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => breakableItem.Break();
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
