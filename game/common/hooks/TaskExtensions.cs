using System.Collections;
using System.Runtime.ExceptionServices;

public static class TaskExtensions
{
    /// <summary>Lets a routine wait for work on other threads, and fail as it failed.</summary>
    public static IEnumerator WaitForComplete(this Task task)
    {
        while (!task.IsCompleted) yield return null;

        if (task.Exception is { } fault) ExceptionDispatchInfo.Throw(fault);
    }
}
