using QuillfenVR;

/// <summary>Carries the water and what floats in it along with a basin that the player holds.</summary>
public class BuoyancyAreaMover : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private BuoyancyFluidArea fluidArea;
    [Authored] private PickupableItemCollectionZone pickupableZone;

    private Vector3 prevPosition;
    private Quaternion prevRotation = Quaternion.Identity;

    protected override void OnStarted()
    {
        grabbable.OnGrabbed += Grabbable_OnGrabbed;
        grabbable.OnReleased += Grabbable_OnReleased;
        Enabled = false;
    }

    protected override void OnEnabled() => (prevPosition, prevRotation) = (Transform.Position, Transform.Rotation);

    protected override void OnDestroyed()
    {
        grabbable.OnGrabbed -= Grabbable_OnGrabbed;
        grabbable.OnReleased -= Grabbable_OnReleased;
    }

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => Enabled = true;
    private void Grabbable_OnReleased(GrabbableItem item, InteractionHandController hand) => Enabled = false;

    protected override void OnPhysicsStep()
    {
        var (position, rotation) = (Transform.Position, Transform.Rotation);
        if (position == prevPosition && rotation == prevRotation) return;

        fluidArea.ForceRefreshFluidPlane();
        var turn = rotation * prevRotation.Inverse;
        foreach (var item in pickupableZone.CollectionList)
        {
            // They turn with the basin where they are; the water takes them round if it must.
            if (item.Rigidbody is { IsKinematic: false } body && body) body.MoveTo(body.Position + position - prevPosition, (turn * body.Rotation).Normalized);
        }
        (prevPosition, prevRotation) = (position, rotation);
    }
}
