using QuillfenVR;
using QuillfenVR.Teleportation;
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

    private void PutOnWatch()
    {
        GoalManager.Instance.CompleteGoal(Goal("WatchOnWrist"));
        world.Step(5);
    }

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
        Assert.Empty(Manager.GoalsCompleted);

        trophy.GiveReward();
        trophy.GiveReward();
        world.Run(seconds: 4);
        Assert.True(trophy == null);
        Assert.Equal([Goal("BreakfastOutside")], Manager.GoalsCompleted);
        Assert.True(Manager.HasMemoriesInCurrentSceneGroup(1));
        Assert.False(Manager.HasGlobalMemories(2));
        Assert.Null(TakeBite());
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
            heard.AddRange(now.Except(heard).Order());
        }
        Assert.Equal(7, heard.Count);
        Assert.Equal(heard.Order(), heard);
    }

    [Fact]
    public void AMemoryBeforeAHostKeepsNothingFromHim()
    {
        PutOnWatch();
        var host = World.Current.Scenes.FindAll<Bot>().Single(static b => b.Name == "ThePip");
        var lemon = Find<PickupableItem>("Lemon");
        world.Take(lemon);
        var memory = TakeBite();
        var eyes = Rig.CameraTransform.Position;
        memory.Transform.Position = eyes + ((host.Transform.Position - eyes).Normalized * 0.6f);
        world.PointAt(host.Transform.Position, 60);
        world.Run(seconds: 2);
        Assert.Contains(lemon.WorldItem, host.GetBelow<BotInventoryController>().GetCurrentContentsItems());
        Assert.True(memory);
    }

    [Fact]
    public void AMemoryWaitsForAnIdleHandAlsoOnTheWay()
    {
        PutOnWatch();
        world.Take(Find<PickupableItem>("Lemon"));
        var memory = TakeBite();
        Assert.False(memory.HasAppeared);
        GoTo("Square/Zones/AtTheQuay");
        world.Run(seconds: 2);
        Assert.False(memory.HasAppeared);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(seconds: 2);
        Assert.True(memory.HasAppeared);
        Assert.Empty(Manager.GoalsCompleted);
    }

    [Fact]
    public void AMemoryLeftBehindCounts()
    {
        PutOnWatch();
        EngineObject.DestroyNow(TakeBite().SceneObject);
        Assert.Equal([Goal("BreakfastOutside")], Manager.GoalsCompleted);
    }

    [Theory] // metres to the right, and ahead
    [InlineData(0.8f, 0.6f)]
    [InlineData(0.42f, 0.28f)] // almost beside the player
    [InlineData(0.1f, 0.1f)] // who bends over a table, right into it
    public void AMemoryAtTheEdgeIsSeenWhole(float right, float ahead)
    {
        PutOnWatch();
        var trophy = TakeBite();
        var view = Rig.HMDCamera;
        trophy.Transform.Position = view.Transform.ToWorldPoint(new(right, 0f, ahead));
        world.Step();
        var words = trophy.GetBelow<Engine.Text>().Transform.Position;
        Assert.InRange(view.WorldToViewport(words).x, 0.5f, 0.95f);
        Assert.True(view.Transform.ToLocalPoint(words).z > 0.3f);
    }

    [Fact]
    public void AMemoryMakesRoomForTheWatch()
    {
        PutOnWatch();
        world.Run(seconds: 8); // which shows itself at first
        var trophy = TakeBite();
        var eyes = Rig.HMDCamera.Transform;
        trophy.Transform.Position = eyes.ToWorldPoint(new(0f, 0f, 0.5f));
        world.Step(60);
        float Height() => eyes.ToLocalPoint(trophy.GetBelow<Engine.Text>().Transform.Position).y;
        float before = Height();
        Input.Keys.Report(Key.Q, true);
        world.Step(90);
        Input.Keys.Report(Key.Q, false);
        Assert.InRange(Height() - before, 0.1f, 0.2f);
        world.Step(60);
        Assert.Equal(before, Height(), 0.01f);
    }

    [Fact]
    public void AMemoryThatNobodyTakesWaitsInTheCornerAndCountsOnTheNextWay()
    {
        PutOnWatch();
        var trophy = TakeBite();
        world.Run(seconds: 5);
        var view = Rig.HMDCamera;
        var seen = view.WorldToViewport(trophy.Transform.ToWorldPoint(trophy.Get<SphereCollider>().Center));
        Assert.InRange(seen.x, 0f, 0.12f);
        Assert.InRange(seen.y, 0.8f, 1f);
        world.Run(seconds: 1);
        GoTo("Square/Zones/AtTheQuay");
        Assert.True(trophy == null);
        Assert.Equal([Goal("BreakfastOutside")], Manager.GoalsCompleted);
    }

    [Fact]
    public void AMemoryWaitsForWhoTurnsToIt()
    {
        PutOnWatch();
        var eyes = Rig.HMDCamera.Transform;
        world.PointAt(eyes.ToWorldPoint(new(0.5f, -1f, 0.6f)), 90);
        var trophy = TakeBite();
        world.PointAt(trophy.Transform.ToWorldPoint(trophy.Get<SphereCollider>().Center), 60); // where it was when the player saw it
        world.Run(seconds: 6);
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(seconds: 4);
        Assert.Equal([Goal("BreakfastOutside")], Manager.GoalsCompleted);
    }

    [Fact]
    public void AMemoryAppearsWhereThePlayerLooks()
    {
        PutOnWatch();
        var view = Rig.HMDCamera;
        world.PointAt(view.Transform.ToWorldPoint(new(2f, -0.5f, -2f)), 90);
        Assert.InRange(view.WorldToViewport(TakeBite().Transform.Position).x, 0.05f, 0.95f);
    }

    [Fact]
    public void AMemoryHidesNothingOnATable()
    {
        PutOnWatch();
        var trophy = TakeBite();
        var rig = Rig;
        var eyes = rig.HMDCamera.Transform.Position;
        var farEnd = rig.Origin.ToWorldPoint(new(-0.94f, 0.85f, 1.76f));
        Assert.InRange(Vector3.Angle(farEnd - eyes, trophy.Transform.ToWorldPoint(trophy.Get<SphereCollider>().Center) - eyes), 10f, 45f);
    }

    [Fact]
    public void WhatAPlaceCountsItselfIsRememberedToo()
    {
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
        GoTo("Galley/Zones/AtTheGrill");
        Assert.Equal(("Galley", "0"), Shown);
        GoTo("Square/Zones/AtTheQuay");
        Assert.Equal(("Memories", "1"), Shown);
    }

    [Fact]
    public void KetchupCountsOnlyForWhoHoldsTheBottle()
    {
        GoTo("Galley/Zones/AtTheGrill");
        WorldEventsManager.Instance.EventOccurredSingleItem(Assets.Load<WorldItemData>("Items/KetchupBottle"), WorldEvents.STARTED); // one that fell over
        world.Run(seconds: 2);
        Assert.False(GoalManager.Instance.IsGoalCompleted(Goal("KetchupSpilt")));
    }

    [Fact]
    public void EveryMemoryCountsOnce()
    {
        foreach (var goal in Assets.LoadAll<GoalData>("Goals"))
            if (goal.GivesMemory) GoalManager.Instance.CompleteGoal(goal);
        Assert.Equal(GoalManager.Instance.GetNumberOfCompletedMemoryGoals(), GoalManager.Instance.GetNumCompletedSubgoals(Goal("Memories"), recursive: true, onlyMemories: true));
    }

    private static (string Area, string Count) Shown
    {
        get
        {
            // The card goes with the visible arm.
            string Line(string name) => World.Current.Scenes.FindAll<Engine.Text>(includeInactive: true).Single(t => t.Transform.Parent is { Name: "Card" } && t.Transform.Name == name).Value;
            return (Line("Area"), Line("Count"));
        }
    }

    private void GoTo(string zone)
    {
        TeleportManager.Instance.Teleport(World.Current.Scenes.Active.Roots[0].Transform.Find(zone).Get<TeleportZone>(), instant: true);
        world.Run(seconds: 1);
    }

    [Fact]
    public void TheWatchReturnsToItsWrist()
    {
        PutOnWatch();
        var watch = Manager.ActiveWatch;
        var (left, right) = (Rig.Hands[0].InteractionHandController, Rig.Hands[1].InteractionHandController);
        Assert.Equal(left.Follower.WatchAttachPoint, watch.AttachItem.ParentPoint);

        watch.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        right.ReGrabGrabbable(watch.PickupableItem);
        world.Step(10);
        Assert.False(watch.IsAttachedToParent);

        right.TryRelease(applyReleaseForces: false, forced: true);
        world.Step(10);
        Assert.Equal(left.Follower.WatchAttachPoint, watch.AttachItem.ParentPoint);
    }
}
