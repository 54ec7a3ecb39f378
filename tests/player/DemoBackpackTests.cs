/*
 * Opens the resort in a chosen game mode and checks which parts of the backpack come out with it.
 * The mode is static, so a test sets it before the resort opens, and Dispose puts Normal back for
 * whatever runs next.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Player;

/// <summary>What the backpack keeps from whom: somebody may only try the game at a fair, or play without its story.</summary>
public sealed class DemoBackpackTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose()
    {
        FenBuildInfo.GameMode = ProgressionManager.GameModes.Normal; // outlives a test
        world.Dispose();
    }

    [Fact]
    public void ADemoHasNoOptionsNoHoverCameraAndNoWayOut()
    {
        FenBuildInfo.GameMode = ProgressionManager.GameModes.Demo;
        Resort.Open("Resort");
        world.Step(30);
        Complete("HoverCameraFound");
        world.Press(Key.B);
        world.Step(30);
        var backpack = BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
        Assert.True(backpack.IsDeployed);
        Assert.False(backpack.Transform.Find("Contents/Zipper").SceneObject.ActiveInHierarchy);
        Assert.False(backpack.GetToolSlot(ToolType.SpectatorCamera).IsActive);

        // The way out belongs to the other side, so the backpack is turned to it first. The lookup
        // takes in inactive objects, so a hidden slot is still found and can be asked.
        backpack.SetBackpackMode(stuffMode: false, playEffects: false);
        world.Step(30);
        Assert.False(backpack.GetBelow<ExitBurritoSlot>(includeInactive: true).IsActive);
    }

    [Theory]
    [InlineData(ProgressionManager.GameModes.Normal, false)]
    [InlineData(ProgressionManager.GameModes.Freeplay, true)]
    public void OnlyInFreePlayNobodyHidesTheZipper(ProgressionManager.GameModes mode, bool isShown)
    {
        FenBuildInfo.GameMode = mode;
        Resort.Open("Resort");
        world.Step(30);
        Complete("BackpackPutAway");
        var backpack = BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
        // This request forbids the options in both cases. Normal obeys it and hides the zipper,
        // while Freeplay shows it regardless.
        backpack.AllowOptionsLens.AddRequest(new(this, false));
        world.Press(Key.B);
        Assert.Equal(isShown, backpack.Transform.Find("Contents/Zipper").SceneObject.ActiveInHierarchy);
    }
}
