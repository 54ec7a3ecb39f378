/*
 * Starts the game from the loading scene. On creation the controller logs the arguments and starts
 * a routine, which picks the tasks authored for the detected platform, initialises them and then
 * starts them. From there each task waits for its own prerequisites, so their order in the list
 * does not set the order in which they finish.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>Starts the game from its loading scene: runs the tasks of the platform, the last of which leads to the first place.</summary>
public class LoadController : Component
{
    public class PlatformLoadTaskList
    {
        public PlatformType Platform;
        public List<LoadTask> LoadTaskList = [];
    }

    [Authored] private List<PlatformLoadTaskList> AllLoadTaskLists = [];

    private List<LoadTask> selectedLoadTaskList;

    public IReadOnlyList<LoadTask> LoadTasks => selectedLoadTaskList ??= GetLoadTaskList();

    public T GetLoadTask<T>() where T : LoadTask => LoadTasks.OfType<T>().FirstOrDefault();

    protected override void OnCreated()
    {
        string words = string.Join(' ', System.Environment.GetCommandLineArgs().Skip(1));
        Log.Info(words.Length == 0 ? "No application execution arguments specified" : $"Application execution arguments: {words}");
        Start(WaitAndStartTasks());
    }

    private IEnumerator WaitAndStartTasks()
    {
        TimeManager.Init();
        yield return null;

        // Two passes, since a starting task reads the status of others: Init first puts each back
        // to WaitingToStart, so none mistakes an old Finished for a new one.
        foreach (var task in LoadTasks) task.Init(this);
        foreach (var task in LoadTasks) task.StartTask();
    }

    private List<LoadTask> GetLoadTaskList()
    {
        var platform = FenPlatformManager.CurrentPlatform;
        for (int i = 0; i < AllLoadTaskLists.Count; i++)
            if (AllLoadTaskLists[i] is null) Log.Error($"Task List at index {i} is null!", this);
        // Null entries never match, and the first list for the platform wins. Without a match the
        // empty result is cached too, so no task starts.
        if (AllLoadTaskLists.Find(list => list?.Platform == platform) is not { } chosen)
        {
            Log.Error($"LoadController could not find a task list associated with the detected platform: {platform}", this);
            return [];
        }
        if (chosen.LoadTaskList.Count == 0) Log.Error($"The LoadTask list is empty for the detected platform: {platform}", this);
        Log.Info($"Platform: {platform}");
        return chosen.LoadTaskList;
    }
}
