/*
 * Keeps the record of finished story tasks, chooses the task to run next and tells listeners about
 * changes. UpdateNextTaskToRun makes the choice: it walks through taskOrder, and at its end
 * changes the mode and goes on with shuffledTasks. MarkStoryTaskComplete adds to
 * storyTasksCompleted, from which RefreshCurrentTaskIndex works out where the story stands.
 * Arriving and Leaving load and unload the task data with the scene group, and Leaving also ends
 * the DLC mode.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Knows how far the player has come at work: through a story of tasks first, and then through an endless stream of them.</summary>
/// <remarks>It never goes on by itself: brains drive it. Ranks stand beside it.</remarks>
public partial class VEROdiravManager : SingletonPropertyItem<VEROdiravManager>
{
    public enum ProgressionMode { StoryTasks, InfiniteTasks }

    /// <summary>Rated tasks until the next promotion, and until the player is hired for good.</summary>
    public const int TaskCountUntilPlacard = 5, TaskCountUntilInfiniteHiringFakeout = 20;
    public const int JustGettingSTARtedStarCount = 50;

    // Set in the template.
    [Authored] private TaskDataReference[] taskOrder = [], endlessTasks = [];

    /// <summary>The endless pool is shuffled after so many tasks; 0 goes through all of it first.</summary>
    [Authored] private int maxTasksBeforeShuffle;

    [SaveAndLoad] private int currentTaskIndex, storyCompletionPercent, starCount, tasksUntilRankup, tasksUntilHired;

    private readonly List<string> storyTasksCompleted = [];
    /// <summary>
    /// Holds the loaded names only until DeserializationCompleted moves them to the list.
    /// </summary>
    private string[] storyTasksCompletedToLoad;
    private TaskDataReference[] shuffledTasks = [];

    public event Action<TaskData> OnTaskCompleted = delegate { };
    public event Action<int> OnStarCountChanged = delegate { };
    public event Action<bool> OnChangedDLCMode = delegate { };
    public event Action<ProgressionMode> OnChangedProgressionMode = delegate { };

    public TaskDataReference[] TaskOrder => taskOrder;

    /// <summary>The names of the tasks in the order in which they were done.</summary>
    [SaveAndLoad]
    public string[] StoryTasksCompleted
    {
        // A copy, so a caller can't change the list through it.
        get => [.. storyTasksCompleted];
        set => storyTasksCompletedToLoad = value;
    }

    /// <summary>The first story task that is not done; -1 when all are.</summary>
    public int CurrentTaskIndex => currentTaskIndex;
    public int StarCount => starCount;
    public int TasksUntilRankup => tasksUntilRankup;
    public int TasksUntilHired => tasksUntilHired;
    public bool InDLCMode { get; private set; }
    /// <summary>
    /// Not saved, and neither is the next task: a new manager begins with StoryTasks and no task
    /// until it is told otherwise.
    /// </summary>
    public ProgressionMode TaskProgressionMode { get; private set; }
    public TaskDataReference NextTaskToRun { get; private set; }

    /// <summary>The guest has a job: for all that is otherwise then.</summary>
    public static bool IsAtWork => Instance is { InDLCMode: true };

    // ---- life ----

    protected override void FlexibleAwake() => Reshuffle();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += Leaving;
        MultiSceneController.Instance.OnSceneGroupTransitionResourceCleanupComplete += Arriving;
    }

    protected override void OnDisabled()
    {
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= Leaving;
        MultiSceneController.Instance?.OnSceneGroupTransitionResourceCleanupComplete -= Arriving;
        base.OnDisabled();
    }

    public override void DeserializationCompleted()
    {
        storyTasksCompleted.Clear();
        // A save without names gives an empty list. The list is filled first because the index and
        // the percentage below are worked out from it.
        storyTasksCompleted.AddRange(storyTasksCompletedToLoad ?? []);
        storyTasksCompletedToLoad = null;
        RefreshCurrentTaskIndex();
        storyCompletionPercent = GetStoryCompletionPercent();
        if (starCount > 0)
        {
            CheckStarCountAchievement();
            OnStarCountChanged(starCount);
        }
        StateChanged();
    }

    private void Leaving(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        // Without a group to leave, from is null and nothing is unloaded.
        if (from?.Name != Scenes.VERODIRAV) return;

        UnloadTaskData();
        SetDLCMode(false);
    }

    private void Arriving(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        if (to.Name == Scenes.VERODIRAV) LoadTaskData();
    }

    public void LoadTaskData()
    {
        foreach (var task in taskOrder.Concat(endlessTasks)) task.Load();
        if (Portraits is { } portraits) portraits.LoadDLCResources();
    }

    public void UnloadTaskData()
    {
        foreach (var task in taskOrder.Concat(endlessTasks)) task.Unload();
        if (Portraits is { } portraits) portraits.UnloadDLCResources();
    }

    private static BotCaptionIconsImplementation Portraits =>
        CaptionManager.Instance?.CaptionIconImplementation as BotCaptionIconsImplementation;

    // ---- modes ----

    /// <summary>At work, or on holiday.</summary>
    public void SetDLCMode(bool value)
    {
        // Listeners and captions hear only of real changes, so Leaving can call this whatever the
        // mode is.
        if (value == InDLCMode) return;

        InDLCMode = value;
        OnChangedDLCMode(value);
        CaptionManager.Instance?.SetGameMode(value);
    }

    /// <param name="task">None lets the next choice decide.</param>
    public void SetStartingTaskFlow(ProgressionMode mode, TaskDataReference task)
    {
        // Forced, so listeners are told even if the mode stays the same. The event comes before
        // the new task is set: a listener still sees the old one.
        ChangeTaskProgressionMode(mode, force: true);
        NextTaskToRun = task;
    }

    public void ChangeTaskProgressionMode(ProgressionMode mode, bool force)
    {
        if (mode == TaskProgressionMode && !force) return;

        TaskProgressionMode = mode;
        OnChangedProgressionMode(mode);
    }

    // ---- what comes next ----

    /// <param name="validateTaskComplete">A task that isn't finished stays next.</param>
    public void UpdateNextTaskToRun(bool validateTaskComplete)
    {
        // With no task chosen yet there is nothing to hold on to, and the choice goes ahead.
        if (validateTaskComplete && NextTaskToRun is { } current && !current.Data.AllSelectedObjectiveDatasComplete) return;

        while (true)
        {
            bool isEndless = TaskProgressionMode == ProgressionMode.InfiniteTasks;
            var tasks = isEndless ? shuffledTasks : taskOrder;
            // Without this the search after a reshuffle would find nothing and give -1 as a place.
            // It is asked again in each round, so it also covers the round after the story has
            // ended.
            if (isEndless && !Array.Exists(tasks, CanRun))
            {
                NextTaskToRun = null;
                return;
            }
            // An index of -1 means the story is done; starting at the end leads straight to the
            // change of mode below.
            int first = isEndless ? 0 : currentTaskIndex < 0 ? tasks.Length : currentTaskIndex; // who comes back goes on with the story
            // Goes on behind the present task: with that one at place 1, the search starts at 2. A
            // task that isn't in this array gives -1 + 1, so the search starts at 0.
            int place = NextTaskToRun is null ? first : Array.IndexOf(tasks, NextTaskToRun) + 1;
            while (place < tasks.Length && !CanRun(tasks[place])) place++;
            if (!isEndless && place == tasks.Length)
            {
                ChangeTaskProgressionMode(ProgressionMode.InfiniteTasks, force: false);
                // Cleared so that the next round starts at the front of the endless tasks.
                NextTaskToRun = null;
                Log.Info("Changed to infinite mode");
                continue;
            }
            // With a maximum of 3, places 0 to 2 are used and place 3 brings a new shuffle, even
            // if the pool is longer.
            if (isEndless && (place == tasks.Length || (maxTasksBeforeShuffle > 0 && place >= maxTasksBeforeShuffle)))
            {
                Reshuffle();
                // Always finds one, since the check above saw a task that can run and shuffling
                // changes only the order.
                place = Array.FindIndex(shuffledTasks, CanRun);
            }
            var candidate = (isEndless ? shuffledTasks : taskOrder)[place];
            if (candidate.Data.ChanceToRun < SharedRandom.Value) continue;

            NextTaskToRun = candidate;
            RefreshCurrentTaskIndex();
            return;
        }
    }

    /// <summary>A task without any chance is passed over.</summary>
    private static bool CanRun(TaskDataReference task) => task.Data.ChanceToRun > 0f;

    public void SkipToInfiniteMode()
    {
        ChangeTaskProgressionMode(ProgressionMode.InfiniteTasks, force: false);
        Reshuffle();
        // Null if there are no endless tasks at all.
        NextTaskToRun = shuffledTasks.FirstOrDefault();
        RefreshCurrentTaskIndex();
    }

    private void Reshuffle()
    {
        // Shuffles a copy, so the authored order stays as it is.
        shuffledTasks = [.. endlessTasks];
        MathUtils.Shuffle(shuffledTasks);
    }

    public void MarkTaskCurrent(TaskData task) => RefreshCurrentTaskIndex();

    public void RefreshCurrentTaskIndex()
    {
        // Compares handles with the names that MarkStoryTaskComplete stored, so a task's
        // ResourcesHandle has to equal its Name. Finishing a later task first doesn't move the
        // index past an earlier one that is still open.
        int index = Array.FindIndex(taskOrder, t => !storyTasksCompleted.Contains(t.ResourcesHandle));
        if (index == currentTaskIndex) return;

        currentTaskIndex = index;
        StateChanged();
    }

    // ---- the story ----

    public bool IsStoryTaskComplete(TaskData task) => storyTasksCompleted.Contains(task.Name);

    public void MarkStoryTaskComplete(TaskData task)
    {
        // Keeps each name in the list once; a second entry would raise the percentage and send the
        // events again.
        if (IsStoryTaskComplete(task)) return;

        storyTasksCompleted.Add(task.Name);
        storyCompletionPercent = GetStoryCompletionPercent();
        if (storyCompletionPercent == 100) AnalyticsManager.CustomEvent("DLC_Story_Completed", "DLC_Story_Completed");
        // Raised after the list and the percentage are updated, so a listener that asks for either
        // gets the new state.
        OnTaskCompleted(task);
        StateChanged();
    }

    /// <summary>
    /// Rounds up: 1 of 7 tasks is 14.3 and gives 15. Without story tasks it is 0, which also avoids
    /// dividing by zero.
    /// </summary>
    public int GetStoryCompletionPercent() => taskOrder.Length == 0 ? 0 : (int)MathF.Ceiling((float)storyTasksCompleted.Count / taskOrder.Length * 100f);
}
