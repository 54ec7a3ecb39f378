using QuillfenVR;

/// <summary>A pointer throws straight at what it means. Towards a basket, one throws in a high arc.</summary>
/// <remarks>Whoever points at the board means the ring before it. What is off by more misses by some of that.</remarks>
public class LobbedBall : Component, IForThrowing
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

        if (FindRing(thrown) is var (ring, miss)) pickupable.Rigidbody.Velocity = Lob(ring + (miss * ShareOfMiss));
    }

    private Vector3 Lob(Vector3 target)
    {
        float distance = MathUtils.SetY(target - pickupable.Transform.Position, 0f).Length;
        return PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(pickupable.Rigidbody, target, distance / (LeastFlight + (distance * FlightPerMetre)), out _);
    }

    /// <summary>The ring that the straight throw comes nearest to, and by how much it misses.</summary>
    private (Vector3 Ring, Vector3 Miss)? FindRing(Vector3 thrown)
    {
        (Vector3 Ring, Vector3 Miss)? best = null;
        foreach (var ring in BasketRing.All)
            if (FindMiss(ring.Transform.Position, thrown) is { } miss
                && (best is not { } other || miss.Length < other.Miss.Length))
            {
                best = (ring.Transform.Position, miss);
            }
        return best;
    }

    private Vector3? FindMiss(Vector3 ring, Vector3 thrown)
    {
        var (from, way) = (pickupable.Transform.Position, MathUtils.SetY(thrown, 0f));
        var there = MathUtils.SetY(ring - from, 0f);
        if (there.Length > Farthest || Vector3.Angle(way, there) > WidestAim) return null;

        float time = there.Length / way.Length, over = from.y + (thrown.y * time) + (0.5f * Physics.Gravity.y * time * time) - ring.y - AimOverRing;
        var aside = (way * time) - there;
        return (Beyond(aside.Length, AsGoodAsMet) * aside.Normalized) + (Beyond(over, TallAim) * there.Normalized);
    }

    private static float Beyond(float error, float allowed) => MathF.CopySign(MathF.Max(0f, MathF.Abs(error) - allowed), error);
}
