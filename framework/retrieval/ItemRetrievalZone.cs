using static QuillfenVR.TrackedRetrievableItem;

namespace QuillfenVR;

public delegate void ItemRetrievalZoneHandler(PickupableItem item, ItemRetrievalZone zone);

/// <summary>An area that matters to what becomes of dropped items.</summary>
public abstract class ItemRetrievalZone : Component
{
    public event ItemRetrievalZoneHandler OnItemEnteredZone;
    public event ItemRetrievalZoneHandler OnItemExitedZone;

    public void SendItemEnteredEvent(PickupableItem item) => OnItemEnteredZone?.Invoke(item, this);
    public void SendItemExitedEvent(PickupableItem item) => OnItemExitedZone?.Invoke(item, this);
}

/// <summary>Decides over the state of what lies in it: a shop window out of reach is no loss, and a well near by is one.</summary>
public class ItemRetrievalStateOverrideZone : ItemRetrievalZone
{
    [Authored] private PositionStates overrideType;
    [Authored] private PickupableItemCollectionZone collectionZone;

    public PositionStates OverrideType => overrideType;
    public PickupableItemCollectionZone CollectionZone => collectionZone;

    // The manager itself sees to what is inside already.
    protected override void OnEnabled()
    {
        ItemRetrievalManager.Instance.RegisterOverrideZone(this);
        collectionZone.OnPropertyItemEntered += SendItemEnteredEvent;
        collectionZone.OnPropertyItemExited += SendItemExitedEvent;
    }

    protected override void OnDisabled()
    {
        collectionZone.OnPropertyItemEntered -= SendItemEnteredEvent;
        collectionZone.OnPropertyItemExited -= SendItemExitedEvent;
        ItemRetrievalManager.Instance?.UnregisterOverrideZone(this);
    }
}

/// <summary>A side of a playspace: a plane, and a volume around it that sees who passes.</summary>
public class ItemRetrievalPortal : Component
{
    [Authored] private BoxCollider boxCollider;

    /// <summary>Outwards, in the portal's own space.</summary>
    [Authored] private Vector3 planeNormal = Vector3.Forward;
    [Authored] private PickupableItemCollectionZone itemZone;

    public event Action<PickupableItem, ItemRetrievalPortal> OnItemEnteredPortalTrigger;
    public event Action<PickupableItem, ItemRetrievalPortal> OnItemExitedPortalTrigger;

    public Vector3 DividingPlanePosition { get; private set; }
    public Plane DividingPlane { get; private set; }
    public PickupableItemCollectionZone ItemZone => itemZone;

    public bool IsPositionInside(Vector3 position) => !DividingPlane.IsInFront(position);

    protected override void OnCreated() => RebuildPlane();

    protected override void OnEnabled()
    {
        RebuildPlane();
        itemZone.OnPropertyItemEntered += ItemEntered;
        itemZone.OnPropertyItemExited += ItemExited;
    }

    protected override void OnStarted() => RebuildPlane();

    protected override void OnDisabled()
    {
        itemZone.OnPropertyItemEntered -= ItemEntered;
        itemZone.OnPropertyItemExited -= ItemExited;
    }

    private void RebuildPlane()
    {
        DividingPlanePosition = boxCollider.Transform.Position;
        DividingPlane = new Plane(Transform.ToWorldDirection(planeNormal), DividingPlanePosition);
    }

    private void ItemEntered(PickupableItem item) => OnItemEnteredPortalTrigger?.Invoke(item, this);
    private void ItemExited(PickupableItem item) => OnItemExitedPortalTrigger?.Invoke(item, this);
}
