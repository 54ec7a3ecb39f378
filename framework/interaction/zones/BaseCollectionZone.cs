/*
 * Finds the item that a collider in a zone belongs to, so that the base class can count colliders
 * per item. Exits don't go out from here: the zone puts itself in the queue of a singleton, which
 * has them sent in its late pass.
 */
namespace QuillfenVR;

public class PhysicsItemTriggerInfo(PhysicsItem item) : ZoneEntry(item);

/// <summary>Reports the items that are inside its triggers.</summary>
public class BaseCollectionZone : CollectionZone<BaseCollectionZone, PhysicsItemTriggerInfo>
{
    [Authored] private bool ignoreTriggers = true;

    public bool IgnoreTriggers => ignoreTriggers;

    public void ForceRevalidatePhysicsItemInTrigger(PhysicsItem item) => Revalidate(item);

    protected override PhysicsItem FindItem(Collider collider)
    {
        if ((ignoreTriggers && collider.IsTrigger) || collider.Body is not { } body || !body.TryGet(out PhysicsItem item)) return null;

        // When a lid hangs on a pot and shares its body, the body gives the pot; searching up from
        // the collider gives the lid.
        if (DetectChildrenEnterExit) return item.HasPhysicsItemChildren ? collider.GetAbove<PhysicsItem>() : item;
        if (!item.HasBeenRemoved) return item;

        // The body that carries the collider is on its way out: the item hangs on another.
        var parent = item.GetTopLevelPhysicsItemParent();
        return parent.HasBeenRemoved ? null : parent;
    }

    protected override PhysicsItemTriggerInfo MakeEntry(PhysicsItem item) => new(item);
    protected override void Record(PhysicsItemTriggerInfo entry, Collider collider) => entry.CollidersInside.Add(collider);

    protected override bool QueueExits()
    {
        if (!ManagerBaseCollectionZone.Instance) return false;

        // The queue holds a zone once, however many items leave before the late pass.
        ManagerBaseCollectionZone.Instance.AddBaseCollectionZoneForExitAtEndOfFixedUpdate(this);
        return true;
    }
}

public class ManagerBaseCollectionZone : ZoneExitManager<ManagerBaseCollectionZone>
{
    public void AddBaseCollectionZoneForExitAtEndOfFixedUpdate(BaseCollectionZone zone) => Queue(zone);
}
