/*
 * Checks how rigid bodies move, rest, keep their settings and hand their colliders to a parent, by
 * comparing poses, velocities and ray hits in small scenes with worked-out numbers. xUnit builds a
 * new instance for each case, so the world starts fresh and is disposed afterwards. A test sets up
 * its objects, writes poses or forces and then steps the world, which is when the solver acts on
 * them. The numbers rest on 90 physics steps a second and on MakeBox's cubes, 0.2 m wide.
 */
namespace Tidewick.Tests;

public sealed class BodyTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // whether the item comes free in the very frame in which it was attached
    [InlineData(false)]
    [InlineData(true)]
    public void AnAttachedItemMovesWithItsParentAndComesFreeAgain(bool inOneFrame)
    {
        var cart = MakeBox("Cart", new(0, 1, 0), 3);
        var item = MakeBox("Item", new(1, 1, 0), 1);
        cart.UseGravity = item.UseGravity = false;
        var collider = item.Get<Collider>();
        world.Step();

        // The second round destroys the body that the first one added, so a round must leave the
        // item at (1, 1, 0), at rest and with a body of its own.
        for (int round = 0; round < 2; round++)
        {
            var old = collider.Body;
            EngineObject.Destroy(old);
            Assert.Null(collider.Body);
            collider.Transform.SetParent(cart.Transform);
            Assert.Same(cart, collider.Body);
            if (!inOneFrame)
            {
                world.Step();
                // The item's mass went with its body, so only the shapes count; masses of 3 and 1
                // would give 0.25.
                Assert.Equal(0.5f, cart.CenterOfMass.x, 3); // two equal boxes, a metre apart
                cart.Position += Vector3.Up;
                // No step lies between the move and the ray, so the query must see the new pose:
                // the item's top is at 2.1, and 9 - 2.1 = 6.9.
                Assert.True(collider.Raycast(new(1, 9, 0), Vector3.Down, out var hit));
                Assert.Equal(6.9f, hit.Distance, 3);
                cart.Position -= Vector3.Up;
                world.Step();
            }

            collider.Transform.SetParent(null);
            if (inOneFrame)
            {
                // Destroy leaves the old body on the object for now, so a second one is refused
                // with null until DestroyNow clears the place.
                Assert.Null(collider.SceneObject.Add<Body>());
                Assert.Same(old, collider.Get<Body>());
                EngineObject.DestroyNow(old);
            }
            var fresh = collider.SceneObject.Add<Body>();
            (fresh.Mass, fresh.UseGravity) = (2, false);
            Assert.Same(fresh, collider.Body);
            world.Step();
            Assert.Equal(0f, cart.CenterOfMass.x, 3);
            fresh.AddForce(new(0, 2, 0), ForceKind.Impulse);
            // An impulse of 2 on 2 kg shows at once, before a step; the next step then lifts the
            // item by 1/90 m, to 1.011.
            Assert.Equal(1f, fresh.Velocity.y, 3);
            world.Step();
            Assert.True(fresh.Position.y > 1.01f);
            Assert.Equal(1f, cart.Position.y, 3);
            Assert.True(collider.Raycast(new(1, 9, 0), Vector3.Down, out _));
            fresh.Velocity = default;
            fresh.Position = new(1, 1, 0);
        }
    }

    [Fact]
    public void AKinematicBodyArrivesWithRealVelocityAndPushes()
    {
        var hand = MakeBox("Hand", default, 1);
        hand.IsKinematic = true;
        var ball = MakeBox("Ball", new(0.25f, 0, 0), 1);
        ball.UseGravity = false;

        // The jump gives no speed and the last MoveTo wins, so the way is 0.12 m in 1/90 s, or
        // 10.8 m/s. The hand's face ends at 0.12, still short of the other box at 0.15.
        hand.Position = new(-0.1f, 0, 0); // set first, then moved from there
        hand.MoveTo(new(9, 9, 9));
        hand.MoveTo(new(0.02f, 0, 0));
        world.Step();
        Assert.Equal(new Vector3(0.02f, 0, 0), hand.Position);
        Assert.Equal(new Vector3(0.02f, 0, 0), hand.Transform.Position);
        Assert.Equal(0.12f * 90, hand.Velocity.x, 2);
        // Now 0.02 m a step makes 1.8 m/s, and the hand's face goes on to 0.28, so it must take
        // the other box along.
        for (int i = 2; i < 10; i++)
        {
            hand.MoveTo(new(i * 0.02f, 0, 0));
            world.Step();
        }
        Assert.True(ball.Velocity.x > 1.5f, ball.Velocity.ToString());
        world.Step();
        Assert.Equal(default, hand.Velocity);
    }

    [Fact]
    public void AMovedBodyGoesOnByItselfButIsNotThrownBackByAWall()
    {
        var hand = MakeBox("Hand", default, 1);
        hand.UseGravity = false;
        hand.AngularVelocity = new(0, 1, 0);
        hand.MoveTo(new(0.05f, 0, 0));
        world.Step();
        Assert.Equal(0.05f, hand.Position.x, 3);
        Assert.Equal(0f, hand.Velocity.x, 3);
        Assert.Equal(1f, hand.AngularVelocity.y, 2);

        hand.AngularVelocity = default;
        hand.Rotation = Quaternion.Identity;
        world.Make<BoxCollider>("Wall", new(0.7f, 0, 0));
        for (int i = 0; i < 60; i++)
        {
            // The target lies inside the wall, whose near face is at 0.2, so the hand's centre can
            // get no farther than about 0.1. The ten steps without MoveTo then show whether speed
            // has built up.
            hand.MoveTo(new(0.5f, 0, 0));
            world.Step();
            Assert.True(hand.Position.x < 0.12f, $"{hand.Position} in step {i}");
        }
        world.Step(10);
        Assert.True(hand.Velocity.Length < 0.1f, hand.Velocity.ToString());
    }

    /// <summary>As an animation does, or a tween.</summary>
    [Theory] // steps of the physics in a frame
    [InlineData(1)]
    [InlineData(2)]
    public void WhatIsLedByItsObjectCarriesWhatLiesOnItAtItsSpeed(int steps)
    {
        var lift = new SceneObject("Lift", null, default).Transform;
        var board = new SceneObject("Board", lift, default).Add<Body>();
        board.IsKinematic = true;
        board.SceneObject.Add<BoxCollider>().Size = new(1f, 0.1f, 1f);
        var box = MakeBox("Box", new(0f, 0.15f, 0f), 1);
        world.Run(0.5f);
        // Taken as motion, 0.02 m in one step would be 1.8 m/s and throw the box some 0.16 m up.
        // It should just come to rest at 0.17.
        lift.Position += new Vector3(0f, 0.02f, 0f); // put right, it throws nothing up
        for (int i = 0; i < 30; i++)
        {
            world.Step();
            Assert.InRange(box.Position.y, 0.14f, 0.175f);
        }
        for (int i = 0; i < 60; i++)
        {
            // The way grows with the length of the frame, so the lift makes 0.9 m/s in both cases.
            // The box has 20 frames to reach that speed.
            lift.Position += new Vector3(0f, 0.01f * steps, 0f);
            world.Step(1, steps * TestWorld.Frame);
            if (i < 20) continue;

            Assert.Equal(0.9f, box.Velocity.y, 0.05f);
            Assert.Equal(0.15f, box.Position.y - lift.Position.y, 0.003f);
        }
    }

    /// <summary>As a mug in the holder of a cabin.</summary>
    [Fact]
    public void WhatHangsOnSomethingLedStaysInItsPlaceInUnevenFrames()
    {
        var cabin = new SceneObject("Cabin", null, default).Transform;
        var mug = new SceneObject("Mug", cabin, default).Add<Body>();
        (mug.IsKinematic, mug.Interpolation) = (true, Interpolation.Interpolate);
        for (int i = 0; i < 60; i++)
        {
            cabin.Position += new Vector3(0.01f, 0f, 0f);
            // Frames last one and two physics steps by turns, so a pose that trailed behind the
            // cabin through interpolation would show as a local offset.
            world.Step(1, (1 + (i % 2)) * TestWorld.Frame);
        }
        Assert.Equal(0f, mug.Transform.LocalPosition.x, 0.001f);
    }

    [Fact]
    public void SettingsReadBackAsWritten()
    {
        var body = world.Make<Body>();
        foreach (bool isAwake in (bool[])[true, false])
        {
            body.SceneObject.SetActive(isAwake);
            (body.Mass, body.Drag, body.AngularDrag, body.SleepThreshold, body.MaxAngularSpeed) = (3, 4, 5, 0, 7);
            (body.UseGravity, body.IsKinematic, body.DetectsCollisions) = (false, true, false);
            body.FrozenAxes = FrozenAxes.PositionX | FrozenAxes.RotationY;
            body.CenterOfMass = new(1, 2, 3);
            // This adds the other rotation axes and keeps PositionX. It must follow FrozenAxes,
            // which sets the whole value.
            body.FreezeRotation = true;
            Assert.Equal((3f, 4f, 5f, 0f, 7f), (body.Mass, body.Drag, body.AngularDrag, body.SleepThreshold, body.MaxAngularSpeed));
            Assert.Equal((false, true, false), (body.UseGravity, body.IsKinematic, body.DetectsCollisions));
            Assert.Equal(FrozenAxes.PositionX | FrozenAxes.Rotation, body.FrozenAxes);
            Assert.Equal(new Vector3(1, 2, 3), body.CenterOfMass);
        }
    }

    [Fact]
    public void FrozenAxesHoldAgainstGravityPushesAndBlows()
    {
        var body = MakeBox("Body", default, 1);
        body.FrozenAxes = FrozenAxes.PositionY | FrozenAxes.Rotation;
        // It falls 0.1 m and lands off centre while the body slides beneath it, so the blow would
        // both press the body down and tip it.
        var other = MakeBox("Other", new(0.1f, 0.3f, 0.05f), 1);
        body.AddForce(new(1, 1, 0), ForceKind.Impulse);
        body.AddTorque(new(1, 1, 1));
        world.Run(0.5f);
        Assert.Equal(0f, body.Position.y, 5);
        Assert.Equal(Quaternion.Identity, body.Rotation);
        Assert.True(body.Position.x > 0.1f);
    }

    /// <summary>
    /// Pairs a name for the failure message with a way to take the support away. The shrunk floor
    /// remains as a 0.1 m cube with its top at -0.45, so the box may land again at -0.35, which
    /// still counts as fallen.
    /// </summary>
    public static TheoryData<string, Action<Collider, Body>> Removals => new()
    {
        { "switched off", (floor, _) => floor.Enabled = false },
        { "destroyed", (floor, _) => EngineObject.Destroy(floor.SceneObject) },
        { "moved away", (floor, _) => floor.Transform.Position += Vector3.Right * 9 },
        { "shrunk", (floor, _) => floor.Transform.LocalScale = Vector3.One * 0.1f },
        { "made a trigger", (floor, _) => floor.IsTrigger = true },
        { "ignored", (floor, box) => Physics.IgnorePair(floor, box.Get<Collider>()) },
        { "on another layer", (floor, _) => { Physics.Layers.Set(0, 3, false); floor.SceneObject.Layer = 3; } },
    };

    [Theory, MemberData(nameof(Removals))]
    public void ASleepingBodyFallsWhenItsSupportIsGone(string how, Action<Collider, Body> remove)
    {
        // Also in the very step in which it falls asleep.
        for (int steps = 80; steps <= 100; steps++)
        {
            var floor = world.Make<BoxCollider>("Floor", new(0, -0.5f, 0));
            var box = MakeBox("Box", new(0, 0.1f, 0), 1);
            world.Step(steps);
            remove(floor, box);
            // In 30 steps, a third of a second, a free fall covers about 0.5 m, so a box that
            // wakes much too late fails.
            world.Step(30);
            Assert.True(box.Position.y < -0.2f, $"Its floor was {how} after {steps} steps: it is at {box.Position}");
            EngineObject.DestroyNow(box.SceneObject);
            EngineObject.DestroyNow(floor.SceneObject);
        }
    }

    /// <summary>
    /// The centre of such a cube rests 0.1 above its support, which the heights in the tests count
    /// on.
    /// </summary>
    private static Body MakeBox(string name, Vector3 at, float mass)
    {
        var thing = new SceneObject(name, null, at);
        thing.Add(new BoxCollider { Size = Vector3.One * 0.2f });
        var body = new Body { Mass = mass };
        thing.Add(body);
        return body;
    }
}
