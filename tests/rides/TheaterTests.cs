/*
 * Starts performances on the TheaterController by index and performer type, then watches what a
 * guest would notice: teleprompter text, props, hosts, curtain and audience. The constructor opens
 * the stage in a TestWorld of its own for each test, as xunit makes a new instance every time.
 * Tests let world time pass with Run, or with Until, which steps until a condition holds. Most end
 * a show by waiting for ActivePerformance to become null, so a wait that is too short fails there
 * and not in the checks after it.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Rides;

/// <summary>A guest on the open-air stage.</summary>
public sealed class TheaterTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so the world is there when the stage
    /// is opened in it.
    /// </summary>
    private readonly TestWorld world = new();
    private readonly TheaterController theater;

    public TheaterTests()
    {
        // Set before the stage opens, because the tests look for English words on the
        // teleprompter.
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        Resort.Open("Stage");
        theater = Find<TheaterController>();
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Joins the active texts below any teleprompter with spaces. The order is whatever FindAll
    /// gives, so tests ask for one piece with Contains and don't compare the whole.
    /// </summary>
    private static string Screen =>
        string.Join(
            ' ',
            World.Current.Scenes.FindAll<Tidewick.Engine.Text>()
                .Where(static t => t.GetAbove<TheaterTeleprompterController>() && t.SceneObject.ActiveInHierarchy)
                .Select(static t => t.Value));

    /// <summary>
    /// Steps the world while it waits. Callers pass Screen as the failure message, which is read
    /// after the wait and so tells what stood there at the end.
    /// </summary>
    private bool Shows(string text, float withinSeconds) => Until(() => Screen.Contains(text), withinSeconds);

    [Fact]
    public void ThreeNoisesMakeAJoke()
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(4f);
        Assert.Equal(0, theater.LeftToolsTrack.CurrentPayloadIndex);
        theater.StartPerformance(0, TheaterPerformerType.Human);
        Assert.True(Shows("3", 9f), Screen);
        Assert.True(Shows("Warming up audience...", 4f), Screen);
        world.Run(2f);
        // Pressed three times without a step between, so all three fall into the same moment of
        // the turn. The cast fails if another kind of performance is active.
        for (int i = 0; i < 3; i++) ((TheaterStandUpPerformanceController)theater.ActivePerformance).ButtonPressed();
        Assert.True(Shows("[LAUGH]", 1f), Screen);
        Assert.True(Shows("[...]", 22f), Screen); // nothing to laugh about in the next turn
        Assert.NotNull(theater.Microphone);
    }

    [Fact]
    public void AQuizIsAskedOnceItsQuestionsArePluggedIn()
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(4f);
        var told = new List<string>();
        // Subscribed before the start, or OPENED could be missed. The suffix has five characters,
        // so "OPENED:Quiz" is kept as "OPENED".
        WorldEventsManager.Instance.OnEventOccurred += t => { if (t.EndsWith(":Quiz")) told.Add(t[..^5]); };
        theater.StartPerformance(2, TheaterPerformerType.Human);
        Assert.True(Until(() => told.Contains("OPENED"), 15f), "It doesn't begin");
        world.Run(1f);
        // A second after opening there is still no question, since the cartridge with them isn't
        // in the stand yet.
        Assert.DoesNotContain("arms", Screen);

        var stand = theater.GetBelow<TriviaResponseController>();
        var quiz = Find<TriviaCartridge>("SeaQuiz").Get<AttachItem>();
        quiz.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        quiz.ForceAttachTo(stand.CartridgeAttachPoint, playEffects: false, mute: true);
        // Each pair is a word of the question and the index of the answer. The answer waits until
        // its question is shown, so it can't count for the one before.
        foreach (var (question, answer) in new[] { ("arms", 1), ("sideways", 1), ("tide", 0) })
        {
            Assert.True(Shows(question, 12f), Screen);
            ((TriviaPerformanceController)theater.ActivePerformance).AnswerGiven(answer);
        }
        Assert.True(Until(() => told.Contains("CLOSED"), 15f), string.Join(' ', told));
        // The whole list is compared, so an event too many or in another order fails as well.
        Assert.Equal(["OPENED", "DELIVERED", "DELIVERED", "DEACTIVATED", "CLOSED"], told);

        // Each has its own place, also where both are free.
        var other = stand.Transform.Find("Right").Get<AttachPoint>().FirstAttachedItem;
        // With both cartridges out, both places are free. The one from the right is then put where
        // the quiz was, so PutCartridgeBack has to choose by cartridge and not by the first free
        // place.
        foreach (var taken in (AttachItem[])[quiz, other]) taken.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        other.ForceAttachTo(stand.CartridgeAttachPoint, playEffects: false, mute: true);
        stand.PutCartridgeBack();
        Assert.Equal("Right", other.ParentPoint.Name);
    }

    [Fact]
    public void AGuestLeavesTheStageByTheRopeEachTime()
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(4f);
        var rope = theater.GetBelow<PullRopeController>().GetBelow<GrabbableSlider>();
        // Includes buttons that are inactive now, so that a push on one that shows up later is
        // counted, too.
        var board = theater.AllBelow<PushableButton>(includeInactive: true);
        int pushes = 0;
        foreach (var button in board) button.OnButtonPushed += _ => pushes++;
        for (int i = 0; i < 2; i++)
        {
            theater.StartPerformance(0, TheaterPerformerType.Human);
            world.Run(5.5f);
            // The slider's 0 is the rope pulled down. It goes back to 1 afterwards, so that the
            // next 0 is a new pull.
            rope.SetNormalizedAxisValue(0f); // too early
            world.Run(0.2f);
            rope.SetNormalizedAxisValue(1f);
            world.Run(2.3f);
            // Eight seconds in (5.5 + 0.2 + 2.3) the guest still can't teleport away, so the early
            // pull hasn't ended the show. The second pull has to, and gives the zones back.
            Assert.Empty(TeleportManager.Instance.GetReachableZones());
            rope.SetNormalizedAxisValue(0f);
            Assert.True(Until(() => theater.ActivePerformance == null, 8f), $"Pull {i + 1} does nothing");
            Assert.NotEmpty(TeleportManager.Instance.GetReachableZones());
        }
        Assert.Equal(0, pushes); // nobody is near the noises
    }

    [Fact]
    public void AHostTellsJokesInTheMiddleAndThePlayGoesOnAfterwards()
    {
        var bolt = Host("TheBolt");
        world.Run(3f);
        // Noted after three seconds in the play and before the show, as the place to which the
        // host must return.
        var mark = bolt.Transform.Position;
        theater.StartPerformance(0, TheaterPerformerType.Bot);
        world.Run(8f);
        Assert.InRange(MathF.Abs(FromTheMiddle(bolt)), 0f, 0.2f);
        Assert.True(MathF.Abs(FromTheMiddle(Host("TheFizz"))) > 2f, "The other one makes room");
        Assert.True(Until(() => theater.ActivePerformance == null, 90f));
        world.Run(5f);
        Assert.InRange(Vector3.Distance(mark, bolt.Transform.Position), 0f, 0.3f);
    }

    [Fact]
    public void GoodMannersComeToAnEnd()
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(4f);
        theater.StartPerformance(1, TheaterPerformerType.Human);
        world.Run(7f);
        Assert.Single(Ducks);
        var duck = Ducks.Single();
        // The offset is along the world's axes, whichever way the theater is turned. Moving the
        // duck off the table is what makes room for the second one.
        duck.Get<Body>().SetPose(theater.Transform.Position + new Vector3(0f, 0.2f, 1.2f), Quaternion.Identity);
        world.Run(2f);
        Assert.Equal(2, Ducks.Count()); // a new one stands on the table
        Assert.True(Until(() => theater.ActivePerformance == null, 45f));
        // Compares with the very duck that was moved: one left over from the table would fail even
        // if the count were right.
        Assert.Equal([duck], Ducks); // the table took its own along
    }

    [Fact]
    public void ALessonThatWasLeftBeginsAnew()
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(4f);
        var rope = theater.GetBelow<PullRopeController>().GetBelow<GrabbableSlider>();
        theater.StartPerformance(1, TheaterPerformerType.Human);
        world.Run(9f);
        rope.SetNormalizedAxisValue(0f);
        Assert.True(Until(() => theater.ActivePerformance == null, 8f));
        world.Run(20f);
        theater.StartPerformance(1, TheaterPerformerType.Human);
        // Longer than the nine seconds after which the first lesson was left, so a second one that
        // took up the old state would have time to show it. It must still be in progress, and then
        // end by itself.
        world.Run(12f);
        Assert.NotNull(theater.ActivePerformance);
        Assert.True(theater.ActivePerformance.IsInProgress);
        Assert.True(Until(() => theater.ActivePerformance == null, 45f));
    }

    [Fact]
    public void WhoLeavesAHostsShowFindsHimBackInThePlay()
    {
        world.GoTo("Stage/AtTheDesk");
        world.Run(3f);
        var (bolt, mark) = (Host("TheBolt"), Host("TheBolt").Transform.Position);
        theater.StartPerformance(0, TheaterPerformerType.Bot);
        // Long enough for the show to have begun, short enough that the guest leaves in the middle
        // of it.
        world.Run(3.5f);
        world.GoTo("Square/AtTheFountain");
        world.Run(3f);
        world.GoTo("Stage/AtTheDesk");
        world.Run(8f);
        Assert.InRange(Vector3.Distance(mark, bolt.Transform.Position), 0f, 0.3f);
    }

    [Fact]
    public void WhoComesBackToTheStageFromAfarFindsTheCurtainDown()
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(1f);
        world.GoTo("Square/AtTheFountain");
        world.Run(3f);
        world.GoTo("Stage/OnTheStage");
        world.Run(2f);
        var curtains = theater.GetBelow<TheaterCurtainsController>();
        Assert.Equal(0f, curtains.Openness);
        Assert.Equal(1f, curtains.Transform.Find("FrontLeft").LocalScale.y, 0.01f); // the cloth itself, too
        TeleportManager.Instance.GetZoneByData(Assets.Load<TeleportZoneData>("Stage/InTheFrontRow")).StartFocus(activeLink: true);
        // No step lies between the focus and this check, so the curtain must open by that gap at
        // once and not over some frames.
        Assert.Equal(0.15f, curtains.Openness);
    }

    [Fact]
    public void WhoIsHitAsALaughEndsSitsStillAfterwards()
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(2f);
        var spectator = Find<FakeBotHit>();
        var audience = Find<TheaterAudienceController>();
        audience.React(TheaterAudienceReactionType.Laughter);
        world.Run(0.5f);
        // Half a metre at 5 m/s takes 0.1 s, well within the 0.3 s allowed for the hit.
        var apple = Assets.Load<SceneObject>("Items/Apple").Copy(spectator.Transform.Position + new Vector3(0f, 1f, 0.5f), Quaternion.Identity).Get<PickupableItem>();
        apple.Rigidbody.Velocity = Vector3.Back * 5f;
        Assert.True(Until(() => spectator.Get<ClipPlayer>().IsPlayingClip("ouch"), 0.3f), "not hit");
        // Until returns as soon as the clip is seen playing, so the laugh is stopped while the
        // spectator is still busy with the hit. Two seconds later neither clip may play on.
        audience.StopReaction();
        world.Run(2f);
        Assert.False(spectator.Get<ClipPlayer>().IsPlaying);
    }

    [Fact]
    public void WhoStepsIntoAHostsShowFindsTheCurtainDownAfterwards()
    {
        world.GoTo("Stage/InTheFrontRow");
        world.Run(2f);
        theater.StartPerformance(0, TheaterPerformerType.Bot);
        world.Run(8f);
        // Eight seconds into the host's show the guest steps onto the stage, which has to end it
        // within six.
        world.GoTo("Stage/OnTheStage");
        world.Run(6f);
        Assert.Null(theater.ActivePerformance);
        Assert.Equal(0f, theater.GetBelow<TheaterCurtainsController>().Openness);
    }

    /// <summary>Its buttons stick in the boards for a moment. Once free, they must not hit what lies there with all that pulled them.</summary>
    [Fact]
    public void WhatLiesWhereTheSoundboardComesUpStaysOnTheStage()
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(1f);
        var track = theater.LeftToolsTrack;
        // An index of -1 shows no payload, so the boards are bare when the things are laid on
        // them.
        track.ShowPayload(-1, immediate: true);
        var middle = track.Transform.Position;
        // Name, then x and z from the track's middle in metres. All begin 3 cm above it, and the
        // second that follows lets them settle.
        var things = new[] { ("Spoon", -0.05f, 0f), ("Lemon", 0.06f, -0.06f), ("Mug", 0.15f, -0.16f), ("Spoon", 0.03f, 0.1f), ("Banana", -0.07f, 0.06f) }
            .Select(t => Assets.Load<PickupableItem>($"Items/{t.Item1}").Copy(middle + new Vector3(t.Item2, 0.03f, t.Item3), Quaternion.Identity)).ToArray();
        world.Run(1f);
        track.ShowPayload(1, immediate: false);
        float fastest = 0f;
        // Looks at the speeds before each step and keeps the highest, so a short knock counts even
        // if the thing is at rest by the end.
        for (int i = 0; i < 300; i++, world.Step()) fastest = MathF.Max(fastest, things.Max(static t => t.Rigidbody.Velocity.Length));
        // A fall from 0.9 m ends at about 4.2 m/s (the root of 2 × 9.81 × 0.9), so 4.5 allows for
        // falling but not for being flung.
        Assert.InRange(fastest, 0f, 4.5f); // what slides off it falls from 0.9 m
        Assert.All(things, t => Assert.InRange(Vector3.Distance(t.Transform.Position, middle), 0f, 1.5f));
    }

    [Theory] // what comes down on them
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void WhatLiesUnderAPropThatGoesDownStaysOnTheBoards(int payload)
    {
        world.GoTo("Stage/OnTheStage");
        world.Run(1f);
        var track = theater.LeftToolsTrack;
        track.ShowPayload(payload, immediate: true);
        world.Run(0.5f);
        // Here the offsets are in the track's own space, so that they lie under the prop however
        // the track is turned. The check below measures height in the same space.
        var things = new[] { ("Banana", 0.07f, 0.15f), ("Apple", 0.04f, -0.2f), ("Mug", -0.19f, 0.05f), ("Lemon", 0.2f, -0.05f) }
            .Select(t => Assets.Load<PickupableItem>($"Items/{t.Item1}").Copy(track.Transform.ToWorldPoint(new(t.Item2, 0.03f, t.Item3)), Quaternion.Identity)).ToArray();
        world.Run(1f);
        track.ShowPayload(-1, immediate: false);
        world.Run(4f);
        // A thing pushed through the boards would be below -0.02, one carried or thrown up above
        // 0.1.
        Assert.All(things, t => Assert.InRange(track.Transform.ToLocalPoint(t.Transform.Position).y, -0.02f, 0.1f));
    }

    [Fact]
    public void EachClickOnAPodiumsLeverBeginsAShow()
    {
        world.GoTo("Stage/InTheFrontRow");
        world.Run(3f);
        var lever = theater.Transform.Find("SeatPodium/Lever").Get<GrabbableHinge>();
        // Twice, because a lever that doesn't swing back would still pass the first click.
        for (int show = 0; show < 2; show++)
        {
            world.Click(MousePlayer.MiddleOf(lever));
            Assert.True(Until(() => theater.ActivePerformance != null, 2f), $"Click {show + 1} does nothing");
            world.Run(2f);
            Assert.Equal(0f, lever.NormalizedAxisValue, 0.01f); // else it would begin again the next day
            world.Run(6f);
            // The show has to end while the guest is at the wardrobe. Only then does he go back to
            // where the lever can be clicked.
            world.GoTo("Stage/AtTheWardrobe");
            Assert.True(Until(() => theater.ActivePerformance == null, 15f));
            world.GoTo("Stage/InTheFrontRow");
            world.Run(1f);
        }
    }

    /// <summary>
    /// Searches again at each read, so it tells how many there are now. Keep a duck in a variable
    /// to follow that one.
    /// </summary>
    private IEnumerable<WorldItem> Ducks => world.FindAt<WorldItem>("Stage").Where(static i => i.Data is { ItemName: "Duck" });
    /// <summary>
    /// Signed, in the theater's own x, so callers that want a distance take the absolute value.
    /// </summary>
    private float FromTheMiddle(Bot host) => theater.Transform.ToLocalPoint(host.Transform.Position).x;
    private static Bot Host(string name) => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(Assets.Load<UniqueObjectData>($"Stage/{name}"));

    /// <summary>
    /// Asks before each step, so what already holds costs no world time. When it gives up, the time
    /// has passed all the same, and later waits start from there.
    /// </summary>
    private bool Until(Func<bool> isSo, float withinSeconds)
    {
        for (int i = 0; i < withinSeconds / TestWorld.Frame; i++, world.Step())
            if (isSo()) return true;
        return false;
    }
}
