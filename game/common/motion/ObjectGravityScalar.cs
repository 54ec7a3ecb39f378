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
        if (physicsObj)
        {
            if (physicsObj.HasRigidbody) targetRigidbody = physicsObj.PrimaryRigidbody;
            physicsObj.OnRigidbodyAdded += RigidbodyAdded;
        }
        if (targetRigidbody) targetRigidbody.GravityShare = gravityMultiplier;
    }

    protected override void OnDisabled()
    {
        if (physicsObj is not null) physicsObj.OnRigidbodyAdded -= RigidbodyAdded;
        if (targetRigidbody) targetRigidbody.GravityShare = 1f;
    }

    private void RigidbodyAdded(PhysicsItem item)
    {
        targetRigidbody = item.PrimaryRigidbody;
        targetRigidbody.GravityShare = gravityMultiplier;
    }

    protected override void OnPhysicsStep()
    {
        if (!targetRigidbody || targetRigidbody.IsKinematic || targetRigidbody.IsAsleep) return;

        float normalizedKineticEnergy = (0.5f * targetRigidbody.Velocity.LengthSquared) + targetRigidbody.AngularVelocity.LengthSquared;
        if (normalizedKineticEnergy >= targetRigidbody.SleepThreshold) return;

        sleepTimer += Time.Delta;
        if (sleepTimer <= SLEEP_DELAY) return;

        sleepTimer = 0f;
        targetRigidbody.Sleep();
    }
}
