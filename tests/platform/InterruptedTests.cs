/*
 * Starts something in one place, leaves for another scene group and returns, then checks that what
 * was under way has been finished, reset or left lying about properly. The tests call Open, set up
 * an item or a machine, and step a chosen number of frames before LeaveAndComeBack, so those
 * numbers decide which moment is interrupted. Make puts items under the scene's transient root,
 * and FaultsOf describes an item's state in words, for comparison with an empty string. A
 * boomerang that is caught is also checked without leaving.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Platform;

/// <summary>The guest leaves in the middle of something, and comes back: nothing has stayed half done.</summary>
public sealed class InterruptedTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private void Open(string place)
    {
        Resort.Open(place);
        world.Step(60);
    }

    /// <summary>
    /// Needs an open place, since the copy goes under the transient root of the SceneController
    /// found at this moment.
    /// </summary>
    private static PickupableItem Make(string template, Vector3 at) =>
        Assets.Load<SceneObject>(template).Copy(at, Quaternion.Identity, Find<SceneController>().TransientRoot).Get<PickupableItem>();

    /// <summary>
    /// The place to go has to differ from the present one, which is why a test that starts on the
    /// beach names another.
    /// </summary>
    private void LeaveAndComeBack(string elsewhere = "Beach")
    {
        string here = MultiSceneController.Instance.CurrentSceneGroup.Name;
        foreach (string place in new[] { elsewhere, here })
        {
            Assert.NotNull(MultiSceneController.Instance.DoSceneGroupTransition(place, fadeOutDuration: -1f, fadeInDuration: 0.01f));
            // Waits for the name as well as for an open resort, because the place being left may
            // still count as open. After 400 frames it goes on regardless, and leaves it to the
            // caller's checks to fail.
            for (int i = 0; i < 400 && !(Resort.IsOpen && MultiSceneController.Instance.CurrentSceneGroup.Name == place); i++) world.Step();
            world.Step(20);
        }
        world.Run(3f);
    }

    /// <summary>What is wrong with an item that should lie about. Empty when all is well.</summary>
    private static string FaultsOf(PickupableItem item)
    {
        if (item == null) return "gone";

        var body = item.Rigidbody;
        // An item attached to a parent may lack a body or have a kinematic one; its other faults
        // still count.
        bool hangs = item.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true };
        (bool Is, string Name)[] faults =
        [
            (!item.Enabled, "can't be grabbed"), (body == null && !hangs, "no body"), (body is { IsKinematic: true } && !hangs, "hangs in the air"),
            (body is { DetectsCollisions: false }, "touches nothing"),
            (body is { UseGravity: false, IsKinematic: false }, "weighs nothing"),
            (item.Transform.WorldScale.x < 0.95f, "small"),
        ];
        // A loose item that is disabled and has a kinematic body gives "can't be grabbed, hangs in
        // the air". Naming the faults makes a failed comparison say what is wrong.
        return string.Join(", ", faults.Where(static f => f.Is).Select(static f => f.Name));
    }

    [Fact]
    public void WhatHostsTakeAndGive()
    {
        Open("Resort");
        var hands = Find<BotInventoryController>();
        var items = new Dictionary<string, PickupableItem>();
        // Each count is the wait before the next item, so the earlier ones go on meanwhile: the
        // first has had 120 + 5 + 20 + 3 + 2 = 150 frames when the guest leaves, the last only 2.
        foreach (var (what, frames) in new[] { ("HoldOutToPlayer", 120), ("HoldOutToPlayer", 5), ("take", 20), ("PhysicsPush", 3), ("take", 2) })
        {
            var item = Make("Items/Apple", hands.Transform.Position + new Vector3(0.1f * items.Count, 0.3f, 0.4f));
            // The running number keeps the keys apart, as two of the actions come twice; a
            // repeated key would throw.
            items.Add($"{items.Count}: {what}", item);
            if (what == "take") hands.AddItemToInventory(item.WorldItem);
            else hands.EjectItem(item.WorldItem, new EjectionMethodInfo { ejectType = Enum.Parse<EjectionMethodInfo.EjectTypes>(what), forceMultiplier = 1f });
            world.Step(frames);
        }
        LeaveAndComeBack();
        Assert.Equal(BrainCallback_BotInventoryState.States.Idle, hands.CallbackState);
        // What nobody took is held out again.
        Assert.Equal("", string.Join('\n', items.Where(i => FaultsOf(i.Value) != "" && !IsHeldOut(i.Value)).Select(i => $"{i.Key}: {FaultsOf(i.Value)}")));

        bool IsHeldOut(PickupableItem item) => item != null && item.Enabled && hands.IsHoldingOut(item.WorldItem);
    }

    /// <summary>The beach's things find their places again: that sends no ball to sea.</summary>
    [Fact]
    public void NothingIsEarnedByComingBack()
    {
        Open("Beach");
        LeaveAndComeBack("Resort");
        Assert.False(IsDone("BallInTheSea"));
    }

    [Theory]
    [InlineData(20)]
    [InlineData(100)]
    public void WhatTravelsInTheTube(int frames)
    {
        Open("Playground");
        var item = Make("Items/Apple", Find<ItemVacuumCollectionZone>().Transform.Position);
        // The two counts interrupt the journey at an early and a later point. FaultsOf also looks
        // at the scale, so an apple left shrunken would be reported.
        world.Step(frames);
        LeaveAndComeBack();
        Assert.Equal("", FaultsOf(item));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ABoomerang(bool isCaught)
    {
        Open("Square");
        // The right hand, the one that the script below moves.
        var hand = Rig.Hands[1].InteractionHandController;
        var item = Make("Photos/Boomerang", hand.Transform.Position);
        world.Step();
        hand.GrabGrabbable(item);
        world.Step(40);
        Play("0: { right: { at: [.2 1.4 1] in: 12 } }");
        // The movement takes 12 frames and the release comes after 10, while the hand is still
        // under way, so that there is a speed to throw with.
        world.Step(10);
        hand.TryRelease(applyReleaseForces: true, forced: true);
        world.Step(60);
        // Either the flight ends in the hand, and a release without force must then leave an
        // ordinary item, or the journey cuts the flight short. Both have to end without faults.
        if (isCaught)
        {
            hand.GrabGrabbable(item);
            world.Step(60);
            hand.TryRelease(applyReleaseForces: false, forced: true);
            world.Step(60);
        }
        else LeaveAndComeBack();
        Assert.Equal("", FaultsOf(item));
    }

    [Theory]
    [InlineData(0, 20)]
    [InlineData(0, 600)]
    [InlineData(1, 600)]
    public void AShow(int performance, int frames)
    {
        Open("Stage");
        var theater = Find<TheaterController>();
        theater.StartPerformance(performance, TheaterPerformerType.Human);
        world.Step(frames);
        LeaveAndComeBack();
        world.GoTo("Stage/InTheFrontRow");
        // The theater was found before the journey and is asked again after it, so the same
        // controller has to have reset itself.
        Assert.Null(theater.ActivePerformance);
        Assert.Equal(0, theater.LeftToolsTrack.CurrentPayloadIndex); // the podium, ready for the next one
        Assert.True(theater.LeftToolsTrack.CurrentPayload.Transform.Find("Lever").Get<GrabbableItem>().Enabled);
        // The way up to the stage has to be open again, or nobody could get there for the next
        // show.
        Assert.True(IsOpen("Stage/InTheFrontRow", "Stage/OnTheStage"));
        Assert.Empty(theater.RightToolsTrack.Transform.AllBelow<PickupableItem>()); // props go with their table
    }

    private static bool IsOpen(string from, string to) =>
        TeleportManager.Instance.IsLinkBetweenZonesActive(Assets.Load<TeleportZoneData>(from), Assets.Load<TeleportZoneData>(to));

    /// <summary>Whoever locks a way or opens it says so once.</summary>
    [Fact]
    public void WaysStayShutAndOpen()
    {
        Open("Resort");
        // Opens the ways to the nest alone. The way to the jetty's end is shut and stays
        // untouched, so the journey has to keep a changed state and an unchanged one.
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(Assets.Load<TeleportZoneData>("Square/InTheNest"), true);
        Assert.False(IsOpen("Square/AtTheFountain", "Square/AtTheJettysEnd"));
        LeaveAndComeBack();
        Assert.False(IsOpen("Square/AtTheFountain", "Square/AtTheJettysEnd"));
        Assert.True(IsOpen("Square/AtTheFountain", "Square/InTheNest"));

        // Names the two zones in the opposite order from the check below: the way has to be gone
        // whichever end is given first.
        TeleportManager.Instance.PermanentlyDestroyLinkBetweenZones(Assets.Load<TeleportZoneData>("Square/InTheNest"), Assets.Load<TeleportZoneData>("Square/AtTheFountain"));
        LeaveAndComeBack();
        Assert.False(IsOpen("Square/AtTheFountain", "Square/InTheNest"));
    }

    /// <summary>The guest has it there, and the machine has another.</summary>
    [Theory]
    [InlineData("GamesGarden", "Die", "GamesGarden/AtTheDice")]
    [InlineData("Stage", "Microphone", "Stage/OnTheStage")]
    public void AMachinesOwnThingIsTakenElsewhere(string place, string thing, string zone)
    {
        Open(place);
        world.GoTo(zone);
        if (place == "Stage")
        {
            Find<TheaterController>().StartPerformance(0, TheaterPerformerType.Human);
            // The show has to run for a while before the microphone is looked for; the same start
            // and wait are repeated after the return.
            world.Run(7f);
        }
        var own = FindOwn()[0];
        world.Take(own);
        LeaveAndComeBack();
        // The variable still holds its reference, so this is true only because the comparison
        // counts a destroyed object as null. Assert.Null looks at the reference and would fail
        // here.
        Assert.True(own == null);
        world.GoTo(zone);
        if (place == "Stage")
        {
            Find<TheaterController>().StartPerformance(0, TheaterPerformerType.Human);
            world.Run(7f);
            Assert.True(Find<TheaterController>().Microphone.IsListening);
        }
        Assert.NotEmpty(FindOwn());

        // Searches anew at each call and leaves out what is in the hand, so the thing taken along
        // can't pass for the machine's replacement. Taking the first one throws when there is
        // none.
        PickupableItem[] FindOwn() => [.. World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.Name == thing && !i.IsCurrInHand)];
    }

    [Fact]
    public void ABalloonThatPops()
    {
        Open("Resort");
        var balloon = Assets.Load<SceneObject>("Playground/TiedBalloon")
            .Copy(new Vector3(0f, 30f, 0f), Quaternion.Identity, Find<SceneController>().TransientRoot)
            .GetBelow<StationaryBalloon>();
        world.Step();
        // At 12 units a second the apple covers the 0.4 down to the balloon in about a thirtieth
        // of a second.
        Make("Items/Apple", balloon.Transform.Position + (Vector3.Up * 0.4f)).Rigidbody.Velocity = Vector3.Down * 12f;
        world.Step(15);
        Assert.InRange(balloon.Transform.LocalScale.x, 0f, 0.1f);
        LeaveAndComeBack();
        // Asks the same balloon object as before the journey, so it has to grow back itself
        // instead of being replaced by another.
        Assert.InRange(balloon.Transform.LocalScale.x, 0.9f, 1.1f);
    }

    [Fact]
    public void ALastSlice()
    {
        Open("Galley");
        var slicer = Find<SliceMakerMachine>();
        var (plate, lever) = (slicer.Transform.Find("Plate").Get<AttachPoint>(), slicer.Transform.Find("Lever").Get<GrabbableHinge>());
        var duck = Make("Items/Duck", plate.Transform.Position);
        world.Step();
        // The duck first needs the relation that lets it sit on the slicer; only then can it be
        // forced onto the plate.
        AttachItemAssimilator.Assimilate(
            duck.WorldItem, [Assets.Load<AttachRelationData>("Galley/OnSlicer")], AttachItemAssimilationMode.NeedsAllRelations)
            .ForceAttachTo(plate, playEffects: false, mute: true);
        lever.SetNormalizedAxisValue(1f);
        world.Step(10);
        // Proves that the cut is still under way ten frames after the lever went over. If it
        // finished sooner, the journey would interrupt nothing.
        Assert.True(duck != null);
        LeaveAndComeBack();
        // The interrupted cut has to be carried to its end: the duck is used up and the plate is
        // free, rather than the duck being put back whole.
        Assert.True(duck == null);
        Assert.False(plate.HasChildren);
    }
}
