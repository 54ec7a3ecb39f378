/*
 * Plays the garden's toys as a guest would and checks what state they end in. Each test first goes
 * to a zone, and as a rule lets some time run there before it looks things up, because Find picks
 * whichever match is nearest to the player's head. From there a test either works through the
 * simulated mouse or sets bodies, sliders and hinges directly, and then runs the world until the
 * toy has answered. All of it goes through one TestWorld, which xUnit makes anew for each test
 * along with the class, and which Dispose ends.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>What one plays in the garden behind the arcade.</summary>
public sealed class GamesGardenTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so the test world already exists when
    /// the resort is opened.
    /// </summary>
    private readonly TestWorld world = new();

    public GamesGardenTests() => Resort.Open("GamesGarden");

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Several things may share a type or a name, so the nearest to the head wins, measured at the
    /// moment of the call. A null name lets every name through. When nothing matches, MinBy gives
    /// null instead of throwing, so a misspelt name shows up only where the result is used.
    /// </summary>
    private T Find<T>(string name = null) where T : Component =>
        world.Scenes.FindAll<T>().Where(c => name is null || c.Name == name).MinBy(static c => Vector3.Distance(c.Transform.Position, Rig.Head.Transform.Position));

    /// <summary>
    /// Carries a thing to a place with the mouse and lets go of it there. The 0.4 s at the end let
    /// the release take effect, so that callers can check its outcome at once.
    /// </summary>
    private void Put(Component thing, Vector3 at)
    {
        world.Take(thing);
        world.PointAt(at, 70);
        world.HoldButton(false);
        world.Run(0.4f);
    }

    [Fact]
    public void TheDealerAnswersASign()
    {
        world.GoTo("GamesGarden/AtTheDealer");
        world.Run(1f);
        var game = Find<RockPaperScissors>();
        Put(Find<PickupableItem>("RockSign"), Find<AttachPoint>("Spot").Transform.Position);
        // Laying the sign on the spot is all it takes to begin; no button is pressed.
        Assert.True(game.IsPlaying);
        WorldItem answer = null;
        // The wait ends with whichever comes first, a cloned sign or the end of the game. The
        // assignment inside the condition counts as true once an item was found.
        world.RunUntil(
            () => (answer = world.Scenes.FindAll<WorldItem>().FirstOrDefault(static i => i.Name.Contains("Sign(Clone)", StringComparison.Ordinal)))
                || !game.IsPlaying,
            12f);
        world.RunUntil(() => !game.IsPlaying, 12f);
        // Only names that end in "Sign" count, so a leftover "RockSign(Clone)" would not pass for
        // one of the three that belong here.
        Assert.Equal(3, world.Scenes.FindAll<LaidOutAtHome>().Count(static s => s.Name.EndsWith("Sign", StringComparison.Ordinal)));
        Assert.False(Find<AttachPoint>("Spot").HasChildren);
    }

    [Fact]
    public void ABallRollsDownTheBoardOfPinsWhereverItFalls()
    {
        world.GoTo("GamesGarden/AtTheMagnets");
        world.Run(1f);
        // The body is what the test moves, while the launcher's transform gives the board's own
        // coordinates, in which y runs up the board however it is tilted.
        var (board, ball) = (Find<PinballLauncher>().Transform, Find<PickupableItem>("Ball").Get<Body>());
        // Uneven steps across the board let the ball meet the pins from different sides. A pin
        // layout that can trap the ball shows up as one failing x.
        foreach (float x in (float[])[-0.17f, -0.1f, -0.03f, 0.06f, 0.1f, 0.12f])
        {
            ball.Position = board.ToWorldPoint(new(x, 0.58f, -0.02f));
            // The same ball is used for all six falls, so the speed it gained in the last one has
            // to be taken from it.
            ball.Velocity = default;
            // It starts at 0.58 and has arrived below 0.08, so it has to come down half a unit of
            // the board's height within six seconds.
            world.RunUntil(() => board.ToLocalPoint(ball.Position).y < 0.08f, 6f);
            Assert.True(board.ToLocalPoint(ball.Position).y < 0.08f, $"From {x}, it came to {board.ToLocalPoint(ball.Position)}");
        }
    }

    [Fact]
    public void ASignThatIsHeldBeforeTheDividerIsNotLaidBehindIt()
    {
        world.GoTo("GamesGarden/AtTheDealer");
        world.Run(1f);
        var (sign, divider) = (Find<PickupableItem>("RockSign"), Find<ClipPlayer>("Divider").Transform);
        // Let go exactly in the divider's plane (z = 0), a little above its origin and to one
        // side, where a small push decides on which side it comes to rest.
        Put(sign, divider.ToWorldPoint(new(-0.3f, 0.15f, 0f)));
        world.Run(1f);
        // In the divider's own space negative z is the player's side, whichever way the divider
        // faces in the garden.
        Assert.True(divider.ToLocalPoint(sign.Transform.Position).z < 0f);
    }

    [Fact]
    public void APuckSlidesToWhereOnePoints()
    {
        world.GoTo("GamesGarden/AtTheShuffleboard");
        world.Run(1f);
        var table = Find<ShuffleTable>();
        var clear = Find<GrabbableSlider>("Clear");
        world.Click(clear);
        // One flick need not score, so there are up to six, and the first score ends the loop.
        // Both colors are added up because either may be the one that gets the points.
        for (int i = 0; i < 6 && table.RedScore + table.BlueScore == 0; i++)
        {
            world.FlickAt(Find<ShufflePuck>(), table.Transform.ToWorldPoint(new(0f, 0f, 2.15f)));
            world.Run(3f);
        }
        int score = table.RedScore + table.BlueScore;
        // Also catches the case that all six flicks went by without a score.
        Assert.NotEqual(0, score);
        world.Run(10f); // nobody fetches it back to the player
        Assert.Equal(score, table.RedScore + table.BlueScore);
        world.Click(clear); // it has come back since the first time
        world.Run(0.5f);
        Assert.Equal(0, table.RedScore + table.BlueScore);
        // Clearing takes the played pucks off the table and leaves just the one to play next.
        Assert.Single(world.Scenes.FindAll<ShufflePuck>());
    }

    /// <summary>
    /// The movement is repeated for six frames, so (30, 60) comes to 180 pixels sideways and 360
    /// forward. The three cases are straight ahead and slanted to either side.
    /// </summary>
    [Theory] // pixels a frame
    [InlineData(0, 90)]
    [InlineData(30, 60)]
    [InlineData(-60, 60)]
    public void AHardFlickKeepsAPuckOnItsTable(float x, float y)
    {
        world.GoTo("GamesGarden/AtTheShuffleboard");
        world.Run(1f);
        var table = Find<ShuffleTable>();
        var puck = Find<ShufflePuck>();
        world.Take(puck);
        world.PointAt(table.Transform.ToWorldPoint(new(0f, 0f, 1.5f)), 60);
        world.PushMouse(new(x, y), frames: 6);
        // Let go right after the last movement, with no time run in between, so that the puck
        // still has the full speed of the flick.
        world.HoldButton(false);
        world.Run(4f);
        // The height is measured from the table's origin. A puck that went over the edge would lie
        // far below -0.02, and one that climbed the rim would be above 0.1.
        Assert.InRange(table.Transform.ToLocalPoint(puck.Transform.Position).y, -0.02f, 0.1f);
    }

    [Fact]
    public void OfEightPucksEachNoneIsLeftOver()
    {
        world.GoTo("GamesGarden/AtTheShuffleboard");
        world.Run(0.5f);
        var table = Find<ShuffleTable>();
        // This end of the slider gives each side eight pucks, which is why the loop takes 2 * 8 =
        // 16.
        Find<GrabbableSlider>("Rules").Restore(1f);
        for (int i = 0; i < 16; i++)
        {
            var dispenser = table.GetBelow<AttachPoint>();
            // Whole-number division gives (8, 8) at i = 0, (8, 7) at i = 1, (7, 7) at i = 2 and
            // (1, 0) at i = 15. Max and Min make the check independent of which color begins.
            Assert.Equal(((17 - i) / 2, (16 - i) / 2), (Math.Max(table.RedRemaining, table.BlueRemaining), Math.Min(table.RedRemaining, table.BlueRemaining))); // one's turn after the other's
            // The dispenser needs a moment to bring the next puck, and one taken while it is still
            // refilling would upset the count.
            world.RunUntil(() => dispenser.HasChildren && !dispenser.IsRefilling, 3f);
            // Detaching stands for a player's taking the puck, and it is what lowers the number
            // that remains.
            dispenser.FirstAttachedItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        }
        world.Run(2f);
        Assert.Equal((0, 0), (table.RedRemaining, table.BlueRemaining));
        // Two seconds would have been enough for a refill, so an empty dispenser means that it has
        // really stopped.
        Assert.False(table.GetBelow<AttachPoint>().HasChildren);
        table.Reset();
        // No time is run after the reset, so the first puck has to be there within the same call.
        Assert.True(table.GetBelow<AttachPoint>().HasChildren);
    }

    [Fact]
    public void APuckThatIsPutBackCountsOnce()
    {
        world.GoTo("GamesGarden/AtTheShuffleboard");
        world.Run(0.5f);
        var table = Find<ShuffleTable>();
        var dispenser = table.GetBelow<AttachPoint>();
        Find<GrabbableSlider>("Rules").Restore(1f);
        AttachItem puck = null;
        // Takes all sixteen and keeps hold of the last one, which the rest of the test puts back
        // and takes again.
        for (int i = 0; i < 16; i++)
        {
            world.RunUntil(() => dispenser.HasChildren && !dispenser.IsRefilling, 3f);
            puck = dispenser.FirstAttachedItem;
            puck.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        }
        PutBack();
        puck.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // The last puck was taken twice by now, but the second time must not be counted as a
        // seventeenth.
        Assert.Equal((0, 0), (table.RedRemaining, table.BlueRemaining));

        // And whoever clears the table then finds one to begin with.
        PutBack();
        table.Reset();
        world.Step(2);
        Assert.True(dispenser.HasChildren);
        // The puck that was put back and the one for the new game must not both be there, nor may
        // pucks of the old game remain.
        Assert.Single(world.Scenes.FindAll<ShufflePuck>());

        // Joins the puck's own attach point to the dispenser, always with the last puck that the
        // loop took. The check makes sure that it was accepted, or else what follows would prove
        // nothing.
        void PutBack()
        {
            puck.GetBelow<AttachPoint>().ForceAttachTo(dispenser, playEffects: false, mute: true);
            Assert.True(dispenser.HasChildren);
        }
    }

    [Fact]
    public void ADroneThatWasTakenAwayFliesAtHomeAgain()
    {
        world.GoTo("GamesGarden/AtTheDrone");
        world.Run(0.5f);
        var drone = Find<Drone>();
        Find<GrabbableSlider>("Height").Restore(0.3f);
        var item = drone.Get<PhysicsItem>();
        item.RemoveRigidbody(); // as in a backpack
        world.Run(0.2f);
        item.RestoreRigidbody();
        // Long enough to climb to the height that the slider asks for, which then serves as the
        // measure for its return.
        world.Run(2.5f);
        float height = drone.Transform.Position.y;

        drone.Get<Body>().Position = Find<DroneControlPanel>().Transform.ToWorldPoint(new(0f, 1f, -0.4f)); // within reach
        world.Take(drone);
        world.GoTo("Playground/AtTheHats");
        // The drone has to come along to the other zone in the hand, or it would not be let go of
        // away from home.
        Assert.True(drone.Get<PickupableItem>().IsCurrInHand);
        world.HoldButton(false);
        world.Run(0.5f);
        world.GoTo("GamesGarden/AtTheDrone");
        world.Run(3f);
        Assert.True(drone.IsActive);
        // The slider still stands at 0.3, so the drone should hover where it did before. Lying on
        // the ground or drifting off would both miss this range.
        Assert.InRange(drone.Transform.Position.y, height - 0.2f, height + 0.2f);
    }

    [Fact]
    public void WhoeverLeavesAGameFindsAllSignsBackInTheirPlaces()
    {
        world.GoTo("GamesGarden/AtTheDealer");
        world.Run(1f);
        // All three are looked up before leaving, while they are the nearest, and the same objects
        // are checked after the return.
        var (game, spot, rock) = (Find<RockPaperScissors>(), Find<AttachPoint>("Spot"), Find<PickupableItem>("RockSign"));
        var place = rock.Transform.Position;
        Put(rock, spot.Transform.Position);
        Assert.True(game.IsPlaying);
        world.GoTo("Playground/AtTheHats");
        // Leaving switches the game off in the middle of a round, so nothing is left running that
        // could bring the round to its end.
        Assert.False(game.IsActive);
        world.GoTo("GamesGarden/AtTheDealer");
        world.Run(1f);
        Assert.False(game.IsPlaying);
        Assert.True(rock.Enabled);
        Assert.InRange(Vector3.Distance(place, rock.Transform.Position), 0f, 0.02f);
        // The divider's mesh rests at local height zero, so one that stopped halfway through its
        // movement is noticed here.
        Assert.InRange(Find<ClipPlayer>("Divider").GetBelow<MeshRenderer>().Transform.LocalPosition.y, -0.02f, 0.02f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // and the duck is tidied away meanwhile
    public void TheDronesClawTakesADuckAlong(bool leavesBeforeItLetsGo)
    {
        world.GoTo("GamesGarden/AtTheDrone");
        world.Run(0.5f);
        var (drone, duck) = (Find<Drone>(), Find<Body>("Duck1"));
        Find<GrabbableSlider>("Height").Restore(0.3f);
        world.Run(2.5f);
        duck.UseGravity = false; // somebody holds it up
        // The duck hangs 0.4 below the drone, within the claw's reach, and stays there because it
        // has neither weight nor speed while the claw closes.
        duck.SetPose(drone.Transform.Position + (Vector3.Down * 0.4f), Quaternion.Identity);
        duck.Velocity = Vector3.Zero;
        Press();
        // From here on only the claw keeps the duck from falling, which is what makes the
        // following checks mean something.
        duck.UseGravity = true;
        Assert.True(drone.IsLoaded);
        Find<GrabbableSlider>("Height").Restore(0.7f);
        world.Run(3f);
        // The duck began 0.4 below and may hang at most 0.5 below after the climb, so it was
        // carried and not left behind.
        Assert.InRange(drone.Transform.Position.y - duck.Position.y, 0f, 0.5f);
        Assert.InRange(drone.Transform.Position.y - Find<DroneControlPanel>().Transform.Position.y, 1f, 1.3f); // as high as without it
        if (leavesBeforeItLetsGo)
        {
            world.GoTo("Sports/AtThePool");
            world.Run(0.5f);
            world.GoTo("GamesGarden/AtTheDrone");
            world.Run(3f);
            // An upward part of 0.9 allows a tilt of about 26 degrees, so a drone that toppled
            // over during the absence fails.
            Assert.True(drone.Transform.Up.y > 0.9f);
        }
        else
        {
            Press();
        }
        // Both ways end without a load: the second press opens the claw, and so does going away.
        Assert.False(drone.IsLoaded);

        void Press() => world.Press(Find<PushableButton>("Claw"));
    }

    [Fact]
    public void RedAndBlueLightMeetInOneCrystal()
    {
        world.GoTo("GamesGarden/AtTheBeams");
        world.Run(0.5f);
        LaserCrystal left = Find<LaserCrystal>("Left"), right = Find<LaserCrystal>("Right"), middle = Find<LaserCrystal>("Middle"), cup = Find<LaserCrystal>("Cup2");
        // Aims the green lamp one unit above the middle crystal, or green would mix into the color
        // expected there.
        Find<LaserCrystal>("GreenLamp").Transform.LookAt(middle.Transform.Position + Vector3.Up);
        left.Transform.LookAt(middle.Transform.Position);
        right.Transform.LookAt(middle.Transform.Position);
        middle.Transform.LookAt(cup.Transform.Position);
        world.Run(1f);
        Assert.Equal(new Color(1f, 0f, 0f), left.CurColor);
        // Light adds up by channel: red (1, 0, 0) from the left and blue (0, 0, 1) from the right
        // make (1, 0, 1), which the middle crystal passes on to the cup.
        Assert.Equal(new Color(1f, 0f, 1f), middle.CurColor);
        Assert.Equal(new Color(1f, 0f, 1f), cup.CurColor);

        // With the right crystal turned to the sky the blue is gone, and the cup has to fall back
        // to the red alone.
        right.Transform.LookAt(right.Transform.Position + Vector3.Up);
        world.Run(0.2f);
        Assert.Equal(new Color(1f, 0f, 0f), cup.CurColor);
        middle.Transform.LookAt(middle.Transform.Position + Vector3.Up);
        world.Run(0.2f);
        Assert.False(cup.DoLaser);
    }

    [Fact]
    public void ThereIsLightForAllThreeCupsAtOnce()
    {
        world.GoTo("GamesGarden/AtTheBeams");
        world.Run(0.5f);
        // One crystal for each cup, and the beams must not get in each other's way. Left goes to
        // Cup2 and Middle to Cup1, so the names don't run in parallel.
        foreach (var (crystal, cup) in new[] { ("Left", "Cup2"), ("Middle", "Cup1"), ("Right", "Cup3") })
            Find<LaserCrystal>(crystal).Transform.LookAt(Find<LaserCrystal>(cup).Transform.Position);
        world.Run(0.2f);
        Assert.All(["Cup1", "Cup2", "Cup3"], cup => Assert.True(Find<LaserCrystal>(cup).DoLaser, cup));
    }

    [Fact]
    public void ACrystalShinesWhereAMouseDragsIt()
    {
        world.GoTo("GamesGarden/AtTheBeams");
        world.Run(0.5f);
        foreach (var (crystal, cup) in new[] { ("Left", "Cup2"), ("Middle", "Cup1"), ("Right", "Cup3") })
        {
            world.PointAt(Find<LaserCrystal>(crystal).Transform.Position, 70);
            world.HoldButton(true);
            // The crystal has to be held before the pointer moves on, or the drag would begin at
            // the wrong place.
            world.Run(0.3f);
            world.PointAt(Find<LaserCrystal>(cup).Transform.Position + (Vector3.Up * 0.07f), 70); // its tip is seen behind the others
            world.Run(0.3f);
            world.HoldButton(false);
        }
        Assert.All(["Cup1", "Cup2", "Cup3"], cup => Assert.True(Find<LaserCrystal>(cup).DoLaser, cup));
    }

    [Fact]
    public void LampsSparkleAlsoForWhoComesBack()
    {
        foreach (string zone in new[] { "GamesGarden/AtTheBeams", "GuestRoom/InMyRoom", "GamesGarden/AtTheBeams" }) world.GoTo(zone);
        // The first two particle systems under the lamp play and the third does not. No time is
        // run after the last arrival, so they have to start with it.
        Assert.Equal([true, true, false], Find<LaserCrystal>("CoralLamp").AllBelow<ParticleSystem>().Select(static p => p.IsPlaying));
    }

    [Fact]
    public void TwoMagnetsLiftTheFrogAndStickTogether()
    {
        world.GoTo("GamesGarden/AtTheMagnets");
        world.Run(1f);
        var frog = Find<Body>("Frog");
        float rest = frog.Position.y;
        var (a, b) = (Find<MagnetItem>("Red"), Find<MagnetItem>("Red2"));
        // Side by side and turned alike, close enough for the pull to bring them together.
        b.Get<Body>().SetPose(a.Transform.Position + (a.Transform.Right * 0.17f), a.Transform.Rotation);
        // Either magnet may be the one that holds the joint, so both are asked, here and below.
        world.RunUntil(() => a.StickJoint || b.StickJoint, 5f);
        world.Take(a);
        // Picking one up has to undo the joint, or the other would come along to the dish.
        Assert.False(a.StickJoint || b.StickJoint);
        var dish = Find<MagnetItemCollectionZone>("Dish").Transform.Position;
        world.PutOn(dish);
        // Sets it exactly 6 cm to one side of the middle, which leaves room for the second at 6 cm
        // on the other.
        a.Get<Body>().SetPose(dish + new Vector3(-0.06f, 0f, 0f), Quaternion.Identity);
        world.Run(1f);
        // One magnet alone must not move the frog by more than a centimetre; the lift by half a
        // metre below takes both.
        Assert.InRange(frog.Position.y, rest - 0.01f, rest + 0.01f);
        b.Get<Body>().SetPose(dish + new Vector3(0.06f, 0f, 0f), Quaternion.Identity);
        world.RunUntil(() => frog.Position.y > rest + 0.5f, 6f);
    }

    [Fact]
    public void ThePlungerShootsTheBallUpTheBoard()
    {
        world.GoTo("GamesGarden/AtTheMagnets");
        // The ball needs to have settled before the plunger, since its height now is what the shot
        // and its return are measured by.
        world.Run(2f);
        var ball = Find<Body>("Ball");
        float rest = ball.Position.y;
        var plunger = Find<GrabbableSlider>("Plunger");
        world.Take(plunger);
        world.PointAt(plunger.Transform.ToWorldPoint(new(0f, -0.25f, 0f)), 40);
        // Drawn back, the slider stands near the low end of its range. Without this check a weak
        // pull would look like a fault of the shot.
        Assert.InRange(plunger.NormalizedAxisValue, -0.1f, 0.4f);
        world.HoldButton(false);
        world.RunUntil(() => ball.Position.y > rest + 0.3f, 2f);
        world.RunUntil(() => ball.Position.y < rest + 0.05f, 8f); // and it is back before the plunger
    }

    [Fact]
    public void TheDroneFliesThroughARing()
    {
        world.GoTo("GamesGarden/AtTheDrone");
        world.Run(0.5f);
        var stage = Find<DroneStageManager>();
        // The test counts from however many rings there are, so adding one to the course doesn't
        // break it.
        int rings = stage.RingsLeft;
        Find<GrabbableSlider>("Height").Restore(0.5f);
        // The drone climbs to the height of the ring first; sent forward at once, it would pass
        // below.
        world.Run(3f);
        Find<GrabbableHinge>("Move").Restore(1f);
        world.RunUntil(() => stage.RingsLeft == rings - 1, 8f);
    }

    [Fact]
    public void TheDronesPictureIsThereForItsPilotOnly()
    {
        world.GoTo("GamesGarden/AtTheDrone");
        world.Run(0.5f);
        Find<GrabbableHinge>("View").Restore(1f);
        var screen = Find<DroneMimicController>();
        world.GoTo("GamesGarden/AtTheDealer");
        // The dealer stands in the same garden, so it is leaving the drone's zone, not the scene,
        // that switches the screen off.
        Assert.False(screen.IsActive);
        world.GoTo("GamesGarden/AtTheDrone");
        // The view lever was not touched again, so its setting has to outlast the absence.
        Assert.True(screen.IsActive);
    }

    [Fact]
    public void FishSwimAboutInTheTankAndItsBoardKnowsThem()
    {
        world.GoTo("LilyPond/AtTheLilies");
        world.Run(0.5f);
        var (trout, water) = (Find<FishController>("Trout"), Find<FishTank>().Transform.Find("Water").Get<FishCollectionZone>());
        var (card, way, before) = (Find<FishTank>().Transform.Find("Board").Find("Card2").Get<SpriteRenderer>(), 0f, trout.Transform.Position);
        // Adds up the way second by second, because a fish that swims in circles may end close to
        // where it began.
        for (int i = 0; i < 12; i++)
        {
            world.Run(1f);
            (way, before) = (way + Vector3.Distance(trout.Transform.Position, before), trout.Transform.Position);
        }
        Assert.True(way > 1f);
        Assert.Equal(2, water.TotalCount);
        Assert.Equal(Color.White, card.Color);

        trout.Get<Body>().Position += Vector3.Up * 2f;
        world.Run(0.1f);
        // Out of the water the trout is no longer counted, and its card loses the white that stood
        // for its presence.
        Assert.NotEqual(Color.White, card.Color);
    }

    [Fact]
    public void AHonkAtTheRightMomentBringsTheJewellerOver()
    {
        world.GoTo("LilyPond/AtTheLilies");
        world.Run(1f);
        var crossing = Find<LeapFrogController>();
        var traveller = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(Assets.Load<UniqueObjectData>("LilyPond/TheFacet")).Get<Bot>();
        var horn = Find<LeapFrogHorn>();
        foreach (string lane in (string[])["A", "B", "C", "Shore"])
        {
            world.PointAt(horn.Transform.Find("Look").Position + (Vector3.Up * 0.06f), 60);
            // Leaves have names of two characters that begin with their lane. None can begin with
            // "Shore", so the last leap finds no leaves and goes ahead without waiting.
            var leaves = crossing.AllBelow<Transform>().Where(leaf => leaf.Name.Length == 2 && leaf.Name.StartsWith(lane, StringComparison.Ordinal)).ToArray();
            // The horn is sounded only when a leaf of the next lane is within 0.3 of the traveller
            // along x, so that there is something to land on.
            if (leaves.Length > 0) world.RunUntil(() => leaves.Any(leaf => MathF.Abs(leaf.Position.x - traveller.StandingPosition.x) < 0.3f), 8f);
            world.HoldButton(true);
            world.Run(0.4f);
            world.HoldButton(false);
            // The traveller needs a moment to set off; asked at once, it would not be moving yet
            // and the wait below would end too early.
            world.Run(1f);
            world.RunUntil(() => !traveller.LocomotionController.IsLocomoting, 8f);
        }
        Assert.True(crossing.ConnectionComplete);
        // Measured along the crossing's own z, so this is the far shore and not merely the last
        // leaf.
        Assert.True(crossing.Transform.ToLocalPoint(traveller.StandingPosition).z > 1.9f);
    }
}
