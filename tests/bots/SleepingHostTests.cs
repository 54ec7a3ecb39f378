/*
 * Puts a bot through having its scene object switched off in the middle of something and on again,
 * and checks its walk, face, offers, inventory and meals afterwards. The constructor opens the
 * Resort in a new world, lets it settle and looks up the bot, and Dispose ends that world, so no
 * test inherits another's state. A test gives the bot an order, puts it to sleep with Sleep or by
 * toggling SetActive itself, lets the world go on, and then asserts. World.Step counts frames
 * while World.Run takes seconds, and what is asserted directly after SetActive must have happened
 * within that call or before it. A few tests leave the bot awake and look at the hand-over,
 * eating, sight or clean-up alone.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Bots;

/// <summary>Pip falls asleep, as hosts do when the guest leaves, and wakes again.</summary>
public sealed class SleepingHostTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Shared by the tests that have something held out to the player. The same instance goes into
    /// several calls within one test, so it must stay unchanged.
    /// </summary>
    private readonly EjectionMethodInfo offer = new() { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer };
    private readonly Bot pip;

    /// <summary>
    /// The scene has to be open and to have run before the bot is looked up, because Find needs it
    /// to exist already.
    /// </summary>
    public SleepingHostTests()
    {
        Resort.Open("Resort");
        world.Step(30);
        pip = Find<Bot>();
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The frames pass while he is off; none passes after he is switched on again. Callers
    /// therefore run the world themselves before they look at what waking has set going. Tests that
    /// must act during the sleep toggle SetActive on their own instead.
    /// </summary>
    private void Sleep(int frames = 5)
    {
        pip.SceneObject.SetActive(false);
        world.Step(frames);
        pip.SceneObject.SetActive(true);
    }

    private static PickupableItem MakeApple(Vector3 at) => Assets.Load<SceneObject>("Items/Apple").Copy(at, Quaternion.Identity, null).Get<PickupableItem>();

    [Fact]
    public void GoesOnWhereHeWas()
    {
        var place = pip.Transform.Position + new Vector3(0.6f, 0f, 0f);
        var costume = Assets.Load<BotCostumeData>("Wardrobe/Captain");
        bool hasArrived = false;
        // Subscribed before the walk begins, so that its end can't be missed.
        pip.LocomotionController.OnLocomotionCompleted += (_, _) => hasArrived = true;
        pip.LocomotionController.MoveToPosition(null, place, usePathfinding: false, BotLocomotion.PathTypes.ForwardsSlideIn, BotLocomotion.PathLookTypes.FaceMovementDirection);
        // No frame runs between the two orders and the sleep, so both the walk of 0.6 along x and
        // the change of clothes are still unfinished when he is switched off.
        pip.ChangeCostume(null, costume, playEffects: false);
        Sleep();
        world.Run(3f);
        Assert.True(hasArrived);
        Assert.False(pip.LocomotionController.IsLocomoting);
        Assert.Equal(costume, pip.CostumeData);
    }

    /// <summary>His brain has asked for it once, and doesn't again.</summary>
    [Fact]
    public void KeepsAStraightFace()
    {
        pip.Emote(null, BotFaceEmote.Bored);
        pip.SetAnimationFrozen(null, true);
        Sleep();
        world.Run(1f);
        // Bored was asked for once, before the sleep. Nothing here asks again, so it must have
        // outlasted both the switching off and the second that follows.
        Assert.Equal(BotFaceEmote.Bored, pip.FaceController.EmoteState);
        Assert.False(pip.AllBelow<ParticleSystem>().Single(static p => p.Name == "Rings").IsPlaying);

        // What he would have said meanwhile had a face of its own.
        pip.SceneObject.SetActive(false);
        pip.PlayBotAction(null, Assets.Load<BotActionData>("Hosts/Marvellous"));
        pip.SceneObject.SetActive(true);
        // Read without a step after waking: the face must be settled by the time SetActive
        // returns, and the Bored from above must be gone.
        Assert.Equal(BotFaceEmote.Idle, pip.FaceController.EmoteState);
    }

    [Fact]
    public void HoldsOutNothingThatWasCalledOff()
    {
        var apple = MakeApple(pip.Transform.Position);
        pip.InventoryController.EjectItem(apple.WorldItem, offer);
        world.Run(1.2f);
        pip.SceneObject.SetActive(false);
        // Called off while he is off. The half second after waking gives an offer that wrongly
        // went on the time to show itself.
        pip.CancelHeldOutItems(null);
        pip.SceneObject.SetActive(true);
        world.Run(0.5f);
        Assert.False(pip.InventoryController.IsHoldingOut(apple.WorldItem));
    }

    /// <summary>The easel's brush comes back to it by itself: that flew to the sleeping studio, and the host held out nothing.</summary>
    [Fact]
    public void HoldsOutWhatWouldComeBackElsewhere()
    {
        // The studio is visited first so that its brush can be found; the reference is kept on the
        // way back to the resort, where the bot is.
        world.GoTo("Studio/AtTheEasel");
        var brush = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "PaintBrush");
        world.GoTo("Resort/AtThePostcards");
        pip.InventoryController.EjectItem(brush.WorldItem, offer);
        world.Run(3f);
        Assert.True(brush.SceneObject.ActiveInHierarchy);
    }

    /// <summary>Where one sees only a still copy of him.</summary>
    [Fact]
    public void WhatIsThrownToHimFromAfarIsSeenInHisHand()
    {
        pip.ParentInstance.UnregisterIfNeeded();
        pip.SetLODDistanceOverride(0f);
        pip.SetUseReplicaOptimization(true);
        // The override and the replica setting come first, then the thresholds are worked out anew
        // by force, so that the copy has content at once. The assertion on HasContent guards that
        // premise.
        pip.RefreshDistanceThresholds(force: true);
        var copy = pip.GetBelow<Replica>();
        Assert.True(copy.HasContent);
        // Counted before the apple is given. The test asks only for more renderers than this, so
        // it doesn't depend on how many he has.
        int parts = copy.AllBelow<MeshRenderer>().Length;
        pip.InventoryController.AddItemToInventory(MakeApple(pip.Transform.Position + Vector3.Up).WorldItem);
        world.Run(1f);
        Assert.True(copy.AllBelow<MeshRenderer>().Length > parts);
    }

    [Fact]
    public void TakesNothingInHisSleep()
    {
        var apple = MakeApple(pip.Transform.Position + new Vector3(0f, 0.5f, 0.5f));
        pip.SceneObject.SetActive(false);
        // Both orders reach him while he is off, and neither may leave a trace: the inventory
        // stays empty, the apple can still be picked up, and the callback state is Idle.
        pip.InventoryController.AddItemToInventory(apple.WorldItem);
        pip.InventoryController.EjectInventory(new EjectionMethodInfo());
        world.Step(5);
        pip.SceneObject.SetActive(true);
        Assert.Empty(pip.InventoryController.CurrentInventory);
        Assert.True(apple.Enabled);
        Assert.Equal(BrainCallback_BotInventoryState.States.Idle, pip.InventoryController.CallbackState);
    }

    [Fact]
    public void WhatHeHandsOutInHisSleepLiesByHisSide()
    {
        pip.SceneObject.SetActive(false);
        pip.EjectPrefab(null, Assets.Load<SceneObject>("Beach/Starfish"), offer);
        pip.SceneObject.SetActive(true);
        world.Step(5);
        var star = Find<PickupableItem>("Starfish");
        Assert.InRange(Vector3.Distance(star.Transform.Position, pip.Transform.Position), 0f, 0.8f);
        // Its parent is the transient root of the scene and not the bot, so the starfish isn't
        // switched off along with him.
        Assert.Equal(pip.GetTransientSceneRoot(), star.Transform.Parent);
    }

    /// <summary>His brain goes on for a moment when the guest leaves.</summary>
    [Fact]
    public void HasWhatHeMakesInHisSleep()
    {
        pip.ParentInstance.UnregisterIfNeeded();
        // The order matters, as each entry works on what the one before left in the inventory: an
        // apple, the box made from it, the apple out of the box again, and then a picture beside
        // it. Names are joined in inventory order, so "Apple CameraPicture" checks the number and
        // the sequence as well.
        foreach (var (make, made) in new (Action, string)[]
        {
            (() => pip.SpawnPrefabIntoInventory(null, Assets.Load<SceneObject>("Items/Apple")), "Apple"),
            (() => pip.ConvertRecentInventoryItemToGiftbox(null, Assets.Load<GiftBoxController>("Wardrobe/GiftBox")), "GiftBox"),
            (() => pip.OpenRecentInventoryItemGiftBox(null), "Apple"),
            (() => pip.TakePictureFromBotPerspectiveAndAddToInventory(null, Assets.Load<SceneObject>("Photos/CameraPicture")), "Apple CameraPicture"),
        })
        {
            pip.SceneObject.SetActive(false);
            make();
            pip.SceneObject.SetActive(true);
            world.Step(5);
            Assert.Equal(made, string.Join(' ', pip.InventoryController.CurrentInventory.Select(static i => i.WorldItem.Name)));
        }
    }

    [Fact]
    public void WhatMeltsInHisHandLeavesRoomForTheNextOffer()
    {
        // Inactive objects are included because the ring is off while nothing is being offered.
        var ring = pip.InventoryController.AllBelow<ParticleSystem>(includeInactive: true).Single(static p => p.Name == "Offer").SceneObject;
        // The second round is the real test: the ring can only light up again if the destroyed
        // apple of the first has freed the place.
        for (int i = 0; i < 2; i++)
        {
            var apple = pip.InventoryController.SpawnPrefabAndEject(Assets.Load<SceneObject>("Items/Apple"), offer);
            world.Run(1.5f);
            Assert.True(ring.ActiveInHierarchy);
            EngineObject.Destroy(apple.SceneObject);
            world.Step(3);
            Assert.False(ring.ActiveInHierarchy);
        }
    }

    [Fact]
    public void GivesBackWhatHeStillHas()
    {
        pip.ParentInstance.UnregisterIfNeeded();
        var apple = MakeApple(pip.InventoryController.InventoryLocation.Position);
        pip.InventoryController.AddItemToInventory(apple.WorldItem, instant: true);
        world.Step(5);
        pip.SceneObject.SetActive(false);
        pip.EjectInventory(null, offer);
        // An order to give things back that comes during the sleep is put off, not dropped: the
        // apple is still in the inventory here, and only after waking does it go to the hand-over
        // place.
        Assert.Single(pip.InventoryController.CurrentInventory);
        pip.SceneObject.SetActive(true);
        world.Run(1.5f);
        Assert.Empty(pip.InventoryController.CurrentInventory);
        Assert.InRange(Vector3.Distance(apple.Transform.Position, pip.InventoryController.HandOverLocation), 0f, 0.01f);

        // Now he sleeps with the offer already made, and the apple has to be at the same spot
        // afterwards.
        Sleep();
        world.Run(1.5f);
        Assert.InRange(Vector3.Distance(apple.Transform.Position, pip.InventoryController.HandOverLocation), 0f, 0.01f);
    }

    /// <summary>Of two things that nobody takes, he keeps the one that somebody has begun to eat.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void EatsUpWhatWasBegun(bool isLeftAlone)
    {
        var (bitten, whole) = (MakeApple(pip.Transform.Position), MakeApple(pip.Transform.Position));
        bitten.WorldItem.GetPropertyItem<EdibleItem>().TakeBite(null);
        foreach (var apple in new[] { bitten, whole })
        {
            pip.InventoryController.EjectItem(apple.WorldItem, offer);
            world.Run(1.2f);
        }
        // Both are on offer at once and lie side by side, so the whole apple isn't yet at the
        // hand-over place. It has to move there once the bitten one is gone.
        Assert.InRange(Vector3.Distance(bitten.Transform.Position, whole.Transform.Position), 0.15f, 0.2f);
        if (isLeftAlone) Sleep();
        // After a sleep the bitten apple must be gone within 1.5 seconds; if he stays awake, the
        // test allows 20 for him to give up waiting.
        world.Run(isLeftAlone ? 1.5f : 20f);
        // The variable itself still holds a reference. The comparison is true because the engine's
        // operator treats a destroyed object as null, which Assert.Null would not do.
        Assert.True(bitten == null);
        Assert.InRange(Vector3.Distance(whole.Transform.Position, pip.InventoryController.HandOverLocation), 0f, 0.01f);
    }

    [Fact]
    public void LeavesToTheGuestWhatWasFoundMeanwhile()
    {
        var apple = MakeApple(pip.Transform.Position);
        // The bite makes it something he would eat up by himself, as in EatsUpWhatWasBegun. Here
        // the player takes it during the sleep, and it must be left alone.
        apple.WorldItem.GetPropertyItem<EdibleItem>().TakeBite(null);
        pip.InventoryController.EjectItem(apple.WorldItem, offer);
        world.Run(1.2f);
        pip.SceneObject.SetActive(false);
        Interaction.TrackedPlayer.Hold(apple);
        pip.SceneObject.SetActive(true);
        world.Run(1f);
        Assert.True(apple && apple.IsCurrInHand);
    }

    [Fact]
    public void TheSecondOfferWaitsForTheHandThatTookTheFirst()
    {
        var (first, second) = (MakeApple(pip.Transform.Position), MakeApple(pip.Transform.Position));
        foreach (var apple in new[] { first, second })
        {
            pip.InventoryController.EjectItem(apple.WorldItem, offer);
            world.Run(1.2f);
        }
        // Taken while both are held out. A tenth of a second after the first has vanished, the
        // second may have moved by 0.03 at most, so it must not jump into the free place.
        var place = second.Transform.Position;
        EngineObject.Destroy(first.SceneObject);
        world.Run(0.1f);
        Assert.InRange(Vector3.Distance(second.Transform.Position, place), 0f, 0.03f);
    }

    [Fact]
    public void GivesNoMoreThanHeWasAsked()
    {
        pip.ParentInstance.UnregisterIfNeeded();
        for (int i = 0; i < 3; i++) Take(MakeApple(pip.InventoryController.InventoryLocation.Position));
        pip.EjectInventoryRecentItems(null, offer);
        world.Run(0.5f);
        Sleep();
        world.Run(2f);
        // Three went in and one was given back, which leaves two. A request that was repeated on
        // waking would leave fewer.
        Assert.Equal(2, pip.InventoryController.CurrentInventory.Count);
    }

    [Fact]
    public void KnowsWhatOthersTookAndGaveMeanwhile()
    {
        var (apple, pear) = (MakeApple(pip.InventoryController.InventoryLocation.Position), MakeApple(pip.Transform.Position + Vector3.Up));
        Take(apple);
        pip.SceneObject.SetActive(false);
        // Read before the apple is detached, since the pear has to go to the very same point. The
        // swap is done on the attached items themselves, so the inventory isn't told and has to
        // find out when he wakes.
        var stack = apple.Get<AttachItem>().ParentPoint;
        apple.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        pear.Get<AttachItem>().ForceAttachTo(stack, playEffects: false, mute: true);
        pip.SceneObject.SetActive(true);
        world.Step(3);
        Assert.Equal(pear.WorldItem, pip.InventoryController.CurrentInventory.Single().WorldItem);
    }

    [Fact]
    public void TakesBackWhatHeIsJustHandingOver()
    {
        pip.ParentInstance.UnregisterIfNeeded();
        var apple = pip.InventoryController.SpawnPrefabAndEject(Assets.Load<SceneObject>("Items/Apple"), offer);
        // Shorter than the 1.2 seconds that other tests allow for an offer, so the apple is still
        // on its way when it is called off.
        world.Run(0.3f);
        pip.CancelHeldOutItems(null);
        world.Run(2f);
        Assert.Equal(apple, pip.InventoryController.CurrentInventory.Single().WorldItem);
        Assert.InRange(Vector3.Distance(apple.Transform.Position, apple.Get<AttachItem>().ParentPoint.Transform.Position), 0f, 0.15f);
    }

    [Fact]
    public void NobodyTakesTheCupFromHisLips()
    {
        var mug = Assets.Load<SceneObject>("Items/Mug").Copy(pip.InventoryController.InventoryLocation.Position, Quaternion.Identity, null).Get<PickupableItem>();
        Take(mug);
        pip.EatAllItemsInInventory(null);
        world.Run(1f);
        Assert.False(mug.Enabled);
        // The mug can't be picked up while he drinks. Afterwards it can again, and it is still in
        // the inventory, because only its content is used up.
        world.Run(6f);
        Assert.True(mug.Enabled);
        Assert.Single(pip.InventoryController.CurrentInventory);
    }

    [Fact]
    public void EatsTheScoopsBeforeTheCone()
    {
        pip.ParentInstance.CurrentRuntimeStatusController.CancelExecution(); // he would give it back
        var cone = Make("Lookout/IceCone");
        for (int i = 0; i < 2; i++)
            Make("Lookout/Scoop").Get<AttachItem>().ForceAttachTo(cone.Get<IceCreamConeController>().AttachPoint, playEffects: false, mute: true);
        Take(cone);
        var eaten = new List<string>();
        // Subscribed before the meal starts, on the cone and what is attached to it, so the list
        // holds the names in the order of eating: both scoops, then the cone.
        foreach (var food in cone.AllBelow<EdibleItem>()) food.OnFullyConsumed += (gone, _) => eaten.Add(gone.WorldItem.Data.Name);
        pip.EatAllItemsInInventory(null);
        world.Run(1f);
        Assert.False(cone.Enabled); // nobody takes it away
        world.Run(9f);
        Assert.Equal("IceCream_Vanilla IceCream_Vanilla IceCone", string.Join(' ', eaten));

        PickupableItem Make(string thing) =>
            Assets.Load<SceneObject>(thing).Copy(pip.InventoryController.InventoryLocation.Position, Quaternion.Identity, null).Get<PickupableItem>();
    }

    /// <summary>
    /// Puts the item in without a flight and gives the inventory five frames to take note, so that
    /// the next order finds it there.
    /// </summary>
    private void Take(PickupableItem item)
    {
        pip.InventoryController.AddItemToInventory(item.WorldItem, instant: true);
        world.Step(5);
    }

    [Fact]
    public void ForgetsWhatMeltedMeanwhile()
    {
        pip.SpawnPrefabIntoInventory(null, Assets.Load<SceneObject>("Items/IceCube"));
        world.Step(10);
        Assert.Single(pip.InventoryController.CurrentInventory);
        pip.SceneObject.SetActive(false);
        world.Step(5);
        // Index 0 exists, as Assert.Single has just shown. The cube is destroyed without the
        // inventory being told, and the entry must be gone after waking.
        EngineObject.Destroy(pip.InventoryController.CurrentInventory[0].WorldItem.SceneObject);
        world.Step(5);
        pip.SceneObject.SetActive(true);
        world.Step(3);
        Assert.Empty(pip.InventoryController.CurrentInventory);
    }

    [Fact]
    public void HasFinishedEatingWhenTheGuestLeaves()
    {
        var apple = MakeApple(pip.InventoryController.InventoryLocation.Position);
        Take(apple);
        int finished = 0;
        pip.InventoryController.OnCallbackInventoryEatingComplete += () => finished++;
        pip.EatAllItemsInInventory(null);
        world.Step(5);
        pip.SceneObject.SetActive(false);
        // No frame has passed since he was switched off, so switching off itself must finish the
        // meal and raise the callback, and do so once.
        Assert.Equal(1, finished);
        Assert.True(apple.Get<EdibleItem>().IsFullyConsumed);
        // Asked to eat while he is off and the apple is already consumed. This passes if nothing
        // throws, here or on waking.
        pip.EatAllItemsInInventory(null);
        pip.SceneObject.SetActive(true);
    }

    [Theory] // seconds after the first sip, or before it
    [InlineData(0.3f)]
    [InlineData(1.4f)]
    public void HasFinishedDrinkingWhenTheGuestLeaves(float after)
    {
        var juice = Assets.Load<SceneObject>("Items/Juice").Copy(pip.InventoryController.InventoryLocation.Position, Quaternion.Identity, null).Get<PickupableItem>();
        Take(juice);
        // Without this, an empty glass would pass the last assertion, too. The juice starts with
        // at least 0.3 and must end with less than 0.01, whether the sleep cuts in after 0.3 or
        // 1.4 seconds.
        Assert.True(FluidContainerController.ContainsFluidAmount(juice.WorldItem, 0.3f));
        pip.EatAllItemsInInventory(null);
        world.Run(after);
        Sleep();
        world.Run(1f);
        Assert.False(FluidContainerController.ContainsFluidAmount(juice.WorldItem, 0.01f));
    }

    [Fact]
    public void ForgetsWhoLookedAtHim()
    {
        Play("0: { head: { at: [-.1 1.6 .25] turn: [4 -18 0] } }");
        world.Step(20);
        Assert.True(pip.Get<HandGestureListener>().Enabled);
        pip.SceneObject.SetActive(false);
        // The head turns away while he is off, so he can't notice it then. The listener, which was
        // on before, has to be off again soon after waking.
        Play("0: { head: { turn: [4 90 0] } }");
        world.Step(20);
        pip.SceneObject.SetActive(true);
        world.Step(20);
        Assert.False(pip.Get<HandGestureListener>().Enabled);
    }

    /// <summary>Or he would hear no wave until somebody is greeted anew.</summary>
    [Fact]
    public void ATalkIsOverWhenTheGuestGoesToAnotherGroupOfPlaces()
    {
        pip.ManuallyStartInteraction(null);
        world.TravelTo("Beach");
        world.TravelTo("Resort");
        Assert.NotEqual(Bot.InteractionStates.OccupiedByInteraction, pip.CurrentInteractionState);
    }

    [Fact]
    public void LeavesNothingBehindWhenHeIsGone()
    {
        pip.SetUseReplicaOptimization(true);
        pip.SetLODDistanceOverride(0.1f);
        world.Run(0.5f);
        // Read while he still exists, since both are needed after he is destroyed.
        var (data, name) = (pip.CostumeData, pip.CostumeData.Name);
        var worn = Find<Transform>(name).SceneObject;
        EngineObject.Destroy(pip.SceneObject);
        world.Step(2);
        // The costume must outlive its wearer: the manager hands out the very object he wore, not
        // a new one.
        Assert.Same(worn, BotManager.Instance.GetCostume(data).SceneObject);
        Assert.DoesNotContain(World.Current.Scenes.FindAll<Transform>(includeInactive: true), static t => t.Name is "Physical" or "ThePip_ReplicaBot");
    }

    [Fact]
    public void SeesEachThingOnce()
    {
        var rig = Rig;
        // The player's script takes positions relative to the rig's origin, so the point 0.7 to
        // the side and 1 ahead of the bot is converted twice, from his space to the world and from
        // there to the rig's.
        var place = rig.Origin.ToLocalPoint(pip.Transform.ToWorldPoint(new Vector3(0.7f, 0f, 1f)));
        Play($"0: {{ right: {{ at: [{place.x:0.00} {place.y:0.00} {place.z:0.00}] grip: down }} }}");
        world.Step(5);
        var hand = rig.Hands[1].InteractionHandController;
        var apple = MakeApple(hand.Transform.Position);
        world.Step();
        hand.GrabGrabbable(apple);
        pip.SightController.RegisterRequest(apple.WorldItem.Data, null, includeExisting: true, wasManuallyRegistered: true, priority: 0);
        int seen = 0;
        // No frame runs between the request and this subscription. The three rounds then put him
        // to sleep three times while the apple stays in the player's hand, and the count must
        // still be one.
        pip.SightController.OnItemAdded += _ => seen++;
        for (int i = 0; i < 3; i++)
        {
            world.Step(10);
            Sleep();
        }
        world.Run(1f);
        Assert.Equal(1, seen);
    }

    /// <summary>On weak graphics cards, whoever is out of sight moves less often.</summary>
    [Fact]
    public void IsInSightWhereThePlayerLooks()
    {
        using var drawing = new WorldDrawing(World.Current, null);
        var head = Rig.CameraTransform;
        var (before, behind) = (CustomCullingManager.Instance.CreateCullingGroup(0.5f), CustomCullingManager.Instance.CreateCullingGroup(0.5f));
        // One group lies three metres ahead of the camera and the other as far behind it, so only
        // the first can be in view. The steps afterwards let the visibility be worked out from the
        // new positions.
        before.SetWorldPosition(head.Position + (head.Forward * 3f));
        behind.SetWorldPosition(head.Position - (head.Forward * 3f));
        world.Step(2);
        Assert.Equal((true, false), (before.IsVisible, behind.IsVisible));
    }
}
