/*
 * Works the machines of the DiveSite scene as a player would and checks where things end up. The
 * constructor opens the scene, picks one hand and lets thirty steps pass, so that a test finds its
 * objects by name in scenery that has had time to settle. Hand tests chain Take, world.Reach and
 * LetGo; mouse tests first go to a named place with GoTo, then point, click, hold or flick. Where
 * the input is not the point, a pose, a velocity or a hinge value is set directly. Results come
 * from physics, so time has to run before they are read, and most are compared within a range.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Boatyard;

/// <summary>A hand at the jetty's machines.</summary>
public sealed class BoatyardTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly InteractionHandController hand;

    public BoatyardTests()
    {
        Resort.Open("DiveSite");
        hand = Rig.Hands[1].InteractionHandController;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Closes the hand on the named thing and returns it, so that the test can follow it while it
    /// is held. The spot is in the thing's own frame, its origin by default. The grip lasts until
    /// LetGo.
    /// </summary>
    private T Take<T>(string name, Vector3 spot = default) where T : Component
    {
        var thing = Find<T>(name);
        world.Grasp(thing, spot);
        return thing;
    }

    /// <summary>
    /// Opens the hand while drawing it back 0.1 along the world's z axis, so that it is clear of
    /// the thing before the next grasp.
    /// </summary>
    private void LetGo() => world.Reach(hand.GetGrabPointPos() + new Vector3(0f, 0f, -0.1f), 8, grip: false);

    [Fact]
    public void NoMemoryWaitsForAnother()
    {
        Complete("TargetsHit");
        world.Run(seconds: 1.5f);
        // Single fails for a missing trophy as well as for a second one.
        Assert.Equal("TargetsHit", World.Current.Scenes.FindAll<MemoryTrophy>().Single().GoalData.Name);
    }

    [Fact]
    public void WhoLeavesWithTheJetsBallFindsANewOne()
    {
        var jet = Find<HoverSpawnController>();
        int balls = 0;
        jet.OnSpawnedItem += _ => balls++;
        var ball = World.Current.Scenes.FindAll<PhysicsItem>().First(static i => i.Name.StartsWith("BubbleBall"));
        SleepAndWake();
        Assert.Equal(0, balls);
        // The first sleep left the ball in its place and brought no new one. Three metres up it
        // counts as gone, so the next waking has to spawn exactly one.
        ball.Transform.Position += Vector3.Up * 3f;
        SleepAndWake();
        Assert.Equal(1, balls);

        // Switching the object off and on stands for the player leaving and coming back. The steps
        // after each switch give the jet time to react.
        void SleepAndWake()
        {
            jet.SceneObject.SetActive(false);
            world.Step(2);
            jet.SceneObject.SetActive(true);
            world.Step(5);
        }
    }

    [Fact]
    public void WhatFloatsInATubIsCarriedAlong()
    {
        world.GoTo("Boatyard/AtThePlanes");
        var (tub, duck) = (Find<WorldItem>("Tub"), Find<WorldItem>("TubDuck"));
        var from = tub.Transform.Position;
        // The duck's height above the tub's origin, measured before the move. The same difference
        // at the end shows that the duck still floats, and neither sank nor stayed behind at the
        // old level.
        float afloat = duck.Transform.Position.y - from.y;
        world.PointAt(tub.Transform.ToWorldPoint(new Vector3(0.23f, 0.15f, 0f)), 110); // an ear
        world.HoldButton(true);
        // The pointer's goal is 0.7 from where the tub stood, and the tub has to cover more than
        // 0.3 of that with the duck still within 0.25 of its origin.
        world.PointAt(from + new Vector3(-0.2f, 0.3f, -0.6f), 200);
        Assert.True(Vector3.Distance(from, tub.Transform.Position) > 0.3f);
        Assert.InRange(tub.Transform.ToLocalPoint(duck.Transform.Position).Length, 0f, 0.25f);

        world.HoldButton(false);
        world.Run(seconds: 3f);
        Assert.Equal(afloat, duck.Transform.Position.y - tub.Transform.Position.y, tolerance: 0.02f);
    }

    [Fact]
    public void ACapstanHaulsTheBoatAndALeverLetsItGo()
    {
        var slip = Find<BoatSlip>("BoatSlip");
        Assert.Equal(0f, slip.Progress);
        var capstan = Find<GrabbedSpinner>("Capstan").Transform;
        // Each pull is a quarter turn. The bar is chosen again every time, because the capstan has
        // turned since the last pull.
        for (int pull = 0; pull < 3; pull++)
        {
            // The bar that points at the player most.
            var bar = new[] { Vector3.Forward, Vector3.Right, Vector3.Back, Vector3.Left }.MinBy(b => capstan.ToWorldDirection(b).z) * 0.45f;
            // The bar stays in the capstan's own frame for Take, while start is the same spot as a
            // world offset, fixed before anything turns. The loop swings that fixed offset round
            // in nine steps of 10 degrees; taken from the turning capstan instead, the goal would
            // run ahead of the hand.
            var start = capstan.ToWorldDirection(bar);
            Take<GrabbedSpinner>("Capstan", bar);
            for (int degrees = 10; degrees <= 90; degrees += 10)
                world.Reach(capstan.Position + (Quaternion.AngleAxis(degrees, Vector3.Up) * start), 6, grip: true, wait: 0);
            LetGo();
            world.Run(3f);
        }
        Assert.InRange(slip.Progress, 0.38f, 0.8f);

        var lever = Take<GrabbableHinge>("Brake", Vector3.Up * 0.68f);
        // Two goals, at 10 and then at 40 degrees, keep the hand close to the arc on which the
        // lever's end moves.
        world.Reach(lever.SpotAt(10f, Vector3.Up * 0.68f), 15, grip: true);
        world.Reach(lever.SpotAt(40f, Vector3.Up * 0.68f), 15, grip: true);
        LetGo();
        world.Run(6f);
        Assert.InRange(slip.Progress, 0f, 0.25f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the lever is a step farther away from it
    public void ClicksHaulTheBoatAndLetItGo(bool isLeftHand)
    {
        world.GoTo("Boatyard/AtTheCapstan");
        var slip = Find<BoatSlip>("BoatSlip");
        // For true this presses and then releases the right button, which changes the hand that
        // clicks work with. For false the button is reported as up both times, so nothing is
        // pressed.
        Input.Mouse.Report(MouseControl.Right, isLeftHand);
        world.Step(5);
        Input.Mouse.Report(MouseControl.Right, false);
        world.Step(5);
        for (int i = 0; i < 3; i++)
        {
            world.Click(Find<GrabbedSpinner>("Capstan"));
            world.Run(seconds: 1);
        }
        Assert.InRange(slip.Progress, 0.3f, 0.9f);

        world.Click(Find<GrabbableHinge>("Brake").Transform.ToWorldPoint(Vector3.Up * 0.68f));
        world.Run(seconds: 4);
        Assert.InRange(slip.Progress, 0f, 0.25f);

        // The boat is back at 0.25 or less, so two clicks have to gain ground that a released
        // brake would lose again in the second after each.
        for (int i = 0; i < 2; i++)
        {
            world.Click(Find<GrabbedSpinner>("Capstan"));
            world.Run(seconds: 1);
        }
        Assert.InRange(slip.Progress, 0.3f, 0.9f); // the brake is on again
    }

    [Theory] // above the floor, a bench and the bow, in the boat's own frame
    [InlineData(0f, -0.75f)]
    [InlineData(0.2f, -0.15f)]
    [InlineData(-0.2f, 0.17f)]
    [InlineData(0f, 0.75f)]
    public void WhatFallsIntoTheBoatIsHauledUpWithItAndSlidesBack(float right, float ahead)
    {
        world.GoTo("Boatyard/AtTheCapstan");
        world.Run(seconds: 0.5f);
        var (slip, boat) = (Find<BoatSlip>("BoatSlip"), Find<BoatSlip>("BoatSlip").Transform.Find("Boat"));
        // Dropped from 0.8 above the boat's origin, over the spot that the case names, and then
        // given three seconds to come to rest.
        var orange = Assets.Load<WorldItem>("Items/Orange").Copy(boat.ToWorldPoint(new Vector3(right, 0.8f, ahead)), Quaternion.Identity);
        world.Run(seconds: 3f);
        AssertInBoat();
        // The check after every click catches an orange that is lost halfway, and the message
        // tells how far up the slip that was.
        for (int i = 0; i < 6; i++)
        {
            world.Click(Find<GrabbedSpinner>("Capstan"));
            world.Run(seconds: 1);
            AssertInBoat();
        }
        Assert.InRange(slip.Progress, 0.8f, 1f);

        world.Click(Find<GrabbableHinge>("Brake").Transform.ToWorldPoint(Vector3.Up * 0.68f));
        world.Run(seconds: 6f);
        Assert.InRange(slip.Progress, 0f, 0.3f);
        AssertInBoat();

        // Measures in the boat's own frame, so the same limits hold wherever the boat is on its
        // slip. The lower limit of 0.1 catches an orange that has sunk through the floor.
        void AssertInBoat()
        {
            var at = boat.ToLocalPoint(orange.Transform.Position);
            Assert.True(MathF.Abs(at.x) < 0.45f && at.y is > 0.1f and < 0.6f && MathF.Abs(at.z) < 1.1f, $"{at} at {slip.Progress}");
        }
    }

    [Fact]
    public void PullingTheRopeRaisesTheFlag()
    {
        var flag = Find<FlagHoist>("FlagHoist").Transform.Find("Flag");
        float low = flag.Position.y;
        for (int pull = 0; pull < 8; pull++)
        {
            // The hand takes hold 0.3 above the grip's origin and draws down to 0.15 below it,
            // 0.45 a pull. Eight pulls make 3.6, of which the flag has to turn more than 2 into
            // height.
            var grip = Take<GrabbableSlider>("RightGrip", Vector3.Up * 0.3f);
            world.Reach(grip.Transform.ToWorldPoint(Vector3.Up * -0.15f), 20, grip: true);
            LetGo();
        }
        Assert.True(flag.Position.y > low + 2f, $"It went from {low} to {flag.Position.y}");
    }

    [Fact]
    public void ClicksOnTheRopeRaiseTheFlag()
    {
        world.GoTo("Boatyard/AtTheFlagpole");
        var flag = Find<FlagHoist>("FlagHoist").Transform.Find("Flag");
        float low = flag.Position.y;
        for (int i = 0; i < 3; i++) world.Click(Find<GrabbableSlider>("RightGrip"));
        Assert.True(flag.Position.y > low + 0.7f, $"It went from {low} to {flag.Position.y}");
    }

    [Fact]
    public void ACrankBringsUpFindsThatCanBeTaken()
    {
        var buckets = World.Current.Scenes.FindAll<LiftBucket>();
        Assert.Equal(6, buckets.Length);
        // Picks the bucket that is within reach by its height. Single fails if two buckets, or
        // none, are in that band, so a change to the spacing or the starting position of the lift
        // shows up here.
        var bucket = buckets.Single(b => b.Transform.Position.y is > 0.8f and < 1.3f);
        var find = bucket.GetBelow<PickupableItem>();
        Assert.InRange(Vector3.Distance(find.Transform.Position, bucket.Transform.Position), 0f, 0.05f);
        world.Grasp(find);
        // Taking the find has to free it from its bucket and give it a body of its own; otherwise
        // it would go on riding with the lift.
        Assert.True(find.PhysicsItem.HasRigidbody && !find.Transform.IsBelow(bucket.Transform));

        float before = bucket.Transform.Position.y;
        var crank = Find<IndirectGrabbableSpinner>("Crank").Transform;
        // The same hand still holds the find and has to be empty before it can take the crank.
        LetGo();
        Take<IndirectGrabbableSpinner>("Crank", new(0.16f, 0.07f, 0f));
        // Half a turn in twelve steps. The goals are worked out in the frame of the crank's
        // parent, which does not turn along with the crank.
        for (int degrees = 15; degrees <= 180; degrees += 15)
            world.Reach(crank.Parent.ToWorldPoint(Quaternion.AngleAxis(degrees, Vector3.Up) * new Vector3(0.16f, 0.07f, 0f)), 5, grip: true, wait: 0);
        Assert.InRange(bucket.Transform.Position.y, before + 0.15f, before + 0.4f);
    }

    [Fact]
    public void TheMouseTakesAFindOutOfItsBucketAndTheCrankLeavesThePlanesOnTheirBench()
    {
        world.GoTo("Boatyard/AtTheFlagpole");
        var bucket = World.Current.Scenes.FindAll<LiftBucket>().Single(static b => b.Transform.Position.y is > 0.75f and < 1.31f);
        var find = bucket.GetBelow<PickupableItem>();
        world.PointAt(find.Transform.Position + (Vector3.Up * 0.03f), 110); // small and flat, at the bottom of a bucket
        world.HoldButton(true);
        world.Run(1f);
        world.HoldButton(false);
        Assert.False(find.Transform.IsBelow(bucket.Transform), $"{find.Name} still lies at {find.Transform.Position}");

        var planes = new[] { "WindPlane", "WindPlane-2", "WindPlane-3" }.Select(Find<PickupableItem>).ToArray();
        // Noted before the crank moves, so that each plane can be compared with its own place
        // after three full turns (1080 degrees) close by.
        var places = planes.Select(static p => p.Transform.Position).ToArray();
        var crank = Find<IndirectGrabbableSpinner>("Crank").Transform;
        world.Take(crank);
        for (int degrees = 0; degrees <= 1080; degrees += 30)
            world.PointAt(crank.Parent.ToWorldPoint(Quaternion.AngleAxis(degrees, Vector3.Up) * new Vector3(0.16f, 0.07f, 0f)), 4);
        world.HoldButton(false);
        Assert.All(planes.Zip(places), static p => Assert.InRange(Vector3.Distance(p.First.Transform.Position, p.Second), 0f, 0.05f));
    }

    [Fact]
    public void AClickOnTheCrankTurnsItByAQuarter()
    {
        world.GoTo("Boatyard/AtTheFlagpole");
        var crank = Find<IndirectGrabbableSpinner>("Crank").Transform;
        // The direction is kept from before the click, and the angle is signed about the crank's
        // own axis: a quarter turn the wrong way would give about -90 and fail.
        var (way, bucket) = (crank.Right, World.Current.Scenes.FindAll<LiftBucket>().Single(static b => b.Transform.Position.y is > 0.75f and < 1.31f).Transform);
        float before = bucket.Position.y;
        world.Click(crank);
        world.Run(1f);
        Assert.InRange(Vector3.SignedAngle(way, crank.Right, crank.Up), 75f, 105f);
        Assert.InRange(bucket.Position.y, before + 0.08f, before + 0.15f);
    }

    [Fact]
    public void ThreeWeightsOpenTheHatch()
    {
        // The guest starts inactive, so it is reached by its path from the keeper's parent instead
        // of being looked up by itself.
        var (pan, guest) = (Find<Body>("Pan"), Find<HatchGuest>("Keeper").Transform.Parent.Find("Hatch/Guest").SceneObject);
        Assert.False(guest.ActiveSelf);
        float height = pan.Position.y;
        string[] names = ["IronWeight", "IronWeight-2", "IronWeight-3"];
        for (int i = 0; i < 3; i++)
        {
            Find<Body>(names[i]).SetPose(pan.Position + new Vector3((i - 1) * 0.17f, 0.02f, 0f), Quaternion.Identity);
            world.Run(1.5f);
            // Each weight lowers the pan by a third of 0.2: about 0.067, 0.133 and then the full
            // 0.2. The weights lie side by side at -0.17, 0 and 0.17, so that none is set inside
            // another.
            Assert.Equal(height - (0.2f * (i + 1) / 3f), pan.Position.y, 0.005f);
        }
        world.Run(2f);
        Assert.True(guest.ActiveInHierarchy);
        // Sets one weight down 0.9 away from the pan. Two are not enough, so the guest has to go
        // again.
        Find<Body>(names[0]).SetPose(pan.Position + new Vector3(0f, 0.1f, -0.9f), Quaternion.Identity);
        world.Run(3f);
        Assert.False(guest.ActiveSelf);
    }

    [Fact]
    public void TheMouseLaysAllWeightsIntoTheMiddleOfThePan()
    {
        world.GoTo("Boatyard/AtTheScales");
        world.Run(1f);
        foreach (string name in (string[])["IronWeight-3", "IronWeight-2", "IronWeight"])
        {
            world.Take(Find<PickupableItem>(name));
            // All three go to the same point, which is read again each time because the pan sinks
            // under its load. They have to find room there and still count in full, for a Load of
            // 1.
            world.PutOn(Find<Body>("Pan").Position);
            world.Run(1f);
        }
        Assert.Equal(1f, World.Current.Scenes.FindAll<WeightPlatform>().Single().Load, 0.01f);
    }

    [Fact]
    public void TheShyCrabHidesFromWhoeverRestsTheMouseOnItAndFromNobodyElse()
    {
        world.GoTo("Boatyard/AtTheScales");
        var crab = Find<ShyCrab>().Transform.Find("Crab");
        // Kept from before the crab moves, since it is both the place to point at and the place to
        // which it has to return.
        var seat = crab.Position;
        world.PointAt(seat, 110);
        world.Run(1.2f);
        Assert.True(crab.Position.y < seat.y - 0.2f);
        // Moves the pointer 0.6 above the seat, off the crab but still near it. The crab has to
        // come back within six seconds although the mouse has not gone far.
        world.PointAt(seat + new Vector3(0f, 0.6f, 0f), 60);
        world.Run(6f);
        Assert.InRange(Vector3.Distance(crab.Position, seat), 0f, 0.01f);
    }

    [Fact]
    public void AMarbleRunsDownBothLanesIntoTheTray()
    {
        var marble = Find<Body>("Marble-2");
        var tray = marble.Position;
        marble.SetPose(new(1.9f, 1.65f, -3.35f), Quaternion.Identity);
        float farthest = marble.Position.x;
        // The marble runs towards lower x and then back to the tray, so its last position cannot
        // tell whether it took both lanes. Looking every 10 of the 700 steps keeps the farthest
        // point it reached.
        for (int i = 0; i < 70; i++)
        {
            world.Step(10);
            farthest = MathF.Min(farthest, marble.Position.x);
        }
        Assert.True(farthest < -0.3f && Vector3.Distance(tray, marble.Position) < 0.3f, $"It went as far as {farthest} and lies at {marble.Position}");
    }

    [Fact]
    public void TheMouseDropsAMarbleIntoTheScoop()
    {
        world.GoTo("Boatyard/AtTheMarbles");
        var marble = Find<PickupableItem>("Marble-2");
        world.Take(marble);
        world.PointAt(new(1.83f, 1.52f, -3.27f), 150);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(3f);
        // Let go at x 1.83, it has to be beyond 1 and still higher than 1: it has rolled off along
        // the lane and has not dropped to the ground.
        Assert.True(marble.Transform.Position is { x: < 1f, y: > 1f }, $"It lies at {marble.Transform.Position}");
    }

    [Fact]
    public void TheFenderClearsTheCrateAndTheLeverFillsItAgain()
    {
        var pins = Find<Skittles>("Pins").AllBelow<Body>();
        var fender = Find<Body>("Fender");
        world.Run(2f);
        // An upward part of 0.95 allows a lean of about 18 degrees. This first check shows that
        // the tins stand by themselves before anything is thrown.
        Assert.All(pins, static p => Assert.True(p.Transform.Up.y > 0.95f));
        Assert.DoesNotContain("Rope Reset", world.Warnings);

        // The height is taken out before normalizing, so the whole speed of 3.5 is level and
        // points at the fifth tin.
        fender.Velocity = ((pins[4].Position - fender.Position) with { y = 0f }).Normalized * 3.5f;
        world.Run(3f);
        // A tin counts as down when it leans by more than about 45 degrees or has dropped below
        // 0.4, since one that falls off the crate may land upright.
        Assert.InRange(pins.Count(static p => p.Transform.Up.y < 0.7f || p.Position.y < 0.4f), 3, 6);
        fender.SceneObject.SetActive(false); // or it would clear the crate again
        // The name Lever is not unique in the scene, so the one nearest to the tins is taken.
        var lever = World.Current.Scenes.FindAll<GrabbableHinge>().Where(static h => h.Name == "Lever").MinBy(h => Vector3.Distance(h.Transform.Position, pins[0].Position));
        lever.SetNormalizedAxisValue(1f);
        world.Run(0.3f);
        Assert.All(pins, static p => Assert.True(p.Transform.Up.y > 0.95f));
    }

    [Fact]
    public void WhatIsThrownUpInTheShedStaysBelowItsRoof()
    {
        var ball = Find<Body>("TinsBall");
        ball.Velocity = new Vector3(0f, 10f, 0f);
        world.Run(0.6f);
        // With ordinary gravity and no roof, 0.6 seconds at 10 upwards would lift the ball by
        // about 6 - 1.8 = 4.2, well past 2.84. The lower limit shows that it is still in the air.
        Assert.InRange(ball.Position.y, 0.6f, 2.84f);
    }

    [Fact]
    public void ATinThatCameBackForALostOneIsKnockedDownAndSetUpLikeTheOthers()
    {
        var skittles = Find<Skittles>("Pins");
        world.GoTo("Boatyard/AtTheTins");
        world.Run(1f);
        var place = skittles.Transform.Find("P2").Position;
        EngineObject.DestroyNow(skittles.Transform.Find("P2").SceneObject);
        // Going away and coming back gives the destroyed tin the chance to be replaced. Without
        // that, Find would have no P2 for the checks below.
        world.GoTo("Boatyard/AtTheCannon");
        world.GoTo("Boatyard/AtTheTins");
        world.Run(1f);
        // Lays each tin on its side, half a metre off, without a throw. The goal is reached only
        // if the replacement is counted with the rest.
        foreach (var tin in skittles.AllBelow<Body>()) tin.SetPose(tin.Position + (Vector3.Forward * 0.5f), Quaternion.Euler(90f, 0f, 0f));
        world.Run(0.5f);
        Assert.True(IsDone("TinsCleared"));

        var lever = World.Current.Scenes.FindAll<GrabbableHinge>().Where(static h => h.Name == "Lever").MinBy(h => Vector3.Distance(h.Transform.Position, place));
        lever.SetNormalizedAxisValue(1f);
        world.Run(0.3f);
        // P2 is now the replacement, and it has to stand where the lost tin stood, which was noted
        // before that one was destroyed.
        Assert.InRange(Vector3.Distance(skittles.Transform.Find("P2").Position, place), 0f, 0.02f);
    }

    [Fact]
    public void TheMouseFlicksTheFenderAtTheTins()
    {
        world.GoTo("Boatyard/AtTheTins");
        var pins = Find<Skittles>("Pins").AllBelow<Body>();
        world.FlickAt(Find<PickupableItem>("Fender"), pins[4].Transform.ToWorldPoint(new(0f, 0.07f, 0f)));
        Assert.InRange(pins.Count(static p => p.Transform.Up.y < 0.7f || p.Position.y < 0.4f), 2, 6);
    }

    [Fact]
    public void TheMouseKnocksDownAllTinsWithABall()
    {
        world.GoTo("Boatyard/AtTheTins");
        var pins = Find<Skittles>("Pins").AllBelow<Body>();
        // Throws at the first tin that still stands, at most eight times. Array.Find gives null
        // once none is left, which fails the pattern and ends the loop early.
        for (int i = 0; i < 8 && Array.Find(pins, static p => p.Transform.Up.y > 0.7f && p.Position.y > 0.3f) is { } standing; i++)
        {
            world.FlickAt(Find<PickupableItem>("TinsBall"), standing.Transform.ToWorldPoint(new(0f, 0.07f, 0f)));
            world.Run(2f); // the ball comes back
        }
        Assert.True(IsDone("TinsCleared"));
    }

    [Fact]
    public void ACannonBallRaisesTheFlagOfItsTarget()
    {
        world.GoTo("Boatyard/AtTheCannon");
        var (mount, trigger) = (Find<GrabbableHinge>("Mount"), Find<GrabbableHinge>("Trigger"));
        var flag = Find<WIDCollisionEvents>("Left").Transform.Find("Flag").SceneObject;
        // Turns an angle into the hinge's 0 to 1 scale over a range of -60 to 60 degrees: (-24.5 +
        // 60) / 120 is about 0.296.
        mount.SetNormalizedAxisValue((-24.5f + 60f) / 120f); // with a mouse it turns farther
        world.Step(5);
        // The predicted path has to meet the target before the shot, so that bad aim fails here
        // and not as a flag that stays down.
        Assert.Equal("Left", Find<TrajectoryTrailController>("Way").HitCollider?.Name);
        trigger.SetNormalizedAxisValue(1f);
        world.Run(2f);
        Assert.True(flag.ActiveInHierarchy);
    }

    [Theory] // metres from its axis, towards the muzzle
    [InlineData(0.008f)]
    [InlineData(-0.03f)]
    public void WhoTakesTheCannonByItsMiddleTurnsItWithACalmHand(float taken)
    {
        world.GoTo("Boatyard/AtTheCannon");
        var mount = Find<GrabbableHinge>("Mount");
        var spot = mount.Transform.ToWorldPoint(new(0f, 0.22f, taken));
        world.PointAt(spot, 110);
        world.HoldButton(true);
        Assert.True(mount.IsHeld);
        float before = mount.CurrentAxisValue, most = 0f;
        for (int i = 1; i <= 24; i++)
        {
            // Moves the pointer 5 mm to the camera's right each time, 0.12 m in all, from the spot
            // first taken. The largest change between two readings shows any jerk.
            world.PointAt(spot + (Rig.HMDCamera.Transform.Right * (i * 0.005f)), 12);
            most = MathF.Max(most, MathF.Abs(mount.CurrentAxisValue - before));
            before = mount.CurrentAxisValue;
        }
        Assert.InRange(most, 1f, 8f);
        // By now before holds the last reading, so this checks the angle at which the cannon
        // ended, not the last change.
        Assert.InRange(MathF.Abs(before), 40f, 60f);
    }

    [Fact]
    public void TheJetHasANewBallWhenOneIsTaken()
    {
        static PickupableItem[] Balls() => [.. World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name.StartsWith("BubbleBall"))];
        var ball = Assert.Single(Balls());
        var spot = ball.Transform.Position;
        world.Run(2f);
        Assert.InRange(Vector3.Distance(spot, ball.Transform.Position), 0f, 0.05f);
        // Moving the ball a metre aside stands for taking it. It stays in the scene, so two balls
        // have to be there afterwards.
        ball.Rigidbody.SetPose(spot + new Vector3(-1f, 0f, 0f), Quaternion.Identity);
        world.Run(2.5f);
        Assert.Equal(2, Balls().Length);
        Assert.InRange(Vector3.Distance(spot, Balls().Single(b => b != ball).Transform.Position), 0f, 0.05f); // the jet carries it, too
    }

    [Fact]
    public void AThrownPaperPlaneFliesNoseAheadThroughAHoop()
    {
        var plane = Take<PickupableItem>("PaperPlane").Transform;
        var flag = Find<FloatingTargets>("Hoops").Transform.Find("Near").Find("Flag").SceneObject;
        // Draws the hand back towards +x, sweeps it quickly towards -x, and opens it while it is
        // still moving, so that the plane leaves with the speed of the throw.
        world.Reach(hand.GetGrabPointPos() + new Vector3(0.3f, 0.3f, 0f), 20, grip: true);
        world.Reach(hand.GetGrabPointPos() + new Vector3(-0.5f, 0.05f, 0f), 16, grip: true, wait: -2);
        world.Reach(hand.GetGrabPointPos() + new Vector3(-0.1f, 0f, 0f), 2, grip: false);
        world.Step(30);
        // The plane flies towards -x, so a forward x of -0.95 or less keeps its nose within about
        // 18 degrees of its course.
        Assert.InRange(plane.Forward.x, -1f, -0.95f);
        world.Run(1f);
        Assert.True(flag.ActiveInHierarchy);
    }

    [Fact]
    public void APaperPlaneThatWasPutDownStays()
    {
        var plane = Take<PickupableItem>("PaperPlane");
        var place = hand.GetGrabPointPos() + new Vector3(0f, 0.1f, 0f);
        // The hand rests at the place before it opens there, so the plane is let go without the
        // speed of a throw.
        world.Reach(place, 20, grip: true, wait: 20);
        world.Reach(place, 2, grip: false);
        world.Run(6f);
        // The plane itself is tested too, because one that was removed after its flight would no
        // longer count as true.
        Assert.True(plane && plane.Enabled);
    }

    [Fact]
    public void TheMouseFlicksAPaperPlaneThroughAHoop()
    {
        world.GoTo("Boatyard/AtThePlanes");
        var hoop = Find<FloatingTargets>("Hoops").Transform.Find("Near");
        world.FlickAt(Find<PickupableItem>("PaperPlane"), hoop.Find("Ring").Position);
        Assert.True(hoop.Find("Flag").SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void TheCordSwitchesTheLanternsOffAndOn()
    {
        var lit = Find<ToggleObjectBasedOnSliderState>("Lanterns").Transform.Find("L2").Find("Lit").SceneObject;
        Assert.True(lit.ActiveInHierarchy);
        // The lanterns start lit, so off has to come first for both pulls to change something.
        // Pushing the cord up by 0.25 switches them off, and pulling it down by as much switches
        // them on.
        foreach (bool on in new[] { false, true })
        {
            Take<GrabbableSlider>("LampCord");
            world.Reach(hand.GetGrabPointPos() + new Vector3(0f, on ? -0.25f : 0.25f, 0f), 20, grip: true);
            LetGo();
            Assert.Equal(on, lit.ActiveInHierarchy);
        }
    }

    [Fact]
    public void ATrayKeepsWhatLiesOnItWhileItIsCarried()
    {
        var (tray, globe) = (Find<PickupableItem>("CarryTray"), Find<PickupableItem>("SnowGlobe"));
        globe.Rigidbody.SetPose(tray.Transform.ToWorldPoint(new(0f, 0.03f, 0f)), Quaternion.Identity);
        // The globe is set just above the tray and needs this time to come to rest on it before
        // the tray is lifted.
        world.Run(1.5f);
        world.Grasp(tray, new(0.2f, 0.04f, 0f));
        // Swings the tray from side to side by 0.25 while it rises by 0.18 in all, which would
        // shake off a globe that lay there loose.
        for (int i = 0; i < 6; i++) world.Reach(hand.GetGrabPointPos() + new Vector3(i % 2 == 0 ? 0.25f : -0.25f, 0.03f, 0.05f), 8, grip: true, wait: 0);
        // While the tray is held, the globe hangs below it in the hierarchy and has no body of its
        // own, so it moves along rigidly. Letting go has to undo both, or the globe could not be
        // taken or fall by itself.
        Assert.True(globe.Transform.IsBelow(tray.Transform) && !globe.PhysicsItem.HasRigidbody);
        LetGo();
        Assert.True(!globe.Transform.IsBelow(tray.Transform) && globe.PhysicsItem.HasRigidbody);
    }
}
