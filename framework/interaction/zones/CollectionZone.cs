namespace QuillfenVR;

/// <summary>The colliders of one item that are inside a zone.</summary>
public abstract class ZoneEntry(PhysicsItem item)
{
    public PhysicsItem PhysicsItem { get; } = item;
    public List<Collider> CollidersInside { get; } = [];

    /// <summary>All colliders have left; the exit goes out in the frame's late pass unless one comes back.</summary>
    internal bool IsWaitingForExit { get; set; }

    public int GetColliderInsideCount() => CollidersInside.Count;
    public bool CheckIsColliderCurrentlyInside(Collider collider) => CollidersInside.Contains(collider);
    public virtual void RemoveAllColliders() => CollidersInside.Clear();
    internal virtual void Forget(int index) => CollidersInside.RemoveAt(index);

    /// <summary>Drops every collider that is gone, switched off, or no longer part of this item's body.</summary>
    public void RevalidateColliders(bool detectChildrenEnterExit)
    {
        var body = detectChildrenEnterExit ? PhysicsItem.GetTopLevelRigidbody() : PhysicsItem.PrimaryRigidbody;
        for (int i = CollidersInside.Count - 1; i >= 0; i--)
        {
            var collider = CollidersInside[i];
            if (collider == null || !collider.IsActive || collider.Body != body) Forget(i);
        }
    }
}

