/*
 * Plays the arcade's machines in a simulated world and checks their state after each stretch of
 * simulated time. The constructor opens the resort, goes to the hall and lets one second pass;
 * tests of the office, the prizes, the kart and most of those of the crane then go to a spot of
 * their own. Some tests work with mouse and keys, while others set levers, bodies and grabs
 * directly and so leave aiming out of it. Helpers search the loaded scenes anew, because balls and
 * prizes come and go during a test.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>The games in the hall beside the square.</summary>
public sealed class ArcadeTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so each case starts in a world
    /// of its own. The field is set before the constructor's body runs, which already needs it.
    /// </summary>
    private readonly TestWorld world = new();

    public ArcadeTests()
    {
        Resort.Open("Resort");
        world.GoTo("Arcade/InTheArcade");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Tells the balls by their data asset and leaves out doomed ones, so a ball that is about to
    /// vanish isn't counted. The search is repeated at each call; an index is good for that one
    /// result only.
    /// </summary>
    private static WorldItem[] Balls()
    {
        var kind = Assets.Load<WorldItemData>("Arcade/GalleryBall");
        return [.. World.Current.Scenes.FindAll<WorldItem>().Where(i => i.Data == kind && !i.SceneObject.IsDoomed)];
    }

    /// <summary>
    /// Points at the post's plate and stays there for the given time. How long decides how far the
    /// post gets: half a second brings it to Confirmation, two seconds start the game.
    /// </summary>
    private static void TouchPlate(TestWorld world, ArcadeModule post, float seconds)
    {
        world.PointAt(post.Transform.ToWorldPoint(new(0f, 0.93f, -0.07f)), 60);
        world.Run(seconds);
    }

    [Fact]
    public void BallsKnockFiguresDownForTickets()
    {
        var game = Find<DownTheObject>();
        var post = game.GetBelow<ArcadeModule>();
        var figure = game.Transform.Find("Squid2").Get<DownTheObjectTarget>();

        // The same throw that scores later on is made before the game has begun, where it must
        // have no effect.
        world.FlickAt(NearestBall(), figure.Transform.ToWorldPoint(new(0f, 0.2f, 0f)));
        Assert.False(figure.IsDown); // nobody plays yet

        TouchPlate(world, post, 0.5f);
        Assert.Equal(ArcadeModule.ScreenState.Confirmation, post.State);
        world.PointAt(figure.Transform.Position, 60);
        Assert.Equal(ArcadeModule.ScreenState.Idle, post.State); // one has to stay

        TouchPlate(world, post, 2f);
        Assert.Equal(ArcadeModule.ScreenState.Inprogress, post.State);
        Assert.True(game.InProgress);

        // A throw may miss, so there are up to four, and the loop ends with the first that hits.
        // The assertion after it fails only if all of them missed.
        for (int i = 0; i < 4 && !figure.IsDown; i++) world.FlickAt(NearestBall(), figure.Transform.ToWorldPoint(new(0f, 0.2f, 0f)));
        Assert.True(figure.IsDown);
        Assert.True(game.Score >= 10f);

        var next = game.Transform.Find("Squid1").Get<DownTheObjectTarget>(); // one figure is worth half a ticket
        for (int i = 0; i < 4 && !next.IsDown; i++) world.FlickAt(NearestBall(), next.Transform.ToWorldPoint(new(0f, 0.2f, 0f)));

        // Kept from before the round ends, to show that the post is given exactly the score that
        // was played for.
        float score = game.Score;
        // Waits for the end of the round, up to 65 seconds. Once a ticket is counted, the game
        // must already have stopped.
        world.RunUntil(() => post.TicketCounter > 0, seconds: 65);
        Assert.False(game.InProgress);
        Assert.Equal(score, post.CurrentScore);
        world.Run(seconds: 9);
        Assert.False(figure.IsDown);
        Assert.Equal(ArcadeModule.ScreenState.Idle, post.State);

        // Searches again for each throw, since the ball thrown last lies elsewhere by then. The
        // point it measures from is given in the game's own space, 0.8 up and 0.6 to the front.
        WorldItem NearestBall() => Balls().MinBy(b => Vector3.Distance(b.Transform.Position, game.Transform.ToWorldPoint(new(0f, 0.8f, 0.6f))));
    }

    [Fact]
    public void BallsRollBackFromBehindTheFigures()
    {
        var game = Find<DownTheObject>().Transform;
        string[] figures = ["Squid1", "Fish2", "Gull3"];
        // One ball for each figure, taken once, so that the check at the end follows the same
        // three balls and not whichever a new search would give.
        var balls = Balls()[..figures.Length];
        for (int i = 0; i < figures.Length; i++) balls[i].PickupableItem.Rigidbody.SetPose(game.Find(figures[i]).ToWorldPoint(new(0.01f, 0.2f, 0.1f)), Quaternion.Identity);
        world.Run(seconds: 5);
        // Measured in the game's own space, where z from 0 to 2 is the front, so the check holds
        // however the game stands in the hall.
        Assert.All(balls, b => Assert.InRange(game.ToLocalPoint(b.Transform.Position).z, 0f, 2f));
    }

    [Fact]
    public void BallsThatGoAstrayAreReplaced()
    {
        var game = Find<DownTheObject>();
        TouchPlate(world, game.GetBelow<ArcadeModule>(), 2f);
        int count = Balls().Length;
        Assert.Equal(7, count);

        EngineObject.Destroy(Balls()[0].SceneObject);
        // Balls() searches anew on each of these lines, so the index counts among the balls that
        // are left at that moment.
        Balls()[1].Get<Body>().SetPose(game.Transform.Position + new Vector3(0f, 1f, -8f), Quaternion.Identity);
        Balls()[2].Get<Body>().SetPose(game.Transform.ToWorldPoint(new(1.2f, 0.1f, 2f)), Quaternion.Identity);
        world.Run(seconds: 3);
        // Seven balls are in play again, and the one put 8 away still exists beside them, which
        // makes eight.
        Assert.Equal(count + 1, Balls().Length); // the one far away is somebody's now
        // Only balls in front of the game and higher than 0.4 count here. The one laid down at a
        // height of 0.1 would fail this, so it must have been brought back or replaced as well.
        Assert.Equal(count, Balls().Count(b => game.Transform.ToLocalPoint(b.Transform.Position) is { y: > 0.4f, z: > 0f }));
    }

    [Fact]
    public void WhoTypesAllDayTypesItAllAgain()
    {
        world.GoTo("Arcade/AtTheOffice");
        var game = Find<TypingOfTheJobController>();
        var post = game.GetBelow<ArcadeModule>();
        world.Press(Key.Digit0); // to no avail, nobody works yet
        TouchPlate(world, post, 2f);
        Assert.Equal(StoJGameState.IntroDelay, game.GameState);

        world.Run(seconds: 4);
        var order = World.Current.Scenes.FindAll<TotJEnemy>()[0];
        // Reads the order off its pictures: of the renderers whose name begins with D and that
        // show a sprite, "jobone" stands for the key 1 and any other for 0. The keys are right
        // only as long as AllBelow gives the digits in the order in which they are to be typed.
        Key[] typed =
        [
            .. order.AllBelow<SpriteRenderer>()
                .Where(static r => r.Name[0] == 'D' && r.Sprite != null)
                .Select(static r => r.Sprite == Assets.Load<Sprite>("Arcade/jobone") ? Key.Digit1 : Key.Digit0)
        ];
        foreach (var key in typed) world.Press(key);
        float score = post.CurrentScore;
        // Each right key is worth at least one point, and the finished order is given back for
        // use.
        Assert.True(score >= typed.Length && !order.EnemyInUse);

        RunTo(StoJGameState.LastRemainingEnemies);
        Assert.Equal(5, game.ClockHour);
        RunTo(StoJGameState.BossIntro);
        // Each round presses a key at once, waits four seconds and presses again. After four
        // rounds the fight must have begun, neither later nor with points changed by the early
        // keys.
        for (int line = 0; line < 4; line++)
        {
            world.Press(Key.Digit0); // he isn't to be interrupted
            world.Run(seconds: 4);
            world.Press(Key.Digit0);
        }
        Assert.Equal(StoJGameState.BossFight, game.GameState);

        world.Press(typed[0] == Key.Digit0 ? Key.Digit1 : Key.Digit0); // wrong
        // The score is still the one from before the long wait, so neither the orders nobody typed
        // nor the wrong key took anything away.
        Assert.Equal(score, post.CurrentScore);
        foreach (var key in typed) world.Press(key);
        // The boss takes the same keys as the first order, and the n-th right one in a row gives n
        // points, but no more than 6. Eight keys would give 1+2+3+4+5+6+6+6 = 33.
        Assert.Equal(score + Enumerable.Range(1, typed.Length).Sum(static i => Math.Min(i, 6)), post.CurrentScore);
        Assert.Equal((StoJGameState.EndScreen, ArcadeModule.ScreenState.Payout), (game.GameState, post.State));

        world.Run(seconds: 4);
        world.Press(Key.Digit1);
        Assert.Equal(StoJGameState.MainMenu, game.GameState);

        // Steps in rounds of 20 at 0.05 seconds, thus one second a round and 150 seconds at most.
        // The state is looked at only between rounds: one that begins and ends within a single
        // round would be missed, and the assertion would then fail.
        void RunTo(StoJGameState state)
        {
            for (int i = 0; i < 150 && game.GameState != state; i++) world.Step(20, 0.05f);
            Assert.Equal(state, game.GameState);
        }
    }

    [Fact]
    public void CreditBuysPrizesUntilItIsSpent()
    {
        var counter = Find<RedemptionCenter>();
        var (slider, lever) = (counter.GetBelow<GrabbableSlider>(), counter.GetBelow<GrabbableHinge>());
        int balance = counter.Balance;
        world.DisplayRate = 60f;
        // Starting from 1000, the purchases leave 900 and then 100. Prize 1 is refused at that
        // point, which is why its cost is 0 here; another prize 0 uses up the rest, and the last
        // pull finds nothing left to spend.
        foreach (var (prize, cost) in new[] { (0, 100), (4, 800), (1, 0), (0, 100), (0, 0) })
        {
            // The events must not be suppressed, or the counter wouldn't hear which prize was
            // chosen.
            slider.SetSnapIndex(prize, suppressEvents: false);
            lever.SetNormalizedAxisValue(1f);
            world.Run(1.5f);
            // The expected balance is lowered within the assertion itself, so after the loop it
            // holds what should be left.
            Assert.Equal(balance -= cost, counter.Balance);
        }
        Assert.Equal(0, balance);
        var prizes = World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.Name is "PlushSquid" or "ToyRocket" && Vector3.Distance(i.Transform.Position, counter.Transform.Position) < 2f).ToArray();
        // One for each of the three pulls that cost something; the two refused ones gave nothing.
        Assert.Equal(3, prizes.Length);
        Assert.All(prizes, p => Assert.InRange(p.Transform.Position.y - counter.Transform.Position.y, 0.84f, 1f)); // none pushed another off the counter
    }

    [Fact]
    public void TheMouseDragsTheSelectorToAPrize()
    {
        var slider = Find<RedemptionCenter>().GetBelow<GrabbableSlider>();
        world.GoTo("Arcade/AtThePrizes");
        world.Take(slider.Grabbable);
        // The slider itself says where to point for the value 0.16, reckoned from the spot by
        // which it is held. It is then let go and has half a second to settle on a snap.
        world.PointAt(slider.SpotAt(0.16f, slider.HeldSpot), 60);
        world.HoldButton(false);
        world.Run(seconds: 0.5f);
        Assert.Equal(3, slider.CurrentSnapIndex);
    }

    [Fact]
    public void TheSlotMachineTurnsAgainForWhoLeftItTurning()
    {
        var machine = Find<SlotMachineController>();
        var arm = machine.GetBelow<GrabbableHinge>();
        Pull();
        Assert.True(machine.IsSpinning);
        // Leaves for another place while the reels still turn. On the way back the machine must be
        // at rest, or it couldn't be pulled again.
        world.GoTo("Resort/AtTheTable");
        world.GoTo("Arcade/InTheArcade");
        Assert.False(machine.IsSpinning);

        world.Run(seconds: 1);
        Pull();
        Assert.True(machine.IsSpinning);
        world.Run(seconds: 6);
        Assert.False(machine.IsSpinning);

        void Pull()
        {
            arm.SetNormalizedAxisValue(1f);
            world.Run(seconds: 0.5f);
        }
    }

    [Fact]
    public void TheSlotMachinesLampsShineAgainWhenItStops()
    {
        var machine = Find<SlotMachineController>();
        var lamps = machine.Transform.Find("Lamps").SceneObject;
        machine.GetBelow<GrabbableHinge>().SetNormalizedAxisValue(1f);
        // Steps until the lamps are in a dark moment, 90 steps at most, because the case to test
        // is a machine switched off at just that time.
        for (int i = 0; i < 90 && lamps.ActiveSelf; i++) world.Step(); // they blink
        Assert.False(lamps.ActiveSelf);

        machine.SceneObject.SetActive(false);
        // ActiveSelf is the lamps' own flag and can be true although the machine above them is
        // off. If it stayed false, they would be dark when the machine comes back.
        Assert.True(lamps.ActiveSelf);
    }

    [Fact]
    public void TheKartGoesWhereTheWheelSaysUntilItLeavesTheRoad()
    {
        world.GoTo("Arcade/AtTheKart");
        var kart = Find<KartController>();
        var wheel = Find<GameScreen>().Transform.Parent.Find("Wheel").Get<GrabbableHinge>();
        var hand = Rig.Hands[1].InteractionHandController;
        // The second round shows that one can start again. Its first assertion also proves that
        // the kart left the road within the 300 steps of the first.
        for (int i = 0; i < 2; i++)
        {
            Assert.False(kart.GameRunning);
            // Taking the wheel starts the game. Letting go at once doesn't end it, and from then
            // on no hand turns the wheel against the values set here.
            hand.GrabGrabbable(wheel.Grabbable);
            hand.TryRelease(applyReleaseForces: false, forced: true);
            wheel.SetNormalizedAxisValue(0.5f);
            world.Run(seconds: 1.5f);
            Assert.True(kart.GameRunning && kart.CurrentSpeed > 0f);

            for (int step = 0; step < 300 && kart.GameRunning; step++)
            {
                wheel.SetNormalizedAxisValue(0.9f);
                world.Step();
            }
        }
    }

    [Theory] // the key, or else how far the mouse pulls the right side of the wheel up
    [InlineData(Key.D, 0)]
    [InlineData(Key.A, 0)]
    [InlineData(null, -50)]
    [InlineData(null, 50)]
    public void TheKartTurnsAsItsWheelDoes(Key? key, int up)
    {
        world.GoTo("Arcade/AtTheKart");
        var kart = Find<KartController>();
        // The wheel's own x axis points to the player's left, so -0.17 is its right side. Pulling
        // that side up therefore turns the wheel to the left, and pulling it down turns it to the
        // right.
        world.PointAt(Find<GameScreen>().Transform.Parent.Find("Wheel").ToWorldPoint(new(-0.17f, 0f, 0f)), 90);
        world.HoldButton(true);
        Assert.True(kart.GameRunning);
        if (key is { } steers) Input.Keys.Report(steers, true);
        else Input.Mouse.ReportMove(default, new Vector2(0f, up));
        world.Run(seconds: 0.4f);
        // A sideways part of 0.02 is a turn of a little more than one degree. Both sides are
        // compared, so a kart that goes straight on fails too.
        bool isToTheRight = (kart.Transform.LocalRotation * Vector3.Forward).x > 0.02f, isToTheLeft = (kart.Transform.LocalRotation * Vector3.Forward).x < -0.02f;
        Assert.Equal((key == Key.D || up < 0, key == Key.A || up > 0), (isToTheRight, isToTheLeft));
        if (key is { } steered) Input.Keys.Report(steered, false);
        world.HoldButton(false);
    }

    [Fact]
    public void AClickTurnsTheSteeringWheelToTheSideOnWhichItIs()
    {
        world.GoTo("Arcade/AtTheKart");
        var wheel = Find<GameScreen>().Transform.Parent.Find("Wheel").Get<GrabbableHinge>();
        // Keeps the value farthest from the middle, with its sign, since the wheel may have turned
        // back by the time the second is over.
        float farthest = 0f;
        wheel.OnAxisValueChanged += lever => farthest = MathF.Abs(lever.CurrentAxisValue) > MathF.Abs(farthest) ? lever.CurrentAxisValue : farthest;
        // The third and fourth points lie near the top of the wheel, only 0.06 off its middle
        // line: the side alone decides, not how far out the click is.
        foreach (var (right, up) in (ReadOnlySpan<(float, float)>)[(0.18f, 0f), (-0.18f, 0f), (-0.06f, 0.17f), (0.06f, 0.17f), (0.17f, 0.06f)])
        {
            farthest = 0f;
            world.Click(wheel.Transform.ToWorldPoint(new(-right, up, 0f)));
            world.Run(seconds: 1f);
            // Multiplying by the sign of the side lets one range serve for both. A click at -0.06
            // that turns the wheel to -75 gives 75, while a turn to the wrong side comes out
            // negative and fails.
            Assert.InRange(farthest * MathF.Sign(right), 60f, 90f);
        }
    }

    [Theory] // pixels to the right
    [InlineData(25)]
    [InlineData(-25)]
    public void AWheelTakenByItsMiddleGoesGentlyAlongWithTheMouse(int right)
    {
        world.GoTo("Arcade/AtTheKart");
        var (kart, wheel) = (Find<KartController>(), Find<GameScreen>().Transform.Parent.Find("Wheel"));
        world.PointAt(wheel.Position, 90);
        world.HoldButton(true);
        world.Run(seconds: 0.5f);
        Input.Mouse.ReportMove(default, new Vector2(right, 0f));
        world.Run(seconds: 0.4f);
        // Held by its middle, the wheel follows the 25 pixels only part of the way, at most to 45,
        // whereas a click on its rim brings it to at least 60.
        Assert.InRange(wheel.Get<GrabbableHinge>().CurrentAxisValue * MathF.Sign(right), 5f, 45f);
        Assert.Equal(MathF.Sign(right), MathF.Sign((kart.Transform.LocalRotation * Vector3.Forward).x));
        world.HoldButton(false);
    }

    /// <summary>Somebody who looks at the screen four times a second, and then moves the mouse to where the road goes.</summary>
    [Fact]
    public void WhoHoldsOnDrivesBendsWithTheMouseAndTakesTheWheelAnewAfterABath()
    {
        world.GoTo("Arcade/AtTheKart");
        var kart = Find<KartController>();
        // Includes the pieces of road that are switched off now, since others may be active later.
        // Each look then asks which of them are.
        var roads = World.Current.Scenes.FindAll<DriftyKartTrack>(includeInactive: true);
        var bath = kart.Transform.Find("Eye").Find("OffTheRoad").SceneObject;
        world.PointAt(Find<GameScreen>().Transform.Parent.Find("Wheel").ToWorldPoint(new(0f, 0.18f, 0f)), 90);
        world.HoldButton(true);
        float pushed = 0f;
        // 160 looks of a quarter of a second make 40 seconds of driving.
        for (int look = 0; look < 160; look++)
        {
            var ahead = Array.Find(roads, r => r.IsActive && r.IsBelow(kart.Transform.ToWorldPoint(new(0f, 0f, 5f))));
            var (way, aside) = ahead == null ? default : ahead.FindWay(kart.Transform.ToWorldPoint(new(0f, 0f, 5f)));
            // Steers by the angle to the road's direction, less a share for how far the point
            // ahead lies off its middle. With a bend of 30 degrees and the point 1 aside that is
            // 24 - 8 = 16 pixels. Where no road is found ahead, the mouse stays where it is.
            float wanted = ahead == null ? pushed : Math.Clamp((Vector3.SignedAngle(kart.Transform.Forward, way, Vector3.Up) * 0.8f) - (aside * 8f), -70f, 70f);
            PushTo(wanted);
            Assert.False(bath.ActiveSelf, $"In the sea after {look / 4} seconds");
        }
        // More than twice the 70 pixels that the driver above allows himself, so the kart is sure
        // to leave the road.
        PushTo(150f);
        world.Run(seconds: 4f);
        Assert.True(bath.ActiveSelf && !kart.GameRunning);
        // Kart and view must both be straight again, or the next ride would begin askew.
        Assert.Equal((Quaternion.Identity, Quaternion.Identity), (kart.Transform.LocalRotation, kart.Transform.Find("Look").LocalRotation));
        world.HoldButton(false);
        world.Run(seconds: 1f);
        world.Take(Find<GameScreen>().Transform.Parent.Find("Wheel").Get<GrabbableHinge>());
        world.Run(seconds: 2f);
        Assert.True(!bath.ActiveSelf && kart.GameRunning && kart.CurrentSpeed > 0.05f);
        world.HoldButton(false);

        // Takes the place where the mouse should be, counted from where it took hold, and reports
        // only the difference. From 16 to -10 it reports -26.
        void PushTo(float pixels)
        {
            Input.Mouse.ReportMove(default, new Vector2(pixels - pushed, 0f));
            pushed = pixels;
            world.Run(seconds: 0.25f);
        }
    }

    [Fact]
    public void TheKartWaitsForWhoReadsTheOptions()
    {
        world.GoTo("Arcade/AtTheKart");
        var kart = Find<KartController>();
        var wheel = Find<GameScreen>().Transform.Parent.Find("Wheel").Get<GrabbableHinge>();
        world.Take(wheel);
        world.Run(seconds: 1f);
        var eyes = Rig.HMDCamera.Transform;
        var seat = eyes.Position;
        Input.Keys.Report(Key.W, true); // as if it were the throttle
        world.Run(seconds: 0.5f);
        Input.Keys.Report(Key.W, false);
        Assert.InRange(Vector3.Distance(seat, eyes.Position), 0f, 0.1f);
        world.Press(Key.Escape);
        world.HoldButton(false);
        Assert.False(kart.GameRunning);

        // The road's position shows whether the ride goes on. It must stay the same while the
        // options are open and also after they are closed; only taking the wheel again starts the
        // game.
        var road = Find<DriftyKartTrack>().Transform;
        var place = road.Position;
        world.Run(seconds: 1f);
        world.Press(Key.Escape);
        world.Run(seconds: 1f);
        Assert.Equal(place, road.Position);

        world.Take(wheel);
        Assert.True(kart.GameRunning);
        world.HoldButton(false);
    }

    [Fact]
    public void TheCraneDigsAgainForWhoLeftItDigging()
    {
        var crane = Find<CraneMachineController>();
        var button = crane.GetBelow<PushableButton>();
        int clods = crane.ClodsLeft;
        Dig(seconds: 2f);
        Assert.Equal(clods - 1, crane.ClodsLeft);

        // One second is too short for a whole dig, so the player leaves in the middle of it. The
        // clod counts as taken all the same, and the next push must work.
        Dig(seconds: 1f); // on its way up
        world.GoTo("Resort/AtTheTable");
        world.GoTo("Arcade/AtTheCrane");
        Assert.Equal(clods - 2, crane.ClodsLeft);
        Dig(seconds: 2f);
        Assert.Equal(clods - 3, crane.ClodsLeft);

        void Dig(float seconds)
        {
            // Gives the button's body a speed in its own direction, so that physics pushes it in
            // without any aiming.
            button.PhysicsItem.PrimaryRigidbody.Velocity = button.PushDirection;
            world.Run(seconds);
        }
    }

    [Fact]
    public void AClickLeadsTheCraneToTheSideOfTheKnobOnWhichItIs()
    {
        world.GoTo("Arcade/AtTheCrane");
        var machine = Find<CraneMachineController>().Transform;
        var crane = machine.Find("Crane");
        foreach (var (lever, way) in (ReadOnlySpan<(string, Vector3)>)[("Aside", Vector3.Right), ("Aside", Vector3.Left), ("Away", Vector3.Forward), ("Away", Vector3.Back)])
        {
            var before = crane.LocalPosition;
            // The knob is 0.14 above the lever's origin, and the click goes 0.016 to one side of
            // it. For "Away" the offset also goes up or down: forward becomes (0, 1, 1), back (0,
            // -1, -1), while right stays (1, 0, 0).
            world.Click(machine.Find(lever).Position + (machine.ToWorldDirection(way + (Vector3.Up * way.z)) * 0.016f) + (Vector3.Up * 0.14f));
            world.Run(seconds: 1f);
            // The dot product counts only the movement the lever should cause, positive in all
            // four directions.
            Assert.InRange(Vector3.Dot(crane.LocalPosition - before, way), 0.01f, 0.2f);
        }
    }

    [Fact]
    public void WhoLeavesTheMouseAloneClicksTheCraneOnAndOn()
    {
        world.GoTo("Arcade/AtTheCrane");
        var machine = Find<CraneMachineController>().Transform;
        var crane = machine.Find("Crane");
        // Pointed at once, before the loop. Each later click finds the knob only if the lever has
        // come back to the same place.
        world.PointAt(machine.Find("Aside").Position + (machine.ToWorldDirection(Vector3.Right) * 0.016f) + (Vector3.Up * 0.14f), 60);
        for (int i = 0; i < 6; i++)
        {
            float before = crane.LocalPosition.x;
            world.HoldButton(true);
            world.HoldButton(false);
            world.Run(seconds: 1f);
            Assert.InRange(crane.LocalPosition.x - before, 0.01f, 0.2f);
        }
    }

    /// <summary>With its lever in the hand, the keys that walk push that, and so does the mouse. One looks at the claw meanwhile.</summary>
    [Fact]
    public void StepsLeadTheCraneInsteadOfThePlayer()
    {
        world.GoTo("Arcade/AtTheCrane");
        var crane = Find<CraneMachineController>().Transform.Find("Crane");
        var rig = Rig;
        world.Take(Find<CraneMachineController>().Transform.Find("Away").Get<GrabbableHinge>());
        world.Step(60);
        Assert.InRange(Vector3.Angle(rig.Head.Transform.Forward, crane.Find("Claw").Position - rig.Head.Transform.Position), 0f, 15f);
        Vector3 eyes = rig.Head.Transform.Position, before = crane.LocalPosition;
        Hold(Key.W);
        Assert.InRange(crane.LocalPosition.z - before.z, 0.05f, 0.5f);
        before = crane.LocalPosition;
        Hold(Key.S);
        Assert.InRange(crane.LocalPosition.z - before.z, -0.5f, -0.05f);
        before = crane.LocalPosition;
        // With the key up, the crane must stand still. Only after that is the mouse tried, so its
        // movement can't be a leftover of the key's.
        world.Step(40);
        Assert.Equal(before.z, crane.LocalPosition.z, 0.001f);
        Assert.True(Vector3.Distance(eyes, rig.Head.Transform.Position) < 0.1f);
        Input.Mouse.ReportMove(default, new Vector2(0f, 150f));
        world.Step(60);
        Assert.InRange(crane.LocalPosition.z - before.z, 0.05f, 0.5f);

        // The 20 steps after the key is let go give the lever time to come back, so that one push
        // doesn't run into the next.
        void Hold(Key key)
        {
            Input.Keys.Report(key, true);
            world.Step(60);
            Input.Keys.Report(key, false);
            world.Step(20);
        }
    }

    [Fact]
    public void AGoodDriverNeverLeavesTheRoad()
    {
        world.GoTo("Arcade/AtTheKart");
        var kart = Find<KartController>();
        var wheel = Find<GameScreen>().Transform.Parent.Find("Wheel").Get<GrabbableHinge>();
        var hand = Rig.Hands[1].InteractionHandController;
        var roads = World.Current.Scenes.FindAll<DriftyKartTrack>(includeInactive: true);
        hand.GrabGrabbable(wheel.Grabbable);
        hand.TryRelease(applyReleaseForces: false, forced: true);
        for (int step = 0; step < 2700; step++)
        {
            // Towards the middle of what is road a little ahead.
            float sum = 0f;
            int count = 0;
            // Looks at 21 points across the way, half a unit apart and 4 ahead, and takes the mean
            // of those that have road below them.
            for (float aside = -5f; aside <= 5f; aside += 0.5f)
            {
                var place = kart.Transform.ToWorldPoint(new(aside, 0f, 4f));
                if (Array.Exists(roads, r => r.IsActive && r.IsBelow(place))) (sum, count) = (sum + aside, count + 1);
            }
            // 0.5 is straight on. With road from -1 to 3 the mean is 1, which gives 0.75; the
            // clamp keeps the wheel between 0.05 and 0.95. Without any road ahead it goes
            // straight, which also avoids dividing by zero.
            wheel.SetNormalizedAxisValue(0.5f + (count == 0 ? 0f : Math.Clamp(sum / count * 0.25f, -0.45f, 0.45f)));
            world.Step();
            Assert.True(kart.GameRunning, $"Off the road after {step} steps");
        }
    }

    [Fact]
    public void TheKartsScreenNamesTheButtonOfWhoeverPlays()
    {
        world.GoTo("Arcade/AtTheKart");
        var words = Find<WordsForPad>().Get<Engine.Text>();
        // The words shown before anyone touches the pad are the ones for keys, and must come back
        // unchanged after a key is pressed.
        string forKeys = words.Value;
        Play("0: { pad: { leftStickX: tap } }", 5);
        Assert.Contains("left button", words.Value);
        Play("0: { keys: { Digit1: tap } }", 5);
        Assert.Equal(forKeys, words.Value);
    }
}
