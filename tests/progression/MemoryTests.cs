/*
 * Completes goals in the resort and checks what becomes of the memories they give: a trophy
 * appears, flies into the watch, and its goal is then listed in the watch manager's
 * GoalsCompleted. xUnit builds a new instance for each test, so each starts with its own world and
 * a freshly opened Resort. The usual path is PutOnWatch, then TakeBite, then either GiveReward or
 * plain waiting. World time only moves when a test calls Step, Run or a similar method, so the
 * durations are part of what is tested.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

/// <summary>What the player does on the terrace is remembered.</summary>
public sealed class MemoryTests : IDisposable
{
    private readonly TestWorld world = new();

    public MemoryTests() => Resort.Open("Resort");

    public void Dispose() => world.Dispose();

    private static TidewickWatchManager Manager => TidewickWatchManager.Instance;
    private static GoalData Goal(string name) => Assets.Load<GoalData>("Goals/" + name);

    /// <summary>
    /// Completes the goal directly instead of handling the watch. The five steps give the watch
    /// time to arrive on the wrist before anything is asked of it.
    /// </summary>
    private void PutOnWatch()
    {
        GoalManager.Instance.CompleteGoal(Goal("WatchOnWrist"));
        world.Step(5);
    }

    /// <summary>
    /// Raises the event of a bite without anyone eating. Returns null if no trophy exists three
    /// seconds later, and throws if there are two, so call it only while no other trophy is about.
    /// </summary>
    private MemoryTrophy TakeBite()
    {
        WorldEventsManager.Instance.EventOccurredSingleItem(Assets.Load<WorldItemData>("Items/Sandwich"), WorldEvents.BITE_TAKEN);
        world.Run(seconds: 3);
        return World.Current.Scenes.FindAll<MemoryTrophy>().SingleOrDefault();
    }

    [Fact]
    public void AMemoryFliesIntoTheWatchOnce()
    {
        Assert.False(Manager.HasGlobalMemories(0)); // nobody counts yet
        PutOnWatch();
        Assert.True(Manager.HasGlobalMemories(0));

        var trophy = TakeBite();
        Assert.Equal("BreakfastOutside", trophy.GoalData.Name);
        // The trophy alone doesn't count. The goal is listed only once the reward has been given
        // and has arrived.
        Assert.Empty(Manager.GoalsCompleted);

        trophy.GiveReward();
        // The second call must change nothing: the list below holds the goal once, and the
        // threshold of two memories stays unmet.
        trophy.GiveReward();
        world.Run(seconds: 4);
        // The variable is never reassigned, so it equals null only because the engine treats a
        // destroyed object as null. Assert.Null would look at the reference instead.
        Assert.True(trophy == null);
        Assert.Equal([Goal("BreakfastOutside")], Manager.GoalsCompleted);
        Assert.True(Manager.HasMemoriesInCurrentSceneGroup(1));
        Assert.False(Manager.HasGlobalMemories(2));
        // The goal is already completed, so another bite brings no new trophy.
        Assert.Null(TakeBite());
    }

    [Fact]
    public void WhatHappensBeforeTheWatchComesIsRememberedWithIt()
    {
        world.Step(5);
        var trophy = TakeBite();
        // Without a watch the trophy exists but holds back. It appears once the watch is there,
        // with no second bite.
        Assert.False(trophy.HasAppeared);
        PutOnWatch();
        Assert.True(trophy.HasAppeared);
    }

    [Fact]
    public void ItsPiecesClimbAScaleIntoTheWatch()
    {
        PutOnWatch();
        TakeBite().GiveReward();
        var heard = new List<float>();
        for (int i = 0; i < 360; i++)
        {
            world.Step();
            var now = World.Current.Scenes.FindAll<SoundSource>().Where(static s => s.IsPlaying && s.Clip.Name == "memory_counted").Select(static s => s.Pitch);
            // Except drops pitches already heard, so a sound that plays over many steps is noted
            // once. With 1.0 and 1.1 noted, a step that hears 1.1 and 1.2 adds only 1.2.
            heard.AddRange(now.Except(heard).Order());
        }
        Assert.Equal(7, heard.Count);
        // A list equal to its own sorted copy was rising all along: a lower pitch that came in a
        // later step would stand out of order.
        Assert.Equal(heard.Order(), heard);
    }

    [Fact]
    public void AMemoryCountsByItselfAlsoForWhoIsBusyAndMovesOn()
    {
        PutOnWatch();
        world.Take(Find<PickupableItem>("Lemon"));
        var view = Rig.HMDCamera;
        world.PointAt(view.Transform.ToWorldPoint(new(0.5f, -1f, 0.6f)), 90); // at work on a table
        // GiveReward is never called here. The memory has to count through the passing of time
        // alone, and to stay in view when the player moves on meanwhile.
        var memory = TakeBite();
        AssertInCorner();
        world.GoTo("Square/AtTheQuay");
        AssertInCorner();
        Assert.Empty(Manager.GoalsCompleted);
        world.Run(seconds: 4);
        Assert.True(memory == null);
        Assert.Equal([Goal("BreakfastOutside")], Manager.GoalsCompleted);

        // Measures the edge of the text, not its middle: a text 0.4 wide is taken at local x -0.2.
        // That point must lie in the first tenth of the view's width and between 0.7 and 1 of its
        // height.
        void AssertInCorner()
        {
            var name = memory.GetBelow<Engine.Text>();
            var end = view.WorldToViewport(name.Transform.ToWorldPoint(new(name.TextBounds.Size.x / -2f, 0f, 0f)));
            Assert.InRange(end.x, 0f, 0.1f);
            Assert.InRange(end.y, 0.7f, 1f);
        }
    }

    [Fact]
    public void NothingMarksWhereAHostBringsAMemoryThatIsShownInTheCorner()
    {
        PutOnWatch();
        // The lemon is the control: it shows that the carrier does mark ordinary things, so the
        // missing mark on the memory means something.
        Assert.True(IsMarked(Find<PickupableItem>("Lemon")));
        Assert.False(IsMarked(TakeBite().Get<GrabbableItem>()));

        bool IsMarked(GrabbableItem brought)
        {
            var carrier = Assets.Load<BotInventoryFlyoutItem>("Hosts/Carrier").Copy(brought.Transform.Position, Quaternion.Identity);
            carrier.DoFlyout(brought, carrier.Transform.Position + Vector3.Up, Quaternion.Identity, speed: 5f, BotInventoryFlyoutItem.FlyPathModes.StraightLine);
            world.Step(5);
            return carrier.Transform.Find("Marker").SceneObject.ActiveInHierarchy;
        }
    }

    [Fact]
    public void TwoMemoriesAreReadOneAfterTheOther()
    {
        PutOnWatch();
        var first = TakeBite();
        // Copied from the prefab rather than earned, because TakeBite expects a single trophy in
        // the world.
        var second = Manager.MemoryTrophyPrefab.Copy(first.Transform.Position, Quaternion.Identity);
        second.SetGoalData(Goal("RangTheBell"));
        world.Run(seconds: 1);
        // The second waits for its turn: hidden after one second, shown by the fourth, and both
        // are counted, in order, by the eleventh.
        Assert.Equal((true, false), (first.HasAppeared, second.HasAppeared));
        world.Run(seconds: 3);
        Assert.True(second.HasAppeared);
        world.Run(seconds: 7);
        Assert.Equal([Goal("BreakfastOutside"), Goal("RangTheBell")], Manager.GoalsCompleted);
    }

    [Fact]
    public void AMemoryLeftBehindCounts()
    {
        PutOnWatch();
        // No step follows, so the goal has to be counted during the destruction itself.
        EngineObject.DestroyNow(TakeBite().SceneObject);
        Assert.Equal([Goal("BreakfastOutside")], Manager.GoalsCompleted);
    }

    [Fact]
    public void WhatAPlaceCountsItselfIsRememberedToo()
    {
        // The Resort has to go before another world opens. Dispose runs again after the test, so a
        // world must bear being disposed twice.
        world.Dispose();
        using var playground = new TestWorld();
        Resort.Open("Playground");
        playground.Step(30);
        Assert.Empty(World.Current.Scenes.FindAll<MemoryTrophy>());
        GoalManager.Instance.CompleteGoal(Goal("WhaleFed"));
        playground.Run(seconds: 2);
        Assert.Equal("WhaleFed", World.Current.Scenes.FindAll<MemoryTrophy>().Single().GoalData.Name);
    }

    [Fact]
    public void ThePlaceWhereThePlayerStandsIsCounted()
    {
        PutOnWatch();
        TakeBite().GiveReward();
        world.Run(seconds: 4);
        Assert.Equal(("Memories", "1"), Shown);
        world.GoTo("Galley/AtTheGrill");
        // Nothing has been remembered in the galley yet, so the card changes from the total of one
        // to the galley's own zero.
        Assert.Equal(("Galley", "0"), Shown);

        // One that another place gets is seen for a moment, among all.
        TidewickWatchManager.Instance.ActiveWatch.LogGoalCompletion(Goal("AllTargetsHit"));
        world.Run(seconds: 3);
        Assert.Equal(("Memories", "2"), Shown);
        world.Run(seconds: 5);
        Assert.Equal(("Galley", "0"), Shown);
        world.GoTo("Square/AtTheQuay");
        // The square shows the total instead of a count of its own, and so does the sunken ship.
        Assert.Equal(("Memories", "2"), Shown);
        world.TravelTo("SunkenShip");
        Assert.Equal(("Memories", "2"), Shown);
    }

    [Fact]
    public void KetchupCountsOnlyForWhoHoldsTheBottle()
    {
        world.GoTo("Galley/AtTheGrill");
        // Nobody has taken a bottle in this test, so the event alone must not complete the goal.
        WorldEventsManager.Instance.EventOccurredSingleItem(Assets.Load<WorldItemData>("Items/KetchupBottle"), WorldEvents.STARTED); // one that fell over
        world.Run(seconds: 2);
        Assert.False(GoalManager.Instance.IsGoalCompleted(Goal("KetchupSpilt")));
    }

    [Fact]
    public void EveryMemoryCountsOnce()
    {
        foreach (var goal in Assets.LoadAll<GoalData>("Goals"))
            if (goal.GivesMemory) GoalManager.Instance.CompleteGoal(goal);
        // One count goes over all completed memory goals, the other walks the tree under
        // "Memories". A memory missing from the tree, or met twice on the walk, would set them
        // apart.
        Assert.Equal(GoalManager.Instance.GetNumberOfCompletedMemoryGoals(), GoalManager.Instance.GetNumCompletedSubgoals(Goal("Memories"), recursive: true, onlyMemories: true));
    }

    private static (string Area, string Count) Shown
    {
        // Finds the one text of that name directly under a parent called "Card", hidden or not.
        // Single throws if there were two such cards.
        get
        {
            // The card goes with the visible arm.
            string Line(string name) =>
                World.Current.Scenes.FindAll<Engine.Text>(includeInactive: true)
                    .Single(t => t.Transform.Parent is { Name: "Card" } && t.Transform.Name == name).Value;
            return (Line("Area"), Line("Count"));
        }
    }

    [Fact]
    public void TheWatchReturnsToItsWrist()
    {
        PutOnWatch();
        var watch = Manager.ActiveWatch;
        var (left, right) = (Rig.Hands[0].InteractionHandController, Rig.Hands[1].InteractionHandController);
        Assert.Equal(left.Follower.WatchAttachPoint, watch.AttachItem.ParentPoint);

        // The watch has to leave the left wrist before the right hand can take it. Letting go
        // without release forces then shows that it returns by itself and isn't thrown there.
        watch.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        right.ReGrabGrabbable(watch.PickupableItem);
        world.Step(10);
        Assert.False(watch.IsAttachedToParent);

        right.TryRelease(applyReleaseForces: false, forced: true);
        world.Step(10);
        Assert.Equal(left.Follower.WatchAttachPoint, watch.AttachItem.ParentPoint);
    }
}