/// <summary>A trigger volume that knows which items are inside it, whatever number of colliders they have.</summary>
/// <remarks>
/// An item enters with its first collider, at once. Exits are sent together in the frame's late pass, so that an item
/// whose colliders leave and come back within a frame makes no noise. To empty a zone, deactivate its object, not the component.
/// </remarks>
public abstract class CollectionZone<TZone, TEntry> : Component, IZoneWithExits
    where TZone : CollectionZone<TZone, TEntry>
    where TEntry : ZoneEntry
{
    [Authored] private bool detectChildrenEnterExit;

    // Things come and go all the time: each call made only once leaves less garbage.
    private readonly Action<PhysicsItem> revalidate;
    private readonly PhysicsItemPairEventHandler revalidateBoth;

    // Then a collider can be in it more than once, and leaves as often.
    private bool? hasSeveralVolumes;

    protected CollectionZone() => (revalidate, revalidateBoth) = (Revalidate, RevalidateBoth);

    /// <summary>The first collider of an item came in.</summary>
    public event Action<PhysicsItem, TZone> OnItemEnterTrigger;

    /// <summary>The last collider of an item has gone.</summary>
    public event Action<PhysicsItem, TZone> OnItemExitTrigger;

    /// <summary>An attached item counts as itself, not as part of the item that it hangs on.</summary>
    public bool DetectChildrenEnterExit => detectChildrenEnterExit;

    /// <summary>Items inside, and those that wait for their exit, in the order in which they came.</summary>
    public List<TEntry> ActivePhysicsItemsTriggerInfo { get; } = [];
    public List<TEntry> ExitReadyPhysicsItems { get; } = [];
    public bool DoesContainAnyActivePhysicsItems => ActivePhysicsItemsTriggerInfo.Count > 0;

    protected abstract PhysicsItem FindItem(Collider collider);
    protected abstract TEntry MakeEntry(PhysicsItem item);
    protected abstract void Record(TEntry entry, Collider collider);

    /// <summary>Asks for this zone's exits to be sent in the late pass. False when nobody sends any.</summary>
    protected abstract bool QueueExits();

    protected override void OnTriggerEntered(Collider other)
    {
        if (FindItem(other) is { } item) Admit(other, item);
    }

    protected void Admit(Collider collider, PhysicsItem item)
    {
        // It has changed bodies in here, as an egg does that was carried in a bowl.
        if (FindOwner(collider) is { } former && !ReferenceEquals(former.PhysicsItem, item)) Revalidate(former.PhysicsItem);

        var entry = Find(item);
        if (entry == null)
        {
            if (!item.Enabled) return;

            entry = MakeEntry(item);
            ActivePhysicsItemsTriggerInfo.Add(entry);
            item.OnCollidersStateChange += revalidate;
            item.OnParentChildHierarchyChange += revalidateBoth;
        }
        else if (entry.CheckIsColliderCurrentlyInside(collider) && !(hasSeveralVolumes ??= SceneObject.All<Collider>().Count(static c => c.IsTrigger) > 1))
            return;

        Record(entry, collider);
        if (entry.GetColliderInsideCount() == 1 && !entry.IsWaitingForExit) PhysicsItemEnteredEvents(item);
    }

    protected override void OnTriggerLeft(Collider other)
    {
        if (FindOwner(other) is not { } entry) return;

        entry.Forget(entry.CollidersInside.IndexOf(other));
        LetGoIfEmpty(entry);
    }

    private void LetGoIfEmpty(TEntry entry)
    {
        if (entry.GetColliderInsideCount() > 0 || entry.IsWaitingForExit) return;

        entry.IsWaitingForExit = true;
        ExitReadyPhysicsItems.Add(entry);
        QueueExits();
    }

    private TEntry Find(PhysicsItem item)
    {
        foreach (var entry in ActivePhysicsItemsTriggerInfo)
            if (ReferenceEquals(entry.PhysicsItem, item)) return entry;
        return null;
    }

    /// <summary>Of whom it was a part when it came in.</summary>
    private TEntry FindOwner(Collider collider)
    {
        foreach (var entry in ActivePhysicsItemsTriggerInfo)
            if (entry.CheckIsColliderCurrentlyInside(collider)) return entry;
        return null;
    }

    /// <summary>Looks again at an item whose colliders or body have changed.</summary>
    protected void Revalidate(PhysicsItem item)
    {
        if (Find(item) is not { } entry) return;

        if (item != null && item.IsActive)
        {
            entry.RevalidateColliders(detectChildrenEnterExit);
            LetGoIfEmpty(entry);
            return;
        }
        // Switched off or destroyed: it leaves at once.
        Remove(entry);
        if (entry.IsWaitingForExit) ExitReadyPhysicsItems.Remove(entry);
        entry.RemoveAllColliders();
        if (item == null)
            Log.Warning(
                "Should not have null physics items in physics item collection zones when revalidating, if this is receieved an exit event was missed, this needs to be fixed");
        else PhysicsItemExitedEvents(item);
    }

    private void RevalidateBoth(PhysicsItem parent, PhysicsItem child)
    {
        Revalidate(parent);
        Revalidate(child);
    }

    protected virtual void Remove(TEntry entry)
    {
        ActivePhysicsItemsTriggerInfo.Remove(entry);
        entry.PhysicsItem.OnCollidersStateChange -= revalidate;
        entry.PhysicsItem.OnParentChildHierarchyChange -= revalidateBoth;
    }

    void IZoneWithExits.SendExits()
    {
        // Handlers may make further items leave, also here: take entries off the front until none is left.
        while (ExitReadyPhysicsItems.Count > 0)
        {
            var entry = ExitReadyPhysicsItems[0];
            ExitReadyPhysicsItems.RemoveAt(0);
            entry.IsWaitingForExit = false;
            if (entry.GetColliderInsideCount() > 0) continue; // came back in time

            Remove(entry);
            if (entry.PhysicsItem == null) Log.Warning("PhysicsItemCollectionZone TriggerInfo should always contain physics item");
            else PhysicsItemExitedEvents(entry.PhysicsItem);
        }
    }

    public void ClearExistingPhysicsItemsAndFireEvents()
    {
        foreach (var entry in ActivePhysicsItemsTriggerInfo)
        {
            entry.RemoveAllColliders();
            if (entry.IsWaitingForExit) continue;

            entry.IsWaitingForExit = true;
            ExitReadyPhysicsItems.Add(entry);
        }
        if (ExitReadyPhysicsItems.Count > 0) QueueExits();
    }

    protected override void OnDisabled()
    {
        if (!SceneObject.ActiveInHierarchy) ClearExistingPhysicsItemsAndFireEvents();
    }

    public void PhysicsItemEnteredEvents(PhysicsItem item) => OnItemEnterTrigger?.Invoke(item, (TZone)this);
    public void PhysicsItemExitedEvents(PhysicsItem item) => OnItemExitTrigger?.Invoke(item, (TZone)this);

    public void DeactiveWarningMessage() => Log.Warning(
        "It is recommended that you deactivate the gameobject the WorldItemEnterExitTriggerEvents and trigger collider are on instead of disabling "
        + $"the WorldItemEnterExitTriggerEvents or the trigger collider directly as exit/enter events will be unreliable:{Name}", SceneObject);
}

internal interface IZoneWithExits
{
    void SendExits();
}

/// <summary>Sends the exits of all zones of a kind, once a frame.</summary>
public abstract class ZoneExitManager<TManager> : SingletonBehaviour<TManager> where TManager : ZoneExitManager<TManager>
{
    private readonly List<IZoneWithExits> endOfFrameExitEventsReadyToFire = [];

    private protected void Queue(IZoneWithExits zone)
    {
        if (!endOfFrameExitEventsReadyToFire.Contains(zone)) endOfFrameExitEventsReadyToFire.Add(zone);
    }

    protected override void OnLateFrame() => CheckForAnyWaitingPhysicsItemsExitEvents();

    public void CheckForAnyWaitingPhysicsItemsExitEvents()
    {
        while (endOfFrameExitEventsReadyToFire.Count > 0)
        {
            var zone = endOfFrameExitEventsReadyToFire[0];
            endOfFrameExitEventsReadyToFire.RemoveAt(0);
            zone.SendExits();
        }
    }
}
