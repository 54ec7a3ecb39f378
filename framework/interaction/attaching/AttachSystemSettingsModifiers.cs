namespace QuillfenVR;

/// <summary>Rules that hold whatever a relation says.</summary>
public static class AttachSystemSettingsModifiers
{
    private const float TooFastToPickFrom = 3f;

    /// <summary>Nobody picks a child off a parent that flies past.</summary>
    public static bool IsParentMustBeHeldToDetachForced(AttachItem parentItem) =>
        parentItem.PickupableItem != null && parentItem.Rigidbody is { } body && body
        && body.Velocity.LengthSquared >= TooFastToPickFrom * TooFastToPickFrom;
}
