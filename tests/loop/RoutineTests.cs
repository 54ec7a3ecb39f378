/*
 * Checks how a Routine runs an enumerator on a component: when its parts run, what waits and
 * nesting cost, and what ends it. The tests start routines on the shared host, advance the world
 * and read the list done, to which Steps adds "end" once it has run through. They look at
 * IsRunning as well, since a routine can be over without having reached its end.
 */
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
        // Without a yield the whole sequence runs inside Start, so it is over before the caller
        // gets the routine.
        var whole = host.Start(Steps(0));
        Assert.False(whole.IsRunning);
        Assert.Equal(["end"], done);

        Routine successor = null;
        var first = host.Start(Chain());
        Assert.False(first.IsRunning);
        Assert.True(successor.IsRunning);

        IEnumerator Chain()
        {
            // Started from inside another routine's first part; the end of the outer one must not
            // take the new one with it.
            successor = host.Start(Steps(1));
            yield break;
        }
    }

    [Theory] // seconds, what is shown
    [InlineData(0.25f, new[] { 0.4f, 0.8f, 1f })]
    [InlineData(0f, new[] { 1f })]
    public void ShowsAMoveToItsVeryEnd(float seconds, float[] expected)
    {
        var shown = new List<float>();
        world.Step(seconds: 0.1f);
        // Steps of 0.1 in 0.25 seconds show 0.4 and 0.8, and the third, which would be 1.2, is cut
        // to 1. A move of no length shows just the 1.
        var routine = host.Start(Wait.Over(seconds, shown.Add));
        for (int i = 0; i < 3; i++) world.Step(seconds: 0.1f);
        Assert.False(routine.IsRunning);
        Assert.Equal(expected, shown, (a, b) => MathF.Abs(a - b) < 1e-5f);
    }

    [Fact]
    public void WhileItStandsStillItsTimeDoesToo()
    {
        bool stands = false;
        var routine = host.Start(Delay());
        // Frames 5 to 14 do not count. Seven counted frames make 0.7 seconds, still short of 0.75;
        // the eighth comes at i = 17 and ends the wait.
        routine.StandsStillWhile = () => stands;
        for (int i = 0; i < 20; i++)
        {
            stands = i is >= 5 and < 15;
            world.Step(seconds: 0.1f);
            Assert.Equal(i < 17, routine.IsRunning); // 8 of these frames count
        }

        static IEnumerator Delay()
        {
            yield return Wait.Seconds(0.75f);
        }
    }

    /// <summary>
    /// Only disabling the component lets the routine go on. Switching the object on again does not
    /// bring back what ended when it went off.
    /// </summary>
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

    /// <summary>However a sequence is cut short, it puts things right: once, and from the inside out.</summary>
    [Theory]
    [InlineData("switch the object off", "inner outer")]
    [InlineData("destroy the component", "inner outer")]
    [InlineData("stop it", "inner outer")]
    [InlineData("it stops itself", "goes on inner outer")]
    [InlineData("it fails", "inner outer")]
    [InlineData("let it end", "goes on inner outer")]
    public void PutsThingsRight(string how, string told)
    {
        var other = world.Make<Host>("Other");
        Routine routine = null, after = null;
        routine = host.Start(Outer());
        world.Step();
        switch (how)
        {
            case "switch the object off": host.SceneObject.SetActive(false); break;
            case "destroy the component": EngineObject.DestroyNow(host); break;
            case "stop it": host.Stop(routine); break;
        }
        world.Step(5);
        // A routine that is over can be stopped again without a second round of the finally
        // blocks.
        host.Stop(routine);
        Assert.False(routine.IsRunning);
        Assert.Equal(told, string.Join(' ', done));
        Assert.True(after.IsRunning); // others may be started meanwhile
        if (how == "it fails") world.ExpectError("broken");

        IEnumerator Outer()
        {
            try
            {
                yield return Inner();
                yield return null;
            }
            finally
            {
                done.Add("outer");
                // Runs on another host, since the one being cleaned up may be switched off or
                // gone, and lasts longer than the five steps that follow.
                after = other.Start(Steps(50));
            }
        }

        IEnumerator Inner()
        {
            try
            {
                yield return null;
                yield return null;
                if (how == "it fails") throw new InvalidOperationException("broken");
                // Stopping from inside takes hold only at the next yield: "goes on" is still
                // noted, and then the finally blocks run.
                if (how == "it stops itself") routine.Stop();
                done.Add("goes on");
                yield return null;
            }
            finally
            {
                done.Add("inner");
            }
        }
    }

    [Fact]
    public void WhoQuitsKeepsWhatIsGivenBackAndNotWhatIsUsedUp()
    {
        var (money, ware) = (new SceneObject("Money"), new SceneObject("Ware"));
        ware.SetActive(false);
        world.Make<Witness>().Look = () => done.Add($"{(bool)money} {ware.ActiveSelf}");
        host.Start(Sell());
        // Ends the sale during its wait. Its finally block has destroyed the money and switched
        // the ware on before Witness looks, and a destroyed object counts as false.
        World.Current.Quit();
        Assert.Equal(["False True"], done);

        IEnumerator Sell()
        {
            try
            {
                yield return Wait.Seconds(1f);
            }
            finally
            {
                EngineObject.Destroy(money);
                ware.SetActive(true);
            }
        }
    }

    private sealed class Witness : Component
    {
        public Action Look { get; set; }

        protected internal override void OnQuitting() => Look();
    }

    [Fact]
    public void NestedRoutinesCostNoFrames()
    {
        int start = Time.FrameCount;
        host.Start(Outer());
        world.Step(10);
        // One frame from Steps(1) and two from Steps(2) make three; starting, nesting and the
        // empty Steps(0) add none.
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
        // One wait is shared by two routines and used twice by each, so every use has to count
        // from its own beginning.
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
        // Even Steps(0), which otherwise ends within Start, does not run here. The caller still
        // gets a routine to ask, not null.
        var routine = host.Start(Steps(0));
        world.ExpectError("not active");
        Assert.False(routine.IsRunning);
        Assert.Empty(done);
    }

    [Fact]
    public void RunsUntilItsOwnerHasHeardOfTheEnd()
    {
        var (first, second) = (host.SceneObject.Add<Sleeper>(), host.SceneObject.Add<Sleeper>());
        // Switches off an unrelated object while the host is still being switched off, which must
        // not end the second sleeper's routine before its turn.
        first.WhenDisabled = () =>
        {
            // Somebody switches something else meanwhile.
            var other = new SceneObject("Other");
            other.SetActive(false);
        };
        var routine = second.Start(Steps(9));
        second.WhenDisabled = () => done.Add(routine.IsRunning ? "in time" : "too late");
        host.SceneObject.SetActive(false);
        Assert.Equal(["in time"], done);
        Assert.False(routine.IsRunning);
    }

    private sealed class Sleeper : Component
    {
        public Action WhenDisabled;

        protected internal override void OnDisabled() => WhenDisabled();
    }

    /// <summary>
    /// Yields the given number of frames and then notes "end"; a routine cut short leaves no note.
    /// </summary>
    private IEnumerator Steps(int frames)
    {
        for (int i = 0; i < frames; i++) yield return null;
        done.Add("end");
    }
}
