using QuillfenVR;

/// <summary>What lies on an oven's rack rides along when the rack comes out with the door.</summary>
public class PieOvenContentsMover : ContentsMover
{
    private const float OverRack = 0.02f, BetweenPlaces = 0.04f; // metres

    private static readonly int Things = LayerSettings.Mask("Interactable");

    private readonly Collider[] found = new Collider[16];

    [Authored] private PickupableItemCollectionZone looseItemsZone;

    /// <summary>Over the open door, which would fling off what lies there.</summary>
    [Authored] private BaseCollectionZone doorZone;

    /// <summary>The door's handle, and what moves with the door.</summary>
    [Authored] private GrabbableItem grabItem;
    [Authored] private AnimateBasedOnHinge hingeMover;
    [Authored] private Transform parentOverride;

    /// <summary>What the oven has put away itself: it stays where it is, even out of the zone.</summary>
    public readonly List<PickupableItem> ignoreItems = [];

    protected override Transform Carrier => parentOverride ? parentOverride : Transform;
    protected override bool TakesBodies => false;

    public void AddPickupableItemToIgnoreList(PickupableItem pickupableItem) => ignoreItems.Add(pickupableItem);
    public void ClearIgnoreItemsList() => ignoreItems.Clear();

    protected override bool CanNest(PhysicsItem item) => base.CanNest(item) && !item.HasPhysicsItemParent;

    protected override void OnEnabled()
    {
        looseItemsZone.OnPropertyItemEntered += ItemEntered;
        looseItemsZone.OnPropertyItemExited += ItemExited;
        grabItem.OnGrabbedUpdate += DoorHeld;
        hingeMover.OnBeginAnimating += BeginAnimating;
        hingeMover.OnStopAnimating += StopAnimating;
    }

    protected override void OnDisabled()
    {
        looseItemsZone.OnPropertyItemEntered -= ItemEntered;
        looseItemsZone.OnPropertyItemExited -= ItemExited;
        grabItem.OnGrabbedUpdate -= DoorHeld;
        hingeMover.OnBeginAnimating -= BeginAnimating;
        hingeMover.OnStopAnimating -= StopAnimating;
    }

    private void ItemEntered(PickupableItem item) => TryNest(item.PhysicsItem);

    private void ItemExited(PickupableItem item)
    {
        if (SceneObject.ActiveInHierarchy && !ignoreItems.Contains(item)) Unnest(item.PhysicsItem);
    }

    private void DoorHeld(GrabbableItem handle, InteractionHandController hand)
    {
        NestAll(looseItemsZone.BaseCollectionZone);
        foreach (var entry in looseItemsZone.BaseCollectionZone.ActivePhysicsItemsTriggerInfo)
            if (entry.PhysicsItem.HasRigidbody) entry.PhysicsItem.PrimaryRigidbody.Wake();
    }

    private void BeginAnimating()
    {
        NestAll(looseItemsZone.BaseCollectionZone);
        NestAll(doorZone);
        foreach (var item in contentsPhysicsItems)
        {
            var (x, _, z) = Load.Transform.ToLocalPoint(item.Middle);
            if (z < Load.Size.z * -0.5f || MathF.Abs(x) > Load.Size.x * 0.5f) PushOntoRack(item);
        }
    }

    /// <summary>As far back as there is room: at the front the door would knock against it, and beside the rack it would end up in the oven's wall.</summary>
    private void PushOntoRack(PhysicsItem item)
    {
        var (inside, middle, size) = (Load.Transform, item.Middle, item.LocalBounds.extents);
        var turn = inside.Rotation.Inverse * item.Transform.Rotation;
        var room = Vector3.Max(
            Vector3.Zero,
            (Load.Size * 0.5f)
                - (Vector3.Abs(turn * Vector3.Right) * size.x)
                - (Vector3.Abs(turn * Vector3.Up) * size.y)
                - (Vector3.Abs(turn * Vector3.Forward) * size.z));
        for (float behind = room.z; behind >= -room.z; behind -= BetweenPlaces)
        {
            var place = inside.ToWorldPoint(new(Math.Clamp(inside.ToLocalPoint(middle).x, -room.x, room.x), OverRack - room.y, behind));
            if (!IsFree(place, item)) continue;

            item.PrimaryRigidbody.Position += place - middle;
            item.PrimaryRigidbody.Halt(); // the door has pushed it already
            return;
        }
    }

    private BoxCollider Load => looseItemsZone.Get<BoxCollider>();

    private bool IsFree(Vector3 place, PhysicsItem item)
    {
        int count = Physics.OverlapBox(place, item.LocalBounds.extents, item.Transform.Rotation, found, Things);
        for (int i = 0; i < count; i++)
            if (found[i].Body != item.PrimaryRigidbody) return false;
        return true;
    }

    private void StopAnimating()
    {
        if (!grabItem.IsCurrInHand) UnnestAll();
    }
}
