/*
 * Times a span of each measured frame, from this component's OnFrame to its OnLateFrame, while one
 * of two sets of objects is active. OnCreated builds both sets inactive; the key C starts the
 * manual phase, EndPhase passes on to the normal one, and LogResults writes the sums at the end.
 * loopCounter and isManualPhase steer both callbacks, and the two Phase values hold the sums.
 */
using System.Diagnostics;

namespace QuillfenVR.Testing;

/// <summary>On the key C, compares what frames cost with many calls by the update manager, then with as many by the engine.</summary>
[Order(Frame = int.MinValue)] // the watch must run before anybody is called
public class Test_UpdateManager_CreateTest : Component
{
    [Authored] private int numOfObjects = 200;
    [Authored] private int numOfLoops = 20;

    private readonly Stopwatch watch = new();
    private Phase manual, normal;
    private bool isManualPhase = true;

    // Frames of the current phase; -1 when idle.
    private int loopCounter = -1;

    protected override void OnCreated()
    {
        manual.Parent = MakeSet<Test_UpdateManager_SimpleManualUpdateFunction>("ManualUpdateParent");
        normal.Parent = MakeSet<Test_UpdateManager_SimpleUpdate>("NormalUpdateParent");
    }

    protected override void OnFrame()
    {
        if (Input.Keys[Key.C].WentDown)
        {
            Log.Info("KeyC down", this);
            loopCounter = 0;
            isManualPhase = true;
            manual.Clear();
            normal.Clear();
        }
        if (loopCounter < 0) return;

        // The frame that switches a set on leaves loopCounter at 1, which OnLateFrame skips, so
        // the cost of activation isn't counted. With numOfLoops at 20, the values 2 to 19 are
        // timed and 20 ends the phase. The conditional copies the Phase, but the copy's Parent is
        // the same object.
        if (loopCounter++ == 0) (isManualPhase ? manual : normal).Parent.SetActive(true);
        else if (loopCounter < numOfLoops) watch.Restart();
        else EndPhase();
    }

    protected override void OnLateFrame()
    {
        if (loopCounter < 2) return;

        watch.Stop();
        if (isManualPhase) manual.Add(watch);
        else normal.Add(watch);
    }

    private void EndPhase()
    {
        manual.Parent.SetActive(false);
        normal.Parent.SetActive(false);
        // 0 lets the next frame activate the normal set; -1 stops the run until C is pressed
        // again.
        loopCounter = isManualPhase ? 0 : -1;
        if (!isManualPhase) LogResults();
        isManualPhase = false;
    }

    private void LogResults()
    {
        double ticksSaved = (normal.Ticks - manual.Ticks) / (numOfLoops - 1.0);
        double millisecondsSaved = (normal.Milliseconds - manual.Milliseconds) / (numOfLoops - 1);
        Log.Info($"Num of Manual:{manual.Checks}, Num of Normal{normal.Checks}", this);
        Log.Info($"ManualPhaseTicks:{manual.Ticks}, ManualPhaseMilliseconds:{manual.Milliseconds}", this);
        Log.Info($"NormalPhaseTicks:{normal.Ticks}, NormalPhaseMilliseconds:{normal.Milliseconds}", this);
        Log.Info($"ManualPhaseTicks is this much faster per frame than normal ticks:{ticksSaved}, milliseconds:{millisecondsSaved}", this);
    }

    private SceneObject MakeSet<T>(string name) where T : Component, new()
    {
        var parent = new SceneObject(name);
        parent.SetActive(false);
        for (int i = 0; i < numOfObjects; i++) new SceneObject(typeof(T).Name, parent.Transform).Add<T>();
        return parent;
    }

    private struct Phase
    {
        public SceneObject Parent;
        public long Ticks;
        public double Milliseconds;
        public int Checks;

        /// <summary>
        /// Parent stays, so that a new run reuses the same objects.
        /// </summary>
        public void Clear() => (Ticks, Milliseconds, Checks) = (0, 0, 0);

        public void Add(Stopwatch watch)
        {
            // These ticks are in units of Stopwatch.Frequency, not the 100 nanoseconds of a
            // TimeSpan tick.
            Ticks += watch.ElapsedTicks;
            Milliseconds += watch.Elapsed.TotalMilliseconds;
            Checks++;
        }
    }
}
