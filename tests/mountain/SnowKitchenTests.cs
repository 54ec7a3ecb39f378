/*
 * Checks the snow bar: cones and their syrups, bottles, the cinnamon mill, the stick and the queue
 * that Sorbet serves. The constructor opens the resort and goes to the bar, so each test begins
 * there in a world of its own. Some tests work through mouse and keys as a guest would; others
 * build cones with Fill and hand them over directly. Both then let simulated time pass and read
 * the outcome from the objects and texts in the scene.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>A guest with a mouse in the lodge's snow kitchen.</summary>
public sealed class SnowKitchenTests : IDisposable
{
    private readonly TestWorld world = new();

    public SnowKitchenTests()
    {
        Resort.Open("Mountain");
        world.GoTo("Mountain/AtTheSnowBar");
    }

    public void Dispose() => world.Dispose();

    private static WorldItemData Syrup(string name) => Assets.Load<WorldItemData>($"Mountain/{name}Syrup");

    /// <summary>
    /// Puts one snowball on the cone for each name, in the order given, and gives it 20 of that
    /// syrup. Without names the cone comes back as it was, which serves as the empty or unordered
    /// cone.
    /// </summary>
    private static IceCreamConeController Fill(IceCreamConeController cone, params string[] syrups)
    {
        foreach (string syrup in syrups)
        {
            var ball = Assets.Load<SnowballController>("Lookout/Snowball").Copy(cone.Transform.Position, Quaternion.Identity);
            ball.Get<AttachItem>().ForceAttachTo(cone.AttachPoint, playEffects: false, mute: true);
            ball.ParticleCollectionZone.ApplyParticleQuantity(Syrup(syrup), Syrup(syrup).OverallColor, 20f, 5f);
        }
        return cone;
    }

    [Fact]
    public void AConeKnowsItsSyrups()
    {
        var cone = Fill(Find<IceCreamConeController>("IceCone"), "Cherry", "Lime");
        // Cherry went on first, then lime. The check for one snowball passes for cherry although a
        // second ball is there, and fails for lime. The check for two is given them in reverse and
        // still passes, but not with lime twice.
        Assert.True(IceCreamConeController.HasCorrectSnowConeOneSnowball(cone.WorldItem, Syrup("Cherry")));
        Assert.False(IceCreamConeController.HasCorrectSnowConeOneSnowball(cone.WorldItem, Syrup("Lime")));
        Assert.True(IceCreamConeController.HasCorrectSnowConeTwoSnowballs(cone.WorldItem, Syrup("Lime"), Syrup("Cherry")));
        Assert.False(IceCreamConeController.HasCorrectSnowConeTwoSnowballs(cone.WorldItem, Syrup("Lime"), Syrup("Lime")));
        Assert.True(ContentsItem.DoesContainSingleItem(cone.WorldItem, Syrup("Cherry")));
        var nextDay = cone.WorldItem.CloneFromState();
        Assert.True(IceCreamConeController.HasCorrectSnowConeTwoSnowballs(nextDay, Syrup("Lime"), Syrup("Cherry")));
    }

    [Fact]
    public void AConeThatGrewInTheStandHoldsSnowToo()
    {
        // Single fails unless exactly one Hole2 lies under the snow cone module, so holes of that
        // name elsewhere don't matter.
        var hole = World.Current.Scenes.FindAll<AttachPoint>().Single(static p => p.Name == "Hole2" && p.GetAbove<BrainControlledModule_SnowCones>() is not null);
        EngineObject.DestroyNow(hole.FirstAttachedItem.SceneObject);
        world.Run(seconds: 4);
        var cone = hole.FirstAttachedItem.Get<IceCreamConeController>();
        // The ball is let go 2 cm above and not forced on, so the new cone's own attach point has
        // to catch it.
        Assets.Load<PickupableItem>("Lookout/Snowball").Copy(cone.AttachPoint.Transform.Position + (Vector3.Up * 0.02f), Quaternion.Identity);
        world.Run(seconds: 1);
        Assert.True(cone.AttachPoint.HasChildren);
    }

    [Fact]
    public void ABottleOnTheFloorIsSoonBackAtTheBar()
    {
        var bottle = Find<PickupableItem>("Blueberry");
        var place = bottle.Transform.Position;
        bottle.Rigidbody.SetPose(place + new Vector3(-0.8f, -0.75f, -1.6f), Quaternion.Identity);
        world.Run(seconds: 5);
        // It was moved about 1.94 away (0.8, 0.75 and 1.6 along the axes), so only a return brings
        // it this near.
        Assert.True(Vector3.Distance(bottle.Transform.Position, place) < 0.05f);
    }

    [Fact]
    public void ABottleStandsOnTheRimOfTheSnowOrBesideIt()
    {
        var (bottle, bar) = (Find<PickupableItem>("Lime"), World.Current.Scenes.FindAll<BrainControlledModule_SnowCones>().Single().Transform);
        world.Take(bottle);
        world.PutOn(bar.ToWorldPoint(new(0.27f, 0.89f, 0.02f)));
        world.Run(seconds: 1);
        var place = bar.ToLocalPoint(bottle.Transform.Position);
        // The aim is about 0.27 from the bar's axis, inside the 0.31 asked for here. So the bottle
        // must either stand higher than 0.92 or have come to rest further out; neither would mean
        // that it stands in the snow.
        Assert.True(place.y > 0.92f || (place with { y = 0f }).Length > 0.31f, $"{place}");
        Assert.InRange(bottle.Transform.Up.y, 0.95f, 1f);
    }

    /// <summary>By itself nothing falls out, however it is tipped.</summary>
    [Fact]
    public void CinnamonIsShakenOverTheCocoa()
    {
        var mill = Find<PickupableItem>("Cinnamon").Get<GravityDispensingItem>();
        var cocoa = World.Current.Scenes.FindAll<FluidContainerController>().Single(c => c.Name == "Cocoa" && Vector3.Distance(c.Transform.Position, mill.Transform.Position) < 1f);
        int shakes = 0;
        // Counts how often dispensing begins, not how much comes out. E is held just once, from
        // 270 to 470, so a steady flow would give 1, and the 2 to 8 expected below mean separate
        // shakes.
        mill.OnBeganDispensing += _ => shakes++;
        Play("""
            0:   { mouse: { aim: Cinnamon in: 80 } }
            130: { mouse: { left: down } }
            145: { mouse: { aim: Cocoa in: 80 } }
            270: { keys: { E: down } }
            470: { keys: { E: up } }
            """);
        world.Run(6f);
        Assert.InRange(shakes, 2, 8);
        Assert.True(cocoa.ParticleCollectionZone.GetQuantityOfFluidOfTypeInContainer(mill.FluidToDispense) > 2f);
    }

    [Fact]
    public void SyrupRunsSoonAfterWhoHoldsTheBottleWasToldHow()
    {
        var bottle = Find<PickupableItem>("Cherry").Get<GravityDispensingItem>();
        world.Take(bottle);
        world.PointAt(Find<IceCreamConeController>("IceCone").Transform.Position, 150);
        // Read before E goes down: the lesson has to be offered while the bottle is only held over
        // the cone.
        Assert.Equal(Lesson.Pour, World.Current.Scenes.FindAll<DesktopPlayer>().Single().FindLesson());
        Input.Keys.Report(Key.E, true);
        world.Run(0.7f);
        Assert.True(bottle.IsDispensing);
    }

    /// <summary>On its way to where it pours, it swept the next one along.</summary>
    [Fact]
    public void ABottleInTheLeftHandIsLiftedOverTheNext()
    {
        world.Take(Find<IceCreamConeController>("IceCone"));
        // After the right click the mouse works the other hand, so the button can be let go
        // without dropping the cone; the check below finds the lime in hand 0.
        Play("0: { mouse: { right: tap } }", frames: 50);
        world.HoldButton(false);
        world.PointAt(MousePlayer.MiddleOf(Find<PickupableItem>("Lime")), 110);
        world.HoldButton(true);
        world.Step(130);
        Assert.Equal("Lime", Rig.Hands[0].InteractionHandController.CurrGrabbedItem?.Name);
        world.HoldKey(Key.E, 1.3f);
        Assert.InRange(Find<PickupableItem>("Cherry").Transform.Up.y, 0.95f, 1f);
    }

    /// <summary>The cone made way for who looked down at it: the view turned after it, and the syrup ran onto the floor.</summary>
    [Fact]
    public void SyrupIsPouredOnTheConeInTheOtherHand()
    {
        var cone = Fill(Find<IceCreamConeController>("IceCone"), "Cherry");
        world.Take(cone);
        Play("0: { mouse: { right: tap } }", 50);
        world.HoldButton(false);
        world.PointAt(Find<PickupableItem>("Lime").PhysicsItem.Middle, 110);
        world.HoldButton(true);
        world.Run(1f);
        // The position is read anew for each frame, because the held cone moves as the view turns.
        // A single call with 110 frames would go on aiming at where the snow was at first.
        for (int i = 0; i < 110; i++) world.PointAt(cone.AttachPoint.LastAttachedItem.Transform.Position, frames: 1);
        world.HoldKey(Key.E, 2f);
        var snow = cone.AttachPoint.LastAttachedItem.Get<SnowballController>();
        // Only lime is counted, so the 20 of cherry that Fill gave the ball can't satisfy this.
        Assert.True(snow.ParticleCollectionZone.GetQuantityOfFluidOfTypeInContainer(Syrup("Lime")) > 5f);
    }

    /// <summary>It made way for the snow, too, and out of the picture; and the snow pushed it on and on.</summary>
    [Theory] // how much is in it, and for how many pictures the pointer stays on it
    [InlineData(0, 60)]
    [InlineData(1, 60)]
    [InlineData(0, 100, 60f)]
    [InlineData(1, 120, 60f)]
    public void SnowGoesIntoTheConeInTheOtherHand(int before, int pictures, float displayRate = 90f)
    {
        world.DisplayRate = displayRate;
        var cone = Fill(Find<IceCreamConeController>("IceCone"), [.. Enumerable.Repeat("Cherry", before)]);
        world.Take(cone);
        Play("0: { mouse: { right: tap } }", 50);
        world.HoldButton(false);
        world.PointAt(Find<BrainControlledModule_SnowCones>().Transform.Find("Snow").ToWorldPoint(new(0f, 0.1f, 0f)), 110);
        world.HoldButton(true);
        world.Run(1f);
        // If the pointer missed the snow, the test stops here and not at the count of balls, where
        // the cause would be hard to see.
        Assert.Equal("Snowball", Rig.Hands[0].InteractionHandController.CurrGrabbedItem?.WorldItem.Data.Name);
        for (int i = 0; i < pictures; i++) world.PointAt(cone.AttachPoint.Transform.Position, frames: 1);
        world.Step(60);
        world.HoldButton(false);
        world.Run(2f);
        Assert.Equal(before + 1, cone.AttachPoint.AttachedPoints.Count);
    }

    [Fact]
    public void WhoServesFourConesInTimeHasFilledTheQueue()
    {
        var (names, score, host) = (
            Find<Engine.Text>("Names"),
            Find<Engine.Text>("Score"),
            World.Current.Scenes.FindAll<Bot>().First(static b => b.WorldItem.Data.Name == "Sorbet"));
        Ring();
        for (int served = 0; served < 4; served++)
        {
            Await(() => names.Value.Length > 0);
            // "Cherry & Lime" gives two names and a text without the separator gives one; Fill
            // then makes as many balls. The first cone is handed over with the mouse, the later
            // ones go straight into the host's inventory.
            string[] syrups = names.Value.Split(" & ");
            if (served == 0)
            {
                var cone = Fill(Find<AttachPoint>("Hole2").LastAttachedItem.Get<IceCreamConeController>(), syrups);
                world.PointAt(cone.Transform.ToWorldPoint(new(0f, 0.05f, 0f)), 110);
                world.HoldButton(true);
                world.PointAt(host.Transform.Position, 250);
            }
            else
                host.InventoryController.AddItemToInventory(
                    Fill(
                        Assets.Load<IceCreamConeController>("Lookout/IceCone").Copy(host.InventoryController.HandOverLocation, Quaternion.Identity),
                        syrups).WorldItem);
            // Relies on the score being the plain number of cones served so far: in the first
            // round it waits until the text is no longer "0" and then expects "1". A wrong cone
            // that leaves the score alone fails at the check after the wait.
            Await(() => score.Value != $"{served}");
            Assert.Equal($"{served + 1}", score.Value);
        }
        Assert.True(IsDone("SnowConesServed"));
    }

    /// <summary>What he ordered he eats up meanwhile, and the other one is the guest's.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void SorbetKeepsNoConeOfWhoLeaves(bool isOrdered)
    {
        var host = World.Current.Scenes.FindAll<Bot>().First(static b => b.WorldItem.Data.Name == "Sorbet");
        Ring();
        Await(static () => Find<Engine.Text>("Names").Value.Length > 0);
        var cone = Fill(
            Assets.Load<IceCreamConeController>("Lookout/IceCone").Copy(host.InventoryController.HandOverLocation, Quaternion.Identity),
            isOrdered ? Find<Engine.Text>("Names").Value.Split(" & ") : []);
        host.InventoryController.AddItemToInventory(cone.WorldItem);
        world.Run(1f);
        world.GoTo("Mountain/AtTheHotTub");
        world.Run(1f);
        world.GoTo("Mountain/AtTheSnowBar");
        world.Run(3f);
        Assert.Empty(host.InventoryController.CurrentInventory);
        // The variable is never assigned again, so it equals null only because a destroyed object
        // compares so. The ordered cone must be gone, the other must still exist outside his
        // inventory.
        Assert.Equal(isOrdered, cone == null);
    }

    [Theory]
    [InlineData("Mountain/AtTheHotTub")]
    [InlineData("Beach")]
    public void WhoLeftTheQueueCanOpenItAgain(string other)
    {
        Ring();
        Await(() => Find<Engine.Text>("Names").Value.Length > 0);
        Assert.NotEqual("0:00", Find<Engine.Text>("Time").Value);
        if (other == "Beach")
        {
            // The trip to the beach ends in the mountain resort again, so both cases go on from
            // there to the bar.
            foreach (string place in new[] { other, "Mountain" })
            {
                world.TravelTo(place);
            }
        }
        else world.GoTo(other);
        world.Step(60);
        world.GoTo("Mountain/AtTheSnowBar");
        world.Run(seconds: 6);
        // Nobody may be waiting until the bell rings again. The texts are looked up anew each
        // time, so it doesn't matter whether the trip replaced them.
        Assert.Equal("", Find<Engine.Text>("Names").Value);
        Ring();
        Await(() => Find<Engine.Text>("Names").Value.Length > 0);
        Assert.NotEqual("", Find<Engine.Text>("Names").Value);
    }

    private void Ring() => world.Press(Find<PushableButton>("OpeningBell"));

    [Fact]
    public void ATwirledStickTakesTheSyrupAlong()
    {
        var (stick, strip) = (Find<SnackStickItem>("SnackStick"), Find<Transform>("Strip"));
        Assert.False(stick.Get<EdibleItem>().Enabled);
        world.Take(stick);
        world.PointAt(strip.Position + (Vector3.Up * 0.01f), 120);
        Input.Keys.Report(Key.R, true);
        for (int i = 0; i < 180; i++)
        {
            // Swings the mouse to and fro: 20 steps to the right, 20 to the left and so on, nine
            // runs in the 180 steps, while R is held.
            Input.Mouse.ReportMove(default, new(i / 20 % 2 == 0 ? 25f : -25f, 0f));
            world.Step();
        }
        Input.Keys.Report(Key.R, false);
        Assert.InRange(stick.CurrentAmountOfBuildup, 0.2f, 2f);
        // It could not be eaten while bare. What the stick gains, the strip loses in width, as the
        // next check shows.
        Assert.True(stick.Get<EdibleItem>().Enabled);
        Assert.InRange(strip.LocalScale.x, 0f, 0.9f);
    }

    private void Await(Func<bool> isSo)
    {
        // The condition is tested before each step, so one that already holds costs no time. After
        // 900 steps it gives up without failing, and a timeout shows only in what the caller does
        // next.
        for (int i = 0; i < 900 && !isSo(); i++) world.Step();
    }

    [Fact]
    public void AStickStandsOnlyInTheSnow()
    {
        var (stick, strip) = (Find<SnackStickItem>("SnackStick"), Find<Transform>("Strip").Position);
        void Put(Vector3 place)
        {
            world.Take(stick);
            world.PutOn(place);
        }
        Put(strip + (Vector3.Up * 0.01f));
        Assert.True(stick.Get<Body>().IsKinematic);

        world.GoTo("Mountain/AtTheHotTub");
        world.GoTo("Mountain/AtTheSnowBar");
        // Measured from where the guest stands, so it is on the bar only after the return to the
        // snow bar.
        Put(Rig.Origin.ToWorldPoint(new(0.1f, 0.88f, 0.9f))); // on the bar
        Assert.False(stick.Get<Body>().IsKinematic);
    }
}
