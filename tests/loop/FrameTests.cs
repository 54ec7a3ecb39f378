/*
 * Pins down what happens within a frame and how real time is cut into frames and physics steps.
 * Diary notes its callbacks, and its Write notes each finished wait, so that a test can compare
 * the whole order as a list. Watcher counts frames, steps and pictures and adds up mouse movement,
 * while Spinner keeps a hundred objects busy for the garbage count. Tests call Step for frames of
 * a given length, and StepToPicture where the clock decides how many frames a picture takes.
 */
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

        /// <summary>
        /// The line is added only after the wait has passed, so its place in the list is the moment
        /// at which the routine goes on.
        /// </summary>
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
        // One frame of double length, which holds two physics steps.
        world.Step(seconds: 2 * TestWorld.Frame);
        // Destroying waits until the late calls of the next frame are over. The diary therefore
        // still hears of frame 3, but it is gone before the drawing, and its second wait for the
        // end of the frame never passes.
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
            // Passes even while the world is paused, although no component gets a physics step
            // then.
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
        // Added behind Fail on the same event, so it is reached only if one listener's fault does
        // not keep the next from being called.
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
        // Lets whatever is allocated only once happen before the count starts.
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

    private sealed class Watcher : Component
    {
        public int Frames, Steps, Pictures;
        public float Pushed, Strongest;

        protected internal override void OnFrame()
        {
            Frames++;
            Pushed += Input.Mouse.Moved.x;
            Strongest = MathF.Max(Strongest, Input.Mouse.Moved.x);
        }

        protected internal override void OnPhysicsStep() => Steps++;
        protected internal override void OnAfterDraw(Camera camera) => Pictures++;
    }

    [Theory] // what the display shows in a second and what the machine draws, then frames that the game lives through
    [InlineData(60f, 60f, 120)]
    [InlineData(75f, 75f, 150)]
    [InlineData(90f, 90f, 90)]
    [InlineData(144f, 144f, 144)]
    [InlineData(60f, 30f, 120)] // the graphics card is slow
    [InlineData(144f, 48f, 144)]
    [InlineData(60f, 12f, 48)] // it falls no further behind
    public void EveryDisplayShowsAGameOfShortFrames(float display, float drawn, int frames)
    {
        using var drawing = new WorldDrawing(World.Current, null);
        world.Make<Camera>();
        var watcher = world.Make<Watcher>();
        World.Current.Clock.FitTo(display);
        for (int i = 0; i < (int)drawn; i++)
        {
            Input.Mouse.ReportMove(default, new(12f, 0f));
            World.Current.StepToPicture(1f / drawn);
        }
        // A picture at 60 holds two frames of 1/120 second, and at 30 four. At 12 it would need
        // ten but gets four, so each lasts 1/48 second.
        Assert.Equal((frames, (int)drawn), (watcher.Frames, watcher.Pictures));
        Assert.Equal(1f, watcher.Steps * Time.StepLength, 0.03f); // things fall as fast
        Assert.Equal(12f * (int)drawn, watcher.Pushed, 0.01f); // once and whole, and evenly
        // The 12 reported for a picture are shared among its frames: with 60 drawn and 120 lived
        // through, each gets 6.
        Assert.Equal(12f * drawn / frames, watcher.Strongest, 0.01f);
        Assert.Equal(1f, Time.RealNow, 0.001f);
    }

    [Fact]
    public void AHitchIsOneFrameUnlessEachPictureTakesAsLong()
    {
        World.Current.Clock.FitTo(60f);
        var frames = new List<int>();
        foreach (float seconds in (float[])[1f / 60f, 0.15f, 1f / 60f, 0.15f, 0.15f, 0.15f])
        {
            int before = Time.FrameCount;
            World.Current.StepToPicture(seconds);
            frames.Add(Time.FrameCount - before);
        }
        // A lone picture of 0.15 seconds is lived through as one frame. When the next takes as
        // long again, that is taken for the machine's pace and split into four.
        Assert.Equal([2, 1, 2, 1, 4, 4], frames);
    }

    [Fact]
    public void AMachineThatIsTooSlowLivesThroughOneLongFrame()
    {
        World.Current.Step(0f); // tells how long it takes
        var watcher = world.Make<Watcher>();
        World.Current.Clock.FitTo(60f);
        // Pictures of 1/12 second are split into four frames in the display test, but without
        // patience the whole 1/15 passes in one, and no real time is lost.
        World.Current.StepToPicture(1f / 15f, patience: 0f);
        Assert.Equal(1, watcher.Frames);
        Assert.Equal(1f / 15f, Time.RealNow, 0.001f);
    }

    [Theory] // frames per second, physics steps per second
    [InlineData(90, 90)]
    [InlineData(89, 89)] // a display a little off the step keeps one step a frame
    [InlineData(30, 90)]
    [InlineData(20, 60)] // too slow a frame: the game slows down rather than fall further behind
    public void PhysicsKeepsUpWithFrames(int frames, int steps)
    {
        var counter = world.Make<Diary>();
        world.Step();
        counter.Lines.Clear();
        world.Step(frames, 1f / frames);

        // At 30 frames a second each frame makes up three steps of 1/90. At 20 it would take four
        // and a half, but it still gets three, hence 60.
        Assert.InRange(counter.Lines.Count(l => l.StartsWith("step")), steps - 2, steps + 2);
        // Game time slows along with the steps, so the last step stays within a frame of it.
        Assert.InRange(counter.LastStep, Time.Now - TestWorld.Frame, Time.Now + TestWorld.Frame);
    }
}
