using System.Collections;

/// <summary>Runs one timed routine for each state of a component, the host; the routines themselves move it on.</summary>
/// <remarks>
/// Register the states when the host is created, <see cref="Run"/> when it is enabled, <see cref="Stop"/> when it is disabled.
/// A state that was running begins anew only after a change, even one to itself.
/// </remarks>
public class SimpleStateMachine<TState> where TState : struct, Enum
{
    public delegate void StateChangedEventHandler(SimpleStateMachine<TState> stateMachine, TState newState);

    private readonly Component host;
    private readonly Dictionary<TState, Func<IEnumerator>> stateFuncsByState = [];

    private bool isRunning, isStateChangePending = true;
    private Routine currStateCoroutine;
    private bool alreadyAssignedStateCoroutine;

    public SimpleStateMachine(Component host, TState initialState = default) => (this.host, CurrentState) = (host, initialState);

    /// <summary>Raised after each entry into a state, also into the one it was in.</summary>
    public event StateChangedEventHandler OnStateChanged = delegate { };

    public TState CurrentState { get; private set; }
    public bool IsRunning => isRunning && host && host.IsActive;

    public Func<IEnumerator> this[TState state]
    {
        get => stateFuncsByState.GetValueOrDefault(state);
        set => stateFuncsByState[state] = value;
    }

    /// <summary>Names the routine of a state, for its next entry.</summary>
    public void RegisterState(TState state, Func<IEnumerator> stateFunc) => this[state] = stateFunc;

    public void Run()
    {
        if (isRunning) return;

        StopCurrentRoutine();
        isRunning = true;
        if (isStateChangePending) EnterState();
    }

    public void Stop()
    {
        if (!isRunning) return;

        StopCurrentRoutine();
        isRunning = false;
    }

    /// <summary>Enters a state at once, or at the next <see cref="Run"/> if the machine stands still.</summary>
    public void ChangeState(TState state)
    {
        StopCurrentRoutine();
        CurrentState = state;
        if (IsRunning) EnterState();
        else isStateChangePending = true;
    }

    private void EnterState()
    {
        isStateChangePending = false;
        if (this[CurrentState] is { } stateFunc)
        {
            alreadyAssignedStateCoroutine = false;
            var routine = host.Start(stateFunc());

            // Its first step may have changed the state already; then the newer routine is the one to keep.
            if (!alreadyAssignedStateCoroutine) currStateCoroutine = routine;
            alreadyAssignedStateCoroutine = true;
        }
        OnStateChanged(this, CurrentState);
    }

    private void StopCurrentRoutine()
    {
        host.Stop(currStateCoroutine);
        currStateCoroutine = null;
    }
}
