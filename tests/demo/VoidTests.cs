/*
 * Checks the lecture's button and its label in the opened "Void" scene. The constructor lets the
 * scene run for three seconds, so that the tests begin with the first words on the label. One test
 * pushes the button and waits for the next picture, the other changes the caption language and the
 * words.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Demo;

/// <summary>The lecture in the lighthouse.</summary>
public sealed class VoidTests : IDisposable
{
    private readonly TestWorld world = new();

    public VoidTests()
    {
        Resort.Open("Void");
        world.Run(seconds: 3);
    }

    public void Dispose()
    {
        // A test may have chosen a language through the shared manager, so it is unset before the
        // world goes.
        CaptionManager.Instance.SetSelectedCaptionLibraryData(CaptionManager.NoLanguage);
        world.Dispose();
    }

    private static string Label => Find<VoidButtonController>().Transform.Find("Post/Words").Get<Engine.Text>().Value;

    [Fact]
    public void APushShowsTheNextPicture()
    {
        Assert.Equal("OPTIMIZE TIDEWICK", Label);
        // Locking the button at its lower end and letting go stands for a push by hand.
        Find<PushableButton>("VoidButton").LockLower();
        Find<PushableButton>("VoidButton").UnlockLower();
        // The label is empty in between: blank after 0.2 seconds, with the next words there by
        // 3.2.
        world.Run(0.2f);
        Assert.Equal("", Label);
        world.Run(3f);
        Assert.Equal("TIDEWICK", Label);
        Assert.Same(Assets.Load<Texture>("Void/chart"), Find<Engine.Picture>("Slide").Material.MainTexture);
    }

    [Fact]
    public void TheButtonSpeaksThePlayersLanguage()
    {
        CaptionManager.Instance.SetSelectedCaptionLibraryData("ja-JP");
        Assert.Equal("TIDEWICKの最適化", Label);
        // Spaces around the words and small letters don't keep the translation from being found.
        Find<VoidButtonController>().SetButtonActive(null, " sculpt ice ");
        Assert.Equal("氷の彫刻", Label);
        // Words without a translation are shown as they are.
        Find<VoidButtonController>().SetButtonActive(null, "Bring a towel");
        Assert.Equal("Bring a towel", Label);
    }
}
