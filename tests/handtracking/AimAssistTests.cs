/*
 * Checks the arithmetic of throwing: how aim assist bends a velocity towards a target, and which
 * launch velocities reach a point at a fixed speed. Both tests compare results with a trajectory
 * worked out from the planner or from the law of falling bodies, so no flight is simulated.
 */
using QuillfenVR;

namespace Tidewick.Tests.HandTracking;

public sealed class AimAssistTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each case, so no target is left over from the one before.
    /// </summary>
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>A throw that all but hits goes nearer to the target; one that means something else goes where it was thrown.</summary>
    [Theory] // degrees beside the target, metres to it, metres a second: helped?
    [InlineData(12f, 4f, 9f, true)]
    [InlineData(50f, 4f, 9f, false)]
    [InlineData(12f, 14f, 11f, false)] // too far
    [InlineData(180f, 4f, 9f, false)] // behind
    public void BendsThrowsThatAllButHit(float beside, float distance, float speed, bool isHelped)
    {
        var item = world.Make<PhysicsItem>("Ball");
        world.Make<ThrowTarget>(at: new Vector3(0f, 0f, distance)).SetAssistLevel(ThrowTarget.AssistPowerLevels.Highest);
        var hit = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(Vector3.Zero, new Vector3(0f, 0f, distance), 0f, Physics.Gravity.y, speed, out _);
        // Turns the perfect shot about the vertical, which keeps its steepness and its speed.
        var thrown = Quaternion.AngleAxis(beside, Vector3.Up) * hit.Normalized * speed;
        var flies = HandTrackingController.ApplyAimAssist(item, thrown);
        // Helped means that at least half the error is gone; otherwise the velocity must come back
        // unchanged.
        if (isHelped) Assert.True(Vector3.Angle(flies, hit) < Vector3.Angle(thrown, hit) * 0.5f);
        else Assert.Equal(thrown, flies);
    }

    [Fact]
    public void AThrowCanHitFromBelowAndFromAbove()
    {
        var target = new Vector3(4f, 1f, 3f);
        Assert.Equal(2, PhysicalProjectilePathPlanner.CalculateTrajectorySolutionsForFixedSpeed(Vector3.Zero, 9f, target, out var low, out var high));
        foreach (var shot in (Vector3[])[low, high])
        {
            // The target is 5 m away along the ground (4 and 3 at right angles), so this is the
            // flight time.
            float seconds = 5f / MathF.Sqrt((shot.x * shot.x) + (shot.z * shot.z));
            Assert.InRange(Vector3.Distance(target, (shot * seconds) + (Physics.Gravity * (0.5f * seconds * seconds))), 0f, 0.001f);
            Assert.Equal(9f, shot.Length, 0.001f);
        }
        Assert.True(high.y > low.y);
        // At 3 m/s neither arc reaches that far.
        Assert.Equal(0, PhysicalProjectilePathPlanner.CalculateTrajectorySolutionsForFixedSpeed(Vector3.Zero, 3f, target, out _, out _));

        // Comes last because the arcs above need gravity; without it only the straight line is
        // left.
        Physics.Gravity = Vector3.Zero;
        Assert.Equal(1, PhysicalProjectilePathPlanner.CalculateTrajectorySolutionsForFixedSpeed(Vector3.Zero, 3f, target, out var straight, out _));
        Assert.InRange(Vector3.Distance(target.Normalized * 3f, straight), 0f, 0.001f);
    }
}
