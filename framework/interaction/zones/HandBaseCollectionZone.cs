/*
 * Tracks which items a hand can reach by following the pointer on each collider, not the
 * collider's own object. FindItem names the item that a collider leads to, MakeEntry opens an
 * entry for an item, and Record has the entry subscribe to the collider's pointer. When a pointer
 * turns to another item, the entry drops the collider and tells the zone, which checks the old
 * item again and admits the collider for the new one. Each subscription has to end with the
 * collider or entry that it was made for.
 */
namespace QuillfenVR;

/// <summary>An item within a hand's reach, by the colliders that lead to it.</summary>
public class HandBasePhysicsItemTriggerInfo(PhysicsItem item) : ZoneEntry(item)
{
    public delegate void PointerChangedHandler(
        HandBasePhysicsItemTriggerInfo info, Collider collider, InteractableColliderPointer pointer, GrabbableItem oldItem, GrabbableItem newItem);

    /// <summary>A collider inside now leads to another item.</summary>
    public event PointerChangedHandler OnColliderPointerGrabbableItemChanged;

    /// <summary>
    /// Subscribes once for each collider added, and `-=` takes off just one: two colliders with the
    /// same pointer need two stops.
    /// </summary>
    public void AddCollider(Collider collider, InteractableColliderPointer pointer)
    {
        CollidersInside.Add(collider);
        pointer.OnGrabbableItemChanged += Pointer_OnGrabbableItemChanged;
    }

    internal override void Forget(int index)
    {
        // Goes first, while the index still leads to this collider.
        StopFollowing(CollidersInside[index]);
        base.Forget(index);
    }

    public override void RemoveAllColliders()
    {
        foreach (var collider in CollidersInside) StopFollowing(collider);
        base.RemoveAllColliders();
    }

    private void StopFollowing(Collider collider)
    {
        if (collider != null && collider.TryGet(out InteractableColliderPointer pointer)) pointer.OnGrabbableItemChanged -= Pointer_OnGrabbableItemChanged;
    }

    public void Pointer_OnGrabbableItemChanged(InteractableColliderPointer pointer, GrabbableItem oldItem, GrabbableItem newItem)
    {
        int place = CollidersInside.FindIndex(c => c.SceneObject == pointer.SceneObject);
        // A call already under way still reaches handlers removed meanwhile, so the collider may
        // have left by now.
        if (place < 0) return;

        // Read before Forget makes the place invalid; listeners then find the entry without this
        // collider.
        var collider = CollidersInside[place];
        Forget(place);
        OnColliderPointerGrabbableItemChanged?.Invoke(this, collider, pointer, oldItem, newItem);
    }
}

/// <summary>A hand's reach: the items that it could grab, found by what each collider leads to.</summary>
public class HandBaseCollectionZone : CollectionZone<HandBaseCollectionZone, HandBasePhysicsItemTriggerInfo>
{
    protected override PhysicsItem FindItem(Collider collider) =>
        collider.TryGet(out InteractableColliderPointer pointer) ? ItemOf(pointer.GrabbableItem) : null;

    /// <summary>
    /// The `is { }` patterns below test the bare reference, so whatever compares equal to null has
    /// to come out as a real null.
    /// </summary>
    private static PhysicsItem ItemOf(GrabbableItem grabbable) =>
        grabbable != null && grabbable.PhysicsItem != null ? grabbable.PhysicsItem : null;

    /// <summary>Counts a collider for the item that it leads to.</summary>
    public void AssociateColliderWithPhysicsItem(Collider collider, InteractableColliderPointer pointer, PhysicsItem item) => Admit(collider, item);

    protected override HandBasePhysicsItemTriggerInfo MakeEntry(PhysicsItem item)
    {
        var entry = new HandBasePhysicsItemTriggerInfo(item);
        entry.OnColliderPointerGrabbableItemChanged += TriggerInfo_OnColliderPointerGrabbableItemChanged;
        return entry;
    }

    protected override void Record(HandBasePhysicsItemTriggerInfo entry, Collider collider) =>
        entry.AddCollider(collider, collider.Get<InteractableColliderPointer>());

    protected override void Remove(HandBasePhysicsItemTriggerInfo entry)
    {
        base.Remove(entry);
        // Undoes what MakeEntry did: an entry that somebody still holds would otherwise go on
        // calling this zone.
        entry.OnColliderPointerGrabbableItemChanged -= TriggerInfo_OnColliderPointerGrabbableItemChanged;
    }

    /// <summary>As when the top of a stack changes: the old item may leave, the new one enters at once.</summary>
    public void TriggerInfo_OnColliderPointerGrabbableItemChanged(
        HandBasePhysicsItemTriggerInfo info, Collider collider, InteractableColliderPointer pointer, GrabbableItem oldItem, GrabbableItem newItem)
    {
        // If the pointer turns from A to B, A's entry has already lost the collider when A is
        // checked here, and B gets it next. A pointer that leads to nothing skips the second step.
        if (ItemOf(oldItem) is { } left) Revalidate(left);
        if (ItemOf(newItem) is { } entered) AssociateColliderWithPhysicsItem(collider, pointer, entered);
    }

    protected override bool QueueExits()
    {
        // Without a manager nothing is queued, and false tells the caller so.
        if (!ManagerHandBaseCollectionZone.Instance) return false;

        ManagerHandBaseCollectionZone.Instance.AddBaseCollectionZoneForExitAtEndOfFixedUpdate(this);
        return true;
    }
}

public class ManagerHandBaseCollectionZone : ZoneExitManager<ManagerHandBaseCollectionZone>
{
    public void AddBaseCollectionZoneForExitAtEndOfFixedUpdate(HandBaseCollectionZone zone) => Queue(zone);
}
