using QuillfenVR;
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
        var lever = World.Current.Scenes.FindAll<SpectatorLeverController>().Single().GetBelow<GrabbableHinge>();
        var picture = World.Current.Scenes.FindAll<SpectatorCameraScreen>().Single().Get<MeshRenderer>();
        Assert.False(picture.Enabled);

        world.PointAt(lever.Transform.Position + (Vector3.Up * 0.2f), 110);
        world.HoldButton(true);
        world.Step(4);
        world.HoldButton(false);
        world.Run(1f);
        Assert.True(lever.IsActivated && picture.Enabled);
        Assert.False(SpectatorInterfaceController.Instance.IsInWindow);

        world.GoTo("Sports/OnTheLawn");
        Assert.False(lever.IsActivated || picture.Enabled || SpectatorViewManager.Instance.ViewActive);
        SpectatorInterfaceController.Instance.SetSpectating(true);
        Assert.True(SpectatorInterfaceController.Instance.IsInWindow);
    }
}
