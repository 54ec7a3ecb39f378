using QuillfenVR;

/// <summary>Carries the water along with a basin, and what floats in it while the player holds it.</summary>
public class BuoyancyAreaMover : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private BuoyancyFluidArea fluidArea;
    [Authored] private PickupableItemCollectionZone pickupableZone;

    private Vector3 prevPosition;
    private Quaternion prevRotation = Quaternion.Identity;

    protected override void OnEnabled() => (prevPosition, prevRotation) = (Transform.Position, Transform.Rotation);

    /// <remarks>Also after it was let go: it still sinks onto its table, and what floats sinks with it.</remarks>
    protected override void OnPhysicsStep()
    {
        var (position, rotation) = (Transform.Position, Transform.Rotation);
        if (position == prevPosition && rotation == prevRotation) return;

        fluidArea.ForceRefreshFluidPlane();
        if (grabbable.IsCurrInHand) CarryAlong(position - prevPosition, rotation * prevRotation.Inverse);
        (prevPosition, prevRotation) = (position, rotation);
    }

    private void CarryAlong(Vector3 way, Quaternion turn)
    {
        foreach (var item in pickupableZone.CollectionList)
        {
            // They turn with the basin where they are; the water takes them round if it must.
            if (item.Rigidbody is { IsKinematic: false } body && body) body.MoveTo(body.Position + way, (turn * body.Rotation).Normalized);
        }
    }
}
