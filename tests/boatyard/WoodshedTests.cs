/*
 * Works the machines of the woodshed with a simulated mouse, the E key and direct calls, and
 * checks what they make, break or give back. xUnit creates an instance for each test case, so each
 * has a world of its own, which Dispose ends. A test calls Open first, since the machines can be
 * found only once their zone is there, and then lets frames pass with Run, Step or the pointer
 * before it reads a result. Things that have been used up or broken are recognised by the object
 * itself turning false.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Boatyard;

/// <summary>With the mouse at the machines of the woodshed.</summary>
public sealed class WoodshedTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private void Open(string zone)
    {
        Resort.Open($"DiveSite/{zone}");
        world.Run(seconds: 1f);
    }

    /// <summary>
    /// Goes by the name in the item's data and counts only what can also be picked up. Items
    /// without data are skipped before their name is read.
    /// </summary>
    private static int Count(string kind) =>
        World.Current.Scenes.FindAll<WorldItem>().Count(i => i.Data != null && i.Data.Name == kind && i.Get<PickupableItem>() is not null);

    /// <summary>Moves the mouse with its button down.</summary>
    private void Drag(float up, int frames = 20)
    {
        // The way is split evenly, so -150 over 20 frames is -7.5 in each. The button is neither
        // pressed nor let go here: callers take something first and call HoldButton(false)
        // afterwards.
        world.PushMouse(new(0f, up / frames), frames);
        world.Step(10);
    }

    [Fact]
    public void HandsShapeTheClay()
    {
        Open("AtThePottersWheel");
        var wheel = Find<PotteryWheel>();
        var foot = wheel.Transform.Find("Clay").Position;
        // Radii and Heights share their index, and the last entry is the upper rim.
        int middle = wheel.Radii.Count / 2, top = wheel.Radii.Count - 1;
        var (before, height) = (wheel.Radii[middle], wheel.Heights[top]);
        // A point on the surface of the clay halfway up: as high above the foot as that ring, and
        // its radius away along negative z.
        var side = foot + new Vector3(0f, wheel.Heights[middle], -before);

        world.PointAt(side, 110);
        Assert.Equal(before, wheel.Radii[middle]); // an open hand only looks
        world.HoldButton(true);
        world.Run(seconds: 1f);
        world.HoldButton(false);
        // A second of pressing must take at least a fifth off the radius, but may not squeeze the
        // clay thinner than 0.02.
        Assert.InRange(wheel.Radii[middle], 0.02f, before * 0.8f);

        float below = wheel.Radii[top - 1];
        // The hand goes down in five steps, 0 to 0.02. The limit of 0.021 lies a little above the
        // last one, so that rounding of the summed floats can't drop it.
        for (float pressed = 0f; pressed < 0.021f; pressed += 0.005f) wheel.Press(foot + new Vector3(0f, height - pressed, 0f));
        Assert.InRange(wheel.Heights[top], height - 0.021f, height - 0.015f);
        Assert.True(wheel.Radii[top - 1] > below, "What is pressed down goes aside");

        // State and shape are taken before the button makes the clay fresh. Only then does
        // applying the state further down have something to bring back.
        var (kept, left) = (wheel.Get<WorldItem>().BuildWorldItemState().Copy(), wheel.Shape);
        world.Press(wheel.Transform.Find("Fresh/Button"));
        Assert.Equal((before, height), (wheel.Radii[middle], wheel.Heights[top]));

        kept.ApplyStateToExistingWorldItem(wheel.Get<WorldItem>());
        Assert.Equal(left, wheel.Shape);
    }

    [Fact]
    public void TheHeapOfClayShrinksAndGrows()
    {
        Open("AtThePottersWheel");
        var heap = Find<ResizeableGrabbableSpawner>();
        int before = heap.CurrentCount;
        world.Take(heap);
        // Taking the heap puts a new ball into the hand and leaves the heap where it is, one
        // smaller.
        var ball = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        Assert.Equal(("ClayBall", before - 1), (ball?.Name, heap.CurrentCount));

        world.PointAt(heap.Transform.Position + new Vector3(0.8f, 0.3f, 0f), 60); // out of the next one's way
        // A ball that drops onto the heap is taken in again, which makes up for the one still in
        // the hand.
        SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Boatyard/ClayBall"), heap.Transform.Position + Vector3.Up);
        world.Run(seconds: 1f);
        Assert.Equal(before, heap.CurrentCount);
    }

    [Fact]
    public void ThreeBlowsOpenAGeode()
    {
        Open("AtTheGeodes");
        var geode = Find<BreakableGeode>("Geode");
        var hand = Rig.Hands[1].InteractionHandController;
        world.Take(geode);
        // Here left is the health expected after the blow: 2, 1, then 0. The gems are counted
        // before each blow, so one that came out early would be noticed.
        for (int left = 2; left >= 0; left--)
        {
            Assert.Equal(0, Count("GeodeGem"));
            geode.Get<HammerHittable>().OnHammerHit(null, geode.Transform.Position, Vector3.Up);
            if (left > 0) Assert.Equal(left, geode.Health);
        }
        // The gem has to be in the hand that held the geode as soon as the last blow returns,
        // before another frame.
        Assert.Equal("GeodeGem", hand.CurrGrabbedItem?.Name);
        world.Step();
        Assert.Equal((2, 1), (Count("GeodeHalf"), Count("GeodeGem")));

        var rock = Find<BreakableRock>();
        // Each hit on the rock names the collider of the piece that is struck, whereas the geode
        // is hit with null. One blow for each piece is enough to free the ammonite.
        foreach (var part in rock.AllBelow<BoxCollider>()) rock.Get<HammerHittable>().OnHammerHit(part, part.Transform.Position, Vector3.Up);
        world.Run(seconds: 0.5f);
        Assert.False(rock);
        Assert.True(Find<PickupableItem>("Ammonite").Enabled);
    }

    [Fact]
    public void WhatGlittersInAGeodeStartsAboveTheTable()
    {
        Open("AtTheGeodes");
        var geode = Find<BreakableGeode>("Geode");
        // Measured before the blows, because the geode is gone after the third.
        var middle = geode.Get<PhysicsItem>().Middle;
        for (int i = 0; i < 3; i++) geode.Get<HammerHittable>().OnHammerHit(null, middle, Vector3.Up);
        Assert.Equal(middle.y, Find<PickupableItem>("GeodeGem").PhysicsItem.Middle.y, 0.005f);
    }

    [Fact]
    public void TheHammerStrikesWhereThePointerIs()
    {
        Open("AtTheGeodes");
        var geode = Find<BreakableGeode>("Geode");
        world.Take(Find<PickupableItem>("RockHammer"));
        world.PointAt(geode.Transform.ToWorldPoint(new(0f, 0.06f, 0f)), 110);
        // Six strikes at most, each with E held for 25 frames and 40 more for the swing to end.
        // The pointer is then set anew on wherever the geode is now, unless it has broken.
        for (int i = 0; i < 6 && geode; i++)
        {
            Input.Keys.Report(Key.E, true);
            world.Step(25);
            Input.Keys.Report(Key.E, false);
            world.Step(40);
            if (geode) world.PointAt(geode.Transform.ToWorldPoint(new(0f, 0.06f, 0f)), 30);
        }
        Assert.False(geode);
    }

    [Fact]
    public void TheHammerFreesAFossilAtTheFarEndOfTheTable()
    {
        Open("AtTheGeodes");
        var (rock, geode) = (Find<BreakableRock>(), Find<BreakableGeode>("Geode"));
        // The geode stands on the same table, and its health shows at the end that no swing at the
        // rock has hit it.
        int whole = geode.Health;
        world.Take(Find<PickupableItem>("RockHammer"));
        // The loop ends with the rock, so its list of pieces is never indexed once it has broken.
        // The list is fetched for each strike, which makes its first entry a piece that is still
        // there.
        for (int i = 0; i < 9 && rock; i++)
        {
            world.PointAt(i == 0 ? rock.Transform.ToWorldPoint(new(0f, 0.05f, 0f)) : rock.AllBelow<BoxCollider>()[0].Transform.Position, 60); // first between its pieces
            Input.Keys.Report(Key.E, true);
            world.Step(10);
            Input.Keys.Report(Key.E, false);
            world.Step(40);
        }
        Assert.False(rock);
        Assert.Equal(whole, geode.Health);
    }

    [Fact]
    public void TheBoulderShowsWhereItWasStruck()
    {
        Open("AtTheGeodes");
        var boulder = Find<RockMarks>().Transform;
        // Worked out once, so that the marks are measured against the same point the pointer was
        // set on.
        var top = boulder.ToWorldPoint(new(0.02f, 0.46f, 0.02f));
        world.Take(Find<PickupableItem>("RockHammer"));
        world.PointAt(top, 110);
        for (int i = 0; i < 4; i++)
        {
            Input.Keys.Report(Key.E, true);
            world.Step(25);
            Input.Keys.Report(Key.E, false);
            world.Step(60);
        }
        var marks = boulder.SceneObject.AllBelow<SpriteRenderer>();
        // Needed because Assert.All passes on an empty list.
        Assert.NotEmpty(marks);
        Assert.All(marks, m => Assert.True(Vector3.Distance(m.Transform.Position, top) < 0.15f));
    }

    [Fact]
    public void TheChipperMakesBlocksInTheColorOfWhatItAte()
    {
        Open("AtTheWoodchipper");
        var intake = Find<Woodchipper>().Transform.Find("Intake").Position;
        // The plan has to go in before the spire can be chosen. The first press then goes round to
        // the last choice, where a log gives no block, and the second one reaches the spire.
        Feed("Boatyard/SpirePlan");
        world.Press(Find<Woodchipper>().Transform.Find("Left/Button")); // from the first to the last, which is still locked
        Feed("Boatyard/WoodLog");
        Assert.Equal(0, Count("BoatBlock"));

        world.Press(Find<Woodchipper>().Transform.Find("Left/Button"));
        // The lemon only lends its colour: the block that comes from the next log must have the
        // overall colour from the lemon's data.
        Feed("Items/Lemon");
        Feed("Boatyard/WoodLog");
        var spire = Find<ColorableItem>("SpireBlock");
        Assert.Equal(Assets.Load<WorldItemData>("Items/Lemon").OverallColor, spire.CurrentColor);
        Assert.Equal(0, Count("WoodLog"));
        Assert.False(ItemRetrievalManager.Instance.IsRenewed(spire.WorldItem.Data), "It cost a log: however many lie about, they stay");

        // Counted beforehand, as others may lie about. One more afterwards means that the starfish
        // came through the machine whole.
        int alive = Count("Starfish");
        Feed("Beach/Starfish");
        Assert.Equal(alive + 1, Count("Starfish"));

        void Feed(string template)
        {
            // The thing appears right in the intake, and after 2.5 seconds the rollers must be
            // silent again. So each feeding also checks that the machine stops.
            SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>(template), intake);
            world.Run(seconds: 2.5f);
            Assert.False(Find<Woodchipper>().Transform.Find("Rollers").Get<QuillfenVR.Audio.AudioSourceHelper>().IsPlaying, "It roars on with nothing in it");
        }
    }

    [Fact]
    public void WhoLeavesFindsTheHalfEatenThingAgain()
    {
        Open("AtTheWoodchipper");
        var chipper = Find<Woodchipper>();
        var duck = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Duck"), chipper.Transform.Find("Intake").Position);
        world.Run(seconds: 0.5f);
        Assert.False(duck.Enabled);
        // Switching off the chipper stands for leaving while the duck is between the rollers. It
        // must then be enabled, of full size and no longer kinematic, so that it can be taken and
        // falls.
        chipper.SceneObject.SetActive(false);
        world.Step(2);
        Assert.Equal((true, 1f, false), (duck.Enabled, duck.Transform.LocalScale.x, duck.Rigidbody.IsKinematic));
    }

    [Fact]
    public void TheBenchMakesPaintsNamesAndDrops()
    {
        Open("AtTheWoodBench");
        var bench = Find<Woodworking>();
        world.Press(bench.Transform.Find("Whale/Button"));
        // Kept in a variable, since the stage is empty once the whale has dropped.
        var whale = bench.OnStage;
        Assert.Equal("WoodWhale", whale.Get<WorldItem>().Data.Name);

        world.Press(bench.Transform.Find("Paint/Button"));
        world.Press(bench.Transform.Find("Engrave/Button"));
        // The paint is the slider's present colour, and the word is what the bench engraves when
        // nothing has been chosen.
        Assert.Equal((Find<ColorPickerSlider>().GetCurrentColor, "DUCK"), (whale.Get<ColorableItem>().CurrentColor, whale.Words));

        float stage = whale.Transform.Position.y;
        // Take leaves the button down, so the drag that follows moves the lever.
        world.Take(Find<GrabbableHinge>("Drop"));
        Drag(up: -150f);
        world.HoldButton(false);
        world.Run(seconds: 1f);
        Assert.Null(bench.OnStage);
        Assert.InRange(whale.Transform.Position.y, stage - 0.4f, stage - 0.2f);

        world.Run(seconds: 2f);
        world.Press(bench.Transform.Find("Star/Button"));
        var star = bench.OnStage;
        world.Take(star);
        world.PutOn(bench.Transform.ToWorldPoint(new(-0.5f, 0.79f, -0.06f)));
        world.Press(bench.Transform.Find("Star/Button"));
        Assert.True(star && bench.OnStage && star != bench.OnStage, "What a hand has taken off is the guest's, and there is another one");
    }

    [Theory]
    [InlineData("Spindle/Chuck")]
    [InlineData("Clamp/Side")]
    public void ALogThatIsLetGoOnEitherEndOfTheLatheIsClamped(string end)
    {
        Open("AtTheLathe");
        var lathe = Find<WoodLatheController>().Transform;
        world.Take(Find<GrabbableItem>("Logs"));
        // The log is let go at the middle of that end's collider and not at the attach point, yet
        // it must end up attached there.
        world.PutOn(lathe.Find(end).SceneObject.Get<Collider>().Bounds.center);
        world.Run(seconds: 0.5f);
        Assert.Equal("WoodLog", lathe.Find("Spindle/Log").Get<AttachPoint>().FirstAttachedItem?.Name);
    }

    [Fact]
    public void ALogBecomesASkittleWhileTheNeedleIsInTheGreen()
    {
        Open("AtTheLathe");
        var lathe = Find<WoodLatheController>();
        var (power, spindle) = (lathe.Transform.Find("Power").Get<GrabbableHinge>(), lathe.Transform.Find("Spindle/Log").Get<AttachPoint>());
        power.SetNormalizedAxisValue(1f);
        world.Run(seconds: 1f);
        Assert.False(power.IsUpperLocked); // nothing without a log

        world.Take(Find<GrabbableItem>("Logs"));
        world.PutOn(spindle.Transform.Position);
        Assert.Equal("WoodLog", spindle.FirstAttachedItem?.Name);

        var (needle, green) = (lathe.Transform.Find("Needle").Get<GrabbableSlider>(), lathe.Transform.Find("Zone").Get<GrabbableSlider>());
        // The log becomes a HalfPin in the first round, and that becomes a SkittlePin in the
        // second.
        foreach (string shape in new[] { "HalfPin", "SkittlePin" }) // switched off meanwhile
        {
            power.SetNormalizedAxisValue(1f);
            world.Run(seconds: 2.1f);
            world.Take(lathe.Transform.Find("Crank"));
            // The crank is pulled only while the needle is below the green zone; otherwise 20
            // frames go by. Waiting counts towards the 40 turns as well, so a needle that sticks
            // ends in a failed assertion and not in an endless loop.
            for (int pulls = 0; pulls < 40 && spindle.FirstAttachedItem.Name != shape; pulls++)
            {
                if (needle.NormalizedAxisValue < green.NormalizedAxisValue)
                {
                    Drag(up: -40f, frames: 10);
                    Drag(up: 40f, frames: 10);
                }
                else world.Step(20);
            }
            Assert.Equal(shape, spindle.FirstAttachedItem.Name);
            world.HoldButton(false);
            power.SetNormalizedAxisValue(0f);
            world.Run(seconds: 3f);
        }
    }

    [Fact]
    public void TheDoorOpensHandOverHand()
    {
        Open("AtTheRollerDoor");
        var (door, slats) = (Find<LiftController>(), Find<MeshRenderer>("Slats").Transform);
        // The chain is taken and let go for each pull, eight times at most, until the door is
        // fully open.
        for (int pull = 0; pull < 8 && door.Opening < 1f; pull++)
        {
            world.Take(door.Transform.Find("Chains/Up"));
            Drag(up: -160f);
            world.HoldButton(false);
            world.Run(seconds: 0.5f);
        }
        world.Run(seconds: 2f);
        Assert.Equal(1f, door.Opening);
        // The slats roll up by shrinking in height: their scale is 1 when the door is closed and
        // close to 0 when it is open.
        Assert.InRange(slats.LocalScale.y, 0f, 0.1f);

        door.LowerChain();
        world.Run(seconds: 2.5f);
        Assert.Equal((0f, 1f), (door.Opening, slats.LocalScale.y));
    }

    [Fact]
    public void TheDoorStopsOnWhatLiesOnItsSill()
    {
        Open("AtTheRollerDoor");
        var (door, slats) = (Find<LiftController>(), Find<MeshRenderer>("Slats").Get<BoxCollider>());
        door.Restore(1f);
        world.Run(0.5f);
        // Five things stand 0.3 apart along the sill. The door comes to rest on the first, and on
        // the last once the first is gone, so their order matters to the assertions.
        var things = new[] { ("Tumbler", -0.8f), ("Lemon", -0.5f), ("Banana", -0.2f), ("Apple", 0.1f), ("Mug", 0.4f) }
            .Select(t => Assets.Load<PickupableItem>($"Items/{t.Item1}").Copy(door.Transform.ToWorldPoint(new(t.Item2, 0.05f, -0.1f)), Quaternion.Identity)).ToArray();
        world.Run(1f);
        door.LowerChain();
        world.Run(3f);
        AssertStandsOn(things[0]);

        EngineObject.Destroy(things[0].SceneObject);
        // Events are let through so that the door learns of the lever's new position.
        door.Transform.Find("Lever").Get<GrabbableHinge>().SetSnapIndex(2, suppressEvents: false); // down, for as long as it can
        world.Run(2f);
        AssertStandsOn(things[^1]);

        void AssertStandsOn(PickupableItem highest)
        {
            // The item's own bounds are carried into world space, so its real top counts even if
            // it has tipped over. The slats may end up to 0.01 above it, but not inside it.
            Assert.InRange(slats.Bounds.Min.y - highest.PhysicsItem.LocalBounds.Transformed(highest.Transform.ToWorld).Max.y, 0f, 0.01f);
            // The destroyed tumbler turns false and drops out. The others must still lie on the
            // sill, neither pushed through it nor lifted.
            Assert.All(things.Where(static t => t), t => Assert.InRange(door.Transform.ToLocalPoint(t.Transform.Position).y, -0.01f, 0.06f));
        }
    }
}
