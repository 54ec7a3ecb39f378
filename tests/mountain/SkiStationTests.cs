/*
 * Rides the ski station with mouse, keys and hands, and checks the poles, lanes, distance, pauses
 * and ends of a ride. A test first calls StepOnTheSkis, which opens the place and finds the
 * station; TakePolesAtTheGate then starts the ride, and TakePoles does both. Progress is read from
 * what the player would see or hear: the texts on the arch, the hum and the angle of the drum. Two
 * tests change the station's private settings before they take the poles, to make lanes shift
 * faster or a race shorter.
 */
using System.Reflection;
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>The slope that comes to the player.</summary>
public sealed class SkiStationTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Null until StepOnTheSkis has run; the properties that read the station need that call first.
    /// </summary>
    private SkeeStationController station;

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Searches anew at each use and leaves out inactive poles, so it is empty just after a fall
    /// and has two again once they are back.
    /// </summary>
    private SkeePoleController[] Poles => [.. World.Current.Scenes.FindAll<SkeePoleController>().Where(static p => p.IsActive)];
    private string Distance => station.Transform.Find("Arch/Distance").Get<Engine.Text>().Value;
    private QuillfenVR.Audio.AudioSourceHelper Hum => station.Transform.Find("Hum").Get<QuillfenVR.Audio.AudioSourceHelper>();
    /// <summary>
    /// The drum's roll as a signed angle: the lanes lie at -15, 0 and 15, and a ride starts at 0.
    /// </summary>
    private float Lane => AngleUtils.NormalizedAngle(station.Transform.Find("Rig/Drum").LocalRotation.EulerAngles.z);

    private void StepOnTheSkis()
    {
        Resort.Open("Summit");
        world.Run(1f);
        world.GoTo("Summit/OnTheSkis");
        station = Find<SkeeStationController>();
    }

    private void TakePoles()
    {
        StepOnTheSkis();
        TakePolesAtTheGate();
    }

    private void TakePolesAtTheGate()
    {
        // Takes only the rightmost pole, seen from the station. The other must come to the second
        // hand by itself, and both must stay there after the button is let go.
        world.Take(Poles.MaxBy(p => station.Transform.ToLocalPoint(p.Transform.Position).x).GrabbableItem);
        world.Run(1f);
        world.HoldButton(false);
        Assert.True(station.IsRideInProgress);
        Assert.All(Poles, static p => Assert.True(p.IsInHand));
    }

    [Theory]
    [InlineData(1f, false), InlineData(-1f, false), InlineData(1f, true), InlineData(-1f, true)]
    public void WhicheverPoleIsTakenWithWhicheverHandEachIsSoonInOne(float side, bool withLeft)
    {
        StepOnTheSkis();
        if (withLeft)
        {
            // A click of the right button, with one step between down and up so that the press is
            // noticed, comes before the pole is taken with the left hand.
            Input.Mouse.Report(MouseControl.Right, true);
            world.Step();
            Input.Mouse.Report(MouseControl.Right, false);
        }
        // Multiplying by side turns the search round: 1 finds the rightmost pole, -1 the leftmost.
        world.PointAt(MousePlayer.MiddleOf(Poles.MaxBy(p => station.Transform.ToLocalPoint(p.Transform.Position).x * side)), 110);
        world.HoldButton(true);
        world.Run(1f);
        var tips = Array.ConvertAll(Poles, static p => p.Transform.Up);
        world.Step(9);
        // The poles' directions are compared over nine steps, after a second to settle, so the
        // swing into the hand itself doesn't count.
        for (int i = 0; i < tips.Length; i++) Assert.True(Vector3.Angle(Poles[i].Transform.Up, tips[i]) < 0.5f, "a pole whirls in the hand");
        world.HoldButton(false);
        Assert.True(station.IsRideInProgress);
        Assert.All(Poles, static p => Assert.True(p.IsInHand));
    }

    /// <summary>Or they would lean all the time: also who takes a pole by its very top, and who has walked about on the deck.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void WhoHoldsThePolesStandsInTheMiddle(bool hasStepped)
    {
        StepOnTheSkis();
        // Without the step this reports the key as up, which leaves the player where they are.
        Input.Keys.Report(Key.D, hasStepped);
        world.Run(0.1f);
        Input.Keys.Report(Key.D, false);
        world.PointAt(Poles.MaxBy(p => station.Transform.ToLocalPoint(p.Transform.Position).x).Transform.ToWorldPoint(new(0f, 0.1f, 0f)), 110);
        world.HoldButton(true);
        world.Run(2f);
        Assert.All(Poles, static p => Assert.True(p.IsInHand && !p.WorldItem.GetPropertyItem<AttachItem>().HasParent));
        // The mean of the two poles' sideways positions is 0 when the player stands midway, within
        // 0.03.
        Assert.Equal(0f, Poles.Average(p => station.Transform.ToLocalPoint(p.Transform.Position).x), 0.03f);
    }

    [Fact]
    public void AMouseTakesBothPolesAndTheKeysChangeLanes()
    {
        TakePoles();
        world.Run(8f);
        Assert.NotEqual("0", Distance);
        Assert.True(Hum.IsPlaying && Hum.VolumeScale > 0.3f);
        // The lanes follow from one another: right from 0 to 15, back to 0, then left to -15. Each
        // key is held for 0.3 s and may move only one lane.
        foreach (var (key, lane) in new[] { (Key.D, 15f), (Key.A, 0f), (Key.A, -15f) })
        {
            Input.Keys.Report(key, true);
            world.Run(0.3f);
            Input.Keys.Report(key, false);
            world.Run(1.2f);
            Assert.Equal(lane, Lane, 1f);
        }
    }

    /// <summary>Also where lanes change fastest.</summary>
    [Theory]
    [InlineData(8f, 0), InlineData(40f, 0)]
    [InlineData(0f, 1), InlineData(0f, 5), InlineData(0f, 9), InlineData(0f, 20)]
    public void APushOfTheMouseAndATapOnAKeyAreOneLane(float pixels, int framesOfTap)
    {
        StepOnTheSkis();
        // Has to be set before the ride. The field is private and found by its name, so renaming
        // it in the station makes this line throw.
        typeof(SkeeStationController).GetField("shiftTreadmillsDuration", BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(station, 0.25f);
        TakePolesAtTheGate();
        world.Run(8f);
        foreach (var (side, key, lane) in new[] { (-1f, Key.A, -15f), (1f, Key.D, 0f), (1f, Key.D, 15f) })
        {
            // No frames of tap means that the mouse does the pushing; the key is then only
            // reported as up and no step is taken. A weak and a strong push must both come to one
            // lane.
            if (framesOfTap == 0) world.PushMouse(new(side * pixels, 0f), frames: 9);
            Input.Keys.Report(key, framesOfTap > 0);
            world.Step(framesOfTap);
            Input.Keys.Report(key, false);
            world.Run(1.2f);
            Assert.Equal(lane, Lane, 1f);
        }
    }

    /// <summary>With the keys, around whatever stands in the lane. Now and then a course is too hard for that: nobody falls on three in a row.</summary>
    [Fact]
    public void WhoMindsTheWayHasTheFirstMemoryWithinAMinuteAndAHalf()
    {
        // A fixed seed makes the courses repeatable, so the test doesn't pass or fail by luck.
        SharedRandom.Seed(5);
        StepOnTheSkis();
        for (int ride = 0; ride < 3; ride++)
        {
            TakePolesAtTheGate();
            // 1350 rounds of 6 steps are 8100 steps, which at 90 a second is the minute and a
            // half.
            for (int i = 0; i < 90 * 15 && station.IsRideInProgress; i++)
            {
                var ahead = World.Current.Scenes.FindAll<SkeeObstacleController>()
                    .Select(o => station.Transform.ToLocalPoint(o.Transform.Position))
                    .Where(static p => p.z is > 0.4f and < 4.5f && p.y > -1f)
                    .ToArray();
                // Stays if the own lane is free. Otherwise it goes right, unless that is the last
                // lane or something stands there, and else left. In lane 0 with obstacles at x 0.1
                // and 0.9 it presses A; with the first alone, D.
                var key = !Array.Exists(ahead, static p => MathF.Abs(p.x) < 0.4f)
                    ? Key.None
                    : Lane < 10f && !Array.Exists(ahead, static p => p.x is > 0.4f and < 1.3f)
                    ? Key.D
                    : Key.A;
                Input.Keys.Report(Key.D, key == Key.D);
                Input.Keys.Report(Key.A, key == Key.A);
                world.Step(6);
                if (IsDone("SkiedFar")) return;
            }
            // Leaving the loop without the memory is only allowed by a fall; a ride still going
            // after all that time fails the test.
            Assert.False(station.IsRideInProgress, $"only {Distance} m");
            Input.Keys.Report(Key.D, false);
            Input.Keys.Report(Key.A, false);
            world.Run(7f); // the poles are back
        }
        Assert.Fail("three falls");
    }

    [Fact]
    public void WhoLooksAtTheOptionsOnTheWayHasFreeHandsAndTheirPolesBack()
    {
        TakePoles();
        world.Run(8f);
        world.Press(Key.Escape);
        world.Run(0.5f); // a glance: they still fall
        world.Press(Key.Escape);
        world.Run(1f);
        Assert.All(Poles, static p => Assert.True(p.IsInHand));

        world.Press(Key.Escape);
        world.Run(1f);
        // Read a second after the options opened, when the ride has stopped, so the next 2 s must
        // add nothing.
        string before = Distance;
        world.Run(2f);
        Assert.Equal(before, Distance);
        Assert.Equal(2, Poles.Length);
        Assert.All(Poles, static p => Assert.True(p.WorldItem.GetPropertyItem<AttachItem>().HasParent));
        world.Press(Key.Escape);
        // Closing the options is enough: the poles return to the hands and the ride goes on
        // without taking them again.
        world.Run(1f);
        Assert.True(station.IsRideInProgress);
        Assert.All(Poles, static p => Assert.True(p.IsInHand));
        world.Run(2f);
        Assert.NotEqual(before, Distance);
    }

    [Fact]
    public void WhoTakesSomethingOutOfTheBackpackOnTheWaySkisOnWithThePoles()
    {
        TakePoles();
        world.Run(8f);
        world.Press(Key.B);
        world.Run(1f);
        var hand = Rig.Hands[1].InteractionHandController;
        hand.GrabGrabbable(Assets.Load<PickupableItem>("Items/Apple").Copy(hand.GetGrabPointPos(), Quaternion.Identity));
        // The button stays down so that the hand keeps the apple when the backpack closes.
        Input.Mouse.Report(MouseControl.Left, true);
        string before = Distance;
        world.Press(Key.B);
        world.Run(4f);
        Assert.NotNull(hand.CurrGrabbedItem);
        // The ride isn't over, it waits: the distance stands still and the sign asks for both
        // poles until they are taken again.
        Assert.Equal((true, before), (station.IsRideInProgress, Distance));
        Assert.Contains("both poles", station.Transform.Find("Arch/Sign").Get<Engine.Text>().Value);

        world.HoldButton(false);
        world.Run(1f);
        TakePolesAtTheGate();
        world.Run(2f);
        Assert.NotEqual(before, Distance);
    }

    [Fact]
    public void WhoNeverLeansHitsThreeThingsAndFindsThePolesAtTheGateAgain()
    {
        TakePoles();
        // Runs second by second until the ride ends by itself, for 120 s at most.
        for (int i = 0; i < 120 && station.IsRideInProgress; i++) world.Run(1f);
        Assert.False(station.IsRideInProgress);
        Assert.True(int.Parse(Distance) > 20, Distance);
        // No pole is active right after the last fall; they are back at the gate within the 7 s
        // below.
        Assert.Empty(Poles);
        var sign = station.Transform.Find("Arch/Sign").Get<Engine.Text>();
        Assert.Contains("ride over", sign.Value);

        world.Run(7f);
        Assert.False(Hum.IsPlaying);
        Assert.Contains("both poles", sign.Value);
        Assert.Equal(2, Poles.Length);
        Assert.All(Poles, static p => Assert.False(p.IsInHand));
        Assert.False(station.IsRideInProgress);
        Assert.Equal(0f, Lane, 1f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLanesTurnBackAtOnceAndTheNextRideBeginsAtNought(bool isLeft)
    {
        TakePoles();
        world.Run(8f);
        world.HoldKey(Key.D, 0.3f);
        world.Run(1.2f);
        Assert.Equal(15f, Lane, 1f);
        // Ends the ride in two ways, by walking off or by falling. Either way the lanes must be
        // straight again 0.7 s later while the distance stays readable.
        if (isLeft) world.GoTo("Summit/AtTheTargets");
        else world.RunUntil(() => !station.IsRideInProgress, 120f);
        world.Run(0.7f);
        Assert.Equal(0f, Lane, 0.1f);
        Assert.NotEqual("0", Distance);
        if (!isLeft) return;

        world.GoTo("Summit/OnTheSkis");
        // The old distance is cleared on stepping back onto the skis, before a pole is taken.
        Assert.Equal("0", Distance);
    }

    [Fact]
    public void WhoLeavesARideFindsBothPolesAtTheGateWhereverTheyWereLeft()
    {
        TakePoles();
        world.GoTo("Summit/AtTheSkiRun");
        Assert.False(station.IsRideInProgress);
        world.Run(5f);
        var lost = Poles[0];
        lost.WorldItem.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // One pole hangs far out of reach and the other is destroyed, so on return the station
        // must both fetch a pole and replace one.
        lost.Transform.Position += Vector3.Up * 40f;
        EngineObject.Destroy(Poles[1].SceneObject); // the guest has it at the beach

        world.GoTo("Summit/OnTheSkis");
        Assert.Equal(2, Poles.Length);
        Assert.All(Poles, static p => Assert.True(p.WorldItem.GetPropertyItem<AttachItem>().HasParent));
    }

    [Fact]
    public void ARaceHasRampsOnAllLanesPointsForTricksAndAnEnd()
    {
        StepOnTheSkis();
        world.PushIn(station.GetBelow<PushableButton>());
        // Shortens the race to suit a test and sets the ramps 12 apart. The obstacle distance of
        // 100 is more than the 60 to 85 at which the race ends.
        foreach (var (setting, value) in new[] { ("songsPerRace", 0.083f), ("rampSpacing", 12f), ("obstacleDistance", 100f) })
            typeof(SkeeStationController).GetField(setting, BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(station, value);
        TakePolesAtTheGate();

        bool wasInJump = false, wasLineThere = false;
        for (int i = 0; i < 400 && station.IsRideInProgress; i++)
        {
            // Tricks are done only in the air: two rounds of D, then two of A, each 0.1 s, with
            // the other key released.
            Input.Keys.Report(i % 4 < 2 ? Key.D : Key.A, station.IsInJump);
            Input.Keys.Report(i % 4 < 2 ? Key.A : Key.D, false);
            world.Run(0.1f);
            // Only at the first jump noticed, as wasInJump stays true from then on. Three active
            // ramps are one for each lane.
            if (station.IsInJump && !wasInJump) Assert.Equal(3, World.Current.Scenes.FindAll<SkeeRampController>().Count(static r => r.IsActive));
            wasInJump |= station.IsInJump;
            wasLineThere |= World.Current.Scenes.FindAll<SkeeFinishLineController>().Any(static l => l.IsActive);
        }
        Assert.True(wasInJump);
        Assert.True(wasLineThere, "it lies below who flies, too");
        Assert.False(station.IsRideInProgress);
        Assert.InRange(int.Parse(Distance), 60, 85);
        // The distance is at most 85, so a best above 100 must include points for tricks.
        Assert.True(int.Parse(station.Transform.Find("Arch/Best").Get<Engine.Text>().Value) > 100);
        Assert.Contains("Finish", station.Transform.Find("Arch/Sign").Get<Engine.Text>().Value);

        world.Run(7f);
        Assert.Equal(2, Poles.Length);
    }

    [Fact]
    public void WhoHasOneHandSkisWithOnePole()
    {
        StepOnTheSkis();
        var hands = Rig.Hands;
        ShowLeftController(false);
        var pole = Assert.Single(Poles);
        Assert.True(station.Transform.Find("ClosedLeftGate").SceneObject.ActiveSelf);
        // The right hand grabs the pole directly, as the mouse isn't what is tested here. One pole
        // is enough to start the ride while the left controller is away.
        hands.Single(static h => h.Handedness == Handedness.Right).InteractionHandController.GrabGrabbable(pole.GrabbableItem);
        world.Run(0.2f);
        Assert.True(station.IsRideInProgress);

        // The left controller comes back in the middle of the ride, and the second pole and the
        // open gate must come with it.
        ShowLeftController(true);
        Assert.Equal(2, Poles.Length);
        Assert.False(station.Transform.Find("ClosedLeftGate").SceneObject.ActiveSelf);

        void ShowLeftController(bool isThere)
        {
            Input.LeftHand.ReportState(isThere, isThere);
            world.Run(0.2f);
        }
    }
}
