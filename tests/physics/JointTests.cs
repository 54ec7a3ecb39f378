/*
 * Checks that joints hold, limit, drive, break and follow a change of scale as set. Each case gets
 * its own world, adds a joint to an object and steps at 90 steps a second, then compares distances
 * and angles with the expected ones. A joint without a ConnectedBody ties its body to a place in
 * the world. Hold builds the grip of a hand on an item for two of the tests, and Ear keeps the
 * force that a breaking joint reports.
 */
namespace Tidewick.Tests;

public sealed class JointTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AHeavyItemHangsStillInTheHandAndTearsFreeAtAWall()
    {
        var item = MakeBox("Item", new(0, 1, 0), 8);
        var joint = Hold(item, out var hand);
        // This is less than the item's weight, so the joint lasts only if the drive's force is
        // left out of the count.
        joint.BreakForce = 40;
        joint.BreakTorque = 2000;
        var ear = hand.SceneObject.Add<Ear>();
        world.Run(3);
        Assert.True(joint); // the drive bears 78 N, which doesn't count
        Assert.True(Vector3.Distance(item.Position, new(0, 1, 0)) < 0.001f);
        Assert.True(item.Velocity.Length < 0.001f);

        // The wall's face is at 0.11 and stops the item after 0.01 m. The hand goes on alone,
        // reaches the joint's end of 0.14 at about 0.15, and only there may the load tear it.
        world.Make<BoxCollider>("Wall", new(0.61f, 1, 0)).Size = new(1, 3, 3);
        for (int i = 1; i <= 40 && joint; i++)
        {
            hand.MoveTo(new(i * 0.01f, 1, 0));
            world.Step();
        }
        Assert.False(joint);
        Assert.True(hand.Position.x > 0.14f, "It held as far as the joint's end");
        Assert.True(ear.Force >= 40, $"Reported {ear.Force} N");
    }

    [Theory] // the end that a strong push finds
    [InlineData(1, 90)]
    [InlineData(-1, -30)]
    public void AHingeCountsFromThePoseInWhichItWasWritten(int push, float end)
    {
        var door = MakeBox("Door", default, 10);
        door.UseGravity = false;
        var joint = door.SceneObject.Add<Joint>();
        joint.XMotion = joint.YMotion = joint.ZMotion = JointMotion.Locked;
        joint.AngularYMotion = joint.AngularZMotion = JointMotion.Locked;
        joint.AngularXMotion = JointMotion.Limited;
        joint.LowAngularXLimit = new(-30);
        joint.HighAngularXLimit = new(90);

        // Half open, it is put to rest for the writing and back again.
        var open = Quaternion.Euler(45, 0, 0);
        door.Transform.Rotation = open;
        world.Step();
        // The axis is written in the unturned pose, so that pose is the zero and the door stands
        // at 45 degrees. Were the angle counted from the open pose instead, the ends would lie at
        // 135 and 15.
        door.Transform.Rotation = Quaternion.Identity;
        joint.Axis = Vector3.Right;
        door.Transform.Rotation = open;
        world.Step(5);
        Assert.Equal(45f, AngleAboutX(door), 1);

        for (int i = 0; i < 180; i++)
        {
            door.AddTorque(new(push * 20, 0, 0));
            world.Step();
        }
        Assert.InRange(AngleAboutX(door), end - 1, end + 1);
        Assert.True(door.Position.Length < 0.001f);
    }

    [Fact]
    public void AWheelTurnsRoundAndRoundOnItsAxle()
    {
        var wheel = MakeBox("Wheel", default, 1);
        var joint = wheel.SceneObject.Add<Joint>();
        joint.XMotion = joint.YMotion = joint.ZMotion = JointMotion.Locked;
        joint.AngularXMotion = joint.AngularZMotion = JointMotion.Locked;
        wheel.AngularDrag = 0;
        wheel.AngularVelocity = new(0, 10, 0);
        for (int i = 0; i < 180; i++)
        {
            // In two seconds at 10 rad/s the wheel turns about three times, so an angle that jumps
            // after a full turn would show up as a brake or a tilt.
            world.Step();
            Assert.True(Vector3.Dot(wheel.Rotation * Vector3.Up, Vector3.Up) > 0.9999f);
        }
        Assert.Equal(10f, wheel.AngularVelocity.y, 1);
    }

    [Fact]
    public void AngularDrivesTurnToTheTarget()
    {
        var thing = MakeBox("Thing", default, 1);
        var joint = thing.SceneObject.Add<Joint>();
        joint.XMotion = joint.YMotion = joint.ZMotion = JointMotion.Locked;
        joint.AngularXDrive = joint.AngularYZDrive = new(100, 1, 20);
        var target = Quaternion.Euler(20, 70, 10);
        joint.TargetRotation = target;
        world.Run(3);
        Assert.True(Quaternion.Angle(thing.Rotation, target) < 0.5f, thing.Rotation.EulerAngles.ToString());
    }

    [Fact]
    public void ABalloonsLineIsAsLongAsItIsMeantToBe()
    {
        var handle = MakeBox("Handle", new(0, 1, 0), 1, 0.05f);
        handle.IsKinematic = true;
        var balloon = MakeBox("Balloon", new(0, 1.2f, 0), 0.02f);
        balloon.UseGravity = false;
        var line = new SpringJoint
        {
            AutoConnectedAnchor = false,
            ConnectedBody = balloon,
            Spring = 9_999_999,
            Damper = 0.2f,
            MinDistance = 0,
            MaxDistance = 0.6f,
            LetsCollide = true,
        };
        handle.SceneObject.Add(line);
        balloon.Drag = 2;
        for (int i = 0; i < 450; i++)
        {
            balloon.AddForce(new(0, 0.5f, 0));
            // For the first second the handle swings at up to 9 m/s; then it stands still, and the
            // balloon should rise to 1 + 0.6 = 1.6.
            if (i < 90) handle.MoveTo(new(MathF.Sin(i * 0.1f), 1, 0));
            world.Step();
            Assert.InRange(Vector3.Distance(balloon.Position, handle.Position), 0, 0.605f);
        }
        Assert.True(balloon.Position.y > 1.59f, balloon.Position.ToString());
    }

    [Fact]
    public void ALoadedSpringSagsNoFartherWheneverItsPlaceWakes()
    {
        var tray = MakeBox("Tray", new(0, 1, 0), 0.6f);
        tray.SceneObject.Add(new SpringJoint { Spring = 160, Damper = 3 });
        world.Run(3);
        float height = tray.Position.y;
        // The sag is weight over spring, 0.6 * 9.81 / 160 = 0.037 m, so it hangs at about 0.963.
        // If each waking took the sagged place as the new rest, five of them would add 0.18 m.
        Assert.InRange(height, 0.94f, 0.98f);
        for (int i = 0; i < 5; i++)
        {
            tray.SceneObject.SetActive(false);
            tray.SceneObject.SetActive(true);
            world.Run(1);
        }
        Assert.Equal(height, tray.Position.y, 0.003f);

        tray.SceneObject.SetActive(false);
        tray.Transform.Position = new(3, 2, 0); // it hangs there from then on
        tray.SceneObject.SetActive(true);
        world.Run(2);
        Assert.InRange(Vector3.Distance(tray.Position, new(3, 2, 0)), 0f, 0.1f);
    }

    [Fact]
    public void WhatIsTornFarApartComesTogetherAtOnce()
    {
        var item = MakeBox("Item", new(0, 1, 0), 1);
        var joint = Hold(item, out var hand);
        joint.Projection = JointProjection.Position | JointProjection.Rotation;
        joint.ProjectionDistance = 10;
        world.Step();
        // The 5 m are below the projection distance of 10, so the item isn't snapped over and
        // barely moves in one step. At 50 m it must arrive within a single step.
        hand.Position = new(5, 1, 0);
        world.Step();
        Assert.True(item.Position.x < 1);
        hand.Position = new(50, 1, 0);
        world.Step();
        Assert.Equal(50f, item.Position.x, 0.2f);
    }

    [Fact]
    public void JoinedBodiesPassThroughEachOtherAndThenMeetAgain()
    {
        var a = MakeBox("A", new(0, 0, 0), 1);
        var b = MakeBox("B", new(0.1f, 0, 0), 1);
        a.UseGravity = b.UseGravity = false;
        var joint = a.SceneObject.Add<FixedJoint>();
        // The boxes overlap by 0.1 m, so the distance stays only if the joint keeps them from
        // colliding. Without it they must push each other apart to about their width of 0.2.
        joint.ConnectedBody = b;
        world.Run(1);
        Assert.Equal(0.1f, Vector3.Distance(a.Position, b.Position), 3);

        EngineObject.Destroy(joint);
        world.Run(1);
        Assert.True(Vector3.Distance(a.Position, b.Position) > 0.19f);
    }

    [Theory] // as a caterpillar in the backpack, and out of it again
    [InlineData(0.5f)]
    [InlineData(2f)]
    public void WhatIsJoinedStaysTogetherAtAnySize(float size)
    {
        var toy = new SceneObject("Toy").Transform;
        var (head, tail) = (MakeBox("Head", default, 1), MakeBox("Tail", new(0.2f, 0, 0), 1));
        head.UseGravity = tail.UseGravity = false;
        head.Transform.SetParent(toy);
        tail.Transform.SetParent(toy);
        var joint = tail.SceneObject.Add<Joint>();
        joint.XMotion = joint.YMotion = joint.ZMotion = JointMotion.Locked;
        // This is the point midway between the two. The anchor is local, so it has to scale with
        // the toy: at size 2 the centres are 0.4 apart, and back at 1 they are 0.2.
        joint.Anchor = new(-0.1f, 0, 0);
        joint.ConnectedBody = head;
        foreach (float now in (float[])[size, 1f])
        {
            toy.LocalScale = Vector3.One * now;
            world.Run(0.5f);
            Assert.Equal(0.2f * now, Vector3.Distance(head.Position, tail.Position), 0.005f);
        }
    }

    /// <summary>
    /// Holds only for a turn about x alone, where x and w are the sine and cosine of half the
    /// angle: 0.383 and 0.924 give 45 degrees.
    /// </summary>
    private static float AngleAboutX(Body body) => 2 * MathF.Atan2(body.Rotation.x, body.Rotation.w) * Maths.ToDegrees;

    private static Body MakeBox(string name, Vector3 at, float mass, float size = 0.2f)
    {
        var thing = new SceneObject(name, null, at);
        thing.Add(new BoxCollider { Size = Vector3.One * size });
        var body = new Body { Mass = mass };
        thing.Add(body);
        return body;
    }

    /// <summary>A joint with a strong drive and a hard end.</summary>
    private static Joint Hold(Body item, out Body hand)
    {
        // The hand has no collider, so a wall stops the item but not the hand. It starts at the
        // item's centre, and with both anchors at zero the joint starts without strain.
        hand = new SceneObject("Hand", null, item.Position).Add<Body>();
        hand.IsKinematic = true;
        var joint = hand.SceneObject.Add<Joint>();
        joint.AutoConnectedAnchor = false;
        joint.ConnectedAnchor = default;
        joint.XMotion = joint.YMotion = joint.ZMotion = JointMotion.Limited;
        joint.AngularXMotion = joint.AngularYMotion = joint.AngularZMotion = JointMotion.Locked;
        joint.LinearLimit = new(0.14f, 10, 0.1f);
        joint.XDrive = joint.YDrive = joint.ZDrive = new(1_000_000, 0, 500);
        joint.ConnectedBody = item;
        return joint;
    }

    private sealed class Ear : Component
    {
        /// <summary>
        /// Stays zero until a joint on the same object breaks.
        /// </summary>
        public float Force;
        protected internal override void OnJointBroke(float force) => Force = force;
    }
}
