/*
 * Runs the current task on the board and keeps track of what is done. BeginTask generates the
 * task, listens to its subtasks and clears the recorded fractions. Reports go through
 * UpdateSubtaskCompletionPercentage, which notes the fraction and passes it to the display in
 * view. A full display completes its subtask, and that event returns to SubtaskCompleted, which
 * counts and raises OnAllSubtasksCompleted. Finished subtasks do not start a turn here; that is
 * asked for separately.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Shows the player's job: page by page, with what is done of it.</summary>
/// <remarks>Brains begin tasks, report what was done and turn the pages. Here: tasks and their progress. Turning stands beside it.</remarks>
public partial class TaskBoardController : Component
{
    private const float Pulse = 1.25f, PulseSeconds = 0.02f;

    // Set in the template.
    [Authored] private SceneObject screenGO;
    [Authored] private Text taskTitle;
    [Authored] private TaskProgressIndicatorManager progressIndicatorManager;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private SoundClip subtaskSuccessChime, taskCompleteChime, taskSkipClip, subtaskCounterProgressChime, pageAdvanceSound;

    // The player's stars, once the story is over.
    [Authored] private SceneObject noStarCountGO, starCountGO;
    [Authored] private Text starLabel;
    [Authored] private Transform starPivot;

    /// <summary>Where the player eats, the board stands otherwise.</summary>
    [Authored] private ClipPlayer boardAnim;
    [Authored] private TeleportZoneData foodZoneData;

    /// <summary>
    /// Keeps fractions for pages not in view as well, until BeginTask clears it.
    /// </summary>
    private readonly Dictionary<SubtaskData, float> recorded = [];
    private TaskData nextTask;
    private Vector3 startingPivotScale;

    public event Action<TaskData> OnAllSubtasksCompleted = delegate { };
    public event Action<TaskData> OnTaskCompleted = delegate { };

    /// <summary>With the page that is in view now.</summary>
    public event Action<TaskPageController> OnPageTurnComplete = delegate { };

    public TaskData CurrentTask { get; private set; }
    public int NumberOfCompleteSubtasks { get; private set; }
    private IReadOnlyList<PageData> Pages => CurrentTask == null ? [] : CurrentTask.SelectedPageDatas;

    // ---- life ----

    protected override void OnCreated()
    {
        SetTaskTitleText("");
        startingPivotScale = starPivot.LocalScale;
        PreparePages();
    }

    protected override void OnEnabled()
    {
        var job = VEROdiravManager.Instance;
        job.OnChangedProgressionMode += ShowStarsIfEndless;
        job.OnStarCountChanged += StarCountChanged;
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
        // Events were missed while the board was disabled, so zone and mode are read afresh.
        Pose(TeleportManager.Instance.CurrentZoneData);
        ShowStarsIfEndless(job.TaskProgressionMode);
    }

    protected override void OnDisabled()
    {
        // The manager may be destroyed before the board is disabled.
        if (VEROdiravManager.Instance.Alive is { } job)
        {
            job.OnChangedProgressionMode -= ShowStarsIfEndless;
            job.OnStarCountChanged -= StarCountChanged;
        }
        TeleportManager.Instance?.OnTeleport -= PlayerTeleported;
        TimeManager.CancelInvoke(AdvanceLoadingText);
    }

    public void SetScreenActive(bool active) => screenGO.SetActive(active);

    public void SetTaskTitleText(string text)
    {
        taskTitle.Value = text;
        taskTitle.SceneObject.SetActive(text.Length > 0);
    }

    private void PlayerTeleported(TeleportZone to, TeleportZone from) => Pose(to.TeleportZoneData);

    private void Pose(TeleportZoneData zone)
    {
        // Without the test for null, an unset food zone would equal a missing zone and give the
        // food pose.
        if (boardAnim != null) boardAnim.SetToNormalizedTimeAndSample(foodZoneData != null && zone == foodZoneData ? 1f : 0f);
    }

    private void ShowStarsIfEndless(VEROdiravManager.ProgressionMode mode)
    {
        bool isEndless = mode == VEROdiravManager.ProgressionMode.InfiniteTasks;
        starLabel.Value = Number(VEROdiravManager.Instance.StarCount); // those of the story came while it was hidden
        starCountGO.SetActive(isEndless);
        noStarCountGO.SetActive(!isEndless);
    }

    private void StarCountChanged(int count)
    {
        if (!starCountGO.ActiveInHierarchy) return;

        starLabel.Value = Number(count);
        starPivot.StopTweens();
        // A pulse cut short leaves the star enlarged, and the new one would return to that size
        // instead of the starting one.
        starPivot.LocalScale = startingPivotScale;
        starPivot.ScaleTo(startingPivotScale * Pulse, PulseSeconds).Repeat(2, pingPong: true);
    }

    private static string Number(int count) => count.ToString(CultureInfo.InvariantCulture);

    // ---- tasks ----

    public void SetNextTask(TaskData task) => nextTask = task;

    public void BeginNextTask()
    {
        var task = nextTask;
        // Cleared before BeginTask, so a task set during that call is kept. A second call without
        // a new task begins null, the state between tasks.
        nextTask = null;
        BeginTask(task);
    }

    /// <summary>Shows an empty page, behind which the first one waits.</summary>
    /// <param name="task">None between two tasks.</param>
    public void BeginTask(TaskData task)
    {
        // With the screen off, a null task is ignored and CurrentTask stays as it was.
        if (task == null && !screenGO.ActiveSelf) return;

        // Must come before CurrentTask changes and GenerateTask clears the page list, for it finds
        // the old subtasks through Pages.
        ForgetSubtasks();
        (CurrentTask, NumberOfCompleteSubtasks) = (task, 0);
        if (task != null) task.GenerateTask();
        VEROdiravManager.Instance.MarkTaskCurrent(task);
        recorded.Clear();
        ShowBetweenTasks(task);
        progressIndicatorManager.SetupIndicators(Pages);
        foreach (var page in Pages)
        {
            foreach (var subtask in page.SubtaskDatas)
            {
                // A subtask on two pages comes by twice and still gets one handler.
                subtask.OnSubtaskComplete -= SubtaskCompleted;
                subtask.OnSubtaskComplete += SubtaskCompleted;
            }
        }
        PutFirstPageAside();
    }

    private void ForgetSubtasks()
    {
        foreach (var page in Pages)
            foreach (var subtask in page.SubtaskDatas) subtask.OnSubtaskComplete -= SubtaskCompleted;
    }

    /// <summary>
    /// Subtasks are shared assets and can outlive the board; a handler left on them would call a
    /// destroyed one.
    /// </summary>
    protected override void OnDestroyed() => ForgetSubtasks();

    public void OverridePageWithPage(PageData pageToOverride, PageData newPage, TaskData taskData)
    {
        // A mismatch is only logged: the page is still exchanged in the current task, if it is
        // there.
        if (taskData != null && taskData != CurrentTask) Log.Info("<color=yellow>TaskDatas do not match!</color>");
        if (CurrentTask != null) CurrentTask.ReplacePage(pageToOverride, newPage);
    }

    // ---- progress ----

    /// <param name="fraction">1 completes the subtask as soon as its page is in view.</param>
    public void UpdateSubtaskCompletionPercentage(SubtaskData subtask, float fraction, bool muteProgress)
    {
        if (subtask == null || Pages.Count == 0) return;

        recorded[subtask] = fraction;
        if (CurrentPageController.GetSubtaskDisplayFromSubtaskGoalData(subtask) is not { } display) return;

        // Compared before the display changes, so a repeat or a drop makes no sound.
        if (display.CurrentCompletionPercent < fraction)
        {
            if (fraction >= 1f) Play(subtaskSuccessChime);
            else if (subtask.CounterSizeOverride > 1 && !muteProgress) Play(subtaskCounterProgressChime);
        }
        // At 1 the display completes the subtask, whose event comes back here through
        // SubtaskCompleted; by then the display stands at 1, so no second chime plays.
        display.UpdateCompletionPercentage(fraction, instant: false);
    }

    /// <summary>
    /// With a count of 5, an amount of 3 gives 0.6. A count of 0 reports 0, whatever the amount.
    /// </summary>
    public void UpdateSubtaskCompletionAmount(SubtaskData subtask, float amount, bool muteProgress) =>
        UpdateSubtaskCompletionPercentage(subtask, subtask is { CounterSizeOverride: > 0 } ? amount / subtask.CounterSizeOverride : 0f, muteProgress);

    public void AddAmountToSubtaskCompletionAmount(SubtaskData subtask, float amountToAdd, bool muteProgress)
    {
        // Goes back from fraction to amount: at 0.4 of 5, adding 1 gives 2 + 1 = 3, reported as
        // 0.6.
        if (subtask != null)
            UpdateSubtaskCompletionAmount(subtask, (GetCompletionPercentageForSubtask(subtask) * subtask.CounterSizeOverride) + amountToAdd, muteProgress);
    }

    /// <summary>
    /// The flag goes first, because a subtask completed by other means may have no full fraction
    /// recorded.
    /// </summary>
    public float GetCompletionPercentageForSubtask(SubtaskData subtask) =>
        subtask == null ? 0f : subtask.IsComplete ? 1f : recorded.GetValueOrDefault(subtask);

    /// <summary>One that stands on two pages counts once; -1 without a task.</summary>
    public int GetNumberOfSubtasks() => CurrentTask == null ? -1 : Pages.SelectMany(static p => p.SubtaskDatas).Distinct().Count();

    private void SubtaskCompleted(SubtaskData subtask)
    {
        if (CurrentTask == null) return;

        UpdateSubtaskCompletionPercentage(subtask, 1f, muteProgress: false);
        int all = GetNumberOfSubtasks(), before = NumberOfCompleteSubtasks;
        // Counted anew rather than raised by one, so a subtask that is reopened and completed
        // twice counts once.
        NumberOfCompleteSubtasks = Pages.SelectMany(static p => p.SubtaskDatas).Distinct().Count(static s => s.IsComplete);
        // Raised on the step up to the full count: of 3, going from 2 to 3 does it, 3 to 3 does
        // not.
        if (before < all && NumberOfCompleteSubtasks == all) OnAllSubtasksCompleted(CurrentTask);
    }

    private void Play(SoundClip sound)
    {
        if (sound != null) audioSourceHelper.Play(sound);
    }
}
