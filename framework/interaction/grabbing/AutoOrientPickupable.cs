namespace QuillfenVR;

/// <summary>Turns an item into a fixed pose in the hand when it is grabbed, as a racket by its grip.</summary>
public class AutoOrientPickupable : Component
{
    [Authored] private PickupableItem pickupableItem;
    [Authored] private Transform orientToPoint;
    [Authored] private Transform optionalOrientToLeftHandPoint;
    [Authored] private bool isOrientToPosition = true, isOrientToRotation = true;
    [Authored] private bool orientWhenSwappingHands = true;

    protected override void OnCreated()
    {
        if (pickupableItem == null) pickupableItem = Get<PickupableItem>();
        if (orientToPoint == null) orientToPoint = Transform;
    }

    protected override void OnEnabled()
    {
        if (orientWhenSwappingHands) pickupableItem.OnGrabbed += Grabbed;
        else pickupableItem.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
    }

    protected override void OnDisabled()
    {
        if (orientWhenSwappingHands) pickupableItem.OnGrabbed -= Grabbed;
        else pickupableItem.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
    }

    public void SetOrientToPoint(Transform point, Transform leftHandPoint)
    {
        orientToPoint = point;
        if (leftHandPoint != null) optionalOrientToLeftHandPoint = leftHandPoint;
    }

    /// <summary>Runs before the item is joined to the hand, which then draws it into place.</summary>
    public void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        bool useLeft = optionalOrientToLeftHandPoint != null && hand.HandController.Handedness == Handedness.Left;
        var point = useLeft ? optionalOrientToLeftHandPoint : orientToPoint;
        if (isOrientToPosition) hand.SnapItemPosition(point.ToLocalPoint(Transform.Position) * Transform.LocalScale.x, Transform.ToLocalPoint(point.Position));
        if (isOrientToRotation) hand.SnapItemRotation(point.Rotation.Inverse * Transform.Rotation);
    }
}
