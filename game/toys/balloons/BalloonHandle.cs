using QuillfenVR;

/// <summary>What holds the string of a balloon. It hangs where it was made until somebody takes it.</summary>
public class BalloonHandle : Component
{
    [Authored] private PhysicsItem physicsItem;

    public PhysicsItem PhysicsItem => physicsItem;
    internal BalloonItem Balloon { get; set; }

    internal void ComeLoose()
    {
        if (physicsItem.HasRigidbody) physicsItem.PrimaryRigidbody.IsKinematic = false;
    }
}
