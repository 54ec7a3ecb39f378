/*
 * Checks how loose things move under forces: foretold throws against simulated ones, a ball tied
 * to a paddle, a stasis field and a floating duck. The tests set up a body or a template, let the
 * world run for some seconds and compare positions within a tolerance, as a stepped simulation
 * does not meet a formula exactly. The last test needs no time to pass and counts contents that
 * contain themselves.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

/// <summary>What holds things up, drives them on, and where they will come down.</summary>
public sealed class ForcesTests : IDisposable
{
    private readonly TestWorld world = new();

    public ForcesTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
    }

    public void Dispose() => world.Dispose();

    private static PickupableItem Make(string template, Vector3 at) => Assets.Load<SceneObject>(template).Copy(at, Quaternion.Identity).Get<PickupableItem>();

    [Theory] // metres a second, drag, seconds
    [InlineData(4, 0, 0.5f)]
    [InlineData(4, 0.8f, 0.5f)]
    [InlineData(9, 0.8f, 1f)]
    public void AThrownThingComesWhereItIsForetold(float speed, float drag, float seconds)
    {
        var ball = new SceneObject("Ball", null, Vector3.Up).Add<Body>();
        ball.Add<SphereCollider>().Radius = 0.05f;
        (ball.Drag, ball.Velocity) = (drag, new Vector3(speed, 2f, 0));
        // Foretold from the start values, before the world moves. With 4 m/s, no drag and half a
        // second, and gravity at -9.81, the ball is at x = 2 and y = 1 + 1 - 1.23 = 0.77.
        PhysicalProjectilePathPredictor.GetProjectilePositionAtTimeOffset(ball.Position, ball.Velocity, drag, Physics.Gravity.y, seconds, out var place);
        Assert.True(
            PhysicalProjectilePathPredictor.GetPointWhereProjectilePassesDistance(
                ball.Position, ball.Velocity, drag, Physics.Gravity.y, place.x, out var passing, out float time));
        world.Run(seconds);
        Assert.True(Vector3.Distance(ball.Position, place) < 0.05f, $"{ball.Position}, not {place}");
        Assert.True(Vector3.Distance(passing, place) < 0.12f && MathF.Abs(time - seconds) < 0.03f);
    }

    [Fact]
    public void WhatRisesStraightNeverPassesAnything()
    {
        Assert.False(PhysicalProjectilePathPredictor.GetPointWhereProjectilePassesDistance(default, Vector3.Up, 0.1f, -9.81f, 1f, out var point, out float time));
        // Without sideways speed the distance is never reached. Both results are then NaN, so a
        // caller must look at the returned bool first.
        Assert.True(float.IsNaN(point.x) && float.IsNaN(time));
    }

    [Fact]
    public void APaddleKeepsItsBallInTheBackpack()
    {
        var paddle = Make("Items/Paddle", Vector3.Up * 3f).PhysicsItem;
        paddle.RemoveRigidbody();
        world.Step(2);
        paddle.RestoreRigidbody();
        // The paddle hangs still, so the gap measured below comes from the ball alone.
        paddle.PrimaryRigidbody.IsKinematic = true;
        // The ball is looked up by name among all bodies in the world, and Single fails if putting
        // the paddle away left a second one.
        var ball = World.Current.Scenes.FindAll<Body>().Single(static b => b.Name.StartsWith("PaddleBall", StringComparison.Ordinal));
        ball.SetPose(paddle.Position + new Vector3(0f, -0.1f, 0.05f), Quaternion.Identity);
        world.Run(0.45f);
        // In 0.45 seconds a free ball would fall about 1 m and end 1.1 below the paddle; at most
        // 0.7 shows that it is still tied.
        Assert.InRange(paddle.Position.y - ball.Position.y, 0.15f, 0.7f);
    }

    /// <summary>A hand takes the weight off a thing. One that was carried in so must fall all the same when it drifts out.</summary>
    [Fact]
    public void AFieldHoldsThingsAndLetsThemFallAgain()
    {
        var apple = Make("Items/Apple", Vector3.Up);
        var body = apple.Rigidbody;
        var field = apple.Add<StasisFieldItem>();
        // Gravity is off while the field starts, as in a hand, and comes on again afterwards. The
        // field must hold the apple all the same and must not bring back the "off" it found at its
        // start.
        body.UseGravity = false;
        field.ActivateStasis(10f, 0.5f);
        body.UseGravity = true;
        world.Run(1f);
        Assert.InRange(body.Position.y, 0.9f, 1.1f);

        field.DeactivateStasis(permanent: false);
        Assert.True(body.UseGravity);
        world.Run(0.3f);
        // A fall of 0.3 seconds is 0.44 m, which brings even an apple at 1.1 down to 0.66.
        Assert.True(body.Position.y < 0.8f);
    }

    [Fact]
    public void WhatFloatsStaysAtItsHeightHoweverOftenItsPlaceWakes()
    {
        var stand = Assets.Load<SceneObject>("Playground/FloatStand").Copy();
        var duck = stand.Transform.Find("Duck");
        world.Run(1f);
        float height = duck.Position.y;
        for (int i = 0; i < 30; i++)
        {
            stand.SetActive(false);
            world.Run(0.2f);
            stand.SetActive(true);
            world.Run(1f);
        }
        // Over 30 wakings, a drift of more than 1 mm each time in one direction would leave this
        // range.
        Assert.InRange(duck.Position.y, height - 0.03f, height + 0.03f);
    }

    [Fact]
    public void AContentThatBelongsToItselfIsCountedOnce()
    {
        var box = Make("Items/Apple", default).Add<ContentsItem>();
        box.AddContent(Assets.Load<WorldItemData>("Items/Water"));
        // The box becomes its own child. Water and the box itself make two, and a count that
        // followed the child again and again would not end.
        box.AddChild(box.WorldItem);
        Assert.Equal(2, box.GetNumContentsRecursive());
        Assert.Equal(2, box.GetContentsRecursive().Length);
    }
}
