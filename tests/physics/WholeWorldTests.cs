/*
 * Runs one busy scene as a whole, to see that it repeats itself exactly and that steady steps
 * allocate next to nothing. Both tests get the scene from Fill and depend on its order of creation
 * being fixed.
 */
namespace Tidewick.Tests;

public sealed class WholeWorldTests
{
    [Fact]
    public void TheSameInputGivesTheSameWorld()
    {
        var first = Run();
        Assert.Equal(first, Run());

        static List<(Vector3, Quaternion)> Run()
        {
            using var world = new TestWorld();
            var bodies = Fill(world);
            for (int i = 0; i < 120; i++)
            {
                if (i == 30) EngineObject.Destroy(bodies[3].SceneObject);
                if (i == 40) bodies[8].Velocity = new(5, 5, 5);
                world.Step();
            }
            // The poses are compared without a tolerance, and that of the destroyed box is read
            // too.
            return [.. bodies.Select(b => (b.Transform.Position, b.Transform.Rotation))];
        }
    }

    [Fact]
    public void SteadyStepsMakeNoGarbage()
    {
        using var world = new TestWorld();
        var bodies = Fill(world);
        // Sleeping boxes would cost nothing and hide garbage. The four seconds that follow let
        // buffers grow to their size before counting starts.
        foreach (var body in bodies) body.SleepThreshold = 0;
        world.Run(4);
        var found = new Collider[8];
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 600; i++)
        {
            world.Step();
            Physics.Raycast(new(0, 5, 0), Vector3.Down, out _);
            Physics.OverlapSphere(default, 1, found);
        }
        long bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        // The limit is an average of 64 bytes a step, so a rare regrowth passes but one small
        // object in each step soon doesn't.
        Assert.True(bytes < 600 * 64, $"{bytes / 600} bytes a step");
    }

    /// <summary>Boxes that tumble into a pit with a trigger in it.</summary>
    private static List<Body> Fill(TestWorld world)
    {
        world.Make<BoxCollider>("Floor", new(0, -0.5f, 0)).Size = new(9, 1, 9);
        for (int side = 0; side < 4; side++)
        {
            // Turned in quarters, the four walls enclose a pit whose inner faces are 0.7 m from
            // the middle.
            var wall = world.Make<BoxCollider>("Wall");
            wall.Size = new(3, 2, 0.2f);
            wall.Transform.SetPose(Quaternion.Euler(0, side * 90, 0) * new Vector3(0, 1, 0.8f), Quaternion.Euler(0, side * 90, 0));
        }
        var zone = world.Make<BoxCollider>("Zone");
        zone.IsTrigger = true;
        zone.SceneObject.Add<Ear>();

        var bodies = new List<Body>();
        for (int i = 0; i < 60; i++)
        {
            // Layers of eight, four by two, by whole-number division: box 13 gets x = -0.15, y =
            // 0.6 and z = 0.15.
            var thing = new SceneObject("Box", null, new((i % 4 * 0.3f) - 0.45f, 0.3f + (i / 8 * 0.3f), (i / 4 % 2 * 0.35f) - 0.2f));
            thing.Transform.Rotation = Quaternion.Euler(i * 17, i * 31, 0);
            thing.Add(new BoxCollider { Size = new(0.2f, 0.15f, 0.1f) });
            var body = new Body();
            thing.Add(body);
            bodies.Add(body);
        }
        return bodies;
    }

    private sealed class Ear : Component
    {
        protected internal override void OnTriggerStayed(Collider other) { }
    }
}
