/*
 * Tracks how far one waiting party's group of causes has come. BrainManager completes a cause's
 * status when a matching event arrives; that status tells its group, which updates its count,
 * checks its logic and raises its events. The group's progress lives here and not in
 * BrainCauseGroup, so several can wait for the same group independently.
 */
namespace QuillfenVR.Brain;

/// <summary>A cause that somebody waits for.</summary>
public class BrainCauseStatusController(BrainCause cause, BrainCauseGroupStatusController group)
{
    public BrainCause Cause { get; } = cause;
    public bool IsCompleted { get; private set; }

    public void Complete()
    {
        if (IsCompleted) return;

        // Set before the group is told, because the group reads it in its check and may reset it
        // at once.
        IsCompleted = true;
        group.CauseCompleted(this);
    }

    public void Reset() => IsCompleted = false;
}

/// <summary>A group of causes that somebody waits for, and how far it has come.</summary>
public class BrainCauseGroupStatusController
{
    private readonly BrainCauseStatusController[] causes;
    private int countCompleted;

    public BrainCauseGroupStatusController(BrainCauseGroup group)
    {
        CauseGroup = group;
        // The causes are fixed here; one added to the group later is not watched.
        causes = [.. group.Causes.Select(c => new BrainCauseStatusController(c, this))];
    }

    public event Action<BrainCauseGroupStatusController> OnCauseGroupCompleted;

    /// <summary>Something has been undone, so that the group no longer holds.</summary>
    public event Action<BrainCauseGroupStatusController> OnCauseGroupUncompleted;
    public event Action<BrainCauseGroupStatusController, int> OnCauseGroupCountChanged;

    public BrainCauseGroup CauseGroup { get; }
    public bool IsComplete { get; private set; }
    public IReadOnlyList<BrainCauseStatusController> CauseStatusControllerList => causes;

    internal void CauseCompleted(BrainCauseStatusController cause)
    {
        if (CauseGroup.LogicType == BrainCauseGroup.LogicTypes.ExecuteAfterNumberComplete)
        {
            // With 2 required, two positive causes complete the group; a negative one then brings
            // the count to 1 and uncompletes it, unless it was reset on completion. The count may
            // fall below zero.
            countCompleted += cause.Cause.IsPositive ? 1 : -1;
            // Without this reset, the cause counts once until the whole group is reset.
            if (cause.Cause.AllowRepeatedContribution) cause.Reset();
            OnCauseGroupCountChanged?.Invoke(this, countCompleted);
        }
        if (CheckIfCauseGroupLogicCompleted()) Complete();
        else if (IsComplete)
        {
            IsComplete = false;
            OnCauseGroupUncompleted?.Invoke(this);
        }
    }

    public bool CheckIfCauseGroupLogicCompleted() => CauseGroup.LogicType switch
    {
        BrainCauseGroup.LogicTypes.ExecuteOnAllComplete => Array.TrueForAll(causes, static c => c.IsCompleted),
        BrainCauseGroup.LogicTypes.ExecuteOnAnyComplete => Array.Exists(causes, static c => c.IsCompleted),
        _ => countCompleted >= CauseGroup.NumberRequiredToComplete,
    };

    private void Complete()
    {
        if (IsComplete) return;

        IsComplete = true;
        OnCauseGroupCompleted?.Invoke(this);
        if (!CauseGroup.ResetOnComplete) return;

        // This comes after the listeners, who still see the group as complete, and wipes whatever
        // was counted while they ran. The return to 0 raises no OnCauseGroupCountChanged.
        foreach (var cause in causes) cause.Reset();
        countCompleted = 0;
        IsComplete = false;
    }
}
