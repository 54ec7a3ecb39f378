/*
 * Checks that what a guest destroys, eats, throws away or carries off is there again on coming
 * back, and that nothing comes twice. Most tests loop over days: a pass opens a world on the
 * shared slot, checks what the pass before left, takes things away and saves, so the later days
 * judge what was saved. Within a day, going elsewhere and returning lets a thing be replaced.
 * Positions and counts that must outlive a day stand outside the loop, since objects end with
 * their world. Items counts by kind; Origin follows a thing that is made anew.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Common;

public sealed class NeverGoneTests
{
    /// <summary>
    /// Shared by all tests here that save. xUnit runs the tests of one class one after another, so
    /// they do not overwrite each other's save; a class that may run beside this one needs another
    /// number, as LoadedTrayTests has 4.
    /// </summary>
    private const int Slot = 5;

    /// <summary>The candy maker grinds whatever it gets, also the only shaker of the resort.</summary>
    [Fact]
    public void WhoComesByAgainFindsWhatAPlayNeeds()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo("Galley/AtTheBar"); // the second day begins without any
            world.Run(1f);
            // On day 0 this only states the start. On day 1 the shaker was ground just before the
            // save and nobody went to the bar in between, so the one counted here was made anew.
            Assert.Equal((1, 1), (Items("Shaker").Length, Items("ShakerLid").Length));
            world.GoTo("Resort/AtTheTable");
            world.Run(1f);
            // The harmonica that was ground on day 0 is first looked for here on day 1. The counts
            // are exact, so a second shaker or lid made at the table would fail, too.
            Assert.Equal((1, 1, 1), (Items("Shaker").Length, Items("ShakerLid").Length, Items("Harmonica").Length));

            Grind("ShakerLid");
            Grind("Harmonica");
            world.GoTo("Galley/AtTheBar");
            world.Run(1f);
            Assert.Equal((1, 1), (Items("Shaker").Length, Items("ShakerLid").Length));

            Grind("Shaker");
            SavedGame.Save(Slot);

            // Brings the one thing of this kind to the candy maker and waits until it is gone. It
            // is freed from whatever it hangs on and moved below the machine's scene root before
            // it is placed 0.5 above the machine. Single throws when there is none or more than
            // one, so the calls rely on the counts checked above.
            void Grind(string tool)
            {
                world.GoTo("Galley/AtTheSweets");
                var machine = Find<CandyMakingBlender>("CandyMaker");
                var thing = Items(tool).Single();
                thing.Get<AttachItem>()?.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                thing.Transform.SetParent(machine.GetTransientSceneRoot());
                thing.Rigidbody.SetPose(machine.Transform.ToWorldPoint(new(0f, 0.5f, 0.05f)), Quaternion.Identity);
                world.RunUntil(() => Items(tool).Length == 0);
            }
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Theory]
    [InlineData("DiveSite", "Boatyard/AtTheCube", "PuzzleCube")]
    [InlineData("DiveSite", "Boatyard/OnTheBoat", "NavChip")]
    [InlineData("Resort", "GuestRoom/AtMyDesk", "ScreenFuse")]
    [InlineData("Resort", "Resort/AtTheStove", "PotLid")]
    [InlineData("Hiking", "Hiking/AtTheGate", "FloppyDisk")]
    public void WhatHungInAPlaceOfItsOwnHangsThereAgain(string scene, string place, string kind)
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(scene, Slot, day, 1f);
            world.GoTo(place); // the second day begins with it lying beside
            world.Run(1f);
            // Twice, so that a replacement is itself replaced once it is gone. On day 1 the first
            // round destroys the one that was left lying beside, and again the new one has to
            // hang.
            for (int visit = 0; visit < 2; visit++)
            {
                EngineObject.DestroyNow(Items(kind).Single().SceneObject);
                LeaveAndReturn();
                Assert.True(Items(kind).Single().Get<AttachItem>().HasParent);
            }

            var taken = Items(kind).Single();
            taken.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            LeaveAndReturn();
            // Detached but still there, it must be left alone: the same object is the only one of
            // its kind, with no second one hung up in its place.
            Assert.Equal(taken, Items(kind).Single());
            SavedGame.Save(Slot);

            void LeaveAndReturn()
            {
                world.TravelTo("Forest");
                world.TravelTo(scene, Assets.Load<TeleportZoneData>(place));
                world.Run(1f);
            }
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Theory] // one of several, each in a place of its own
    [InlineData("Square/AtTheKiosk", "Airmail", 0)]
    [InlineData("GamesGarden/AtTheBeams", "Prism2", 1)]
    public void EachLiesAgainWhereItWas(string place, string name, int dayOfLoss)
    {
        var (where, number) = (default(Vector3), 0);
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo(place);
            world.Run(1f);
            var thing = Find<PickupableItem>(name);
            string kind = thing.WorldItem.Data.Name;
            // Taken on day 0 only, while all are in place, and compared on all three days. With a
            // loss on day 0, day 1 shows the return and day 2 that no further one comes; with a
            // loss on day 1, an untouched save comes first.
            if (day == 0) (where, number) = (thing.Transform.Position, Items(kind).Length);
            Assert.Equal(number, Items(kind).Length);
            Assert.InRange(Vector3.Distance(thing.Transform.Position, where), 0f, 0.1f);
            if (day == dayOfLoss)
            {
                EngineObject.DestroyNow(thing.SceneObject);
                world.GoTo("Resort/AtTheTable");
                world.Run(1f);
                // One fewer while the guest is elsewhere: the replacement is due on coming back,
                // not at once.
                Assert.Equal(number - 1, Items(kind).Length);
            }
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Fact]
    public void TheBellsStrikerHangsAtItsPostAgain()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo("Playground/AtTheChimes");
        world.Run(1f);
        var place = Find<PickupableItem>("BellStriker").Transform.Position;
        EngineObject.DestroyNow(Find<PickupableItem>("BellStriker").SceneObject);
        world.GoTo("Resort/AtTheTable");
        world.GoTo("Playground/AtTheChimes");
        world.Run(2f);
        // After two seconds a striker that was only put there and fell would be farther off than
        // 0.01, so this also shows that it hangs.
        Assert.InRange(Vector3.Distance(Find<PickupableItem>("BellStriker").Transform.Position, place), 0f, 0.01f);
    }

    [Fact]
    public void ToysThatWereThrownFarAwayLieThereAgain()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Forest", Slot, day, 1f);
            world.GoTo("Forest/InTheMushroomRing");
            world.Run(1f);
            Assert.Equal(4, Items("BouncyBall").Length);
            var ring = TeleportManager.Instance.CurrentZone.Position;
            Assert.All(Items("BouncyBall"), b => Assert.InRange(Vector3.Distance(b.Transform.Position, ring), 0f, 2f));

            foreach (var ball in Items("BouncyBall"))
            {
                TrackedPlayer.Hold(ball);
                ball.LeaveHand();
                ball.Rigidbody.SetPose(ball.Transform.Position + (1.5f * Vector3.Up), Quaternion.Identity);
                // About 15.7 per second in all. With common gravity and no drag a ball is back at
                // its starting height after some 1.4 seconds and then 20 away, ten times the 2
                // within which the balls are looked for.
                ball.Rigidbody.Velocity = new(0f, 7f, 14f);
            }
            world.Run(4f);
            world.TravelTo("Overlook");
            if (day == 0) world.TravelTo("Forest"); // or else nobody comes by until the next day
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Theory] // saved in flight, or once it lies out of reach
    [InlineData("Hiking/OnTheTrail", "Hiking/TrailNorth", "Pebble2", 3f, -1f, 4f, 6f)] // farther down, the trail's own rule brings it back
    [InlineData("Forest/InTheMushroomRing", null, "Train", 1f, 0f, 5f, 9f)]
    [InlineData("Beach/AtTheShells", null, "Mallet", 3f, 0f, 5f, 9f)]
    public void WhatWasThrownAwayBeforeASaveIsInReachTheNextDay(string place, string way, string name, float seconds, float right, float up, float ahead)
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(place, Slot, day, 1f);
            if (day == 0 && way is not null) TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(way), instant: false);
            world.Run(2f);
            var zone = TeleportManager.Instance.CurrentZone;
            var thing = World.Current.Scenes.FindAll<PickupableItem>().Single(i => i.Name == name && i.SceneObject.ActiveInHierarchy);
            Assert.InRange(Vector3.Distance(thing.Transform.Position, zone.Position), 0f, 1.8f);

            Throw(thing, new(right, up, ahead));
            world.Run(seconds);
            // Makes sure that the throw worked before it is saved. The train, for one, flies about
            // 9 ahead in its single second and so is well beyond 3; without this the next day's
            // check could pass with a thing that had stayed near.
            Assert.InRange(Vector3.Distance(thing.Transform.Position, zone.Position), 3f, 100f);
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>It waits in the air, and then flies on, far down the hill.</summary>
    [Theory] // seconds that it flies before; the latter two were brought to another place, while this one still slept
    [InlineData(0.7f)]
    [InlineData(0.9f)]
    [InlineData(0.7f, 60f)]
    public void WhoLeavesWhileAThingFliesFindsItInReach(float seconds, float displayRate = 90f)
    {
        using var world = SavedGame.Open("Hiking/OnTheTrail", Slot, 0, 1f);
        world.DisplayRate = displayRate;
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Hiking/TrailNorth"), instant: false);
        world.Run(2f);
        var zone = TeleportManager.Instance.CurrentZone;
        var pebble = Find<PickupableItem>("Pebble3");
        // At 10 per second sideways it is about 7 away after 0.7 seconds and 9 after 0.9, and
        // still in the air as the scene is left.
        Throw(pebble, new(-10f, 5f, 0f));
        world.Run(seconds);
        world.TravelTo("Forest");
        world.TravelTo("Hiking", zone.TeleportZoneData);
        world.Run(10f);
        Assert.InRange(Vector3.Distance(pebble.Transform.Position, zone.Position), 0f, 2f);
    }

    [Fact]
    public void WhoLeavesWhileAStoneFliesDoesNotLoseIt()
    {
        using var world = SavedGame.Open("Resort", Slot, 0, 1f);
        world.GoTo("LilyPond/AtTheLilies");
        var stone = Find<PickupableItem>("Stone1");
        // At 7 upwards the top comes after about 0.7 seconds, so the scene is left with the stone
        // high in the air. Its survival is what counts here, not where it lies.
        Throw(stone, new(7f, 7f, 0f));
        world.Run(0.7f);
        world.TravelTo("Forest");
        Assert.True(stone);
    }

    [Fact] // also while a hand only reaches for it, and for who comes by again
    public void WhatComesBackOntoASlopeStaysThere()
    {
        var place = default(Vector3);
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Forest", Slot, day, 1f);
            world.GoTo("Forest/AtTheTargets");
            var orange = FindNearest("Orange", day == 0 ? null : place);
            if (day == 0)
            {
                ItemRetrievalManager.Instance.TryRetrieveItem(orange, ignoreItemInPlayspaceCheck: true);
                place = orange.Transform.Position;
                Assert.InRange(Vector3.Distance(place, TeleportManager.Instance.CurrentZone.Position), 0f, 1f);
            }
            world.Run(1f);
            // Lifted by 0.1 and let drop, it has to come to rest on the slope, and after the way
            // to the glade and back it still must lie within 0.01 of its place.
            orange.Rigidbody.MoveTo(place + (0.1f * Vector3.Up));
            world.Run(3f);
            world.GoTo("Forest/InTheGlade");
            world.Run(1f);
            world.GoTo("Forest/AtTheTargets");
            world.Run(3f);
            Assert.InRange(Vector3.Distance(orange.Transform.Position, place), 0f, 0.01f);
            // Saved before the push, so that day 1 begins with the orange at its place.
            SavedGame.Save(Slot);

            orange.Rigidbody.AddForce(0.3f * Vector3.Right, ForceKind.VelocityChange);
            world.Run(3f);
            // The counterpart: the orange stays by itself but must not be fixed there, so a gentle
            // push of 0.3 per second has to move it by at least 0.1.
            Assert.InRange(Vector3.Distance(orange.Transform.Position, place), 0.1f, 100f);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>
    /// Passes the thing through the hand, then starts it 1.5 above the current zone's position,
    /// wherever it lay before. So the guest must already be in the zone to throw from. The velocity
    /// is set after the pose, and no time passes in here: the flight happens in the caller's next
    /// Run.
    /// </summary>
    private static void Throw(PickupableItem thing, Vector3 velocity)
    {
        TrackedPlayer.Hold(thing);
        thing.LeaveHand();
        thing.Rigidbody.SetPose(TeleportManager.Instance.CurrentZone.Position + (1.5f * Vector3.Up), Quaternion.Identity);
        thing.Rigidbody.Velocity = velocity;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // in hand at the end of the day
    public void WhatWasTakenAlongIsThereTheNextDay(bool isHeld)
    {
        var place = Vector3.Zero;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(day == 0 ? "Forest/InTheMushroomRing" : "Forest/AtTheTargets", Slot, day, 1f);
            var ball = Find<PickupableItem>("Ball1");
            if (day == 0)
            {
                // This earlier save has the ball in its first place. The save at the end of the
                // day must win over it, or the ball would be back there.
                SavedGame.SaveInPause(Slot); // before it is taken
                TrackedPlayer.Hold(ball);
                if (isHeld) world.GoTo("Forest/AtTheTargets");
                else
                {
                    ball.Transform.Position += new Vector3(0f, 0f, 7f);
                    ball.LeaveHand();
                    world.Run(2f);
                }
                place = ball.Transform.Position;
                SavedGame.Save(Slot);
            }
            else
            {
                world.Run(5f);
                Assert.InRange(Vector3.Distance(ball.Transform.Position, place), 0f, 1f);
            }
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Theory] // all are gone at once
    [InlineData("Geyser", "Geyser/AtTheWaterfall", "Duck")] // some lie between the places that are remembered
    [InlineData("Resort", "Market/AtTheScales", "Shell")] // a crate fills itself
    [InlineData("DiveSite", "DiveSite/InTheWhale", "CrankHandle")] // the whale has them anew each day
    [InlineData("Resort", "Kitchenette/InMyKitchen", "MilkCube")] // the coffee maker uses it up
    [InlineData("Resort", "Galley/AtTheBoard", "Waffle")] // they are made of other things as the place is built
    public void WhoComesByAgainFindsAsManyAsBefore(string scene, string place, string kind)
    {
        int number = 0;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(scene, Slot, day, 1f);
            world.GoTo(place);
            world.Run(1f);
            // Counted on day 0 only, in the untouched place; day 1 is compared with that, not with
            // itself.
            if (day == 0) number = Items(kind).Length;
            for (int visit = 0; visit < 2; visit++)
            {
                // Checked before the destroying: the first round of day 0 is trivial, the second
                // judges the first refill, and the first of day 1 judges the one that was saved.
                Assert.Equal(number, Items(kind).Length);
                foreach (var thing in Items(kind)) EngineObject.DestroyNow(thing.SceneObject);
                world.TravelTo("Overlook");
                world.TravelTo(scene, Assets.Load<TeleportZoneData>(place));
                world.Run(1f);
            }
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Theory]
    [InlineData("Galley/AtTheBar", "Galley/AtTheSweets", "Jelly", 0.02f)]
    [InlineData("Resort/AtTheTable", "Resort/AtTheStove", "Orange", 0.1f)] // in the bowl, and the fridge has others in stock
    [InlineData("Resort/AtTheTable", "Resort/AtTheStove", "Sandwich", 0.02f)] // put together where it lies, on a plate
    [InlineData("Resort/AtTheTable", "Resort/AtTheStove", "Sandwich", 0.02f, "Overlook")] // the terrace sleeps while its scene opens
    [InlineData("GuestRoom/InMyRoom", "GuestRoom/AtMyDesk", "Banana", 0.02f)] // and a painter
    [InlineData("Galley/AtTheBar", "Galley/AtTheSweets", "Tumbler", 0.02f)] // another one stands below the tap beside it
    public void WhatWasEatenIsOnTheTableAgainForWhoWasAway(string place, string beside, string food, float apart, string start = "Resort")
    {
        using var world = new TestWorld();
        Resort.Open(start);
        if (start != "Resort") world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Square/AtTheKiosk"));
        world.GoTo(place);
        world.Run(1f);
        var eaten = Items(food).MinBy(static i => Vector3.Distance(i.Transform.Position, Rig.Head.Transform.Position));
        // Read before the thing is destroyed, and from then on the only way to tell this one's
        // spot from those of others of its kind.
        var table = eaten.Transform.Position;
        EngineObject.DestroyNow(eaten.SceneObject);
        // The steps in order: the zone beside it is too near to count as away, so going there and
        // back brings nothing; the kiosk is far enough, but nothing is made yet while the guest is
        // there; only the return from it finds the food again.
        foreach (var (next, isThere) in new[] { (beside, false), (place, false), ("Square/AtTheKiosk", false), (place, true) })
        {
            world.GoTo(next);
            world.Run(1f);
            Assert.Equal(isThere, Items(food).Any(i => Vector3.Distance(i.Transform.Position, table) < apart));
        }
    }

    [Fact]
    public void WhatLiesInItsPlaceOfAnOlderGameComesNoSecondTime()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo("Galley/AtTheBar");
            world.Run(1f);
            // Day 1 must still count three, not more: those lying there are taken for the ones
            // that belong there, though their origin was cleared before the save.
            Assert.Equal(3, Items("Waffle").Length);
            foreach (var waffle in Items("Waffle")) Origin.Set(waffle.WorldItem, null); // it knew none of what is made as the place is built
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Fact] // the row in which it stands comes anew each day
    public void ALollyThatWasUnwrappedWhereItStandsHasOnePaperTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("GuestRoom", Slot, day, 1f);
            // On day 1 one paper lies loose and three belong to the other lollies, which makes
            // four. If the unwrapped lolly came wrapped anew, there would be five.
            Assert.Equal((4, 4), (Items("Lollipop").Length, Items("LollyWrapper").Length));
            var paper = Items("Lollipop").Single(static l => l.Enabled).AllBelow<WorldItem>().SingleOrDefault(static i => i.Data.Name == "LollyWrapper");
            Assert.Equal(day == 0, paper is not null);
            paper?.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            world.Run(0.5f);
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Fact] // made of a thicker thing, which reaches into the counter
    public void AWaffleStandsAgainWhereItStood()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo("Galley/AtTheBar");
        world.Run(1f);
        var eaten = Items("Waffle").MinBy(static i => Vector3.Distance(i.Transform.Position, Rig.Head.Transform.Position));
        var place = eaten.Transform.Position;
        EngineObject.DestroyNow(eaten.SceneObject);
        world.GoTo("Square/AtTheKiosk");
        world.Run(1f);
        world.GoTo("Galley/AtTheBar");
        world.Run(1f);
        // The limit is tight, 0.005: a waffle that was pushed out of the counter while it was
        // being made would end up farther off.
        Assert.Contains(Items("Waffle"), i => Vector3.Distance(i.Transform.Position, place) < 0.005f);
    }

    [Fact]
    public void ForACoreThatStaysWhereItWasLeftAWholeAppleComesBack()
    {
        const string table = "Resort/AtTheTable";
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo(table);
            world.Run(1f);
            // The counts at the start are (2, 0), (2, 1) and (2, 2): on each day one apple is
            // eaten and leaves a core, and a whole one is back by the next day.
            Assert.Equal((2, day), Count());
            var food = Whole().First().WorldItem.GetPropertyItem<EdibleItem>();
            while (!food.IsFullyConsumed) food.TakeBite(null);
            world.GoTo("Resort/AtTheStove");
            world.GoTo(table);
            world.Run(1f);
            // The stove is too near to count as away, so one whole apple is still missing: (1, 1)
            // on day 0.
            Assert.Equal((1, day + 1), Count());
            if (day == 1)
            {
                world.GoTo("Square/AtTheKiosk");
                world.GoTo(table);
                world.Run(1f);
                // After the kiosk the second whole apple is back on the same day, (2, 2). Day 2
                // begins with the same numbers, so loading does not add another.
                Assert.Equal((2, day + 1), Count());
            }
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);

        // Looks within 2 of the current zone, so it means the table's apples only while the guest
        // stands there.
        static IEnumerable<PickupableItem> Apples() => Items("Apple").Where(static i => Vector3.Distance(i.Transform.Position, TeleportManager.Instance.CurrentZone.Position) < 2f);
        static IEnumerable<PickupableItem> Whole() => Apples().Where(static i => !i.WorldItem.IsLeftover);
        static (int Whole, int Cores) Count() => (Whole().Count(), Apples().Count() - Whole().Count());
    }

    [Fact]
    public void AnAppleComesBackBesideItsCore()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo("Studio/AtTheEasel");
        world.Run(1f);
        // This same object becomes the core once it is eaten, so it marks both the place and the
        // thing to leave out below.
        var core = Items("Apple").MinBy(static i => Vector3.Distance(i.Transform.Position, Rig.Head.Transform.Position));
        float table = core.Transform.Position.y;
        var food = core.WorldItem.GetPropertyItem<EdibleItem>();
        while (!food.IsFullyConsumed) food.TakeBite(null);
        world.GoTo("Square/AtTheKiosk");
        world.Run(1f);
        world.GoTo("Studio/AtTheEasel");
        world.Run(1f);
        var whole = Items("Apple").Except([core]).MinBy(i => Vector3.Distance(i.Transform.Position, core.Transform.Position));
        // At least 0.08 apart, so that the new apple does not stick in the core, and at most 0.4,
        // so that it is still beside it. The height within 0.05 then rules out the floor.
        Assert.InRange(Vector3.Distance(whole.Transform.Position, core.Transform.Position), 0.08f, 0.4f);
        Assert.InRange(whole.Transform.Position.y, table - 0.05f, table + 0.05f);
    }

    [Fact]
    public void WhatWasTakenAlongIsMissedOnceItIsGone()
    {
        const string home = "Resort/AtTheTable", away = "GuestRoom/InMyRoom";
        var table = Vector3.Zero;
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            if (day == 0)
            {
                world.GoTo(home);
                world.Run(1f);
                var taken = Find<PickupableItem>("Orange");
                table = taken.Transform.Position;
                TrackedPlayer.Hold(taken);
                world.GoTo(away);
                taken.LeaveHand();
                world.Run(1f);
            }
            else
            {
                world.GoTo(home); // the first time, nobody has been where it lies
                world.Run(1f);
                // On day 1 the orange lies in the guest room and is not missed, so the table stays
                // without. It is destroyed there afterwards, and day 2 finds another one on the
                // table.
                Assert.Equal(day == 2, Items("Orange").Any(i => Vector3.Distance(i.Transform.Position, table) < 0.3f));
                world.GoTo(away);
                world.Run(1f);
                // No reference to the carried orange outlives day 0, so the one nearest to the
                // head in that room is taken for it.
                if (day == 1) EngineObject.DestroyNow(Items("Orange").MinBy(static i => Vector3.Distance(i.Transform.Position, Rig.Head.Transform.Position)).SceneObject);
            }
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>The whale has its things anew each day.</summary>
    [Theory]
    [InlineData("PipeSegment", "DiveSite/AtTheWhale")]
    [InlineData("CrankHandle", "DiveSite/AtTheRuin")]
    [InlineData("BubblePipe", "Boatyard/AtTheCapstan")]
    [InlineData("VentOctopus", "DiveSite/AtTheRuin")]
    public void WhatWasTakenOutOfTheWhaleIsNotThereASecondTime(string kind, string away)
    {
        int number = 0;
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("DiveSite", Slot, day, 1f);
            world.GoTo("DiveSite/AtTheWhale");
            if (day == 0)
            {
                world.GoTo("DiveSite/InTheWhale");
                var taken = Find<WhaleController>().AllBelow<PickupableItem>(includeInactive: true).First(i => i.WorldItem.Data.Name == kind);
                taken.Get<AttachItem>()?.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                TrackedPlayer.Hold(taken);
            }
            world.Run(1f); // on other days, nobody has been where it lies
            world.GoTo(away);
            Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.LeaveHand();
            world.Run(1f);
            if (day == 0) number = Items(kind).Length;
            // The whale is filled anew, so a thing that is not known to be outside already would
            // make this number + 1. Two further days show that such extras do not add up either.
            Assert.Equal(number, Items(kind).Length);
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Theory]
    [InlineData("SunkenShip", "SunkenShip/AtTheBrokenStern", "Handle", "Beach", false)]
    [InlineData("SunkenShip", "SunkenShip/AtTheBrokenStern", "Handle", "SunkenShip", true)] // the next place is awake, too
    [InlineData("SunkenShip", "SunkenShip/AtTheBrokenStern", "Handle", "Resort", true, "ShrinkStand")]
    [InlineData("SunkenShip", "SunkenShip/AtTheBrokenStern", "Handle", "Beach", true, "Backpack")]
    [InlineData("DiveSite", "Boatyard/OnTheBoat", "NavChip", "Beach", true)]
    [InlineData("Mountain", "Mountain/AtTheSnowBar", "Blueberry", "Beach", false)]
    [InlineData("Resort", "GuestRoom/InMyBed", "Handset", "Resort", true)]
    [InlineData("Beach", "Beach/AtTheSnake", "Flute", "Resort", false)]
    [InlineData("Resort", "GuestRoom/AtMyDesk", "JokeDisk", "Beach", true)]
    [InlineData("DiveSite", "Boatyard/OnTheBoat", "BoatFilter", "Resort", false)]
    [InlineData("Forest", "Forest/InTheGarden", "WateringCan", "Resort", true)]
    [InlineData("Resort", "GamesGarden/AtTheBeams", "Prism2", "Beach", false)]
    [InlineData("Resort", "Studio/AtTheEasel", "BroadBrush", "Resort", true)]
    [InlineData("DiveSite", "Boatyard/AtTheTins", "TinsBall", "Resort", true)]
    public void WhatAPlayStopsWithoutIsBackForWhoLeftItElsewhere(string scene, string place, string name, string away, bool isNextDay, string holder = null)
    {
        var (origin, home) = ("", Vector3.Zero);
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(scene, Slot, day, 1f);
            var door = TeleportManager.Instance.CurrentZoneData;
            world.GoTo(place);
            world.Run(1f);
            if (day == 0)
            {
                // Its origin outlives the object: the thing is made anew on journeys and in the
                // next day's world, and is found again by that string.
                var thing = Find<PickupableItem>(name);
                (origin, home) = (Origin.Of(thing.WorldItem), thing.Transform.Position);
                if (thing.Get<AttachItem>() is { HasParent: true } hung) hung.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                TrackedPlayer.Hold(thing);
                Leave();
                Return();
                // A whole trip with the thing in the hand must change nothing, and no second one
                // may have come at home in the meantime.
                Assert.True(FindIt().IsCurrInHand);

                Leave();
                thing = FindIt(); // made anew on the way
                thing.LeaveHand();
                // Where a holder is named, the thing is not just dropped but stowed or fixed
                // there. What is in the backpack stays with the guest and does not count as left
                // behind; what sits on a stand does.
                if (holder == "Backpack") Assert.True(BackpackShoulderZone.LastAwokenShoulderZone.Backpack.TryStowItem(thing.WorldItem));
                else if (holder is not null && Find<AttachItem>(holder) is { } stand)
                    stand.GetBelow<AttachItemAssimilator>().Assimilate(thing.WorldItem).ForceAttachTo(stand.GetAttachPoint("Top"), playEffects: false, mute: true);
                world.Run(1f);
                if (!isNextDay) Return();
            }
            // Same-day cases are judged on day 0 after the return and once more on day 1; next-day
            // cases only on day 1, where the walk to the place at the top of the loop is the first
            // return.
            if (day == 1 || !isNextDay)
            {
                Assert.Equal(holder != "Backpack", Vector3.Distance(FindIt().Transform.Position, home) < 0.1f);
                Leave();
                Assert.NotNull(FindIt()); // and none that was left here
            }
            SavedGame.Save(Slot);

            // Within one scene the guest goes back to the zone where the day began; otherwise a
            // change of scene is what takes the guest away.
            void Leave()
            {
                if (away == scene) world.GoTo(door);
                else world.TravelTo(away);
            }

            void Return()
            {
                if (away == scene) world.GoTo(place);
                else world.TravelTo(scene, Assets.Load<TeleportZoneData>(place));
                world.Run(1f);
            }
        }
        SaveLoadHelper.DeleteSaveState(Slot);

        // Searches inactive things as well and throws unless exactly one has this origin, so each
        // call is also a check against doubles and losses.
        PickupableItem FindIt() => World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true).Single(i => Origin.Of(i.WorldItem) == origin);
    }

    [Theory] // though it is back at once from where it was only dropped
    [InlineData("Resort", "Studio/AtTheEasel", "BroadBrush", "GuestRoom/InMyRoom")]
    [InlineData("DiveSite", "Boatyard/AtTheTins", "TinsBall", "Boatyard/AtTheCannon")]
    [InlineData("DiveSite", "Boatyard/AtTheTins", "TinsBall", "Boatyard/AtTheCannon", "DiveSite/AtTheWhale")] // from where the boatyard sleeps
    [InlineData("Beach", "Beach/AtTheSnake", "Flute", "Beach/AtTheShells")]
    public void WhatWasTakenAlongStaysWhereTheGuestPutsItAndIsBackWhereItIsMissed(string scene, string place, string name, string away, string past = null)
    {
        using var world = new TestWorld();
        Resort.Open(scene);
        world.GoTo(place);
        world.Run(1f);
        var thing = Find<PickupableItem>(name);
        var home = thing.Transform.Position;
        TrackedPlayer.Hold(thing);
        world.GoTo(away);
        world.Run(0.5f);
        thing.LeaveHand();
        world.Run(3f);
        // Three seconds after it was put down it still lies by the guest: being away from home is
        // no reason to fetch it while the guest stays there.
        Assert.InRange(Vector3.Distance(thing.Transform.Position, Rig.Head.Transform.Position), 0f, 2.5f);

        if (past != null) world.GoTo(past);
        world.GoTo(place);
        world.Run(2f);
        Assert.InRange(Vector3.Distance(Find<PickupableItem>(name).Transform.Position, home), 0f, 0.2f);
    }

    [Theory] // it is made anew on the way there, and on the way back
    [InlineData("DiveSite", "Boatyard/AtTheTins", "TinsBall", "Boatyard/AtTheCannon")]
    [InlineData("Beach", "Beach/AtTheSunbed", "WaterGun", "Beach/AtTheShells")]
    public void WhatWasInAnotherSceneIsStillBackWhereItIsMissed(string scene, string place, string name, string away)
    {
        using var world = new TestWorld();
        Resort.Open(scene);
        world.GoTo(place);
        world.Run(1f);
        var thing = Find<PickupableItem>(name);
        var (origin, home) = (Origin.Of(thing.WorldItem), thing.Transform.Position);
        TrackedPlayer.Hold(thing);
        world.TravelTo("Resort");
        world.TravelTo(scene, Assets.Load<TeleportZoneData>(away));
        Rig.Hands[1].InteractionHandController.CurrGrabbedItem.LeaveHand();
        world.Run(3f);
        Assert.InRange(Vector3.Distance(FindIt().Position, Rig.Head.Transform.Position), 0f, 2.5f);

        world.GoTo(place);
        world.Run(2f);
        Assert.InRange(Vector3.Distance(FindIt().Position, home), 0f, 0.2f);

        Transform FindIt() => World.Current.Scenes.FindAll<PickupableItem>().Single(i => Origin.Of(i.WorldItem) == origin).Transform;
    }

    [Fact]
    public void ABallThatWasSavedUnderACommonTemplateStillComesBack()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite", Slot, day, 1f);
            world.GoTo("Boatyard/AtTheTins");
            world.Run(1f);
            // Both days have exactly two, and both still come back. This line counts those with
            // the component; the next shows that there are no others, as there would be if the
            // saved ones were not known again.
            Assert.Equal(2, Items("BouncyBall").Count(static b => b.TryGet<ComesBack>(out _)));
            Assert.Equal(2, Items("BouncyBall").Length);
            foreach (var ball in Items("BouncyBall"))
            {
                ball.SceneObject.Template = "BouncyBall";
                ball.Get<ComesBack>().StateChanged();
            }
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Theory]
    [InlineData("Resort", "GuestRoom/AtMyDesk", false)]
    [InlineData("Resort", "GuestRoom/AtMyDesk", true)]
    [InlineData("Hiking", "Hiking/InTheLostWoods", true)] // the next place is awake, too
    public void ADiskThatWasMendedAndForgottenOpensTheGate(string scene, string away, bool isNextDay)
    {
        // Next-day cases take three days: day 0 leaves the disk elsewhere, day 1 finds the gate
        // opened by it, and day 2 shows that this lasts. In the other case one day does it all.
        for (int day = 0; day < (isNextDay ? 3 : 1); day++)
        {
            using var world = SavedGame.Open(day == 0 ? "Hiking" : "Beach", Slot, day, 1f);
            if (day == 0)
            {
                Find<BrainControlledModule_HikingGate>().Break(null);
                world.Run(3f);
                var disk = Find<FloppyDiskController>();
                disk.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                disk.SetRepairState(FloppyDiskController.DiskRepairState.Patched);
                TrackedPlayer.Hold(disk.AttachItem.PickupableItem);
                Go(world, scene, away);
                Rig.Hands[1].InteractionHandController.CurrGrabbedItem.LeaveHand();
                world.Run(1f);
            }
            if (day > 0 || !isNextDay)
            {
                Go(world, "Hiking", "Hiking/AtTheGate");
                world.Run(3f);
                // Nobody puts the disk in: it is enough that the guest comes to the gate and three
                // seconds pass.
                Assert.Equal(BrainControlledModule_HikingGate.GateState.Open, Find<BrainControlledModule_HikingGate>().State);
                Assert.Single(World.Current.Scenes.FindAll<FloppyDiskController>(includeInactive: true), static d => d.DiskData.Name == "GateSoftware");
            }
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>The whale has two of its own, and the wreck one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AHandleThatWasPutOnACrankElsewhereStaysThere(bool isNextDay)
    {
        for (int day = 0; day < (isNextDay ? 2 : 1); day++)
        {
            using var world = SavedGame.Open("DiveSite", Slot, day, 1f);
            if (day == 0)
            {
                Go(world, "DiveSite", "DiveSite/InTheWhale");
                TrackedPlayer.Hold(Find<PickupableItem>("Handle1"));
                Go(world, "SunkenShip", "SunkenShip/AtTheBrokenStern");
                var handle = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
                handle.LeaveHand();
                Assert.NotNull(handle.Get<AttachItem>().ForceAttachTo(Find<CrankController>("Crank").GetBelow<AttachPoint>(), playEffects: false, mute: true));
                world.Run(1f);
            }
            if (day == 1 || !isNextDay)
            {
                Go(world, "DiveSite", "DiveSite/InTheWhale");
                // The whale had two and one was taken, so one is left: no replacement may come for
                // a handle that is in use elsewhere.
                Assert.Single(Items("CrankHandle"), static h => h.SceneObject.ActiveInHierarchy);
                Go(world, "SunkenShip", "SunkenShip/AtTheBrokenStern");
                Assert.True(Find<CrankController>("Crank").Grabbable.Enabled);
                Assert.Equal(2, Items("CrankHandle").Count(static h => h.SceneObject.ActiveInHierarchy)); // one lies on the table
            }
            SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>
    /// Chooses by the scene the guest is in now, so a caller need not know whether a change of
    /// scene is due. The second that follows gives things time to settle or be replaced before the
    /// caller counts them.
    /// </summary>
    private static void Go(TestWorld world, string scene, string place)
    {
        if (TeleportManager.Instance.CurrentZone.SceneObject.Scene.Name == scene) world.GoTo(place);
        else world.TravelTo(scene, Assets.Load<TeleportZoneData>(place));
        world.Run(1f);
    }

    /// <summary>
    /// Takes inactive things too, and goes by the data's name, not the object's, so Handle1 counts
    /// as a CrankHandle. Things without data are left out. Each call searches afresh and returns a
    /// new array, which a caller can go through while destroying what is in it.
    /// </summary>
    private static PickupableItem[] Items(string kind) =>
        [.. World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true).Where(i => i.WorldItem.Data?.Name == kind)];
}
