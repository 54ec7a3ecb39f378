/*
 * Checks how objects and components begin, end and hand over: events when a parent is destroyed,
 * singletons, timed destruction, groups that switch components off and on again, and clips with an
 * end to report. Destroy takes effect by the next step, while DestroyNow works at once, so tests
 * step the world after the first but not after the second. A destroyed object compares equal to
 * null, which is how its end is tested.
 */
using QuillfenVR;
using QuillfenVR.Events;

namespace Tidewick.Tests.Core;

public sealed class LifetimeTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AChildCanLeaveADyingParent()
    {
        var (first, second) = (new SceneObject("First"), new SceneObject("Second"));
        var child = new SceneObject("Child", first.Transform).Add<DispatchOnParentDestroyEvent>();
        var sibling = new SceneObject("Sibling", second.Transform);
        int heard = 0;
        child.OnParentDestroyed += c =>
        {
            heard++;
            // Leaving the parent inside the handler is what saves the child; the sibling, which
            // stays, is destroyed with it.
            c.Transform.SetParent(null);
        };
        // The move must also shift the listening to the new parent, or destroying the first would
        // be heard.
        child.Transform.SetParent(second.Transform);
        Assert.Null(first.Get<DispatchOnDestroyEvent>()); // nobody listens there any more

        EngineObject.Destroy(first);
        world.Step();
        Assert.Equal(0, heard);
        EngineObject.Destroy(second);
        world.Step();

        Assert.Equal(1, heard);
        Assert.True(child.IsActive);
        Assert.True(sibling == null);
    }

    [Fact]
    public void TheLogNamesWhatTookAWatchedThingAlongOnlyWhileItIsWatched()
    {
        foreach (bool isWatched in (bool[])[true, false])
        {
            var parent = new SceneObject("Parent");
            var watch = new SceneObject("Watch", parent.Transform).Add<LogIndirectDestroy>();
            world.Step();
            // In the second round the watch is inactive and must log nothing. No assertion is
            // needed for that, as an unclaimed error fails the world.
            watch.SceneObject.SetActive(isWatched);
            EngineObject.Destroy(parent);
            world.Step();
            if (isWatched) world.ExpectError("One of Watch's parents was destroyed (Parent)");
        }
    }

    [Fact]
    public void SingletonsRegisterTheFirst()
    {
        var first = world.Make<TestManager>("First");
        Assert.Same(first, TestManager.Instance);
        var second = world.Make<TestManager>("Second");
        world.ExpectError("There is already a singleton of type Tidewick.Tests.Core.LifetimeTests+TestManager. This should not happen.");

        // A second instance never took the place, so its end must not clear it.
        EngineObject.DestroyNow(second);
        Assert.Same(first, TestManager.Instance);
        // The first outlives the unloading of the scene that was active.
        world.Scenes.Unload(world.Scenes.Active);
        Assert.Same(first, TestManager.Instance);
        EngineObject.DestroyNow(first);
        Assert.Null(TestManager.Instance);

        var item = world.Make<TestItemManager>();
        var spare = world.Make<TestItemManager>();
        world.ExpectError("There is already a singleton");
        Assert.Same(item, item.WorldItem.GetPropertyItem<TestItemManager>());
        // The refused spare has a WorldItem of its own, yet isn't registered there either.
        Assert.Null(spare.Get<WorldItem>().GetPropertyItem<TestItemManager>());
        // The instance belongs to the current world: a new one starts without it.
        using var next = new World();
        Assert.Null(TestItemManager.Instance);
    }

    [Fact]
    public void ObjectsDestroyThemselvesInTime()
    {
        // Lets a step be a whole second long; a lower limit would cut it short and spoil the count
        // below.
        world.Clock.LongestFrame = 1f;
        var later = world.Make<DestroyAfterTime>();
        var started = world.Make<DestroyOnStart>();
        var hidden = world.Make<DestroyImmediately>();
        // One is inactive as soon as it is made, while the other stays active until it starts.
        Assert.Equal((false, true), (hidden.IsActive, started.IsActive));
        world.Step(2, 1f);
        Assert.True(hidden == null && started == null && later != null);
        Time.Scale = 0f;
        world.Step(5, 1f);
        Assert.True(later != null);
        Time.Scale = 1f;
        world.Step(1, 1f);
        // Two seconds passed before the clock stopped and one after: the five in between don't
        // count, so the lifetime is measured in scaled time.
        Assert.True(later == null);
    }

    [Fact]
    public void DisableGroupsGiveBackTheFirstState()
    {
        var (on, off) = (world.Make<Light>(), world.Make<Light>());
        off.Enabled = false;
        var group = new ComponentDisableGroup();
        // The light given twice is already off the second time. Recording that as its first state
        // would leave it off after Clear.
        group.Add([on, off, on]);
        Assert.False(on.Enabled);
        // Once removed without being returned, the light is no longer the group's concern, and
        // Clear leaves it as the test sets it.
        group.Remove(off, returnToOriginalState: false);
        off.Enabled = true;
        group.Clear();
        Assert.True(on.Enabled && off.Enabled);
    }

    [Fact]
    public void AProxySwitchesOthers()
    {
        var (proxy, target) = (world.Make<ActivationPassthroughProxy>(), new SceneObject("Target"));
        proxy.AddTarget(target);
        proxy.AddTarget(target);
        proxy.Enabled = false;
        Assert.False(target.ActiveSelf);
        // Added twice, the target is still held once, so the second removal finds nothing.
        Assert.Equal((true, false), (proxy.RemoveTarget(target), proxy.RemoveTarget(target)));
    }

    [Fact]
    public void ClipsPlayBothWaysAndTellTheirEnd()
    {
        world.WriteContent("lift.clip", "ease: linear arm: { at: { 0: [0 0 0], 1: [0 1 0] } }");
        var player = world.Make<ClipPlayer>();
        var arm = new SceneObject("arm", player.Transform).Transform;
        player.PlayForwards();
        world.ExpectError("Can't use PlayForwards because you didn't specify a clip and there isn't one on the animation.");

        // The clip lifts the arm by 1 in one second, so going back from 0.75 for a quarter of a
        // second ends at 0.5.
        player.PlayBackwards(Assets.Load<AnimationClip>("lift"), fromNormalizedTime: 0.75f);
        world.Run(0.25f);
        Assert.Equal(0.5f, arm.LocalPosition.y, 0.02f);
        player.FinishCurrentPlayingClip();
        // The end of a clip played backwards is its start, hence 0 and not 1.
        Assert.Equal((0f, false), (arm.LocalPosition.y, player.IsPlaying));
        player.SetToNormalizedTimeAndSample(0.3f);
        world.Run(0.5f);
        // Sampling sets the pose without playing: half a second later it is the same. The 3 counts
        // decimals, unlike the tolerance of 0.02 above.
        Assert.Equal(0.3f, arm.LocalPosition.y, 3);

        var bell = player.Add<AnimationWithCompleteEvent>();
        int ends = 0;
        bell.OnFinished += _ => ends++;
        bell.Play();
        world.Run(0.5f);
        // Played again halfway, the clip still reports both ends: one is heard by 1.1 seconds
        // after the first Play, the other by 1.6.
        bell.Play();
        world.Run(0.6f);
        Assert.Equal(1, ends);
        world.Run(0.5f);
        Assert.Equal(2, ends);
    }

    public sealed class TestManager : SingletonBehaviour<TestManager>;

    public sealed class TestItemManager : SingletonPropertyItem<TestItemManager>;
}
