using System.Collections;

namespace QuillfenVR;

/// <summary>One step of the start. It begins when the steps that it needs are done, and ends when it says so.</summary>
public abstract class LoadTask : Asset
{
    public enum LoadTaskStatus { WaitingToStart, InProgress, Finished }

    [Authored] private LoadTask[] requiredCompletedTasks = [];

    private LoadTaskStatus status;

    public event Action<LoadTaskStatus> OnStatusChange;

    public LoadTaskStatus Status
    {
        get => status;
        set
        {
            status = value;
            OnStatusChange?.Invoke(value);
        }
    }

    /// <summary>Runs the task's timed routines.</summary>
    protected LoadController LoadController { get; private set; }

    public virtual void Init(LoadController controller)
    {
        LoadController = controller;
        Status = LoadTaskStatus.WaitingToStart;
    }

    /// <summary>Begins now, or in the first frame in which it can.</summary>
    public void StartTask() => LoadController.Start(WaitAndDoTask());

    public virtual bool CanStart() => true;

    /// <summary>What it needs is done, and nothing of its own holds it back.</summary>
    public bool CanStartCheck() => Array.TrueForAll(requiredCompletedTasks, static task => task.Status == LoadTaskStatus.Finished) && CanStart();
    public abstract void DoTask();

    /// <summary>Every task must call it sooner or later: others may wait for it.</summary>
    public void FinishTask() => Status = LoadTaskStatus.Finished;

    private IEnumerator WaitAndDoTask()
    {
        while (!CanStartCheck()) yield return null;

        Status = LoadTaskStatus.InProgress;
        bool hasBegun = false;
        try
        {
            DoTask();
            hasBegun = true;
        }
        finally
        {
            if (!hasBegun) FinishTask(); // it failed; the game starts without what it had to do
        }
    }
}
