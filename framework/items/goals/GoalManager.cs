/*
 * Holds a GoalGraph of all goal assets, completes goals in it, announces them and saves the
 * result. On waking and after loading, Restore builds a fresh graph and replays the completed
 * goals through it; CompleteGoal does this for a single goal during play. Both hand the newly
 * completed goals to Announce, then report one change for the whole batch. Questions read the
 * current graph, while those about another saved game build their own. FlexibleAwake makes the
 * first graph, so it must run before goals are completed or asked about.
 */
using System.Globalization;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Whether a goal is complete, as saved.</summary>
[SaveAndLoadSupportedClass]
public class SerializableGoalState
{
    /// <summary>
    /// The asset's name, by which the graph finds the goal again. After an asset is renamed, older
    /// entries no longer match and are skipped with a warning.
    /// </summary>
    [SaveAndLoad] public string GoalName;
    [SaveAndLoad] public bool IsComplete;

    public override string ToString() => $"{GoalName}: {IsComplete}";
}

/// <summary>Knows how far the player has come, and saves it.</summary>
public class GoalManager : SingletonPropertyItem<GoalManager>
{
    private const string GoalFolder = "Goals";

    // Set in the template.
    [Authored] private GoalData autoCompleteGoal;
    [Authored] private GoalData gameProgressGoal;
    [Authored] private GoalData startedMainGameGoal;
    [Authored] private GoalData startedDLCGoal;

    private GoalData[] goals = [];
    /// <summary>
    /// Replaced as a whole by each Restore, so a GoalState must not be kept across a load.
    /// </summary>
    private GoalGraph graph;
    private SerializableGoalState[] goalStatesToLoadAfterDeserialization;

    /// <summary>Any number of goals became complete, or a game was loaded.</summary>
    public event Action OnStateChanged;
    /// <summary>
    /// Raised once for each goal of a batch, before OnStateChanged, and also for goals restored
    /// from a save.
    /// </summary>
    public event Action<GoalData> OnGoalCompleted;

    /// <summary>Only goals without subgoals: the others follow from them.</summary>
    [SaveAndLoad]
    private SerializableGoalState[] GoalStates
    {
        get => [.. goals.Where(static g => g.Subgoals.Length == 0).Select(g => new SerializableGoalState { GoalName = g.Name, IsComplete = graph.Find(g).IsComplete })];
        // Only sets the loaded states aside; DeserializationCompleted applies them.
        set => goalStatesToLoadAfterDeserialization = value;
    }

    protected override void FlexibleAwake()
    {
        goals = Assets.LoadAll<GoalData>(GoalFolder);
        // With nothing saved, only the automatic goal and what follows from it start out complete.
        Restore([]);
    }

    public override void DeserializationCompleted()
    {
        Log.Info("Setup From Loaded Goals");
        // A save without goal states counts as an empty one.
        Restore(goalStatesToLoadAfterDeserialization ?? []);
        // Cleared so that a later load without goal states doesn't apply these again.
        goalStatesToLoadAfterDeserialization = null;
    }

    private void Restore(SerializableGoalState[] saved)
    {
        // The new graph drops all earlier progress: loading replaces it and doesn't merge.
        graph = new(goals);
        // A state already completed through an earlier one gives an empty list, so nothing is
        // announced twice within one restore. Parents need no entry: with three subgoals saved as
        // complete, the third one completes the parent too.
        foreach (var state in FindCompleted(graph, saved)) Announce(GoalGraph.Complete(state));
        ReportChange();
    }

    /// <summary>
    /// The parameter hides the field of the same name, which lets GraphOf fill a separate graph
    /// without touching the running game's.
    /// </summary>
    private IEnumerable<GoalState> FindCompleted(GoalGraph graph, SerializableGoalState[] saved)
    {
        if (autoCompleteGoal != null && graph.Find(autoCompleteGoal) is { } automatic) yield return automatic;

        foreach (var entry in saved)
        {
            if (graph.Find(entry.GoalName) is not { } state)
                Log.Warning($"Goal '{entry.GoalName}' was in the save file, but that goal could not be found. The save state you loaded is out of date.");
            else if (entry.IsComplete) yield return state;
        }
    }

