using QuillfenVR;

/// <summary>Hops about until somebody takes it up.</summary>
public class SalmonBaby : Component
{
    private const float Tumble = 0.05f;

    [Authored] private PhysicsItem physicsItem;
    [Authored] private PickupableItem pickupable;

    /// <summary>Seconds between two hops, and until the first.</summary>
    [Authored] private FloatRange jumpCooldownRange = new(1.5f, 3f);
    [Authored] private float jumpCooldown = 5f;
    [Authored] private FloatRange jumpHeightRange = new(1f, 2f);
    [Authored] private float jumpForce = 5f;

    /// <summary>Metres a second: faster than that, it is still on its way.</summary>
    [Authored] private float maxJumpVelocity = 0.1f;

    private float lastJumpTime;

    protected override void OnCreated() => physicsItem.WorldItem.Report(WorldEvents.HURT);

    protected override void OnFrame()
    {
        if (pickupable.IsCurrInHand
            || Time.Now <= lastJumpTime + jumpCooldown
            || !physicsItem.HasRigidbody
            || physicsItem.Velocity.Length >= maxJumpVelocity)
        {
            return;
        }

        var way = (SharedRandom.InsideSphere with { y = jumpHeightRange.Random() }).Normalized;
        physicsItem.PrimaryRigidbody.AddForce(way * jumpForce, ForceKind.Impulse);
        physicsItem.PrimaryRigidbody.AddTorque(Vector3.Cross(Vector3.Up, way) * Tumble, ForceKind.Impulse);
        (lastJumpTime, jumpCooldown) = (Time.Now, jumpCooldownRange.Random());
    }
}
