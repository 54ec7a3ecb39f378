using QuillfenVR;

/// <summary>Pushes whatever is inside, all the time: a fan, a current, a moving belt.</summary>
public class ForceTrigger : Component
{
    [Authored] private Vector3 force;
    [Authored] private PhysicsItemCollectionZone itemZone;

    protected override void OnPhysicsStep()
    {
        foreach (var item in itemZone.CollectionList)
            if (item != null && item.HasRigidbody) item.PrimaryRigidbody.AddForce(force);
    }
}

/// <summary>Is pushed once, as it comes into the world.</summary>
public class ApplyForceOnAwake : Component
{
    [Authored] private Body rb;
    [Authored] private Vector3 force = Vector3.Up;

    protected override void OnCreated() => rb.AddForce(force, ForceKind.Impulse);
}

/// <summary>Goes along with hands that move near it, so that a wheel or a swing can be pushed without being taken.</summary>
public class ContinuousPushBooster : Component
{
    [Authored] private Body rigidbodyToAffect;
    [Authored] private BodyPartItemCollectionZone bodypartCollectionZone;
    [Authored] private float forceMultiplier = 1f;

    /// <summary>Metres a second. Slower hands don't push.</summary>
    [Authored] private float forceThreshold = 0.1f;

    protected override void OnPhysicsStep()
    {
        foreach (var hand in bodypartCollectionZone.DetectedHandControllers)
        {
            var velocity = hand.InteractionHandController.GetHandVelocity();
            if (velocity.Length >= forceThreshold) rigidbodyToAffect.AddForce(velocity * forceMultiplier, ForceKind.Acceleration);
        }
    }
}
