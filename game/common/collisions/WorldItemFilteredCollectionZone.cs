/*
 * Narrows the enter and exit events of a collection zone to items whose data is tracked, and keeps
 * those in a list. The list is changed before the matching event is raised, so handlers already
 * see the new state. Disabling empties it and reports an exit for each item removed.
 */
using QuillfenVR;

/// <summary>Knows which things of certain kinds are in a zone.</summary>
public class WorldItemFilteredCollectionZone : Component
{
    [Authored] private BaseCollectionZone baseCollectionZone;
    [Authored] private List<WorldItemData> trackedWorldItemDatas = [];

    private readonly List<WorldItem> collectionList = [];

    public event Action<WorldItem> OnTrackedWorldItemEntered = delegate { };
    public event Action<WorldItem> OnTrackedWorldItemExited = delegate { };

    /// <summary>What is in the zone, in the order in which it came.</summary>
    public IReadOnlyList<WorldItem> CollectionList => collectionList;
    public BaseCollectionZone BaseCollectionZone => baseCollectionZone;

    protected override void OnEnabled()
    {
        if (!baseCollectionZone) baseCollectionZone = Get<BaseCollectionZone>();
        baseCollectionZone.OnItemEnterTrigger += ItemEntered;
        baseCollectionZone.OnItemExitTrigger += ItemExited;
    }

    protected override void OnDisabled()
    {
        baseCollectionZone.OnItemEnterTrigger -= ItemEntered;
        baseCollectionZone.OnItemExitTrigger -= ItemExited;
        // The loop runs over a copy because it removes from the list itself. An item that a
        // handler has taken out meanwhile gets no second exit.
        foreach (var item in collectionList.ToArray())
            if (collectionList.Remove(item)) OnTrackedWorldItemExited(item);
    }

    private void ItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        if (!trackedWorldItemDatas.Contains(item.WorldItem.Data)) return;

        collectionList.Add(item.WorldItem);
        OnTrackedWorldItemEntered(item.WorldItem);
    }

    private void ItemExited(PhysicsItem item, BaseCollectionZone zone)
    {
        // The kind needs no check: an untracked item was never added, so Remove returns false and
        // nothing is raised.
        if (collectionList.Remove(item.WorldItem)) OnTrackedWorldItemExited(item.WorldItem);
    }
}
