using QuillfenVR;

/// <summary>Swallows what nobody needs any more. What lives, and what the guest would miss, is safe in it.</summary>
public class TrashCan : Component
{
    [Authored] private PickupableItemCollectionZone itemZone;
    [Authored] private OneShotEffect poof1FX;

    protected override void OnEnabled() => itemZone.OnPropertyItemEntered += Swallow;
    protected override void OnDisabled() => itemZone.OnPropertyItemEntered -= Swallow;

    private void Swallow(PickupableItem thing)
    {
        var item = thing.WorldItem;
        if (!StowableItem.IsExpendable(item)) return;

        LivingThingController.DetachLivingThingsInChildren(thing.PhysicsItem);
        OneShotEffectManager.Instance.PlayEffect(poof1FX, item.Transform.Position, item.Transform.Rotation);
        item.Report(WorldEvents.DESTROYED);
        Destroy(item.SceneObject);
    }
}
