using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Rides;

/// <summary>A guest on the open-air stage.</summary>
public sealed class TheaterTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly TheaterController theater;

    public TheaterTests()
    {
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        Resort.Open("Stage");
        theater = World.Current.Scenes.FindAll<TheaterController>().Single();
    }

    public void Dispose() => world.Dispose();

    private static void GoTo(string zone) => TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>($"Stage/{zone}"), instant: true);
    private static string Screen => string.Join(' ', World.Current.Scenes.FindAll<Tidewick.Engine.Text>().Where(static t => t.GetAbove<TheaterTeleprompterController>() && t.SceneObject.ActiveInHierarchy).Select(static t => t.Value));

    private bool Shows(string text, float withinSeconds)
    {
        for (int i = 0; i < withinSeconds / TestWorld.Frame; i++, world.Step())
            if (Screen.Contains(text)) return true;
        return false;
    }

    [Fact]
    public void ThreeNoisesMakeAJoke()
    {
        GoTo("OnTheStage");
        world.Run(4f);
        Assert.Equal(0, theater.LeftToolsTrack.CurrentPayloadIndex);
        theater.StartPerformance(0, TheaterPerformerType.Human);
        Assert.True(Shows("3", 9f), Screen);
        Assert.True(Shows("Warming up audience...", 4f), Screen);
        world.Run(2f);
        for (int i = 0; i < 3; i++) ((TheaterStandUpPerformanceController)theater.ActivePerformance).ButtonPressed();
        Assert.True(Shows("[LAUGH]", 1f), Screen);
        Assert.True(Shows("[...]", 22f), Screen); // nothing to laugh about in the next turn
        Assert.NotNull(theater.Microphone);
    }
}
