using System.Collections;

namespace Tidewick.Engine;

/// <summary>What a timed routine can wait for. Yield null to wait for the next frame.</summary>
/// <remarks>A wait may be kept and yielded again; its clock starts at each use. Another routine or an iterator can be yielded too.</remarks>
public abstract class Wait
{
    /// <summary>Seconds of game time, which stand still in a pause.</summary>
    public static Wait Seconds(float seconds) => new WaitSeconds(seconds, real: false);
    public static Wait RealSeconds(float seconds) => new WaitSeconds(seconds, real: true);

    /// <summary>After the cameras have drawn.</summary>
    public static Wait EndOfFrame { get; } = new WaitFor(Moment.EndOfFrame);

    /// <summary>After the next physics step; in a pause, once a frame.</summary>
    public static Wait PhysicsStep { get; } = new WaitFor(Moment.PhysicsStep);

    /// <summary>Until a condition, tested each frame, is true.</summary>
    public static Wait Until(Func<bool> condition) => new WaitUntil(condition);
    public static Wait While(Func<bool> condition) => new WaitUntil(() => !condition());

    /// <summary>Shows something that takes so many seconds, once a frame, by how far it has come: at last 1, also where it takes no time.</summary>
    public static IEnumerator Over(float seconds, Action<float> show)
    {
        for (float t = 0f; t < seconds;)
        {
            t = MathF.Min(t + Time.Delta, seconds);
            show(t / seconds);
            yield return null;
        }
        if (seconds <= 0f) show(1f);
    }

    internal virtual Moment Moment => Moment.Frame;

    /// <summary>The time at which this wait ends if it begins now; unused by waits that test a condition.</summary>
    internal virtual double Begin(Clock clock) => 0;
    internal abstract bool IsOver(Clock clock, double end);

    private sealed class WaitSeconds(float seconds, bool real) : Wait
    {
        internal override double Begin(Clock clock) => (real ? clock.RealNow : clock.FrameNow) + seconds;
        internal override bool IsOver(Clock clock, double end) => (real ? clock.RealNow : clock.FrameNow) >= end;
    }

    private sealed class WaitFor(Moment moment) : Wait
    {
        internal override Moment Moment => moment;
        internal override bool IsOver(Clock clock, double end) => true;
    }

    private sealed class WaitUntil(Func<bool> condition) : Wait
    {
        internal override bool IsOver(Clock clock, double end) => condition();
    }
}

/// <summary>An operation that takes several frames and can be waited for.</summary>
public interface IProgress
{
    bool IsDone { get; }
}

internal enum Moment { Frame, PhysicsStep, EndOfFrame }

/// <summary>A routine on its way: what <see cref="Component.Start"/> returns, also for one that has finished at once.</summary>
public sealed class Routine : IProgress
{
    private IEnumerator current;
    private Stack<IEnumerator>? outer; // iterators that wait for the current one
    private List<Routine>? followers; // routines that wait for this one
    private object? wait;
    private double end;
    private int waitsSinceFrame, waitsSincePass;
    private bool isInStep;

    private Routine(Component owner, IEnumerator body) => (Owner, current) = (owner, body);

    public bool IsRunning { get; private set; }
    public bool IsDone => !IsRunning;

    /// <summary>Asked each frame: while it is so, the routine stands still, and so does the time that it waits for.</summary>
    public Func<bool>? StandsStillWhile { private get; set; }
    internal Component Owner { get; }
    internal Moment Moment => wait is Wait w ? w.Moment : Moment.Frame;

    internal static Routine Start(Component owner, IEnumerator body)
    {
        var routine = new Routine(owner, body);
        if (owner == null || !owner.SceneObject.ActiveInHierarchy)
        {
            Log.Error($"A routine can't start on {(owner is null ? "nothing" : owner.Name)}, because it is not active", owner);
            return routine;
        }
        routine.IsRunning = true;
        World.Current.Routines.Add(routine);
        routine.Advance();
        return routine;
    }

    /// <summary>Ends it where it waits. Its finally blocks run, the innermost first.</summary>
    public void Stop()
    {
        if (!IsRunning) return;

        IsRunning = false;
        if (!isInStep) Unwind(); // one that stops itself unwinds when its step returns
    }

    /// <summary>Lets all that is under way put things right, from the inside out.</summary>
    private void Unwind()
    {
        wait = null;
        for (var at = current; at is not null; at = outer is { Count: > 0 } ? outer.Pop() : null)
            Guard.Run(Owner, at, static (_, steps) => (steps as IDisposable)?.Dispose());
    }

