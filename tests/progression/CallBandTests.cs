using QuillfenVR;
using QuillfenVR.SceneManagement;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

/// <summary>The band through which hosts call.</summary>
public sealed class CallBandTests : IDisposable
{
    private readonly TestWorld world = new();

    public CallBandTests()
    {
        Resort.Open("Square");
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    private static WristbandController[] Bands => World.Current.Scenes.FindAll<WristbandController>().ToArray();
    private static SoundClip Hello => Assets.Load<SoundClip>("Sounds/call_hello");

    private void Look(string at)
    {
        _ = new InputScript($$"""0: { head: { at: [0 1.6 0] turn: {{at}} in: 5 } }""", World.Current);
        world.Run(seconds: 1);
    }

    [Fact]
    public void WhoeverReachesForTheBandIsCalled()
    {
        _ = new InputScript("0: { head: { at: [0 1.6 0] turn: [-40 90 0] } left: { at: [-.2 1.02 .7] in: 20 } }", World.Current);
        world.Run(seconds: 2);
        var band = Assert.Single(Bands);
        Assert.Equal(Handedness.Left, band.AttachItem.ParentItem.GetAbove<HandController>().Handedness);

        // It rings until it is looked at.
        _ = new InputScript("0: { left: { at: [0 1.3 .4] turn: [0 90 0] in: 20 } }", World.Current);
        world.Run(seconds: 3);
        Assert.False(WristbandController.HasViewedVoiceMessage(band.WorldItem, Hello));
        Look("[37 -12 0]");
        Assert.True(WristbandController.HasViewedVoiceMessage(band.WorldItem, Hello));

        // A new guest has none; whoever had one finds it on the arm.
        EngineObject.DestroyNow(band.SceneObject);
        MultiSceneController.Instance.DoSceneGroupTransition("Beach");
        world.Run(seconds: 4);
        Assert.True(Assert.Single(Bands).AttachItem.HasParent);
    }

    [Fact]
    public void AMousePointsAtItAndHasIt()
    {
        world.PointAt(World.Current.Scenes.FindAll<WristbandAcceptTrigger>().Single().Transform.Find("Gift/Look").Position, 120);
        world.Run(seconds: 1);
        var band = Assert.Single(Bands);
        Assert.True(band.AttachItem.HasParent);

        // Once nobody calls any more, the arm is free for the watch.
        var player = Rig.Get<DesktopPlayer>();
        band.CancelVoiceMessage(Hello);
        band.RecieveVoiceMessage(Hello);
        for (int i = 0; i < 300 && player.CallingWrist == Handedness.Unknown; i++) world.Step();
        Assert.NotEqual(Handedness.Unknown, player.CallingWrist);
        band.CancelVoiceMessage(Hello);
        Assert.Equal(Handedness.Unknown, player.CallingWrist);
    }

    [Fact]
    public void WhoNeverReachesForItGetsItAllTheSame()
    {
        foreach (string memory in new[] { "FruitForPip", "BreakfastOutside", "PouredAGlass", "RangTheBell", "IntoTheBasket", "HatOnHead" })
        {
            var goal = Assets.Load<GoalData>($"Goals/{memory}");
            GoalManager.Instance.CompleteGoal(goal);
            TidewickWatchManager.Instance.MemoryGoalComplete(goal);
        }
        world.Run(seconds: 6);
        Assert.True(Assert.Single(Bands).AttachItem.HasParent);
    }
}
