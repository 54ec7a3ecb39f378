/*
 * Leaves machines, items and hosts in some state, saves, and checks in a new world that they are
 * as they were and still work. The usual shape is a loop over days: each pass opens a world
 * through SavedGame.Open with the day's number, acts on day 0, makes the assertions, and ends with
 * SavedGame.Save, so the next pass starts from what this one stored. Assertions outside the day 0
 * branch thus show first that the action took hold and then that it was kept. What two days have
 * to compare is held in a local outside the loop.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;
using QuillfenVR.Computer;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using QuillfenVR.UI;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Saving;

/// <summary>The next day, machines stand as they were left, and work; and hosts remember.</summary>
public sealed class MachinesTests : IDisposable
{
    /// <summary>
    /// HalfAPuzzleTests saves to the same number, so the two classes must not run side by side.
    /// </summary>
    private const int Slot = 3;

    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    /// <summary>
    /// Starts a movement of 0.2 seconds and returns at once; the caller has to run the world at
    /// least that long before reading what the lever did.
    /// </summary>
    private static void Set(string lever, float value) => Find<LimitedIndirectGrabbableController>(lever).TweenToNormalizedAxisValue(value, 0.2f);
    /// <summary>
    /// This and the two properties below search the current world at each read, so one expression
    /// serves both the evening before the save and the day after it.
    /// </summary>
    private static AttachPoint FoundersHead => Find<CompleteGoalWhenItemAttached>("Founder").GetBelow<AttachPoint>();
    private static BrainVariableListStatusController PipsMemory =>
        Find<BrainControlledObjectInstance>("ThePip").CurrentRuntimeStatusController.AllContainedBrainStatuses[0].LocalVariableListStatus;
    private static string Shown => Find<SocialMediaMailbox>("Mailbox").SubTitleLabel.Value;

    /// <summary>And the row doesn't put another one there.</summary>
    [Fact]
    public void ADrinkThatWasMixedInACupOnTheRackStandsThere()
    {
        // Day 1 shows that the drink came back, and day 2 that saving a rack which was itself
        // loaded neither adds a cup nor loses one.
        for (int day = 0; day < 3; day++)
        {
            using var world = OpenBar(day, out var rack, out var cups);
            if (day == 0) Mix(cups[0]);
            world.Run(0.5f);
            // The length counts as well: with a fourth cup the lists differ, even if the first is
            // still the full one.
            Assert.Equal([true, false, false], cups.Select(static c => c.FluidFullPercent > 0f));
            // Measured in the rack's own space, so the way it is turned doesn't matter. A cup may
            // stand 0.02 off the line in x; the order along the row is z.
            Assert.All(cups, c => Assert.InRange(MathF.Abs(rack.ToLocalPoint(c.Transform.Position).x), 0f, 0.02f));
            SavedGame.Save(Slot);
        }
    }

    /// <summary>The next one moves up to where the first one stood.</summary>
    [Fact]
    public void OfTwoDrinksFromTheRackNoneIsLostWhileOneIsInTheHand()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = OpenBar(day, out _, out var cups);
            if (day == 0)
            {
                foreach (var cup in cups[..2]) Mix(cup);
                // The first cup is held over at the fountain for two seconds, time enough for the
                // second to move up. The save then holds two drinks that could both claim the
                // first place.
                world.Take(cups[0]);
                world.PointAt(Find<SodaMachineController>("Fountain").Transform.Position + Vector3.Up, 60);
                world.Run(2f);
            }
            // Takes the heights of the filled cups wherever they are. Two must be left, and on day
            // 1 they may differ by 0.05 at most, so one on the bar and one on the floor would
            // fail.
            var filled = World.Current.Scenes.FindAll<FluidCupNamer>().Where(static c => c.Get<FluidContainerController>().FluidFullPercent > 0f).Select(static c => c.Transform.Position.y).ToArray();
            Assert.Equal(2, filled.Length);
            if (day == 1) Assert.Equal(filled[0], filled[1], 0.05f); // on the bar, too
            SavedGame.Save(Slot);
        }
    }

    /// <param name="cups">On the rack, in the order in which they stand there.</param>
    private static TestWorld OpenBar(int day, out Transform rack, out FluidContainerController[] cups)
    {
        // Belongs to the caller, whose using disposes it.
        var world = SavedGame.Open("Galley", Slot, day, seconds: 1f);
        world.GoTo("Galley/AtTheBar");
        world.Run(1f);
        // A lambda can't capture an out parameter, so the local holds the same Transform for the
        // sorting below.
        var stand = rack = Find<AutoStockingItemRespawner>("Cups").Transform;
        // Index 0 is the cup with the lowest z in the rack's own space. Sorting matters because
        // the tests speak of the first cup, and the search promises no order.
        cups = [.. World.Current.Scenes.FindAll<FluidCupNamer>().OrderBy(c => stand.ToLocalPoint(c.Transform.Position).z).Select(static c => c.Get<FluidContainerController>())];
        return world;
    }

    /// <summary>
    /// Fills the cup by way of its own collection zone, without the fountain. The tests ask
    /// afterwards whether it holds anything, not how much.
    /// </summary>
    private static void Mix(FluidContainerController cup) =>
        cup.ParticleCollectionZone.ApplyParticleQuantity(Assets.Load<WorldItemData>("Galley/LimeSoda"), Color.White, 100f, 10f);

    [Theory]
    [InlineData(TimeOfDay.Day)]
    [InlineData(TimeOfDay.Night)]
    public void TheWheelOfTheDayFollowsWhoHasSleptSinceItWasTurned(TimeOfDay now)
    {
        // The wheel stands at 1 for day and at 0 for night. For Day, it is first turned to 0 and
        // has to be found at 1 after the time has passed.
        float here = now == TimeOfDay.Day ? 1f : 0f;
        using (var world = SavedGame.Open("Overlook", Slot, day: 0, seconds: 4f))
        {
            // Turned against the time that is coming, so a wheel that merely kept its saved place
            // would fail.
            Find<GrabbableHinge>("Wheel").SetNormalizedAxisValue(1f - here);
            world.Run(1f);
            // The guest leaves before time passes, so the wheel has to catch up when the Overlook
            // is visited again.
            world.TravelTo("Resort");
            TimeOfDayManager.Instance.LetTimePass(now);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Resort", Slot, day: 1, seconds: 1f))
        {
            world.TravelTo("Overlook");
            world.Run(1f);
            Assert.Equal(now, TimeOfDayManager.Instance.TimeOfDay);
            Assert.Equal(here, Find<GrabbableHinge>("Wheel").NormalizedAxisValue, 0.01f);
        }
    }

    [Fact]
    public void TheOvenHasOneStarfishAndKeepsItUntilItsDoorOpens()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Galley", Slot, day, seconds: 1f);
            var oven = Find<RecipeOven>().Transform;
            var door = oven.Find("Door").Get<GrabbableHinge>();
            if (day == 0)
            {
                // The starfish is set straight into the oven, at a point in the oven's own space,
                // before the door and the dial are touched.
                Assets.Load<SceneObject>("Beach/Starfish").Copy().Transform.Position = oven.ToWorldPoint(new(0f, 0.13f, 0f));
                world.Run(0.5f);
                // The upper end is the shut one, as day 1 opens the door by setting it to 0. Five
                // steps pass before the dial turns, so that the door is shut by then.
                door.LockUpper();
                world.Step(5);
                oven.Find("Dial").Get<GrabbableHinge>().LockUpper();
                world.Run(7f);
            }
            else
            {
                world.Run(3f);
                Assert.NotNull(Find<PieSliceItem>());
                // The door has stayed shut for three seconds after loading: the pie is there, but
                // the starfish must not be out yet.
                Assert.Empty(Starfish());
                door.SetNormalizedAxisValue(0f);
                world.Run(3f);
                // One and no more: a starfish that was saved both in the oven and out in the scene
                // would show up here as two.
                Assert.Single(Starfish());
            }
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TheGlobeThatLayBesideItsCushionIsBackOnItTheNextDay()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 1f);
            world.GoTo("Playground/AtTheChimes");
            world.Run(1f);
            var globe = World.Current.Scenes.FindAll<SlowMotionGlobe>(includeInactive: true).Single().Get<AttachItem>();
            // On day 0 this states where the globe starts. On the later days it is the real check,
            // since the globe was saved beside its cushion or had already been put back once.
            Assert.Equal("GlobeCushion", globe.ParentItem?.Name);
            if (day == 0)
            {
                globe.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                globe.Transform.Position += new Vector3(0.2f, 0f, 0f);
                world.Run(1f);
                // After a second it still has no parent, so it doesn't find its way back while the
                // game runs. It is the new day that returns it.
                Assert.False(globe.HasParent);
            }
            SavedGame.Save(Slot);
        }
    }

    /// <summary>Its handle is laid down when the guest quits: the balloon flew off without it.</summary>
    [Fact]
    public void ABalloonHeldByItsStringIsOnItTheNextDay()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 1f);
            world.GoTo("Playground/AtTheBalloons");
            if (day == 0)
            {
                // The balloon is put together by hand at the machine's hook, half a unit above its
                // handle, instead of by running the machine.
                var hook = Find<BalloonMakingMachine>().Transform.Find("Hook").Position;
                var handle = Assets.Load<BalloonHandle>("Playground/BalloonHandle").Copy(hook, Quaternion.Identity);
                Assets.Load<BalloonItem>("Playground/ShapedBalloon").Copy(hook + (0.5f * Vector3.Up), Quaternion.Identity)
                    .InitializeBalloon(Assets.Load<WorldItem>("Items/Duck").Copy(), handle);
                world.Take(handle);
                // The guest walks on with the string in the hand and the game is saved like that.
                // Nobody takes the handle on later days, so the balloon must come back tied to it.
                world.GoTo("Playground/AtTheHats");
            }
            world.Run(3f);
            var balloon = Find<BalloonItem>();
            Assert.NotNull(balloon.Handle);
            // They began 0.5 apart. The range leaves room for the balloon to bob, but not for one
            // that has risen for three seconds without its handle or sunk down beside it.
            Assert.InRange(balloon.Transform.Position.y - balloon.Handle.Transform.Position.y, 0.4f, 0.9f);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void AQuizThatWasLeftOnTheStageIsOnItsStandTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 1f);
            world.GoTo("Stage/OnTheStage");
            world.Run(4f);
            // Started on both days before the quiz is looked for, so what is checked is the stand
            // as it is during a performance.
            World.Current.Scenes.FindAll<TheaterController>().Single().StartPerformance(2, TheaterPerformerType.Human);
            world.Run(8f);
            var quiz = World.Current.Scenes.FindAll<TriviaCartridge>(includeInactive: true).Single(static c => c.Name == "SeaQuiz").Get<AttachItem>();
            // On day 0 this shows where the quiz starts. On day 1 it is the check: the quiz was
            // saved lying 0.6 to the side without a parent, and has to be at this point again.
            Assert.Equal("Left", quiz.ParentPoint?.Name);
            quiz.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            quiz.Transform.Position += new Vector3(-0.6f, 0f, 0f);
            world.Run(0.5f);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void NeitherATapeNorTheConsoleSwitchesTheTelevisionOnTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 1f);
            world.GoTo("LivingRoom/InMyLivingRoom");
            world.Run(3f);
            var (tape, tv) = (Find<VHSTapeController>("SleepTape"), Find<TVController>());
            if (day == 0)
            {
                tape.Setup(tape.Get<WorldItem>().Data, "Short", tape.ContentID, 1f);
                tape.Get<AttachItem>().ForceAttachTo(Find<VCRController>("Recorder").GetBelow<AttachPoint>(), playEffects: false, mute: true);
                world.Run(6f);
                // The end at 0 is where the console is on, as day 1 finds it.
                Find<GameConsole>().GetBelow<GrabbableHinge>().SetNormalizedAxisValue(0f);
                world.Run(1f);
                Assert.True(tv.IsOn);
                // Turned off last, so that the save holds a tape in the recorder and a running
                // console beside a dark screen. Left on, the television would tell nothing on day
                // 1.
                tv.TurnOff();
            }
            else
            {
                Assert.True(tape.Get<AttachItem>().HasParent);
                // The console must still be on, since one that had lost its power couldn't have
                // woken the television anyway.
                Assert.Equal((true, false), (Find<GameConsole>().IsPoweredOn, tv.IsOn));
                // The tape came back in the recorder, and the guest must still be able to take
                // hold of it there.
                Assert.True(tape.Get<GrabbableItem>().Enabled);
            }
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void ATapeFromTheWheelStillSaysItsSongTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("LivingRoom", Slot, day, seconds: 1f);
            if (day == 0)
            {
                // A song is played first because the label is compared below with the songs that
                // have been listened to.
                MusicManager.Instance.Play(Assets.Load<MusicSongCollectionData>("Sounds/Beach"), World.Current.Scenes.FindAll<MusicSource>()[0], 0f, 0f, false, 0f, 0);
                world.Run(0.5f);
                var taken = Find<AttachPoint>("CassetteAttachPoint3").FirstAttachedItem;
                taken.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                // Laid away from the wheel, beside the maker. The tape is known below by having no
                // parent, so it must not be attached to anything when the game is saved.
                taken.Transform.Position = Find<WorldItem>("Maker").Transform.Position + new Vector3(-0.75f, 0f, -0.1f);
                world.Run(1f);
            }
            // Fails with no loose tape as well as with two, so it catches both a lost one and a
            // copy.
            var tape = Assert.Single(World.Current.Scenes.FindAll<CassetteTape>(), static t => !t.WorldItem.GetPropertyItem<AttachItem>().HasParent);
            Assert.Contains(tape.Label.Value, MiscAudioDataManager.Instance.MusicSongsListenedTo.Select(static s => s.SongName));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void AMendedDiskIsWholeTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 1f);
            world.GoTo("GuestRoom/AtMyDesk");
            world.Run(0.5f);
            var disk = Find<FloppyDiskController>("JokeDisk");
            if (day == 0) disk.SetRepairState(FloppyDiskController.DiskRepairState.Patched);
            // Whole isn't enough: the line below also wants the disk's own contents, so a mended
            // disk that came back with other data would fail.
            Assert.Equal(FloppyDiskController.DiskRepairState.Patched, disk.RepairState);
            Assert.Equal("OldJokes", disk.DiskData.Name);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TheLodgesIceThatHasBegunToMeltIsStillThere()
    {
        for (int day = 0; day < 2; day++)
        {
            // Twelve seconds pass on both days before the ice is looked for, so that it has begun
            // to melt when the first day is saved.
            using var world = SavedGame.Open("Mountain", Slot, day, seconds: 12f);
            var ice = Find<IceBlockWithItem>("IceBlockWithItem");
            // Just above zero: the ice has begun to melt but is still a block. This makes sure
            // that the save holds that state and not ice which is still frozen through.
            if (day == 0) Assert.InRange(ice.WorldItem.GetPropertyItem<TemperatureItem>().TemperatureCelsius, 0.01f, 1f);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TheLampsOverTheCanvasShineOn()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 0.3f);
            world.GoTo("Studio/AtTheEasel");
            world.Run(0.5f);
            var canvas = Find<Painting.Drawing>();
            if (day == 0) canvas.Transform.Find("Lamps/Green/Button").Get<PushableButton>().LockUpper();
            world.Run(0.3f);
            // The green lamp is index 1. The other two must stay dark as well, so a canvas that
            // came back with all its lamps lit would fail.
            Assert.Equal([false, true, false], Enumerable.Range(0, 3).Select(canvas.IsLampOn));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void ADiskIsInTheDriveOrSticksOutAsItWasLeft()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 1f);
            world.GoTo("GuestRoom/AtMyDesk");
            world.Run(1.5f);
            var drive = Find<FloppyDriveController>("Drive");
            if (day == 0) drive.ForceAttachDisk(Find<FloppyDiskController>("JokeDisk"), accept: true);
            // A disk that sticks out still counts for HasDisk, but CurrentDisk is null. Days 0 and
            // 1 give (true, true), and day 2, after the ejection, gives (true, false).
            Assert.Equal((true, day < 2), (drive.HasDisk, drive.CurrentDisk != null));
            // Comes after the assertion, so that day 1 still checks the disk which was put in the
            // day before, and leaves the other state for day 2.
            if (day == 1) drive.EjectDisk();
            world.Run(1f);
            SavedGame.Save(Slot);
        }
    }

    [Theory] // a machine, and what it has made of a starfish
    [InlineData("WaffleIron", "Items/Waffle")]
    [InlineData("Press", "Items/Parcel")]
    public void AStarfishOnThePlateFreesItselfOnceItIsTakenOff(string machine, string food)
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Galley", Slot, day, seconds: 1f);
            var plate = Find<WorldItem>(machine).Transform.Find("Plate").Get<AttachPoint>();
            if (day == 0)
            {
                var above = plate.Transform.Position + (Vector3.Up * 0.3f);
                var starfish = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Beach/Starfish"), above);
                var item = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>(food), above);
                world.Step(2);
                // Both foods hold the starfish, but each takes it in by a call of its own. An item
                // that isn't a waffle has to be a DehydratedFoodItem.
                if (item.TryGet(out WaffleItem waffle)) waffle.RenderItemToWaffle(starfish, instant: true);
                else item.Get<DehydratedFoodItem>().PackFood(starfish);
                // The relation is read from the plate itself, so the same lines fit the iron and
                // the press.
                AttachItemAssimilator.Assimilate(item, [plate._AllowedRelations[0].RelationData], AttachItemAssimilationMode.NeedsAllRelations)
                    .ForceAttachTo(plate, playEffects: false, mute: true);
            }
            else
            {
                world.Run(4f);
                Assert.Empty(Starfish());
                // Four seconds on the plate have not freed the starfish, so it is the taking off
                // that must do it, within the four seconds that follow, and once.
                plate.ForceDetachChildren(playEffects: false);
                world.Run(4f);
                Assert.Single(Starfish());
            }
            SavedGame.Save(Slot);
        }
    }

    private static WorldItem[] Starfish() => Array.FindAll(World.Current.Scenes.FindAll<WorldItem>(), static i => i.Name == "Starfish");

    /// <summary>For the play, they dress as soon as a guest sits down.</summary>
    [Fact]
    public void ThePlayersOnStageKeepTheHatsThatAGuestGaveThem()
    {
        for (int day = 0; day < 2; day++)
        {
            // Opened for just 0.1 seconds, so that on day 0 the hats are given before the players
            // have dressed. The four seconds below leave time for the costumes.
            using var world = SavedGame.Open("Stage", Slot, day, seconds: 0.1f);
            Bot[] players = [Find<Bot>("TheBolt"), Find<Bot>("TheFizz")];
            if (day == 0)
            {
                foreach (var player in players)
                    Assets.Load<AttachItem>("Wardrobe/PaperHat").Copy().ForceAttachTo(player.HatAttachPoint, playEffects: false, mute: true);
            }
            world.Run(4f);
            // Sorted, because either player may be the Captain. That both costumes are on matters
            // for the next line: before that, a hat would have had nothing to withstand.
            Assert.Equal(["Captain", "Gull"], players.Select(static p => p.CostumeData.Name).Order());
            // Compares the template, so a hat that came with the costume isn't taken for the one
            // from the guest.
            Assert.All(players, static p => Assert.Equal("PaperHat", p.HatAttachPoint.FirstAttachedItem?.SceneObject.Template));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void KnowTheirThingsAgain()
    {
        Vector3 place, stick;
        using (var world = new TestWorld())
        {
            Resort.Open("DiveSite/Boatyard");
            world.Run(1f);
            place = Find<PickupableItem>("P3").Transform.Position;
            // P3 is pushed away from its place, which was noted just before. On day 1 it must
            // first be more than 0.05 from there, and within 0.02 once the lever has been thrown.
            Find<PickupableItem>("P3").Rigidbody.Position += new Vector3(0.1f, 0.3f, 0.1f);
            Find<BoatSlip>("BoatSlip").Restore(0.5f);
            Find<FlagHoist>("FlagHoist").Restore(0.7f); // the fourth flag, at the top
            Find<PickupableItem>("FloatStick").Rigidbody.Position += new Vector3(0.4f, 0.3f, 0f); // off the table, and its twin with it
            // The next cube is chosen before the check is asked for, so the save has to keep two
            // things: which cube it is and the light that the check left on.
            world.PushIn(Find<PushableButton>("NextCube"));
            world.PushIn(Find<PushableButton>("CheckCube"));
            // The ball starts 1.5 behind the target's origin and flies forward at 8, so the flag
            // goes up through a hit and not by being set.
            Assets.Load<Body>("Boatyard/CannonBall").Copy(Target.ToWorldPoint(new(0f, 0.8f, -1.5f)), Quaternion.Identity).Velocity = 8f * Target.Forward;
            world.Run(2f);
            Assert.Equal((true, true), (IsTargetHit, IsCubeChecked));
            // Noted after the two seconds, when the stick has had time to come to rest, so day 1
            // is measured against where it lies and not where it was let go.
            stick = Find<PickupableItem>("FloatStick").Transform.Position;
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("DiveSite/Boatyard", Slot, day: 1, seconds: 1f))
        {
            Assert.Equal(0.5f, Find<BoatSlip>("BoatSlip").Progress, 0.01f);
            Assert.Equal(0.7f, Find<FlagHoist>("FlagHoist").NormalizedAxisValue, 0.001f);
            Assert.Equal((true, true), (IsTargetHit, IsCubeChecked));
            Assert.Equal("Two Lighthouses", Find<PuzzleCubeStasisChecker>().Transform.Find("Name").Get<Engine.Text>().Value);
            // The piece must still be out of place here. If loading had tidied it up, the lever
            // below would have nothing to bring back and its check would pass for nothing.
            Assert.NotInRange(Vector3.Distance(place, Find<PickupableItem>("P3").Transform.Position), 0f, 0.05f);
            Assert.InRange(Vector3.Distance(stick, Find<PickupableItem>("FloatStick").Transform.Position), 0f, 0.1f);
            // Several levers may bear this name; the one that is meant has Pins beside it under
            // the same parent.
            World.Current.Scenes.FindAll<GrabbableHinge>().First(static h => h.Name == "Lever" && h.Transform.Parent.Find("Pins") != null).TweenToNormalizedAxisValue(1f, 0.2f);
            world.Run(0.5f);
            Assert.InRange(Vector3.Distance(place, Find<PickupableItem>("P3").Transform.Position), 0f, 0.02f);
        }
    }

    private static Transform Target => Find<FloatingTargets>("Targets").Transform.Find("Left");
    private static bool IsTargetHit => Target.Find("Flag").SceneObject.ActiveSelf;
    /// <summary>
    /// Any tint but white counts as checked, whichever color the light has.
    /// </summary>
    private static bool IsCubeChecked => Find<PuzzleCubeStasisChecker>().Transform.Find("Light1").Get<MeshRenderer>().Tint != Color.White;

    [Fact]
    public void TheFishTerminalShowsThePageThatWasOpen()
    {
        string fish = null;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort/Market", Slot, day, 1f);
            var terminal = Find<InformationTerminalDisplay>();
            string first = terminal.Selected.FishWorldItem.Name;
            if (day == 0) world.PushIn(terminal.Transform.Find("Next/Button").Get<PushableButton>());
            world.Run(1f);
            // Set once, on day 0 after the button was pushed. On day 1 it is no longer null and so
            // keeps the fish of the day before.
            fish ??= terminal.Selected.FishWorldItem.Name;
            // On day 0 the page was turned, so fish is not first and the pair is (fish, false). On
            // day 1 the terminal opens on that page without a push, so first is already fish:
            // (fish, true).
            Assert.Equal((fish, day == 1), (terminal.Selected.FishWorldItem.Name, fish == first));
            SavedGame.Save(Slot);
        }
    }

    /// <summary>From afar it shows a copy, which was made before there was anything to see.</summary>
    [Fact]
    public void AComputerThatIsOnShowsItsPictureFromAfarTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            if (day == 0)
            {
                world.GoTo("GuestRoom/AtMyDesk");
                Find<ComputerController>("Computer").Enabled = true;
                world.Run(0.5f);
            }
            // Day 1 comes straight here and never goes to the desk, so the computer has to draw
            // its picture without the guest having stood before it.
            world.GoTo("GuestRoom/AtMyMirror");
            world.Run(5f);
            var system = Find<ComputerOS>("System");
            var view = system.GetBelow<QuillfenVR.UI.UIContext>(includeInactive: true);
            // One program runs, and its own view is switched off at this distance but has been
            // drawn at least once. Without that drawing the copy would have nothing to show.
            Assert.Equal((1, false, true), (system.GetRunningPrograms().Length, view.Enabled, view.DrawCount > 0));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TheComputerShowsTheHalfWrittenReplyAfterATripAndTheNextDay()
    {
        string begun = "";
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo("GuestRoom/AtMyDesk");
            if (day == 0)
            {
                Complete("PillowThrown");
                Find<ComputerController>("Computer").Enabled = true;
                world.Run(4f);
                Find<ComputerOS>("System").RunProgram("email");
                world.Step(2);
                var first = Mail.GetBelow<Widget_EmailEntry>().Button;
                // A click is two events, down and then up, handed straight to the button of the
                // mail entry.
                foreach (var kind in (UIInteractionEventType[])[UIInteractionEventType.PointerDown, UIInteractionEventType.PointerUp])
                    first.HandleInteractionEvent(default, new UIInteractionEvent(kind));
                Choose(world);
                // Noted before the room is switched off. It is compared after the trip on day 0
                // and after loading on day 1.
                begun = Reply;
                var room = Mail.GetAbove<QuillfenVR.SceneManagement.ScenePlace>().SceneObject;
                // Switching the room off and on stands for the trip: the screen goes to sleep and
                // wakes within one session, without a save.
                room.SetActive(false);
                world.Run(0.5f);
                room.SetActive(true);
            }
            world.Run(2f);
            Assert.Equal(begun, Reply);
            // Day 1 chooses once more, because a reply that shows the old words but no longer
            // takes a key would not be of use.
            if (day == 0) SavedGame.Save(Slot);
            else Choose(world);
        }

        static void Choose(TestWorld world)
        {
            // The text has to change through the key, whatever it says then, so the helper fits
            // both an empty reply and one that was begun.
            string before = Reply;
            world.Run(0.5f);
            Mail.OnKeyDown('0');
            world.Run(0.5f);
            Assert.NotEqual(before, Reply);
        }
    }

    private static ComputerProgram Mail => Find<ComputerOS>("System").GetProgram("email");
    private static string Reply => Mail.Transform.Find("Thread/Compose/Words").Get<Engine.Text>().Value;

    [Theory] // what stands open or is on, and from where
    [InlineData("DiveSite", "Boatyard/AtTheRollerDoor", "Boatyard/AtTheScales", typeof(LiftController))]
    [InlineData("Resort", "LivingRoom/InMyLivingRoom", "GuestRoom/AtMyDesk", typeof(TVController))]
    public void IsAsItWasLeft(string group, string here, string elsewhere, Type machine)
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(group, Slot, day, 1f);
            world.GoTo(here);
            world.Run(0.5f);
            // The type comes as a value and can't be a type argument, so the components are
            // searched for the first that is an instance of it. It must also be an ISetByHand for
            // the cast below.
            var found = World.Current.Scenes.FindAll<Component>().First(machine.IsInstanceOfType);
            if (day == 0)
            {
                ((ISetByHand)found).Restore(1f);
                world.Run(0.5f);
                // Going away and back comes before the save, so that the state has to outlast both
                // the trip and the night.
                world.GoTo(elsewhere);
                world.GoTo(here);
                world.Run(0.5f);
            }
            // One pattern serves both cases: a lift has to be open to exactly 1, a television has
            // to be on, and anything else fails.
            Assert.True(found is LiftController { Opening: 1f } or TVController { IsOn: true });
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void ALeverOnTheCubesBenchStandsAsItWasThrown()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite/AtTheCube", Slot, day, 1f);
            var lever = Find<AttachPoint>("Levers").FirstAttachedItem.GetBelow<GrabbableHinge>();
            // Events are let through, so that whatever listens to the lever hears of the throw. On
            // day 1 nobody throws it, and the index must be 2 all the same.
            if (day == 0) lever.SetSnapIndex(2, suppressEvents: false);
            world.Run(0.5f);
            Assert.Equal(2, lever.CurrentSnapIndex);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void ACrankOfYesterdayMovesNothingBeforeItIsTurned()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo("Playground/AtTheGears");
            world.Run(0.5f);
            var (crank, next) = (Find<CrankController>("G1"), Find<Transform>("G2"));
            if (day == 0) crank.Get<GrabbableHinge>().SetNormalizedAxisValue(0.8f);
            // Noted before the crank is touched. If yesterday's 0.8 counted as a fresh turn, the
            // next gear would swing as soon as the grip is taken; up to 10 degrees are allowed for
            // the taking itself.
            var before = next.Rotation;
            world.Take(crank.Transform.Find("Grip"));
            Assert.InRange(Quaternion.Angle(before, next.Rotation), 0f, 10f);
            world.HoldButton(false);
            SavedGame.Save(Slot);
        }
    }

    /// <summary>Without anybody touching the lever once more.</summary>
    [Theory]
    [InlineData("Resort", "Playground/AtTheCards", "Across", "Dot")]
    [InlineData("DiveSite", "Boatyard/AtTheWoodBench", "Hue", "Dab")]
    public void WhatALeverShowsIsShownTheNextDay(string group, string zone, string lever, string shown)
    {
        // Indexes 0 and 1 hold what the two days show, and index 2 the look before the lever was
        // moved. The color is null where there is no material.
        var seen = new (Vector3, Color?)[3];
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(group, Slot, day, 1f);
            world.GoTo(zone);
            if (day == 0)
            {
                seen[2] = Look();
                Find<Transform>(lever).GetBelow<LimitedIndirectGrabbableController>().SetNormalizedAxisValue(0f);
            }
            world.Run(1f);
            seen[day] = Look();
            SavedGame.Save(Slot);
        }
        Assert.Equal(seen[0], seen[1]);
        // Equal days alone would also be had from a lever that does nothing, so the look must have
        // changed from what it was at first.
        Assert.NotEqual(seen[2], seen[1]);

        (Vector3, Color?) Look() => (Find<Transform>(shown).LocalPosition, Find<MeshRenderer>(shown).Material?.Color);
    }

    [Fact]
    public void StageLampsKeepTheirColorAndTheWoodBenchItsWord()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo("Stage/AtTheDesk");
            world.Run(0.5f);
            if (day == 0) world.PushIn(Find<Transform>("Red").GetBelow<PushableButton>());
            // Checked before the journey, while the guest is still at the stage. On day 1 the
            // button isn't pushed, so the red has to come from the save.
            Assert.Equal(Color.Red, Find<StageController>().LampColor);

            world.TravelTo("DiveSite", Assets.Load<TeleportZoneData>("Boatyard/AtTheWoodBench"));
            var word = Find<Woodworking>().Transform.Find("Preview").Get<Engine.Text>();
            // A mug laid on the letters makes the bench write MUG.
            if (day == 0) Assets.Load<SceneObject>("Items/Mug").Copy(word.Transform.Parent.Find("Letters").Position, Quaternion.Identity);
            world.Run(1f);
            Assert.Equal("MUG", word.Value);
            // The mugs are cleared away before the save, so on day 1 the word can't be read off
            // one that still lies there.
            foreach (var mug in World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name == "Mug").ToArray()) EngineObject.Destroy(mug.SceneObject);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TheWoodBenchKeepsItsWordBesideAnotherThing()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite/AtTheWoodBench", Slot, day, 1f);
            var (word, board) = (Find<Woodworking>().Transform.Find("Preview").Get<Engine.Text>(), Find<Woodworking>().Transform.Find("Letters"));
            if (day == 0)
            {
                // The duck lies there before the mug comes and stays after it has gone, in the
                // night too. Loading must not read it and write its word over MUG.
                Find<PickupableItem>("LetterDuck").Rigidbody.Position = board.ToWorldPoint(new(-0.1f, -0.07f, 0f));
                world.Run(0.5f);
                var mug = Assets.Load<SceneObject>("Items/Mug").Copy(board.ToWorldPoint(new(0.1f, 0f, 0f)), Quaternion.Identity);
                world.Run(0.5f);
                EngineObject.Destroy(mug);
            }
            world.Run(0.5f);
            Assert.Equal("MUG", word.Value);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void AHostDancesTheNextDayAsItWasTaught()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo("Lounge/InTheLounge");
            var hand = Rig.Hands[1].InteractionHandController;
            // There is a figurine to teach with on day 0 alone; null on day 1 makes both blocks
            // below fall away.
            var figure = day == 0 ? Assets.Load<BotStatueController>("Wardrobe/Figurine").Copy(hand.Transform.Position, Quaternion.Identity) : null;
            if (figure != null)
            {
                figure.Setup(Assets.Load<BotCostumeData>("Wardrobe/Captain"));
                world.Step(2);
                hand.GrabGrabbable(figure.GrabbableItem);
                // The figurine is moved to and fro while it is held, and that is the dance. It is
                // then let go without any force, so that the release adds no throw.
                world.PushMouse(new(200f, 100f), 45);
                world.PushMouse(new(-200f, 50f), 45);
                hand.TryRelease(applyReleaseForces: false, forced: true);
            }
            world.Run(0.5f);
            var dancer = Find<Transform>("Led");
            var before = dancer.Position;
            world.Run(0.4f);
            // More than 0.02 within 0.4 seconds: it has to be dancing and not just standing there
            // in its costume.
            Assert.True(Vector3.Distance(before, dancer.Position) > 0.02f);
            Assert.Equal("Captain", dancer.GetBelow<BotStatueController>().CostumeData.Name);
            // The save is made with the figurine in the hand again, so a lesson that has just
            // begun must not take the place of the dance already learned.
            if (figure != null)
            {
                hand.GrabGrabbable(figure.GrabbableItem); // the next dance isn't ready by the evening
                world.Run(0.2f);
            }
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void WhatWasWeighedLiesOnThePanTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite/AtTheScales", Slot, day, 1f);
            var (pan, weight) = (Find<Body>("Pan"), Find<Body>("IronWeight"));
            // Set 0.02 above the pan, so that it settles onto it by itself during the three
            // seconds.
            if (day == 0) weight.SetPose(pan.Position + new Vector3(0f, 0.02f, 0f), Quaternion.Identity);
            world.Run(3f);
            // Measured against the pan and not against a fixed height, since the pan may move
            // under the weight.
            Assert.InRange(weight.Position.y - pan.Position.y, -0.01f, 0.01f);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void WaterThatWasLeftInTheBathIsToBeSeen()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort/InMyBathroom", Slot, day, 1f);
            var tub = World.Current.Scenes.FindAll<BathTubController>().Single().Get<FluidContainerController>();
            if (day == 0) tub.FillToAmount(tub.StartingFluidData, 0.5f, TemperatureManager.ROOM_TEMPERATURE_CELSIUS);
            world.Run(0.5f);
            // The level alone isn't enough: water whose color has no alpha would be in the tub but
            // not to be seen.
            Assert.Equal((0.5f, true), (MathF.Round(tub.FluidFullPercent, 2), tub.FluidColor.a > 0f));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TheSmoothieTableKnowsItsOwnGlassesFromThoseThatTheGuestBrings()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Beach/AtTheFruit", Slot, day, 1f);
            var table = Find<SmoothieTableController>("SmoothieTable");
            // Each day the guest brings a tumbler of his own, 2 to the left on day 0 and 3 on day
            // 1, so that the new one isn't put into the old.
            Assets.Load<PickupableItem>("Items/Tumbler").Copy(table.Transform.Position + (Vector3.Left * (2f + day)), Quaternion.Identity);
            // Counted with the guest's tumbler already there, so the difference below is what the
            // table itself adds.
            int before = Glasses.Length;
            table.UnlockSmootieComponents();
            // On day 0 the table sets out two glasses and one of them breaks, so on day 1 it has
            // to add one. If it took the guest's tumblers for its own, it would add none.
            Assert.Equal(day == 0 ? 2 : 1, Glasses.Length - before);
            // SmoothiePart tells the table's glasses from the guest's, so it is certain that one
            // of its own breaks.
            EngineObject.DestroyNow(Glasses.First(static g => g.Get<SmoothiePart>() is not null).SceneObject); // one breaks
            SavedGame.Save(Slot);
        }
    }

    /// <summary>The clerk has the table laid again each day.</summary>
    [Fact]
    public void TheSmoothieTableStandsAsItWasLeft()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Beach/AtTheFruit", Slot, day, 1f);
            var table = Find<SmoothieTableController>("SmoothieTable");
            // On the last day a glass is gone before the table is laid, so this day tests the
            // replacing and day 1 the plain keeping.
            if (day == 2) EngineObject.DestroyNow(Glasses.First(g => g.Transform.IsBelow(table.Transform)).SceneObject);
            table.UnlockSmootieComponents();
            var blender = table.GetBelow<BlenderController>().Get<FluidContainerController>();
            if (day == 0) blender.FillToAmount(Assets.Load<WorldItemData>("Galley/LimeSoda"), 0.5f, TemperatureManager.ROOM_TEMPERATURE_CELSIUS);
            world.Run(1f);
            // Counts what stands within 1.2 of the table, so that a glass elsewhere at the beach
            // can neither help nor harm.
            var glasses = Glasses.Where(g => Vector3.Distance(g.Transform.Position, table.Transform.Position) < 1.2f).ToArray();
            Assert.Equal((2, 1), (glasses.Length, glasses.Count(g => g.Transform.IsBelow(blender.Transform))));
            // Between 0.2 and 0.5 apart: two glasses put into the same place would be too near
            // each other.
            Assert.InRange(Vector3.Distance(glasses[0].Transform.Position, glasses[1].Transform.Position), 0.2f, 0.5f);
            // The day stands on both sides and so can't fail; it is there to be read in the
            // message when the level is wrong.
            Assert.Equal((day, 0.5f), (day, MathF.Round(blender.FluidFullPercent, 1)));
            SavedGame.Save(Slot);
        }
    }

    private static WorldItem[] Glasses => [.. World.Current.Scenes.FindAll<WorldItem>().Where(static i => i.Data is { Name: "Tumbler" })];

    [Fact]
    public void EachDayHasItsCreditForPrizes()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Arcade", Slot, day, 1f);
            var counter = World.Current.Scenes.FindAll<RedemptionCenter>().Single();
            // Day 1 starts with 1000 again although 900 was saved, for the credit is meant for one
            // day. The sign on the counter has to say the same as the balance.
            Assert.Equal((1000, "1000"), (counter.Balance, counter.Transform.Find("Balance").Get<Engine.Text>().Value));
            counter.GetBelow<GrabbableSlider>().SetSnapIndex(0, suppressEvents: false);
            counter.GetBelow<GrabbableHinge>().SetNormalizedAxisValue(1f);
            world.Run(1f);
            // The prize at index 0 costs 100, which leaves 900 of the 1000.
            Assert.Equal(900, counter.Balance);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TheSeaChestGivesItsTreasureOnce()
    {
        int coins = 0;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite/AtTheRuin", Slot, day, 2f);
            var lid = World.Current.Scenes.FindAll<TreasureChestController>().Single().Transform.Find("Lid").Get<GrabbableHinge>();
            // The lid is freed on day 0 alone. On day 1 it has to open without that.
            if (day == 0) lid.SetIsRestricted(false);
            lid.TweenToNormalizedAxisValue(1f, 0.3f);
            world.Run(1f);
            // The day's number is also the lid's value: 0 shuts it on day 0, and 1 leaves it open
            // on day 1. The assertion expects the same with 1f * day.
            lid.TweenToNormalizedAxisValue(day, 0.3f); // it is shut for the night
            world.Run(1f);
            int found = World.Current.Scenes.FindAll<WorldItem>().Count(static i => i.Data?.Name == "ChocolateCoin");
            if (day == 0) coins = found;
            // On day 0 the coins are compared with themselves, so just the lid is tested. On day 1
            // the lid has been opened a second time, and the number must not have grown.
            Assert.Equal((coins, 1f * day), (found, lid.NormalizedAxisValue));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void IceOnOfferIsNobodysYet()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("VEROdirav", Slot, day, 2f);
            if (day == 0) Set("Lever", 1f); // from pies to ice cream
            world.Run(8f);
            // The machine puts a scoop on offer by itself. If the one from the evening before were
            // kept as well, there would be two.
            Assert.Single(World.Current.Scenes.FindAll<IceCreamScoopController>(), static s => s.Name == "ChocolateScoop");
            SavedGame.Save(Slot);
        }
    }

    /// <summary>Let go, it would have sprung back: it doesn't take the guest along at once.</summary>
    [Fact]
    public void ALeverThatWasInTheHandStandsWhereItRests()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Mountain", Slot, day, 1f);
            if (day == 0) Complete("WarmLodge");
            world.Run(6.2f);
            world.GoTo("Mountain/InTheGondola");
            var lever = World.Current.Scenes.FindAll<GondolaController>().Single().Transform.Find("Cart/Lever").Get<GrabbableHinge>();
            if (day == 0)
            {
                world.Take(lever.Transform.Find("Grip"));
                // Pulls step by step, 60 at most, and stops as soon as the lever takes hold. The
                // save then finds it still in the hand and pulled.
                for (int i = 0; i < 60 && !lever.IsActivated; i++) world.PointAt(lever.Transform.ToWorldPoint(new(0f, 0.02f, 0.16f)), 1);
            }
            else world.Step(5);
            // True on day 0, where the hand holds it. On day 1 there is no hand, and it must be at
            // rest after five steps.
            Assert.Equal(day == 0, lever.IsActivated);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void ThePostKeepsWhatItHasSentDown()
    {
        string sent = null;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("VEROdirav", Slot, day, 3f);
            var post = World.Current.Scenes.FindAll<DeliveryBotController>().First();
            var tray = post.GetBelow<AttachPoint>(includeInactive: true);
            if (day == 0) post.ReceiveItem(SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Items/Duck"), post.Transform.Position));
            // Waits by whole seconds, 20 at most, and ends early once the transfer is over. Where
            // none is running it doesn't wait.
            for (int i = 0; i < 20 && post.TransferringItem; i++) world.Run(1f);
            Assert.NotNull(tray.FirstAttachedItem);
            // Kept from day 0. Day 1 hands nothing to the post, so the same thing has to be on the
            // tray from the save.
            sent ??= tray.FirstAttachedItem.Name;
            Assert.Equal(sent, tray.FirstAttachedItem.Name);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void PrizesThatNobodyTakesWaitAndMakeRoomForOthers()
    {
        for (int day = 0, before = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            world.GoTo("Arcade/InTheArcade");
            // None on day 0. On day 1 it must be the 8 that were left the evening before, which
            // the last assertion of the loop puts into before.
            Assert.Equal(before, Count());
            for (int i = 0; i < 8; i++)
            {
                Find<SlotMachineController>().GetBelow<GrabbableHinge>().SetNormalizedAxisValue(1f);
                world.Run(6f);
            }
            // Nine is the limit and not the sum: day 1 begins with 8 and pulls eight times more,
            // yet there must not be more than on day 0.
            Assert.Equal(9, Count());
            var hand = Rig.Hands[1].InteractionHandController;
            // Once it has been in the hand and let go, a prize is no longer found as a SlotPrize,
            // so 9 become 8.
            hand.GrabGrabbable(Find<SlotPrize>().GrabbableItem);
            world.Step(2);
            hand.TryRelease(applyReleaseForces: false, forced: true);
            Assert.Equal(before = 8, Count());
            SavedGame.Save(Slot);
        }

        static int Count() => World.Current.Scenes.FindAll<SlotPrize>().Length;
    }

    [Fact]
    public void PrizesStayOnTheirTrayWhileTheGuestIsFarAway()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo("Arcade/InTheArcade");
        var machine = Find<SlotMachineController>();
        for (int i = 0; i < 3; i++)
        {
            machine.GetBelow<GrabbableHinge>().SetNormalizedAxisValue(1f);
            world.Run(6f);
        }
        // Follows just those that lie on the tray now, so a prize which fell beside it earlier
        // isn't held against the machine. The tray is a box in the machine's own space.
        var prizes = World.Current.Scenes.FindAll<SlotPrize>().Where(OnTray).ToArray();
        // Without this, Assert.All would pass on an empty array.
        Assert.NotEmpty(prizes);
        world.GoTo("Studio/AtTheEasel");
        world.Run(2f);
        world.GoTo("Arcade/InTheArcade");
        world.Run(1f);
        // Asks the same objects again instead of searching anew, so one that was swapped for
        // another couldn't pass for it.
        Assert.All(prizes, p => Assert.True(OnTray(p), p.Name));

        // Of two crowns, one may fly off beside it.
        bool OnTray(SlotPrize prize) => machine.Transform.ToLocalPoint(prize.Transform.Position) is { x: > -0.28f and < 0.28f, y: > 0.7f, z: > -0.45f };
    }

    [Fact]
    public void KeepWhatWasBoughtAtTheArcade()
    {
        using (var world = new TestWorld())
        {
            Resort.Open("Resort");
            world.GoTo("Arcade/AtThePrizes");
            var counter = Find<RedemptionCenter>("Counter");
            counter.GetBelow<GrabbableSlider>().SetSnapIndex(4, suppressEvents: false);
            // The slider chooses and the lever buys, so the order counts: pulled first, the lever
            // would pay for whatever was chosen before.
            counter.GetBelow<GrabbableHinge>().SetNormalizedAxisValue(1f);
            world.Run(1f);
            Assert.NotNull(Find<PickupableItem>("PlushSquid"));
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Resort.Open("Resort");
            world.GoTo("Arcade/AtThePrizes");
            // Nothing is bought in this session, so the squid can't come from anywhere but the
            // save.
            Assert.NotNull(Find<PickupableItem>("PlushSquid"));
        }
    }

    [Fact]
    public void AreFoundAsTheyWereLeft()
    {
        string destination;
        using (var world = new TestWorld())
        {
            Resort.Open("Resort");
            world.Run(0.5f);
            Set("FridgeDoor", 1f);
            // 0.375 of a full turn is 135 degrees, which is the angle expected in the second
            // session.
            Find<GrabbableSpinner>("Wheel").Restore(0.375f);
            world.Run(1f);
            Find<CrushableItem>("SodaCan").SetState(CrushableItem.CrushState.Crushed);
            PipsMemory.SetVariable("tookPhoto", true);
            world.GoTo("Square/AtThePost");
            world.Run(1f);
            Set("Dial", 0f);
            Find<GrabbableSlider>("Zoom").SetNormalizedAxisValue(0.9f);
            Find<AttachItem>("PropellerCap").ForceAttachTo(FoundersHead, playEffects: false, mute: true);
            var glove = Find<AttachItem>("BoomerangGlove");
            // The glove is taken off its place and moved away. Afterwards there must be one: not
            // none, and not a second one back where it belongs.
            glove.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            glove.Transform.Position += new Vector3(-0.5f, 0.2f, 0f);
            world.Run(1f);
            // Read after the dial has had its second, and kept as text, so the test needn't know
            // which destination the dial picks at 0.
            destination = Shown;
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Resort.Open("Resort"); // where the guest was, at the post: the terrace falls asleep as soon as it is built
            world.GoTo("Resort/AtTheStove");
            world.Run(1f);
            Assert.True(Find<PickupableItem>("IceLolly") is { Enabled: true, Rigidbody.IsKinematic: false }, "The fridge is open, and nothing can be taken out of it");
            var lockedUp = World.Current.Scenes.FindAll<PickupableItem>().First(static i => i.Name == "Duck-4");
            // The locker must still be shut here, or the check after the bolt is drawn would prove
            // nothing.
            Assert.False(lockedUp.Enabled);
            Assert.True(PipsMemory.GetBoolVariable("tookPhoto"));
            World.Current.Scenes.FindAll<BoltLocksDoor>().Single().GetBelow<GrabbableSlider>().TweenToNormalizedAxisValue(0f, 0.2f);
            world.Run(0.5f);
            Assert.True(lockedUp.Enabled, "Who unlocks the locker can't take what is in it");
            Assert.Equal(135f, Find<GrabbableSpinner>("Wheel").RotationAngle, 1f);
            // Looks at the shape that is shown and not at the stored state, so a can that is
            // crushed in name but still looks whole would fail.
            Assert.Contains(World.Current.Scenes.FindAll<CrushableItem>(), static c => c.Transform.Find("Flat").SceneObject.ActiveSelf);
            world.GoTo("Square/AtThePost");
            world.Run(1f);
            Assert.Equal(destination, Shown);
            Assert.Equal(0.9f, Find<GrabbableSlider>("Zoom").NormalizedAxisValue, 0.05f);
            Assert.Equal("PropellerCap", FoundersHead.FirstAttachedItem?.Name);
            Assert.Single(World.Current.Scenes.FindAll<AttachItem>(), static i => i.Name == "BoomerangGlove");
            SaveStateManager.Instance.SetSaveStateIndex(-1);
        }
    }

    [Fact]
    public void AChestThatWasOpenedStaysSoAndHasOneTreasure()
    {
        for (int day = 0; day < 4; day++)
        {
            using var world = SavedGame.Open("DiveSite/AtTheRuin", Slot, day, 2f);
            var chest = World.Current.Scenes.FindAll<TreasureChestController>().Single().Transform;
            var lid = chest.Find("Lid").Get<GrabbableHinge>();
            if (day == 0)
            {
                foreach (var (hole, key) in new[] { ("Hole1", "EelKey"), ("Hole2", "CoralKey") })
                    Assets.Load<AttachItem>($"DiveSite/{key}")
                        .Copy(Vector3.Up, Quaternion.Identity)
                        .ForceAttachTo(chest.Find(hole).GetBelow<AttachPoint>(), playEffects: false, mute: true);
                var dial = chest.Find("Padlock/Dial").Get<GrabbableHinge>();
                world.Take(dial);
                // Turns the dial as a guest would, with 2 of mouse movement at each step, until it
                // snaps to index 2. The limit of 300 steps keeps a stuck dial from hanging the
                // test.
                for (int i = 0; i < 300 && dial.CurrentSnapIndex != 2; i++)
                {
                    Input.Mouse.ReportMove(default, new Vector2(2f, 0f));
                    world.Step();
                }
                world.HoldButton(false);
                world.Run(2f);
            }
            // Asserted on all four days, though keys and dial are used on the first: the padlock
            // has to stay away and the lid free.
            Assert.Equal((false, false), (chest.Find("Padlock").SceneObject.ActiveSelf, lid.IsRestricted));
            // The lid stays down until day 2, so the treasure goes through two saves before
            // anybody has seen it.
            if (day == 2) lid.TweenToNormalizedAxisValue(1f, 0.3f);
            world.Run(2f);
            // No coins while the lid is down on days 0 and 1, and 4 when it is raised on day 2.
            // Day 3 finds it already opened and must count 4 again, not 8.
            Assert.Equal(day < 2 ? 0 : 4, World.Current.Scenes.FindAll<WorldItem>().Count(static i => i.Data?.Name == "ChocolateCoin"));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TheGamesRoomShowsTheGameThatWasChosen()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Mountain/Mountain_GamesRoom", Slot, day, 1f);
            // Day 0 chooses and day 1 looks without touching the dial, so the name of the game at
            // index 0 has to follow from the save.
            if (day == 0) Find<GrabbableHinge>("Dial").SetSnapIndex(0, suppressEvents: false);
            else Assert.Equal("Ice Hockey", Find<Engine.Text>("Game").Value);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void ThereAreNoMoreCoinsInTheChestTheNextDay()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("DiveSite", Slot, day, seconds: 1f);
            // The goal is completed on day 0 alone, so the later days rely on the save to keep the
            // rock open.
            if (day == 0) GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>("Goals/RockOpened"));
            world.GoTo("SmugglersRock/OnTheRock");
            world.Run(2f);
            // The same 3 on all three days: if the chest were filled anew beside the coins from
            // the save, there would be 6 on day 1.
            Assert.Equal(3, world.Scenes.FindAll<PickupableItem>().Count(static i => i.Name.StartsWith("Coin", StringComparison.Ordinal)));
            SavedGame.Save(Slot);
        }
    }

    [Theory] // iron weights on the plate, and whether they open the way down
    [InlineData(1, false)]
    [InlineData(int.MaxValue, true)]
    public void BallastLiesTheNextDayAsItWasLeft(int number, bool opens)
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite", Slot, day, seconds: 1f);
            if (day == 0) GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>("Goals/RockOpened"));
            world.GoTo("SmugglersRock/OnTheRock");
            var plate = Find<PhysicsWeightPlatform>("Plate");
            // Searches below the plate's own ScenePlace, because an iron weight also lies at the
            // scales of the DiveSite.
            var weights = plate.GetAbove<ScenePlace>().AllBelow<PickupableItem>().Where(static i => i.Name.StartsWith("IronWeight", StringComparison.Ordinal)).ToArray();
            if (day == 0)
            {
                world.PointAt(plate.Transform.Position, 250); // it stands behind the guest
                // Take gives what there is when asked for more, so int.MaxValue means all the
                // weights and the test needn't know how many there are.
                foreach (var weight in weights.Take(number))
                {
                    world.Take(weight);
                    world.PutOn(plate.Transform.Position + (Vector3.Up * 0.15f));
                }
                world.Run(2f);
            }
            world.GoTo("DiveSite/OnTheSeaBed"); // the rock falls asleep
            world.Run(1f);
            world.GoTo("SmugglersRock/OnTheRock");
            world.Run(2f);
            // Whether the link to the whale is active tells whether the way down is open. One
            // weight is too little and all of them are enough, also after the rock has slept and
            // woken.
            Assert.Equal(opens, TeleportManager.Instance.IsLinkBetweenZonesActive(TeleportManager.Instance.CurrentZoneData, Assets.Load<TeleportZoneData>("DiveSite/AtTheWhale")));
            // In the case with one weight the way is shut either way, so this line is what shows
            // that the weight still lies there.
            Assert.Contains(weights, w => Vector3.Distance(w.Transform.Position, plate.Transform.Position) < 0.15f);
            SavedGame.Save(Slot);
        }
    }
}