    /// <summary>Goes on if what it waits for has come.</summary>
    internal void Poll(Clock clock, int pass)
    {
        // One that began to wait just now, or for a frame in this very frame, has its turn later.
        if (waitsSincePass == pass || (waitsSinceFrame == clock.FrameCount && Moment == Moment.Frame)) return;

        try
        {
            if (StandsStillWhile?.Invoke() is true)
            {
                end += clock.Delta;
                return;
            }
            bool over = wait switch
            {
                Wait w => w.IsOver(clock, end),
                IProgress p => p.IsDone,
                _ => true,
            };
            if (!over) return;
        }
        catch (Exception fault)
        {
            Fail(fault);
            return;
        }
        Advance();
    }

    /// <summary>Runs to the next wait, or to the end.</summary>
    private void Advance()
    {
        wait = null;
        while (IsRunning)
        {
            bool more;
            try
            {
                isInStep = true;
                more = current.MoveNext();
            }
            catch (Exception fault)
            {
                Fail(fault);
                return;
            }
            finally
            {
                isInStep = false;
            }
            if (!IsRunning)
            {
                Unwind();
                return;
            }

            if (!more)
            {
                (current as IDisposable)?.Dispose();
                if (outer is not { Count: > 0 })
                {
                    Finish();
                    return;
                }
                current = outer.Pop();
                continue;
            }
            switch (current.Current)
            {
                case IProgress { IsDone: true }:
                    continue;
                case IEnumerator nested:
                    (outer ??= new()).Push(current);
                    current = nested;
                    continue;
                case var next:
                    Await(next);
                    return;
            }
        }
    }

    private void Await(object? next)
    {
        var world = World.Current;
        wait = next;
        waitsSinceFrame = world.Clock.FrameCount;
        waitsSincePass = world.Routines.Pass;
        if (next is Wait w) end = w.Begin(world.Clock);
        else if (next is Routine other) (other.followers ??= []).Add(this);
    }

    private void Finish()
    {
        IsRunning = false;
        if (followers is null) return;

        // They go on at once, or each routine inside another would cost a frame.
        foreach (var follower in followers)
            if (follower.IsRunning && ReferenceEquals(follower.wait, this)) follower.Advance();
    }

    private void Fail(Exception fault)
    {
        IsRunning = false;
        Log.Exception(fault, Owner);
        Unwind(); // the one that failed has ended; those that wait for it have not
    }
}

/// <summary>All routines under way.</summary>
internal sealed class RoutineList
{
    private const int MostRounds = 3; // one that always begins anew must not hold up the end

    private readonly List<Routine> routines = [];

    /// <summary>Number of the latest round through the list.</summary>
    public int Pass { get; private set; }

    public void Add(Routine routine)
    {
        routine.Owner.HasRoutines = true;
        routines.Add(routine);
    }

    public void Run(Moment moment)
    {
        var clock = World.Current.Clock;
        int count = routines.Count; // one that starts now has run its first part already
        Pass++;
        for (int i = 0; i < count; i++)
            if (routines[i].IsRunning && routines[i].Moment == moment) routines[i].Poll(clock, Pass);
        if (moment == Moment.EndOfFrame) routines.RemoveAll(static r => !r.IsRunning);
    }

    /// <summary>Where all ends there is nothing to put right.</summary>
    public void Forget() => routines.Clear();

    /// <summary>Also those that others start as they put things right.</summary>
    public void StopAll()
    {
        for (int round = 0, i = 0; round < MostRounds; round++)
            for (int count = routines.Count; i < count; i++) routines[i].Stop();
    }

    public void StopAllOf(Component owner)
    {
        if (!owner.HasRoutines) return;

        // What puts things right may start others.
        for (int i = 0, count = routines.Count; i < count; i++)
            if (ReferenceEquals(routines[i].Owner, owner)) routines[i].Stop();
    }

    /// <summary>Ends the routines of all objects that are no longer active, but for components that have yet to hear of it.</summary>
    public void StopInactive()
    {
        for (int i = 0, count = routines.Count; i < count; i++)
            if (routines[i].IsRunning && !routines[i].Owner.IsRunning && !routines[i].Owner.SceneObject.ActiveInHierarchy) routines[i].Stop();
    }
}
