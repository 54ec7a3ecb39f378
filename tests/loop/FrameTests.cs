using System.Collections;

namespace Tidewick.Tests.Loop;

public sealed class FrameTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private sealed class Diary : Component
    {
        public readonly List<string> Lines = [];
        public float LastStep;

        protected internal override void OnStarted() => Lines.Add("started");

        protected internal override void OnPhysicsStep()
        {
            Lines.Add($"step {Time.FrameCount}");
            LastStep = Time.Now;
        }

        protected internal override void OnFrame() => Lines.Add($"frame {Time.FrameCount}");
        protected internal override void OnLateFrame() => Lines.Add($"late {Time.FrameCount}");
        protected internal override void OnDestroyed() => Lines.Add("destroyed");

        public IEnumerator Write(string what, Func<Wait> wait, int times)
        {
            for (int i = 0; i < times; i++)
            {
                yield return wait();
                Lines.Add(what);
            }
        }
    }

    [Fact]
    public void CallsAndWaitsComeInTheirOrder()
    {
        var diary = world.Make<Diary>();
        world.Step();
        Assert.Equal(["started", "frame 1", "late 1"], diary.Lines);
        diary.Lines.Clear();

        World.Current.OnDraw += () => diary.Lines.Add("draw");
        diary.Start(diary.Write("end of frame", () => Wait.EndOfFrame, 2));
        diary.Start(diary.Write("after step", () => Wait.PhysicsStep, 3));
        diary.Start(diary.Write("next frame", () => null, 2));
        world.Step(seconds: 2 * TestWorld.Frame);
        EngineObject.Destroy(diary);
        world.Step();

        Assert.Equal(
            ["step 2", "after step", "step 2", "after step", "frame 2", "next frame", "late 2", "draw", "end of frame",
            "step 3", "after step", "frame 3", "next frame", "late 3", "destroyed", "draw"],
            diary.Lines);
    }

    [Fact]
    public void PausedWorldAnswersAllButGameTime()
    {
        Time.Scale = 0;
        var diary = world.Make<Diary>();
        diary.Start(Pause());
        diary.Start(diary.Write("a game second", () => Wait.Seconds(1f), 1));
        world.Run(2f);

        Assert.Contains("through", diary.Lines);
        Assert.DoesNotContain("a game second", diary.Lines);
        Assert.DoesNotContain(diary.Lines, l => l.StartsWith("step"));
        Assert.Equal(0f, Time.Now);
        Assert.Equal(2f, Time.RealNow, 0.02f);

        IEnumerator Pause()
        {
            yield return null;
            yield return Wait.PhysicsStep;
            yield return Wait.EndOfFrame;
            yield return Wait.RealSeconds(1f);
            diary.Lines.Add("through");
        }
    }

    [Fact]
    public void AFaultEndsNeitherFrameNorProgram()
    {
        var diary = world.Make<Diary>();
        World.Current.OnInput += Fail;
        World.Current.OnBeforeDrawing += Fail;
        World.Current.OnDraw += Fail;
        World.Current.OnDraw += () => diary.Lines.Add("draw");
        world.Step();
        Assert.Equal(["started", "frame 1", "late 1", "draw"], diary.Lines);
        for (int i = 0; i < 3; i++) world.ExpectError("broken");

        static void Fail() => throw new InvalidOperationException("broken");
    }

    [Fact]
    public void SteadyFramesMakeNoGarbage()
    {
        for (int i = 0; i < 100; i++)
        {
            var spinner = world.Make<Spinner>();
            spinner.Start(spinner.Spin());
        }
        world.Step(60);
        long before = GC.GetAllocatedBytesForCurrentThread();
        world.Step(600);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private sealed class Spinner : Component
    {
        protected internal override void OnFrame() => Transform.Rotate(Vector3.Up);
        protected internal override void OnPhysicsStep() => Transform.Translate(Vector3.Up * Time.Delta);
        protected internal override void OnLateFrame() => Transform.LookAt(Vector3.Zero);

        public IEnumerator Spin()
        {
            while (true)
            {
                yield return null;
                yield return Wait.PhysicsStep;
                yield return Wait.EndOfFrame;
            }
        }
    }

    [Theory] // frames per second, physics steps per second
    [InlineData(90, 90)]
    [InlineData(89, 89)] // a display a little off the step keeps one step a frame
    [InlineData(45, 90)]
    [InlineData(30, 60)] // too slow a frame: the game slows down rather than fall further behind
    public void PhysicsKeepsUpWithFrames(int frames, int steps)
    {
        var counter = world.Make<Diary>();
        world.Step();
        counter.Lines.Clear();
        world.Step(frames, 1f / frames);

        Assert.InRange(counter.Lines.Count(l => l.StartsWith("step")), steps - 2, steps + 2);
        Assert.InRange(counter.LastStep, Time.Now - TestWorld.Frame, Time.Now + TestWorld.Frame);
    }
}
