/*
 * Checks the two profiling tools, which stop time and place the camera for a steady picture. One
 * walks through sets of views with the keypad, the other shows a single view. Both are ended by
 * the key that started them and have to give back what they changed.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.DevTools;

public sealed class ProfilingTests
{
    [Fact]
    public void LooksAtASceneThatStandsStill()
    {
        using var world = new TestWorld();
        Resort.Open("DevTools");
        world.Run(2f);
        var tool = Find<PSVRSpectatorGPUProfiling>();
        var eyes = Rig.CameraTransform;
        // Kept in local space, to compare with when the tool has let the camera go.
        var place = eyes.LocalPosition;

        world.Press(Key.Keypad5);
        Assert.Equal(0f, Time.Scale);
        // Going back from view 0 comes round to 1, the last of this set.
        world.Press(Key.Keypad4); // before the first is the last
        Assert.Equal(1, tool.View);
        Assert.InRange(Vector3.Distance(tool.Transform.Find("Far").Position, eyes.Position), 0f, 0.01f);
        world.Press(Key.Keypad8);
        // The next set lies in another zone. The steps let the journey happen, though game time
        // stands still.
        world.Step(10);
        Assert.InRange(Vector3.Distance(tool.Transform.Find("Sea").Position, eyes.Position), 0f, 0.01f);
        Assert.Equal((1, 0, "AtTheMaps"), (tool.Set, tool.View, TeleportManager.Instance.CurrentZone.Name));
        world.Press(Key.Keypad8);
        // There are two sets, so going on from the second leads to the first.
        Assert.Equal(0, tool.Set);

        world.Press(Key.Keypad5);
        Assert.False(tool.IsProfiling);
        Assert.Equal(1f, Time.Scale);
        Assert.InRange(Vector3.Distance(place, eyes.LocalPosition), 0f, 0.05f);
    }

    [Fact]
    public void AStillPictureEndsWithTheSameKey()
    {
        using var world = new TestWorld();
        Resort.Open("DevTools");
        world.Run(2f);
        // Read before the tool starts, as it lowers the level to BelowAverage and must bring this
        // one back.
        var level = FenPlatformManager.GetPerformanceLevel();
        world.Press(Key.KeypadDivide);
        world.Step(20);
        Assert.Equal((0f, PerformanceLevel.BelowAverage), (Time.Scale, FenPlatformManager.GetPerformanceLevel()));
        Assert.InRange(Vector3.Distance(Find<PSVRGPUProfiling>().Transform.Position, Rig.CameraTransform.Position), 0f, 0.01f);

        world.Press(Key.KeypadDivide);
        world.Step(20);
        Assert.Equal((1f, level), (Time.Scale, FenPlatformManager.GetPerformanceLevel()));
    }
}
