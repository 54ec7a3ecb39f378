/*
 * Drives hinged, sliding, turning and pushable things through a simulated world, first with a
 * tracked hand, then with a mouse. Each test gets a fresh world with the resort scene open and 30
 * frames behind it. A test gives the hand or pointer a goal, lets frames pass with Step or Run,
 * and then compares axis values, lock states, callbacks or the shared event list. Hand tests go
 * through Take and Reach, mouse tests through PointAt and button reports. Goals are mostly given
 * in a thing's own coordinates and turned into world places at the moment of the call.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>Hands at the terrace's cabinet: its drawer, its door, its dial, its button.</summary>
public sealed class LeverTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Filled by the handler that the constructor adds, so it also holds what happens during the 30
    /// settling frames. Tests therefore filter it by name or look for one event.
    /// </summary>
    private readonly List<string> events = [];
    private readonly MasterHMDAndInputController rig;

    /// <summary>
    /// The field initialiser has made the world before this runs, and the rig is looked up after
    /// the scene is open. xUnit builds a new instance for each test case, so nothing carries over
    /// in these fields.
    /// </summary>
    public LeverTests()
    {
        Resort.Open("Resort");
        rig = Rig;
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    // ---- with a headset ----

    /// <summary>Has the right hand's grab point go to a place in the world, with the fingers towards the cabinet.</summary>
    private static void Reach(Vector3 place, int frames, bool grip, int roll = 0) => TrackedPlayer.Reach(place, frames, grip, turn: -90f, roll);

    /// <summary>
    /// Grasps with the same turn of -90 degrees that Reach uses, so the hand does not twist between
    /// taking and moving. The assertion ends a test here if the grasp failed, before later numbers
    /// could mislead.
    /// </summary>
    private LimitedIndirectGrabbableController Take(string name, Vector3 spot)
    {
        var lever = Find<LimitedIndirectGrabbableController>(name);
        world.Grasp(lever, spot, turn: -90f);
        Assert.True(lever.IsHeld, $"{name} is not in the hand");
        return lever;
    }

    [Fact]
    public void ADrawerFollowsTheHandAndStopsSoftlyHoweverFarThatGoes()
    {
        var handle = new Vector3(0f, 0.083f, -0.05f);
        var drawer = Take("Drawer", handle);
        // The goal is worked out once, with the drawer still shut: 0.4 m outwards is 0.12 m more
        // than the 0.28 m it can travel, and a little to the side and up as well.
        Reach(drawer.Transform.ToWorldPoint(handle + new Vector3(0.05f, 0.02f, -0.4f)), 40, grip: true);
        float before = 0f, speed = 0f;
        for (int i = 0; i < 60; i++)
        {
            world.Step();
            // Opening lowers the axis value, so the way made in a frame is the old value minus the
            // new one. From -0.100 to -0.110 is 0.010, which passes if the frame before made at
            // least 0.006.
            float value = drawer.CurrentAxisValue, now = before - value;
            Assert.InRange(value, -0.28f, 0f);
            Assert.InRange(now, -0.0001f, speed + 0.004f); // never back, never with a jerk
            (before, speed) = (value, now);
        }
        Assert.Equal(-0.28f, drawer.CurrentAxisValue, 0.0001f);
        // The handle's place is asked for again, since the drawer has moved. Letting go right
        // there gives it no last tug. The lower lock is the open end, at -0.28.
        Reach(drawer.Transform.ToWorldPoint(handle), 1, grip: false);
        world.Step(2);
        Assert.True(drawer.IsLowerLocked);
        Assert.Equal(["GRABBED:Drawer", "ACTIVATED:Drawer", "RELEASED_NOT_SWAPPED_BETWEEN_HANDS:Drawer", "RELEASED:Drawer"], events.Where(e => e.EndsWith("Drawer")));
    }

    [Fact]
    public void ADoorThatIsThrownShutRunsIntoItsLock()
    {
        var knob = new Vector3(0.405f, 0.152f, -0.05f);
        var door = Take("Door", knob);
        // Goes round in steps of 30 degrees, as the knob moves on an arc; each goal is a spot on
        // that arc for the angle given.
        foreach (float angle in new[] { 30f, 60f, 90f })
        {
            Reach(door.SpotAt(angle, knob), 12, grip: true);
            world.Step(14);
        }
        world.Step(20);
        Assert.Equal(90f, door.CurrentAxisValue, 1f);
        Reach(door.SpotAt(40f, knob), 10, grip: true);
        world.Step(10);
        Reach(door.SpotAt(40f, knob), 1, grip: false);
        world.Step(2);
        // Shows that the door was still well open just after the hand let go, so the rest of the
        // way to the lock is made without a hand.
        Assert.InRange(door.CurrentAxisValue, 20f, 60f);
        world.Step(60);
        Assert.True(door.IsLowerLocked, $"It stands at {door.CurrentAxisValue}");
    }

    [Fact]
    public void ADoorIsThrownOpenAndAWheelSpunAlikeOnEveryDisplay()
    {
        var (knob, doors, wheels) = (new Vector3(0.405f, 0.152f, -0.05f), new List<float>(), new List<float>());
        var wheel = Find<GrabbableSpinner>("Wheel");
        foreach (float rate in new[] { 60f, 90f, 144f })
        {
            var door = Take("Door", knob);
            // Set after the grasp and put back to 90 at the end of the pass, so the later grasps
            // happen at 90 whatever rate is being tried. Run counts in seconds and gives each rate
            // the same time.
            world.DisplayRate = rate;
            Reach(door.SpotAt(35f, knob), 18, grip: true);
            world.Run(0.2f);
            Reach(door.SpotAt(35f, knob), 1, grip: false);
            // The same seed in each pass keeps chance out of the comparison between rates.
            SharedRandom.Seed(1);
            wheel.Push();
            // The wheel keeps its angle from pass to pass, so the turn is measured from here and
            // not from zero.
            float before = wheel.RotationAngle;
            world.Run(1f);
            doors.Add(door.CurrentAxisValue);
            wheels.Add(wheel.RotationAngle - before);
            // Shuts the door and draws the hand 0.3 m back from the knob, so that the next pass
            // can grasp it anew.
            door.SetNormalizedAxisValue(0f);
            world.DisplayRate = 90f;
            Reach(door.Transform.ToWorldPoint(knob + new Vector3(0f, 0f, -0.3f)), 1, grip: false);
            world.Step(10);
        }
        // Index 1 is the pass at 90 frames a second, the measure for the other two: if the door
        // stands at 50 degrees there, 45 to 55 will do at 60 and 144.
        Assert.All(doors, angle => Assert.InRange(angle, doors[1] - 5f, doors[1] + 5f));
        Assert.All(wheels, angle => Assert.InRange(angle, wheels[1] - 20f, wheels[1] + 20f));
    }

    [Fact]
    public void ADialClicksFromDetentToDetentAndStaysThere()
    {
        var dial = Take("Dial", new Vector3(0f, 0f, -0.04f));
        // Listens only once the dial is in the hand, so the list holds the clicks of the turning
        // and none from the grasp.
        var selected = new List<int>();
        ((GrabbableHinge)dial).OnSnapIndexSelected += (_, index) => selected.Add(index);
        // Eleven steps of 10 degrees, from 0 to -100, with three frames each. The exact list [3,
        // 2] also fails if a detent is skipped or reported twice.
        for (int roll = 0; roll >= -100; roll -= 10)
        {
            Reach(dial.Transform.ToWorldPoint(new(0f, 0f, -0.04f)), 3, grip: true, roll);
            world.Step(3);
        }
        world.Step(10);
        // Lets go at the roll reached last; another one would turn the dial once more on release.
        Reach(dial.Transform.ToWorldPoint(new(0f, 0f, -0.04f)), 1, grip: false, -100);
        world.Step(20);
        Assert.Equal([3, 2], selected);
        Assert.Equal(0f, dial.CurrentAxisValue, 0.01f);
    }

    [Fact]
    public void AHandThatGoesItsOwnWayLosesTheHandle()
    {
        var drawer = Take("Drawer", new Vector3(0f, 0.083f, -0.05f));
        // Leads the hand 0.35 m sideways, across the way the drawer slides, with the grip still
        // closed. So the hold has to end by itself and not through the fingers opening.
        Reach(drawer.Transform.ToWorldPoint(new(0.35f, 0.083f, -0.05f)), 20, grip: true);
        world.Step(25);
        Assert.False(drawer.IsHeld);
        Assert.Equal(0f, drawer.CurrentAxisValue, 0.002f);
    }

    [Fact]
    public void AButtonCountsOncePerPush()
    {
        var button = Find<PushableButton>("BigButton");
        int returned = 0;
        button.OnButtonReturnedToRestingPosition += _ => returned++;
        for (int push = 1; push <= 2; push++)
        {
            Reach(button.Transform.ToWorldPoint(new(0f, 0f, -0.15f)), 1, grip: false);
            world.Step(3);
            // Given in the parent's coordinates, because the button's own move along as it goes
            // in. The goal lies 0.03 m behind the pressed position at z = 0, so the hand keeps
            // pushing.
            Reach(button.Transform.Parent.ToWorldPoint(new(0f, 0f, 0.03f)), 20, grip: false);
            world.Step(60); // the hand stays on it, for longer than it locks
            Assert.Equal(0f, button.Transform.LocalPosition.z, 0.002f);
            Reach(button.Transform.ToWorldPoint(new(0f, 0f, -0.2f)), 10, grip: false);
            world.Step(40);
            // Both counts run on over the two passes, so each must equal the number of the push:
            // 1, then 2. An extra event while the hand stays on the button would show here.
            Assert.Equal(push, returned);
            Assert.Equal(push, events.Count(e => e == "BUTTON_PUSHED:PushButton"));
            Assert.Equal(-0.022f, button.Transform.LocalPosition.z, 0.002f);
        }
        world.Run(2f);
        Assert.True(button.Get<Body>().IsAsleep);
    }

    [Fact]
    public void ASignSwingsWithItsAwningAndFollowsTheHand()
    {
        var sign = Find<LimitedIndirectGrabbableController>("Sign");
        var (place, edge, farthest) = (sign.Transform.LocalPosition, new Vector3(0f, -0.18f, -0.07f), 0f); // any nearer, and it would be pushed away
        // Sets the awning going without a hand near the sign, so the swing measured next comes
        // from the awning alone.
        Find<PushableButton>("BigButton").LockUpper();
        Run(100);
        Assert.InRange(farthest, 10f, 60f);

        // This is the world's Run, in seconds, not the local one in frames. It gives the swing
        // time to die down before the hand takes hold.
        world.Run(6f);
        Take("Sign", edge);
        // Read after the grasp, as the sign need not hang at zero then. From 5 degrees, the hand
        // goes to 45 and anything from 30 to 50 passes.
        float from = sign.CurrentAxisValue;
        Reach(sign.SpotAt(from + 40f, edge), 15, grip: true);
        Run(40);
        float held = sign.CurrentAxisValue;
        Assert.InRange(held, from + 25f, from + 45f);
        Run(20);
        Assert.Equal(held, sign.CurrentAxisValue, 0.1f); // still in a still hand

        // Checks in each frame that the sign turns without leaving its hinge by more than half a
        // millimetre, and keeps the widest swing to either side in the captured variable.
        void Run(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                world.Step();
                farthest = MathF.Max(farthest, MathF.Abs(sign.CurrentAxisValue));
                Assert.InRange(Vector3.Distance(place, sign.Transform.LocalPosition), 0f, 0.0005f);
            }
        }
    }

    // ---- with a mouse ----

    [Theory] // thing, its handle, the value to which the pointer leads the handle
    [InlineData("Drawer", 0f, 0.083f, -0.05f, -0.2f)]
    [InlineData("Door", 0.405f, 0.152f, -0.06f, 70f)]
    public void AHandleStaysUnderThePointer(string name, float x, float y, float z, float value)
    {
        var (lever, handle) = (Find<LimitedIndirectGrabbableController>(name), new Vector3(x, y, z));
        world.PointAt(lever.SpotAt(0f, handle), 120);
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(5);
        Assert.True(lever.IsHeld, $"{name} is not in the hand");
        // Leads the pointer along the lever's own path in 40 small steps, 5 mm each for the drawer
        // and 1.75 degrees for the door, so that it does not run away from the handle.
        for (int i = 1; i <= 40; i++) world.PointAt(lever.SpotAt(value * i / 40f, handle), 1);
        world.PointAt(lever.SpotAt(value, handle), 60);
        Assert.Equal(value, lever.CurrentAxisValue, MathF.Abs(value) * 0.1f);

        var sleeve = rig.Hands[1].GetBelow<Sleeve>();
        Assert.True(sleeve.IsThin, "The sleeve hides what the hand does");
        Input.Mouse.Report(MouseControl.Left, false);
        world.PointAt(rig.Origin.Position + rig.HMDCamera.Transform.Forward, 90);
        Assert.False(sleeve.IsThin, "The sleeve stays thin over a hand that hangs low");
    }

    [Fact]
    public void TheArmDoesNotLieAcrossTheFloorThatOneLooksAt()
    {
        world.GoTo("Resort/AtTheTable");
        world.Take(Find<PickupableItem>("Sandwich"));
        world.PointAt(rig.Origin.Position, 120);
        Assert.True(rig.Hands[1].GetBelow<Sleeve>().IsThin);
    }

    /// <summary>At the games, has the mouse take hold of something.</summary>
    private void Click(Vector3 place)
    {
        // Leaves the button down on return, unlike the Click of the world, which lets go. Callers
        // drag on from here or report the release themselves.
        world.GoTo("Resort/AtTheGames");
        world.PointAt(place, 120);
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(5);
        Assert.True(rig.Hands[1].InteractionHandController.IsGrabbableCurrInHand);
    }

    [Fact]
    public void TheMouseRingsTheBell()
    {
        int rings = 0;
        Find<PullCordController>("Cord").OnPullCordPulled += _ => rings++;
        var handle = Find<PickupableItem>("Handle").Transform.ToWorldPoint(new(0f, -0.045f, 0f));
        Click(handle);
        world.PointAt(handle + (Vector3.Down * 0.4f), 40);
        Assert.Equal(1, rings);
    }

    [Theory]
    [InlineData("Handle", -0.045f)]
    [InlineData("Bell", -0.12f)]
    public void AClickOnTheBellOrOnItsCordRingsIt(string name, float height)
    {
        int rings = 0;
        var cord = Find<PullCordController>("Cord");
        cord.OnPullCordPulled += _ => rings++;
        // The cord's callback does the counting in both cases, so a click on the bell has to work
        // through the cord as well.
        Click((name == "Bell" ? Find<Bell>(name).Transform : cord.Transform.Find(name)).ToWorldPoint(new(0f, height, 0f)));
        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(1f);
        Assert.Equal(1, rings);
    }

    [Fact]
    public void TheMouseSailsTheBoatAlongItsRail()
    {
        var boat = Find<PickupableItem>("Boat").Transform;
        float start = boat.LocalPosition.x;
        Click(boat.ToWorldPoint(new(0f, 0.06f, 0f)));
        world.PointAt(boat.ToWorldPoint(new(0.3f, 0.06f, 0f)), 60);
        // The lower bound counts from the start, while the upper one is a fixed place on the local
        // x axis.
        Assert.InRange(boat.LocalPosition.x, start + 0.2f, 0.2901f);
    }

    [Fact]
    public void AWheelSpinsOffWithTheMouse()
    {
        var wheel = Find<GrabbableSpinner>("Wheel");
        // Start and end of the stroke are in the parent's coordinates, as a point of the wheel
        // itself would turn away with it.
        Click(wheel.Transform.Parent.ToWorldPoint(new(0.03f, 0.1f, 0.18f)));
        world.PointAt(wheel.Transform.Parent.ToWorldPoint(new(0.03f, -0.16f, 0.18f)), 20);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(2f);
        // A straight stroke sweeps less than 180 degrees about an axle, so 200 asks for turning on
        // after the release.
        Assert.True(wheel.RotationAngle > 200f, $"It turned by {wheel.RotationAngle}");
    }

    [Theory] // the cookies in the jar's middle would be taken instead of it
    [InlineData("Drawer", 0f, "Spoon", 0f)]
    [InlineData("Door", 1f, "CookieJar", 0.07f)]
    public void TheMouseTakesWhatLiesInside(string lever, float opened, string thing, float besideMiddle)
    {
        // Normalized 0 is the lower end of the axis: for the drawer that is pulled out, for the
        // door it is shut. Hence 0 opens the one and 1 the other.
        Find<LimitedIndirectGrabbableController>(lever).TweenToNormalizedAxisValue(opened, 0.5f);
        world.Run(1f);
        var item = Find<PickupableItem>(thing);
        var middle = item.PhysicsItem.Middle;
        // Shifts the aim level towards the camera, by 7 cm for the jar and not at all for the
        // spoon.
        world.PointAt(Vector3.MoveTowards(middle, MathUtils.SetY(rig.HMDCamera.Transform.Position, middle.y), besideMiddle), 150);
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(5);
        Assert.Equal(item, rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Theory]
    [InlineData(0f)]
    [InlineData(60f)] // leans on the cutlery
    public void ADrawerShutsNoFartherThanToWhatIsTooTallForItsCabinet(float tilt)
    {
        var drawer = Find<GrabbableSlider>("Drawer");
        var front = new Vector3(0f, 0.083f, -0.04f);
        world.Click(drawer.Transform.ToWorldPoint(front));
        world.Run(0.6f);
        Assert.True(drawer.IsLowerLocked);
        var carafe = Assets.Load<WorldItem>("Items/Carafe").Copy(drawer.Transform.ToWorldPoint(new(0.1f, 0.1f, 0.17f)), Quaternion.Euler(tilt, 0f, 0f));
        world.Run(1f);
        world.Click(drawer.Transform.ToWorldPoint(front));
        world.Run(1.2f);
        // The drawer must have come in at least 3 cm from -0.28, yet stay 5 cm or more short of
        // shut.
        Assert.InRange(drawer.CurrentAxisValue, -0.25f, -0.05f);
        // Measured in the drawer's coordinates, so the carafe must have travelled along inside and
        // not been pushed out or through the bottom.
        var place = drawer.Transform.ToLocalPoint(carafe.Transform.Position);
        Assert.InRange(place.y, 0.01f, 0.15f);
        Assert.InRange(place.z, 0f, 0.32f);

        // Removed at once, so that it is out of the way when the next click sends the half-shut
        // drawer home to its upper lock at 0.
        EngineObject.DestroyNow(carafe.SceneObject);
        world.Click(drawer.Transform.ToWorldPoint(front));
        world.Run(1f);
        Assert.True(drawer.IsUpperLocked);
    }

    [Fact]
    public void ClickingOnAButtonPushesIt()
    {
        world.PointAt(Find<PushableButton>("BigButton").Transform.Position, 120);
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(30);
        Assert.Contains("BUTTON_PUSHED:PushButton", events);
    }
}
