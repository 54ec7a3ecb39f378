using QuillfenVR;

/// <summary>A pointer throws straight at what it means. Towards a basket, one throws in a high arc.</summary>
/// <remarks>Whoever points at the board means the ring before it. What is off by more misses by some of that.</remarks>
public class LobbedBall : Component
{
    private const float WidestAim = 14f, Farthest = 8f, Slowest = 1f; // degrees; metres; m/s
    private const float AimOverRing = 0.3f, AsGoodAsMet = 0.14f, TallAim = 0.45f, ShareOfMiss = 0.5f; // metres, but for the last
    private const float LeastFlight = 0.75f, FlightPerMetre = 0.1f; // seconds

    [Authored] private PickupableItem pickupable;

    private Vector3? straight;

    protected override void OnEnabled() => pickupable.OnReleased += Released;
    protected override void OnDisabled() => pickupable.OnReleased -= Released;

    private void Released(GrabbableItem ball, InteractionHandController hand) => straight = hand.Guide?.Throw;

    /// <summary>The hand gives it its speed after it has let go.</summary>
    protected override void OnPhysicsStep()
    {
        if (straight is not { } thrown) return;

        straight = null;
        if (pickupable.Rigidbody == null || MathUtils.SetY(thrown, 0f).Length < Slowest) return;

        foreach (var ring in BasketRing.All)
            if (FindLob(ring.Transform.Position, thrown) is { } lob)
            {
                pickupable.Rigidbody.Velocity = lob;
                return;
            }
    }

    private Vector3? FindLob(Vector3 ring, Vector3 thrown)
    {
        var (from, way) = (pickupable.Transform.Position, MathUtils.SetY(thrown, 0f));
        var there = MathUtils.SetY(ring - from, 0f);
        if (there.Length > Farthest || Vector3.Angle(way, there) > WidestAim) return null;

        // Where the straight throw would have passed the ring.
        float time = there.Length / way.Length, over = from.y + (thrown.y * time) + (0.5f * Physics.Gravity.y * time * time) - ring.y - AimOverRing;
        var aside = (way * time) - there;
        var miss = (Beyond(aside.Length, AsGoodAsMet) * aside.Normalized) + (Beyond(over, TallAim) * there.Normalized);
        return PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(pickupable.Rigidbody, ring + (miss * ShareOfMiss), there.Length / (LeastFlight + (there.Length * FlightPerMetre)), out _);
    }

    private static float Beyond(float error, float allowed) => MathF.CopySign(MathF.Max(0f, MathF.Abs(error) - allowed), error);
}
