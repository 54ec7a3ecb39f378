using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Interaction;

/// <summary>The options open before the eyes, whatever the player was busy with.</summary>
public sealed class OptionsTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static Vector3 Eyes => Rig.HMDCamera.Transform.Position;

    [Fact]
    public void WhoBentOverSomethingHasTheOptionsBeforeTheEyes()
    {
        Resort.Open("InMyLivingRoom");
        world.Step(60);
        var eyes = Rig.HMDCamera.Transform.Position;
        Play("0: { mouse: { aim: Power in: 40 } }", 110);
        Assert.True(Vector3.Distance(eyes, Rig.HMDCamera.Transform.Position) > 0.1f);
        Play("0: { keys: { Escape: tap } }", 100);
        Assert.True(BackpackShoulderZone.LastAwokenShoulderZone.Backpack.IsDeployed);
        Assert.InRange(Vector3.Distance(eyes, Rig.HMDCamera.Transform.Position), 0f, 0.03f);
    }

    [Fact]
    public void WhoStandsCloseToAPostStepsBackForTheOptionsAndIsThereAgainAfterThem()
    {
        Resort.Open("AtTheScales");
        world.Step(60);
        var arrived = Eyes;
        Play("0: { keys: { W: down } }", 130);
        var atPost = Eyes;
        Play("0: { keys: { Escape: tap } } 60: { keys: { W: up } }", 100);
        Assert.True(Vector3.Distance(arrived, atPost) > 0.4f && Vector3.Distance(arrived, Eyes) < 0.05f);
        Play("0: { keys: { Escape: tap } }", 100);
        Assert.InRange(Vector3.Distance(atPost, Eyes), 0f, 0.05f);
    }

    [Theory] // where a screen stands in the way of the backpack
    [InlineData(false)]
    [InlineData(true)] // with its wheel in the hand
    public void TheOptionsOpenAtTheWheelAndPressNothing(bool holdsWheel)
    {
        Resort.Open("Resort");
        Complete("BackpackPutAway"); // its zipper shows
        world.GoTo("Arcade/AtTheKart");
        Play(
            $"0: {{ mouse: {{ aim: Wheel in: 40 }} }} 100: {{ mouse: {{ left: {(holdsWheel ? "down" : "up")} }} }} 160: {{ keys: {{ W: down }} }} 250: {{ keys: {{ W: up }} }}",
            260);
        Assert.Equal(holdsWheel, Rig.Hands[1].InteractionHandController.CurrGrabbedItem != null);
        Play("0: { keys: { Escape: tap } }", 150);
        Assert.False(World.Current.IsQuitting);
        var backpack = BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
        Assert.Equal((true, false, 1f), (backpack.IsDeployed, backpack.IsStuffMode, backpack.AllBelow<GrabbableSlider>().Single(static s => s.Name == "Tab").NormalizedAxisValue));
    }

    /// <summary>There is more room below than beside it.</summary>
    [Fact]
    public void WhatAHostSaysLiesOverNoneOfTheOptions()
    {
        Resort.Open("Resort");
        world.Step(60);
        Play("0: { keys: { Escape: tap } }", 100);
        var captions = CaptionManager.Instance;
        captions.RemoveCaptions(captions.GetActiveCaptions());
        captions.AddCaption(new Caption(CaptionType.Speech, "Would you hand me some fruit?\nI can't reach the bowl.", 0f, this) { LocalSourcePosition = Rig.Origin.ToWorldPoint(new(-0.5f, 1.6f, 3f)) });
        world.Run(1f);
        var card = World.Current.Scenes.FindAll<CaptionBoxController>().Single();
        var ends = Array.ConvertAll([-0.5f, 0.5f], side => Rig.HMDCamera.WorldToViewport(card.Transform.ToWorldPoint(new(card.Width * side, card.Height * side, 0f))));
        var voice = Rig.HMDCamera.WorldToViewport(Find<LipSyncSwitch>().Transform.Position);
        Assert.False(voice.x > ends[0].x && voice.x < ends[1].x && voice.y > ends[0].y && voice.y < ends[1].y);
    }

    [Fact]
    public void OnlyWhoClicksSavesAndQuits()
    {
        Resort.Open("Resort");
        Play("30: { keys: { Escape: tap } } 200: { mouse: { aim: Quit in: 2 } }", 400);
        Assert.False(World.Current.IsQuitting);
        Play("0: { mouse: { left: down } } 12: { mouse: { left: up } }", 150);
        Assert.True(World.Current.IsQuitting);
    }

    [Fact]
    public void WhoOpensTheOptionsWithAHandOnAButtonStays()
    {
        Resort.Open("Resort");
        world.GoTo("Sports/AtTheDance"); // from there, one looks at the button from aside
        Play("0: { mouse: { aim: DanceButton in: 40 } } 60: { mouse: { left: down } } 72: { mouse: { left: up } }", 190);
        world.GoTo("Sports/OnTheLawn");
        Play("0: { mouse: { aim: StretchButton in: 40 } } 90: { mouse: { left: down } } 102: { mouse: { left: up } } 400: { keys: { Escape: tap } }", 500);
        Assert.False(World.Current.IsQuitting);
        Assert.True(BackpackShoulderZone.LastAwokenShoulderZone.Backpack.IsDeployed);
    }
}
