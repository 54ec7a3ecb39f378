/// <summary>A task by its name: loaded only while the player is at work.</summary>
public class TaskDataReference : IEquatable<TaskDataReference>
{
    /// <summary>Name and title of the task, for lists while the task itself isn't loaded.</summary>
    [Authored] private string _taskDataResourcesHandle = "", _header = "";

    /// <summary>
    /// Null until Load succeeds, and again after Unload. Data throws in that state, so lists have
    /// to go by Header and ResourcesHandle.
    /// </summary>
    private TaskData _loadedTaskData;

    public string Header => _header;
    public string ResourcesHandle => _taskDataResourcesHandle;
    public TaskData Data =>
        _loadedTaskData is not null ? _loadedTaskData : throw new InvalidOperationException("Attempting to access TaskData without first loading it!");

    /// <summary>
    /// Failures are logged and not thrown. They leave _loadedTaskData as it was, so the caller
    /// learns of a first failed load only when Data throws.
    /// </summary>
    public void Load()
    {
        if (_taskDataResourcesHandle.Length == 0)
        {
            Log.Error("TaskData resources handle is invalid!");
            return;
        }
        try
        {
            if (Assets.Load<TaskData>(_taskDataResourcesHandle).Alive is { } task) _loadedTaskData = task;
            else Log.Error($"Failed to determine resources path for TaskData. Handle: {_taskDataResourcesHandle}");
        }
        catch (Exception fault)
        {
            Log.Error($"Failed to load TaskData from Resources! Handle: {_taskDataResourcesHandle}; Exception: {fault}");
        }
    }

    public void Unload() => _loadedTaskData = null;

    /// <summary>
    /// Only the handle counts, not the header or whether the task is loaded. A loaded and an
    /// unloaded reference to the same task are therefore equal, and Load and Unload don't disturb a
    /// dictionary key.
    /// </summary>
    public bool Equals(TaskDataReference other) => other is not null && other._taskDataResourcesHandle == _taskDataResourcesHandle;
    public override bool Equals(object other) => other is TaskDataReference reference && Equals(reference);
    public override int GetHashCode() => _taskDataResourcesHandle.GetHashCode(StringComparison.Ordinal);
    /// <summary>
    /// Tests with "is null" because a == here would call this operator again without end.
    /// </summary>
    public static bool operator ==(TaskDataReference a, TaskDataReference b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(TaskDataReference a, TaskDataReference b) => !(a == b);
}
