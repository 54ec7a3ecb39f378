namespace QuillfenVR;

/// <summary>Something that lies in a container, with all that one needs to know to keep it there.</summary>
public class ContainedItem : Component
{
    /// <summary>Metres from the container's own place: what is farther away has slipped through its wall.</summary>
    [Authored] private float radius = 1f;

    /// <summary>Where it last was well inside.</summary>
    public Vector3 lastGoodLocalPosition;

    public float Radius => radius;
    public Body Rigidbody => PhysicsObjectController == null ? null : PhysicsObjectController.PrimaryRigidbody;
    public PhysicsItem PhysicsObjectController { get; private set; }
    public EdibleItem EdibleItem { get; private set; }
    public PickupableItem PickupableItem { get; private set; }

    /// <summary>However wildly the container is shaken.</summary>
    public void KeepIn(Transform container)
    {
        var place = container.ToLocalPoint(Transform.Position);
        if (place.Length <= radius)
        {
            lastGoodLocalPosition = place;
            return;
        }
        Transform.Position = container.ToWorldPoint(lastGoodLocalPosition);
        if (Rigidbody is { IsKinematic: false } body && body) body.Halt();
    }

    protected override void OnCreated() =>
        (PhysicsObjectController, EdibleItem, PickupableItem) = (Get<PhysicsItem>(), Get<EdibleItem>(), Get<PickupableItem>());
}
