/*
 * Puts things into cupboards, machines, hands and games, ends the game, opens it again and checks
 * that they are there as they were, neither lost nor doubled. Play does this with two callbacks in
 * two worlds and a proper save between them. Tests that need more days, or a save made in a pause
 * and not followed by an orderly end, call SavedGame themselves. The slot on the disk carries the
 * state from one world to the next; captured local variables carry just the numbers to compare
 * with. The calls to Run and Step between the actions give tweens, physics and machines their
 * time.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Saving;

/// <summary>What a guest has shut away is there the next day, and as it was.</summary>
public sealed class ShutAwayTests : IDisposable
{
    /// <summary>
    /// One slot is enough, as xUnit runs the tests of a class one after another, and Dispose
    /// deletes the save after each.
    /// </summary>
    private const int Slot = 5;

    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    /// <summary>Plays in a place, and the next day there again.</summary>
    private static void Play(string group, string zone, Action<TestWorld> first, Action<TestWorld> then)
    {
        // Each day gets a world of its own, which is disposed before the next begins, so that what
        // the second day finds must come from the save.
        foreach (var day in (Action<TestWorld>[])[first, then])
        {
            using var world = new TestWorld();
            // Must be set before Resort.Open, which starts either a new game or the saved one. The
            // days are told apart by comparing delegates, so first and then may not be the same
            // one.
            if (day == then) ContinueSavedGame.Slot = Slot;
            Resort.Open(group);
            world.GoTo(zone);
            world.Run(3f);
            day(world);
            if (day == first) SavedGame.Save(Slot);
        }
    }

    private static void Move(TestWorld world, LimitedIndirectGrabbableController lever, float value)
    {
        // The lever needs 0.3 seconds; the rest of the four is for what it sets going, such as a
        // change of contents or things that have to settle.
        lever.TweenToNormalizedAxisValue(value, 0.3f);
        world.Run(4f);
    }

    [Fact]
    public void InTheFreezer() => Play("VEROdirav", "VEROdirav/AtTheStations", static world =>
    {
        var box = Find<IceBox>();
        SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Lemon"), box.Transform.ToWorldPoint(new(0f, 0.62f, 0f)));
        world.Run(3f);
        // Here 1 shuts the box and 0 opens it again. The cupboard's door in the next test turns
        // the other way round.
        Move(world, box.GetBelow<GrabbableSlider>(), 1f);
    },
    static world =>
    {
        var box = Find<IceBox>();
        Move(world, box.GetBelow<GrabbableSlider>(), 0f);
        // Comparing the whole list says two things: the lemon has become a block of ice with
        // something in it, and nothing else lies in the box.
        Assert.Equal(["IceBlockWithItem"], box.GetBelow<PickupableItemCollectionZone>().CollectionList.Select(static i => i.WorldItem.Data.Name));
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void InTheCupboard(bool isInOtherSet) => Play("Resort", "Lounge/AtTheDecks", world =>
    {
        var cupboard = Find<LooseContentsSwitcher_HandDoor>();
        var door = cupboard.Transform.Find("Door").Get<GrabbableHinge>();
        Move(world, door, 1f);
        SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Duck"), cupboard.Transform.Find("Shelf/Above").Position);
        world.Run(1f);
        // Either the door is shut on the duck, or the picker changes to the other set and takes
        // the duck away with its own. In the second case the picker must go back the next day
        // before the duck can be seen.
        if (isInOtherSet) Move(world, cupboard.Transform.Find("Picker").Get<GrabbableSlider>(), 1f);
        else Move(world, door, 0f);
    },
    world =>
    {
        var cupboard = Find<LooseContentsSwitcher_HandDoor>();
        Move(world, cupboard.Transform.Find("Door").Get<GrabbableHinge>(), 1f);
        if (isInOtherSet) Move(world, cupboard.Transform.Find("Picker").Get<GrabbableSlider>(), 0f);
        Assert.Contains(cupboard.Transform.Find("Shelf/Above").Get<PickupableItemCollectionZone>().CollectionList, static i => i.Name.StartsWith("Duck"));
    });

    /// <summary>Saved while the tray goes down with the first set: nothing of that lies on the second one.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void BelowTheFoodStation(bool isPaused)
    {
        // Play would save by quitting, but here one of the cases saves in a pause, so the days are
        // counted by hand.
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("VEROdirav", Slot, day, seconds: 0f);
            world.GoTo("VEROdirav/AtTheStations");
            world.Run(3f);
            var station = Find<LooseContentsSwitcher>().Transform;
            if (day == 0)
            {
                // The events must not be suppressed, as it is through them that the station hears
                // of the lever and begins to change its set.
                station.Find("Lever").Get<GrabbableHinge>().SetSnapIndex(1, suppressEvents: false);
                // Short enough that the tray is still on its way: the lever already says the
                // second set while the things of the first lie on the tray.
                world.Run(0.3f);
                if (isPaused) SavedGame.SaveInPause(Slot);
                else SavedGame.Save(Slot);
            }
            else
                Assert.Equal(
                    ["Banana", "Batter", "BerryBatter", "MapleSyrup", "Plate"],
                    station.Find("Tray/Above").Get<PickupableItemCollectionZone>().CollectionList.Select(static i => i.Name).Order());
        }
    }

    /// <summary>Each kitchen keeps what was put there, whichever is shown in the morning, and also if nobody looks for a day.</summary>
    [Fact]
    public void InItsOwnKitchen()
    {
        // On day 0 the duck goes to set 0, mug and orange to set 1, and set 2 is left showing. Day
        // 1 just looks and saves again, so the two hidden sets must be passed on unseen. Day 2
        // calls them up.
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("VEROdirav", Slot, day, seconds: 0f);
            world.GoTo("VEROdirav/AtTheStations");
            world.Run(3f);
            var tray = Find<LooseContentsSwitcher>().Transform.Find("Tray/Above");
            if (day == 0)
            {
                Put("Duck");
                Choose(1);
                Put("Mug");
                Put("Orange", beside: 0.3f); // as the first one has
                Choose(2);
            }
            else
            {
                // Holds on both later days, before the lever is touched: set 2 is showing, and
                // nothing of the other two may lie on it.
                Assert.Equal((false, false), (Has("Duck"), Has("Mug")));
                if (day == 2)
                {
                    Choose(1);
                    // The second set has its own orange, though the first comes with one as well;
                    // things of the same kind must not be taken for each other across the sets.
                    Assert.Equal((false, true, true), (Has("Duck"), Has("Mug"), Has("Orange")));
                    Choose(0);
                    Assert.Equal((true, false), (Has("Duck"), Has("Mug")));
                }
            }
            SavedGame.Save(Slot);

            void Put(string thing, float beside = 0f)
            {
                // The offset is in the tray's own coordinates. The argument beside moves a second
                // thing sideways, so that the orange doesn't come down on the mug.
                SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>($"Items/{thing}"), tray.ToWorldPoint(new(beside, -0.2f, 0f)));
                world.Run(1f);
            }

            void Choose(int set)
            {
                Find<LooseContentsSwitcher>().Transform.Find("Lever").Get<GrabbableHinge>().SetSnapIndex(set, suppressEvents: false);
                world.Run(4f);
            }

            bool Has(string thing) => tray.Get<PickupableItemCollectionZone>().CollectionList.Any(i => i.WorldItem.Data.Name == thing);
        }
    }

    [Fact]
    public void BeforeAnotherOfItsKind()
    {
        // Kept outside the loop, so that the second day can compare its places with those of the
        // first.
        var laid = new List<Vector3>();
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 0f);
            world.GoTo("Studio/AtTheEasel");
            world.Run(3f);
            var cupboard = Find<LooseContentsSwitcher_SliderDoor>().Transform;
            if (day == 0)
            {
                Move(world, cupboard.Find("Picker").Get<GrabbableSlider>(), 1f);
                Move(world, cupboard.Find("Door").Get<GrabbableSlider>(), 1f);
                // Single also checks that the shelf begins with one mug, so that the one brought
                // from elsewhere makes two.
                var own = Mugs().Single();
                var brought = World.Current.Scenes.FindAll<PickupableItem>().First(i => i.Name == "Mug" && i != own);
                // The offset is turned with the cupboard, so the second mug stands 0.1 before the
                // first however the cupboard faces.
                brought.Rigidbody.SetPose(own.Transform.Position + (cupboard.Rotation * new Vector3(0f, 0f, -0.1f)), own.Transform.Rotation);
                world.Run(2f);
                laid = Places();
                SavedGame.Save(Slot);
            }
            else
                foreach (var (before, after) in laid.Zip(Places())) Assert.Equal(0f, Vector3.Distance(before, after), 0.02f);

            IEnumerable<PickupableItem> Mugs() => cupboard.Find("Shelf/Above").Get<PickupableItemCollectionZone>().CollectionList.Where(static i => i.Name == "Mug");
            // Sorted by x, so that the same mugs are compared on both days, whatever order the
            // zone lists them in.
            List<Vector3> Places() => [.. Mugs().Select(static i => i.Transform.Position).OrderBy(static p => p.x)];
        }
        // Makes sure that two mugs really lay there on the first day, and not that the one brought
        // along had fallen out.
        Assert.Equal(2, laid.Count);
    }

    [Fact]
    public void InTheFridge() => Play("Resort", "Kitchenette/InMyKitchen", static world =>
    {
        var fridge = Find<NanoBarController>();
        Move(world, fridge.Transform.Find("Door").Get<GrabbableHinge>(), 0f);
        // The duck is put under the fridge's own scene root, so that it belongs to the scene in
        // which the fridge stands.
        SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Duck"), fridge.Transform.Find("Inside").Position, parent: fridge.GetTransientSceneRoot());
        world.Run(1f);
        Move(world, fridge.Transform.Find("Door").Get<GrabbableHinge>(), 1f);
    },
    static world =>
    {
        var fridge = Find<NanoBarController>();
        Move(world, fridge.Transform.Find("Door").Get<GrabbableHinge>(), 0f);
        // Exactly one duck: none would mean that it was lost, two that it was both saved and made
        // again.
        Assert.Single(fridge.Transform.Find("Inside").Get<PickupableItemCollectionZone>().CollectionList, static i => i.WorldItem.Data.Name == "Duck");
    });

    [Fact]
    public void InTheSweetJar() => Play("Resort", "GuestRoom/InMyRoom", static _ => { }, static world =>
    {
        var jar = Find<CappedContainer>();
        var sweets = World.Current.Scenes.FindAll<ContainedItem>();
        // The first day does nothing, so this is about the jar as it comes. All four sweets must
        // still be out of reach after a load, while the lid is on.
        Assert.Equal([false, false, false, false], sweets.Select(static s => s.PickupableItem.Enabled));
        // Stands for taking off the lid; from then on the sweets can be picked up.
        jar.GetBelow<AttachPoint>().ForceDetachChildren(playEffects: false);
        Assert.All(sweets, static s => Assert.True(s.PickupableItem.Enabled));
    });

    [Fact]
    public void InTheTapePlayerWhichIsNotHeardToDrawItInAgainUnlessItStuckOut()
    {
        for (int day = 0; day < 4; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 0.3f);
            var (player, tape) = (Find<AttachItem>("TapePlayer"), Find<AttachItem>("BeachTape"));
            // On the first day the tape goes in with its effects and sound. The later days must
            // find it inside without hearing it drawn in again.
            if (day == 0) tape.ForceAttachTo(player, playEffects: true, mute: false);
            world.Step(2);
            // Asked two frames after opening, while the sound of the first day is still playing;
            // later it would have ended on any day.
            Assert.Equal(day == 0, World.Current.Scenes.FindAll<Engine.SoundSource>().Any(static s => s.IsPlaying && s.Clip?.Name == "tape_in"));
            world.Run(1f);
            // The tape belongs to the player on all four days. It can be grabbed on the last,
            // because the button was pressed the day before and the tape was saved sticking out.
            Assert.Equal((player, day == 3), (tape.ParentItem, tape.GrabbableItem.Enabled));
            // Comes after the checks of that day, so its effect shows on day 3.
            if (day == 2) player.GetBelow<PushableButton>().LockUpper();
            world.Run(1f);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void InTheShaker() => Play("Galley", "Galley/AtTheBar", static world =>
    {
        var shaker = Find<FluidShakerController>();
        var rim = shaker.Transform.Find("Rim").Get<AttachPoint>();
        // The lid is fetched before it is detached, as the rim wouldn't name it afterwards.
        var lid = rim.FirstAttachedItem;
        rim.ForceDetachChildren(playEffects: false);
        // Takes the lid far below, out of the way of what is put into the shaker, until it is
        // attached again.
        lid.Transform.Position = new(0f, -50f, 0f);
        SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Items/LemonSlice"), shaker.Transform.ToWorldPoint(new(0f, 0.08f, 0f)), parent: shaker.GetTransientSceneRoot());
        shaker.Get<FluidContainerController>().ParticleCollectionZone.ApplyParticleQuantity(Assets.Load<WorldItemData>("Galley/LimeSoda"), Color.White, 300f, 10f);
        // The slice and the soda need some frames to be taken in before the lid closes over them;
        // the name of the drink depends on both.
        world.Step(20);
        lid.ForceAttachTo(rim, playEffects: false, mute: true);
        Assert.Equal("Lagoon Fizz", DrinkIn(shaker));
    },
    static _ => Assert.Equal("Lagoon Fizz", DrinkIn(Find<FluidShakerController>())));

    /// <summary>
    /// The cone is attached by force and the result checked at once, so that a cone which didn't
    /// hold fails on the first day and not as a loss on the second.
    /// </summary>
    [Fact]
    public void InTheSnow() => Play("Mountain", "Mountain/AtTheSnowBar",
        static _ =>
            Assert.NotNull(
                Assets.Load<AttachItem>("Lookout/IceCone")
                    .Copy(Vector3.Zero, Quaternion.Identity)
                    .ForceAttachTo(Find<AttachPoint>("Cone1"), playEffects: false, mute: true)),
        static _ => Assert.True(Find<AttachPoint>("Cone1").HasChildren));

    private static string DrinkIn(FluidShakerController shaker) => shaker.Transform.Find("Name").Get<Engine.Text>().Value;

    [Fact]
    public void InABun()
    {
        // Filled on the first day and compared on the second; Play runs both callbacks before it
        // returns.
        string before = null;
        Play("Galley", "Galley/AtTheBuns", world =>
        {
            var place = Find<BreadBoxController>().Transform;
            var bun = SpawnUtils.SpawnFromTemplate<HotdogBunController>(
                Assets.Load<SceneObject>("Items/HotDogBun"), place.Position + (Vector3.Up * 0.6f), parent: place.GetTransientSceneRoot());
            Put("Items/Sausage", "Sausage");
            Put("Items/HotDogSauce", "Toppings");
            world.Run(1f);
            before = Describe();

            void Put(string template, string point)
            {
                var part = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>(template), bun.Transform.Position);
                // The sauce gets its kind before it is attached, so that the bun takes in the
                // right one. The sausage has no such controller, and the question mark passes over
                // it.
                part.WorldItem.GetPropertyItem<HotdogSplatController>()?.SetThisCondimentType(Assets.Load<WorldItemData>("Items/KetchupFluid"));
                part.ForceAttachTo(bun.Transform.Find(point).Get<AttachPoint>(), playEffects: false, mute: true);
            }
        },
        _ => Assert.Equal(before, Describe()));

        static string Describe()
        {
            // Other buns may lie about; the one with a sausage is ours, and Single fails if it has
            // been lost or doubled.
            var bun = World.Current.Scenes.FindAll<HotdogBunController>().Single(static b => HotdogBunController.HasWiener(b.WorldItem));
            // The order of the parts may differ after a load, so their descriptions are sorted
            // before they are joined into one text.
            var parts = bun.Get<SandwichStatePropertyItem>().AttachedSandwichComponents.Select(static p => $"{p.Value} {p.Key.Name}").Order();
            return $"{bun.WorldItem.ItemName}, {bun.WorldItem.ItemDescription}: {string.Join(", ", parts)}, {bun.Transform.Find("Catch").SceneObject.ActiveSelf}";
        }
    }

    [Theory]
    [InlineData("Items/Duck", "Duck Waffle")]
    [InlineData("Galley/Mushroom", "Mushroom Waffle")] // its template makes it from that of another
    public void InTheWaffleIron(string thing, string name) => Play("Galley", "Galley/AtTheGrill", world =>
    {
        var iron = Find<WaffleMaker>();
        PutOn(iron.Transform.Find("Plate").Get<AttachPoint>(), thing, "Galley/OnWafflePlate");
        Move(world, iron.GetBelow<GrabbableHinge>(), 1f);
    },
    world =>
    {
        var iron = Find<WaffleMaker>();
        Move(world, iron.GetBelow<GrabbableHinge>(), 0f);
        var waffle = iron.Transform.Find("Plate").Get<AttachPoint>().FirstAttachedItem;
        Assert.Equal(name, waffle.WorldItem.ItemName);
        // The name has to come back without the waffle itself counting as cooked.
        Assert.False(waffle.Get<CookableItem>().IsCooked);
    });

    /// <summary>Whoever quits while a machine is at work finds what went in, or what comes out.</summary>
    [Fact]
    public void InAMachineAtWork()
    {
        int things = 0;
        Play("Galley", "Galley/AtTheGrill", world =>
        {
            // Counted before the machine is fed, so that the thing put in is the one more expected
            // the next day.
            things = Around<WaffleMaker>();
            var iron = Find<WaffleMaker>();
            PutOn(iron.Transform.Find("Plate").Get<AttachPoint>(), "Items/Duck", "Galley/OnWafflePlate");
            // One frame lies between putting the duck on and shutting the iron; the save follows
            // at once, while it is still at work.
            world.Step();
            iron.GetBelow<GrabbableHinge>().LockUpper();
        },
        _ => Assert.Equal(things + 1, Around<WaffleMaker>()));

        Play("DiveSite", "Boatyard/AtTheWoodchipper", world =>
        {
            things = Around<Woodchipper>();
            SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Boatyard/WoodLog"), Find<Woodchipper>().Transform.Find("Intake").Position);
            world.Run(1.3f);
            // The log has been swallowed and nothing has come out yet, so at this moment a save of
            // just what is visible would lose it. The next day there must be one thing more, the
            // log or what was made of it.
            Assert.Equal(things, Around<Woodchipper>());
        },
        _ => Assert.Equal(things + 1, Around<Woodchipper>()));

        Play("Resort", "Kitchenette/InMyKitchen", static world =>
        {
            var maker = Find<CoffeeMakerController>().Transform;
            maker.Find("Lid").Get<GrabbableHinge>().SetNormalizedAxisValue(0.9f);
            Find<CoffeeCubeController>().Get<AttachItem>().ForceAttachTo(maker.Find("Loader").Get<AttachPoint>(), playEffects: false, mute: true);
            maker.Find("Lid").Get<GrabbableHinge>().LockLower();
            // One second is meant to catch the maker at work. The cube must then be back in the
            // loader, as if the coffee hadn't been begun.
            world.Run(1f);
        },
        static _ => Assert.True(Find<CoffeeMakerController>().Transform.Find("Loader").Get<AttachPoint>().HasChildren));
    }

    [Fact]
    public void AMemoryThatNobodyHasTakenCounts()
    {
        // Loaded once and compared with what the second world holds: after the load the watch must
        // name this very goal, not merely one like it.
        var walked = Assets.Load<GoalData>("Goals/TrailWalked");
        Play("Resort", "Kitchenette/InMyKitchen", world => Offer(world, walked), _ =>
        {
            Assert.Equal([walked], TidewickWatchManager.Instance.GoalsCompleted);
            Assert.True(GoalManager.Instance.IsGoalCompleted(walked));
        });
    }

    [Theory]
    [InlineData("GamesGarden", "RaceDie")]
    [InlineData("GamesGarden", "RedPuck")]
    [InlineData("Mountain", "HockeyPuck")]
    public void ATokenTakenHomeFromItsGame(string game, string token) => Play("Resort", "Kitchenette/InMyKitchen", world =>
    {
        // The token lies at the guest's feet in the kitchen, away from the game it belongs to. The
        // next day exactly one may be found, so neither is it gone nor has a second been made.
        SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>($"{game}/{token}"), TeleportManager.Instance.CurrentZone.Position + Vector3.Up);
        world.Run(2f);
    },
    _ => Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), i => i.Name.StartsWith(token, StringComparison.Ordinal)));

    [Fact]
    public void ASignOfTheDealersGameTakenHome()
    {
        Play("Resort", "GamesGarden/AtTheDealer", static world =>
        {
            var hand = Rig.Hands[1].InteractionHandController;
            hand.GrabGrabbable(Find<PickupableItem>("RockSign"));
            // The sign stays in the hand while the guest changes places, and is let go in the
            // kitchen, so it has left its game for good.
            world.GoTo("Kitchenette/InMyKitchen");
            hand.TryRelease(applyReleaseForces: false, forced: true);
            world.Run(2f);
        },
        static world =>
        {
            Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name == "RockSign");
            // Asked once at the dealer's table and once more in the kitchen: neither the game nor
            // the place where the sign was dropped may bring a second one.
            world.GoTo("Kitchenette/InMyKitchen");
            world.Run(1f);
            Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name == "RockSign");
        });
    }

    /// <summary>It was saved when the guest looked at another window, behind which the system then ended the program.</summary>
    [Fact]
    public void AMemoryThatNobodyCouldTakeAnyMore()
    {
        var walked = Assets.Load<GoalData>("Goals/TrailWalked");
        using (var world = new TestWorld())
        {
            Resort.Open("Resort");
            world.Step(30);
            Offer(world, walked);
            // The world ends after this without a proper quit, so the save made in the pause is
            // the last there is, and it must count the offered memory as completed.
            SavedGame.SaveInPause(Slot);
            Assert.Empty(TidewickWatchManager.Instance.GoalsCompleted); // who comes back can still take it
        }
        using var next = SavedGame.Open("Resort", Slot, day: 1, seconds: 0f);
        next.Step(30);
        Assert.Equal([walked], TidewickWatchManager.Instance.GoalsCompleted);
    }

    [Theory] // below the orange; on the water it is washed up
    [InlineData(0f, true)]
    [InlineData(1f, false)]
    public void InTheRowboatThatFloats(float besideIt, bool staysThere)
    {
        Play("DiveSite", "Boatyard/AtTheCapstan", world =>
        {
            // The new name is how the orange is found on both days; other oranges may be about.
            SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Items/Orange"), Boat().Position + new Vector3(besideIt, 0.8f, -0.7f)).Name = "Dropped";
            world.Run(3f);
            Assert.True(IsAfloat());
        },
        _ => Assert.Equal(staysThere, IsAfloat()));

        static Transform Boat() => Find<BoatSlip>().Transform.Find("Boat");
        // The limit of 1.4 takes in both cases on the first day: 1 beside the boat and 0.7 along
        // it make about 1.22, heights left out. So the second day alone tells whether it stayed.
        static bool IsAfloat() => Vector3.Distance(Find<PickupableItem>("Dropped").Transform.Position, Boat().Position) < 1.4f;
    }

    /// <summary>Saved in the same way, while the thing is out of sight.</summary>
    [Fact]
    public void InAMachineThatNeverCameToItsEnd()
    {
        Try<Woodchipper>("DiveSite", "Boatyard/AtTheWoodchipper", static world =>
        {
            SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Boatyard/WoodLog"), Find<Woodchipper>().Transform.Find("Intake").Position);
            world.Run(1.3f);
        });
        Try<WaffleMaker>("Galley", "Galley/AtTheGrill", static world =>
        {
            PutOn(Find<WaffleMaker>().Transform.Find("Plate").Get<AttachPoint>(), "Items/Duck", "Galley/OnWafflePlate");
            world.Step();
            Find<WaffleMaker>().GetBelow<GrabbableHinge>().LockUpper();
            // Two frames are enough for the iron to take the duck off the plate, but not for the
            // waffle to come out.
            world.Step(2);
        });

        static void Try<T>(string group, string zone, Action<TestWorld> feed) where T : Component
        {
            int things;
            using (var world = SavedGame.Open(group, Slot, day: 0, seconds: 0f))
            {
                world.GoTo(zone);
                world.Run(3f);
                things = Around<T>();
                feed(world);
                // At the moment of the save the thing can't be seen anywhere near the machine.
                // This makes sure that the case is really the one meant.
                Assert.Equal(things, Around<T>());
                SavedGame.SaveInPause(Slot);
            }
            using var next = SavedGame.Open(group, Slot, day: 1, seconds: 0f);
            next.GoTo(zone);
            next.Run(3f);
            Assert.Equal(things + 1, Around<T>());
        }
    }

    /// <summary>Saved in the same way, in the moment in which one thing becomes another: there is either, not both, and all of it.</summary>
    [Fact]
    public void NoneTwiceThatAMachineHasJustMade()
    {
        // The number is how many things more than before are expected near the machine the next
        // day. If both the duck and what was made of it were saved, it would be exceeded.
        Try<SliceMakerMachine>(1, static world =>
        {
            var slicer = Find<SliceMakerMachine>().Transform;
            PutOn(slicer.Find("Plate").Get<AttachPoint>(), "Items/Duck", "Galley/OnSlicer");
            slicer.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
            world.Step(10);
        });
        Try<FlavorEnhancingMachineController>(14, static world =>
        {
            var popper = Find<FlavorEnhancingMachineController>().Transform;
            PutOn(popper.Find("Holder").Get<AttachPoint>(), "Galley/Corn", "Galley/OnPopper");
            var pump = popper.Find("Pump").Get<GrabbableSlider>();
            // The pump goes 0, 1, 0, 1 and so on, a frame each, until the first popcorn is there.
            // The save then falls into the very frame in which the corn turns into it.
            for (float height = 0f; Count("Popcorn") == 0; height = 1f - height)
            {
                pump.SetNormalizedAxisValue(height);
                world.Step();
            }
        });
        Try<RecipeOven>(2, static world =>
        {
            var oven = Find<RecipeOven>().Transform;
            var inside = oven.Find("Inside").Get<PickupableItemCollectionZone>();
            foreach (float x in (float[])[-0.1f, 0.1f])
                SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Items/Apple"), oven.ToWorldPoint(new(x, 0.13f, 0f)), parent: oven.GetTransientSceneRoot());
            world.Run(0.5f);
            oven.Find("Door").Get<GrabbableHinge>().LockUpper();
            oven.Find("Dial").Get<GrabbableHinge>().LockUpper();
            // Stops as soon as the first slice exists, when the apples that it was made from may
            // only just have gone.
            world.RunUntil(static () => Count("PieSlice") > 0);
        });

        static void Try<T>(int more, Action<TestWorld> make) where T : Component
        {
            int things;
            using (var world = SavedGame.Open("Galley", Slot, day: 0, seconds: 1f))
            {
                things = Around<T>();
                make(world);
                SavedGame.SaveInPause(Slot);
            }
            using var next = SavedGame.Open("Galley", Slot, day: 1, seconds: 1f);
            Assert.Equal(things + more, Around<T>());
        }
    }

    /// <summary>Saved in the same way.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // while it is ground
    public void JuiceInTheHopper(bool isGround)
    {
        using (var world = SavedGame.Open("Overlook", Slot, day: 0, seconds: 1f))
        {
            var juice = Assets.Load<WorldItemData>("Items/OrangeJuice");
            Hopper().ApplyParticleQuantity(juice, juice.OverallColor, 80f, 20f);
            if (isGround)
            {
                Find<DrinkMakerController>().Transform.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
                // The hopper is empty, but the juice hasn't become a finished drink. The save must
                // remember the 80 that went in, and the next day they are back in the hopper.
                world.RunUntil(static () => Hopper().GetTotalQuantity() == 0f);
            }
            SavedGame.SaveInPause(Slot);
        }
        using var next = SavedGame.Open("Overlook", Slot, day: 1, seconds: 1f);
        Assert.Equal(80f, Hopper().GetTotalQuantity(), 1f);

        static ParticleCollectionZone Hopper() => Find<DrinkMakerController>().GetBelow<ParticleCollectionZone>();
    }

    /// <summary>Saved in the same way, or left, while the machine pours.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheRestOfTheCoffee(bool isPaused)
    {
        using (var world = SavedGame.Open("Resort", Slot, day: 0, seconds: 0f))
        {
            world.GoTo("Kitchenette/InMyKitchen");
            MakeCoffee();
            world.RunUntil(static () => Coffee() > 50f);
            if (isPaused) SavedGame.SaveInPause(Slot);
            else
            {
                // Here the guest travels away before the game is saved, so the machine is left
                // while it pours and the rest mustn't be lost with that.
                world.Travel("Square/AtTheFountain");
                SavedGame.Save(Slot);
            }
        }
        using var next = SavedGame.Open("Resort", Slot, day: 1, seconds: 0f);
        next.GoTo("Kitchenette/InMyKitchen");
        // More than 50 were in the mug when it was saved, yet about the whole portion is expected
        // the next day, from 510 to 570: what the machine still held is added.
        Assert.Equal(540f, Coffee(), 30f); // without what was in the air
    }

    /// <summary>Saved so many frames after it began to pour: until the first drop is there, and when it has just come.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    [InlineData(17)]
    public void AllOfTheDrink(int frames)
    {
        using (var world = SavedGame.Open("Overlook", Slot, day: 0, seconds: 0f))
        {
            world.GoTo("Lookout/AtTheDrinkMaker");
            var machine = Find<DrinkMakerController>().Transform;
            Assets.Load<WorldItem>("Items/Apple").Copy(machine.ToWorldPoint(new(0f, 1.3f, 0.04f)), Quaternion.Identity);
            world.Run(0.5f);
            machine.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
            // The frames are counted from the moment the machine begins to dispense, so that the
            // cases fall before and just after the first drop, whatever the grinding took.
            world.RunUntil(() => machine.GetBelow<GravityDispensingItem>().Enabled);
            world.Step(frames);
            SavedGame.SaveInPause(Slot);
        }
        using var next = SavedGame.Open("Overlook", Slot, day: 1, seconds: 0f);
        next.GoTo("Lookout/AtTheDrinkMaker");
        // All three cases expect the same, 600 to 680: whether a drop had reached the mug must
        // make no difference to the sum.
        Assert.Equal(640f, Find<FluidContainerController>("DrinkMug").ParticleCollectionZone.GetTotalQuantity(), 40f);
    }

    /// <summary>It goes on pouring after the pause.</summary>
    [Fact]
    public void NoneOfTheCoffeeBeforeThereIsAMug()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo("Kitchenette/InMyKitchen");
        var mug = Find<FluidContainerController>("Mug").Transform;
        var place = mug.Position;
        world.Take(mug.Get<PickupableItem>());
        // The mug is set down 0.3 to the side, so that nothing stands under the spout when the
        // pouring begins.
        world.PutOn(place + (Vector3.Right * 0.3f));
        MakeCoffee();
        world.RunUntil(static () => Find<CoffeeMakerController>().Transform.Find("Spout").Get<GravityDispensingItem>().IsDispensing);
        // Saving may reckon the rest of the coffee into the save, but must not take it from the
        // machine in the running game, which goes on right after.
        SavedGame.SaveInPause(Slot);
        World.Current.TellPause(false);
        mug.Get<Body>().SetPose(place, Quaternion.Identity);
        world.Run(8f);
        // The lower limit shows that the machine went on pouring after the pause, the upper one
        // that the coffee didn't come twice.
        Assert.InRange(Coffee(), 400f, 570f);
    }

    private static void MakeCoffee()
    {
        var maker = Find<CoffeeMakerController>().Transform;
        // The lid must be open for the cube to go in; shutting it afterwards is what starts the
        // maker.
        maker.Find("Lid").Get<GrabbableHinge>().SetNormalizedAxisValue(0.9f);
        Find<CoffeeCubeController>().Get<AttachItem>().ForceAttachTo(maker.Find("Loader").Get<AttachPoint>(), playEffects: false, mute: true);
        maker.Find("Lid").Get<GrabbableHinge>().LockLower();
    }

    private static float Coffee() => Find<FluidContainerController>("Mug").ParticleCollectionZone.GetTotalQuantity();

    /// <summary>Saved in the same way, it is blended anew.</summary>
    [Fact]
    public void InTheBlenderAndNotHalfOfItAsADrink()
    {
        using (var world = SavedGame.Open("Galley", Slot, day: 0, seconds: 1f))
        {
            world.GoTo("Galley/AtTheBlender");
            var blender = Find<BlenderController>().Transform;
            Find<WorldItem>("Banana").Transform.Position = blender.ToWorldPoint(new(0f, 0.3f, 0f));
            blender.Find("Dial").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
            // Stops halfway, with part of the drink made and the banana not yet used up.
            world.RunUntil(static () => Drink() > 400f);
            SavedGame.SaveInPause(Slot);
        }
        using var next = SavedGame.Open("Galley", Slot, day: 1, seconds: 1f);
        next.GoTo("Galley/AtTheBlender");
        next.Run(5f);
        // Nobody touches the dial the next day: it was saved turned up, and the whole banana is
        // blended again. If the 400 and more from before had been kept as well, there would be
        // over 1650.
        Assert.Equal(1250f, Drink(), 1f);

        static float Drink() => Find<BlenderController>().GetBelow<ParticleCollectionZone>().GetTotalQuantity();
    }

    [Theory]
    [InlineData("Beach", false)]
    [InlineData("Forest", true)] // whose places are about to wake
    public void InTheHandOnTheWayToAnotherPlace(string to, bool isThere)
    {
        int before = 0;
        Play("Resort", "Kitchenette/InMyKitchen", world =>
        {
            before = Count("Duck");
            var duck = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Duck"), Vector3.Up);
            Rig.Hands[1].InteractionHandController.GrabGrabbable(duck);
            MultiSceneController.Instance.DoSceneGroupTransition(to, fadeOutDuration: 0.1f, fadeInDuration: 0.1f);
            // The duck counts as false once the engine has destroyed it. Then it is in neither
            // place but just on its way, and the save must still know of it.
            world.RunUntil(() => !duck);
            if (!isThere) world.Step(5);
            // If the guest isn't to arrive, the condition holds at once and the save falls between
            // the places. Otherwise it waits until the current zone lies in the scene travelled
            // to.
            world.RunUntil(() => !isThere || TeleportManager.Instance.CurrentZone.SceneObject.Scene.Name == to);
        },
        _ => Assert.Equal(before + 1, Count("Duck")));
    }

    /// <summary>It is saved before the guest is on the way home.</summary>
    [Fact]
    public void WhoEatsTheBurritoKeepsAllThat()
    {
        int things = 0;
        var walked = Assets.Load<GoalData>("Goals/TrailWalked");
        Play("DiveSite", "Boatyard/AtTheWoodchipper", world =>
        {
            // The game saves by itself when the burrito is eaten, so it must know the slot before
            // that; Play would set it only at the end.
            SaveStateManager.Instance.SetSaveStateIndex(Slot);
            things = Around<Woodchipper>();
            Offer(world, walked);
            SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Boatyard/WoodLog"), Find<Woodchipper>().Transform.Find("Intake").Position);
            // The log is in the machine but not yet through when the burrito is eaten, so the save
            // on leaving has to bring back that too.
            world.Run(0.3f);
            var burrito = Assets.Load<EdibleItem>("Player/ExitBurrito").Copy(TeleportManager.Instance.CurrentZone.Position + Vector3.Up, Quaternion.Identity);
            while (!burrito.IsFullyConsumed) burrito.TakeBite(Find<MouthController>());
            world.Run(5f);
            Assert.Equal("TravelMuseum", World.Current.Scenes.Active.Name);
        },
        _ =>
        {
            Assert.Contains(walked, TidewickWatchManager.Instance.GoalsCompleted);
            Assert.Equal(things + 1, Around<Woodchipper>());
        });
    }

    /// <summary>Only what guests have found goes into their backpack at the end.</summary>
    [Fact]
    public void WhoHasNotFoundTheCameraYetCanStillDoSoAfterTheBurrito()
    {
        using var world = new TestWorld();
        // Names a slot in which nothing has been saved yet, so that the game begins anew but goes
        // on in that slot.
        ContinueSavedGame.Slot = Slot;
        Resort.Open("Resort");
        world.GoTo("Square/AtTheFountain");
        world.Run(2f);
        var burrito = Assets.Load<EdibleItem>("Player/ExitBurrito").Copy(TeleportManager.Instance.CurrentZone.Position + Vector3.Up, Quaternion.Identity);
        while (!burrito.IsFullyConsumed) burrito.TakeBite(Find<MouthController>());
        world.Run(5f);
        // The way back into the same holiday, to the square where the guest was. The camera must
        // lie there to be found, and not have gone into the backpack.
        MultiSceneController.Instance.DoSceneGroupTransition("Resort", optionalLinkedZoneData: Assets.Load<TeleportZoneData>("Square/AtTheFountain"));
        world.Run(4f);
        Assert.True(Find<CameraTool>().IsActive);
    }

    private static void Offer(TestWorld world, GoalData memory)
    {
        Complete("WatchOnWrist");
        world.Step(5);
        TidewickWatchManager.Instance.MemoryTrophyPrefab.Copy(TeleportManager.Instance.CurrentZone.Position + Vector3.Up, Quaternion.Identity).SetGoalData(memory);
        world.Step(5);
        // The memory must still be waiting when the caller goes on. If it had been taken here, the
        // tests would show nothing about the saving.
        Assert.Empty(TidewickWatchManager.Instance.GoalsCompleted);
    }

    /// <summary>Struck once, or lit.</summary>
    [Fact]
    public void HalfDone()
    {
        Play("DiveSite", "Boatyard/AtTheGeodes", static world =>
        {
            var (geode, rock) = (Find<BreakableGeode>(), Find<BreakableRock>());
            geode.Get<HammerHittable>().OnHammerHit(null, geode.Transform.Position, Vector3.Up);
            // The collider tells the rock which of its parts was struck. After one blow the next
            // day must find three parts left, and a geode with a health of 2.
            rock.Get<HammerHittable>().OnHammerHit(rock.GetBelow<BoxCollider>(), rock.Transform.Position, Vector3.Up);
        },
        static _ =>
        {
            Assert.Contains(World.Current.Scenes.FindAll<BreakableGeode>(), static g => g.Health == 2);
            Assert.Equal(3, Find<BreakableRock>().PartsLeft.Length);
        });

        Play("Resort", "Square/BehindTheFountain", static world =>
        {
            var candle = Assets.Load<RomanCandleController>("Square/RomanCandle").Copy(Find<TeleportZone>().Position + Vector3.Up, Quaternion.Identity);
            candle.ForceExplodeImmediately();
            world.Run(3f);
            // Makes sure that the save catches the candle in between: it has begun, and of its 8
            // shots at least one is still to come.
            Assert.InRange(candle.Fired, 1, 7);
        },
        static world =>
        {
            world.Run(12f);
            // Twelve seconds are enough for the rest. The count must go on from the saved one to
            // 8, and the fuse must stay burnt down and not be as new.
            var candle = World.Current.Scenes.FindAll<RomanCandleController>().Single(static c => c.Fired == 8);
            Assert.Equal(0.17f, candle.Transform.Find("Fuse").LocalPosition.y, 0.001f); // burnt down
        });
    }

    [Fact]
    public void TheStageBehindItsCurtainWhereverTheCrankWasLeft()
    {
        Play("Stage", "Stage/AtTheDesk", static world =>
        {
            Find<GrabbableHinge>("Crank").SetNormalizedAxisValue(0.9f);
            world.Run(1f);
            // The curtain is partly open on the first day. The next day it must be shut again, at
            // a scale of about 1, although the crank was left at 0.9.
            Assert.InRange(Curtain(), 0.1f, 0.8f);
        },
        static _ => Assert.InRange(Curtain(), 0.95f, 1.05f));

        static float Curtain() => World.Current.Scenes.FindAll<MeshRenderer>().Single(static r => r.Mesh?.Name == "leftcurtain").Transform.LocalScale.x;
    }

    [Fact]
    public void TheCastleWellWhoseCardWasTakenOut() => Play("Beach", "Beach/AtTheHut", static world =>
    {
        Find<AttachItem>("CastleWell").AttachPoints.Single().ForceDetachChildren(playEffects: false);
        // Gives the castle time to react to the missing card. The next day its left part must
        // stand upright: an Up.y of 0.99 allows a tilt of about 8 degrees.
        world.Run(6f);
    },
    static world => Assert.InRange(Find<SandCastleDisplayLocation>("CastleWell").Transform.Find("Left").Up.y, 0.99f, 1f));

    private static int Around<T>() where T : Component
    {
        var place = Find<T>().Transform.Position;
        // Counts what can be picked up within 1.5 of the machine, including things that lie there
        // anyway. So the tests compare with a count made beforehand and not with a fixed number.
        return World.Current.Scenes.FindAll<PickupableItem>().Count(i => Vector3.Distance(i.Transform.Position, place) < 1.5f);
    }

    private static int Count(string kind) => World.Current.Scenes.FindAll<WorldItem>().Count(i => i.Data?.Name == kind);

    private static void PutOn(AttachPoint point, string template, string relation)
    {
        var thing = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>(template), point.Transform.Position);
        // Gives the thing what it needs to be attached in this relation, and attaches the item
        // that comes back from it. Attached without its relation, it might not fit the machine's
        // point.
        AttachItemAssimilator.Assimilate(thing.WorldItem, [Assets.Load<AttachRelationData>(relation)], AttachItemAssimilationMode.NeedsAllRelations)
            .ForceAttachTo(point, playEffects: false, mute: true);
    }

    [Fact]
    public void InTheVendingMachine() => Play("Resort", "Square/AtTheSnacks", static world =>
    {
        var machine = Find<VendingMachineController>().Transform;
        var coin = machine.Find("Coins").Get<AttachItem>().AttachPoints[0].LastAttachedItem;
        // The coin leaves its place among the others before it goes into the slot. It lives on, so
        // it must not be told that it will be destroyed.
        coin.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        coin.ForceAttachTo(machine.Find("Slot").Get<AttachPoint>(), playEffects: false, mute: true);
        world.Run(1f);
    },
    static _ => Assert.Equal("$1.00", Find<VendingMachineController>().Transform.Find("Status").Get<Engine.Text>().Value));

    [Fact]
    public void OfAllCannonBallsTheOneThatWasTaken()
    {
        int before = 0;
        Play("DiveSite", "Boatyard/AtTheCannon", world =>
        {
            before = Count("CannonBall");
            var trigger = Find<BallCannon>().AllBelow<GrabbableHinge>().Single(static h => h.Name == "Trigger");
            var hand = Rig.Hands[1].InteractionHandController;
            for (int i = 0; i < 9; i++)
            {
                trigger.SetNormalizedAxisValue(1f);
                world.Step(2);
                // Takes the ball of the first shot, before eight more follow. It is the oldest,
                // and so the first that would have to make room if the hand didn't claim it.
                if (i == 0) hand.GrabGrabbable(Find<Unclaimed>().Get<GrabbableItem>());
                trigger.SetNormalizedAxisValue(0f);
                world.Run(0.5f);
            }
            // Nine were shot but seven are there, so two have been cleared away and the one in the
            // hand isn't among them. The next day just that one is left.
            Assert.Equal(before + 7, Count("CannonBall"));
            hand.TryRelease(applyReleaseForces: false, forced: true);
            world.Run(1f);
        },
        _ => Assert.Equal(before + 1, Count("CannonBall")));
    }

    [Fact]
    public void OnTheRodWhoseHookIsOut() => Play("Resort", "Square/AtTheQuay", static world =>
    {
        Rig.Hands[1].InteractionHandController.GrabGrabbable(Find<GrabberTool>().Get<PickupableItem>());
        world.Step(40);
        // The script attaches itself to the world and plays from there, so the object isn't needed
        // here. It presses the trigger to send out the hook and lets go later.
        _ = new InputScript("0: { right: { trigger: down } } 90: { right: { trigger: up } }", World.Current);
        world.Run(1.4f);
        // Confirms that the hook is off the rod when the game is saved. The next day there must be
        // a single hook, and it must hang on the rod again.
        Assert.False(Find<GrabberHookController>().AttachItem.HasParent);
    },
    static _ => Assert.True(World.Current.Scenes.FindAll<GrabberHookController>().Single().AttachItem.HasParent));

    /// <summary>Or it would hang in the air, and be gone for good once it is taken off.</summary>
    [Fact]
    public void OnTheHandThatWearsIt() => Play("Square", "Square/AtTheQuay", static world =>
    {
        var glove = Find<BoomerangDispenserTool>();
        Assert.True(glove.Get<AttachItem>().HasParent);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(glove.Get<PickupableItem>());
        world.Run(0.5f);
        Assert.NotNull(glove.CurrentUser);
        // The boomerang is in the air when the game is saved. The next day there may be just one
        // of it, and the glove must be back where it hung although it was worn.
        Assert.True(glove.GetBelow<BoomerangController_Tool>().TryThrow(Rig.Hands[1]));
        world.Run(0.5f);
    },
    static _ =>
    {
        Assert.True(Find<BoomerangDispenserTool>().Get<AttachItem>().HasParent);
        Assert.Single(World.Current.Scenes.FindAll<BoomerangController_Tool>());
    });

    [Fact]
    public void InABunThatAnotherBreadHasReplaced() => Play("Galley", "Galley/AtTheBuns", static world =>
    {
        var box = Find<BreadBoxController>();
        var bun = box.Transform.Find("Buns").GetBelow<AttachPoint>().LastAttachedItem;
        var sausage = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Items/Sausage"), bun.Transform.Position);
        sausage.ForceAttachTo(bun.AttachPoints.First(static p => p.Name == "Sausage"), playEffects: false, mute: true);
        box.SetTargetIndex(1);
        world.Run(3f);
        // The sausage has gone out of sight with its bun. It must still be saved, and turn up
        // within 0.2 of the box the next day.
        Assert.False(sausage.IsActive);
    },
    static _ =>
        Assert.Contains(World.Current.Scenes.FindAll<AttachItem>(), static i =>
            i.Name == "Sausage" && Vector3.Distance(i.Transform.Position, Find<BreadBoxController>().Transform.Position) < 0.2f));

    [Theory]
    [InlineData("Galley", "Galley/AtTheBuns", "BreadBox", "Bar", "Buns Bread Waffles", 1)]
    [InlineData("Forest", "Forest/AtTheFire", "Stump", "Lever", "Sweet Savoury", 1)]
    public void BehindAnotherDoor(string group, string zone, string box, string lever, string sets, int chosen)
    {
        // Looks the lever up anew at each call, because the one from the first day ends with its
        // world.
        LimitedIndirectGrabbableController Lever() => Find(box).Transform.Find(lever).Get<LimitedIndirectGrabbableController>();
        Play(group, zone, world =>
        {
            Lever().SetSnapIndex(chosen, suppressEvents: false);
            world.Run(1f);
        },
        _ =>
        {
            Assert.Equal(chosen, Lever().CurrentSnapIndex);
            // The place of a name in the list is the lever's index for it: with "Sweet Savoury"
            // and 1 it is Savoury. That set must be the one showing and the others hidden, not
            // merely the lever in its place.
            Assert.Equal([chosen], sets.Split(' ').Index().Where(s => Find(box).Transform.Find(s.Item).SceneObject.ActiveSelf).Select(static s => s.Index));
        });

        static SceneObject Find(string name) => Find<WorldItem>(name).SceneObject;
    }
}
