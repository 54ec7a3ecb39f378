/*
 * Checks the fader by its alpha, where 0 is a clear view and 1 a dark one, for competing fades,
 * stuttering frames and interrupted teleports. Time passes only as the test steps the world, so
 * the alpha to expect follows from the seconds run. The constructor opens a scene and waits until
 * the fader is idle, which every case relies on.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Platform;

public sealed class ScreenFaderTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly ScreenFader fader;

    public ScreenFaderTests()
    {
        Resort.Open("Resort");
        fader = Rig.ScreenFader;
        world.Step(10); // the start's own fade is over
    }

    public void Dispose() => world.Dispose();

    [Theory] // a fade out under way, a fade in on top of it, whether the new one wins
    [InlineData(FadePriority.Low, FadePriority.Low, true)]
    [InlineData(FadePriority.High, FadePriority.Medium, false)]
    [InlineData(FadePriority.High, FadePriority.OverrideAll, true)]
    [InlineData(FadePriority.OverrideAllNoWarnings, FadePriority.OverrideAll, false)]
    public void TheMoreImportantFadeWins(FadePriority first, FadePriority second, bool secondWins)
    {
        fader.FadeOut(1f, priority: first);
        world.Run(0.5f);
        Assert.InRange(fader.CurrentAlpha, 0.48f, 0.52f);

        // A refused fade returns null. From 0.5, a winning fade in is at 0.25 after a quarter of a
        // second; if it is refused, the fade out goes on to 0.75.
        var fadeIn = fader.FadeIn(0.5f, priority: second);
        Assert.Equal(secondWins, fadeIn is not null);
        world.Run(0.25f);
        Assert.InRange(fader.CurrentAlpha, secondWins ? 0.23f : 0.73f, secondWins ? 0.27f : 0.77f);
        world.Run(0.5f);
        Assert.Equal(secondWins ? 0f : 1f, fader.CurrentAlpha);
    }

    [Fact]
    public void ANewPlaceIsSeenMoving()
    {
        fader.CurrentAlpha = 1f;
        fader.FadeIn(0.2f);
        // Each of these steps is as long as the whole fade, yet hardly any of it may be used up. A
        // further 0.1 seconds at the usual pace then reach the middle.
        world.Step(4, seconds: 0.2f); // it stutters at first
        Assert.InRange(fader.CurrentAlpha, 0.9f, 1f);
        world.Run(0.1f);
        Assert.InRange(fader.CurrentAlpha, 0.4f, 0.6f);
    }

    [Theory]
    [InlineData(false)] // called off while the view goes dark
    [InlineData(true)] // sent on, without a blink, while it is dark
    public void AnInterruptedTeleportLeavesNobodyInTheDark(bool isSentOn)
    {
        var teleports = TeleportManager.Instance;
        var zones = teleports.GetReachableZones().Where(static z => z.PointType == TeleportZone.TeleportPointTypes.TeleportZone).ToArray();
        Assert.NotNull(teleports.Teleport(zones[0], instant: false));
        if (isSentOn)
        {
            // Waits for the arrival at the first zone and goes on at once, while the view is still
            // dark.
            for (int i = 0; i < 60 && (teleports.IsTeleporting || teleports.CurrentZone != zones[0]); i++) world.Step();
            Assert.NotNull(teleports.Teleport(zones[1], instant: true));
        }
        else
        {
            world.Step(2);
            teleports.CancelTeleport();
        }
        // Proves that the interruption came during darkness; otherwise the clear view below would
        // show nothing.
        Assert.True(fader.CurrentAlpha > 0f);
        world.Run(1f);
        Assert.Equal((0f, true), (fader.CurrentAlpha, Rig.HMDCamera.Enabled));
    }
}
