using QuillfenVR;

/// <summary>Gives a body a gravity of its own, a share of the usual one, and lets it sleep once it rests.</summary>
public class ObjectGravityScalar : Component, IGlides
{
    private const float SLEEP_DELAY = 0.289f;

    [Authored] private Body targetRigidbody;
    [Authored] private float gravityMultiplier;

    /// <summary>A thing that loses its body at times, and gets another.</summary>
    [Authored] private PhysicsItem physicsObj;

    private float sleepTimer;

    public float Weight => gravityMultiplier;

    protected override void OnEnabled()
    {
        if (!physicsObj) return;

        if (physicsObj.HasRigidbody) targetRigidbody = physicsObj.PrimaryRigidbody;
        physicsObj.OnRigidbodyAdded += RigidbodyAdded;
    }

    protected override void OnDisabled()
    {
        if (physicsObj is not null) physicsObj.OnRigidbodyAdded -= RigidbodyAdded;
    }

    private void RigidbodyAdded(PhysicsItem item) => targetRigidbody = item.PrimaryRigidbody;

    protected override void OnPhysicsStep()
    {
        if (!targetRigidbody || targetRigidbody.IsKinematic || targetRigidbody.IsAsleep) return;

        // Water and hands take a body's gravity away for a while, and with it goes this.
        if (targetRigidbody.UseGravity) targetRigidbody.AddForce(Physics.Gravity * (gravityMultiplier - 1f), ForceKind.Acceleration); // on top of the usual one
        float normalizedKineticEnergy = (0.5f * targetRigidbody.Velocity.LengthSquared) + targetRigidbody.AngularVelocity.LengthSquared;
        if (normalizedKineticEnergy >= targetRigidbody.SleepThreshold) return;

        sleepTimer += Time.Delta;
        if (sleepTimer <= SLEEP_DELAY) return;

        sleepTimer = 0f;
        targetRigidbody.Sleep();
    }
}
