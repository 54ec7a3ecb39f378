/// <summary>The tasks of a screenplay by the names that its writers gave them.</summary>
public class InfiniteScreenplayData : Asset
{
    public class TaskDataToScriptTask
    {
        [Authored] public string taskName = "";
        [Authored] public TaskData data;
    }

    /// <summary>The sheet from which it was made.</summary>
    [Authored] private string sheetFolderID, spreadsheetID;
    [Authored] private List<TaskDataToScriptTask> taskList = [];

    /// <summary>Null for a name that isn't there.</summary>
    public TaskData GetTaskData(string taskName) => taskList.Find(t => t.taskName == taskName)?.data;
}
