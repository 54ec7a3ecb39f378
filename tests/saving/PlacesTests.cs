/*
 * Checks that what lies, hangs, flies or is held in the game's places is still there, once and in
 * the same state, after a journey or after a save and a load. The usual path is a loop over days:
 * a world is opened on Slot, day 0 arranges something, the state is checked, the game is saved,
 * and the world is disposed before the next day opens another. SavedGame.Open takes place, slot,
 * day and seconds; tests that need steps in between create a TestWorld, set ContinueSavedGame.Slot
 * and only then call Resort.Open. Objects belong to one world, so what is compared across days is
 * kept as names, positions or numbers. Some tests never save and only travel away and back within
 * one world.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Saving;

/// <summary>The player goes away and comes back, and another day once more.</summary>
public sealed class PlacesTests : IDisposable
{
    /// <summary>
    /// One slot serves all tests here. That works because xUnit runs the cases of one class one
    /// after another, and Dispose empties the slot between them.
    /// </summary>
    private const int Slot = 3;

    /// <summary>
    /// xUnit makes a new instance for each case, each InlineData row included, and disposes it
    /// afterwards even if an assertion failed. So day 0 of the next case can't meet the saved game
    /// of the last one.
    /// </summary>
    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    /// <summary>
    /// Compares the sorted names of what lies about at three moments: after settling, after a
    /// journey there and back, and after loading. A lost thing shortens the list and a doubled one
    /// lengthens it, so one comparison finds both.
    /// </summary>
    [Theory]
    [InlineData("Resort")]
    [InlineData("Square")]
    [InlineData("Galley")]
    [InlineData("GuestRoom")]
    [InlineData("Playground")]
    [InlineData("Beach")]
    [InlineData("DiveSite")]
    [InlineData("Overlook")]
    [InlineData("VEROdirav")]
    [InlineData("Hiking")]
    [InlineData("Forest")]
    [InlineData("Void")]
    [InlineData("Geyser")]
    [InlineData("SunkenShip")]
    public void NothingIsLostNorDoubled(string place)
    {
        // Declared outside both worlds, and as strings, because the objects of the first world are
        // gone when the second one is compared with it.
        string[] first;
        using (var world = new TestWorld())
        {
            Resort.Open(place);
            world.Step(20);
            // Heights are noted after 20 steps and looked at again 180 steps later. What has sunk
            // by more than 0.3 in between had nothing to lie on, whereas a little settling is
            // allowed.
            var laid = LooseThings();
            world.Step(180);
            // The thing itself is tested first, so that no position is read from one that has gone
            // meanwhile. The failing things are turned into sentences, so that Assert.Empty prints
            // their names.
            Assert.Empty(laid.Where(static l => l.Thing && l.Thing.Transform.Position.y < l.Height - 0.3f).Select(static l => $"{l.Thing.Name} fell off where it lay"));
            first = Things();
            // Both have to be read before the journey, since they tell where the player is now.
            // The zone is needed to come back to the very same spot.
            var (home, zone) = (MultiSceneController.Instance.CurrentSceneGroup.Name, TeleportManager.Instance.CurrentZoneData);
            // The destination must be another scene group, or nothing would be left and entered
            // again: from the Resort it is the Beach, from anywhere else the Resort.
            world.TravelTo(home == "Resort" ? "Beach" : "Resort");
            world.TravelTo(home, zone);
            Assert.Equal(first, Things());
            // Saved after the journey, whose result has just been found equal to the first list. A
            // difference after loading therefore comes from saving or loading and not from
            // travelling.
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            // Has to be set before the place is opened, as in the other tests that continue by
            // hand.
            ContinueSavedGame.Slot = Slot;
            Resort.Open(place);
            // As many steps as the first world had before its list was taken, 20 and 180, so that
            // both lists are taken at the same age.
            world.Step(200);
            Assert.Equal(first, Things());
        }
    }

    /// <summary>
    /// Guards against a save whose cost grows with the square of the number of things. The limit is
    /// no fixed time but a multiple of what making the things cost on the same machine, so it holds
    /// on slow and fast ones alike.
    /// </summary>
    [Fact]
    public void WhoHasLeftThousandsOfThingsAboutHardlyWaitsForASave()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.Step(20);
        // MeasureSave calls the manager directly instead of going through SavedGame.Save, so the
        // slot is chosen here, and set to -1 again at the end.
        SaveStateManager.Instance.SetSaveStateIndex(Slot);
        var (lemon, root) = (Assets.Load<SceneObject>("Items/Lemon"), Find<SceneController>().TransientRoot);
        double before = Worked;
        // The integer division makes a grid of 40 by 75: i = 41 gives x = 0.2 and z = 0.2, i =
        // 2999 gives x = 7.8 and z = 14.8. Kinematic bodies stay up there at 30, so no falling
        // heap adds work of its own.
        for (int i = 0; i < 3000; i++) lemon.Copy(new(i % 40 * 0.2f, 30f, i / 40 * 0.2f), Quaternion.Identity, root).Get<Body>().IsKinematic = true;
        double making = Worked - before;
        world.Step();
        // The least of three runs counts, since a single one may include work that has nothing to
        // do with saving, such as compiling on first use or collecting garbage.
        Assert.InRange(Enumerable.Range(0, 3).Min(static _ => MeasureSave()), 0, 3 * making); // if each were compared with all others, it would be 20 times and more
        SaveStateManager.Instance.SetSaveStateIndex(-1);

        static double MeasureSave()
        {
            double start = Worked;
            // Without async the work is finished when the call returns; otherwise part of it could
            // fall outside the measured span.
            SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
            return Worked - start;
        }
    }

    /// <summary>Seconds that this process has worked so far: what else the machine does meanwhile doesn't count.</summary>
    private static double Worked => System.Environment.CpuUsage.TotalTime.TotalSeconds;

    [Theory] // much is laid out only for who has been there before
    [InlineData("Resort")]
    [InlineData("Beach")]
    [InlineData("Mountain")]
    public void WhoHasReachedEverythingFindsNothingDoubled(string place)
    {
        string[] first;
        // The first world reaches the goals and records what that laid out; the second one must
        // arrive at the same list from the saved game alone.
        using (var world = new TestWorld())
        {
            Resort.Open(place);
            world.Step(30);
            // Goals are completed only after 30 steps in the open place, and all that can be
            // loaded are, whatever place they belong to.
            foreach (var goal in Assets.LoadAll<GoalData>()) GoalManager.Instance.CompleteGoal(goal);
            world.Run(7f); // the cable car takes six
            // Taken after the goals have had their effect, so that the list holds what they laid
            // out as well.
            first = Things();
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Resort.Open(place);
            world.Step(400);
            Assert.Equal(first, Things());
        }
    }

    /// <summary>
    /// Gives the host a starfish directly into his inventory and looks for exactly that one item
    /// there after loading. Single fails on an empty inventory as well as on a doubled gift.
    /// </summary>
    [Fact]
    public void HostsStillHaveWhatTheyWereGiven()
    {
        using (var world = new TestWorld())
        {
            Resort.Open("Resort");
            world.Step(30);
            var pip = World.Current.Scenes.FindAll<Bot>().Single();
            // Has to come before the gift: he would part with it again before the save, and there
            // would be nothing left to check.
            pip.ParentInstance.UnregisterIfNeeded(); // he would give it back
            pip.SpawnPrefabIntoInventory(null, Assets.Load<SceneObject>("Beach/Starfish"));
            world.Step(10);
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Resort.Open("Resort");
            world.Step(10);
            Assert.Equal("Starfish", World.Current.Scenes.FindAll<Bot>().Single().InventoryController.GetCurrentContentsItems().Single().Name);
        }
    }

    [Theory] // and where the guest was last
    [InlineData("TheIris", "Galley/AtTheBoard")] // from where one sees the square, but not her
    [InlineData("ShyFigure", "Square/AtTheFountain")]
    public void WhoWasGivenGlassesWearsThemTheNextDay(string who, string leftAt)
    {
        // Both days run the same lines, and only day 0 puts the glasses on. The assertion thus
        // proves the arrangement on day 0 and the loading on day 1. The world is declared inside
        // the loop, so it is disposed before the next day opens.
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            // The wearer is looked at from the fountain on both days, wherever the guest was when
            // the game was saved.
            world.GoTo("Square/AtTheFountain");
            var nose = Find<AttachItem>(who).AllBelow<AttachPoint>().Single(static p => p.Name == "Glasses");
            if (day == 0) Assets.Load<AttachItem>("Wardrobe/SunGlasses").Copy(nose.Transform.Position, Quaternion.Identity).ForceAttachTo(nose, playEffects: false, mute: true);
            Assert.NotNull(nose.FirstAttachedItem);
            // Leaving before the save is the point of the second argument: the game is saved from
            // a place from which the wearer may not be near.
            world.GoTo(leftAt);
            SavedGame.Save(Slot);
        }
    }

    /// <summary>
    /// A thing held out is neither in the inventory nor lying about. It must be held out again at
    /// about the same place after loading, and the offer must still be able to end.
    /// </summary>
    [Fact]
    public void WhatAHostHoldsOutHeStillHoldsOutTheNextDay()
    {
        Vector3 offered;
        using (var world = new TestWorld())
        {
            Resort.Open("Resort");
            world.Step(30);
            var pip = World.Current.Scenes.FindAll<Bot>().Single();
            pip.EjectPrefab(null, Assets.Load<SceneObject>("Beach/Starfish"), new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
            // Time for the arm to come out, so that the position noted next is that of the
            // finished gesture.
            world.Run(1.5f);
            offered = Starfish.Position;
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            SharedRandom.Seed(2); // he leans a little more than with 1, and the table is full
            ContinueSavedGame.Slot = Slot;
            Resort.Open("Resort");
            world.Run(2f);
            Assert.InRange(Vector3.Distance(offered, Starfish.Position), 0f, 0.3f); // he may look elsewhere now
            world.Run(30f); // nobody wants it
            // After half a minute it must be at least 0.1 lower than it was offered. A starfish
            // that had merely been put back into the air, with nobody holding it, would pass the
            // distance check above but not this one.
            Assert.True(Starfish.Position.y < offered.y - 0.1f);
        }
    }

    /// <summary>Who went on with it finds it in view, or where the least nod shows it: there is no room before the board.</summary>
    [Theory]
    [InlineData("PostcardApple", "Resort/AtThePostcards", "Resort/AtThePostcards")]
    [InlineData("Sandwich", "Resort/AtTheTable", "Resort/AtThePostcards")]
    [InlineData("PostcardApple", "Resort/AtThePostcards", "Arcade/AtTheOffice")]
    public void WhatWaitedInAHandIsFoundTheNextDay(string name, string takenAt, string leftAt)
    {
        // True only for the first row, where the guest takes the thing and quits at the same spot.
        // The other rows carry it elsewhere, and the position check below expects the opposite of
        // them.
        bool liesWhereItWas = takenAt == leftAt;
        var below = new RayHit[16];
        Vector3 before;
        using (var world = new TestWorld())
        {
            Resort.Open("Resort");
            world.Step(30);
            world.GoTo(takenAt);
            before = Thing().Transform.Position;
            world.Take(Thing());
            Input.Mouse.Report(MouseControl.Right, true);
            world.Run(1f);
            if (!liesWhereItWas) world.Travel(leftAt);
            // It may come before its place is awake.
            if (leftAt.StartsWith("Arcade", StringComparison.Ordinal)) Thing().Transform.SetParent(Thing().GetSceneController().TransientRoot);
            // Makes sure of the starting point: if it had slipped out of the hand on the way, the
            // rest would check a thing that merely lay about.
            Assert.True(Thing().IsCurrInHand);
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            // Opened in the Square and not where the guest quit, so that the thing's place is
            // entered by travelling, as it is again on the second visit.
            Resort.Open("Square");
            for (int visit = 0; visit < 2; visit++)
            {
                world.GoTo("Square/AtTheFountain");
                world.GoTo(leftAt);
                world.Run(1f);
                // In viewport coordinates 0 to 1 spans the picture and z is the distance ahead.
                // The lower limit of -0.1 for y allows for a thing just below the edge, which a
                // small nod brings into view; above z = 3 it would be out of reach.
                var seen = Rig.HMDCamera.WorldToViewport(Thing().Transform.Position);
                Assert.InRange(seen.x, 0.1f, 0.9f);
                Assert.InRange(seen.y, -0.1f, 0.9f);
                Assert.InRange(seen.z, 0.3f, 3f);
                // Looks straight down from the thing's middle for 0.1, leaving out the layer of
                // the hands, since a hand beneath it is no support.
                int count = Physics.RaycastAll(Thing().PhysicsItem.Middle, Vector3.Down, below, 0.1f, ~LayerSettings.Mask("Hands"));
                // Only the first count entries were filled by this call, so the rest of the buffer
                // is cut off. The ray may meet the thing itself or another loose one; a hit on
                // something that can't be picked up is needed.
                Assert.Contains(below[..count], static h => h.Collider.GetAbove<PickupableItem>() is null); // else it would hang in the air
                // Checks both ways: the first row must find it within 0.02 of its old place, while
                // the others must not, since it was carried off.
                Assert.Equal(liesWhereItWas, Vector3.Distance(before, Thing().Transform.Position) < 0.02f);
            }
            // A click takes what hangs in the air, and the next one lets it go.
            for (int click = 0; click < 2 && name == "Sandwich"; click++)
            {
                if (click == 0)
                {
                    // Placed in reach of the rig and put to sleep, so that it hangs still until
                    // the first click. The second click needs no placing, because the thing is in
                    // the hand by then.
                    Thing().Rigidbody.SetPose(Rig.Origin.ToWorldPoint(new(0.25f, 1.32f, 0.62f)), Quaternion.Identity);
                    Thing().Rigidbody.Sleep();
                    world.PointAt(Thing().Transform.Position, 60);
                }
                world.HoldButton(true);
                world.Step(10);
                world.HoldButton(false);
                world.Step(60);
                // Asked 60 steps after the button was let go: after the first click it must still
                // be held without the button, after the second it must not.
                Assert.Equal(click == 0, Thing().IsCurrInHand);
            }
        }

        // Searched anew at each call, since the object of the second world is another one than
        // that of the first. Single also makes each use a check that it hasn't been doubled.
        PickupableItem Thing() => World.Current.Scenes.FindAll<PickupableItem>().Single(i => i.Name == name);
    }

    /// <summary>It came out of a slot, which has been filled again since.</summary>
    [Fact]
    public void ARoastingStickInHandIsLaidDownTheNextDay()
    {
        using (var today = SavedGame.Open("Forest", Slot, 0, 1f))
        {
            var taken = World.Current.Scenes.FindAll<Skewer>().First().Get<AttachItem>();
            // Read before the stick is taken, because afterwards its ParentPoint no longer leads
            // to the slot.
            var slot = taken.ParentPoint;
            today.Take(taken);
            today.Run(1f);
            today.PointAt(World.Current.Scenes.FindAll<PickupableItem>().First(static i => i.Name == "Marshmallow").Transform.Position, 60);
            today.Run(5f);
            // Fills the slot at once, so that on the next day the stick from the hand can't simply
            // return to where it came from.
            slot.Refill(immediate: true, playAudio: false);
            SavedGame.Save(Slot);
        }
        using var tomorrow = SavedGame.Open("Forest", Slot, 1, 2f);
        // Of all the skewers exactly one may be without a parent: the one that was in the hand.
        var stick = World.Current.Scenes.FindAll<Skewer>().Single(static s => !s.Get<AttachItem>().HasParent);
        float height = stick.Transform.Position.y;
        // A sleeping body stays in the air even if nothing carries it. Woken up, it has a second
        // to fall, and the height afterwards tells whether it really lay on something.
        stick.Get<Body>().Wake();
        tomorrow.Run(1f);
        Assert.Equal(height, stick.Transform.Position.y, 0.02f);
    }

    [Fact]
    public void TheCallBandIsOnTheSameArmTheNextDay()
    {
        using (SavedGame.Open("Square", Slot, 0, 1f))
        {
            // Put on the hand with index 1. The order of Rig.Hands matters below, where the
            // expected pair says that index 0 has no band and index 1 has one.
            Rig.Hands[1].Get<WristbandUser>().AttachExistingWristband(Assets.Load<WristbandController>("Progression/CallBand").Copy());
            Complete("BandOnArm");
            SavedGame.Save(Slot);
        }
        using var tomorrow = SavedGame.Open("Square", Slot, 1, 1f);
        Assert.Equal([false, true], Rig.Hands.Select(static h => h.Get<WristbandUser>().Band != null));
    }

    /// <summary>The rooms of the house stand close to one another.</summary>
    [Theory]
    [InlineData("DressingRoom/InMyDressingRoom", 1.4f, 1.25f)]
    [InlineData("Bathroom/InMyBathroom", -1.5f, 1.5f)]
    public void WhatFallsBeforeAWallStaysOnThisSide(string zone, float right, float ahead)
    {
        // Drops a hat close to a wall behind which another room begins. Rooms that the player
        // isn't in may be switched off, and the hat with them if it were counted among their
        // things.
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo(zone);
        var here = TeleportManager.Instance.CurrentZone;
        // Reckoned from the zone and its direction: right and ahead come from the row, and 0.4 is
        // the height from which the hat falls.
        var before = here.Transform.ToWorldPoint(new(right, 0.4f, ahead));
        // Laid below the root of the current zone. Half a second later it must still be active, so
        // it hasn't been handed to the room behind the wall.
        var hat = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Wardrobe/PaperHat"), before, parent: here.GetTransientSceneRoot());
        world.Run(0.5f);
        Assert.True(hat.ActiveInHierarchy);
    }

    /// <summary>It came with the terrace, where nobody has been so far.</summary>
    [Fact]
    public void IceInAFreezerIsStillIceTheNextDay()
    {
        using (var world = new TestWorld())
        {
            // Opens the terrace's own place first and leaves it before the save, so that the ice
            // is saved while the guest is elsewhere and loaded into a game that starts in the
            // Resort.
            Resort.Open("Overlook");
            world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Square/AtTheFountain"));
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Resort", Slot, day: 1, seconds: 2f))
        {
            var cubes = World.Current.Scenes.FindAll<TemperatureItem>().Where(static t => t.Name == "IceCube").ToArray();
            // Needed before Assert.All, which is content with an empty list.
            Assert.NotEmpty(cubes);
            Assert.All(cubes, static c => Assert.InRange(c.TemperatureCelsius, -20f, 0f));
        }
    }

    /// <summary>Whoever took it away and lost it isn't shut out for good.</summary>
    [Theory]
    [InlineData(false, "")]
    [InlineData(true, "")]
    [InlineData(true, "lost")]
    [InlineData(true, "laid down")] // then there is no second one
    public void TheTrailsGateHasItsDiskTheNextDay(bool isBroken, string becomes)
    {
        // Three days, because a replacement may work once and fail the second time: what was saved
        // on day 1 already contains the result of a load.
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Hiking", Slot, day, 1f);
            var gate = World.Current.Scenes.FindAll<BrainControlledModule_HikingGate>().Single();
            if (day == 0 && isBroken) gate.Break(null);
            world.Run(3f);
            var drive = gate.GetBelow<FloppyDriveController>();
            // One disk in all, whichever way the last day ended. A new one beside the one that was
            // laid down would fail here, and so would a lost one that isn't replaced.
            var disk = Assert.Single(World.Current.Scenes.FindAll<FloppyDiskController>());
            Assert.Equal(isBroken, disk.GrabbableItem.Enabled);
            // An unbroken gate has the disk in its drive, where it can't be grabbed. A broken one
            // has let go of it, though the disk may still hang at the drive, as the next check
            // shows.
            Assert.Equal(isBroken ? null : disk, drive.CurrentDisk);
            // Null stands for a disk without parent. That is expected only on days 1 and 2 of the
            // row "laid down"; on day 0, and on each day of "lost", a disk hangs at the drive.
            Assert.Equal(day > 0 && becomes == "laid down" ? null : drive.Transform, disk.AttachItem.ParentPoint?.AttachItem.Transform);
            // Destroyed on each day, not just the first, so days 1 and 2 must each bring a new
            // one.
            if (becomes == "lost") EngineObject.Destroy(disk.SceneObject);
            if (becomes == "laid down" && day == 0)
            {
                disk.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                // Set down on the ground near the player, away from the drive. Days 1 and 2 leave
                // it alone and must find it still detached.
                disk.AttachItem.Rigidbody.SetPose(Rig.Origin.ToWorldPoint(new(0.3f, 0.1f, 0.3f)), Quaternion.Identity);
                world.Run(1f);
            }
            SavedGame.Save(Slot);
        }
    }

    /// <summary>
    /// Moves a disk to another place through its saved state and comes back. The gate, finding its
    /// drive empty, must not make up for a disk that still exists elsewhere.
    /// </summary>
    [Fact]
    public void TheGateGetsNoSecondDiskForOneThatLayInTheForest()
    {
        using (var world = SavedGame.Open("Hiking", Slot, day: 0, seconds: 1f))
        {
            Find<BrainControlledModule_HikingGate>().Break(null);
            world.Run(3f);
            var disk = World.Current.Scenes.FindAll<FloppyDiskController>().Single();
            // The state has to be built before the disk is destroyed, as it is all that remains of
            // it for the journey. In the Forest a disk is made from it again, which stands for one
            // that was carried there.
            var carried = disk.WorldItem.BuildWorldItemState(representsInstance: true);
            EngineObject.Destroy(disk.SceneObject);
            world.TravelTo("Forest", Assets.Load<TeleportZoneData>("Forest/AtTheFire"));
            carried.InstantiateItemFromSerializedInfo(Rig.Origin.ToWorldPoint(new(0.3f, 0.1f, 0.3f)), Quaternion.Identity);
            world.Run(1f);
            world.TravelTo("Hiking", Assets.Load<TeleportZoneData>("Hiking/AtTheGate"));
            SavedGame.Save(Slot);
        }
        using (SavedGame.Open("Hiking", Slot, day: 1, seconds: 2f)) Assert.Single(World.Current.Scenes.FindAll<FloppyDiskController>());
    }

    /// <summary>
    /// A leaning container filled to the rim would lose some if it were set upright, shaken or
    /// filled anew on loading. The quantity before the save must therefore be found again.
    /// </summary>
    [Fact]
    public void AMugThatLeansOnSomethingHasSpiltNothingTheNextDay()
    {
        float before = 0f;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            var mug = Find<FluidContainerController>("Mug");
            if (day == 0)
            {
                // Shifted sideways and lifted a little, so that it comes down on something beside
                // it and stays tilted. The angle is checked next, since an upright mug would prove
                // nothing.
                mug.PickupableItem.Rigidbody.Position += new Vector3(0.4f, 0.02f, 0f);
                world.Run(2f);
                Assert.InRange(Vector3.Angle(mug.Transform.Up, Vector3.Up), 10f, 40f);
                mug.FillToAmount(Assets.Load<WorldItemData>("Items/Water"), 0.9f, 20f); // to the rim, and over it
                world.Run(1f);
                // Measured a second after filling, when what runs over the rim has left the mug;
                // otherwise the loss would be taken for one caused by loading.
                before = mug.ParticleCollectionZone.GetTotalQuantity();
                SavedGame.Save(Slot);
            }
            else Assert.Equal(before, mug.ParticleCollectionZone.GetTotalQuantity(), 0.5f);
        }
    }

    /// <summary>The kitchenette begins right behind the bathroom's wall.</summary>
    [Fact]
    public void WhatLiesInTheTubIsThereForWhoComesBack()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.Run(1f);
        world.GoTo("Bathroom/InMyBathroom");
        // The lemon is given the root of the current zone, but its position is close to the wall
        // that another room shares. Leaving and returning must wake it together with the bathroom.
        var lemon = Assets.Load<PickupableItem>("Items/Lemon").Copy(new(11.69f, 4.6f, -9.72f), Quaternion.Identity, TeleportManager.Instance.CurrentZone.GetTransientSceneRoot());
        world.Run(2f);
        world.Travel("Square/AtTheFountain");
        world.Run(1f);
        world.Travel("Bathroom/InMyBathroom");
        Assert.True(lemon.IsActive);
    }

    /// <summary>The reach of the shop next door ends on the bar's table.</summary>
    [Fact]
    public void WhatStandsOnATableStandsThereForWhoComesBack()
    {
        using var world = new TestWorld();
        Resort.Open("Mountain/AtTheSnowBar");
        world.Run(2f);
        var mill = Find<WorldItem>("Cinnamon").Transform;
        // A copy of the position after two seconds of settling. The transform itself stays in use
        // across both journeys, so it can be asked again at the end.
        var place = mill.Position;
        world.Travel("Mountain/AtTheHotTub");
        world.Run(1f);
        world.Travel("Mountain/AtTheSnowBar");
        world.Run(1f);
        Assert.InRange(Vector3.Distance(mill.Position, place), 0f, 0.01f);
    }

    /// <summary>However often one quits in another place, nothing creeps to the edge of its shelf.</summary>
    [Fact]
    public void WhatLayStillLiesStillTheNextDay()
    {
        var places = new List<Vector3>();
        // Each day measures the crown four seconds after loading, then leaves for the Mountain and
        // saves there.
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Square", Slot, day, 4f);
            places.Add(Find<WorldItem>("Crown").Transform.Position);
            world.TravelTo("Mountain");
            SavedGame.Save(Slot);
        }
        // The first day is compared with the last, not each with the one before, so that small
        // shifts which add up from load to load are noticed. The limit is 0.005 over two loads.
        Assert.InRange(Vector3.Distance(places[0], places[^1]), 0f, 0.005f);
    }

    /// <summary>What lies in a place that sleeps may lose its support there: a host takes it, a shelf is filled anew.</summary>
    [Theory] // visits since the game was loaded, and metres per second squared
    [InlineData(1, 9.81f)]
    [InlineData(2, 1.62f)]
    public void WhatStoodOnSomethingThatIsGoneFallsTheNextDay(int visits, float gravity)
    {
        Vector3[] ways = [default, Vector3.Right, default]; // one goes, one is moved, one is switched off
        // Gives Block0, Block1 and Block2. These are the upper blocks; the one beneath each has
        // the same name with "Below" added.
        string[] names = [.. ways.Select(static (_, i) => $"Block{i}")];
        float[] before;
        using (var today = SavedGame.Open("Square", Slot, 0, 1f))
        {
            var zone = TeleportManager.Instance.CurrentZone;
            for (int i = 0; i < names.Length; i++)
                foreach (int floor in (int[])[0, 1])
                {
                    // Three pairs side by side at x = -0.3, 0 and 0.3 from the zone's middle. The
                    // lower blocks start at 0.05 and the upper ones at 0.14, one step of 0.09
                    // apart.
                    var block = Assets.Load<SceneObject>("Boatyard/BrickBlock")
                        .Copy(zone.Position + new Vector3((0.3f * i) - 0.3f, 0.05f + (0.09f * floor), 0.5f), Quaternion.Identity, zone.GetTransientSceneRoot());
                    block.Name = names[i] + (floor == 0 ? "Below" : "");
                }
            today.Run(3f);
            before = Heights();
            SavedGame.Save(Slot);
        }
        // Opened in the Resort, so that the blocks wait in a place where the guest isn't. The
        // supports are taken away only after the wanted number of visits.
        using var tomorrow = SavedGame.Open("Resort", Slot, day: 1, seconds: 1f);
        for (int i = 0; i < visits; i++)
        {
            tomorrow.GoTo("Square/AtTheFountain");
            tomorrow.Run(1f);
            // As long as the supports are there, a visit may move nothing by more than 0.002.
            // Otherwise a fall that came too early would go unnoticed.
            Assert.Equal(before, Heights(), static (a, b) => MathF.Abs(a - b) < 0.002f);
            tomorrow.GoTo("Resort/AtThePostcards");
        }
        EngineObject.DestroyNow(Block("Block0Below").SceneObject);
        // From x = 0 to 0.5, so it comes to lie beyond the third pair at 0.3 and carries nothing
        // any more.
        Block("Block1Below").Position += Vector3.Right * 0.5f;
        Block("Block2Below").SceneObject.SetActive(false);
        // From 0.09 up the fall takes about 0.14 seconds at 9.81 and 0.33 at 1.62. The two seconds
        // that follow suffice for both.
        tomorrow.Physics.Gravity = new(0f, -gravity, 0f);
        tomorrow.GoTo("Square/AtTheFountain");
        tomorrow.Run(2f);
        // Zip pairs the height now with the one before, so Second minus First is the way fallen.
        // It should be about the 0.09 between two blocks: 0 would mean that a block still hangs,
        // much more that it fell through the ground.
        Assert.All(Heights().Zip(before), static h => Assert.InRange(h.Second - h.First, 0.07f, 0.1f));

        // Inactive ones are included, because the blocks are looked up while their place sleeps
        // and one of them has been switched off.
        static Transform Block(string name) => World.Current.Scenes.FindAll<WorldItem>(includeInactive: true).Single(i => i.Name == name).Transform;
        float[] Heights() => [.. names.Select(static n => Block(n).Position.y)];
    }

    /// <summary>
    /// Here the support vanishes between two loads and not within one game. The upper block has to
    /// stay on day 1 and come down on day 2.
    /// </summary>
    [Fact]
    public void WhatStoodOnSomethingThatIsGoneFallsAlsoTwoDaysLater()
    {
        float before = 0f;
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Square", Slot, day, 2f);
            var place = TeleportManager.Instance.CurrentZone.Position + new Vector3(0f, 0.05f, 0.5f);
            if (day == 0)
                foreach (string name in (string[])["Below", "Above"])
                {
                    Assets.Load<SceneObject>("Boatyard/BrickBlock").Copy(place, Quaternion.Identity, TeleportManager.Instance.CurrentZone.GetTransientSceneRoot()).Name = name;
                    place.y += 0.09f;
                }
            world.Run(2f);
            // The lower block is marked only after loading, so it still carries the upper one on
            // day 1. By day 2 it does so no longer.
            if (day == 1) Find<PickupableItem>("Below").Add<LaidOutAnew>();
            float height = Find<PickupableItem>("Above").Transform.Position.y;
            // before is always the height of the previous day: between days 0 and 1 nothing may
            // change, between days 1 and 2 the block must sink by about 0.08, nearly the 0.09 by
            // which the two were laid apart.
            if (day > 0) Assert.Equal(day == 1 ? 0f : 0.08f, before - height, 0.02f);
            before = height;
            SavedGame.Save(Slot);
        }
    }

    [Fact] // on a journey no time goes by in which it could fall
    public void WhatLayOnTheDrawnShelfIsOnTheGroundForWhoTravelsThereTheNextDay()
    {
        float before = 0f;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("GuestRoom", Slot, day, 1f);
            world.TravelTo("Beach");
            if (day == 0)
            {
                var gesture = Find<GestureToolSelector>();
                var middle = Rig.CameraTransform.Position + new Vector3(0f, -0.15f, 0.45f);
                // A shelf 0.6 wide, a little below eye level and 0.45 in front of the camera. The
                // duck is then placed in the shelf's own coordinates.
                gesture.PlaceToolShelf(middle + (Vector3.Left * 0.3f), middle + (Vector3.Right * 0.3f));
                // Named Mine, so that it can be told from other ducks on both days.
                Assets.Load<SceneObject>("Items/Duck").Copy(gesture.Transform.Find("Shelf").ToWorldPoint(new(0.17f, 0.02f, 0.05f)), Quaternion.Identity, TeleportManager.Instance.CurrentZone.GetTransientSceneRoot()).Name = "Mine";
            }
            world.Run(2f);
            float height = Find<PickupableItem>("Mine").Transform.Position.y;
            // The duck must have dropped by more than 0.5, hence from the shelf to the ground. The
            // message gives both heights, which Assert.True alone wouldn't show.
            if (day == 1) Assert.True(height < before - 0.5f, $"{before} -> {height}");
            before = height;
            SavedGame.Save(Slot);
        }
    }

    /// <summary>
    /// Saves nothing: it builds the state of an item and makes a new item from it at once. Only the
    /// body's IsKinematic is of interest, since a kinematic body doesn't fall.
    /// </summary>
    [Theory]
    [InlineData("Playground/BellStriker", false)] // hung at its post
    [InlineData("Playground/AirStar", true)] // stays wherever one puts it
    public void WhatWasTakenDownFallsAlsoTheNextDay(string thing, bool staysInTheAir)
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.Step(10);
        var state = Assets.Load<WorldItem>(thing).Copy(new Vector3(0f, 2f, 0f), Quaternion.Identity).BuildWorldItemState(representsInstance: true);
        Assert.Equal(staysInTheAir, state.InstantiateItemFromSerializedInfo().PickupableItem.Rigidbody.IsKinematic);
    }

    [Fact]
    public void TheBellsStrikerLiesWhereItFellTheNextDay()
    {
        var before = Vector3.Zero;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Playground", Slot, day, 1f);
            world.GoTo("Playground/AtTheChimes");
            world.Run(0.5f);
            var striker = Find<PickupableItem>("BellStriker");
            if (day == 0)
            {
                // Grabbed and released straight through the hand, without forces on letting go, so
                // that the striker drops where it is and isn't thrown.
                Rig.Hands[1].InteractionHandController.GrabGrabbable(striker);
                world.Run(0.5f);
                Rig.Hands[1].InteractionHandController.TryRelease(applyReleaseForces: false, forced: true);
                world.Run(2f);
                before = striker.Transform.Position;
                SavedGame.Save(Slot);
            }
            // Asked on both days. If loading had hung the striker up again as it was at its post,
            // its body would be kinematic.
            Assert.False(striker.Rigidbody.IsKinematic);
            Assert.InRange(Vector3.Distance(before, striker.Transform.Position), 0f, 0.5f); // it rolls about, but hangs nowhere
        }
    }

    /// <summary>
    /// Looked up at each use, because each world has its own starfish; it fails if there is none or
    /// more than one.
    /// </summary>
    private static Transform Starfish => World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "Starfish").Transform;

    [Fact]
    public void WhatFliesToTheGuestHoversThereTheNextDay()
    {
        var goal = Vector3.Zero;
        using (var world = new TestWorld())
        {
            Resort.Open("Resort");
            world.Step(30);
            var from = TeleportManager.Instance.CurrentZone.Position + new Vector3(0.3f, 1.2f, 1f);
            // The goal lies 0.2 above and 0.6 in front of the start, a way of about 0.63. The save
            // comes ten steps after take-off, and the next day the compass must be at the goal
            // itself, within 0.03.
            goal = from + new Vector3(0f, 0.2f, -0.6f);
            var compass = Assets.Load<PickupableItem>("Hiking/Compass").Copy(from, Quaternion.Identity);
            Assets.Load<BotInventoryFlyoutItem>("Hosts/Carrier")
                .Copy(from, Quaternion.Identity)
                .DoFlyout(compass, goal, Quaternion.Identity, speed: 0.5f, BotInventoryFlyoutItem.FlyPathModes.StraightLine);
            world.Step(10);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Resort", Slot, day: 1, seconds: 1f))
        {
            Assert.InRange(Vector3.Distance(goal, World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "Compass").Transform.Position), 0f, 0.03f);
        }
    }

    [Fact]
    public void WhatFloatsAnywhereInTheFountainIsThereAfterAJourney()
    {
        using var world = new TestWorld();
        Resort.Open("Square");
        world.Run(1f);
        var basin = world.Scenes.FindAll<Transform>().Single(static t => t.Name == "Fountain").Position + (Vector3.Up * 0.45f);
        var duck = Assets.Load<SceneObject>("Items/Duck");
        for (int i = 0; i < 8; i++)
            duck.Copy(basin + (Quaternion.Euler(0, i * 45, 0) * Vector3.Forward), Quaternion.Identity, TeleportManager.Instance.CurrentZone.GetTransientSceneRoot());
        world.Run(4f);
        // Counted after four seconds instead of expecting eight, as a duck may drift or drop out
        // of the radius of 1.5 before the journey.
        int before = Ducks();
        world.TravelTo("Beach");
        world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Square/AtTheFountain"));
        Assert.Equal(before, Ducks());

        int Ducks() =>
            world.Scenes.FindAll<PickupableItem>().Count(i => i.WorldItem.Data?.Name == "Duck" && Vector3.Distance(i.Transform.Position, basin) < 1.5f);
    }

    /// <summary>
    /// Both days ask the same question with opposite answers: shells lie about right after the egg
    /// breaks, and none after the night.
    /// </summary>
    [Fact]
    public void ShardsAreSweptUpOvernight()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, 1f);
            if (day == 0) Find<BreakableItem>("Egg").Break();
            Assert.Equal(day == 0, World.Current.Scenes.FindAll<WorldItem>().Any(static i => i.Data?.Name == "Eggshell"));
            SavedGame.Save(Slot);
        }
    }

    [Theory] // in whose place there is another one when the last is lost
    [InlineData("CubeMallet", "DiveSite", "Boatyard/AtTheCube", "DiveSite/OnTheSeaBed")]
    [InlineData("Swatter", "Forest", "Forest/AtTheFire", "Forest/AtTheRiver")]
    public void AToolThatWasLeftElsewhereIsTheOnlyOne(string name, string group, string from, string to)
    {
        // Days 1 and 2 visit the tool's old place before the new one, which gives that place the
        // opportunity to put out a replacement.
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open(group, Slot, day, seconds: 1f);
            world.GoTo(from);
            if (day == 0) world.Take(Find<PickupableItem>(name));
            world.Run(1f);
            world.GoTo(to);
            if (day == 0) world.HoldButton(false);
            world.Run(0.5f);
            // Inactive ones count too, since either place may be asleep while the guest is in the
            // other. On day 0 this also shows that taking the tool away didn't call for another at
            // once.
            Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true), i => i.Name == name);
            SavedGame.Save(Slot);
        }
    }

    [Theory]
    [InlineData("DucksFished", ToolType.Grabber, "Resort")]
    [InlineData("HoverCameraFound", ToolType.SpectatorCamera, "Resort")]
    [InlineData("SeenBeach", ToolType.WorldMap, "Resort")]
    [InlineData("SeenBeach", ToolType.WorldMap, "Beach")] // far from where it lies
    public void ABackpacksToolThatWasLeftOutIsKnownAgain(string goal, ToolType type, string laterStay)
    {
        // Day 0 earns the tool and lays it on the table, day 1 must know it again, and day 2 must
        // know it after a second load and be able to stow it.
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 1f);
            if (day == 0) Complete(goal);
            else if (laterStay != "Resort") world.TravelTo(laterStay);
            // Fetched on each day, as the backpack of the last world is gone.
            var backpack = BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
            world.Press(Key.B);
            world.Run(0.5f);
            var slot = backpack.GetToolSlot(type);
            if (day == 0)
            {
                world.Take(slot.Item.PickupableItem);
                world.PointAt(Find<PhysicsItem>("Bowl").Transform.Position + new Vector3(-0.3f, 0f, 0f), 60); // it comes out of its slot, and lies on the table
                world.Run(0.5f);
                world.HoldButton(false);
                world.Run(1f);
            }
            Assert.False(slot.IsItemStowed);
            // Back to where the tool lies before it is looked for. The check above, that the slot
            // counts it as taken out, was made while still far away.
            if (laterStay != "Resort" && day > 0) world.TravelTo("Resort");
            // Searched by template, inactive ones included, so that a second tool of the same kind
            // is found wherever it is.
            var tool = Assert.Single(World.Current.Scenes.FindAll<UniqueObject>(includeInactive: true), u => u.SceneObject.Template == slot.Item.SceneObject.Template);
            // It has to be the very object that the slot refers to. With an equal one lying there
            // and another in the slot, the backpack couldn't take back the tool that the guest
            // sees.
            Assert.Equal(slot.Item.SceneObject, tool.SceneObject);
            if (day == 2)
            {
                Assert.True(backpack.TryStowItem(slot.Item));
                Assert.True(slot.IsItemStowed);
            }
            else SavedGame.Save(Slot);
        }
    }

    /// <summary>The game wasn't saved before the guest went on from there.</summary>
    [Fact]
    public void WhatWasTakenToAnotherSceneIsGoneTheNextDay()
    {
        using (var world = SavedGame.Open("Resort", Slot, 0, 1f))
        {
            // The lemon is still in the hand when the guest reaches the Beach, and only there is
            // the game saved. The Resort must remember all the same that it was taken and not lay
            // it out anew.
            world.Take(Find<PickupableItem>("Lemon"));
            world.TravelTo("Beach");
            SavedGame.Save(Slot);
        }
        using (SavedGame.Open("Resort", Slot, 1, 1f)) Assert.DoesNotContain(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name == "Lemon");
    }

    [Theory]
    [InlineData("Snake")]
    [InlineData("Flute")]
    public void WhoTakesTheSnakeOrItsFluteHomeFindsAnotherTheNextDay(string taken)
    {
        using (var world = SavedGame.Open("Beach/AtTheSnake", Slot, 0, 1f))
        {
            Find<WorldItem>(taken).PutIntoWorld(); // as a snake that was won
            world.Take(Find<WorldItem>(taken));
            world.TravelTo("Resort");
            // Let go in the Resort, so that the saved game has the one that was taken lying there
            // while its old place lacks it.
            world.HoldButton(false);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Resort", Slot, 1, 1f))
        {
            world.TravelTo("Beach", Assets.Load<TeleportZoneData>("Beach/AtTheSnake"));
            world.Run(1f);
            var snake = Find<WorldItem>("Snake").Transform;
            var home = snake.Position;
            world.Take(Find<WorldItem>("Flute"));
            // Works only with both of them there: the flute to take and the snake that then moves
            // more than 0.5 from its place. home is noted before the flute is taken.
            world.RunUntil(() => Vector3.Distance(home, snake.Position) > 0.5f);
        }
    }

    /// <summary>Saved games know them by name alone.</summary>
    [Fact]
    public void NoTwoWaysToHangShareAName()
    {
        using var world = new TestWorld();
        // Groups the relations by name and keeps names with more than one; with two of the same
        // name a saved game couldn't tell which was meant. The failure lists the names concerned.
        Assert.Empty(SerializationHelper.LoadAll<AttachRelationData>().GroupBy(static r => r.Name).Where(static g => g.Count() > 1).Select(static g => g.Key));
    }

    /// <summary>Thrown over the balcony, it lies on the terrace for who goes there.</summary>
    [Fact]
    public void WhatFellOutOfARoomIsntLost()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("GuestRoom", Slot, day, 1f);
            if (day == 0)
            {
                var here = TeleportManager.Instance.CurrentZone;
                // Placed 3 to the side of the zone and so outside the room, though it belongs to
                // the room's root. It must be found from the terrace nevertheless.
                Assets.Load<WorldItem>("Hiking/Compass").Copy(here.Position + new Vector3(-3f, 0.5f, 0f), Quaternion.Identity, here.GetTransientSceneRoot());
            }
            world.Run(1f);
            world.GoTo("Resort/AtTheTable");
            // A height below 1 tells the terrace from the room above. Single also rules out one
            // compass above and another below.
            Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name.StartsWith("Compass") && i.Transform.Position.y < 1f);
            SavedGame.Save(Slot);
        }
    }

    /// <summary>Through the door one sees it lie there while the living room sleeps.</summary>
    [Fact]
    public void WhatRolledNextDoorIsThereTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("GuestRoom", Slot, day, 1f);
            if (day == 0)
                Assets.Load<WorldItem>("Hiking/Compass").Copy(new(13.02f, 4.6f, -1.49f), Quaternion.Identity, TeleportManager.Instance.CurrentZone.GetTransientSceneRoot());
            world.Run(3f);
            LookForIt();
            // Saved before the living room is entered, so day 1 starts with what the guest room
            // alone knew of the compass. The second look, after going over, makes sure that
            // entering neither loses nor doubles it.
            SavedGame.Save(Slot);
            world.GoTo("LivingRoom/InMyLivingRoom");
            world.Run(1f);
            LookForIt();
        }

        static void LookForIt() =>
            Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name.StartsWith("Compass") && i.Transform.Position.x > 12.5f);
    }

    /// <summary>Coral puts on glasses when a guest wears some, and has them on when that guest comes back.</summary>
    [Fact]
    public void AHostInGlassesNeedsNoOthersTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort/AtTheWardrobe", Slot, day, 1f);
            if (day == 0)
                Assets.Load<AttachItem>("Wardrobe/SunGlasses")
                    .Copy(Vector3.Zero, Quaternion.Identity)
                    .ForceAttachTo(Find<PlayerPropertyItem>("Head").GlassesAttachPoint, playEffects: false, mute: true);
            // Time for the host to notice the guest's glasses and put on a pair. On day 1 she
            // already wears hers, and the same seconds would let a second pair appear.
            world.Run(4f);
            var coral = Find<Bot>("TheCoral");
            Assert.Equal("ReadingGlasses", coral.GlassesAttachPoint.FirstAttachedItem?.Name);
            // A pair without a parent would be one that was put aside or handed over because she
            // had two.
            Assert.DoesNotContain(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name == "ReadingGlasses" && !i.Get<AttachItem>().HasParent);
            SavedGame.Save(Slot);
        }
    }

    /// <summary>However often she is surprised, she has only the glasses on her face: each day, one more pair lay about. But those that a guest took off her and gave back don't vanish.</summary>
    [Fact]
    public void CoralHandsBackNoGlassesThatNobodyGaveHer()
    {
        string worn = null;
        int count = 0;
        for (int day = 0; day < 4; day++)
        {
            using var world = SavedGame.Open("Resort/AtTheWardrobe", Slot, day, 1f);
            // Her choice depends on chance. A seed for each day makes the run repeatable and yet
            // lets the days differ.
            SharedRandom.Seed(day);
            if (day == 0)
            {
                Assets.Load<AttachItem>("Wardrobe/SunGlasses")
                    .Copy(Vector3.Zero, Quaternion.Identity)
                    .ForceAttachTo(Find<PlayerPropertyItem>("Head").GlassesAttachPoint, playEffects: false, mute: true);
                // What exists now, the guest's pair included, and one more that she will put on.
                // This number must hold for the first three days.
                count = CountGlasses() + 1;
            }
            world.Run(4f);
            var face = Find<Bot>("TheCoral").GlassesAttachPoint;
            // Checked before the surprise: what she wore at the end of the last day must be on her
            // face after loading, which may also be nothing.
            if (day > 0) Assert.Equal(worn, face.FirstAttachedItem?.Name);
            World.Current.Scenes.FindAll<WorldItem>().Single(static i => i.Data?.Name == "SurpriseHat").Report(WorldEvents.BUTTON_PUSHED);
            world.Run(1f);
            worn = face.FirstAttachedItem?.Name;
            // Changing glasses may not leave the old pair behind on days 0 to 2. On day 3 there is
            // one more, because the pair from day 2 went through a guest's hands and has to be
            // kept.
            Assert.Equal(day < 3 ? count : count + 1, CountGlasses());
            if (day == 2 && face.FirstAttachedItem is { } taken)
            {
                // Taken off and put back on the same face, which makes it a pair given by someone.
                // This happens after the day's count, so only day 3 shows the effect.
                taken.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                taken.ForceAttachTo(face, playEffects: false, mute: true);
            }
            SavedGame.Save(Slot);
        }

        static int CountGlasses() => World.Current.Scenes.FindAll<WorldItem>().Count(static i => i.Data?.Name is "ReadingGlasses" or "SunGlasses");
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, true)] // after taking it off her
    [InlineData(true, false)]
    public void CoralGivesBackTheHatThatAGuestGaveHerTheDayBefore(bool isOfBoard, bool isGift)
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort/AtTheWardrobe", Slot, day, 1f);
            var (coral, board) = (Find<Bot>("TheCoral"), Find<CostumeDisplayGrid>());
            // Counted before the board changes anything, so that the difference at the end tells
            // what this day did to the number of caps.
            int count = CountCaps();
            // Day 1 chooses part 1 and so drives the cap off her head. On day 0 the cap either
            // comes from the board or, in the first row, room is made for one from elsewhere.
            if (day == 1) board.SetSelectedPartNum(1);
            else if (isOfBoard) board.SetSelectedPartNum(board.PartOptionCollections.Find(Assets.Load<WorldItemData>("Wardrobe/PropellerCap")));
            else coral.Outfit.MakeRoomFor(board.PartOptionCollections, playEffects: false);
            if (day == 0 && isGift)
            {
                // In the second row the board has already put a cap on her, and that one is used;
                // in the first row her head is bare and a new one is made.
                var cap = coral.HatAttachPoint.FirstAttachedItem ?? Assets.Load<AttachItem>("Wardrobe/PropellerCap").Copy();
                if (isOfBoard) cap.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                world.Step(2);
                cap.ForceAttachTo(coral.HatAttachPoint, playEffects: false, mute: true);
            }
            world.Run(1f);
            Assert.Equal(day == 0, coral.HatAttachPoint.FirstAttachedItem?.WorldItem.Data.Name == "PropellerCap");
            // Day 0 adds one cap in all rows. On day 1 a gift is taken off but remains in the
            // world, a difference of 0, whereas one that only the board lent disappears, which
            // makes -1.
            Assert.Equal(day == 0 ? 1 : isGift ? 0 : -1, CountCaps() - count);
            SavedGame.Save(Slot);
        }

        static int CountCaps() => World.Current.Scenes.FindAll<WorldItem>().Count(static i => i.Data?.Name == "PropellerCap");
    }

    [Fact]
    public void AKiteFliesOnForWhoComesBack()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort/AtTheGears", Slot, day, 0.5f);
            var (kite, handle) = (Find<KiteController>("Kite").Transform, Find<KiteHandle>("KiteHandle").Transform);
            if (day == 0)
            {
                world.FlickAt(kite, Find<Transform>("GearBoard").Position + Vector3.Up);
                world.Run(4f);
                // Two kinds of return on day 0: from another spot, and from another scene group.
                // The kite has to survive both before it is saved.
                world.GoTo("Square/AtTheFountain");
                world.GoTo("Playground/AtTheGears");
                world.TravelTo("Beach");
                world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Playground/AtTheGears"));
            }
            world.PointAt(kite.Position, 90);
            // Twelve looks, half a second apart, cover six seconds. A kite that came back in the
            // air but then sank or rose away would pass a single look.
            for (int i = 0; i < 12; i++)
            {
                Assert.InRange(kite.Position.y - handle.Position.y, 2f, 3f);
                world.Run(0.5f);
            }
            SavedGame.Save(Slot);
        }
    }

    [Theory]
    [InlineData("Square/AtTheFountain", false)]
    [InlineData("Square/AtTheFountain", true)]
    [InlineData(null, true)] // in the backpack
    public void AKiteFliesAndHasOneHandleWhereverThatWasLeft(string left, bool isNextDay)
    {
        // Not a using declaration, as the variable is given another world on the next day; the
        // finally block disposes the one it holds last.
        var world = SavedGame.Open("Resort/AtTheGears", Slot, day: 0, 0.5f);
        try
        {
            if (left is null) Assert.True(BackpackShoulderZone.LastAwokenShoulderZone.Backpack.TryStowItem(Find<KiteHandle>().Get<WorldItem>()));
            else
            {
                world.Take(Find<KiteHandle>());
                world.Travel(left);
                world.HoldButton(false);
                // Back to the kite without the handle, which stays where it was let go.
                world.Travel("Playground/AtTheGears");
            }
            if (isNextDay)
            {
                SavedGame.Save(Slot);
                // The first world has to end before the second is opened, hence an explicit call
                // here.
                world.Dispose();
                world = SavedGame.Open("Resort/AtTheGears", Slot, day: 1, 0.5f);
            }
            var kite = Find<KiteController>();
            world.FlickAt(kite, Find<Transform>("GearBoard").Position + Vector3.Up);
            world.Run(2f);
            Assert.True(kite.IsFlying);
            // Goes to where the handle was left, so that one still lying there would be awake.
            // Inactive ones are counted as well, so neither place can hide a second handle.
            if (left is not null) world.Travel(left);
            Assert.Single(World.Current.Scenes.FindAll<KiteHandle>(includeInactive: true));
        }
        finally
        {
            world.Dispose();
        }
    }

    [Theory]
    [InlineData("Resort", "Square/AtTheFountain")]
    [InlineData("Beach", "Beach/AtTheCrabBoard")]
    public void AFlyingKiteComesAlongWithItsHandle(string group, string zone)
    {
        for (int day = 0; day < 2; day++)
        {
            // Day 1 starts where the guest quit. GetFileName keeps only the last part of the zone:
            // "Square/AtTheFountain" with the group "Resort" becomes "Resort/AtTheFountain".
            using var world = SavedGame.Open(day == 0 ? "Resort/AtTheGears" : $"{group}/{Path.GetFileName(zone)}", Slot, day, 0.5f);
            if (day == 0)
            {
                world.FlickAt(Find<KiteController>(), Find<Transform>("GearBoard").Position + Vector3.Up);
                world.Run(2f);
                world.Take(Find<KiteHandle>());
                if (group == "Resort") world.Travel(zone);
                else world.TravelTo(group, Assets.Load<TeleportZoneData>(zone));
            }
            world.Run(2f);
            var kite = World.Current.Scenes.FindAll<KiteController>().Single(static k => k.IsFlying).Transform.Position;
            // Other handles may lie about in the place, so the nearest one counts. It must be 1 to
            // 3 away: nearer the kite wouldn't be flying above it, farther it would have been left
            // behind.
            Assert.InRange(World.Current.Scenes.FindAll<KiteHandle>().Min(h => Vector3.Distance(h.Transform.Position, kite)), 1f, 3f);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void TwoKitesFlyOnEachAboveItsOwnHandle()
    {
        var places = new Dictionary<string, Vector3>();
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(day == 0 ? "Beach/AtTheSandTable" : "Resort/AtTheGears", Slot, day, 1f);
            if (day == 0)
            {
                // Brings the Beach's kite to the Resort, which has one of its own. The first is
                // flicked from the hand, and the second is then the only one not yet flying.
                world.Take(Find<KiteController>());
                world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Playground/AtTheGears"));
                var above = Find<Transform>("GearBoard").Position + Vector3.Up;
                world.Flick(above);
                world.FlickAt(World.Current.Scenes.FindAll<KiteController>().Single(static k => !k.IsFlying), above);
            }
            world.Run(5f);
            var kites = World.Current.Scenes.FindAll<KiteController>();
            Assert.Equal(2, kites.Count(static k => k.IsFlying));
            foreach (var kite in kites)
                if (!places.TryAdd(Origin.Of(kite.WorldItem), kite.Transform.Position)) Assert.InRange(Vector3.Distance(kite.Transform.Position, places[Origin.Of(kite.WorldItem)]), 0f, 0.3f);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void WhatCameOutOfARockOutlivesIt()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("DiveSite/AtTheGeodes", Slot, day, 1f);
            if (day == 0)
            {
                var rock = World.Current.Scenes.FindAll<BreakableRock>().Single();
                // Each part of the rock gets one blow. The chunk that comes out then needs three
                // of its own before it gives up its contents.
                foreach (var part in rock.AllBelow<BoxCollider>()) rock.Get<HammerHittable>().OnHammerHit(part, part.Transform.Position, Vector3.Up);
                var chunk = World.Current.Scenes.FindAll<BreakableRockChunk>().Single().Get<HammerHittable>();
                for (int hit = 0; hit < 3; hit++) chunk.OnHammerHit(null, chunk.Transform.Position, Vector3.Up);
                world.Run(0.5f);
            }
            // Checked on all three days: rock and chunk must not come back, and of each find there
            // must be exactly one, neither lost with the rock nor made again by it.
            Assert.Empty(World.Current.Scenes.FindAll<BreakableRock>());
            Assert.Empty(World.Current.Scenes.FindAll<BreakableRockChunk>());
            foreach (string find in new[] { "Ammonite", "GeodeGem" }) Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), i => i.WorldItem.Data?.Name == find);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void AJetHasOneBallADay()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = new TestWorld();
            // Set between making the world and opening the place, so that it governs which ball
            // the jet brings out. The data's name is the same for all kinds, so one of another
            // kind would count as a second ball.
            SharedRandom.Seed(day); // of three kinds
            if (day > 0) ContinueSavedGame.Slot = Slot;
            Resort.Open("DiveSite");
            world.Run(1f);
            var jet = World.Current.Scenes.FindAll<HoverSpawnController>().Single().SceneObject;
            // Switching the jet off and on again makes it start anew within the same day. It must
            // not take that for a reason to bring out another ball.
            jet.SetActive(false);
            world.Step(2);
            jet.SetActive(true);
            world.Step(5);
            Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.WorldItem.Data?.Name == "BubbleBall");
            SavedGame.Save(Slot);
        }
    }

    /// <summary>Trays that never run out are full again the next day, but what the guest hung there, or onto what is on offer, hangs where it was.</summary>
    [Theory]
    [InlineData("Resort/AtTheBuns", "Items/Sausage", "HotDogBun/Sausage")]
    [InlineData("Resort/AtTheStove", "Forest/ChocolateSlab", "SausageTray/Stack")]
    [InlineData("Forest/InTheGlade", "Forest/RoastingStick", "NetStand/Hole")]
    public void WhatGuestsHangAmongThingsOnOfferStaysThere(string place, string kind, string at)
    {
        int count = 0;
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open(place, Slot, day, day == 0 ? 1f : 4f);
            // Several points may share the same parent and name, hence a list. Day 0 uses the
            // first, and later days look for the one that fits, whichever its index is.
            var spots = World.Current.Scenes.FindAll<AttachPoint>().Where(p => $"{p.Transform.Parent.Name}/{p.Name}" == at).ToArray();
            if (day == 0)
            {
                // Frees the uppermost place at the point, if something hangs there, so that the
                // guest's thing can take it.
                if (spots[0].LastAttachedItem is { } own) EngineObject.DestroyNow(own.SceneObject);
                Assert.NotNull(Assets.Load<AttachItem>(kind).Copy(spots[0].Transform.Position, Quaternion.Identity).ForceAttachTo(spots[0], playEffects: false, mute: true));
                // Counted with the guest's thing in place, so it is at least 1. Later days thus
                // ask for the same number of things, with the guest's last: neither refilled over
                // it nor emptied.
                count = spots[0].NumChildren;
            }
            Assert.Single(spots, p => p.NumChildren == count && p.LastAttachedItem.WorldItem.Data.Name == Path.GetFileName(kind));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void ABittenSausageThatWasPutBackOnItsPileIsThereBitten()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Resort/AtTheStove", Slot, day, 2f);
            var pile = World.Current.Scenes.FindAll<AttachPoint>().Single(static p => p.Transform.Parent.Name == "SausageTray");
            if (day == 0)
            {
                var sausage = pile.LastAttachedItem;
                // Noted before the sausage is taken, since it is the spot to put it back on.
                var stood = MousePlayer.MiddleOf(sausage);
                world.Take(sausage);
                world.PointAt(stood + (Vector3.Up * 0.3f), 60);
                sausage.WorldItem.GetPropertyItem<EdibleItem>().TakeBite(null);
                world.PutOn(stood);
                world.Run(1f);
                // Makes sure that it hangs on the pile again and doesn't merely lie on it; a loose
                // one would be saved in another way.
                Assert.Equal(pile, sausage.ParentPoint);
            }
            // The pile refills itself, so a fresh sausage in place of the bitten one would show 0
            // here. Asked on all three days, which also covers a save made from a loaded game.
            Assert.Equal(1, pile.LastAttachedItem.WorldItem.GetPropertyItem<EdibleItem>().NumberOfBitesTaken);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void ATrophyStaysOnAPlaceThatHasNoneOfItsOwnYet()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite/OnTheSeaBed", Slot, day, 1f);
            var shelf = World.Current.Scenes.FindAll<CollectionDiorama>().Single().Transform;
            if (day == 0) WinTrophyAndMoveIt(world, shelf);
            // Both places must hold a trophy with the fish on top: T1 the one that grew again and
            // T2 the one that was moved. A total of two then rules out any others.
            Assert.Equal(["FishOnTop", "FishOnTop"], new[] { "T1", "T2" }.Select(n => shelf.Find(n).Get<AttachPoint>().FirstAttachedItem?.Transform.Find("Content").Children[0].Name));
            Assert.Equal(2, World.Current.Scenes.FindAll<SeaLifeDioramaTrophyController>().Length);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void APlanThatLiesThereAgainGoesBesideWhatAGuestHasLeft()
    {
        Vector3 home = default;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite/AtTheRollerDoor", Slot, day, 1f);
            var plan = Find<WorldItem>("SpirePlan").Transform;
            if (day == 0)
            {
                home = plan.Position;
                plan.Position += 0.3f * Vector3.Back;
                // Stands in the plan's usual place while the plan itself has been pulled 0.3 away.
                // Only day 0 saves, so day 1 shows how the plan is laid out around the duck.
                Assets.Load<WorldItem>("Items/Duck").Copy(home + (0.03f * Vector3.Up), Quaternion.Identity);
                world.Run(1f);
                SavedGame.Save(Slot);
            }
            else
            {
                Assert.Equal(home.y, plan.Position.y, 0.02f); // it was thrown off the shelf
                // At less than 0.05 it would be inside the duck, and at more than 0.4 it would
                // have been pushed far off.
                Assert.InRange(Vector3.Distance(plan.Position, home), 0.05f, 0.4f);
            }
        }
    }

    [Fact]
    public void ATrophyThatIsWonFindsAPlaceBesideAGuests()
    {
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("DiveSite/OnTheSeaBed", Slot, day, 1f);
            var shelf = World.Current.Scenes.FindAll<CollectionDiorama>().Single().Transform;
            if (day == 0)
            {
                WinTrophyAndMoveIt(world, shelf);
                // Won after the guest has put a fish at T2, so the eel needs a place while that
                // one is taken.
                GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>("Goals/EelFed"));
                world.Run(1f);
            }
            // Sorted, because it doesn't matter here which trophy stands where: two fish and one
            // eel must exist on each day, so winning the eel replaced none.
            Assert.Equal(["EelOnTop", "FishOnTop", "FishOnTop"],
                World.Current.Scenes.FindAll<SeaLifeDioramaTrophyController>().Select(static t => t.Transform.Find("Content").Children[0].Name).Order());
            SavedGame.Save(Slot);
        }
    }

    /// <summary>
    /// Leaves the shelf with two fish trophies: the one that was won, moved by hand from T1 to T2,
    /// and the one that has grown at T1 since. It must be called when T1 is still empty and the
    /// goal not yet reached.
    /// </summary>
    private static void WinTrophyAndMoveIt(TestWorld world, Transform shelf)
    {
        GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>("Goals/PufferBlown"));
        world.Run(1f);
        var trophy = shelf.Find("T1").Get<AttachPoint>().FirstAttachedItem;
        trophy.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        trophy.ForceAttachTo(shelf.Find("T2").Get<AttachPoint>(), playEffects: false, mute: true);
        world.Run(2f); // another one grows
    }

    [Fact]
    public void NoHandGetsAtAPearlThroughAShutClamTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("DiveSite/OnTheSeaBed", Slot, day, 1f);
            // The pearl is switched off while the clam is shut, so it and the shell above it are
            // found only with inactive ones included.
            var pearl = World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true).Single(static i => i.Name == "Pearl");
            Assert.False(pearl.SceneObject.ActiveInHierarchy);
            pearl.GetAbove<OpeningShell>(includeInactive: true).Hinge.SetNormalizedAxisValue(1f);
            world.Run(0.5f);
            Assert.True(pearl.SceneObject.ActiveInHierarchy);
            // Shut again before the save, so the next day has to begin as this one did, with the
            // pearl switched off.
            pearl.GetAbove<OpeningShell>().Hinge.LockLower();
            world.Run(0.5f);
            SavedGame.Save(Slot);
        }
    }

    /// <summary>Its coaster always has one ready, but not once more a cork for the one that stands there.</summary>
    [Fact]
    public void ABottleStaysOpen()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("AtTheBar", Slot, day, 1f);
            // Single fails if the bottle has been given a second cork. The one that exists must
            // still be off on day 1, although nothing is detached on that day.
            var cork = World.Current.Scenes.FindAll<AttachItem>().Single(static i => i.Name == "PopCork");
            if (day == 0) cork.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            Assert.False(cork.HasParent);
            world.Run(1f);
            SavedGame.Save(Slot);
        }
    }

    /// <summary>Also when the guest quits at once, before they are told what it was good for.</summary>
    [Fact]
    public void WhatIsTornOffTheBearsBoardStaysOff()
    {
        for (int day = 0; day < 4; day++)
        {
            using var world = SavedGame.Open("Forest/Signs", Slot, day, seconds: 2f);
            var posters = World.Current.Scenes.FindAll<BreakWhenGrabbed>();
            // Counts down 3, 2, 1, 0 over the four days, one poster torn off each time. The goal
            // is expected only on day 3, when the last has been gone since the day before.
            Assert.Equal((3 - day, day == 3), (posters.Length, IsDone("BearsName")));
            // No step is run between tearing and saving, so the saved game has to know of it at
            // once.
            if (posters.Length > 0) posters[0].Get<BreakableItem>().Break();
            SavedGame.Save(Slot);
        }
    }

    /// <summary>Rockets of several colors share a template; the rack gives a new one for each that is taken.</summary>
    [Fact]
    public void ARackDoesntCountAmongWhatIsLeft()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("BehindTheFountain", Slot, day, 1f);
            if (day == 0)
            {
                // One that still hangs in the rack, so that taking it makes the rack give a new
                // one.
                var rocket = World.Current.Scenes.FindAll<Firework>().First(static r => r.Get<AttachItem>().HasParent).Get<AttachItem>();
                rocket.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                rocket.Rigidbody.SetPose(TeleportManager.Instance.CurrentZone.Position + (Vector3.Up * 0.1f), Quaternion.Euler(0f, 0f, 90f));
            }
            world.Run(5f);
            var rockets = World.Current.Scenes.FindAll<Firework>();
            // Three in the rack and the one on the ground. The next line asks for exactly one
            // outside the rack, near the spot where it was laid.
            Assert.Equal(4, rockets.Length);
            Assert.InRange(Vector3.Distance(rockets.Single(static r => !IsInRack(r)).Transform.Position, TeleportManager.Instance.CurrentZone.Position), 0f, 0.4f);
            SavedGame.Save(Slot);
        }

        // Having a parent isn't enough: the rocket must also be within 0.1 of it, or it counts as
        // lying outside.
        static bool IsInRack(Firework rocket) =>
            rocket.Get<AttachItem>().ParentPoint is { } hole && Vector3.Distance(hole.Transform.Position, rocket.Transform.Position) < 0.1f;
    }

    /// <summary>
    /// Things that could fall: gravity acts on them and they aren't kinematic. What a host carries
    /// is left out, since it moves with him. The height is a copy, to be compared with the position
    /// later on.
    /// </summary>
    private static (PickupableItem Thing, float Height)[] LooseThings() =>
    [
        .. World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => i.Rigidbody is { UseGravity: true, IsKinematic: false } && !i.Transform.GetAbove<Bot>())
            .Select(static i => (i, i.Transform.Position.y)),
    ];

    /// <summary>
    /// Names of the items in the active scene, sorted ordinally, so that the order in which they
    /// are found plays no part; two lemons remain two entries. Memory trophies and whatever is at
    /// 50 or higher are left out. An item without an active renderer gets an addition to its name,
    /// so one that comes back invisible makes the lists differ.
    /// </summary>
    private static string[] Things() =>
    [
        .. World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => i.SceneObject.Scene == World.Current.Scenes.Active
                && i.WorldItem?.Data != null
                && !i.TryGet<MemoryTrophy>(out _)
                && i.Transform.Position.y < 50f)
            .Select(static i => i.WorldItem.Data.Name + (i.AllBelow<Renderer>().Any(static r => r.IsActive) ? "" : ", not to be seen"))
            .Order(StringComparer.Ordinal),
    ];
}
