/*
 * Checks that a rope of ten links holds a weight without stretching, lets it go when destroyed,
 * and sags as a real one does between two fixed ends. Hang builds a rope from a point to the
 * transform of another object. The tests then run the world until the swinging has died down, and
 * compare positions with the rope's length of 1 m.
 */
namespace Tidewick.Tests.Special;

public sealed class RopeTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void CarriesWhatHangsOnIt()
    {
        // It starts beside the hook at the same height, so it falls and swings before it hangs.
        var bob = new SceneObject("Bob", null, new(0.8f, 3, 0));
        bob.Add<SphereCollider>().Radius = 0.05f;
        var body = bob.Add<Body>();
        (body.Mass, body.Drag) = (0.5f, 1f);
        var rope = Hang(new(0, 3, 0), bob.Transform, 1f);

        float longest = 0;
        for (int i = 0; i < 900; i++)
        {
            world.Step();
            // Measured at every step, since a stretch in the swing would be gone by the time the
            // bob rests.
            longest = MathF.Max(longest, Vector3.Distance(rope.Transform.Position, bob.Transform.Position));
        }
        Assert.InRange(longest, 0.9f, 1.1f);
        Assert.Equal(2f, bob.Transform.Position.y, 0.05f);

        EngineObject.DestroyNow(rope.SceneObject);
        float height = bob.Transform.Position.y;
        // Half a second of free fall is 1.23 m; drag takes a little of it.
        world.Run(0.5f);
        Assert.True(height - bob.Transform.Position.y > 1f, "nothing holds it any more");
    }

    [Theory] // metres between the ends of a rope of 1 m, how deep it hangs
    [InlineData(0.5f, 0.4f)]
    [InlineData(0.95f, 0.14f)]
    [InlineData(0.1f, 0.48f)]
    public void SagsBetweenItsEnds(float distance, float depth)
    {
        var rope = Hang(new(0, 3, 0), new SceneObject("Hook", null, new(distance, 3, 0)).Transform, 1f);
        // The joints are there as soon as the rope is switched on, a tenth of its metre apart,
        // before any step.
        var segment = rope.Segments[0];
        for (int i = 1; i < 10; i++)
            Assert.Equal(0.1f, Vector3.Distance(segment.Joints[i].Transform.Position, segment.Joints[i - 1].Transform.Position), 1e-3f);

        world.Run(4f);
        // A rope pulled into a sharp V would reach 0.43 m at a distance of 0.5; a hanging curve
        // stays a little above that.
        Assert.Equal(3f - depth, segment.Joints.Min(j => j.Transform.Position.y), 0.04f);
        // The last link's far end, 0.1 m along its own z axis, must still be at the hook.
        Assert.Equal(distance, segment.Joints[^1].Transform.ToWorldPoint(new(0, 0, 0.1f)).x, 0.01f);
        Assert.All(segment.Joints, j => Assert.InRange(j.Get<Body>().Velocity.Length, 0f, 0.03f));
    }

    private static Rope Hang(Vector3 at, Transform end, float length)
    {
        var hook = new SceneObject("Rope", null, at);
        // Off while it is put together, so that the rope has its segment when it becomes active.
        hook.SetActive(false);
        var rope = hook.Add<Rope>();
        rope.Segments = [new RopeSegment { end = end, length = length, linkCount = 10 }];
        hook.SetActive(true);
        return rope;
    }
}
