using QuillfenVR;

/// <summary>Rolls over in the water until its back is up again.</summary>
public class FloatsUpright : Component
{
    /// <summary>Radians a second, each second: more than the water takes to lay it flat on its back.</summary>
    private const float Roll = 90f;

    [Authored] private BuoyancyBodyController floating;

    protected override void OnPhysicsStep()
    {
        if (Transform.Up.y >= 0f || !floating.IsAnyPercentageUnderwater || floating.PickupableItem.IsCurrInHand || !floating.PhysicsItem.HasRigidbody) return;

        floating.PhysicsItem.PrimaryRigidbody.AddTorque(Transform.Forward * Roll, ForceKind.Acceleration);
    }
}
