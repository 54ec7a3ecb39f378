namespace QuillfenVR;

/// <summary>Takes the worst of its speed from what falls into water or shoots out of it.</summary>
public class LimitVelocityWhenEnteringBuoyancy : Component
{
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    /// <summary>Metres a second along each axis.</summary>
    [Authored] private Vector3 velocityClamp = new(3f, 3f, 3f);

    protected override void OnEnabled() => buoyancyBodyController.OnUnderwaterStateChange += LimitVelocity;
    protected override void OnDisabled() => buoyancyBodyController.OnUnderwaterStateChange -= LimitVelocity;

    private void LimitVelocity(BuoyancyBodyController body)
    {
        if (body.PhysicsItem.HasRigidbody)
            body.PhysicsItem.PrimaryRigidbody.Velocity = Vector3.Max(-velocityClamp, Vector3.Min(velocityClamp, body.PhysicsItem.Velocity));
    }
}
