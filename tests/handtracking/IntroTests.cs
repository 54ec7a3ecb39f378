/*
 * Checks the card that greets a player whose hands are tracked: a first gesture closes it without
 * teleporting, and it follows the caption language. Both tests open the resort, let 30 frames pass
 * and then play scripted fingers.
 */
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.HandTracking;

/// <summary>Somebody puts the controllers down for the first time.</summary>
public sealed class IntroTests : IDisposable
{
    private readonly TestWorld world = new();

    public IntroTests()
    {
        Resort.Open("Resort");
        world.Step(30);
    }

    public void Dispose()
    {
        // One test leaves Chinese selected, so English is chosen again while the world still
        // stands.
        CaptionManager.Instance.SetSelectedCaptionLibraryData("en-US");
        world.Dispose();
    }

    /// <summary>
    /// Null when there is no card; two cards at once would throw.
    /// </summary>
    private static HandTrackingIntroCaptionBoxController Card => World.Current.Scenes.FindAll<HandTrackingIntroCaptionBoxController>().SingleOrDefault();
    private static string Welcome => Card.AllBelow<Engine.Text>().First(static t => t.Name == "Welcome").Value;

    [Fact]
    public void TheFirstGestureOnlyPutsTheCardAway()
    {
        int journeys = 0;
        TeleportManager.Instance.OnTeleport += (_, _) => journeys++;
        Gesture();
        Assert.Equal(0, journeys);
        Assert.Null(Card);
        Assert.False(HandTrackingIntroManager.Instance.ShowingDisplay);

        Gesture();
        Assert.Equal(1, journeys);

        void Gesture()
        {
            Play("""
                0:   { head: { at: [0 1.6 0] turn: [24 -13 0] } right: { fingers: 0 at: [.3 1.35 .25] turn: [0 -13 180] } }
                80:  { right: { fingers: 1 in: 10 } }
                """);
            world.Step(70);
            // Frame 70 lies before the fingers close at 80. On the second call the display is
            // already off, so no card may stand.
            Assert.Equal(journeys == 0 && HandTrackingIntroManager.Instance.ShowingDisplay, Card != null);
            world.Step(160);
        }
    }

    [Fact]
    public void TheCardFollowsTheLanguageAndGoesWithTheControllers()
    {
        Play("0: { right: { fingers: .2 at: [.3 1.2 .4] } } 100: { right: { fingers: none } }");
        world.Step(40);
        Assert.Equal("Look, no controllers!", Welcome);
        CaptionManager.Instance.SetSelectedCaptionLibraryData("zh-CN");
        world.Step(30);
        Assert.Equal("不用手柄，空手就行！", Welcome);
        // The steps add up to 130 frames, past frame 100, where the fingers go.
        world.Step(60);
        Assert.Null(Card);
    }
}