    private void ReportChange()
    {
        StateChanged();
        OnStateChanged?.Invoke();
    }

    private void Announce(List<GoalData> completed)
    {
        // The whole batch is already marked complete here, so a listener that hears of a subgoal
        // also finds its newly completed parent complete.
        foreach (var goal in completed)
        {
            if (goal.GivesAchievement) AchievementManager.CompleteAchievement(goal.AchievementToUnlock);
            OnGoalCompleted?.Invoke(goal);
            // The automatic goal and its direct subgoals are not sent to analytics; goals further
            // below it are.
            if (goal != autoCompleteGoal && (autoCompleteGoal == null || !autoCompleteGoal.Subgoals.Contains(goal)))
                AnalyticsManager.CustomEvent("Goal_Completed", ["Goal_Name", "Play_Time_So_Far"], [goal.FriendlyName, PlayTime]);
        }
    }

    /// <summary>Seconds; none where nobody counts them.</summary>
    private static string PlayTime =>
        PlayTimeTrackingManager.Instance?.TotalTimePlayed.ToString(CultureInfo.InvariantCulture);

    // ---- completing and asking ----

    public void CompleteGoal(GoalData goal)
    {
        if (!IsGiven(goal, nameof(CompleteGoal))) return;

        if (graph.Find(goal) is not { } state)
        {
            Log.Error($"Can't Complete a goal that wasn't tracked: {goal.Name}. The asset may not be located in the {GoalFolder} folder.", goal);
            return;
        }
        // Completing a goal again is silent: no achievement, no events and no change report.
        if (state.IsComplete) return;

        Announce(GoalGraph.Complete(state));
        ReportChange();
    }

    /// <summary>False for a goal that is not tracked.</summary>
    public bool IsGoalCompleted(GoalData goal) => IsGiven(goal, nameof(IsGoalCompleted)) && graph.Find(goal) is { IsComplete: true };

    /// <summary>For conditions, on the item that carries the goals.</summary>
    public static bool HasCompletedGoal(WorldItem item, GoalData goal) => item.GetPropertyItem<GoalManager>() is { } manager && manager.IsGoalCompleted(goal);

    /// <summary>It is begun, but not complete.</summary>
    public bool IsGoalInProgress(GoalData goal) => IsGiven(goal, nameof(IsGoalInProgress)) && !IsGoalCompleted(goal) && goal.Subgoals.Any(IsGoalCompleted);

    /// <summary>
    /// Null for an unknown name, without logging.
    /// </summary>
    public GoalData GetGoalDataByName(string name) => graph.Find(name)?.Goal;

    /// <summary>Recursively the goal itself counts too.</summary>
    public int GetNumCompletedSubgoals(GoalData goal, bool recursive, bool onlyMemories) =>
        IsGiven(goal, nameof(GetNumCompletedSubgoals)) ? Count(graph.Find(goal), recursive, onlyMemories).Complete : 0;

    /// <summary>
    /// Halves round to the even number: 1 of 8 is 12.5 and gives 12, while 3 of 8 is 37.5 and gives
    /// 38.
    /// </summary>
    public int GetPercentageOfSubgoalsComplete(GoalData goal, bool recursive, bool onlyMemories) =>
        IsGiven(goal, nameof(GetPercentageOfSubgoalsComplete)) ? Percentage(Count(graph.Find(goal), recursive, onlyMemories)) : 0;

    /// <summary>Such as "3/8", with the goal itself and all below it.</summary>
    public string GetFractionOfSubgoalsCompleted(GoalData goal, bool onlyMemories)
    {
        if (!IsGiven(goal, nameof(GetFractionOfSubgoalsCompleted))) return "";

        // With two of three plain subgoals complete this is "2/4", as the goal itself is the
        // fourth. A goal that is not tracked gives "0/0".
        var (complete, total) = Count(graph.Find(goal), recursive: true, onlyMemories);
        return string.Create(CultureInfo.InvariantCulture, $"{complete}/{total}");
    }

