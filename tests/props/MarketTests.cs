/*
 * Plays a guest at the market and checks the gate, the fish terminal, the cans, the penny press, a
 * mixed drink and the brochures. The constructor opens the resort at the scales and lets half a
 * second pass; tests that need another counter go to its zone first. Input and simulated time both
 * go through TestWorld, so the runs between an action and its check are part of the test. The can
 * test saves, disposes its world and opens a second one in the same field, and Dispose then ends
 * that one and deletes the save.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Props;

/// <summary>The second counter of the market, behind its gate.</summary>
public sealed class MarketTests : IDisposable
{
    private const int Slot = 7;

    /// <summary>
    /// Not readonly, because the can test puts the reopened world here; Dispose must end whichever
    /// world is current.
    /// </summary>
    private TestWorld world = new();

    public MarketTests()
    {
        Resort.Open("Resort");
        world.GoTo("Market/AtTheScales");
        world.Run(0.5f);
    }

    public void Dispose()
    {
        world.Dispose();
        // xUnit calls Dispose after each test, so the slot is reset and the state deleted even
        // after tests that saved nothing.
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    private static GoalData Goal(string name) => Assets.Load<GoalData>($"Goals/{name}");

    /// <summary>In degrees.</summary>
    private static float Unfolded(BrochureController brochure) => MathF.Abs(Maths.DeltaAngle(0f, brochure.Transform.Find("Left").LocalRotation.EulerAngles.y));

    /// <summary>
    /// Takes the name of the object above the button, not of the button itself. The 0.8 seconds
    /// pass before the caller reads the display or pushes again.
    /// </summary>
    private void Push(string name)
    {
        world.PushIn(Find<Transform>(name).GetBelow<PushableButton>());
        world.Run(0.8f);
    }

    [Fact]
    public void AFairTradeOpensTheGateAndLeavesASouvenir()
    {
        var leaf = Find<ResortGateController>("Gate").GetBelow<ClipPlayer>().Transform.Find("Leaf");
        // Repeat brings the angle into 0 to 360, so a leaf at -90 degrees is compared as 270.
        Assert.Equal(270f, Maths.Repeat(leaf.LocalRotation.EulerAngles.y, 360f), 0.5f);
        GoalManager.Instance.CompleteGoal(Goal("FairTrade"));
        world.Run(3f);
        // DeltaAngle measures the short way round: a leaf that stops at 359.5 degrees is 0.5 away
        // from open, where the bare angle would fail.
        Assert.InRange(MathF.Abs(Maths.DeltaAngle(0f, leaf.LocalRotation.EulerAngles.y)), 0f, 1f);

        // Who aims through it sees bands run along its rail.
        var rail = leaf.Find("Rail").Get<MeshRenderer>();
        Assert.Equal("RailUnlocked", rail.SharedMaterial.Name);
        world.GoTo("Market/AtTheScales");
        world.PointAt(rail.Bounds.center, 90);
        Play("0: { keys: { F: down } }", 20);
        Assert.Equal(("RailHighlighted", true), (rail.SharedMaterial.Name, rail.Get<UVScroll>().Enabled));
        // F stays down while the mouse swings the aim off the rail, so it is the lost aim that
        // ends the highlight and not the key.
        Play("0: { mouse: { push: [-900 0] in: 20 } }", 30);
        Assert.Equal(("RailUnlocked", false), (rail.SharedMaterial.Name, rail.Get<UVScroll>().Enabled));
        Play("0: { keys: { F: up } }", 60);

        world.GoTo("Market/AtTheCurios");
        world.Run(1.5f);
        var shelf = Find<SouvenirShelf>("Souvenirs");
        // Counts what hangs on the three named points, in the order AllBelow finds them: one
        // souvenir on the first, none on the other two.
        Assert.Equal([1, 0, 0], shelf.AllBelow<AttachPoint>().Where(static p => p.Name is "Left" or "Middle" or "Right").Select(static p => p.AttachedPoints.Count));
    }

    [Fact]
    public void FishAreShownOnceTheyWereCaught()
    {
        var terminal = Find<InformationTerminalDisplay>("Terminal");
        string Name() => terminal.Transform.Find("Name").Get<Tidewick.Engine.Text>().Value;
        string Region() => terminal.Transform.Find("Region").Get<Tidewick.Engine.Text>().Value;
        Assert.Equal(("?????", ""), (Name(), Region()));

        GoalManager.Instance.CompleteGoal(Goal("TroutCaught"));
        // Steps to the neighbour and back, so that the entry is shown anew after the goal. The
        // neighbour still reads as unknown, so the trout goal has not revealed it as well.
        Push("Next");
        Assert.Equal("?????", Name());
        Push("Previous");
        Assert.Equal(("Trout", "Region: forest river, in the shade"), (Name(), Region()));
        // The tile is found through its data, by the entry the terminal has selected, and not by
        // its place in the grid.
        var tile = terminal.AllBelow<TerminalSegment>().First(t => t.SegmentData is TerminalData data && data.Entry == terminal.Selected);
        Assert.Equal(Color.White, tile.Transform.Find("Fish").Get<MeshRenderer>().Tint);
        // The number of pushes depends on the number of entries: with five in the ring, four
        // pushes would stop one short of the trout.
        for (int i = 0; i < 4; i++) Push("Next"); // once around
        Assert.Equal("Trout", Name());
    }

    [Fact]
    public void ACanIsOpenedOnceAndACupKeepsItsDrink()
    {
        // Taken before the lid comes off, so that the one item missing from this set is what came
        // out of the can.
        var before = World.Current.Scenes.FindAll<PickupableItem>().ToHashSet();
        Find<SpawnerCan>("Can1").GetBelow<AttachPoint>().ForceDetachChildren(playEffects: false);
        world.Run(1f);
        var grown = Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), i => !before.Contains(i));
        Assert.False(AttachItem.IsItemAttachedToParent(grown.WorldItem));
        Assert.Equal(Vector3.One, grown.Transform.LocalScale);

        // Moving the ram to 0 within a tenth of a second is what presses the penny.
        Find<GrabbableSlider>("Ram").TweenToNormalizedAxisValue(0f, 0.1f);
        world.Run(0.5f);
        Assert.NotNull(Find<PickupableItem>("PressedPenny"));
        // The order matters: the state is saved while the world still exists, and that world is
        // disposed before the next one opens from the slot.
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open("Resort", Slot, day: 1, seconds: 0f);
        world.GoTo("Market/AtTheScales");
        world.Run(1f);
        var cans = World.Current.Scenes.FindAll<SpawnerCan>();
        // Three cans and no bare rim: the can opened before the save is closed again or has a
        // closed one in its stead. The penny, by contrast, must be there exactly once.
        Assert.Equal((3, 0), (cans.Length, cans.Count(static c => c.GetBelow<AttachPoint>().FirstAttachedItem == null)));
        Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name == "PressedPenny");
        string[] surprises = ["Duck", "TopHat", "Banana", "Pinwheel", "WoodFish", "FlowerWreath", "Ball"]; // the closed ones kept theirs
        // The distance limit leaves out things with the same names that lie elsewhere in the
        // loaded scenes.
        Assert.Single(
            World.Current.Scenes.FindAll<PickupableItem>(),
            i => surprises.Contains(i.WorldItem.Data.Name) && Vector3.Distance(i.Transform.Position, cans[0].Transform.Position) < 1.5f);
        var cup = World.Current.Scenes.FindAll<SealedCupController>().First(static c => c.LabelText == "Sunset Cooler");
        var (juice, soda) = (Assets.Load<WorldItemData>("Items/OrangeJuice"), Assets.Load<WorldItemData>("Galley/CherrySoda"));
        Assert.True(SealedCupController.ContainsBothFluids(cup.WorldItem, juice, soda));
        Assert.False(SealedCupController.ContainsFluid(cup.WorldItem, Assets.Load<WorldItemData>("Items/Water")));
        // The drink has the mean of its two fluids, checked on red to three decimals: reds of 1.0
        // and 0.6 would give 0.8.
        Assert.Equal((juice.OverallColor.r + soda.OverallColor.r) / 2f, cup.CupColor.r, 3);
    }

    [Fact]
    public void ACanThatIsShutAgainIsNotReplaced()
    {
        world.GoTo("Market/AtTheCurios");
        world.Run(1f);
        var rim = Find<SpawnerCan>("Can1").GetBelow<AttachPoint>();
        var lid = rim.FirstAttachedItem;
        rim.ForceDetachChildren(playEffects: false);
        world.Run(1f);
        // The result is checked first, because a lid that failed to attach would leave the can
        // open and the count below would test something else.
        Assert.NotNull(lid.ForceAttachTo(rim, playEffects: false, mute: true));
        world.GoTo("Square/AtTheFountain");
        world.GoTo("Market/AtTheCurios");
        world.Run(1f);
        Assert.Equal(3, World.Current.Scenes.FindAll<SpawnerCan>().Length);
    }

    [Fact]
    public void WhoOpensAllCansOnEachVisitIsNotBuriedUnderThem()
    {
        var numbers = new List<int>();
        for (int visit = 0; visit < 32; visit++)
        {
            world.GoTo("Market/AtTheCurios");
            world.Run(0.7f);
            // Counted on arrival, before this visit's cans are opened, so the first number is the
            // untouched market and number 3 holds what three visits left.
            numbers.Add(World.Current.Scenes.FindAll<PickupableItem>().Length);
            foreach (var can in World.Current.Scenes.FindAll<SpawnerCan>())
            {
                can.GetBelow<AttachPoint>().ForceDetachChildren(playEffects: false);
                world.Run(0.7f);
            }
            world.GoTo("Resort/AtTheTable");
        }
        // Three visits with three lids and three surprises each make 18, which lies inside the
        // range.
        Assert.InRange(numbers[3] - numbers[0], 12, 27); // each time three lids, three surprises, and what these push aside
        // The last and the fourth from last are also three visits apart, yet now differ by 8 at
        // most: the number has levelled off instead of growing by about 18.
        Assert.InRange(numbers[^1] - numbers[^4], -8, 8);
    }

    [Fact]
    public void ABrochureUnfoldsForWhoReadsIt()
    {
        world.GoTo("Market/AtTheCurios");
        var brochure = World.Current.Scenes.FindAll<BrochureController>()[0];
        Assert.InRange(Unfolded(brochure), 0f, 1f);
        world.Take(brochure);
        // A point one metre before the eyes and a little below them, which is where a guest would
        // hold something to read.
        world.PointAt(Rig.Head.Transform.ToWorldPoint(new(0f, -0.1f, 1f)), 120);
        Assert.InRange(Unfolded(brochure), 170f, 180f);
        Assert.InRange(Vector3.Angle(brochure.Transform.Up, Vector3.Up), 0f, 45f); // it can be read

        world.HoldButton(false);
        world.Run(1.5f);
        Assert.InRange(Unfolded(brochure), 0f, 1f);
    }

    [Fact]
    public void ABrochureThatWasReadOnceStaysFoldedForWhoLooksElsewhere()
    {
        world.GoTo("Market/AtTheCurios");
        var brochure = World.Current.Scenes.FindAll<BrochureController>()[0];
        world.Take(brochure);
        world.PointAt(Rig.Head.Transform.ToWorldPoint(new(0f, -0.1f, 1f)), 120);
        world.HoldButton(false);
        world.Run(1.5f);

        // It lies with its spine towards the eyes, and is picked up as it lies.
        var body = brochure.Get<Body>();
        body.IsKinematic = true;
        var toEyes = Rig.Head.Transform.Position - brochure.Transform.Position;
        // The cross product is at right angles to the line to the eyes, so the brochure's forward
        // axis points sideways past the guest. The body is kinematic so that it keeps this pose
        // until it is grabbed.
        brochure.Transform.Rotation = Quaternion.LookRotation(Vector3.Cross(toEyes, Vector3.Up), Vector3.Up);
        world.Run(0.5f);
        // Grabbed through the hand itself, so no movement of the mouse turns it beforehand.
        Rig.Hands[1].InteractionHandController.GrabGrabbable(brochure.Get<GrabbableItem>());
        world.Run(0.1f);
        Assert.InRange(Unfolded(brochure), 0f, 1f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void ABrochureFindsRoomInItsRackIfThatFillsUpAsTheHandComes(int framesAfter)
    {
        world.GoTo("Market/AtTheCurios");
        var slot = Find<Transform>("Brochures").Find("Left").Get<AttachPoint>();
        var brochure = slot.FirstAttachedItem;
        world.Take(brochure);
        world.PointAt(Find<Transform>("Can3").Position, 100);
        world.PointAt(slot.Transform.Position, 100);
        Input.Mouse.Report(MouseControl.Left, false);
        // Shifts the refill by 0, 1 or 2 frames against the release, so that it falls at different
        // moments of the brochure's return.
        world.Step(framesAfter);
        slot.ForceRefill(immediate: false, playAudio: false);
        world.Run(1.5f);
        Assert.Equal(brochure, slot.FirstAttachedItem);
        // One child means that the refill has put no second brochure beside the returned one.
        Assert.Equal(1, slot.NumChildren);
    }

    [Fact]
    public void ABrochureThatItsFullRackDoesNotTakeLiesOnTheCounterHoweverOftenOneTries()
    {
        var (slot, brochure) = TakeOneOfTwo();
        world.PutOn(Find<Transform>("Can3").Position + (0.15f * Vector3.Right));
        var next = slot.FirstAttachedItem; // as a guest has had it, too, it doesn't go to make room
        world.Take(next);
        world.PointAt(Find<Transform>("Can3").Position, 60);
        world.PutOn(slot.Transform.Position);
        world.Take(brochure);
        for (int i = 0; i < 3; i++)
        {
            world.PutOn(slot.Transform.Position);
            world.Run(1f);
            Assert.Equal((null, next), (brochure.ParentPoint, slot.FirstAttachedItem));
            // Between 10 and 15 centimetres below the slot, which is the height of the counter
            // there: neither in the rack nor on the floor.
            Assert.InRange(brochure.Transform.Position.y, slot.Transform.Position.y - 0.15f, slot.Transform.Position.y - 0.1f);
            world.Take(brochure);
            // Carried away from the rack again, so that the next round approaches it afresh.
            world.PointAt(Find<Transform>("Can3").Position, 60);
        }
    }

    [Theory] // metres to the rack's sides
    [InlineData(0.25f)]
    [InlineData(-0.3f)]
    public void ABrochureLetGoOverThePlanksLiesThere(float aside)
    {
        var (slot, brochure) = TakeOneOfTwo();
        world.PutOn(slot.Transform.ToWorldPoint(Vector3.Right * aside));
        world.Run(1f);
        // Forward is vertical when the brochure lies flat, and the absolute value accepts either
        // face up. The tolerance allows a tilt of about 11 degrees, so one leaning on the rack
        // fails.
        Assert.Equal(1f, MathF.Abs(brochure.Transform.Forward.y), 0.02f);
    }

    /// <summary>And the next one is in its place.</summary>
    private (AttachPoint Slot, AttachItem Brochure) TakeOneOfTwo()
    {
        world.GoTo("Market/AtTheCurios");
        var slot = Find<Transform>("Brochures").Find("Left").Get<AttachPoint>();
        var brochure = slot.FirstAttachedItem;
        world.Take(brochure);
        world.PointAt(Find<Transform>("Can3").Position, 100);
        // Refilled only once the first brochure is in the hand and away from the slot; immediate,
        // so that the next one hangs there when this returns.
        slot.ForceRefill(immediate: true, playAudio: false);
        return (slot, brochure);
    }
}
