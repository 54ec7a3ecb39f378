/*
 * Plays the dive site as a guest would, with mouse, keys and teleports in a simulated world, and
 * checks the shell game, the treasure chest, the eel, the pufferfish and the shelf of finds. The
 * constructor opens a world at the ruin on day 0, and the tests drive it by letting simulated time
 * run between an action and its check. Tests about the next day save to the slot, dispose the
 * world and open day 1 from the same slot. After that, objects must be looked up anew, since those
 * of the first world belong to a disposed one. Dispose ends whichever world is current and deletes
 * the slot, so no test inherits progress.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Beach;

/// <summary>Who lives on the sea bed, and what is to be found there.</summary>
public sealed class ReefTests : IDisposable
{
    /// <summary>
    /// Opening, saving and deleting must agree on this number, or the second day would not see what
    /// the first one saved.
    /// </summary>
    private const int Slot = 7;

    private TestWorld world;

    public ReefTests() => Open(day: 0);

    public void Dispose()
    {
        world.Dispose();
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>
    /// Overwrites the field without disposing what was there, so a test that opens a second day has
    /// to dispose the first world itself.
    /// </summary>
    private void Open(int day) => world = SavedGame.Open("DiveSite/AtTheRuin", Slot, day, seconds: 1f);

    [Fact]
    public void WhoKeepsAnEyeOnTheClamWinsItsKey()
    {
        PickTheRightClam();
        // Time for the picked clam to open and show its key before the key is looked up.
        world.Run(4f);

        var key = Find<PickupableItem>("CoralKey");
        world.PointAt(key.Transform.ToWorldPoint(new(0f, 0.12f, 0f)), 110);
        world.HoldButton(true);
        Assert.True(key.IsCurrInHand);
        world.Run(2f);
        Assert.True(IsDone("ClamsBeaten"));
    }

    [Fact]
    public void WhoLeavesRightAfterPickingTheRightClamFindsOneKey()
    {
        PickTheRightClam();
        world.GoTo("Boatyard/AtTheCapstan");
        world.GoTo("DiveSite/AtTheRuin");
        // Single fails with no key as well as with two, so this covers both a lost prize and one
        // handed out again on the return.
        Assert.Single(Find<ShellGame>().Transform.Parent.SceneObject.AllBelow<OpeningShell>(), static c => c.HasContents);
    }

    [Fact]
    public void WhoGuessesWrongPlaysAgainWithoutReachingOutAnew()
    {
        var clams = PickAClam(right: false);
        world.PointAt(clams[0].Transform.Position + (Vector3.Up * 0.1f), 60); // and there the mouse stays
        // The wait for empty clams has to come first: the key of the lost game would otherwise
        // satisfy the next wait at once, with no new game begun.
        world.RunUntil(() => clams.All(static c => !c.HasContents));
        world.RunUntil(() => clams.Any(static c => c.HasContents)); // the next game shows its key
    }

    private void PickTheRightClam() => PickAClam(right: true);

    /// <summary>
    /// Plays one round up to the pick and returns all the clams, not just the picked one. The game
    /// gives its key away by opening a clam before the shuffle, so that clam is remembered as an
    /// object and can be found again wherever it moves.
    /// </summary>
    private OpeningShell[] PickAClam(bool right)
    {
        var clams = Find<ShellGame>().Transform.Parent.SceneObject.AllBelow<OpeningShell>();
        world.PointAt(clams[0].Transform.Position + (Vector3.Up * 0.1f), 110); // it begins
        OpeningShell withKey = null;
        // Enabled grabbables on all clams mean that the shuffle is over and a pick is allowed. The
        // limit is 60 rounds of half a second, or 30 simulated seconds, so a game that never gets
        // there can't hang the test.
        for (int i = 0; i < 60 && !clams.All(c => c.Hinge.Grabbable.Enabled); i++)
        {
            world.Run(0.5f);
            // Only the first clam seen more than 90% open counts; the assignment is skipped once
            // one is known.
            withKey ??= Array.Find(clams, static c => c.Hinge.NormalizedAxisValue > 0.9f);
        }
        // Also fails if the clams were free to grab from the start, since the loop then never
        // looked for an open one.
        Assert.NotNull(withKey);
        world.Run(0.5f);
        var picked = right ? withKey : clams.First(c => c != withKey);
        world.Press(picked.Transform.ToWorldPoint(new(0f, 0.2f, -0.05f)));
        return clams;
    }

    [Fact]
    public void TheClamThatWasWonInTheSecondGameLiesOpenThereTheNextDay()
    {
        var clams = PickAClam(right: false);
        // The lost game must have cleared its key away before the next round is played, or a clam
        // from the old round could be taken for the new one.
        world.RunUntil(() => !Array.Exists(clams, static c => c.HasContents));
        PickTheRightClam();
        world.Run(4f);
        // A position is kept instead of the clam, because the clam itself doesn't outlive the
        // world that is disposed below.
        var place = FindOpenClam();

        SavedGame.Save(Slot);
        world.Dispose();
        Open(day: 1);
        // The third argument is a tolerance: the clam may lie up to 0.04 from where it was won,
        // which is enough to tell it from its neighbours.
        Assert.Equal(0f, Vector3.Distance(place, FindOpenClam()), 0.04f);

        // The open clam is recognised by a hinge that isn't locked at its lower end, and there
        // must be exactly one.
        static Vector3 FindOpenClam() =>
            Find<ShellGame>().Transform.Parent.SceneObject.AllBelow<OpeningShell>().Single(static c => !c.Hinge.IsLowerLocked).Transform.Position;
    }

    [Theory] // in which clam it is; after a lost game, another one has it
    [InlineData(0)]
    [InlineData(1)]
    public void AKeyThatWasWonYesterdayStaysWhileItIsReachedFor(int which)
    {
        // The index follows the order in which AllBelow lists the clams. Clam 0 is the one that
        // other tests point at to begin a game, so both it and its neighbour are tried.
        var clam = Find<ShellGame>().Transform.Parent.SceneObject.AllBelow<OpeningShell>()[which];
        clam.SpawnContents(); // as a saved game does
        clam.Hinge.SetNormalizedAxisValue(1f);
        world.Run(0.5f);
        var key = Find<PickupableItem>("CoralKey");
        // Reaching for the key brings the pointer close to the clams, which is also how a game
        // begins. A new game would take the key away, so having it in hand shows that none began.
        world.PointAt(key.Transform.ToWorldPoint(new(0f, 0.12f, 0f)), 110);
        world.HoldButton(true);
        Assert.True(key.IsCurrInHand);
    }

    [Fact]
    public void TwoKeysAndTheRightNumberOpenTheChest()
    {
        var chest = Find<TreasureChestController>().Transform;
        var lid = chest.Find("Lid").Get<GrabbableHinge>();
        Complete("ClamsBeaten"); // or its memory would be in the way
        var plate = Find<EelFeedZone>().Transform.ToWorldPoint(new(0f, 0.7f, -0.27f));
        // The keys go in one after the other, each dropped on the plate and given a second to
        // settle before it is taken. The key's name is passed to the assertion so that a failure
        // tells which one didn't attach.
        foreach (string name in new[] { "EelKey", "CoralKey" })
        {
            var key = Assets.Load<PickupableItem>($"DiveSite/{name}").Copy(plate, Quaternion.Identity);
            world.Run(1f);
            world.Take(key);
            world.PutOn(chest.Find(name == "EelKey" ? "Hole1" : "Padlock").Position); // beside the other keyhole
            world.Run(0.5f);
            Assert.True(key.Get<AttachItem>().HasParent, name);
        }
        // With both keys in, the lid must still be held back, as the number on the padlock isn't
        // set yet.
        Assert.True(lid.IsRestricted);

        var dial = chest.Find("Padlock/Dial").Get<GrabbableHinge>();
        world.Take(dial);
        // Turns the held dial by small mouse moves, one per step, until it snaps to index 2. The
        // bound of 300 steps ends the loop if it never does; the padlock assertions below then
        // fail.
        for (int i = 0; i < 300 && dial.CurrentSnapIndex != 2; i++)
        {
            Input.Mouse.ReportMove(default, new Vector2(2f, 0f));
            world.Step();
        }
        world.Step(20);
        // The right number alone isn't enough while the dial is still held: the padlock stays for
        // these 20 steps and goes only after the button is released.
        Assert.True(chest.Find("Padlock").SceneObject.ActiveSelf);
        world.HoldButton(false);
        world.Run(2f);
        Assert.False(chest.Find("Padlock").SceneObject.ActiveSelf);

        world.Turn(lid, new Vector3(0f, 0.04f, -0.4f), degrees: 70f);
        world.Run(1f);
        // Data may be null on some items, hence the null-conditional. At least four coins must be
        // active, so a chest that spawns more passes too.
        Assert.True(World.Current.Scenes.FindAll<WorldItem>().Count(static i => i.IsActive && i.Data?.Name == "ChocolateCoin") >= 4);
        world.Run(2f);
        Assert.True(IsDone("TreasureFound"));
    }

    [Fact]
    public void TreasureThatWasLeftInTheChestSparklesTheNextDay()
    {
        var lid = Find<TreasureChestController>().Transform.Find("Lid").Get<GrabbableHinge>();
        // Skips keys and padlock by lifting the restriction directly. The tween takes half a
        // second and the run a whole one, so the lid is fully open when the game is saved.
        lid.SetIsRestricted(false);
        lid.TweenToNormalizedAxisValue(1f, 0.5f);
        world.Run(1f);
        SavedGame.Save(Slot);
        world.Dispose();
        Open(day: 1);
        Assert.True(Find<TreasureChestController>().Transform.Find("Shine").SceneObject.ActiveSelf);
    }

    [Fact]
    public void AKeyHeldWithItsBowTowardsTheHoleGoesInAllTheSame()
    {
        var plate = Find<EelFeedZone>().Transform.ToWorldPoint(new(0f, 0.7f, -0.27f));
        // The direction from the player to the plate is flattened to the horizontal, so that the
        // key's awkward pose is relative to the player's view and not to the axes of the world.
        var heading = Quaternion.LookRotation(MathUtils.SetY(plate - Rig.Origin.Position, 0f), Vector3.Up);
        var key = Assets.Load<PickupableItem>("DiveSite/EelKey").Copy(plate, heading * Quaternion.Euler(0f, 90f, 0f) * Quaternion.Euler(90f, 0f, 0f));
        world.Run(1f);
        world.Take(key);
        world.PutOn(Find<TreasureChestController>().Transform.Find("Hole1").Position);
        world.Run(1f);
        Assert.True(key.Get<AttachItem>().HasParent);
    }

    [Fact]
    public void EachClickOnThePadlockBringsItsNextNumber()
    {
        var dial = Find<TreasureChestController>().Transform.Find("Padlock/Dial").Get<GrabbableHinge>();
        List<int> seen = [];
        // The dial has eight positions and starts at index 5. Five clicks (8 - 3) therefore give
        // 6, 7, then 0 after the wrap, 1 and 2; stopping there matters because index 2 releases
        // the padlock.
        for (int i = 0; i < dial.SnapValues.Length - 3; i++) // from the sixth to the third, which opens it
        {
            world.Click(dial.Transform.Position);
            world.Run(1f);
            seen.Add(dial.CurrentSnapIndex);
        }
        Assert.Equal([6, 7, 0, 1, 2], seen);
    }

    [Fact]
    public void TheEelPaysForGrapes()
    {
        var grapes = Find<PickupableItem>("SeaGrapes");
        world.Take(grapes);
        Assert.True(grapes.IsCurrInHand);
        world.PutOn(Find<EelFeedZone>().Transform.ToWorldPoint(new(0f, 0.77f, 0.04f)));
        world.Run(7f);
        // The variable is never reassigned, so it equals null only because a destroyed item
        // compares as null: the eel has eaten the grapes.
        Assert.True(grapes == null);
        var key = Find<PickupableItem>("EelKey");
        world.Take(key);
        Assert.True(key.IsCurrInHand);
        Assert.True(IsDone("EelFed"));
    }

    /// <summary>
    /// The eel pays a second time only if the first key was left behind. The cases cover a journey
    /// to another scene with the key dropped, the same with it kept, and a move within the scene
    /// with it dropped.
    /// </summary>
    [Theory]
    [InlineData("Beach", false, true)]
    [InlineData("Beach", true, false)]
    [InlineData("Boatyard/AtTheCapstan", false, true)] // in the same scene
    public void TheEelPaysAgainForWhoForgotItsKeyElsewhere(string away, bool isKept, bool isPaid)
    {
        TrackedPlayer.Hold(Assets.Load<PickupableItem>("DiveSite/EelKey").Copy(Rig.Head.Transform.Position, Quaternion.Identity));
        if (away == "Beach") world.TravelTo(away);
        else world.GoTo(away);
        if (!isKept) Rig.Hands[1].InteractionHandController.CurrGrabbedItem.LeaveHand();
        world.Run(1f);
        if (away == "Beach") world.TravelTo("DiveSite", Assets.Load<TeleportZoneData>("DiveSite/AtTheRuin"));
        else world.GoTo("DiveSite/AtTheRuin");
        // Checks the premise before the feeding: a kept key has come back in the hand, and a
        // dropped one hasn't followed.
        Assert.Equal(isKept, Rig.Hands[1].InteractionHandController.CurrGrabbedItem != null);
        // Puts the grapes straight into the feeding place, as the hand may still be holding the
        // key.
        Find<PickupableItem>("SeaGrapes").Rigidbody.SetPose(Find<EelFeedZone>().Transform.ToWorldPoint(new(0f, 0.77f, 0.04f)), Quaternion.Identity);
        world.Run(7f);
        // A key in the hand is left out of the count, or the one the guest kept would pass for a
        // new payment.
        Assert.Equal(isPaid, World.Current.Scenes.FindAll<PickupableItem>().Any(static k => k.Name == "EelKey" && !k.IsCurrInHand));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheEelAlsoPaysWhoeverGoesAwayAtOnce(bool quits)
    {
        var grapes = Find<PickupableItem>("SeaGrapes");
        world.Take(grapes);
        world.PutOn(Find<EelFeedZone>().Transform.ToWorldPoint(new(0f, 0.77f, 0.04f)));
        // Leaves at the moment the grapes are gone, without waiting for the key, so that the
        // payment is still owed when the guest goes or the game is saved.
        world.RunUntil(() => grapes == null);
        if (quits)
        {
            SavedGame.Save(Slot);
            world.Dispose();
            // The key that is found below can then only come from what the save recorded, as the
            // first world is gone.
            Open(day: 1);
        }
        else
        {
            world.GoTo("DiveSite/OnTheSeaBed");
            world.Run(1f);
            world.GoTo("DiveSite/AtTheRuin");
        }
        world.Run(2f);
        var key = Find<PickupableItem>("EelKey");
        world.Take(key);
        Assert.True(key.IsCurrInHand);
    }

    [Fact]
    public void AClamGrowsOnePearl()
    {
        world.GoTo("DiveSite/OnTheSeaBed");
        // The clams of the shell game are of the same type, so they are ruled out by having no
        // ShellGame above them; the parent's name settles which of the others is meant.
        var clam = World.Current.Scenes.FindAll<OpeningShell>().Single(static c => c.GetAbove<ShellGame>() == null && c.Transform.Parent.Name == "Near");
        // Two rounds of opening, taking the pearl away and closing again. A third opening after
        // the loop must find nothing, so the clam gives two pearls in all, one at a time.
        for (int pearl = 0; pearl < 2; pearl++)
        {
            world.Turn(clam.Hinge, new Vector3(0f, 0.05f, -0.33f), degrees: 70f);
            var found = clam.Transform.Find("Contents").Get<AttachPoint>().FirstAttachedItem;
            Assert.NotNull(found);
            world.Take(found);
            world.PutOn(Rig.Origin.ToWorldPoint(new(0.3f, 0.75f, 0.9f))); // the table
            // The pearl has to be free of the clam before it closes, or the next round might count
            // the same pearl again.
            Assert.False(found.HasParent);
            clam.Hinge.TweenToNormalizedAxisValue(0f, 0.3f);
            world.Run(1f);
        }
        world.Turn(clam.Hinge, new Vector3(0f, 0.05f, -0.33f), degrees: 70f);
        Assert.False(clam.Transform.Find("Contents").Get<AttachPoint>().HasChildren);
        Assert.True(IsDone("PearlFound"));
    }

    /// <summary>Two keys in their holes, and two pearls.</summary>
    [Fact]
    public void WhatWasWonIsNotWonOnceMoreTheNextDay()
    {
        // The order of these names is the order of the counts: [1, 1, 2] means one coral key, one
        // eel key and two pearls.
        string[] kinds = ["CoralKey", "EelKey", "Pearl"];
        var chest = Find<TreasureChestController>().Transform;
        // Puts the coral key into a keyhole without a game being played, so that a won key is in
        // the world for the save to remember.
        Assets.Load<AttachItem>("DiveSite/CoralKey").Copy().ForceAttachTo(chest.Find("Hole1/Cylinder/Key").Get<AttachPoint>(), playEffects: false, mute: true);
        FeedTheEel();
        EmptyTheClam();
        EmptyTheClam();
        Assert.Equal([1, 1, 2], Count());

        SavedGame.Save(Slot);
        world.Dispose();
        Open(day: 1);
        // Tries all three sources again on the second day: grapes for the eel, the clam, and
        // pointing at the shells. The counts must not change.
        FeedTheEel();
        EmptyTheClam();
        world.GoTo("DiveSite/AtTheRuin");
        world.PointAt(Find<ShellGame>().Transform.Parent.SceneObject.AllBelow<OpeningShell>()[0].Transform.Position + (Vector3.Up * 0.1f), 110);
        world.Run(2f);
        Assert.Equal([1, 1, 2], Count());

        // Inactive objects are counted too, so a duplicate can't escape notice by being hidden,
        // and Data may be null.
        int[] Count() => [.. kinds.Select(static k => World.Current.Scenes.FindAll<WorldItem>(includeInactive: true).Count(i => i.Data?.Name == k))];

        void FeedTheEel()
        {
            world.GoTo("DiveSite/AtTheRuin");
            Assets.Load<PickupableItem>("DiveSite/SeaGrapes").Copy(Find<EelFeedZone>().Transform.Find("Mouthful").Position, Quaternion.Identity);
            world.Run(5f);
        }

        // Opens the clam by setting its hinge, moves out a pearl if there is one, and locks it
        // shut again. On the second day the clam is empty and the pattern simply doesn't match.
        void EmptyTheClam()
        {
            world.GoTo("DiveSite/OnTheSeaBed");
            var clam = World.Current.Scenes.FindAll<OpeningShell>().Single(static c => c.GetAbove<ShellGame>() == null && c.Transform.Parent.Name == "Near");
            clam.Hinge.SetNormalizedAxisValue(1f);
            world.Run(0.5f);
            if (clam.Transform.Find("Contents").Get<AttachPoint>().FirstAttachedItem is { } pearl)
            {
                // Detached before it is moved, since an item still attached belongs to the clam
                // and not to the table.
                pearl.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                pearl.Rigidbody.SetPose(Rig.Origin.ToWorldPoint(new(0.3f, 0.75f, 0.9f)), Quaternion.Identity); // the table
            }
            clam.Hinge.LockLower();
            world.Run(0.5f);
        }
    }

    [Fact]
    public void APufferfishBlownAtBlowsUp()
    {
        world.GoTo("DiveSite/OnTheSeaBed");
        world.Run(1f);
        var fish = Find<PufferFishController>();
        Assert.Equal(FishController.FishState.SwimDeepSea, fish.State);
        // The fish swims on, so the aim is renewed twelve times in short moves instead of once at
        // a place it would have left.
        for (int i = 0; i < 12; i++) world.PointAt(fish.Transform.Position, 10);
        world.HoldButton(true);
        world.Run(0.3f);
        Assert.Equal(FishController.FishState.Grabbed, fish.State);
        Input.Keys.Report(Key.Space, true);
        world.Run(2f);
        Assert.Equal(FishController.FishState.Inflated, fish.State);
        Input.Keys.Report(Key.Space, false);
        world.HoldButton(false);
        // Long enough for the fish, once let go and no longer blown at, to shrink and return to
        // its swimming state.
        world.Run(11f);
        Assert.Equal(FishController.FishState.SwimDeepSea, fish.State);
        Assert.True(IsDone("PufferBlown"));
    }

    /// <summary>On land it hops about, and at last it is gone.</summary>
    [Fact]
    public void WhoeverTakesThePufferfishAshoreFindsAnotherOneOnTheReef()
    {
        world.GoTo("DiveSite/OnTheSeaBed");
        var fish = World.Current.Scenes.FindAll<PufferFishController>();
        world.GoTo("Boatyard/AtTheCapstan");
        var ashore = TeleportManager.Instance.CurrentZone;
        // Takes all the fish of the reef ashore, 0.3 apart, under the zone's transient root, so
        // none is left below to be mistaken for a new one.
        for (int i = 0; i < fish.Length; i++)
        {
            fish[i].Transform.SetParent(ashore.GetTransientSceneRoot());
            fish[i].PickupableItem.Rigidbody.SetPose(ashore.Position + new Vector3(0.3f * i, 0.1f, 0.4f), Quaternion.Identity);
        }
        // Runs for at most 15 seconds while any fish is alive. Destroyed ones count as false and
        // are left out; the others must stay within 5 below and 2 above the landing place.
        for (int i = 0; i < 15 && fish.Any(static f => f); i++)
        {
            world.Run(1f);
            Assert.All(fish.Where(static f => f), f => Assert.InRange(f.Transform.Position.y - ashore.Position.y, -5f, 2f));
        }
        // Fish that outlived the wait are removed by hand, so that the last assertion can only be
        // met by a fish the reef has supplied itself.
        foreach (var one in fish)
            if (one) EngineObject.Destroy(one.SceneObject);
        world.GoTo("DiveSite/OnTheSeaBed");
        world.Run(1f);
        Assert.NotEmpty(World.Current.Scenes.FindAll<PufferFishController>());
    }

    [Fact]
    public void APufferfishThatLeapsWhileItIsLargeShrinksAfterwards()
    {
        world.GoTo("DiveSite/OnTheSeaBed");
        var fish = Find<PufferFishController>();
        fish.SetInflated(true, instant: false);
        world.Run(1f);
        fish.ForceJump(new(fish.Transform.Position + (Vector3.Up * 0.3f), 1f, lookAtPos: false));
        world.Run(0.5f);
        fish.CheckFishState(); // as it dives in again
        // Still large right after the dive; only the 8 seconds that follow may bring it back to
        // its usual size.
        Assert.True(fish.Transform.Find("Grown/Ball").SceneObject.ActiveSelf);
        world.Run(8f);
        Assert.False(fish.Transform.Find("Grown/Ball").SceneObject.ActiveSelf);
    }

    [Fact]
    public void APufferfishThatFallsAsleepWhileItIsLargeWakesInItsUsualSize()
    {
        world.GoTo("DiveSite/OnTheSeaBed");
        var fish = Find<PufferFishController>();
        fish.SetInflated(true, instant: false);
        world.Run(1f);
        fish.StopRoutines();
        fish.SceneObject.SetActive(false);
        world.Run(0.5f);
        fish.SceneObject.SetActive(true);
        // Checked with no time run since waking, so the size has to be reset by the activation
        // itself and not by a routine that shrinks it later.
        Assert.False(fish.Transform.Find("Grown/Ball").SceneObject.ActiveSelf);
    }

    [Fact]
    public void ASeahorseStandsUpAgain()
    {
        world.GoTo("DiveSite/OnTheSeaBed");
        var horse = Find<StationarySeaCreatureController>().Transform;
        horse.Get<Body>().SetPose(horse.Position + (Vector3.Up * 0.05f), Quaternion.Euler(90f, 0f, 0f));
        world.Run(4f);
        // 0.98 is about the cosine of 11 degrees, so a slight lean is allowed after it was laid
        // flat at 90 degrees.
        Assert.True(horse.Up.y > 0.98f, $"It leans by {horse.Up}");
    }

    [Fact]
    public void TheShelfShowsWhatWasFoundInItsOrder()
    {
        world.GoTo("DiveSite/OnTheSeaBed");
        var shelf = Find<CollectionDiorama>().Transform;
        var second = shelf.Find("Second");
        float below = second.Position.y;
        // Two finds fill T1 and T2 in that order and leave the second tier where it was. The third
        // one raises it by more than 0.4 and completes the goal for half the reef.
        Complete("EelFed", "PearlFound");
        world.Run(2f);
        Assert.Equal(["EelOnTop", "PearlOnTop"], new[] { "T1", "T2" }.Select(n => shelf.Find(n).Get<AttachPoint>().FirstAttachedItem.Transform.Find("Content").Children[0].Name));
        Assert.Equal(below, second.Position.y, 0.01f);
        Complete("PufferBlown");
        world.Run(2f);
        Assert.True(second.Position.y > below + 0.4f);
        Assert.True(IsDone("HalfTheReef"));
    }

    [Fact]
    public void WhoeverLeavesTheOpenChestTakesNoDarknessAlong()
    {
        var (look, chest) = (SceneLook.Active, Find<TreasureChestController>());
        // Read before the light changes, as it is the value that must come back exactly once the
        // guest has left.
        var usual = look.Ambient;
        chest.DebugActivateLightChange();
        world.Run(1.5f);
        Assert.True(look.Ambient.g < 0.1f);
        world.GoTo("DiveSite/OnTheSeaBed");
        Assert.Equal(usual, look.Ambient);
        Assert.False(chest.Transform.Find("Light").SceneObject.ActiveSelf);
    }

    [Fact]
    public void WhoeverLeavesTheClamsFindsThemAtRestAndMayPlayAgain()
    {
        var clams = Find<ShellGame>().Transform.Parent.SceneObject.AllBelow<OpeningShell>();
        // ToArray takes the positions now; a lazy query would read them again later, after the
        // clams have moved.
        var rest = clams.Select(static c => c.Transform.Position).ToArray();
        Reach();
        world.Run(7f);
        Assert.True(clams.All(c => c.Transform.Position.y > rest[0].y + 0.1f));
        world.GoTo("Boatyard/AtTheCapstan");
        world.GoTo("DiveSite/AtTheRuin");
        // A clam may come to rest in the place of another after the shuffle, so it is compared
        // with all the resting places and not just its own.
        Assert.All(clams, c => Assert.Contains(rest, r => Vector3.Distance(c.Transform.Position, r) < 0.04f));
        Assert.All(clams, static c => Assert.True(c.Hinge.Grabbable.Enabled));
        Assert.False(HoldAnything()); // no key for nothing
        Reach();
        world.Run(1f);
        Assert.Contains(clams, c => c.Transform.Position.y > rest[0].y + 0.1f);
        Assert.True(HoldAnything());
        // Stopping the routines must also take the key out of the clam, so that a save in the
        // middle of a game doesn't keep a prize nobody won.
        Find<ShellGame>().StopRoutines(); // as for who quits, right before all is saved
        Assert.False(HoldAnything());

        void Reach() => world.PointAt(clams[0].Transform.Position + (Vector3.Up * 0.1f), 110);
        bool HoldAnything() => clams.Any(static c => c.HasContents);
    }
}
