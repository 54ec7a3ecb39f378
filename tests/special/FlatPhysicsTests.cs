/*
 * Exercises the 2D physics with real bodies and colliders: resting, sliding, jumping, friction,
 * trigger events, ray casts and box overlaps. Box and Circle build the scene objects, and a test
 * adds a Body2D to those that are to move. Nothing happens until the world is run or stepped, so
 * the tests set positions, forces and velocities first and then look at the result. The expected
 * numbers come from plain mechanics or from the outlines of the shapes. xUnit makes a new instance
 * for each test, so world and told start afresh.
 */
namespace Tidewick.Tests.Special;

public sealed class FlatPhysicsTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Events in the order in which they were raised, as "who + whom" for entering and "who - whom"
    /// for leaving.
    /// </summary>
    private readonly List<string> told = [];

    public void Dispose() => world.Dispose();

    [Fact]
    public void RunsOverFlushTilesWithoutStumbling()
    {
        // Unit boxes centred at y = -0.5 have their tops at 0 and reach from x = -0.5 to 39.5, so
        // the runner still has floor beneath it at the end.
        for (int i = 0; i < 40; i++) Box($"Tile {i}", new(i, -0.5f), Vector2.One);
        var runner = Box("Runner", new(0, 0.5f), new(0.8f, 1f)).Add<Body2D>();
        runner.Friction = 0f;
        world.Run(0.5f);
        Assert.Equal(0.5f, runner.Position.y, 0.01f);

        runner.Velocity = new(7.3f, 0);
        float before = runner.Position.x;
        world.Run(5f);
        // Without friction nothing may slow it: 7.3 m/s for 5 s is 36.5 m. A seam that caught an
        // edge would cost speed or lift the runner off 0.5.
        Assert.Equal(36.5f, runner.Position.x - before, 0.2f);
        Assert.Equal(0.5f, runner.Position.y, 0.01f);
    }

    [Fact]
    public void JumpsFallsAndStopsAtWalls()
    {
        Box("Floor", new(0, -0.5f), new(20, 1));
        Box("Wall", new(3, 2), new(1, 4));
        var jumper = Circle("Jumper", new(0, 0.5f)).Add<Body2D>();
        jumper.Mass = 2f;
        world.Run(0.2f);

        jumper.AddForce(new(0, 10f), ForceKind.Impulse); // 5 m/s: 1.27 m up
        float top = 0;
        for (int i = 0; i < 60; i++)
        {
            world.Step();
            top = MathF.Max(top, jumper.Position.y);
        }
        // An impulse of 10 on 2 kg gives 5 m/s, and v²/2g adds 1.27 m to the resting height of
        // 0.5.
        Assert.Equal(0.5f + (25f / 2f / 9.81f), top, 0.05f);

        for (int i = 0; i < 200; i++)
        {
            jumper.AddForce(new(30f, 0));
            world.Step();
        }
        // The wall's near face is at 2.5, so a ball with a radius of 0.5 stops with its centre at
        // 2, although it is pushed on.
        Assert.Equal(2f, jumper.Position.x, 0.01f);
        Assert.Equal(0f, jumper.Velocity.x, 0.3f);

        // Off the wall friction brings it to rest.
        jumper.Velocity = new(-2f, 0);
        world.Run(2f);
        Assert.Equal(0f, jumper.Velocity.x, 1e-3f);
        // Braking distance is v²/2µg: 4 / (2 × 0.4 × 9.81) = 0.51 m, so it rests near x = 1.49.
        // That takes about half a second of the two.
        Assert.Equal(2f - (4f / 2f / (0.4f * 9.81f)), jumper.Position.x, 0.05f);
    }

    [Fact]
    public void TellsWhatEntersAndLeaves()
    {
        var zone = Circle("Zone", new(0, 0));
        zone.Get<Collider2D>().IsTrigger = true;
        Listen(zone);
        var fish = Box("Fish", new(5, 0), Vector2.One);
        fish.Add<Body2D>().IsKinematic = true;
        Listen(fish);
        Box("Stone", new(0, 0), Vector2.One); // neither it nor the zone moves
        world.Step();
        Assert.Empty(told);

        fish.Transform.Position = new(0.9f, 0, 0);
        Assert.Empty(told);
        // The fish's left edge is at 0.4, inside the zone's radius of 0.5. Three steps with the
        // same overlap must still tell of it once, and the Stone, which the fish also overlaps,
        // isn't told of.
        world.Step(3);
        Assert.Equal(["Zone + Fish", "Fish + Zone"], told);

        told.Clear();
        // The fish's nearest corner is at (0.45, 0.45), 0.64 from the centre and so outside the
        // circle, though their bounding boxes still overlap.
        fish.Transform.Position = new(0.95f, 0.95f, 0); // the corner is near, the circle nearer
        world.Step();
        Assert.Equal(["Zone - Fish", "Fish - Zone"], told);

        told.Clear();
        // Depth doesn't count in the plane, so z = 7 still enters the zone.
        fish.Transform.Position = new(0, 0, 7);
        world.Step();
        Assert.Equal(2, told.Count);
        // Destroying a collider inside a zone tells nobody that it left: the count stays at 2.
        EngineObject.DestroyNow(fish);
        world.Step();
        Assert.Equal(2, told.Count);

        void Listen(SceneObject o)
        {
            o.Get<Collider2D>().OnEntered += other => told.Add($"{o.Name} + {other.Name}");
            o.Get<Collider2D>().OnLeft += other => told.Add($"{o.Name} - {other.Name}");
        }
    }

    [Fact]
    public void RaysAndBoxesFindColliders()
    {
        var floor = Box("Floor", new(0, 0), new(4, 1));
        floor.Layer = 3;
        // Mirroring mustn't turn the box inside out: it still reaches from x = -2 to 2, with its
        // top at 0.5.
        floor.Transform.LocalScale = new(-1, 1, 1);
        var hill = new SceneObject("Hill", null, new(10, 0, 0)).Add<PolygonCollider2D>();
        hill.Corners = [new(-1, 0), new(0, 1), new(1, 0)]; // clockwise
        var ball = Circle("Ball", new(0, 5)).Get<Collider2D>();

        var plane = World.Current.Physics2D;
        Assert.Same(floor.Get<Collider2D>(), plane.Raycast(new(1.9f, 2), Vector2.Down, 1.6f));
        Assert.Null(plane.Raycast(new(1.9f, 2), Vector2.Down, 1.4f));
        Assert.Null(plane.Raycast(new(2.1f, 2), Vector2.Down));
        Assert.Same(ball, plane.Raycast(new(0, 9), Vector2.Down));
        // The ball is hit first without a mask; bit 3 alone lets the ray through to the floor.
        Assert.Same(floor.Get<Collider2D>(), plane.Raycast(new(0, 9), Vector2.Down, layers: 1 << 3));
        // Halfway down its slope the hill is 0.5 high, so a ray from y = 3 needs 2.5.
        Assert.Same(hill, plane.Raycast(new(10.5f, 3), Vector2.Down, 2.6f));
        Assert.Null(plane.Raycast(new(10.5f, 3), Vector2.Down, 2.4f));
        // It starts inside the hill and ends before the surface, and still counts as a hit.
        Assert.Same(hill, plane.Raycast(new(10, 0.2f), Vector2.Up, 0.1f));

        Assert.Same(hill, plane.OverlapBox(new(11, 0.6f), new(1.2f, 1)));
        // At the box's left edge, x = 10.7, the slope is 0.3 high and the box begins at 0.5: only
        // the bounding boxes meet.
        Assert.Null(plane.OverlapBox(new(11.3f, 1f), new(1.2f, 1)));
        Assert.Null(plane.OverlapBox(new(-5, 0), Vector2.One));
    }

    private static SceneObject Box(string name, Vector2 at, Vector2 size)
    {
        var box = new SceneObject(name, null, at);
        box.Add<BoxCollider2D>().Size = size;
        return box;
    }

    private static SceneObject Circle(string name, Vector2 at)
    {
        var circle = new SceneObject(name, null, at);
        circle.Add<CircleCollider2D>();
        return circle;
    }
}
