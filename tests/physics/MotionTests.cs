/*
 * Checks how bodies fly, take pushes, come to rest, sleep, wake and follow one another. Most tests
 * build a few bodies in the TestWorld, run it by steps or seconds, and compare places and speeds
 * with numbers worked out by hand. Default steps are 1/90 s, which the expected falls and speeds
 * rest on. Xunit makes a new instance for a test case and disposes it after, so the world field
 * isn't shared between cases.
 */
namespace Tidewick.Tests;

public sealed class MotionTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The loop below works out a flight as the engine has to: gravity first, then drag, then the
    /// move with the new speed. The rule and the engine must change together, or predicted throws
    /// miss.
    /// </summary>
    [Theory] // drag, whether it slept before
    [InlineData(0f, false)]
    [InlineData(0.5f, false)]
    [InlineData(2f, false)]
    [InlineData(0.5f, true)]
    public void FliesByTheRuleThatThrowsAreWorkedOutWith(float drag, bool sleeps)
    {
        const float h = 0.02f;
        world.Clock.StepLength = h;
        var body = world.Make<Body>();
        body.Drag = drag;
        if (sleeps)
        {
            // Asleep, the body may not even feel gravity for five steps. The push that follows has
            // to wake it.
            body.Sleep();
            world.Step(5, h);
            Assert.Equal(default, body.Position);
        }
        // The blow gives 1 m/s and the next line adds 2 to what it reads, so the flight starts at
        // 3 only if both count.
        body.AddForce(new(1, 0, 0), ForceKind.VelocityChange);
        body.Velocity += new Vector3(2, 0, 0);
        world.Step(50, h);

        var (speed, place) = (new Vector3(3, 0, 0), Vector3.Zero);
        for (int i = 0; i < 50; i++)
        {
            speed = (speed + (Physics.Gravity * h)) * (1 - (drag * h));
            place += speed * h;
        }
        Assert.Equal(place.x, body.Position.x, 4);
        Assert.Equal(place.y, body.Position.y, 4);
        // Without drag the fall is g * h * h * (1 + 2 + ... + 50), so 9.81 * 0.0004 * 1275 =
        // 5.0031. The smooth formula would give 4.905.
        if (drag == 0) Assert.Equal(-5.0031f, body.Position.y, 4);
    }

    /// <summary>
    /// Steady kinds are given anew before each of the 90 steps, blows only before the first. Force
    /// and Impulse are divided by mass or inertia, 1 / 2 = 0.5 and 1 / 0.2 = 5; the other two
    /// ignore both and give 1.
    /// </summary>
    [Fact]
    public void ForcesOfAllKinds()
    {
        // What a second of it (or one blow) does to 2 kg, whose inertia as a ball of 0.5 m is 0.2 about any axis.
        foreach (var (kind, speed, turning) in new[]
        {
            (ForceKind.Force, 0.5f, 5f), (ForceKind.Acceleration, 1f, 1f), (ForceKind.Impulse, 0.5f, 5f), (ForceKind.VelocityChange, 1f, 1f),
        })
        {
            var body = MakeBall();
            bool isBlow = kind is ForceKind.Impulse or ForceKind.VelocityChange;
            for (int i = 0; i < 90; i++)
            {
                if (i == 0 || !isBlow)
                {
                    body.AddForce(Vector3.Right, kind);
                    body.AddTorque(Vector3.Up, kind);
                }
                world.Step();
            }
            Assert.Equal(speed, body.Velocity.x, 3);
            Assert.Equal(turning, body.AngularVelocity.y, 2);
            EngineObject.DestroyNow(body.SceneObject);
        }

        var pushed = MakeBall();
        // The arm (0, 0.5, 0) crossed with the blow gives (0, 0, -0.5), and -0.5 / 0.2 = -2.5. No
        // step comes before the check, so an impulse has to act at once.
        pushed.AddForceAt(Vector3.Right, new(0, 0.5f, 0), ForceKind.Impulse);
        Assert.Equal(-2.5f, pushed.AngularVelocity.z, 2);
        Assert.Equal(0.5f - (0.5f * 2.5f * -1), pushed.VelocityAt(new(0, 0.5f, 0)).x, 2);
        pushed.Velocity = pushed.AngularVelocity = default;
        // The push fades with the distance to the surface, here 1 m of 2, so 10 * 0.5 / 2 kg = 2.5
        // m/s. Measured to the centre, 1.5 m away, it would be half of that.
        new Explosion(new(0, -1.5f, 0), Force: 10, Radius: 2).Push(pushed, ForceKind.Impulse);
        Assert.Equal(2.5f, pushed.Velocity.y, 2); // a metre from its surface, half of the strength is left

        Body MakeBall()
        {
            var body = world.Make<SphereCollider>().SceneObject.Add<Body>();
            (body.Mass, body.UseGravity, body.AngularDrag) = (2, false, 0);
            return body;
        }
    }

    /// <summary>
    /// A body whose numbers run out of range is put back and reported by name, without spoiling its
    /// neighbour. Thirteen steps of falling cost about 0.1 m, hence the range of 0.8 to 1.
    /// </summary>
    [Fact]
    public void WhatGetsLostComesBackAndTheRestGoesOn()
    {
        Body Make(string name, float x)
        {
            var body = world.Make<Body>(name, new(x, 1, 0));
            body.SceneObject.Add(new BoxCollider { Size = Vector3.One * 0.2f });
            return body;
        }
        var (lost, touched, other) = (Make("Lost", 0), Make("Touched", 0.2f), Make("Other", 3));
        world.Step(3);
        // 1e30 fits a float, but its square is beyond the largest one, about 3.4e38, and becomes
        // infinity.
        lost.Velocity = new(1e30f, 0, 0);
        lost.AngularVelocity = new(0, 1e30f, 0);
        world.Step(10);
        world.ExpectError("Lost got lost");
        foreach (var body in new[] { lost, touched, other }) Assert.InRange(body.Position.y, 0.8f, 1f);
        Assert.InRange(Vector3.Distance(lost.Position, new(0, 1, 0)), 0, 0.2f);
    }

    [Fact]
    public void ThingsComeToRestOnTheFloorAndSleep()
    {
        world.Make<BoxCollider>("Floor", new(0, -0.5f, 0)).Size = new(10, 1, 10);
        var body = world.Make<BoxCollider>("Box", new(0, 1, 0)).SceneObject.Add<Body>();
        world.Run(3);
        Assert.InRange(body.Position.y, 0.498f, 0.5001f);
        Assert.True(body.IsAsleep);
        Assert.Equal(body.Position, body.Transform.Position);

        var apple = world.Make<SphereCollider>("Apple", new(2, 0.04f, 0));
        apple.Radius = 0.04f;
        var rolling = apple.SceneObject.Add<Body>();
        // Without any loss it would roll 3 m in ten seconds; it has to stop after 0.2 to 0.7 m.
        rolling.Velocity = new(0.3f, 0, 0);
        var bottle = world.Make<CapsuleCollider>("Bottle", new(-2, 0.034f, 0));
        (bottle.Radius, bottle.Height, bottle.Transform.Rotation) = (0.033f, 0.25f, Quaternion.Euler(90, 24, 0));
        var lying = bottle.SceneObject.Add<Body>();
        world.Run(10);
        Assert.InRange(rolling.Position.x, 2.2f, 2.7f);
        Assert.InRange(Vector3.Distance(lying.Position, new(-2, 0.033f, 0)), 0f, 0.02f);
        Assert.True(rolling.IsAsleep && lying.IsAsleep);
    }

    /// <summary>
    /// The cones differ only in their heading, 0 to 350 degrees. At 0.085 m long and 0.2 m apart
    /// they can't touch, so a failure belongs to one heading and not to a pile.
    /// </summary>
    [Fact]
    public void ConesThatLieAboutSleepHoweverTheyLie()
    {
        world.Make<BoxCollider>("Table", new(0, -0.5f, 0)).Size = new(10, 1, 10);
        var cones = new List<Body>();
        for (int i = 0; i < 36; i++)
        {
            var cone = world.Make<CapsuleCollider>("Cone", new(i * 0.2f - 3.6f, 0.034f, 0));
            (cone.Radius, cone.Height, cone.Transform.Rotation) = (0.033f, 0.085f, Quaternion.Euler(90, i * 10f, 0));
            cones.Add(cone.SceneObject.Add<Body>());
        }
        world.Run(5);
        Assert.All(cones, static c => Assert.True(c.IsAsleep));
    }

    [Theory] // metres
    [InlineData(0.022f, 0.98f)]
    [InlineData(0.014f, 0.22f)]
    [InlineData(0.011f, 0.2f)]
    public void RodsFallOverAndLieStillHoweverTheyAreDropped(float radius, float height)
    {
        world.Make<BoxCollider>("Floor", new(0, -0.5f, 0)).Size = new(40, 1, 40);
        var rods = new List<Body>();
        for (int i = 0; i < 12; i++)
        {
            var rod = world.Make<CapsuleCollider>("Rod", new((i * 3f) - 18f, 1.2f, 0));
            (rod.Radius, rod.Height, rod.Transform.Rotation) = (radius, height, Quaternion.Euler(i * 77f, i * 131f, i * 29f));
            rods.Add(rod.SceneObject.Add<Body>());
            rods[i].Velocity = new(0, 0, 0.4f);
        }
        world.Run(9);
        // A rod that lies flat has its centre one radius above the floor. The tenth on top is for
        // small errors; one that leans or stands on its end is far higher.
        Assert.All(rods, r => Assert.True(r.IsAsleep && r.Position.y < radius * 1.1f));
    }

    /// <summary>
    /// The box starts in exact balance on its lower edge, where nothing in the simulation needs to
    /// tip it. At 19 or 40 times as high as thick it has to fall all the same, at 4 times it has to
    /// stand.
    /// </summary>
    [Theory] // metres; the last is the room between two walls in which it stands
    [InlineData(0.152f, 0.008f, 0f, true)]
    [InlineData(0.4f, 0.01f, 0f, true)]
    [InlineData(0.1f, 0.025f, 0f, false)]
    [InlineData(0.152f, 0.008f, 0.02f, false)]
    public void OnlyWhatIsThinAsACardFallsOffItsEdge(float height, float thickness, float room, bool falls)
    {
        world.Make<BoxCollider>("Floor", new(0, -0.5f, 0)).Size = new(10, 1, 10);
        // A room of 0 makes no walls. With 0.02 their inner faces are at z = -0.01 and 0.01, which
        // leaves a card of 0.008 m some 6 mm on either side.
        for (int side = -1; side <= 1 && room > 0; side += 2)
            world.Make<BoxCollider>("Wall", new(0, 0.05f, side * (0.05f + (room / 2f)))).Size = new(1, 0.1f, 0.1f);
        var card = world.Make<BoxCollider>("Card", new(0, height / 2f, 0));
        card.Size = new(0.1f, height, thickness);
        var body = card.SceneObject.Add<Body>();
        body.Mass = 0.03f;
        world.Run(3);
        Assert.True(body.IsAsleep);
        // Up.y is the cosine of the tilt: near 0 it lies flat, while 0.97 allows a lean of about
        // 14 degrees. Abs is needed because a fallen card's top may point slightly below the
        // horizontal.
        Assert.InRange(MathF.Abs(card.Transform.Up.y), falls ? 0f : 0.97f, falls ? 0.02f : 1f);
    }

    /// <summary>
    /// Switching the place off and on wakes the ball on a slope of 0.3 degrees. Rolling freely from
    /// rest, it would gain about 0.3 mm in 12 steps and 2 cm in 60 rounds, so what held it must
    /// outlast the switch; 1 mm is the limit.
    /// </summary>
    [Fact]
    public void WhatLiesAboutDoesNotCreepWhenItsPlaceWakes()
    {
        var table = world.Make<BoxCollider>("Table", new(0, -0.5f, 0));
        (table.Size, table.Transform.Rotation) = (new(10, 1, 10), Quaternion.Euler(0.3f, 0, 0));
        var place = new SceneObject("Place");
        var ball = world.Make<SphereCollider>("Ball", new(0, 0.06f, 0));
        ball.Radius = 0.06f;
        ball.Transform.SetParent(place.Transform);
        var body = ball.SceneObject.Add<Body>();
        world.Run(5);
        Assert.True(body.IsAsleep);
        var start = body.Position;
        for (int i = 0; i < 60; i++)
        {
            place.SetActive(false);
            place.SetActive(true);
            world.Step(12);
        }
        Assert.InRange(Vector3.Distance(start, body.Position), 0f, 0.001f);

        place.SetActive(false);
        // What held the ball may not hold it at a new place. Falling for 0.3 s takes about 0.44 m
        // of the added metre.
        body.Transform.Position += Vector3.Up;
        place.SetActive(true);
        world.Run(0.3f);
        Assert.InRange(body.Position.y, start.y + 0.4f, start.y + 0.7f); // it falls from there
    }

    /// <summary>
    /// The boxes sleep on the table, and their support vanishes either while they are switched off
    /// (awake is 0) or a few steps after they are back. Weak gravity is the hard case, as a falling
    /// box stays slow enough to pass for a resting one for longer.
    /// </summary>
    [Theory] // metres per second squared, steps a second, and steps for which the place is awake again before the table goes
    [InlineData(9.81f, 120, 0)]
    [InlineData(1.62f, 60, 0)]
    [InlineData(1.62f, 60, 6)]
    [InlineData(1.62f, 120, 2)]
    [InlineData(0.4f, 90, 0)]
    public void WhatStoodOnATableFallsWhenItIsGone(float gravity, int rate, int awake)
    {
        Time.StepLength = 1f / rate;
        world.Physics.Gravity = new(0, -gravity, 0);
        var place = new SceneObject("Place");
        var table = world.Make<BoxCollider>("Table", new(0, -0.5f, 0));
        Body[] stack = [.. Enumerable.Range(0, 2).Select(i => world.Make<BoxCollider>("Box", new(0, 0.5f + i, 0)).SceneObject.Add<Body>())];
        foreach (var box in stack) box.Transform.SetParent(place.Transform);
        world.Step(3 * rate, 1f / rate);
        Assert.All(stack, static b => Assert.True(b.IsAsleep));
        place.SetActive(false);
        if (awake == 0) EngineObject.DestroyNow(table.SceneObject);
        place.SetActive(true);
        world.Step(awake, 1f / rate);
        if (awake > 0) EngineObject.DestroyNow(table.SceneObject);
        world.Step(2 * rate, 1f / rate);
        // Two seconds of falling give 2 g. The margin of 0.1 g means that a box which notices the
        // loss more than 0.1 s late fails.
        Assert.All(stack, b => Assert.InRange(b.Velocity.y, gravity * -2.1f, gravity * -1.9f));
    }

    [Fact]
    public void WhatCodeMovesSleepsUntilItDoes()
    {
        var door = world.Make<BoxCollider>("Door").SceneObject.Add<Body>();
        door.IsKinematic = true;
        door.SceneObject.SetActive(false);
        door.SceneObject.SetActive(true);
        world.Run(0.2f);
        Assert.True(door.IsAsleep);
        for (int i = 0; i < 90; i++)
        {
            door.MoveTo(new Vector3(0.01f * i, 0, 0));
            world.Step();
        }
        Assert.Equal(0.89f, door.Position.x, 0.001f);
        door.IsKinematic = false;
        world.Run(0.2f);
        Assert.InRange(door.Position.y, -0.25f, -0.15f);
    }

    /// <summary>
    /// The shelf leaves in one jump, so there is no push or friction to wake the box. It has to
    /// wake because its support is gone, and falls about 0.2 m in 0.2 s.
    /// </summary>
    [Fact]
    public void WhatLiesOnASleepingShelfThatIsSentFarOffFalls()
    {
        var shelf = world.Make<BoxCollider>("Shelf", new(0, 5, 0)).SceneObject.Add<Body>();
        shelf.IsKinematic = true;
        var box = world.Make<BoxCollider>("Box", new(0, 6, 0)).SceneObject.Add<Body>();
        world.Run(2f);
        Assert.True(shelf.IsAsleep && box.IsAsleep);
        shelf.MoveTo(new(9, 5, 0));
        world.Run(0.2f);
        Assert.Equal(9f, shelf.Position.x, 0.001f);
        Assert.InRange(box.Position.y, 5.75f, 5.85f);
    }

    [Fact]
    public void ASmoothedBodyMovesEvenlyWhereFramesAndStepsDiffer()
    {
        var (smooth, plain) = (world.Make<Body>(), world.Make<Body>());
        smooth.Interpolation = Interpolation.Interpolate;
        smooth.UseGravity = plain.UseGravity = false;
        smooth.Velocity = plain.Velocity = new(6, 0, 0);

        var (ways, plainWays) = (new List<float>(), new List<float>());
        for (int i = 0; i < 60; i++)
        {
            float from = smooth.Transform.Position.x, plainFrom = plain.Transform.Position.x;
            world.Step(1, 1 / 60f);
            ways.Add(smooth.Transform.Position.x - from);
            plainWays.Add(plain.Transform.Position.x - plainFrom);
        }
        // 6 m/s over a frame of 1/60 s is 0.1 m. The first two frames are left out, as smoothing
        // needs earlier steps to go between.
        Assert.All(ways.Skip(2), way => Assert.Equal(0.1f, way, 0.001f));
        // The plain body moves by whole steps of 6 / 90 = 0.067 m, one or two of them in a frame,
        // so some frames show 0.133 m.
        Assert.True(plainWays.Max() > 0.13f);
        Assert.Equal(plain.Position.x, smooth.Position.x, 3);
    }

    [Fact]
    public void BodiesBelowOthers()
    {
        // A cart falls; a kinematic lid on it goes along, a loose ball that hangs below it in the hierarchy flies its own way.
        var cart = new SceneObject("Cart", null, new(0, 5, 0)).Add<Body>();
        var lid = new SceneObject("Lid", cart.Transform, new(0, 1, 0)).Add<Body>();
        lid.IsKinematic = true;
        var ball = new SceneObject("Ball", cart.Transform, new(3, 0, 0)).Add<Body>();
        ball.UseGravity = false;
        ball.Velocity = new(1, 0, 0);
        world.Run(1);
        Assert.True(cart.Position.y < 1);
        Assert.Equal(cart.Position.y + 1, lid.Position.y, 3);
        Assert.Equal(cart.Transform.Position.y + 1, lid.Transform.Position.y, 3);
        Assert.Equal(5f, ball.Transform.Position.y, 3);
        Assert.Equal(4f, ball.Transform.Position.x, 3);

        // Setting the parent's place carries both children along by the hierarchy, even the ball
        // that flies by itself. It was almost 5 m above the cart, hence the upper bound of 105.
        cart.Transform.Position = new(0, 100, 0);
        world.Step();
        Assert.InRange(lid.Position.y, 100.5f, 101.01f);
        Assert.InRange(ball.Position.y, 98f, 105f);
    }
}
