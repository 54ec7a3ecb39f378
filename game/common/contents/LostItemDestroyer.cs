/*
 * An item is destroyed only after it is both lost and at rest, and the two events may come in
 * either order, so each handler checks the other condition before it schedules. Being dropped or
 * entering a playspace calls the destruction off. The pending list and the delayed calls in
 * TimeManager go together, one call for each listed item.
 */
using QuillfenVR;

/// <summary>Clears away what was lost and has come to rest, unless it comes back in time.</summary>
public class LostItemDestroyer : Component
{
    [Authored] private float delayBeforeDestroy = 1f;
    [Authored] private OneShotEffect destroyEffect;

    private readonly List<PickupableItem> pendingItems = [];

    protected override void OnEnabled()
    {
        var retrieval = ItemRetrievalManager.Instance;
        retrieval.OnItemBecameLost += ItemBecameLost;
        retrieval.OnItemWentBelowVelocityThreshold += ItemCameToRest;
        retrieval.OnItemBecameDropped += ItemBecameDropped;
        retrieval.OnItemEnteredPlayspace += ItemEnteredPlayspace;
    }

    protected override void OnDisabled()
    {
        // The manager may be gone already when the scene is torn down, and its events with it.
        if (ItemRetrievalManager.Instance.Alive is not { } retrieval) return;

        retrieval.OnItemBecameLost -= ItemBecameLost;
        retrieval.OnItemWentBelowVelocityThreshold -= ItemCameToRest;
        retrieval.OnItemBecameDropped -= ItemBecameDropped;
        retrieval.OnItemEnteredPlayspace -= ItemEnteredPlayspace;
    }

    private void ItemBecameLost(TrackedRetrievableItem tracked)
    {
        if (tracked.IsBelowVelocityThreshold) Schedule(tracked.Item);
    }

    private void ItemCameToRest(TrackedRetrievableItem tracked)
    {
        if (tracked.PositionState == TrackedRetrievableItem.PositionStates.Lost) Schedule(tracked.Item);
    }

    private void ItemBecameDropped(TrackedRetrievableItem tracked) => Spare(tracked.Item);
    private void ItemEnteredPlayspace(WorldItem item, ItemRetrievalPlayspace playspace) => Spare(item.GetPropertyItem<PickupableItem>());

    private void Schedule(PickupableItem item)
    {
        // An item that is already waiting keeps its first deadline, and an unstowable one is never
        // scheduled.
        if (!item || pendingItems.Contains(item) || StowableItem.IsStowBehaviour(item.WorldItem, StowBehaviour.Unstowable)) return;

        pendingItems.Add(item);
        TimeManager.Invoke(DestroyItem, item, delayBeforeDestroy);
    }

    private void Spare(PickupableItem item)
    {
        // Only what was listed has a call to cancel, so this does nothing for items that were
        // never lost.
        if (pendingItems.Remove(item)) TimeManager.CancelInvoke(DestroyItem, item);
    }

    private void DestroyItem(object lost)
    {
        var item = (PickupableItem)lost;
        pendingItems.Remove(item);
        // Items destroyed by something else during the delay leave dead entries, which are swept
        // out here.
        pendingItems.RemoveAll(static i => !i);
        if (!item) return;

        // The effect needs the item's position, so it is played before the item is destroyed.
        OneShotEffectManager.Instance?.PlayEffect(destroyEffect, item.Transform.Position, mute: true);
        Destroy(item.SceneObject);
    }
}
