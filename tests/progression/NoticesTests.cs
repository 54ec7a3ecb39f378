/*
 * Checks that the arch, guest list, gates, map pin and boards around the Square follow the goals
 * completed so far. The constructor opens the Square and waits until the watch is settled, and the
 * tests then complete goals by name and move the player, a hand or the pointer. HoldWatchTo serves
 * the gate, while FindPin, PutPinOnBoatyard and StayAtTheNotices serve the tests of the pin.
 * Travelling with the pin takes several seconds, and those tests break in at chosen moments of it.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Progression;

/// <summary>The corner of the square that shows how far the player has come.</summary>
public sealed class NoticesTests : IDisposable
{
    private readonly TestWorld world = new();

    public NoticesTests()
    {
        Resort.Open("Square");
        world.Run(seconds: 4); // until the watch on the wrist has been admired
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Brings the watch, not the hand, to the place. The watch's offset from the hand is turned by
    /// the same 90 degrees as the hand and then subtracted from the target. An offset of (0, 0.1,
    /// 0) isn't changed by that turn, so the hand goes 0.1 below the place.
    /// </summary>
    private void HoldWatchTo(Transform place)
    {
        var rig = Rig;
        var hand = rig.Hands[0].Transform;
        var offset = hand.ToLocalPoint(TidewickWatchManager.Instance.ActiveWatch.Transform.Position);
        var at = rig.Origin.ToLocalPoint(place.Position) - (Quaternion.Euler(0f, 90f, 0f) * offset);
        // The invariant culture keeps the decimal point. Where the comma is used, 0.5 would become
        // "0,5" and spoil the script.
        string text = string.Create(CultureInfo.InvariantCulture, $"[{at.x} {at.y} {at.z}]");
        Play($$"""0: { left: { at: {{text}} turn: 90 in: 20 } }""");
        world.Step(40);
    }

    [Fact]
    public void AnArchTellsHowMuchIsRemembered()
    {
        var zone = World.Current.Scenes.FindAll<TeleportZone>().First(static z => z.TeleportZoneData.Name == "ToTheBeach");
        // The bar is hidden until its arch has the focus, so the search has to include inactive
        // ones.
        var bar = World.Current.Scenes.FindAll<GoalListProgressBar>(includeInactive: true).First(static b => b.Name == "Remembered" && b.Transform.Parent.Name == "Beach");
        Assert.False(bar.IsActive);
        Assert.Equal("0%", Look());
        // Completes whatever the beach's list holds, so the test still expects 100% when goals are
        // added to that list.
        Complete([.. Assets.Load<GoalListData>("Progression/BeachGoals").Goals.Select(static g => g.Name)]);
        Assert.Equal("100%", Look());

        // Shows the bar by giving the arch focus, and reads the text after the focus has gone. The
        // value stays readable on the hidden bar.
        string Look()
        {
            zone.StartFocus(activeLink: true);
            world.Step(2);
            Assert.True(bar.IsActive);
            zone.StopFocus();
            Assert.False(bar.IsActive);
            return bar.Transform.Find("Percent").Get<Engine.Text>().Value;
        }
    }

    [Fact]
    public void TheGuestListKnowsWhatWasPromisedElsewhere()
    {
        // Looked up before the player leaves and used again on return, so the board has to outlast
        // the trip and catch up with goals completed meanwhile.
        var names = Find<AreaBulletinBoardController>().Transform.Find("Names");
        world.GoTo("Resort/AtTheStove");
        Complete("FruitForPip", "PartyCupboard");
        world.GoTo("Square/AtTheNotices");
        // Two of the three promises were kept, so the second tick has to stay hidden.
        Assert.Equal([true, false, true], new[] { "Tick1", "Tick2", "Tick3" }.Select(t => names.Find(t).Get<Engine.SpriteRenderer>().IsActive));
    }

    [Fact]
    public void WhoArrivesReadsTheTagsThroughTheHand()
    {
        world.GoTo("Square/AtTheNotices");
        world.Run(seconds: 1);
        Assert.Equal(1f, Rig.Hands[1].GetBelow<HandSkin>().Thinness);
    }

    [Fact]
    public void AMousePullsTheTagOfAPlace()
    {
        world.GoTo("Square/AtTheNotices");
        world.Run(seconds: 3);
        var (tag, panel) = (Find("Tags/Galley/Root/Tag"), Find("Panels/Galley"));
        Assert.False(panel.SceneObject.ActiveSelf);
        world.Take(tag);
        // Pulls the tag 0.4 down from where it hangs. The panel is checked only after the button
        // is let go and two seconds have passed.
        world.PointAt(tag.Position + (Vector3.Down * 0.4f), 60);
        world.HoldButton(false);
        world.Run(seconds: 2);
        Assert.True(panel.SceneObject.ActiveSelf);
        var eyes = Rig.HMDCamera;
        var title = eyes.Transform.ToLocalPoint(panel.Find("Title").Position);
        // In the space of the eyes, y / z is the tangent of the angle above the line of sight. The
        // upper limit is the top edge of the view, so with a field of 60 degrees it is tan 30,
        // about 0.58. The lower limit of -1 is 45 degrees down.
        Assert.InRange(title.y / title.z, -1f, MathF.Tan(eyes.FieldOfView * 0.5f * Maths.ToRadians)); // in view again

        static Transform Find(string path) => Find<ProgressWall>().Transform.Find(path);
    }

    [Fact]
    public void AGateOpensForEnoughMemories()
    {
        var scanner = World.Current.Scenes.FindAll<WristbandScannerController>().Single(static s => s.Name == "Scanner" && s.Transform.Parent.Name == "Cupboard");
        Complete("BreakfastOutside", "RangTheBell");
        HoldWatchTo(scanner.Transform);
        world.Run(seconds: 5);
        // Two memories are too few, so the gate still waits after five seconds.
        Assert.True(scanner.IsActive);

        // Takes the watch away before the third memory comes, so that the gate reads it on a new
        // approach.
        Play("0: { left: { at: [-.3 1 0] in: 20 } }");
        world.Step(40);
        Complete("ShellHeard");
        HoldWatchTo(scanner.Transform);
        world.Run(seconds: 7);
        Assert.True(IsDone("PartyCupboard"));
        // The gate doesn't switch off after its first prize. It goes on to the next step, which
        // asks for 75.
        Assert.Equal((true, "75"), (scanner.IsActive, scanner.Transform.Find("Count").Get<Engine.Text>().Value));

        // Starts as true, so the check at the end holds only if the gate reported its voice as
        // disabled and didn't enable it again.
        bool isHeard = true;
        ICaptionTrigger voice = scanner;
        voice.OnCaptionTriggerEnabled += _ => isHeard = true;
        voice.OnCaptionTriggerDisabled += _ => isHeard = false;

        // Later visits go on from there.
        Assert.Equal((true, "75"), ComeAgain());
        Complete("TreasureCupboard");
        // With the last prize taken the gate is off on the next visit, while the old number stays
        // on it.
        Assert.Equal((false, "75"), ComeAgain());
        Assert.False(isHeard);

        (bool, string) ComeAgain()
        {
            var cupboard = scanner.Transform.Parent.SceneObject;
            // Switching the cupboard off and on stands for leaving and coming back. The gate has
            // to work out its state anew from the completed goals.
            cupboard.SetActive(false);
            cupboard.SetActive(true);
            world.Step(2);
            return (scanner.IsActive, scanner.Transform.Find("Count").Get<Engine.Text>().Value);
        }
    }

    [Fact]
    public void AGateReadsTheWatchAlsoOfAHandThatIsFull()
    {
        Complete("BreakfastOutside", "RangTheBell", "ShellHeard");
        world.GoTo("Square/AtTheNotices");
        world.Run(seconds: 1);
        Play("0: { mouse: { right: tap } }", 60); // the hand with the watch takes it, and keeps it
        world.PointAt(MousePlayer.MiddleOf(Find<PickupableItem>("NoticePopper2")), 110);
        world.HoldButton(true);
        world.Step(60);
        Play("0: { mouse: { right: tap } } 5: { mouse: { left: up } }", 60);
        // Makes sure the left hand, the one with the watch, really is full before the gate is
        // tried.
        Assert.True(Rig.GetHand(Handedness.Left).InteractionHandController.IsGrabbableCurrInHand);
        var scanner = World.Current.Scenes.FindAll<WristbandScannerController>().Single(static s => s.Transform.Parent.Name == "Cupboard");
        world.Click(scanner);
        world.Run(seconds: 9);
        Assert.True(IsDone("PartyCupboard"));
        Assert.Equal("memories", scanner.Transform.Find("What").Get<Engine.Text>().Value); // the next step wasn't asked for
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(seconds: 1);
        // The next step asks for 75, and the three memories completed at the start leave 72.
        Assert.Equal("72 to go", scanner.Transform.Find("What").Get<Engine.Text>().Value);
    }

    [Fact]
    public void AGateMindsNoHandOnItsWayToOtherThings()
    {
        world.GoTo("Square/AtTheNotices");
        world.Run(seconds: 1);
        var scanner = World.Current.Scenes.FindAll<WristbandScannerController>().Single(static s => s.Transform.Parent.Name == "Cupboard");
        // Sweeps the pointer from thing to thing and back. The label has to keep its resting text,
        // "memories", since the gate was never clicked.
        foreach (string name in new[] { "PropellerCap", "GoldenShell", "PropellerCap" }) world.PointAt(FindNearest(name).Transform.Position, 60);
        Assert.Equal("memories", scanner.Transform.Find("What").Get<Engine.Text>().Value);
    }

    /// <summary>Its blast will reach the gate, but it is no hand on it.</summary>
    [Fact]
    public void AGateMindsNoBangerInAHandBesideIt()
    {
        world.GoTo("Square/BehindTheFountain");
        world.Run(seconds: 1);
        var banger = FindNearest("Banger");
        world.Take(banger);
        world.Run(seconds: 1);
        Assert.True(banger.IsCurrInHand);
        Assert.All(World.Current.Scenes.FindAll<WristbandScannerController>(), static s => Assert.Equal("memories", s.Transform.Find("What").Get<Engine.Text>().Value));
    }

    [Fact]
    public void ThePinTakesThePlayerAlong()
    {
        // The Square belongs to the scene group "Resort", and the pin rests on the attach point of
        // that name.
        Assert.Equal("Resort", FindPin().ParentPoint.Name);
        PutPinOnBoatyard();
        world.Run(seconds: 5);
        Assert.Equal("DiveSite", MultiSceneController.Instance.CurrentSceneGroup.Name);
        Assert.Equal(0f, Rig.ScreenFader.CurrentAlpha);
    }

    [Fact]
    public void WhoTakesThePinOffInTheLastMomentStaysAndSees()
    {
        var fader = Rig.ScreenFader;
        var pin = PutPinOnBoatyard();
        // Stops at the first step in which the picture darkens, the last moment to change one's
        // mind. The limit of 200 steps keeps a trip that never starts from hanging the test.
        for (int i = 0; i < 200 && fader.CurrentAlpha == 0f; i++) world.Step(1);
        Assert.NotEqual(0f, fader.CurrentAlpha);

        pin.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(seconds: 2);
        Assert.Equal("Resort", MultiSceneController.Instance.CurrentSceneGroup.Name);
        // The picture has to clear again even though no trip took place.
        Assert.Equal(0f, fader.CurrentAlpha);
    }

    [Theory]
    [InlineData(0.5f)] // the arrow grows
    [InlineData(1.9f)] // the picture is black
    [InlineData(5f)] // there
    public void WhoQuitsOnTheWayFindsThePinBackAndStays(float seconds)
    {
        const int slot = 4;
        PutPinOnBoatyard();
        world.Run(seconds);
        // Saves in the middle of the trip, so the file may hold a pin that is already on the
        // boatyard. Opening it the next day must not resume the trip.
        SavedGame.Save(slot);
        world.Dispose();

        using var tomorrow = SavedGame.Open("Resort", slot, day: 1, seconds: 1f);
        StayAtTheNotices(tomorrow);
        SaveLoadHelper.DeleteSaveState(slot);
    }

    [Fact]
    public void WhoIsTakenElsewhereOnTheWayFindsThePinBackToo()
    {
        PutPinOnBoatyard();
        world.Run(seconds: 0.5f);
        // Half a second after the pin was set, another trip overtakes its own. The beach has to
        // win, and the pin must not pull the player away later.
        world.TravelTo("Beach");
        Assert.Equal("Beach", MultiSceneController.Instance.CurrentSceneGroup.Name);

        world.TravelTo("Resort");
        StayAtTheNotices(world);
    }

    /// <summary>
    /// Looks the pin up anew on every call, so it also works after a trip or a reload, when an
    /// earlier reference may be dead.
    /// </summary>
    private static AttachItem FindPin() => Find<IslandMapPinController>().Get<AttachItem>();

    /// <summary>
    /// Detaches the pin before attaching it elsewhere, as a hand would. The caller gets the pin
    /// back so that it can take it off again.
    /// </summary>
    private static AttachItem PutPinOnBoatyard()
    {
        var pin = FindPin();
        pin.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        pin.ForceAttachTo(Find<AttachPoint>("Boatyard"), playEffects: false, mute: true);
        return pin;
    }

    /// <summary>
    /// Takes the world as a parameter because a test may have opened a second one. Five seconds are
    /// enough for a whole trip, so one still pending would show.
    /// </summary>
    private static void StayAtTheNotices(TestWorld world)
    {
        world.GoTo("Square/AtTheNotices");
        world.Run(seconds: 5f);
        Assert.Equal(("Resort", "Resort"), (MultiSceneController.Instance.CurrentSceneGroup.Name, FindPin().ParentPoint.Name));
    }

    [Fact]
    public void MemoriesGatherOnTheBoard()
    {
        world.Run(seconds: 2); // the panel comes down
        var board = Find<GoalSetProgressBoard>();
        Complete("PouredAGlass", "RangTheBell");
        var filled = board.AllBelow<GoalSetProgressBoardSlot>().Where(static s => s.IsFilled).ToArray();
        Assert.Equal(["glass", "bell"], filled.Select(static s => s.Transform.Find("Icon").Get<SpriteRenderer>().Sprite.Name));
        Assert.Equal(2, Effects());

        // Lets the first two effects run out, so that the zero below speaks only of the new goal.
        world.Run(seconds: 5);
        Complete("StartedJob"); // nothing new on this board
        Assert.Equal(0, Effects());

        static int Effects() => World.Current.Scenes.FindAll<OneShotEffect>().Length;
    }

    [Fact]
    public void EveryMemoryHasAPlaceOnABoard()
    {
        // Distinct is needed because a goal may hang under several parents, and it should fill one
        // slot only.
        var memories = Below(Assets.Load<GoalData>("Goals/Memories")).Where(static g => g.GivesMemory).Distinct().ToArray();
        Complete([.. memories.Select(static g => g.Name)]);
        var boards = World.Current.Scenes.FindAll<GoalSetProgressBoard>(includeInactive: true);
        // Boards may sit on hidden panels. Shown only now, they have to fill their slots from
        // goals completed earlier.
        foreach (var board in boards) board.Transform.Parent.SceneObject.SetActive(true);
        world.Step(2);
        var slots = boards.SelectMany(static b => b.AllBelow<GoalSetProgressBoardSlot>()).ToArray();
        Assert.Equal(memories.Length, slots.Count(static s => s.IsFilled));
        // Two slots at the same place in a row would hide each other, though the count above would
        // still be right.
        foreach (var row in slots.GroupBy(static s => s.Transform.Parent)) Assert.Distinct(row.Select(static s => s.Transform.LocalPosition));

        // Walks the goals depth first, each before its own subgoals and without the root. If A has
        // B and C, and B has D, the result is B, D, C. The goals must not form a circle, or the
        // walk would never end.
        static IEnumerable<GoalData> Below(GoalData goal) => goal.Subgoals.SelectMany(static s => Below(s).Prepend(s));
    }

    [Fact]
    public void WhoLeavesWhileAPanelChangesCanChooseItAfterwards()
    {
        var wall = Find<ProgressWall>();
        var tag = wall.Transform.Find("Tags/Beach/Root/Tag").Get<GrabbableSlider>();
        var panel = wall.Transform.Find("Panels/Beach").SceneObject;
        tag.TweenToNormalizedAxisValue(0f, 0.1f);
        // The tag is down after 0.1 seconds, so the wall is switched off while the panel is still
        // changing.
        world.Run(seconds: 0.4f);
        wall.SceneObject.SetActive(false);
        world.Step(2);
        wall.SceneObject.SetActive(true);
        world.Run(seconds: 3);
        // The broken-off change is dropped: the tag is back up at 1 and the panel stays closed,
        // ready for the second pull.
        Assert.Equal((1f, false), (tag.NormalizedAxisValue, panel.ActiveSelf));

        tag.TweenToNormalizedAxisValue(0f, 0.1f);
        world.Run(seconds: 3);
        Assert.True(panel.ActiveSelf);
    }
}
