using System.Collections;

namespace Tidewick.Tests.Loop;

public sealed class RoutineTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> done = [];
    private readonly Host host;

    public RoutineTests() => host = world.Make<Host>();

    public void Dispose() => world.Dispose();

    private sealed class Host : Component;

    [Fact]
    public void RunsItsFirstPartAtOnce()
    {
        var whole = host.Start(Steps(0));
        Assert.False(whole.IsRunning);
        Assert.Equal(["end"], done);

        Routine successor = null;
        var first = host.Start(Chain());
        Assert.False(first.IsRunning);
        Assert.True(successor.IsRunning);

        IEnumerator Chain()
        {
            successor = host.Start(Steps(1));
            yield break;
        }
    }

    public static TheoryData<string, bool> Ends => new()
    {
        { "disable the component", true },
        { "switch the object off", false },
        { "switch the object off and on", false },
        { "switch the parent off", false },
        { "destroy the component", false },
        { "stop it", false },
    };

    [Theory]
    [MemberData(nameof(Ends))]
    public void EndsWithItsObject(string how, bool goesOn)
    {
        var routine = host.Start(Steps(3));
        world.Step();
        switch (how)
        {
            case "disable the component": host.Enabled = false; break;
            case "switch the object off": host.SceneObject.SetActive(false); break;
            case "switch the object off and on":
                host.SceneObject.SetActive(false);
                host.SceneObject.SetActive(true);
                break;
            case "switch the parent off":
                var parent = new SceneObject("Parent");
                host.Transform.SetParent(parent.Transform);
                parent.SetActive(false);
                break;
            case "destroy the component": EngineObject.DestroyNow(host); break;
            case "stop it": host.Stop(routine); break;
        }
        Assert.Equal(goesOn, routine.IsRunning);
        world.Step(5);
        Assert.Equal(goesOn ? 1 : 0, done.Count);
    }

    [Theory]
    [InlineData("switched off")]
    [InlineData("destroyed")]
    [InlineData("stopped by itself")]
    public void TidiesUpWhenItIs(string how)
    {
        Routine routine = null;
        routine = host.Start(Outer());
        world.Step();
        if (how == "switched off") host.SceneObject.SetActive(false);
        if (how == "destroyed") EngineObject.DestroyNow(host);
        world.Step(2);
        Assert.Equal(["inner", "outer"], done);

        IEnumerator Outer()
        {
            try { yield return Inner(); }
            finally { done.Add("outer"); }
        }

        IEnumerator Inner()
        {
            try
            {
                yield return null;
                if (how == "stopped by itself") routine.Stop();
                yield return Wait.Seconds(1f);
            }
            finally { done.Add("inner"); }
        }
    }

    [Fact]
    public void NestedRoutinesCostNoFrames()
    {
        int start = Time.FrameCount;
        host.Start(Outer());
        world.Step(10);
        Assert.Equal(["end", "end", "end", "3 frames"], done);

        IEnumerator Outer()
        {
            yield return Steps(0);
            yield return host.Start(Steps(1));
            yield return host.Start(Middle());
            done.Add($"{Time.FrameCount - start} frames");
        }

        IEnumerator Middle()
        {
            yield return host.Start(Steps(2));
        }
    }

    [Fact]
    public void KeptWaitCountsAnewEachTime()
    {
        var wait = Wait.Seconds(0.5f);
        var times = new List<float>();
        host.Start(Twice());
        host.Start(Twice());
        world.Run(1.2f);
        Assert.Equal([0.5f, 0.5f, 1f, 1f], times.Select(t => MathF.Round(t, 1)));

        IEnumerator Twice()
        {
            yield return Wait.PhysicsStep; // there another clock runs
            for (int i = 0; i < 2; i++)
            {
                yield return wait;
                times.Add(Time.Now);
            }
        }
    }

    [Fact]
    public void FaultEndsOnlyItsOwnRoutine()
    {
        var faulty = host.Start(Fail());
        host.Start(Steps(2));
        world.Step(3);
        world.ExpectError("DivideByZero");
        Assert.False(faulty.IsRunning);
        Assert.Equal(["end"], done);

        IEnumerator Fail()
        {
            yield return null;
            throw new DivideByZeroException();
        }
    }

    [Fact]
    public void CannotStartOnAnInactiveObject()
    {
        host.SceneObject.SetActive(false);
        var routine = host.Start(Steps(0));
        world.ExpectError("not active");
        Assert.False(routine.IsRunning);
        Assert.Empty(done);
    }

    private IEnumerator Steps(int frames)
    {
        for (int i = 0; i < frames; i++) yield return null;
        done.Add("end");
    }
}
