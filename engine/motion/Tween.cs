namespace Tidewick.Engine;

/// <summary>A change that takes its time. Start one with the calls of <see cref="Tweens"/>.</summary>
/// <remarks>
/// It begins with this frame's tweens, from the value found there. A tween as long as a routine's wait, started with it, is over first.
/// It ends quietly when its target is destroyed.
/// </remarks>
public abstract class Tween : IProgress
{
    private readonly float seconds;
    private Easing easing;
    private int times = 1;
    private bool isPingPong, hasBegun;
    private double start;
    private double? pausedAt;
    private Action<Tween>? onBegin, onUpdate, onComplete;

    private protected Tween(EngineObject target, float seconds)
    {
        (Target, this.seconds) = (target, seconds);
        start = World.Current.Clock.FrameNow;
        World.Current.Tweens.Add(this);
    }

    public EngineObject Target { get; }

    /// <summary>Game seconds since it began, all repeats together.</summary>
    public float Elapsed { get; private set; }

    /// <summary>Neither complete nor stopped; also true while it is paused.</summary>
    public bool IsRunning { get; private set; } = true;
    public bool IsDone => !IsRunning;

    public bool IsPaused
    {
        get => pausedAt is not null;
        set
        {
            if (value == IsPaused) return;

            double now = World.Current.Clock.FrameNow;
            if (pausedAt is { } since) start += now - since;
            pausedAt = value ? now : null;
        }
    }

    // ---- how it runs: to be told before it begins ----
    public Tween Ease(Easing how)
    {
        easing = how;
        return this;
    }

    /// <summary>Waits so many seconds before it begins.</summary>
    public Tween After(float delay)
    {
        start += delay;
        return this;
    }

    /// <summary>Runs so many times, each in the full time: anew from the start, or (ping-pong) there and back in turn.</summary>
    public Tween Repeat(int howOften, bool pingPong = false)
    {
        (times, isPingPong) = (howOften, pingPong);
        return this;
    }

    public Tween RepeatForever(bool pingPong = false) => Repeat(int.MaxValue, pingPong);

    public Tween OnBegin(Action<Tween> call)
    {
        onBegin += call;
        return this;
    }

    /// <summary>Called each frame, after the value was set.</summary>
    public Tween OnUpdate(Action<Tween> call)
    {
        onUpdate += call;
        return this;
    }

    /// <summary>Called when it has run to its end, not when it was stopped.</summary>
    public Tween OnComplete(Action<Tween> call)
    {
        onComplete += call;
        return this;
    }

    /// <summary>Ends it where it is.</summary>
    public void Stop() => IsRunning = false;

    /// <summary>Jumps to the end and completes.</summary>
    public void Complete()
    {
        if (IsRunning && EngineObject.IsAlive(Target)) Advance(double.PositiveInfinity);
    }

    internal void Step(double now)
    {
        if (!EngineObject.IsAlive(Target)) Stop();
        else if (!IsPaused && now >= start) Advance(now);
    }

    /// <summary>Reads the value to begin from.</summary>
    private protected abstract void Begin();

    /// <summary>Sets the value for so much of the way.</summary>
    private protected abstract void Apply(float way);

    private void Advance(double now)
    {
        try
        {
            if (!hasBegun)
            {
                hasBegun = true;
                Begin();
                onBegin?.Invoke(this);
                if (!IsRunning) return;
            }
            double length = (double)seconds * times;
            bool isOver = now >= start + length;
            double elapsed = isOver ? length : now - start, rounds = elapsed / seconds;
            int round = isOver ? times - 1 : (int)rounds;
            float t = isOver ? 1f : (float)(rounds - round);
            Elapsed = (float)elapsed;
            Apply(easing.Evaluate(isPingPong && round % 2 == 1 ? 1f - t : t));
            onUpdate?.Invoke(this);
            if (!isOver || !IsRunning) return;

            IsRunning = false;
            onComplete?.Invoke(this);
        }
        catch (Exception fault)
        {
            Stop();
            Log.Exception(fault, Target);
        }
    }
}

/// <summary>All tweens under way.</summary>
internal sealed class TweenList
{
    private readonly List<Tween> tweens = [];

    public void Add(Tween tween) => tweens.Add(tween);

    public void Run(Clock clock)
    {
        int count = tweens.Count; // one that starts meanwhile begins with the next frame
        for (int i = 0; i < count; i++)
            if (tweens[i].IsRunning) tweens[i].Step(clock.FrameNow);
        tweens.RemoveAll(static t => !t.IsRunning);
    }

    public void StopAll(EngineObject target)
    {
        foreach (var tween in tweens)
            if (ReferenceEquals(tween.Target, target)) tween.Stop();
    }
}
