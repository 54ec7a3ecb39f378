/*
 * Checks when a destroyed engine object counts as gone: at the end of the frame, at once, or after
 * a delay. Each test runs in a world of its own, which is disposed after it. The list of calls in
 * Probe is static and outlives a test, so the constructor empties it.
 */
namespace Tidewick.Tests.Objects;

public sealed class DestructionTests : IDisposable
{
    private readonly TestWorld world = new();

    public DestructionTests() => Probe.Calls.Clear();

    public void Dispose() => world.Dispose();

    private interface IHeld;

    private sealed class Mug : Component, IHeld
    {
        public float Litres = 0.3f;
    }

    [Fact]
    public void DeadReferencesReadAsNone()
    {
        var mug = world.Make<Mug>();
        var thing = mug.SceneObject;
        IHeld held = mug;
        var list = new List<Mug> { mug };
        var owners = new Dictionary<Mug, string> { [mug] = "Ada" };

        EngineObject.Destroy(thing);
        Assert.True(mug, "it lives until the end of the frame");
        Assert.Same(mug, thing.Get<Mug>());
        world.Step();

        Assert.True(mug == null);
        Assert.False(mug);
        // On an interface, == would compare plain references and find the mug still there, so the
        // engine has to be asked.
        Assert.False(EngineObject.IsAlive(held));
        Assert.False(IsSomething(mug));
        Assert.True(list[0] == null && thing == null && mug == thing);
        // Only the engine's side is dead. The managed object keeps its hash, its equality with
        // itself and its fields, so it still works as a key.
        Assert.Equal("Ada", owners[mug]);
        Assert.Equal(0.3f, mug.Litres);
        Assert.Null(thing.Get<Mug>());

        // For an open T the compiler can't choose the engine's own ==, so generic code needs
        // IsAlive too.
        static bool IsSomething<T>(T x) => EngineObject.IsAlive(x);
    }

    [Fact]
    public void EachIsDisabledThenDestroyedOnce()
    {
        var parent = world.Make<Probe>();
        parent.Label = "parent";
        var child = new SceneObject("Child", parent.Transform).Add<Probe>();
        child.Label = "child";
        child.Enabled = false;
        Probe.Calls.Clear();
        // Some destroy themselves again, or their object, in their last call.
        parent.WhenDestroyed = p => EngineObject.DestroyNow(p.SceneObject);
        child.WhenDestroyed = p => EngineObject.DestroyNow(p);

        EngineObject.DestroyNow(parent.SceneObject);
        EngineObject.Destroy(parent);
        world.Step();

        // The child was switched off before the list was emptied, so it has no "disabled" here.
        // The nested calls and the late Destroy of a dead parent add nothing.
        Assert.Equal(["parent disabled", "parent destroyed", "child destroyed"], Probe.Calls);
    }

    [Fact]
    public void DestroyedAtTheEndOfTheFrameIsGoneBeforeEndOfFrameWaits()
    {
        var doomed = world.Make<Probe>();
        var watcher = world.Make<Mug>();
        bool goneInTime = false;
        watcher.Start(Watch());
        world.Step();
        Assert.True(goneInTime);

        System.Collections.IEnumerator Watch()
        {
            EngineObject.Destroy(doomed);
            yield return Wait.EndOfFrame;
            goneInTime = doomed == null;
        }
    }

    [Fact]
    public void DelayedDestructionFollowsGameTime()
    {
        var mug = world.Make<Mug>();
        EngineObject.Destroy(mug, 0.5f);
        // The second that passes at scale 0 doesn't count. Afterwards 0.4 is still short of the
        // 0.5 asked for, and 0.4 + 0.2 = 0.6 is past it.
        Time.Scale = 0;
        world.Run(1f);
        Assert.True(mug);
        Time.Scale = 1;
        world.Run(0.4f);
        Assert.True(mug);
        world.Run(0.2f);
        Assert.False(mug);
    }
}
