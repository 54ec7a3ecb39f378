using System.Collections;

/// <summary>Is always in one of several modes, and takes its time to change. Of all that is asked for meanwhile, only the last counts.</summary>
public class ModeContainer : Component
{
    protected const int None = -1;

    /// <summary>Asked for at first, and again whenever somebody comes back.</summary>
    [Authored] private int initialModeIndex = None;

    private int requestedModeIndex;
    private bool modeChangeRequested, hasStartRun;

    /// <summary>-1 is none.</summary>
    public int ModeIndex { get; private set; } = None;
    public bool IsChangingMode { get; private set; }

    /// <summary>A change that sets it leaves everything as it was.</summary>
    protected bool ModeChangeFailed { get; set; }

    protected override void OnEnabled()
    {
        if (hasStartRun) RequestModeChange(initialModeIndex);
    }

    protected override void OnStarted()
    {
        if (initialModeIndex == None) return;

        hasStartRun = true;
        RequestModeChange(initialModeIndex);
    }

    public void RequestModeChange(int mode) => (requestedModeIndex, modeChangeRequested) = (mode, true);

    protected override void OnFrame()
    {
        if (!modeChangeRequested || IsChangingMode) return;

        modeChangeRequested = false;
        if (requestedModeIndex != ModeIndex) Start(InternalChangeModeAsync(requestedModeIndex));
    }

    private IEnumerator InternalChangeModeAsync(int mode)
    {
        (IsChangingMode, ModeChangeFailed) = (true, false);
        try
        {
            yield return ChangeModeAsync(mode);
        }
        finally
        {
            if (!ModeChangeFailed) ModeIndex = mode;
            IsChangingMode = false;
        }
    }

    /// <summary>When its place falls asleep, it ends as if it had been completed.</summary>
    protected virtual IEnumerator ChangeModeAsync(int newMode)
    {
        yield return Wait.Seconds(0.5f);
    }
}
