/*
 * Moves a hand with a thing in it along set paths and measures how far the thing lags behind its
 * place there. The headset's mover reads the fields at, turn, leftAt and isClosed, so a test
 * steers by changing them and stepping the world. Take makes and grabs a thing and records its
 * pose in the hand as held; Lack and Off compare the present pose with that, so they need a Take
 * first. Drop releases and destroys all that Take and Box made, and must come before the next
 * Take. Expect gathers faults, which the longer tests assert at their end.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>What a hand holds goes where the hand goes, and stops where something is in the way. High above the terrace, where nothing else is.</summary>
public sealed class HoldingTests : IDisposable
{
    private const float Frame = TestWorld.Frame;
    private static readonly Vector3 Middle = new(0.2f, 1.2f, 0.4f);

    private readonly TestWorld world = new();
    private readonly List<SceneObject> made = [];
    /// <summary>
    /// Collected rather than thrown, so that one run shows all the motions and obstacles that fail.
    /// A test that uses Expect must assert that this is empty.
    /// </summary>
    private readonly List<string> faults = [];
    private readonly MasterHMDAndInputController rig;
    private readonly InteractionHandController hand;
    private PickupableItem item;
    /// <summary>
    /// The thing's pose in the space of the hand's follower, taken right after the grab.
    /// </summary>
    private (Vector3 Place, Quaternion Turn) held;
    /// <summary>
    /// The left hand waits about 3.6 m from Middle, out of the way of the right one.
    /// </summary>
    private Vector3 at = Middle, leftAt = new(-0.5f, 0.3f, -3f);
    private Quaternion turn = Quaternion.Identity;
    /// <summary>
    /// Both hands share this. They are closed from the start, and things are put into them by
    /// direct calls.
    /// </summary>
    private bool isClosed = true;

    public HoldingTests()
    {
        Resort.Open("Resort");
        world.Step(30);
        rig = Rig;
        hand = rig.Hands[1].InteractionHandController;
        rig.Origin.Position = new(0f, 40f, 0f);
        // Reads the fields anew at each call, so a change to them reaches the hands with the next
        // step.
        Input.Headset.Mover = headset =>
        {
            headset.Head.Report(new(0f, 1.6f, -3f), Quaternion.Identity);
            headset.LeftHand.Report(leftAt, Quaternion.Identity);
            headset.LeftHand.Controls.Report(HandControl.Grip, isClosed);
            headset.RightHand.Report(at, turn);
            headset.RightHand.Controls.Report(HandControl.Grip, isClosed);
        };
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    [Theory] // kilograms, size, and how far behind its middle the hand holds it
    [InlineData(0.005f, 0.02f, 0.02f, 0.02f, 0f)] // an olive
    [InlineData(0.05f, 0.03f, 0.012f, 0.18f, 0.07f)] // a spoon
    [InlineData(0.02f, 0.006f, 0.006f, 0.9f, 0.45f)] // a straw
    [InlineData(1.5f, 0.5f, 0.02f, 0.35f, 0.17f)] // a tray
    [InlineData(20f, 0.5f, 0.9f, 0.5f, 0.25f)] // a chair
    public void AHeldThingFollowsAndStopsAtWhatIsInTheWay(float kilograms, float width, float height, float length, float grip)
    {
        var size = new Vector3(width, height, length);
        var random = new Random(3);
        // These live outside the lambda because the journey continues from call to call: now
        // creeps towards to, and within 1 cm of it a new goal is drawn.
        Vector3 now = default, to = default;
        (string Name, float Frame, Func<float, Vector3> Way, Func<float, Quaternion> Turn)[] motions =
        [
            ("goes to and fro at 2 m/s", Frame, static t => ToAndFro(t, 2f), null),
            ("goes to and fro at 10 m/s", Frame, static t => ToAndFro(t, 10f), null),
            ("goes to and fro in few frames", 1f / 45f, static t => ToAndFro(t, 2f), null),
            ("goes to and fro with a long frame now and then", 0f, static t => ToAndFro(t, 2f), null),
            ("shakes", Frame, static t => new(0.1f * MathF.Sin(t * 30f), 0f, 0f), null),
            ("turns", Frame, static _ => default, static t => Quaternion.Euler(60f * MathF.Sin(t * 6f), 100f * MathF.Sin(t * 8f), 0f)),
            ("leaps about on a journey", Frame, _ =>
            {
                if ((to - now).Length < 0.01f) to = new(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, (2f * random.NextSingle()) - 1f);
                return now += Vector3.ClampLength(to - now, 18f * Frame);
            }, null),
        ];
        foreach (var motion in motions)
        {
            Take(kilograms, size, grip);
            // Goes by the end of the name, so renaming the journey would also take away its lock.
            hand.SetJointLocked(motion.Name.EndsWith("journey"));
            float farthest = 0f, t = 0f;
            for (int i = 0; t < 1f; i++)
            {
                // A frame of 0 in the table stands for a mixture: steps 10, 30, 50 and so on last
                // 0.05 s, the others a usual frame.
                float frame = motion.Frame > 0f ? motion.Frame : i % 20 == 10 ? 0.05f : Frame;
                t += frame;
                at = Middle + motion.Way(t);
                if (motion.Turn is not null) turn = motion.Turn(t);
                world.Step(seconds: frame);
                // Off is infinite once the thing has left the hand, so losing it even for one step
                // shows up in the maximum.
                farthest = MathF.Max(farthest, Off);
            }
            // The hand stays at its last pose while the thing catches up. On the way 15 mm are
            // allowed, after this only 2.
            world.Step(30);
            Expect(farthest < 0.015f && Off < 0.002f, $"the hand {motion.Name}: {farthest * 1000f:F0} mm behind it, then {Off * 1000f:F1}");
            Drop();
        }
        foreach (var (obstacle, speed) in new[] { ("wall", 0.5f), ("wall", 5f), ("edge", 2f), ("floor", 10f), ("table", 0.5f) })
            PressAgainst(obstacle, speed, kilograms, size, grip);
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Theory] // how far the hand goes into a wall, and for how long
    [InlineData(0.25f, 2f, false, true)]
    [InlineData(0.5f, 0.05f, false, true)]
    [InlineData(0.5f, 1f, false, false)]
    [InlineData(0.5f, 2f, true, true)] // nothing may be torn out of the hand on a journey
    public void TheGripGivesWayWhenTheHandIsFarOffForAWhile(float depth, float seconds, bool onAJourney, bool holds)
    {
        Take(0.2f, Vector3.One * 0.08f, 0.04f);
        hand.SetJointLocked(onAJourney);
        // The wall's near face is 1 cm before the thing: its centre is 0.11 m away and it is 0.2 m
        // thick. A hand that goes 0.5 m therefore ends 0.49 m ahead of what it holds.
        Box(Front(0.08f) + new Vector3(0f, 0f, 0.11f), new(3f, 3f, 0.2f));
        Move(new(0f, 0f, depth), 2f);
        // Counts from the hand's arrival. Moving 0.5 m at 2 m/s has already taken a quarter of a
        // second.
        world.Run(seconds);
        Assert.Equal(holds, item.IsCurrInHand);
        if (!holds) return;

        Move(default, 2f);
        world.Step(30);
        Assert.True(Off < 0.002f, $"{Off} m off");
    }

    [Fact]
    public void WhatIsAddedToAHeldThingLeavesItInPlace()
    {
        Take(0.5f, new(0.04f, 0.04f, 1f), 0.3f); // a rod
        // Hangs off the far end: the rod ends at 0.5 from its middle, and this reaches from 0.49
        // to 0.61, well below and to one side of the grip.
        var fish = new BoxCollider { Size = new(0.12f, 0.3f, 0.12f), Center = new(0f, -0.2f, 0.55f) };
        item.SceneObject.Add(fish);
        // The fish is destroyed at the end of the first round, so the second one measures the bare
        // rod.
        foreach (string when in new[] { "with a fish", "without" })
        {
            world.Run(0.7f);
            Expect(Off < 0.002f, $"{when}, {Off} m off");
            Move(new(0.3f, 0f, 0f), 2f);
            Move(default, 2f);
            world.Step(30);
            Expect(Off < 0.002f, $"{when}, {Off} m off after a swing");
            EngineObject.DestroyNow(fish);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Fact]
    public void AThrownThingFliesAsFastAsTheHand()
    {
        Take(0.2f, Vector3.One * 0.08f, 0.04f);
        for (int i = 0; i < 12; i++)
        {
            // Changes the position directly instead of calling Move, so that the hand keeps its 4
            // m/s right into the step in which it opens.
            at.z += 4f * Frame;
            world.Step();
        }
        Assert.InRange(item.Rigidbody.Velocity.z, 3.9f, 4.1f);
        isClosed = false;
        at.z += 4f * Frame;
        world.Step();
        Assert.False(item.IsCurrInHand);
        Assert.InRange(item.Rigidbody.Velocity.z, 4f * 1.15f, 4f * 1.25f); // the usual help for throws
    }

    [Fact]
    public void AnOliveCanPushAGlass()
    {
        Take(0.005f, Vector3.One * 0.02f, 0.02f);
        // The shelf's top is 6 cm below the olive's middle, which is just where the 12 cm glass
        // has its base.
        Box(Front(0f) + new Vector3(0f, -0.11f, 0.5f), new(1f, 0.1f, 2f));
        // The glass begins 5 cm before the olive. With the hand going 25 cm, a perfect push would
        // move it 20; anything from 8 to 25 passes.
        var glass = Box(Front(0.02f) + new Vector3(0f, 0f, 0.09f), new(0.08f, 0.12f, 0.08f), kilograms: 0.25f);
        world.Step(20);
        var stood = glass.Transform.Position;
        Move(new(0f, 0f, 0.25f), 0.5f);
        world.Step(30);
        Assert.InRange(glass.Transform.Position.z - stood.z, 0.08f, 0.25f);
        Assert.True(item.IsCurrInHand);
    }

    [Theory] // each hand holds one end; metres that the hands go farther apart than the thing is long
    [InlineData(0.05f, 0.2f)]
    [InlineData(2f, 0.2f)]
    public void TwoHandsCanPullAtOneThing(float kilograms, float apart)
    {
        Take(kilograms, Vector3.One * 0.08f, 0f);
        var left = rig.Hands[0].InteractionHandController;
        leftAt = Middle - new Vector3(0.3f, 0f, 0f);
        // Lets the left hand arrive before its grab point is read.
        world.Step(3);
        var other = Assets.Load<SceneObject>("Items/Spoon").Copy(left.GetGrabPointPos(), Quaternion.Identity).Get<PickupableItem>();
        other.Rigidbody.Mass = kilograms;
        left.GrabGrabbable(other);
        world.Step(10);
        // Ties the two things together as they are now, about 0.3 m apart, so that from here on
        // they act as one long thing.
        item.Add<FixedJoint>().ConnectedBody = other.Rigidbody;
        for (int i = 0; i < 180; i++)
        {
            // The hands draw apart during the first 30 frames. The left one also swings up and
            // down by 5 cm for 90 frames, then keeps still for 90, so that any shaking left at the
            // end comes from the joints.
            leftAt = Middle - new Vector3(0.3f + (apart * MathF.Min(i / 30f, 1f)), 0.05f * MathF.Sin(i * 0.5f) * (i < 90 ? 1f : 0f), 0f);
            world.Step();
            Assert.True(item.Rigidbody.Velocity.Length < 5f, $"{item.Rigidbody.Velocity} after {i} frames");
        }
        Assert.True(item.IsCurrInHand && other.IsCurrInHand);
        // For 0.2 m this allows 0.04 to 0.16 m at the right hand; an even share would be 0.1.
        Assert.InRange(Lack.Length, apart * 0.2f, apart * 0.8f); // both ends give way
        Assert.True(item.Rigidbody.Velocity.Length < 0.05f, $"It shakes at {item.Rigidbody.Velocity}");
    }

    /// <summary>
    /// Presses a held thing against one obstacle, slides it along and pulls it back. Each obstacle
    /// begins 10 cm from the thing and the hand goes 25 cm, so about 15 cm of lag must remain.
    /// </summary>
    private void PressAgainst(string kind, float speed, float kilograms, Vector3 size, float grip)
    {
        Take(kilograms, size, grip);
        bool isBelow = kind == "floor";
        // The side that will touch: the underside for the floor, otherwise the end facing forward.
        var front = isBelow ? Front(0f) - new Vector3(0f, size.y / 2f, 0f) : Front(size.z);
        // Half the table's height. It reaches 0.3 m above and below the thing, so a chair 0.9 m
        // high meets a table of 1.5 m.
        float low = (size.y / 2f) + 0.3f;
        var obstacle = kind switch
        {
            "wall" => Box(front + new Vector3(0f, 0f, 0.2f), new(3f, 3f, 0.2f)),
            "edge" => Box(front + new Vector3(0f, 0f, 0.6f), new(1.2f, 0.04f, 1f)),
            "floor" => Box(front - new Vector3(0f, 0.12f, 0f), new(3f, 0.04f, 3f)),
            _ => Box(front + new Vector3(0f, 0f, 0.6f), new(1.2f, 2f * low, 1f), kilograms: 30f),
        };
        // The table is loose and needs a ground, whose top lies exactly at the table's base.
        if (kind == "table") Box(front + new Vector3(0f, -low - 0.05f, 0.6f), new(3f, 0.1f, 3f));
        var stood = obstacle.Transform.Position;
        var way = isBelow ? Vector3.Down : Vector3.Forward;
        string what = $"a {kind} at {speed} m/s";

        Move(way * 0.25f, speed);
        // Measuring starts only after the impact has died down, since what counts is whether the
        // thing rests quietly under pressure.
        world.Step(45);
        float shakes = 0f, deep = 0f;
        for (int i = 0; i < 20; i++)
        {
            world.Step();
            // Turning counts as the speed of a point 10 cm from the centre.
            shakes = MathF.Max(shakes, item.Rigidbody.Velocity.Length + (item.Rigidbody.AngularVelocity.Length * 0.1f));
            if (World.Current.Physics.FindPenetration(item.Get<BoxCollider>(), obstacle.Get<BoxCollider>(), out _, out float depth))
                deep = MathF.Max(deep, depth);
        }
        Expect(item.IsCurrInHand, $"{what} tears it away");
        Expect(Off > 0.1f && deep < 0.003f, $"{what} lets it in by {deep * 1000f:F0} mm, {Off * 1000f:F0} mm behind the hand");
        Expect(shakes < 0.01f, $"{what} makes it shake at {shakes} m/s");
        // Only the table has a body, so it is the one that could be shoved along.
        Expect(Vector3.Distance(stood, obstacle.Transform.Position) < 0.03f, $"{what} is pushed away");

        Move((way * 0.25f) + new Vector3(0.3f, 0f, 0f), 1f);
        // Looks only at the sideways part of the lag. The part into the obstacle is still there
        // and is meant to be.
        Expect(Vector3.Dot(Lack, Vector3.Right) < 0.08f, $"it doesn't slide along {what}: {Lack}");
        Move(new(0.3f, 0f, 0f), speed);
        world.Step(45);
        Expect(Off < 0.002f, $"{what}: it comes back to {Off * 1000f:F1} mm");
        Drop();
    }

    private void Take(float kilograms, Vector3 size, float grip)
    {
        (at, turn) = (Middle, Quaternion.Identity);
        // The hand must have reached Middle before the grab point is read, as the last test may
        // have left it elsewhere.
        world.Step(3);
        var thing = Assets.Load<SceneObject>("Items/Spoon").Copy(hand.GetGrabPointPos() + new Vector3(0f, 0f, grip), Quaternion.Identity);
        made.Add(thing);
        item = thing.Get<PickupableItem>();
        item.Rigidbody.Mass = kilograms;
        (thing.Get<BoxCollider>().Size, thing.Get<BoxCollider>().Center) = (size, default);
        world.Step();
        hand.GrabGrabbable(item);
        var follower = hand.Follower.Transform;
        // Must be read before the hand moves again, or a lag would become part of the place that
        // Off measures against.
        held = (follower.ToLocalPoint(item.Rigidbody.Position), follower.Rotation.Inverse * item.Rigidbody.Rotation);
        Move(new(0f, 0.1f, 0f), 1f); // a fresh grip is stronger
        Move(default, 1f);
        world.Step(5);
    }

    private void Drop()
    {
        // The same hand serves the next Take, which must not inherit the lock of a journey.
        hand.SetJointLocked(false);
        hand.TryRelease(applyReleaseForces: false, forced: true);
        foreach (var thing in made) EngineObject.DestroyNow(thing);
        made.Clear();
    }

    /// <summary>
    /// Takes the hand to Middle plus the given way, not onward from where it is, so a default way
    /// brings it back. Runs the world until it is there, and not at all if it already is.
    /// </summary>
    private void Move(Vector3 way, float speed)
    {
        while (at != Middle + way)
        {
            at += Vector3.ClampLength(Middle + way - at, speed * Frame);
            // The loop ends only on exact equality, which sums of rounded steps might miss, so the
            // last 0.1 mm is jumped.
            if (Vector3.Distance(at, Middle + way) < 1e-4f) at = Middle + way;
            world.Step();
        }
    }

    /// <summary>
    /// The way from where the thing is to where the hand wants it, in world space.
    /// </summary>
    private Vector3 Lack => hand.Follower.Transform.ToWorldPoint(held.Place) - item.Rigidbody.Position;

    /// <summary>How far the thing is from its place in the hand; a degree counts as a millimetre.</summary>
    private float Off =>
        item.IsCurrInHand
        ? Lack.Length + (Quaternion.Angle(hand.Follower.Transform.Rotation * held.Turn, item.Rigidbody.Rotation) * 0.001f)
        : float.PositiveInfinity;

    /// <summary>
    /// Goes along the world's Z, so it is the thing's front only while the thing is unturned, as
    /// Take leaves it.
    /// </summary>
    private Vector3 Front(float length) => item.Rigidbody.Position + new Vector3(0f, 0f, length / 2f);

    private SceneObject Box(Vector3 center, Vector3 size, float kilograms = 0f)
    {
        var box = new SceneObject("Box", null, center);
        box.Add(new BoxCollider { Size = size });
        // Without a weight the box gets no body and stays where it is put.
        if (kilograms > 0f) box.Add(new Body { Mass = kilograms });
        made.Add(box);
        return box;
    }

    /// <summary>Forty centimetres, with a sudden turn at each end.</summary>
    private static Vector3 ToAndFro(float t, float speed)
    {
        // A triangle wave over 0.8 m of path, begun a quarter in so that it starts at 0. At 2 m/s
        // it is at 0.2 after 0.1 s and at -0.2 after 0.3 s.
        float way = ((t * speed) + 0.2f) % 0.8f;
        return new(0f, 0f, (way < 0.4f ? way : 0.8f - way) - 0.2f);
    }

    private void Expect(bool isTrue, string fault)
    {
        if (!isTrue) faults.Add(fault);
    }
}
