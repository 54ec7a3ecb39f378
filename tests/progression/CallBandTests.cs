/*
 * Sends a simulated player through the resort and checks when the call band appears, which hand
 * carries it, and when its voice messages ring, speak, repeat or stay silent. Every test starts in
 * the square with its own `TestWorld`. Many fetch the band by pointing at the "Gift/Look" spot of
 * `WristbandAcceptTrigger`, hand it clips through `RecieveVoiceMessage`, and then advance the
 * world. The outcome is read from `IsSpeaking`, the viewed state of a clip or the active captions.
 * The waits between steps are part of what is checked, so changing one can change what a test
 * proves.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

/// <summary>The band through which hosts call.</summary>
public sealed class CallBandTests : IDisposable
{
    private readonly TestWorld world = new();

    /// <summary>
    /// xUnit builds a new instance for each test and disposes it afterwards. The field initializer
    /// runs before this body, so a world exists by the time the resort is opened.
    /// </summary>
    public CallBandTests()
    {
        Resort.Open("Square");
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The order counts: `SixMemories[..3]` takes only the first three names, while other tests
    /// complete all six.
    /// </summary>
    private static readonly string[] SixMemories = ["FruitForPip", "BreakfastOutside", "PouredAGlass", "RangTheBell", "IntoTheBasket", "HatOnHead"];

    /// <summary>
    /// Searches the scenes anew at each use, so a band that was destroyed or has just been handed
    /// out is accounted for. `Assert.Single(Bands)` thereby also rules out a second band.
    /// </summary>
    private static WristbandController[] Bands => World.Current.Scenes.FindAll<WristbandController>().ToArray();
    private static SoundClip Hello => Assets.Load<SoundClip>("Sounds/call_hello");
    private static SoundClip Cupboard => Assets.Load<SoundClip>("Sounds/call_cupboard");

    /// <summary>
    /// With `$$`, only the doubled braces are filled in and the single ones remain part of the
    /// script. `at` therefore has to be a whole bracketed list, such as "[37 -12 0]".
    /// </summary>
    private void Look(string at)
    {
        Play($$"""0: { head: { at: [0 1.6 0] turn: {{at}} in: 5 } }""");
        world.Run(seconds: 1);
    }

    [Fact]
    public void WhoeverReachesForTheBandIsCalled()
    {
        Play("0: { head: { at: [0 1.6 0] turn: [-40 90 0] } left: { at: [-.2 1.02 .7] in: 20 } }");
        world.Run(seconds: 2);
        var band = Assert.Single(Bands);
        Assert.Equal(Handedness.Left, band.AttachItem.ParentItem.GetAbove<HandController>().Handedness);

        // It rings until it is looked at.
        Play("0: { left: { at: [0 1.3 .4] turn: [0 90 0] in: 20 } }");
        // Three seconds pass without a look and the call must still count as unheard; only the
        // turn of the head in `Look` changes that.
        world.Run(seconds: 3);
        Assert.False(WristbandController.HasViewedVoiceMessage(band.WorldItem, Hello));
        Look("[37 -12 0]");
        Assert.True(WristbandController.HasViewedVoiceMessage(band.WorldItem, Hello));

        // A new guest has none; whoever had one finds it on the arm.
        EngineObject.DestroyNow(band.SceneObject);
        world.TravelTo("Beach");
        Assert.True(Assert.Single(Bands).AttachItem.HasParent);
    }

    [Fact]
    public void AMousePointsAtItAndHasIt()
    {
        world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
        world.Run(seconds: 1);
        var band = Assert.Single(Bands);
        Assert.True(band.AttachItem.HasParent);

        // It rings, and then speaks by itself: no arm comes up over what the player does.
        var hand = Rig.Hands[0].Transform;
        // Ten seconds give the first call time to pass, so that the cupboard call is the one
        // measured. It must be unheard after one second and heard after three, with the hand no
        // more than 0.05 from where it was.
        world.Run(seconds: 10);
        var before = hand.Position;
        band.RecieveVoiceMessage(Cupboard);
        world.Run(seconds: 1);
        Assert.False(WristbandController.HasViewedVoiceMessage(band.WorldItem, Cupboard));
        world.Run(seconds: 2);
        Assert.True(WristbandController.HasViewedVoiceMessage(band.WorldItem, Cupboard));
        Assert.Equal(0f, Vector3.Distance(before, hand.Position), 0.05f);

        // Who missed it looks at the wrist.
        world.Run(seconds: 10);
        Assert.DoesNotContain(CaptionManager.Instance.GetActiveCaptions(), IsOfCupboard);
        // The call already counts as heard here and its caption is gone. Holding the key has to
        // bring the words back.
        Input.Keys.Report(Key.Q, true);
        world.Run(seconds: 2);
        Assert.Contains(CaptionManager.Instance.GetActiveCaptions(), IsOfCupboard);

        // Once it is open, nobody needs to hear of it again.
        Input.Keys.Report(Key.Q, false);
        world.Run(seconds: 10);
        Complete("PartyCupboard");
        world.Run(seconds: 1);
        Input.Keys.Report(Key.Q, true);
        world.Run(seconds: 2);
        Assert.DoesNotContain(CaptionManager.Instance.GetActiveCaptions(), IsOfCupboard);

        static bool IsOfCupboard(Caption caption) => caption.Text.Contains("cupboard");
    }

    [Fact]
    public void TheWatchGoesToTheOnlyHandAndBack()
    {
        Play("0: { left: { at: [-.2 1 .3] } right: { at: [.2 1 .3] } }");
        world.Run(0.5f);
        AssertWornOn(Handedness.Left);
        ShowLeftHand(false);
        AssertWornOn(Handedness.Right);
        ShowLeftHand(true);
        AssertWornOn(Handedness.Left);

        void ShowLeftHand(bool isThere)
        {
            // Both flags change together, so the hand is either wholly there or wholly gone. The
            // short run afterwards gives the watch time to change sides.
            Input.LeftHand.ReportState(isThere, isThere);
            world.Run(0.2f);
        }
        // `Assert.Single` with a condition fails when no hand or both hands wear a watch, so this
        // checks the number of watches in use as well as the side.
        static void AssertWornOn(Handedness side) =>
            Assert.Equal(side, Assert.Single(Rig.Hands, static h => h.Get<TidewickWatchUser>().WatchAttachPoint.HasChildren).Handedness);
    }

    [Fact]
    public void NobodySpeaksTogetherWithACall()
    {
        world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
        world.Run(seconds: 12);
        var band = Assert.Single(Bands);
        // The handlers are attached before the call is handed over, so no greeting can slip by.
        // Each step of the speech is checked, and the three seconds after it show that the
        // greeting was only put off and not dropped.
        bool isGreeted = false;
        foreach (var host in World.Current.Scenes.FindAll<Bot>()) host.OnGuestNoticed += () => isGreeted = true;
        band.RecieveVoiceMessage(Cupboard);
        world.RunUntil(() => band.IsSpeaking, seconds: 5);
        for (; band.IsSpeaking; world.Step()) Assert.False(isGreeted);
        world.Run(seconds: 3);
        Assert.True(isGreeted);

        // Nor does the call go on, or ring again, for who opens what it is about.
        Complete(SixMemories[..3]);
        world.GoTo("Square/AtTheNotices");
        band.RecieveVoiceMessage(Cupboard);
        world.RunUntil(() => band.IsSpeaking, seconds: 5);
        // `Single` throws unless exactly one scanner has a parent named "Cupboard", so the click
        // cannot land on another gate.
        var cupboard = World.Current.Scenes.FindAll<WristbandScannerController>().Single(static s => s.Transform.Parent.Name == "Cupboard");
        world.Click(cupboard);
        world.RunUntil(() => cupboard.GetBelow<AudioSourceHelper>().IsPlaying, seconds: 1);
        // The check comes before each step, so the band must be silent as soon as the cupboard's
        // sound plays, and must stay so for 900 steps.
        for (int i = 0; i < 900; i++, world.Step()) Assert.False(band.IsSpeaking);
        Assert.True(IsDone("PartyCupboard"));
    }

    /// <summary>Neither to a guest who looks at them, nor between two lines of theirs.</summary>
    [Theory]
    [InlineData("Resort/AtTheGames", true)]
    [InlineData("Market/AtTheScales", false)]
    public void NoHostSpeaksIntoACall(string zone, bool looksAtHost)
    {
        world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
        world.Run(seconds: 12);
        world.GoTo(zone);
        // In this case a host is already talking when the call comes in, so the band has to wait
        // for the end of that line before it may speak.
        if (!looksAtHost) world.RunUntil(static () => BotVoiceController.IsAnyoneSpeaking, seconds: 10);
        var band = Assert.Single(Bands);
        band.RecieveVoiceMessage(Cupboard);
        world.RunUntil(() => band.IsSpeaking);
        // In the other case the player turns to the nearest host once the call has begun, which
        // would otherwise be a reason for the host to speak.
        if (looksAtHost) world.PointAt(World.Current.Scenes.FindAll<Bot>().MinBy(static b => Vector3.Distance(b.Transform.Position, Rig.CameraTransform.Position)).Transform.Position, 30);
        for (; band.IsSpeaking; world.Step()) Assert.False(BotVoiceController.IsAnyoneSpeaking);
    }

    /// <summary>Each call waits for its number of memories, and none is lost when its hearer is called away.</summary>
    [Fact]
    public void WhoLeavesInTheMiddleOfACallHearsItAgain()
    {
        world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
        world.Run(seconds: 12);
        // Flattens two levels of subgoals, keeps those that give a memory and completes the first
        // 14, telling both the goal manager and the watch manager of each.
        foreach (var goal in Assets.Load<GoalData>("Goals/Memories").Subgoals.SelectMany(static place => place.Subgoals).Where(static g => g.GivesMemory).Take(14))
        {
            GoalManager.Instance.CompleteGoal(goal);
            TidewickWatchManager.Instance.MemoryGoalComplete(goal);
        }
        var band = Assert.Single(Bands);
        // The first turn breaks the call off in the middle by switching the band off. The second
        // turn has to hear the same word again, within 60 seconds.
        for (int time = 0; time < 2; time++)
        {
            world.RunUntil(static () => IsSaid("forest"), seconds: 60);
            band.SceneObject.SetActive(false);
            world.Step(5);
            band.SceneObject.SetActive(true);
        }

        static bool IsSaid(string word) => CaptionManager.Instance.GetActiveCaptions().Any(c => c.Text.Contains(word, StringComparison.OrdinalIgnoreCase));
    }

    [Fact]
    public void ABandThatIsSwitchedOffInTheHandIsOnTheArmAgain()
    {
        world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
        world.Run(seconds: 1);
        var band = Assert.Single(Bands);
        band.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(band.PickupableItem);
        world.Step(5);
        // Makes sure the band really is in the hand; if it had stayed on the arm, the rest would
        // prove nothing.
        Assert.True(band.PickupableItem.IsCurrInHand);
        band.SceneObject.SetActive(false);
        band.SceneObject.SetActive(true);
        // No step is run after the switching, so the band has to be back on the arm by the time
        // `SetActive` returns.
        Assert.True(band.AttachItem.HasParent);
    }

    [Fact]
    public void AfterThePartyACallTellsOfTheBoatHome()
    {
        world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
        world.Run(seconds: 10);
        Complete("PartyNight");
        // Nobody looks at the wrist during these 25 seconds, so the farewell has to come and be
        // heard by itself.
        world.Run(seconds: 25);
        Assert.True(WristbandController.HasViewedVoiceMessage(Assert.Single(Bands).WorldItem, Assets.Load<SoundClip>("Sounds/call_farewell")));
    }

    [Fact]
    public void WhoNeverReachesForItGetsItAllTheSame()
    {
        // The gift is never pointed at here. The six memories alone must bring the band, and put
        // it on the arm within six seconds.
        foreach (string memory in SixMemories)
        {
            var goal = Assets.Load<GoalData>($"Goals/{memory}");
            GoalManager.Instance.CompleteGoal(goal);
            TidewickWatchManager.Instance.MemoryGoalComplete(goal);
        }
        world.Run(seconds: 6);
        Assert.True(Assert.Single(Bands).AttachItem.HasParent);
    }

    [Fact]
    public void WhoComesBackWithMemoriesIsToldOfThemWithoutAnotherOne()
    {
        // A saved game knows its goals before it has a watch to count them.
        EngineObject.DestroyNow(TidewickWatchManager.Instance.ActiveWatch.SceneObject);
        Complete(SixMemories);
        world.Run(seconds: 6);
        // Without a watch the finished goals bring no band. This shows that it is `SpawnWatch`
        // below, with no further memory, that leads to it.
        Assert.Empty(Bands);
        Rig.Hands[0].Get<TidewickWatchUser>().SpawnWatch(isDLC: false);
        world.Run(seconds: 6);
        Assert.True(Assert.Single(Bands).AttachItem.HasParent);
    }
}
