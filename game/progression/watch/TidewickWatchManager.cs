using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Keeps the memories that the player has logged, and the watch on their wrist that counts them.</summary>
public class TidewickWatchManager : SingletonPropertyItem<TidewickWatchManager>
{
    // A new game may begin in the first ones without a watch. In the others nobody wears any.
    private static readonly string[] PRE_WATCH_SCENES = [Scenes.LOADING, Scenes.TRAVEL_MUSEUM, Scenes.RESORT];
    private static readonly string[] ANTI_WATCH_SCENES = [Scenes.PSVRCALIBRATION, Scenes.BLANK, Scenes.LOADING, Scenes.TRAVEL_MUSEUM];

    private const float SecondsToAdmireGift = 3f;

    // Set in the template.
    [Authored] private MemoryTrophy memoryTrophyPrefab;
    [Authored] private OneShotEffect generalProgressEffect;

    /// <summary>Who has reached it gets the watch.</summary>
    [Authored] private GoalData obtainWatchGoal;

    private readonly List<GoalData> goalsCompleted = [];
    private readonly List<MemoryTrophy> allMemoryTrophies = [];
    private GoalData[] goalsCompletedToLoadAfterDeserialization;
    private Routine spawning;

    /// <summary>Once for each memory.</summary>
    public event Action<GoalData> OnLoggedMemory = delegate { };

    /// <summary>Somebody counts from now on, also what was there before.</summary>
    public event Action OnWatchPutOn = delegate { };

    /// <summary>One is there to take, or is gone.</summary>
    public event Action OnMemoryTrophiesChanged = delegate { };

    /// <summary>What is complete, in the order in which it was logged.</summary>
    public IReadOnlyList<GoalData> GoalsCompleted => goalsCompleted;
    public MemoryTrophy MemoryTrophyPrefab => memoryTrophyPrefab;

    /// <summary>Played wherever something shows that the player has come further.</summary>
    public OneShotEffect GeneralProgressEffect => generalProgressEffect;

    /// <summary>None while nobody wears one.</summary>
    public TidewickWatchController ActiveWatch { get; private set; }

    /// <summary>With those on offer: they aren't there the next day, nor after the system has ended the program behind another window.</summary>
    [SaveAndLoad]
    private GoalData[] goalsCompletedArray
    {
        get => [.. goalsCompleted.Union(allMemoryTrophies.Select(static t => t.GoalData).Where(static g => g != null))];
        set => goalsCompletedToLoadAfterDeserialization = value;
    }

    /// <summary>Worn at work instead.</summary>
    public VavavWatchController ActiveWatchDLC { get; private set; }

    public void _SetActiveWatch(TidewickWatchController watch)
    {
        ActiveWatch = watch;
        if (watch) OnWatchPutOn();
    }

    public void _SetActiveWatchDLC(VavavWatchController watch) => ActiveWatchDLC = watch;
    public static bool ISDLCModeOn => VEROdiravManager.IsAtWork;

