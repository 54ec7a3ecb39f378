namespace Tidewick.Tests;

public sealed class MotionTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // drag, x and y after one second of flight at 50 steps a second, from rest in y and 3 m/s in x
    [InlineData(0f, 3f, -5.0031f)]
    [InlineData(0.5f, 2.3489f, -4.2627f)]
    [InlineData(2f, 1.2818f, -2.8337f)]
    public void FliesByTheRuleThatThrowsAreWorkedOutWith(float drag, float x, float y)
    {
        world.Clock.StepLength = 0.02f;
        var body = world.Make<Body>();
        body.Drag = drag;
        body.Velocity = new(3, 0, 0);
        world.Step(50, 0.02f);

        float vx = 3, vy = 0, px = 0, py = 0;
        for (int i = 0; i < 50; i++)
        {
            vx *= 1 - (drag * 0.02f);
            vy = (vy - (9.81f * 0.02f)) * (1 - (drag * 0.02f));
            px += vx * 0.02f;
            py += vy * 0.02f;
        }
        Console.WriteLine($"{px} {py}");
        Assert.Equal(px, body.Position.x, 4);
        Assert.Equal(py, body.Position.y, 4);
    }

    [Fact]
    public void RestsAndSleeps()
    {
        world.Make<BoxCollider>("Floor", new(0, -0.5f, 0)).Size = new(10, 1, 10);
        var box = world.Make<BoxCollider>("Box", new(0, 1, 0));
        var body = box.SceneObject.Add<Body>();
        world.Run(3);
        Assert.Equal(0.5f, body.Position.y, 2);
        Assert.True(body.IsAsleep);
        Assert.Equal(body.Position, body.Transform.Position);
        Assert.True(Physics.Raycast(new(0, 5, 0), Vector3.Down, out var hit));
        Assert.Equal(4f, hit.Distance, 2);
        Assert.Same(box, hit.Collider);
    }
}
