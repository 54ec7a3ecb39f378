/*
 * Checks the two things that decide when code runs in a frame: the updater that halts timed calls
 * during a change of scenes, and the steps that can be installed around parts of the frame. Both
 * tests move the world on frame by frame and compare what ran.
 */
using System.Reflection;
using QuillfenVR;
using QuillfenVR.SceneManagement;

namespace Tidewick.Tests.Core;

public sealed class CoreSystemsTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ClocksStandWhileScenesChange()
    {
        var scenes = world.Make<MultiSceneController>();
        var updater = world.Make<CoreSystemsUpdater>();
        int calls = 0;
        // Half a frame extra keeps the due time clear of a frame's edge. Five steps before the
        // change and five after it make 10, still under 10.5; the eleventh makes the call. The 100
        // in between don't count.
        TimeManager.Invoke(() => calls++, 10.5f * TestWorld.Frame);
        world.Step(5);

        Raise(nameof(scenes.OnSceneGroupTransitionBegan), null, null);
        Raise(nameof(scenes.OnSceneAwoke));
        world.Step(100);
        Raise(nameof(scenes.OnSceneGroupTransitionEnded), null, null);
        Assert.False(updater.Enabled); // the woken scene isn't ready
        // A bare null would be taken for the argument array itself; the brackets make it one
        // argument that is null.
        Raise(nameof(scenes.OnSceneGroupReady), [null]);
        Assert.True(updater.Enabled);

        world.Step(5);
        Assert.Equal(0, calls);
        world.Step();
        Assert.Equal(1, calls);

        // An event can be raised only by its own class, so this reads the field of the same name
        // behind it. It needs a subscriber: without one the field is null and the call throws.
        void Raise(string name, params object[] arguments)
        {
            var field = typeof(MultiSceneController).GetField(name, BindingFlags.Instance | BindingFlags.NonPublic);
            ((Delegate)field.GetValue(scenes)).DynamicInvoke(arguments);
        }
    }

    [Fact]
    public void CustomStepsRunAtTheirPlaces()
    {
        var log = new List<string>();
        CustomPlayerLoop.Install(FramePart.Drawing, InstallLocation.After).AddAction(() => log.Add("drawn"));
        var late = CustomPlayerLoop.Install(FramePart.LateCalls, InstallLocation.After);
        late.AddAction(() => log.Add("late"));
        CustomPlayerLoop.Install(FramePart.LateCalls, InstallLocation.After).AddAction(() => log.Add("later"));
        CustomPlayerLoop.Install(FramePart.LateCalls, InstallLocation.Before).AddAction(() => log.Add("early"));
        world.Step();
        CustomPlayerLoop.Uninstall(late);
        world.Step();
        // Steps at the same place run in the order they were installed. The second frame lacks
        // only "late", so uninstalling one step leaves its neighbour there.
        Assert.Equal(["early", "late", "later", "drawn", "early", "drawn"], log);
    }
}
