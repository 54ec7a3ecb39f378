/*
 * Boils a save slot down to the few values a slot display needs. Read is the way in: it loads the
 * slot's light state without images, then takes the goal states and the job's values out of its
 * global persistent items through Value. The percentage and the three started flags come from
 * GoalManager.Instance, which must therefore exist before Read is called. A failed load is logged
 * and ends in the shared Empty, not in an exception.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>What a saved game tells about itself, without being loaded.</summary>
public sealed class SlotSummary
{
    private const string Goals = "Quorral_GoalManager", Job = "VEROdirav_Manager";

    /// <summary>A slot that was never used, or whose file can't be read.</summary>
    public static readonly SlotSummary Empty = new();

    public bool HasData => Save is not null;

    /// <summary>The saved game without its pictures.</summary>
    public SaveState Save { get; private init; }
    public int PercentCompletion { get; private init; }

    /// <summary>Its guest has been through the check-in.</summary>
    public bool HasStartedGame { get; private init; }
    public bool HasStartedMainGame { get; private init; }
    public bool HasStartedDLC { get; private init; }
    public int StarCount { get; private init; }
    public int DLCPercentCompletion { get; private init; }

    /// <summary>-1 when the story is over.</summary>
    public int CurrentTaskIndex { get; private init; }
    public string[] CompletedTasks { get; private init; } = [];
    /// <summary>
    /// A save without the job's state gets index 0 from Read, as Empty has by default, so both
    /// count as DLCStory.
    /// </summary>
    public PassMode PassMode => CurrentTaskIndex == -1 ? PassMode.DLCInfinite : PassMode.DLCStory;

    public static SlotSummary Read(int slot, GoalData gameProgress, GoalData startedMainGame, GoalData startedDLC, GoalData startedGame)
    {
        SaveState save;
        try
        {
            save = SaveLoadHelper.ReadSaveState(slot, loadImages: false, lightVersion: true);
        }
        catch (Exception fault)
        {
            Log.Error($"Save read failed! Exception: {fault}");
            return Empty;
        }
        // The later lookups all go through the global items, so a state without them counts as an
        // unused slot.
        if (save?.GlobalPersistentItems is null) return Empty;

        // A missing item, a missing key or a value of another type gives an empty array, so the
        // goal sums below get no null.
        var goals = Value<GoalManager>(save, Goals, "GoalStates") as SerializableGoalState[] ?? [];
        return new()
        {
            Save = save,
            PercentCompletion = GoalManager.Instance.GetGoalCompletetionPercentFromSerializedGoalStates(gameProgress, goals),
            HasStartedGame = GoalManager.Instance.GetGoalCompletionFromSerializedStates(startedGame, goals) > 0,
            HasStartedMainGame = GoalManager.Instance.GetGoalCompletionFromSerializedStates(startedMainGame, goals) > 0,
            HasStartedDLC = GoalManager.Instance.GetGoalCompletionFromSerializedStates(startedDLC, goals) > 0,
            StarCount = Value<VEROdiravManager>(save, Job, "starCount") as int? ?? 0,
            DLCPercentCompletion = Value<VEROdiravManager>(save, Job, "storyCompletionPercent") as int? ?? 0,
            CurrentTaskIndex = Value<VEROdiravManager>(save, Job, "currentTaskIndex") as int? ?? 0,
            CompletedTasks = Value<VEROdiravManager>(save, Job, nameof(VEROdiravManager.StoryTasksCompleted)) as string[] ?? [],
        };
    }

    /// <summary>
    /// Looks a value up by the full type name of T, so moving or renaming that class changes what
    /// is searched for in existing saves. Null means not found, and callers turn it into their
    /// default.
    /// </summary>
    private static object Value<T>(SaveState save, string item, string key) =>
        save.GetStateOfGlobalPersistentItem(item)?.GetPropertyStateValueByKey(typeof(T).AssemblyQualifiedName, key);
}
