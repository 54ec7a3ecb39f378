namespace QuillfenVR;

/// <summary>Calls back after a delay, on the game clock or in real time. Both clocks stand still in a pause.</summary>
/// <remarks>A callback whose owner has been destroyed meanwhile is left out.</remarks>
public static class TimeManager
{
    private const int INIT_POOL_SIZE = 200;

    public delegate void DelegateTimeComplete();
    public delegate void DelegateTimeComplete_Int(int value);
    public delegate void DelegateTimeComplete_SystemObject(object value);

    private static readonly PerWorld<State> Current = new(() => new());

    public static bool Initialized => Current.Value.Initialized;

    /// <summary>Real seconds that the last tick covered; 0 in a pause.</summary>
    public static float RealDeltaTime => Current.Value.RealDeltaTime;

    /// <summary>Number of pending calls, less one.</summary>
    public static int TestingNextPoolIndex => Current.Value.Game.Count + Current.Value.Real.Count - 1;

    /// <summary>Starts both clocks without any calls. Only the first time does anything.</summary>
    public static void Init()
    {
        if (Initialized) return;

        Clear();
        Current.Value.Initialized = true;
    }

    /// <summary>Sets both clocks to zero and forgets all pending calls.</summary>
    public static void Clear()
    {
        Current.Value.RealDeltaTime = 0f;
        Current.Value.Game.Clear();
        Current.Value.Real.Clear();
    }

    /// <summary>Moves the clocks on by a frame and makes the calls that are due.</summary>
    public static void ManualUpdate()
    {
        var state = Current.Value;
        bool isPaused = Time.Scale <= 0f;
        state.RealDeltaTime = isPaused ? 0f : Time.RealDelta;
        state.Real.Elapsed += state.RealDeltaTime;
        if (!isPaused)
        {
            state.Game.Elapsed += Time.Delta;
            state.Game.RunDue();
        }
        state.Real.RunDue();
    }

    /// <summary>Calls back after so many seconds of game time; for 0 or less before this returns.</summary>
    public static void Invoke(DelegateTimeComplete callback, float delay) => Current.Value.Game.Add(new(callback), delay);

    public static void Invoke(DelegateTimeComplete_Int callback, int value, float delay) =>
        Current.Value.Game.Add(new(callback, number: value), delay);

    public static void Invoke(DelegateTimeComplete_SystemObject callback, object value, float delay) =>
        Current.Value.Game.Add(new(callback, thing: value), delay);

    /// <summary>Calls back after so many real seconds, not counting pauses; for 0 or less before this returns.</summary>
    public static void InvokeRealtime(DelegateTimeComplete callback, float delay) => Current.Value.Real.Add(new(callback), delay);

    public static void CancelInvoke(DelegateTimeComplete callback) => Current.Value.Game.Cancel(new(callback));
    public static void CancelInvoke(DelegateTimeComplete_Int callback, int value) => Current.Value.Game.Cancel(new(callback, number: value));

    public static void CancelInvoke(DelegateTimeComplete_SystemObject callback, object value) =>
        Current.Value.Game.Cancel(new(callback, thing: value));

    public static void CancelInvokeRealtime(DelegateTimeComplete callback) => Current.Value.Real.Cancel(new(callback));

    /// <summary>Forgets the calls whose owners were destroyed, as after a change of scenes.</summary>
    public static void CleanupNullEntries()
    {
        Current.Value.Game.CleanUp();
        Current.Value.Real.CleanUp();
    }

    private sealed class State
    {
        public readonly Schedule Game = new(), Real = new();
        public float RealDeltaTime;
        public bool Initialized;
    }

    /// <summary>A clock and the calls that wait for it, the next one first.</summary>
    private sealed class Schedule
    {
        private readonly List<(double Due, Call Call)> pending = new(INIT_POOL_SIZE);

        public double Elapsed { get; set; }
        public int Count => pending.Count;

        public void Add(Call call, float delay)
        {
            if (delay > 0f) Insert(Elapsed + delay, call);
            else call.Run();
        }

        public void RunDue()
        {
            while (pending.Count > 0 && pending[0].Due < Elapsed)
            {
                var call = pending[0].Call;
                pending.RemoveAt(0); // first, since the call may schedule or cancel others
                call.RunGuarded();
            }
        }

        public void Cancel(Call call)
        {
            for (int i = pending.Count - 1; i >= 0; i--)
                if (pending[i].Call.IsTheSame(call)) pending.RemoveAt(i);
        }

        public void CleanUp() => pending.RemoveAll(static p => !p.Call.DoesDelegateExist);

        public void Clear()
        {
            Elapsed = 0;
            pending.Clear();
        }

        /// <summary>Behind those that are due at the same time.</summary>
        private void Insert(double due, Call call)
        {
            int at = pending.Count;
            while (at > 0 && pending[at - 1].Due > due) at--;
            pending.Insert(at, (due, call));
        }
    }

    /// <summary>A callback and its argument, if it takes one.</summary>
    private readonly struct Call(Delegate callback, int number = 0, object thing = null)
    {
        private readonly Delegate callback = callback;
        private readonly int number = number;
        private readonly object thing = thing;

        /// <summary>Whether its owner, if it has one, still lives.</summary>
        public bool DoesDelegateExist => callback is not null && (callback.Target is null || EngineObject.IsAlive(callback.Target));

        public bool IsTheSame(Call other) => callback == other.callback && number == other.number && ReferenceEquals(thing, other.thing);

        /// <summary>A fault in it holds up no other call.</summary>
        public void RunGuarded()
        {
            try
            {
                Run();
            }
            catch (Exception fault)
            {
                Log.Exception(fault, callback.Target);
            }
        }

        public void Run()
        {
            if (!DoesDelegateExist) return;

            switch (callback)
            {
                case DelegateTimeComplete call: call(); break;
                case DelegateTimeComplete_Int call: call(number); break;
                case DelegateTimeComplete_SystemObject call: call(thing); break;
            }
        }
    }
}
