using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Spectators;

/// <summary>The screen on which dancers see themselves.</summary>
public sealed class SeeMeTests
{
    [Fact]
    public void ALeverShowsThePlayerUntilTheyLeave()
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        world.GoTo("Sports/AtTheDance");
        var lever = Find<SpectatorLeverController>().GetBelow<GrabbableHinge>();
        var picture = Find<SpectatorCameraScreen>("Picture").Get<MeshRenderer>();
        Assert.False(picture.Enabled);

        world.Click(lever.Transform.Position + (Vector3.Up * 0.2f));
        world.Run(1f);
        Assert.True(lever.IsActivated && picture.Enabled);
        Assert.False(SpectatorInterfaceController.Instance.IsInWindow);

        world.GoTo("Sports/OnTheLawn");
        Assert.False(lever.IsActivated || picture.Enabled || SpectatorViewManager.Instance.ViewActive);
        SpectatorInterfaceController.Instance.SetSpectating(true);
        Assert.True(SpectatorInterfaceController.Instance.IsInWindow);
    }

    [Fact]
    public void ALeverThatWasSavedWhileOnFilmsNobody()
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        world.GoTo("Sports/AtTheDance");
        var lever = Find<SpectatorLeverController>().GetBelow<GrabbableHinge>();
        lever.Restore(0f);
        world.Run(0.5f);
        Assert.False(lever.IsActivated || SpectatorViewManager.Instance.ViewActive);
    }

    [Fact]
    public void WhoHidTheirBodyFindsItHiddenOnTheNextDay()
    {
        using var world = new TestWorld();
        Settings.Set("S_HA", 1);
        Resort.Open("Sports");
        Assert.False(Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().AvatarVisibilityLens.CachedResult);
    }

    [Fact]
    public void WhatIsSaidIsWrittenOnTheScreen()
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        var spoken = new[] { "One", "Two", "Three" }.Select(static t => new Caption(CaptionType.Speech, t, 0f, t)).ToArray();
        var captions = Find<SpectatorCaptionController>();
        string Read() =>
            string.Join(
                " ",
                captions.AllBelow<CaptionBoxController>()
                    .Where(static b => b.IsActive)
                    .OrderByDescending(static b => b.Transform.LocalPosition.y)
                    .Select(static b => b.Caption.Text));

        CaptionManager.Instance.AddCaption(spoken[0]);
        SpectatorInterfaceController.Instance.SetSpectating(true, inWindow: false);
        CaptionManager.Instance.AddCaption(spoken[1]);
        CaptionManager.Instance.AddCaption(spoken[2]);
        Assert.Equal("Three Two One", Read());
        CaptionManager.Instance.RemoveCaption(spoken[1]);
        Assert.Equal("Three One", Read());
        SpectatorInterfaceController.Instance.SetSpectating(false);
        Assert.Equal("", Read());
    }
}
