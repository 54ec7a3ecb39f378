namespace QuillfenVR;

/// <summary>Lists the behaviours of one kind that the items inside a zone have: all that can be eaten, blown on, warmed.</summary>
/// <remarks>A behaviour is listed while it is enabled and, if the zone ignores held items, while nobody holds its item or one that it hangs on.</remarks>
[Needs(typeof(BaseCollectionZone))]
public abstract class GenericPropertyItemCollectionZone<T> : Component where T : PropertyItem
{
    [Authored] private BaseCollectionZone baseCollectionZone;
    [Authored] private bool ignoreHeldItems;

    private readonly List<T> collectionList = [];

    // Things come and go all the time: each call made only once leaves less garbage.
    private readonly Action<PropertyItem, bool> hearEnableChange;
    private readonly Action<PhysicsItem> hearHoldStateChange;
    private bool initialized;

    protected GenericPropertyItemCollectionZone() => (hearEnableChange, hearHoldStateChange) = (PropertyItemEnableChange, ItemHoldStateChange);

    public event Action<T> OnPropertyItemEntered;
    public event Action<T> OnPropertyItemExited;

    /// <summary>What is in the zone, in the order in which it came.</summary>
    public List<T> CollectionList => collectionList;
    public int Count => collectionList.Count;

    /// <summary>Set, or beside this. Others may ask before it wakes.</summary>
    public BaseCollectionZone BaseCollectionZone => baseCollectionZone != null ? baseCollectionZone : baseCollectionZone = Get<BaseCollectionZone>();
    public bool IgnoreHeldItems => ignoreHeldItems;

    protected override void OnEnabled() => Initialize();
    protected override void OnStarted() => Initialize();

    private void Initialize()
    {
        if (initialized || BaseCollectionZone == null) return;

        initialized = true;
        baseCollectionZone.OnItemEnterTrigger += PhysicsItemEntered;
        baseCollectionZone.OnItemExitTrigger += PhysicsItemExited;
        // Who hears of one item may switch others off.
        foreach (var entry in baseCollectionZone.ActivePhysicsItemsTriggerInfo.ToArray())
            if (baseCollectionZone.ActivePhysicsItemsTriggerInfo.Contains(entry)) PhysicsItemEntered(entry.PhysicsItem, baseCollectionZone);
    }

    protected override void OnDisabled()
    {
        if (!initialized) return;

        initialized = false;
        baseCollectionZone.OnItemEnterTrigger -= PhysicsItemEntered;
        baseCollectionZone.OnItemExitTrigger -= PhysicsItemExited;
        foreach (var entry in baseCollectionZone.ActivePhysicsItemsTriggerInfo.ToArray()) PhysicsItemExited(entry.PhysicsItem, baseCollectionZone);
    }

    /// <summary>Listens also to an item that has no such behaviour, or a disabled one: that may change while it is inside.</summary>
    protected virtual void PhysicsItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        item.WorldItem.OnPropertyItemEnableChange += hearEnableChange;
        if (ignoreHeldItems) item.OnHoldStateChangeIncludingParents += hearHoldStateChange;
        Review(item.WorldItem.GetPropertyItem<T>());
    }

    protected virtual void PhysicsItemExited(PhysicsItem item, BaseCollectionZone zone)
    {
        item.WorldItem.OnPropertyItemEnableChange -= hearEnableChange;
        item.OnHoldStateChangeIncludingParents -= hearHoldStateChange;
        Remove(item.WorldItem.GetPropertyItem<T>());
    }

    private void PropertyItemEnableChange(PropertyItem behaviour, bool enabled)
    {
        if (behaviour is T wanted) Review(wanted);
    }

    private void ItemHoldStateChange(PhysicsItem item) => Review(item.WorldItem.GetPropertyItem<T>());

    private void Review(T behaviour)
    {
        bool isListed = behaviour is { IsActive: true }
            && !(ignoreHeldItems && behaviour.WorldItem.GetPropertyItem<PhysicsItem>() is { IsBeingHeldIncludingParents: true });
        if (!isListed) Remove(behaviour);
        else if (!collectionList.Contains(behaviour))
        {
            collectionList.Add(behaviour);
            PropertyItemEnteredEvents(behaviour);
        }
    }

    private void Remove(T behaviour)
    {
        if (behaviour is not null && collectionList.Remove(behaviour)) PropertyItemExitedEvents(behaviour);
    }

    protected virtual void PropertyItemEnteredEvents(T behaviour) => OnPropertyItemEntered?.Invoke(behaviour);
    protected virtual void PropertyItemExitedEvents(T behaviour) => OnPropertyItemExited?.Invoke(behaviour);
}

public class PhysicsItemCollectionZone : GenericPropertyItemCollectionZone<PhysicsItem>;
public class PickupableItemCollectionZone : GenericPropertyItemCollectionZone<PickupableItem>;
public class EdibleItemCollectionZone : GenericPropertyItemCollectionZone<EdibleItem>;
public class LickableItemCollectionZone : GenericPropertyItemCollectionZone<LickableItem>;
public class BlowableItemCollectionZone : GenericPropertyItemCollectionZone<BlowableItem>;
public class SprinkleableItemCollectionZone : GenericPropertyItemCollectionZone<SprinkleableItem>;

/// <summary>Heat reaches what is held, and what hangs on other things.</summary>
public class TemperatureItemCollectionZone : GenericPropertyItemCollectionZone<TemperatureItem>
{
    protected override void OnCreated()
    {
        base.OnCreated();
        if (BaseCollectionZone != null && !BaseCollectionZone.DetectChildrenEnterExit)
            Log.Warning($"'DetectChildrenEnterExit' should be enabled on any BaseCollectionZone used by a TemperatureItemCollectionZone ({Name})", SceneObject);
        if (IgnoreHeldItems) Log.Warning($"'ignoreHeldItems' should always be disabled on TemperatureItemCollectionZones ({Name})", SceneObject);
    }
}
