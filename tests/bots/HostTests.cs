/*
 * Drives a simulated resort frame by frame with scripted hand, head and mouse input, and checks
 * how the host bots answer: what their captions say, where they look, what they take, give back
 * and wear. The tests share one pattern: bring the world into a state, feed it input, let frames
 * pass, then read the captions, the inventory or the attach points. Nothing moves on between these
 * steps unless frames are run, so the waits are part of what is tested. HostTests opens the same
 * scene for each test and keeps the rig and Pip at hand, while OtherHostTests opens a place per
 * test and borrows the caption reader Words.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Bots;

/// <summary>Pip on the terrace, as a guest meets him.</summary>
public sealed class HostTests : IDisposable
{
    /// <summary>
    /// The initializer runs before the constructor's body, so the world exists when the scene is
    /// opened. xUnit makes a new instance for each test, and Dispose ends that instance's world.
    /// </summary>
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;
    private readonly Bot pip;

    public HostTests()
    {
        // The tests look for English phrases in the captions, so the language is set before the
        // scene opens and anyone can speak.
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        Resort.Open("Resort");
        rig = Rig;
        pip = Find<Bot>();
        Complete("WatchOnWrist"); // or Pip would speak of it
        world.Step(30); // everything has come to rest
    }

    public void Dispose() => world.Dispose();

    /// <summary>What is written on the cards that the player sees.</summary>
    internal static string Words => string.Join('\n', World.Current.Scenes.FindAll<CaptionBoxController>().Select(static b => b.Caption.Text));

    /// <summary>A place in the world as input scripts name it.</summary>
    private string Place(Vector3 inWorld)
    {
        // Scripts count from the rig's origin, not the world's. The result is fixed text: a script
        // built from it goes to where the thing was at that moment and doesn't follow it.
        var p = rig.Origin.ToLocalPoint(inWorld);
        return $"[{p.x:0.000} {p.y:0.000} {p.z:0.000}]";
    }

    /// <param name="part">Of what is said; without one, anything will do.</param>
    private bool HearsWithin(float seconds, string part = "")
    {
        // Turns seconds into frames and looks before each step, so a card that is already showing
        // counts at once. A test that expects silence pays for the whole time.
        for (int i = 0; i < seconds / TestWorld.Frame; i++)
        {
            // Any text contains an empty part, so without the first condition a call that names no
            // part would succeed while no card is showing.
            if (Words != "" && Words.Contains(part)) return true;

            world.Step();
        }
        return false;
    }

    private void LookAtPip() => Play($$"""0: { head: { at: [-.1 1.6 .25] turn: [4 -18 0] in: 20 } }""", 30);

    /// <summary>
    /// The hand goes to the item, closes at 10, and from 20 to 50 lifts it clear of the table; the
    /// last 10 let it settle. The check at the end makes a failed grab show here and not as a
    /// puzzling failure later in the test.
    /// </summary>
    private PickupableItem TakeFromTable(string name)
    {
        var item = Find<PickupableItem>(name);
        Play($$"""
            0:   { right: { at: {{Place(item.Transform.Position + new Vector3(0.05f, 0.06f, -0.16f))}} } }
            10:  { right: { grip: down } }
            +10: { right: { at: [.3 1.3 .4] in: 30 } }
            """, 60);
        Assert.True(item.IsCurrInHand);
        return item;
    }

    private void HoldOutToPip(PickupableItem item)
    {
        // The item, not the hand, has to arrive 0.6 in front of Pip, so the distance from item to
        // hand is added. If the item hangs 0.05 below the hand, the hand stops 0.05 above that
        // point.
        var before = pip.Transform.ToWorldPoint(new Vector3(0f, 0f, 0.6f)) + rig.Hands[1].Transform.Position - item.Transform.Position;
        Play($$"""0: { right: { at: {{Place(before)}} in: 40 } }""", 75);
    }

    /// <summary>
    /// Fails the test when PlayAudio refuses the line, since what follows would then be checked
    /// against a silent Pip.
    /// </summary>
    private void PipSays(string line) => Assert.True(
        pip.VoiceController.PlayAudio(Assets.Load<BotActionData>(line), BotVoiceController.VOImportance.OverrideOnlySelf, BotVoiceController.VOType.Normal));

    [Fact]
    public void WhoSpeaksOfSomethingThatTheGuestHasPutAwayLooksAtTheGuest()
    {
        // Inactive cameras go as well, so that none is left for his eyes to find when he speaks of
        // his picture.
        foreach (var camera in World.Current.Scenes.FindAll<CameraTool>(includeInactive: true)) EngineObject.DestroyNow(camera.SceneObject);
        PipSays("Square/TakeMyPicture");
        world.Run(seconds: 2);
        Assert.Equal(Bot.LookAtTypes.Player, pip.CurrentLookMode);
    }

    [Fact]
    public void AfterALineThatLeadsHisEyesHeLooksWhereHeLookedBefore()
    {
        world.Run(12f); // after his greeting
        // Gives him a look set on purpose, so that coming back to it can't be confused with
        // falling back to some default.
        pip.LookAtAngle(null, 80f);
        var before = pip.Look;
        PipSays("Hosts/TryBell");
        world.Run(seconds: 1f);
        // Shows that the line did lead his eyes away. Without this, the last check would also pass
        // if they had never moved.
        Assert.Equal(Bot.LookAtTypes.Object, pip.CurrentLookMode);
        // Waits for the end of the line, but 900 frames at most, so that a voice that doesn't end
        // can't hang the test.
        for (int i = 0; i < 900 && pip.VoiceController.IsVoicePlayingInProgress; i++) world.Step();
        Assert.Equal(before, pip.Look);
    }

    [Fact]
    public void WhatAMouseDropsOnHimIsHis()
    {
        var orange = Find<PickupableItem>("Orange");
        world.Take(orange);
        world.PointAt(pip.Transform.Position, 40); // and lets go at once, over the table
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.Contains(orange.WorldItem, pip.InventoryController.GetCurrentContentsItems());
    }

    [Fact]
    public void AMouseTakesBackAPancakeThatHeHoldsOut()
    {
        pip.EjectPrefab(null, Assets.Load<SceneObject>("Items/Pancake"), new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
        world.Run(3f);
        // The nearest one to Pip is meant, in case other pancakes lie about in the scene.
        world.Take(FindNearest("Pancake", pip.Transform.Position));
    }

    [Fact]
    public void AMouseThatRestsOnABananaStaysOnItThoughHeGoesUpAndDownWithIt()
    {
        var banana = pip.InventoryController.SpawnPrefabAndEject(Assets.Load<SceneObject>("Items/Banana"), new EjectionMethodInfo(EjectionMethodInfo.EjectTypes.HoldOutToPlayer)).GrabbableItem;
        world.Run(3f);
        // The mouse isn't moved again after this. In the 360 frames that follow only Pip and the
        // banana move, and a single frame in which the hand finds something else fails the test.
        world.PointAt(MousePlayer.MiddleOf(banana), 60);
        for (int i = 0; i < 360; i++)
        {
            world.Step();
            Assert.Same(banana, Rig.Hands[1].InteractionHandController.CurrClosestGrabbableItem);
        }
    }

    [Fact]
    public void HoldsOutABookWithItsCoverTowardsTheGuest()
    {
        var book = pip.InventoryController.SpawnPrefabAndEject(Assets.Load<SceneObject>("Items/IslandBook"), new EjectionMethodInfo(EjectionMethodInfo.EjectTypes.HoldOutToPlayer));
        world.Run(3f);
        // The book's cover faces along its negative right axis. A dot product above 0.95 allows
        // about 18 degrees between that and Pip's forward direction.
        Assert.True(Vector3.Dot(-book.Transform.Right, pip.Transform.Forward) > 0.95f);
        // Measures sideways in Pip's own space, and from the middle of the book's bounds, because
        // its transform needn't sit in its middle.
        Assert.Equal(0f, pip.Transform.ToLocalPoint(book.Transform.ToWorldPoint(book.Get<PhysicsItem>().LocalBounds.center)).x, 0.01f);
    }

    [Fact]
    public void LetsAMouseTakeWhatHeIsAboutToHoldOut()
    {
        world.GoTo("Resort/AtThePostcards"); // where he takes a photo of the guest
        // Stops in the first frame in which he has something, so that the click comes before he
        // holds it out. If nothing comes in 900 frames, the index on the next line throws.
        for (int i = 0; i < 900 && pip.InventoryController.GetCurrentContentsItems().Count == 0; i++) world.Step();
        var photo = pip.InventoryController.GetCurrentContentsItems()[0];
        world.Click(photo.Transform.Position, frames: 40);
        world.Run(3f);
        Assert.True(GrabbableItem.IsBeingHeld(photo));
    }

    [Fact]
    public void SpeaksOfAMemoryWhenItComes()
    {
        world.Run(12f); // after his greeting
        world.Take(Find<PickupableItem>("Lemon")); // it comes also to full hands
        // Reports the bite directly, so no sandwich has to be found and eaten.
        WorldEventsManager.Instance.EventOccurredSingleItem(Assets.Load<WorldItemData>("Items/Sandwich"), WorldEvents.BITE_TAKEN);
        Assert.True(HearsWithin(4f, "one to remember"));
    }

    [Fact]
    public void TakesWhatAMouseHoldsStillBeforeHimAlsoPastWhatHeGivesBack()
    {
        pip.EjectPrefab(null, Assets.Load<SceneObject>("Items/Duck"), new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
        var lemon = Find<PickupableItem>("Lemon");
        world.Take(lemon);
        var (middle, aside) = (pip.Transform.Position, rig.HMDCamera.Transform.Right);
        world.PointAt(middle - aside, 40);
        // Sweeps the lemon across him from 0.4 on one side to 0.4 on the other in steps of 0.04.
        // It stays 6 frames at each place but 45 in the middle, and even that pause must not make
        // him take it, as the check after the sweep shows.
        for (int i = -10; i <= 10; i++) world.PointAt(middle + (aside * (0.04f * i)), i == 0 ? 45 : 6);
        world.PointAt(middle + aside, 30);
        world.Run(1.5f);
        Assert.True(lemon.IsCurrInHand);

        // Now the lemon comes to rest over the thing he offers, and this time he has to take it.
        // First throws if he no longer offers anything, so the test can't pass without the
        // obstacle.
        world.PointAt(World.Current.Scenes.FindAll<PickupableItem>().First(static i => i.IsOffered).Transform.Position, 40);
        world.Run(1.5f);
        Assert.Contains(lemon.WorldItem, pip.InventoryController.GetCurrentContentsItems());
    }

    [Fact]
    public void TakesWhatAMouseHoldsOverSomethingThatHangsBesideHim()
    {
        for (int i = 0; i < 2; i++)
            pip.EjectPrefab(null, Assets.Load<SceneObject>("Items/Duck"), new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
        world.Run(5f);
        var lemon = Find<PickupableItem>("Lemon");
        world.Take(lemon);
        // Compares distances to the side in Pip's space without their sign: of things at -0.3 and
        // 0.1, the one at -0.3 is chosen.
        var outermost = World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.IsOffered).MaxBy(i => MathF.Abs(pip.Transform.ToLocalPoint(i.Transform.Position).x));
        // The middle is worked out anew in each of the 8 rounds, which keeps the pointer on a
        // target that moves.
        for (int i = 0; i < 8; i++) world.PointAt(MousePlayer.MiddleOf(outermost), 40); // it comes along with him
        world.Run(1f);
        Assert.Contains(lemon.WorldItem, pip.InventoryController.GetCurrentContentsItems());
    }

    [Fact]
    public void LeavesAPaddleToWhoPlaysBeforeHimWithAMouse()
    {
        world.GoTo("Resort/AtTheGames");
        world.Run(2f);
        var paddle = Find<PickupableItem>("Paddle");
        world.Take(paddle);
        world.PointAt(pip.Transform.Position, 40);
        // Six strokes of 65 frames. In each, 5 frames of 0.04 go up and 10 frames of -0.02 come
        // down, 0.2 both ways, so the paddle ends where it began and doesn't drift away from Pip.
        // Between strokes it rests for 35 frames, and he must not take that for an offer.
        for (int i = 0; i < 390; i++)
        {
            // Up with a jerk, and down again.
            float push = (i % 65) switch { < 5 => 0.04f, >= 20 and < 30 => -0.02f, _ => 0f };
            // The push is a share of the view's height, so the stroke looks the same at any
            // resolution.
            Input.Mouse.ReportMove(default, new Vector2(0f, rig.HMDCamera.PixelHeight * push));
            world.Step();
        }
        Assert.True(paddle.IsCurrInHand);
    }

    [Fact]
    public void GreetsWhoLooksAtHimAndAnswersWaves()
    {
        Assert.Equal("", Words);
        LookAtPip();
        Assert.True(HearsWithin(6f));
        Assert.True(HearsWithin(12f, "\n") && HearsWithin(12f, "?") || Words.Length > 0);
        // The greeting has to be gone from the cards, or its own text could pass for the answer to
        // the wave.
        world.Run(12f);
        Assert.Equal("", Words);

        Play("0: { right: { at: [.2 1.3 .5] } }", 30);
        // Each round moves the hand 0.3 to one side in 18 frames and back in the next 18, which
        // makes four waves in 144 frames.
        for (int i = 0; i < 4; i++) Play("0: { right: { at: [-.1 1.3 .5] in: 18 } } +18: { right: { at: [.2 1.3 .5] in: 18 } }", 36);
        Assert.True(HearsWithin(3f, "."), Words);
    }

    [Fact]
    public void GreetsWhoOnlyStandsThereAndAsksForFruitOnce()
    {
        Assert.True(HearsWithin(5f));
        Assert.True(HearsWithin(5f, "hand me some fruit"));
        // Lets the request disappear first, as any full stop on a card within the next 30 seconds
        // counts as asking again.
        world.Run(6f);
        Assert.False(HearsWithin(30f, "."), Words);
    }

    /// <summary>He needn't be in the middle of the view.</summary>
    [Fact]
    public void AClickOnHimIsALookAndAWave()
    {
        bool sawWave = false;
        pip.OnWasInteractedWith += (_, _) => sawWave = true;
        world.PointAt(pip.Transform.Position, 90); // in his first second he doesn't look out for guests yet
        Assert.Equal("", Words);
        Click();
        Assert.True(HearsWithin(2f));

        world.Run(14f);
        world.PointAt(pip.Transform.Position, 30);
        Click();
        world.Run(1.5f);
        Assert.True(sawWave);

        void Click()
        {
            world.HoldButton(true);
            world.HoldButton(false);
        }
    }

    [Fact]
    public void HoversWithoutGarbage()
    {
        world.Run(12f); // after his greeting
        // Counts the same 600 frames twice, with Pip and without him, so that what the rest of the
        // world allocates cancels out. Only this thread's allocations are seen.
        long before = GC.GetAllocatedBytesForCurrentThread();
        world.Step(600);
        long with = GC.GetAllocatedBytesForCurrentThread() - before;
        pip.SceneObject.SetActive(false);
        // Keeps whatever switching him off costs out of the second count.
        world.Run(1f);
        before = GC.GetAllocatedBytesForCurrentThread();
        world.Step(600);
        long without = GC.GetAllocatedBytesForCurrentThread() - before;
        // The limit is 4800 bytes over 600 frames. A difference of 3000 passes, while one small
        // object in each frame would already be too much.
        Assert.True(with - without < 600 * 8, $"{(with - without) / 600} bytes a frame ({with / 600} and {without / 600})");
    }

    [Fact]
    public void TakesWhatIsHeldOutAndGivesItBack()
    {
        var lemon = TakeFromTable("Lemon");
        Play("0: { right: { at: [.1 1.3 .4] in: 20 } }", 120);
        Assert.True(lemon.IsCurrInHand); // between the two, but not held out
        HoldOutToPip(lemon);
        Assert.False(lemon.IsCurrInHand);
        // He has the lemon for only a short while, so his inventory is checked soon after he takes
        // it and again after he has given it back.
        world.Run(0.6f);
        Assert.Equal([lemon.WorldItem], pip.InventoryController.GetCurrentContentsItems());
        Assert.True(HearsWithin(3f, "For me?"), Words);
        Assert.True(HearsWithin(8f, "The rest is for you"), Words);
        world.Run(5f);
        Assert.Empty(pip.InventoryController.GetCurrentContentsItems());
        Assert.True(lemon.Enabled);
        Assert.True(Vector3.Distance(lemon.Transform.Position, pip.InventoryController.HandOverLocation) < 0.05f);
    }

    [Fact]
    public void IceMeltsInHisHand()
    {
        world.Run(1f);
        var cube = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Items/IceCube"), pip.InventoryController.InventoryLocation.Position);
        pip.InventoryController.AddItemToInventory(cube);
        world.Run(6f);
        // The variable still holds its reference after the cube has melted. The type's own == is
        // asked here, because Assert.Null would look only at the reference.
        Assert.True(cube == null);
        Assert.Empty(pip.InventoryController.CurrentInventory);
    }

    [Fact]
    public void GlassesMakeRoomForPictures()
    {
        pip.AddCostumePiece(null, Assets.Load<SceneObject>("Wardrobe/SunGlasses"), BotCostumeSlotType.Glasses);
        var glasses = pip.GlassesAttachPoint.FirstAttachedItem.Transform;
        // Measured in the space of the attach point's parent, so Pip's hovering doesn't count, but
        // a shift of the attach point or of the glasses on it does.
        float Height() => pip.GlassesAttachPoint.Transform.Parent.ToLocalPoint(glasses.Position).y;
        world.Run(0.5f);
        float before = Height();
        pip.EmoteCustomGraphic(null, Assets.Load<Texture>("Hosts/heart"));
        world.Run(0.5f);
        Assert.InRange(Height(), before + 0.1f, before + 0.2f);
        pip.Emote(null, BotFaceEmote.Happy);
        world.Run(0.5f);
        Assert.Equal(before, Height(), 0.01f);
    }

    [Fact]
    public void AfterThePartyHisFaceIsHisOwnAgain()
    {
        var face = pip.FaceController.Get<Renderer>();
        // Puts on a known face first, so that the texture remembered as plain isn't that of a
        // passing emote.
        pip.Emote(null, BotFaceEmote.Idle);
        var plain = face.SharedMaterial.MainTexture;
        pip.ChangeCostume(null, Assets.Load<BotCostumeData>("Progression/PartyGuest"));
        world.Run(0.2f);
        Assert.NotEqual(plain, face.SharedMaterial.MainTexture);
        pip.ChangeCostume(null, Assets.Load<BotCostumeData>("Hosts/Casual"));
        world.Run(0.2f);
        Assert.Equal(plain, face.SharedMaterial.MainTexture);
    }

    [Fact]
    public void LeavesToGuestsWhatTheyEat()
    {
        var lemon = TakeFromTable("Lemon");
        // A little over a third of the way from Pip to the guest's head: with 2 between them, 0.7
        // from Pip. The lemon passes through here without stopping and goes on to the mouth, which
        // he must not take for an offer.
        var between = Vector3.Lerp(pip.Transform.Position, rig.Head.Transform.Position, 0.35f);
        Play($$"""
            0:   { right: { at: {{Place(between)}} in: 30 } }
            30:  { right: { at: {{Place(rig.Head.Transform.Position + new Vector3(0f, -0.05f, 0.25f))}} in: 35 } }
            """, 200);
        Assert.True(lemon.IsCurrInHand);
    }

    [Fact]
    public void WearsTheHatsOfGuests()
    {
        var own = pip.HatAttachPoint.FirstAttachedItem;
        // His own hat has to leave the attach point and lie out of the way, or it would be the
        // first attached item in the check at the end.
        own.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        own.Transform.Position = new Vector3(0f, 0.5f, -1.5f);
        world.Run(0.5f);

        var hat = Find<PickupableItem>("CaptainHat");
        var hand = rig.Hands[1];
        Play("0: { right: { at: [.3 1.3 .4] grip: down } }", 30);
        // The hat is freed from whatever holds it before it is moved into the closed hand and
        // grabbed directly, without reaching for it by script.
        hat.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        hat.Transform.Position = hand.Transform.Position;
        hand.InteractionHandController.GrabGrabbable(hat);
        world.Run(0.5f);
        // Added to the target below, this brings the hat and not the hand to his head, 0.02 above
        // the attach point. The hand arrives at 60 and opens at 80.
        var shift = hand.Transform.Position - hat.Transform.Position;
        Play($$"""
            0:   { right: { at: {{Place(pip.HatAttachPoint.Transform.Position + shift + new Vector3(0f, 0.02f, 0f))}} in: 60 } }
            +80: { right: { grip: up } }
            """, 120);
        world.Run(2f); // he may take it out of the hand, and put it on himself
        Assert.Equal(hat.SceneObject, pip.HatAttachPoint.FirstAttachedItem?.SceneObject);
        Assert.True(HearsWithin(5f, "excellent taste"), Words);
    }

    [Fact]
    public void WhatHeSaidDoesNotCoverTheNextStation()
    {
        LookAtPip();
        Assert.True(HearsWithin(6f));
        world.GoTo("Resort/InTheCorner");
        // He must still be speaking here, or the empty cards would prove only that he had
        // finished.
        Assert.True(pip.VoiceController.IsVoicePlayingInProgress);
        Assert.Equal("", Words);
    }

    [Fact]
    public void FallsSilentWhenTheGuestLeaves()
    {
        LookAtPip();
        Assert.True(HearsWithin(6f));
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Resort/ToTheBeach"), instant: false);
        world.Run(8f);
        // Finding Dune proves that the journey has ended, so the missing words are checked in the
        // new place and not on the way.
        Assert.Contains(World.Current.Scenes.FindAll<Bot>(), static b => b.GetCurrentWorldItemData().ItemName == "Dune");
        Assert.DoesNotContain("Sleep well", Words);
    }

    [Fact]
    public void TheMouseHandsThingsOver()
    {
        var mug = Find<WorldItem>("Mug");
        Play("""
            0:  { mouse: { push: [170 -330] in: 20 } }
            40: { mouse: { left: down } }
            50: { mouse: { push: [-20 120] in: 20 } }
            """, 90);
        Assert.True(mug.GrabbableItem.IsCurrInHand);
        Play("0: { mouse: { push: [-310 310] in: 40 } }", 60);
        // The positions in the message tell a mug that never reached Pip from one that he took
        // without a word.
        Assert.True(HearsWithin(12f, "slosh"), $"{Words} {mug.Transform.Position} {pip.Transform.Position}");
        Assert.InRange(mug.GetPropertyItem<FluidContainerController>().FluidFullPercent, 0f, 0.1f);
        world.Run(5f);
        Assert.True(Vector3.Distance(mug.Transform.Position, pip.InventoryController.HandOverLocation) < 0.05f);
    }
}

/// <summary>Hosts of other places.</summary>
public sealed class OtherHostTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void WhoeverIsThereFirstIsInNoOtherPlace()
    {
        Resort.Open("Beach");
        var first = Find<MultisceneUniqueObject>();
        Assets.Load<SceneObject>("Hosts/EarlyGuest").Copy(Vector3.Up, Quaternion.Identity);
        // Gives the newcomer's own start and removal time to happen before the count.
        world.Step(2);
        // Single throws if both are still there, and Same makes sure that the one left is the
        // earlier one.
        Assert.Same(first, World.Current.Scenes.FindAll<MultisceneUniqueObject>().Single());
        Assert.Single(first.AllBelow<BackgroundBot>());
    }

    [Theory]
    [InlineData("Geyser", "Pump it awake")]
    [InlineData("Hiking", "Three pins")]
    [InlineData("SunkenShip", "open my chest")]
    [InlineData("Overlook", "Turn the wheel")]
    [InlineData("Summit", "hoist my flag")]
    public void WhoArrivesIsToldWhatToDo(string place, string what)
    {
        Resort.Open(place);
        // Stops as soon as the words appear. The check is made again afterwards so that a failure
        // shows what the cards said instead.
        for (int i = 0; i < 800 && !HostTests.Words.Contains(what); i++) world.Step();
        Assert.Contains(what, HostTests.Words);
    }

    [Fact]
    public void WhoIsTooFarForTheHandPutsOnWhatAMouseLetsGoBeforeThem()
    {
        Resort.Open("Summit");
        world.GoTo("Summit/AtTheFlag");
        var glasses = FindNearest("Glasses", Rig.Head.Transform.Position);
        var king = World.Current.Scenes.FindAll<Bot>().Single(static b => b.GetCurrentWorldItemData().ItemName == "Brisk");
        world.PointAt(glasses.Transform.ToWorldPoint(new(0.05f, 0f, 0f)), 110); // the other lens is behind a mug
        world.HoldButton(true);
        world.PutOn(king.Transform.Position);
        world.Run(0.5f);
        Assert.Equal(glasses.SceneObject, king.GlassesAttachPoint.FirstAttachedItem?.SceneObject);
    }

    [Fact]
    public void TellsAboutWhatIsHeldUp()
    {
        Resort.Open("Beach");
        var dune = World.Current.Scenes.FindAll<Bot>().Single(static b => b.GetCurrentWorldItemData().ItemName == "Dune");
        var hand = Rig.Hands[1];
        string said = "";
        // Keeps only the name of the line begun last, so the checks below see the latest one.
        dune.VoiceController.OnBotVoiceBeganPlaying += l => said = l.Info.Name;
        // An empty fist is raised first and has to leave him silent, so that the line at the end
        // is owed to the starfish and not to the gesture.
        Play("0: { right: { at: [.2 1.3 .6] grip: down } }");
        world.Run(0.5f);
        Assert.Equal("", said);

        var starfish = Find<PickupableItem>("Starfish");
        starfish.Transform.Position = hand.Transform.Position;
        hand.InteractionHandController.GrabGrabbable(starfish);
        world.Run(1.5f);
        Assert.EndsWith("Sleepyhead", said);
    }
}
