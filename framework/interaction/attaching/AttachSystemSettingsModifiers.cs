namespace QuillfenVR;

/// <summary>Rules that hold whatever a relation says.</summary>
public static class AttachSystemSettingsModifiers
{
    private const float TooFastToPickFrom = 3f;

    /// <summary>Nobody picks a child off a parent that flies past, or that floats up to the hand.</summary>
    public static bool IsParentMustBeHeldToDetachForced(AttachItem parentItem)
    {
        if (parentItem.PickupableItem == null) return false;
        if (parentItem.Rigidbody.Alive is { } body && body.Velocity.LengthSquared >= TooFastToPickFrom * TooFastToPickFrom) return true;

        return FloorItemHoverManager.Instance && parentItem.PhysicsItem != null && FloorItemHoverManager.Instance.IsItemBeingFloated(parentItem.PhysicsItem);
    }
}
