/*
 * Plays short scenes between hosts and a guest: something is given, said, pressed or photographed,
 * and the test checks the host's lines, inventory and where the thing ends up. Most tests start
 * with Meet, which opens the place, waits out the greeting and then writes down each line the host
 * speaks in said. Give puts a new item straight into a host's hands, and world.Run lets the host
 * react; the seconds decide which part of the reaction is caught. Tests about quitting save to one
 * slot, dispose of the world and open a new one in the same field, so hosts and items have to be
 * looked up again after that.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Bots;

/// <summary>Short exchanges between hosts and guests.</summary>
public sealed class ExchangeTests : IDisposable
{
    /// <summary>
    /// The tests share this save slot, and Dispose deletes it after each of them.
    /// </summary>
    private const int Slot = 7;

    private readonly List<string> said = [];
    /// <summary>
    /// Not readonly, because tests that go on the next day put the reopened world here, where
    /// Dispose finds it.
    /// </summary>
    private TestWorld world = new();

    public void Dispose()
    {
        world.Dispose();
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    private Bot Meet(string place, string name)
    {
        Resort.Open(place);
        // The lines are recorded only after this wait, so the greeting isn't among them.
        world.Run(12f); // until they have greeted
        var host = Find<Bot>(name);
        // Only the last part of the name is kept, so a line called "A/B" is found as "B". This
        // listens to this one host object; the host of a world that is opened later isn't heard.
        host.VoiceController.OnBotVoiceBeganPlaying += l => said.Add(l.Info.Name.Split('/')[^1]);
        return host;
    }

    /// <summary>
    /// Counts every item of that kind, whoever has it, so a dish that was doubled or lost on the
    /// way shows up.
    /// </summary>
    private int CountAll(string kind) => world.Scenes.FindAll<WorldItem>().Count(i => i.Data != null && i.Data.Name == kind);

    /// <summary>
    /// The item is made at the host's inventory location and handed over in the same call, without
    /// the guest's hand.
    /// </summary>
    private static void Give(Bot host, string what) =>
        host.InventoryController.AddItemToInventory(SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>(what), host.InventoryController.InventoryLocation.Position));

    [Fact]
    public void DuneSendsTheDiskBackUntilItIsEnough()
    {
        var dune = Meet("Beach/AtTheWater", "TheDune");
        for (int i = 0; i < 3; i++)
        {
            Give(dune, "Beach/Disk");
            world.Run(5f);
            Assert.Empty(dune.InventoryController.CurrentInventory);
        }
        // Other lines are filtered out, so only the order of these two counts: the same answer
        // twice, another one the third time.
        Assert.Equal(["CameToMe", "CameToMe", "EnoughFlying"], said.Where(static l => l is "CameToMe" or "EnoughFlying"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SkipTellsOfTheDanceFloorsButtonOnlyBeforeTheSong(bool dancesAtOnce)
    {
        Meet("Resort/AtThePool", "TheSkip");
        world.GoTo("Sports/AtTheDance");
        // The button is pushed before he has had time to mention it, so the hint would come too
        // late.
        if (dancesAtOnce) world.PushIn(Find<PushableButton>("DanceButton"));
        world.Run(12f);
        Assert.Equal(!dancesAtOnce, said.Contains("CopyTheTiles"));
    }

    [Fact]
    public void PipIsGladWhenTheGuestCatchesTheBall()
    {
        var pip = Meet("Resort", "ThePip");
        Give(pip, "Playground/BouncyBall");
        world.RunUntil(() => said.Contains("CatchThis"));
        // The ball has left his hands when the inventory is empty; 0.4 seconds later it is caught
        // in flight.
        world.RunUntil(() => pip.InventoryController.CurrentInventory.Count == 0);
        world.Run(0.4f);
        // Effects from before may still be there, so the catch must add exactly one.
        int before = CountJoy();
        Rig.Hands[1].InteractionHandController.GrabGrabbable(Find<PickupableItem>("BouncyBall"));
        world.Step(5);
        Assert.Equal(before + 1, CountJoy());

        int CountJoy() => world.Scenes.FindAll<OneShotEffect>().Count(static e => e.Name == "Progress");
    }

    [Theory]
    [InlineData("Items/Apple", "RestIsYours")]
    [InlineData("Items/Duck", "HaveItBack")]
    public void PipGivesNothingBackThatTheGuestHasTakenOutOfHisHand(string thing, string line)
    {
        var pip = Meet("Resort", "ThePip");
        Give(pip, thing);
        world.Run(1.5f);
        // Takes the thing out of his hand without effects and without destroying it, as if the
        // guest had pulled it away.
        pip.InventoryController.GetCurrentContentsItems()[0].Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(10f);
        // He must have said something; otherwise the missing line below would prove nothing.
        Assert.NotEmpty(said);
        Assert.DoesNotContain(line, said);
    }

    [Fact]
    public void EmberAnswersWhoClicksAtHerFaceAndNotAtTheHatOverIt()
    {
        var ember = Meet("Geyser/AtTheLava", "TheEmber");
        // The point lies 0.15 above the host's position, on her face. Exactly one answer is
        // expected, not one for each thing the pointer meets.
        world.Click(ember.Transform.Position + (Vector3.Up * 0.15f));
        world.Run(1f);
        Assert.Single(said);
    }

    [Fact]
    public void ToastFeelsTheHandOfWhoTouchesHim()
    {
        var toast = Meet("Beach/AtTheSunbed", "TheToast");
        // Pointing is enough here; no button is pressed.
        world.PointAt(toast.Transform.Position, 110);
        world.Run(1f);
        Assert.Single(said);
    }

    [Fact]
    public void WhatMangoDoesntWantLiesAgainInItsCrate()
    {
        var mango = Meet("Beach/AtTheFruit", "TheMango");
        var apple = FindNearest("Apple", mango.Transform.Position);
        var place = apple.Transform.Position;
        world.Take(apple);
        world.PointAt(mango.Transform.Position, 110);
        // Letting go while pointing at him is what offers him the apple.
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.True(Vector3.Distance(apple.Transform.Position, place) < 0.05f);
    }

    [Theory]
    [InlineData("RipeBanana")]
    [InlineData("RipeOrange")]
    public void WhatTheGuestTookFromMangoLiesOnHisCounterWhenHeDoesntWantItAgain(string fruit)
    {
        var mango = Meet("Beach/AtTheFruit", "TheMango");
        var trade = Find<PickupableItem>(fruit);
        for (int i = 0; i < 2; i++)
        {
            world.Take(trade);
            world.PointAt(mango.Transform.Position, 110);
            world.HoldButton(false);
            world.Run(3f);
            // The first time he keeps the fruit, the second time he doesn't. The same piece is
            // taken back from him in between.
            Assert.Equal(i == 0, mango.InventoryController.GetCurrentContentsItems().Contains(trade.WorldItem));
        }
        // The height above the foot of the stand tells the counter from the ground.
        Assert.InRange(trade.Transform.Position.y - Find<Transform>("FruitStand").Position.y, 0.8f, 1.1f);
    }

    [Theory]
    [InlineData("Beach/Shell")]
    [InlineData("Items/Conch")]
    public void DuneHearsTheSeaInAnyShellAndGivesItBack(string shell)
    {
        var dune = Meet("Beach/InTheShade", "TheDune");
        Give(dune, shell);
        world.Run(12f);
        Assert.Contains("SeaIsIn", said);
        Assert.Empty(dune.InventoryController.CurrentInventory);
    }

    [Fact]
    public void AFullMugIsNotEmptyWhenSudsGivesItBack()
    {
        var suds = Meet("Resort/AtTheBuns", "TheSuds");
        var mug = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Items/Mug"), suds.InventoryController.InventoryLocation.Position);
        world.Step(5);
        var coffee = mug.GetPropertyItem<FluidContainerController>();
        // The mug has to start more than half full, or the limit at the end would say little.
        Assert.True(coffee.FluidFullPercent > 0.5f);
        suds.InventoryController.AddItemToInventory(mug);
        world.Run(8f);
        Assert.Contains("HolidayLeft", said);
        Assert.True(coffee.FluidFullPercent > 0.35f, $"{coffee.FluidFullPercent} left"); // some of it swings over the rim
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OfABowlOfFruitPipTakesABiteAndGivesAllBack(bool travelsMeanwhile)
    {
        var hands = Meet("Resort", "ThePip").InventoryController;
        var bowl = Find<PhysicsItem>("Bowl");
        hands.AddItemToInventory(bowl.WorldItem);
        world.Run(0.8f);
        if (travelsMeanwhile)
        {
            // He is left with the bowl in his hands and has to go on with it after the return.
            world.TravelTo("Beach");
            world.TravelTo("Resort");
        }
        world.Run(12f);
        Assert.True(hands.IsHoldingOut(bowl.WorldItem));
        var food = bowl.AllBelow<EdibleItem>();
        // Sorted by name, so the order in the bowl doesn't matter, but a missing or doubled piece
        // does.
        Assert.Equal(["Apple", "Apple", "Banana", "Orange"], food.Select(static f => f.WorldItem.Data.Name).Order());
        Assert.Single(food, static f => EdibleItem.IsBitten(f.WorldItem));
    }

    [Fact]
    public void ABananaThatPipTakesOutOfTheBowlLeavesTheRestWhereItLies()
    {
        var pip = Meet("Resort", "ThePip");
        var bowl = Find<PhysicsItem>("Bowl");
        // The bowl and all its load but the banana. Their places are noted before he reaches in.
        PhysicsItem[] rest = [bowl, .. bowl.FindLoad().Where(static i => i.Name != "Banana")];
        var before = Array.ConvertAll(rest, static i => i.Transform.Position);
        pip.InventoryController.AddItemToInventory(Find<PhysicsItem>("Banana").WorldItem);
        world.Run(1.5f);
        Assert.Equal("Banana", pip.InventoryController.CurrentInventory.Single().WorldItem.Name);
        // The index leads from each thing to its own earlier position; 0.03 is allowed for
        // settling.
        Assert.All(rest, (item, i) => Assert.InRange(Vector3.Distance(item.Transform.Position, before[i]), 0f, 0.03f));
    }

    /// <summary>
    /// The three times catch different moments of the same reaction, and each must lead to the same
    /// end.
    /// </summary>
    [Theory] // in his hand, before his eyes, held out
    [InlineData(1.2f)]
    [InlineData(2.5f)]
    [InlineData(8f)]
    public void ABowlThatAHostHasWhenTheGuestQuitsIsHeldOutTheNextDayWithAllItsFruit(float seconds)
    {
        var pip = Meet("Resort", "ThePip");
        pip.InventoryController.AddItemToInventory(Find<PhysicsItem>("Bowl").WorldItem);
        world.Run(seconds);
        SavedGame.Save(Slot);
        // The old world has to end before the next one opens, and what was found in it is of no
        // use afterwards.
        world.Dispose();

        world = SavedGame.Open("Resort", Slot, day: 1, seconds: 12f);
        var bowl = Find<PhysicsItem>("Bowl");
        Assert.True(Find<Bot>("ThePip").InventoryController.IsHoldingOut(bowl.WorldItem));
        Assert.Equal(4, bowl.AllBelow<EdibleItem>().Length);
    }

    [Theory] // where, who, what, and whether it stands there or lies on its side
    [InlineData("Resort", "ThePip", "Items/Mug", true)]
    [InlineData("Mountain/AtTheSnowBar", "TheSorbet", "Lookout/IceCone", false)]
    public void WhatNobodyTakesBackIsOnTheTableInTheEnd(string place, string name, string thing, bool stands)
    {
        var hands = Meet(place, name).InventoryController;
        // The host holds the item out without having been given it, so no conversation gets in the
        // way.
        var item = hands.SpawnPrefabAndEject(Assets.Load<WorldItem>(thing), new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
        world.Run(20f);
        Assert.True(hands.IsHoldingOut(item));
        // After 20 seconds he must still be holding it out, and after 32 he must have put it down.
        world.Run(12f);
        Assert.False(hands.IsHoldingOut(item));
        var head = Rig.Head.Transform.Position;
        // Together with the next line this means within reach: 0.4 to 1 below the head, and 0.3 to
        // 1.15 away across the ground.
        Assert.InRange(head.y - item.Transform.Position.y, 0.4f, 1f);
        Assert.InRange(MathUtils.SetY(item.Transform.Position - head, 0f).Length, 0.3f, 1.15f);
        // An upward share above 0.9 is a tilt of less than about 26 degrees, which counts as
        // standing.
        Assert.Equal(stands, item.Transform.Up.y > 0.9f);
        Assert.True(Vector3.Dot(item.Transform.Forward, head - item.Transform.Position) < 0f); // faces are at the back: he sees it
    }

    [Theory] // on a table, and at the guest's feet
    [InlineData("Resort/AtTheTable", "ThePip", "Items/Mug")]
    [InlineData("Stage/AtTheWardrobe", "TheCoral", "Wardrobe/TopHat")]
    public void TwoThingsThatNobodyTakesBackLieSideBySide(string zone, string name, string thing)
    {
        // The host is met in the scene as a whole, and only then does the guest go to the zone,
        // near whose table or floor the things must end up.
        var hands = Meet(zone.Split('/')[0], name).InventoryController;
        world.GoTo(zone);
        var items = new WorldItem[2];
        for (int i = 0; i < items.Length; i++)
            items[i] = hands.SpawnPrefabAndEject(Assets.Load<WorldItem>(thing), new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
        world.Run(32f);
        Assert.DoesNotContain(items, hands.IsHoldingOut);
        Assert.All(items, static i => Assert.True(i.Transform.Up.y > 0.99f));
        // Far enough apart not to be in one another, near enough to lie side by side.
        Assert.InRange(Vector3.Distance(items[0].Transform.Position, items[1].Transform.Position), 0.05f, 0.4f);
    }

    [Theory]
    [InlineData("Resort", "ThePip")]
    [InlineData("Stage", "TheCoral")]
    public void WhoGetsTwoThingsToWearAtOnceTakesAThirdOne(string place, string name)
    {
        var host = Meet(place, name);
        foreach (string what in (string[])["Wardrobe/PartyHat", "Wardrobe/SunGlasses", "Wardrobe/FalseMoustache"])
        {
            Give(host, what);
            // The next piece comes after 0.2 seconds, while he is still busy with the one before.
            world.Run(0.2f);
        }
        world.Run(2f);
        Assert.Empty(host.InventoryController.CurrentInventory);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoGetsAnotherHatLaysTheOldOneOnTheCounter(bool isLeftMeanwhile)
    {
        var tuft = Meet("Mountain/AtTheSnowShop", "TheTuft");
        var old = Find<PickupableItem>("Party");
        // The old hat lies on the counter now, so its height serves as the measure for later.
        float counter = old.Transform.Position.y;
        tuft.InventoryController.AddItemToInventory(old.WorldItem);
        world.Run(3f);
        Give(tuft, "Wardrobe/Crown");
        if (isLeftMeanwhile)
        {
            while (!tuft.InventoryController.IsHoldingOut(old.WorldItem)) world.Step();
            // He is left at the very moment he holds the old hat out, and must still lay it down
            // after the return.
            world.TravelTo("Resort");
            world.TravelTo("Mountain");
            world.GoTo("Mountain/AtTheSnowShop");
        }
        world.Run(6f);
        Assert.Equal("Crown", tuft.HatAttachPoint.FirstAttachedItem.WorldItem.Data.Name);
        Assert.False(tuft.InventoryController.IsHoldingOut(old.WorldItem));
        Assert.InRange(old.Transform.Position.y - counter, -0.01f, 0.01f);
        // The hat must be enabled again, or the guest couldn't pick it up.
        Assert.True(old.Enabled);
    }

    [Fact]
    public void WhoGetsAllHatsOfTheCounterFindsRoomThereForEachOldOne()
    {
        var tuft = Meet("Mountain/AtTheSnowShop", "TheTuft");
        // All three are looked up before the first changes hands. Each new hat displaces the one
        // before, so the counter has to take one after another.
        var hats = new[] { "Party", "Wreath", "Bobble" }.Select(static n => Find<PickupableItem>(n).WorldItem).ToArray();
        foreach (var hat in hats)
        {
            tuft.InventoryController.AddItemToInventory(hat);
            world.Run(8f);
        }
        Assert.DoesNotContain(hats, tuft.InventoryController.IsHoldingOut);
    }

    [Fact]
    public void TheNameplateForWhichTheCounterHasNoRoomLiesAtTheGuestsFeet()
    {
        var hands = Meet("VEROdirav", "TheGig").InventoryController;
        var given = new WorldItem[3];
        for (int i = 0; i < given.Length; i++)
        {
            given[i] = hands.SpawnPrefabAndEject(Assets.Load<WorldItem>("VEROdirav/Nameplate"), new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
            // After 30 seconds each nameplate has been put down before the next appears, so the
            // last one finds the counter taken.
            world.Run(30f);
        }
        Assert.DoesNotContain(given, hands.IsHoldingOut);
        // Measured from the guest's zone: within 1 of it means at the feet.
        Assert.InRange(Vector3.Distance(given[^1].Transform.Position, TeleportManager.Instance.CurrentZone.Position), 0f, 1f);
    }

    [Fact]
    public void WhoHasPhotographedIrisHearsWhatIsNext()
    {
        var iris = Meet("Square", "TheIris");
        // The event is raised directly; no camera is needed.
        WorldEventsManager.Instance.EventOccurredSingleItem(iris.WorldItem.Data, WorldEvents.TOOK_PICTURE_OF);
        world.Run(9f);
        Assert.Contains("BothOfUs", said);
    }

    [Fact]
    public void WhatComesBackHangsBesideWhatNobodyHasTakenYet()
    {
        var iris = Meet("Square", "TheIris");
        var location = Assets.Load<UniqueObjectData>("Goals/BeforePlayer");
        var place = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location).Transform.Position;
        SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Photos/CameraPicture"), place).Rigidbody.IsKinematic = true; // since yesterday
        // First two photos come back together, then one more. With the one that already hangs
        // there that makes four.
        foreach (int number in new[] { 2, 1 })
        {
            for (int i = 0; i < number; i++) Give(iris, "Photos/CameraPicture");
            world.Run(1f);
            iris.InventoryController.EjectInventory(new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoverToLocation, location = location });
            world.Run(6f);
        }
        var photos = world.Scenes.FindAll<PickupableItem>().Where(static i => i.WorldItem.Data?.Name == "CameraPicture").Select(static i => i.Transform.Position).Where(p => Vector3.Distance(p, place) < 1f).ToArray();
        Assert.Equal(4, photos.Length);
        // Each photo is compared with the others: at least 0.15 apart, so that none covers
        // another, and at most 0.6, so that they stay one group.
        Assert.All(photos, p => Assert.All(photos.Except([p]), other => Assert.InRange(Vector3.Distance(p, other), 0.15f, 0.6f)));
    }

    [Theory] // where, who, what is done, and what he names then
    [InlineData("DiveSite/AtTheCapstan", "TheFinn", "BoatHauledUp", "BallsAtTargets")]
    [InlineData("DiveSite/OnTheSeaBed", "FinnBelow", "PearlFound", "BlowAtPuffer")]
    public void WhoHasDoneWhatAHostAskedForHearsWhatIsNext(string place, string name, string done, string next)
    {
        Meet(place, name);
        Complete(done);
        // Nothing is handed over or clicked: the completed goal alone has to make the host speak.
        world.Run(6f);
        Assert.Contains(next, said);
    }

    [Fact]
    public void SudsAlsoWashesWhatHeGetsWhileHeSpeaks()
    {
        var suds = Meet("Galley", "TheSuds");
        Give(suds, "Items/Plate");
        // The plate is still being dealt with when the duck arrives. Both need their own line, and
        // neither may stay with him.
        world.Run(1.5f);
        Give(suds, "Items/Duck");
        world.Run(9f);
        Assert.Equal((true, true), (said.Contains("AsNew"), said.Contains("NotADish")));
        Assert.Empty(suds.InventoryController.CurrentInventory);
    }

    [Theory]
    [InlineData("Plate")]
    [InlineData("Tumbler")]
    public void SudsGivesBackAsManyAsHeGot(string dish)
    {
        var suds = Meet("Galley", "TheSuds");
        Give(suds, $"Items/{dish}");
        Give(suds, $"Items/{dish}");
        // Counted after both were given, so the number must stay the same from here on. While he
        // washes, a dish may be swapped but never missing or there twice, even for one frame.
        int count = CountAll(dish);
        for (int i = 0; i < TestWorld.FramesIn(16f); i++)
        {
            world.Step();
            Assert.Equal(count, CountAll(dish)); // a guest may quit in any frame
        }
        Assert.Empty(suds.InventoryController.CurrentInventory);
        // Both dishes are held out at the same time.
        Assert.Equal(2, world.Scenes.FindAll<WorldItem>().Count(i => i.Name == dish && suds.InventoryController.IsHoldingOut(i)));
    }

    [Theory]
    [InlineData("Plate")]
    [InlineData("Tumbler")]
    public void WhoTakesTheirDishBackWhileSudsWashesItGetsNoSecondOne(string dish)
    {
        var suds = Meet("Galley", "TheSuds");
        Give(suds, $"Items/{dish}");
        // This count already includes the dish just given, so it must be the same at the end.
        int count = CountAll(dish);
        world.Run(0.8f);
        var item = suds.InventoryController.CurrentInventory.Single().WorldItem;
        // The hand takes hold first and then the dish comes off the host, so it is never without
        // an owner.
        Rig.Hands[1].InteractionHandController.GrabGrabbable(item.Get<PickupableItem>());
        item.Get<AttachItem>().PullOff();
        world.Run(4f);
        Assert.True(item.Get<PickupableItem>().IsCurrInHand);
        Assert.Equal(count, CountAll(dish));
    }

    [Theory]
    [InlineData("Plate")]
    [InlineData("Tumbler")]
    public void WhoQuitsWhileSudsWashesUpGetsTheDishTheNextDay(string dish)
    {
        var suds = Meet("Galley", "TheSuds");
        // Counted before the dish is given, hence one more the next day.
        int count = CountAll(dish);
        Give(suds, $"Items/{dish}");
        world.Run(1.6f);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open("Galley", Slot, day: 1, seconds: 12f);
        Assert.Equal(count + 1, CountAll(dish));
        Assert.Empty(Find<Bot>("TheSuds").InventoryController.CurrentInventory);
    }

    /// <summary>The galley sleeps meanwhile, and he with it.</summary>
    [Theory]
    [InlineData("Plate")]
    [InlineData("Tumbler")]
    public void WhoLeavesWhileSudsWashesUpGetsTheDishOnReturn(string dish)
    {
        var suds = Meet("Galley", "TheSuds");
        for (int i = 1; i <= 2; i++)
        {
            Give(suds, $"Items/{dish}");
            world.Run(0.8f);
            world.GoTo("Stage/AtTheWardrobe");
            world.Run(2f);
            world.GoTo("Galley/AtTheBoard");
            world.Run(2f);
            // The first dish is still held out in the second round, so the number grows from 1 to
            // 2.
            Assert.Equal(i, world.Scenes.FindAll<WorldItem>().Count(suds.InventoryController.IsHoldingOut));
        }
    }

    [Theory]
    [InlineData("AtTheWardrobe", "TheCoral")]
    [InlineData("OnTheStage", "TheBolt")]
    [InlineData("OnTheStage", "TheFizz")]
    public void WhoQuitsBeforeAHostGivesSomethingBackCanTakeItTheNextDay(string zone, string name)
    {
        var host = Meet("Stage", name);
        world.GoTo($"Stage/{zone}");
        world.Run(3.5f);
        Give(host, "Items/Conch");
        world.Run(1f);
        // The kind is noted now, because the item itself goes with the old world.
        var kind = Assert.Single(host.InventoryController.CurrentInventory).WorldItem.Data;
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open("Stage", Slot, day: 1, seconds: 1f);
        world.GoTo($"Stage/{zone}");
        world.Run(8f);
        // Either the bare conch or a present with one inside counts, but there must be exactly
        // one.
        var conch = world.Scenes.FindAll<PickupableItem>().Single(i => i.Name == "Conch" || GiftBoxController.HasMatchingGiftItem(i.WorldItem, kind)); // Coral wraps it
        world.Take(conch);
        Assert.Same(conch, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    /// <summary>So the next play tidies up what nobody took of the last one, though the guest didn't come by for a day.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatAHostLetHoverHangsThereTheNextDayAndIsStillHis(bool quitsElsewhere)
    {
        var location = Assets.Load<UniqueObjectData>("Stage/BeforeTheGuest");
        var gull = Meet("Stage", "TheFizz");
        gull.InventoryController.SpawnPrefabAndEject(
            Assets.Load<WorldItem>("Items/Banana"), new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoverToLocation, location = location });
        world.Run(5f);
        if (quitsElsewhere) world.TravelTo("Beach");
        // The first reopening leads to the resort, so the stage's state has to pass through a save
        // made while the guest was elsewhere.
        foreach (string group in new[] { "Resort", "Stage" })
        {
            SavedGame.Save(Slot);
            world.Dispose();
            // The world runs for only 0.1 seconds, so the banana is still seen hanging before the
            // host goes on.
            world = SavedGame.Open(group, Slot, day: 1, seconds: 0.1f);
        }
        var place = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location).Transform.Position;
        var banana = world.FindAt<PickupableItem>("Stage").Single(i => Vector3.Distance(i.Transform.Position, place) < 0.01f);
        world.Run(6f);
        // The next play has cleared it away: the object turns false once it is destroyed.
        Assert.False(banana);
    }

    /// <summary>On its way to the hand, or already there: hosts go on with it the next day.</summary>
    [Theory]
    [InlineData("Beach/AtTheWater", "TheDune", "Beach/Disk", 0.25f)]
    [InlineData("Geyser", "TheEmber", "LilyPond/Gem", 1.1f)]
    [InlineData("Square", "TheIris", "Photos/CameraPicture", 0.25f)]
    [InlineData("Forest", "TheFern", "Photos/CameraPicture", 1.1f)] // her owl's
    [InlineData("Beach/AtTheFruit", "TheMango", "Items/Juice", 4f)] // which he has emptied by then
    [InlineData("Forest/InTheGarden", "TheClover", "Forest/WateringCan", 1.1f)]
    [InlineData("Mountain/AtTheSnowBar", "TheSorbet", "Lookout/IceCone", 1.1f)]
    [InlineData("Hiking/OnTheTrail", "TheHeath", "Photos/CameraPicture", 0.25f)]
    public void WhoQuitsWhileAHostHasSomethingGetsItBackTheNextDay(string place, string name, string thing, float seconds)
    {
        // The kind is the last part of the path, so "Photos/CameraPicture" is counted as
        // "CameraPicture".
        string kind = thing.Split('/')[^1];
        var host = Meet(place, name);
        // Counted before the thing is given. One more the next day means that it was neither lost
        // nor doubled by the save.
        int count = CountAll(kind);
        Give(host, thing);
        world.Run(seconds);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open(place, Slot, day: 1, seconds: 12f);
        Assert.Equal(count + 1, CountAll(kind));
        Assert.Empty(Find<Bot>(name).InventoryController.CurrentInventory);
    }

    /// <summary>Hosts begin anew there, and go on with what they have.</summary>
    [Theory]
    [InlineData("Beach/AtTheWater", "TheDune", "Beach/Shell", 0.25f, "SeaIsIn")]
    [InlineData("Beach/AtTheWater", "TheDune", "Items/Conch", 1.1f, "SeaIsIn")]
    [InlineData("Beach/AtTheFruit", "TheMango", "Items/Juice", 0.25f, "WorthTwo")]
    [InlineData("Beach/AtTheFruit", "TheMango", "Items/Juice", 4f, "BringOne")]
    [InlineData("Geyser", "TheEmber", "Lookout/Snowball", 1.1f, "NoStoneYet")]
    [InlineData("Mountain/AtTheSnowShop", "TheTuft", "Wardrobe/PartyHat", 0.25f, "TuftThanks")]
    [InlineData("Resort", "ThePip", "Items/Apple", 1.1f, "RestIsYours")]
    public void WhoTravelsWhileAHostHasSomethingGetsItBackOnReturn(string place, string name, string thing, float seconds, string line)
    {
        var host = Meet(place, name);
        Give(host, thing);
        world.Run(seconds);
        // Noted before leaving, so that the guest comes back to the very same zone.
        var (group, zone) = (MultiSceneController.Instance.CurrentSceneGroup.Name, TeleportManager.Instance.CurrentZoneData);
        world.TravelTo(group == "Resort" ? "Beach" : "Resort");
        // What was said before the journey doesn't count: the line must come once after the
        // return.
        said.Clear();
        world.TravelTo(group, zone);
        world.Run(10f);
        Assert.Single(said, line);
        // No save is loaded here, so the host met at the beginning is still the one to ask.
        Assert.Empty(host.InventoryController.CurrentInventory);
    }

    [Fact]
    public void WhatAHostCarriesToATableIsThereForWhoQuitsMeanwhile()
    {
        var coral = Meet("Stage", "TheCoral");
        var photo = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Photos/CameraPicture"), coral.InventoryController.InventoryLocation.Position);
        var table = Assets.Load<UniqueObjectData>("Stage/LeftOnTheTable");
        coral.InventoryController.EjectItem(photo, new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.TweenToLocation, location = table });
        // After 0.3 seconds the photo is still on its way, and that is when the guest quits.
        world.Run(0.3f);
        SavedGame.Save(Slot);
        world.Dispose();

        world = SavedGame.Open("Stage", Slot, day: 1, seconds: 2f);
        var place = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(table).Transform.Position;
        var there = FindNearest("CameraPicture", place);
        Assert.InRange(Vector3.Distance(there.Transform.Position, place), 0f, 0.3f);
        // Being near the table isn't enough: the photo mustn't have been left hanging where the
        // save caught it.
        Assert.False(there.Rigidbody.HangsInAir);
    }

    [Fact]
    public void TheModelHidesAndIsBackOnHisPlinth()
    {
        var slate = Meet("Studio", "TheSlate");
        // His place before the fright, against which both hiding and coming back are measured.
        var pose = slate.Transform.Position;
        slate.ForceBasicHitReaction();
        world.Run(1.3f);
        Assert.True(Vector3.Distance(pose, slate.Transform.Position) > 0.8f);
        world.Run(8f);
        Assert.Contains("JustTheWind", said);
        Assert.True(Vector3.Distance(pose, slate.Transform.Position) < 0.02f);
    }

    [Fact]
    public void BoltPassesGiftsOn()
    {
        var bolt = Meet("Stage", "TheBolt");
        world.GoTo("Stage/OnTheStage");
        // Time for him to settle after the guest has come to the stage, before he is given the
        // apple.
        world.Run(3.5f);
        Give(bolt, "Items/Apple");
        world.Run(12f);
        Assert.Contains("IPassThemOn", said);
        Assert.Empty(bolt.InventoryController.CurrentInventory);
    }

    [Fact]
    public void APushIsAsStrongOnEveryDisplay()
    {
        // This test opens no part of the resort. It sets up the layers, the storage, a temperature
        // area and a single bot by itself, so nothing else can touch the apple.
        LayerSettings.Apply(Physics.Layers);
        Assets.Load<SceneObject>("Core/Storage").Copy();
        world.Make<TemperatureSceneArea>();
        var bot = Assets.Load<Bot>("Hosts/Bot").Copy();
        bot.SetUseReplicaOptimization(false);
        // The same push at 60 and at 144 frames a second; the top speeds may differ by 0.5.
        Assert.Equal(Push(rate: 60f), Push(rate: 144f), 0.5f);

        float Push(float rate)
        {
            world.DisplayRate = rate;
            var apple = Assets.Load<PickupableItem>("Items/Apple").Copy();
            world.Step(5);
            bot.InventoryController.EjectItem(apple.WorldItem, new EjectionMethodInfo());
            float fastest = 0f;
            // Twenty frames are about 0.33 seconds at 60 but only 0.14 at 144. So the highest
            // speed is compared and not the last one, which depends on how long the apple has been
            // flying.
            for (int i = 0; i < 20; i++)
            {
                world.Step();
                fastest = MathF.Max(fastest, apple.Rigidbody.Velocity.Length);
            }
            return fastest;
        }
    }
}