    /// <summary>0 to 1 over all goals of a list and all below them; 1 for an empty list.</summary>
    public float GetGoalListCompletionAmount(GoalListData list)
    {
        // Goals that are missing or not tracked are left out. Each remaining one counts at least
        // itself, so the division below never meets a zero total. Sums are divided, not ratios
        // averaged: 1 of 1 and 1 of 3 make 2 of 4, or 0.5.
        var counts = list.Goals.Where(g => g != null && graph.Find(g) is not null).Select(g => GoalGraph.Count(graph.Find(g), onlyMemories: false)).ToArray();
        return counts.Length == 0 ? 1f : (float)counts.Sum(static c => c.Complete) / counts.Sum(static c => c.Total);
    }

    /// <summary>
    /// Evaluated anew at each enumeration, so a kept result follows later progress.
    /// </summary>
    public IEnumerable<GoalData> GetCompletedMemoryGoals() => goals.Where(g => g.GivesMemory && graph.Find(g).IsComplete);
    public int GetNumberOfCompletedMemoryGoals() => GetCompletedMemoryGoals().Count();
    public void LogCompletedGoals() =>
        Log.Info("Completed goals:\n" + string.Concat(goals.Where(g => graph.Find(g).IsComplete).Select(static g => g.Name + ",\n")), this);

    /// <summary>
    /// The null check comes first because IsGoalCompleted would log an error for a goal that isn't
    /// set.
    /// </summary>
    public bool HasStartedMainGame => startedMainGameGoal != null && IsGoalCompleted(startedMainGameGoal);
    public bool HasStartedDLC => startedDLCGoal != null && IsGoalCompleted(startedDLCGoal);

    // For who counts: 1 or 0.
    public int GetPlayerStartedMainGame() => HasStartedMainGame ? 1 : 0;
    public int GetPlayerStartedDLC() => HasStartedDLC ? 1 : 0;

    public int CompletionPercentage => gameProgressGoal == null ? 0 : GetPercentageOfSubgoalsComplete(gameProgressGoal, recursive: true, onlyMemories: true);

    // ---- other saved games ----

    /// <summary>How many memories of a goal another saved game has, in percent.</summary>
    public int GetGoalCompletetionPercentFromSerializedGoalStates(GoalData goal, SerializableGoalState[] saved) =>
        Percentage(Count(GraphOf(saved).Find(goal), recursive: true, onlyMemories: true));

    /// <summary>1 when another saved game has completed the goal.</summary>
    public int GetGoalCompletionFromSerializedStates(GoalData goal, SerializableGoalState[] saved) => GraphOf(saved).Find(goal) is { IsComplete: true } ? 1 : 0;

    private GoalGraph GraphOf(SerializableGoalState[] saved)
    {
        var other = new GoalGraph(goals);
        // Completes without Announce, so looking into another save unlocks no achievement and
        // raises no event. The automatic goal counts as complete here too.
        foreach (var state in FindCompleted(other, saved)) GoalGraph.Complete(state);
        return other;
    }

    private static (int Complete, int Total) Count(GoalState state, bool recursive, bool onlyMemories)
    {
        // Reached for a goal that is not tracked; Percentage turns it into 0.
        if (state is null) return (0, 0);
        if (recursive) return GoalGraph.Count(state, onlyMemories);

        // Only direct subgoals count here, without the goal itself: two of three complete give (2,
        // 3), where the recursive count gives (2, 4) if they have no subgoals of their own.
        var counted = state.Substates.Where(s => !onlyMemories || s.Goal.GivesMemory).ToArray();
        return (counted.Count(static s => s.IsComplete), counted.Length);
    }

    /// <summary>
    /// The cast to float keeps the division from being cut to a whole number, and the check for
    /// zero covers goals with nothing to count.
    /// </summary>
    private static int Percentage((int Complete, int Total) count) => count.Total == 0 ? 0 : (int)MathF.Round((float)count.Complete / count.Total * 100f);

    /// <summary>
    /// Lets each question answer a null goal with its own neutral value, while the log names the
    /// operation that was called.
    /// </summary>
    private bool IsGiven(GoalData goal, string operation)
    {
        if (goal != null) return true;

        Log.Error($"Called {operation} on a null goalData", SceneObject);
        return false;
    }
}