    // ---- life ----

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
        MultiSceneController.Instance.OnSceneGroupTransitionSettlingTimeBegan += ArrivedElsewhere;
        TeleportManager.Instance.OnTeleport += CarryWatch;
        SaveStateManager.Instance.OnPreprocessSave += AboutToSave;
        ExitBurrito.OnExitBurritoFullyConsumedPostFadeOut += CountWhatNobodyTook;
    }

    protected override void OnStarted() => GiveWatchWhereNobodyElseDoes();

    protected override void OnDisabled()
    {
        Stop(spawning);
        GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;
        MultiSceneController.Instance?.OnSceneGroupTransitionSettlingTimeBegan -= ArrivedElsewhere;
        TeleportManager.Instance?.OnTeleport -= CarryWatch;
        SaveStateManager.Instance?.OnPreprocessSave -= AboutToSave;
        ExitBurrito.OnExitBurritoFullyConsumedPostFadeOut -= CountWhatNobodyTook;
        base.OnDisabled();
    }

    public override void DeserializationCompleted()
    {
        goalsCompleted.Clear();
        goalsCompleted.AddRange((goalsCompletedToLoadAfterDeserialization ?? []).Where(static g => g != null));
        goalsCompletedToLoadAfterDeserialization = null;
    }

    private void GoalCompleted(GoalData goal)
    {
        if (goal == obtainWatchGoal) RefreshWatchPresence(isGift: true);
    }

    private void ArrivedElsewhere(SceneGroupDefinition from, SceneGroupDefinition to) => GiveWatchWhereNobodyElseDoes();

    // ---- memories ----

    public void MemoryGoalComplete(GoalData goal)
    {
        if (goal == null) return;

        if (goalsCompleted.Contains(goal))
        {
            Log.Warning($"An attempt to log a GoalData that was already logged with the watch occurred. Ignoring duplicate data ({goal.Name})", goal);
            return;
        }
        goalsCompleted.Add(goal);
        SaveStateManager.Instance.RequestSaveNextTeleport();
        OnLoggedMemory(goal);
        StateChanged();
    }

    // Without a watch nobody counts, not even to 0.
    public bool HasMemoriesInSceneGroup(string sceneGroup, int requiredMemories) =>
        ActiveWatch && ActiveWatch.GetMemoriesCompleteInSceneGroup(sceneGroup) >= requiredMemories;
    public bool HasMemoriesInCurrentSceneGroup(int requiredMemories) => ActiveWatch && ActiveWatch.GetMemoriesCompleteInCurrentSceneGroup() >= requiredMemories;
    public bool HasGlobalMemories(int requiredMemories) => ActiveWatch && ActiveWatch.GetGlobalMemoriesComplete() >= requiredMemories;

    public void RegisterMemoryTrophy(MemoryTrophy trophy)
    {
        if (!allMemoryTrophies.Contains(trophy)) allMemoryTrophies.Add(trophy);
        StateChanged();
    }

    public void UnregisterMemoryTrophy(MemoryTrophy trophy)
    {
        allMemoryTrophies.Remove(trophy);
        OnMemoryTrophiesChanged();
    }

    public void ReportAppearanceOfTrophy() => OnMemoryTrophiesChanged();

    /// <summary>It waits for idle hands, and nobody has seen it.</summary>
    public bool HoldsBack(GoalData goal) => allMemoryTrophies.Exists(t => t.GoalData == goal && !t.HasAppeared);

    /// <summary>How many that came earlier are nearer to it than that.</summary>
    public int CountTrophiesBefore(MemoryTrophy trophy, float distance)
    {
        int count = 0;
        for (int i = 0; i < allMemoryTrophies.Count && allMemoryTrophies[i] != trophy; i++)
            if (Vector3.Distance(allMemoryTrophies[i].Transform.Position, trophy.Transform.Position) < distance) count++;
        return count;
    }

    /// <summary>Those that waited come one after the other.</summary>
    public bool IsTurnOf(MemoryTrophy trophy) => allMemoryTrophies.TakeWhile(t => t != trophy).All(static t => t.MakesRoom);

    private void AboutToSave(ProposedSave save)
    {
        if (World.Current.IsQuitting) CountWhatNobodyTook();
    }

    /// <summary>A memory on offer isn't there the next day.</summary>
    private void CountWhatNobodyTook()
    {
        foreach (var trophy in allMemoryTrophies.ToArray()) trophy.ForceCompletionIfNeeded();
    }

    /// <summary>No memory is left lying about.</summary>
    public void ForceGrabAllUngrabbedMemories(bool onlySeen = false)
    {
        foreach (var trophy in allMemoryTrophies.ToArray())
            if (!onlySeen || trophy.HasAppeared) trophy.GiveReward();
    }

    // ---- the watch ----

    private static string ActiveScene => MultiSceneController.Instance.CurrentSceneGroup is { Scenes: [var first, ..] } ? first.SceneName : Scenes.LOADING;

    private static bool IsWhereWatchIsGiven => ProgressionManager.IsNormalGame && PRE_WATCH_SCENES.Contains(ActiveScene);

    /// <summary>Somebody is about to give the player the watch. What is worth remembering until then waits for it.</summary>
    public bool IsWatchToCome => !ActiveWatch && IsWhereWatchIsGiven;

    /// <summary>The watch is a gift of the first place. Whoever begins elsewhere, or leaves without it, has it all the same.</summary>
    private void GiveWatchWhereNobodyElseDoes()
    {
        if (!IsWhereWatchIsGiven && !GoalManager.Instance.IsGoalCompleted(obtainWatchGoal)) GoalManager.Instance.CompleteGoal(obtainWatchGoal);
        RefreshWatchPresence();
    }

    private void RefreshWatchPresence(bool isGift = false)
    {
        bool isAtWork = ActiveScene == Scenes.VERODIRAV;
        bool isWanted = !isAtWork && GoalManager.Instance.IsGoalCompleted(obtainWatchGoal) && !ANTI_WATCH_SCENES.Contains(ActiveScene);
        if (isWanted == (ActiveWatch != null) && isAtWork == (ActiveWatchDLC != null)) return;

        Stop(spawning);
        if (!isWanted && ActiveWatch) Destroy(ActiveWatch.SceneObject);
        if (!isAtWork && ActiveWatchDLC) Destroy(ActiveWatchDLC.SceneObject);
        if (isWanted || isAtWork) spawning = Start(SpawnWatch(useDLCWatch: isAtWork, isGift));
    }

    private IEnumerator SpawnWatch(bool useDLCWatch, bool isGift)
    {
        yield return null;
        yield return null;
        WatchHand.Get<TidewickWatchUser>().SpawnWatch(useDLCWatch);
        if (!isGift || ActiveWatch == null) yield break;

        OneShotEffectManager.Instance.PlayEffect(generalProgressEffect, ActiveWatch.GetWorldPositionOfBitTarget());
        ActiveWatch.PulseWatch(big: true);
        ActiveWatch.LiftIntoView(SecondsToAdmireGift);
    }

    private static HandController WatchHand
    {
        get
        {
            var rig = Rig;
            return rig.GetHand(rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().WatchHandedness);
        }
    }

    private static void CarryWatch(TeleportZone to, TeleportZone from) =>
        ItemRetrievalManager.TakeAlong([WatchHand.Get<TidewickWatchUser>().WatchAttachPoint], to, from);
}
