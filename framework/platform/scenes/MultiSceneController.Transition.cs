using System.Collections;
using AddressableHandler;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

namespace QuillfenVR.SceneManagement;

// The way from one group to another.
public partial class MultiSceneController
{
    public const float EXTRA_TIME_TO_ALLOW_SCENE_TO_SETTLE_FIRST_VISIT = 1f;
    public const float EXTRA_TIME_TO_ALLOW_SCENE_TO_SETTLE_REPEAT_VISIT = 0.2f;
    public const float EXTRA_SETTLING_TIME_ON_STEAMVR = 0.7f;
    private const float LongestWaitForAssets = 10f, LongestWaitForBatching = 5f, WorldItemSeconds = 0.2f;

    /// <summary>Work that must be done before the player sees the new place.</summary>
    public readonly List<ISceneTransitionTask> sceneTransitionTasks = [];

    private LensRequest<float> pauseRequest;
    private bool hasUnloadedSinceCleanup, areGroupsOutdated;
    private float timeLastSceneChangeOccurred = -1f, lastSettlingTimeUsed = -1f;

    public delegate void OnSceneGroupTransitionHandler(SceneGroupDefinition fromGroup, SceneGroupDefinition toGroup);

    public event OnSceneGroupTransitionHandler OnSceneGroupTransitionBegan;

    /// <summary>The groups to leave are gone; their assets follow a frame later.</summary>
    public event OnSceneGroupTransitionHandler OnSceneGroupTransitionPreResourceCleanup;
    public event OnSceneGroupTransitionHandler OnSceneGroupTransitionResourceCleanupComplete;

    /// <summary>The new group is there; the player still sees nothing.</summary>
    public event OnSceneGroupTransitionHandler OnSceneGroupTransitionSettlingTimeBegan;
    public event OnSceneGroupTransitionHandler OnSceneGroupTransitionEnded;

    public bool IsChangingScene { get; private set; }
    public bool IsChangingSceneOrLoadingGroup => IsChangingScene || IsLoadingGroup;

    /// <summary>The new place is still settling down. The extra time is in seconds.</summary>
    public bool HasChangedSceneGroupRecently(float extraTime = 0f) =>
        IsChangingSceneOrLoadingGroup || (timeLastSceneChangeOccurred >= 0f && Time.Now - timeLastSceneChangeOccurred <= lastSettlingTimeUsed + extraTime);

    public void AddSceneTransitionTask(ISceneTransitionTask task)
    {
        if (!sceneTransitionTasks.Contains(task)) sceneTransitionTasks.Add(task);
    }

    public void RemoveSceneTransitionTask(ISceneTransitionTask task) => sceneTransitionTasks.Remove(task);

    /// <summary>Makes a part of a place that takes longer than a frame may. Whoever travels there waits in the dark, a frame for each step;
    /// while nobody does, somebody may be there already, and all is done at once.</summary>
    public static void Prepare(IEnumerator steps)
    {
        if (Instance is { IsChangingScene: true } journey) journey.Start(new Preparation().Run(journey, steps));
        else while (steps.MoveNext()) { }
    }

    public float GetExtraSettlingTime(bool hasBeenVisited)
    {
        float seconds = hasBeenVisited ? EXTRA_TIME_TO_ALLOW_SCENE_TO_SETTLE_REPEAT_VISIT : EXTRA_TIME_TO_ALLOW_SCENE_TO_SETTLE_FIRST_VISIT;
        if (FenPlatformManager.CurrentHardware is HardwareType.SteamVRCompatible or HardwareType.Vive) seconds += EXTRA_SETTLING_TIME_ON_STEAMVR;
        return seconds * settings.SettlingTimeScale;
    }

    /// <summary>Takes the player to another group, with what the hands hold. Null when that can't be.</summary>
    /// <param name="fadeOutDuration">-1 for none; so for the other one.</param>
    /// <param name="optionalLinkedZoneData">Where to arrive, instead of the group's own default.</param>
    public Routine DoSceneGroupTransition(
        string sceneGroupName, float fadeOutDuration = 1f, float fadeInDuration = 0.5f, TeleportZoneData optionalLinkedZoneData = null,
        bool allowCombinedLoads = true, bool cleanUpExistingScenes = false, string[] extraSceneGroupsToLoad = null,
        bool allowHeldItemsToBeKept = true, bool needToFadeOut = true, bool needToFadeIn = true)
    {
        var from = CurrentSceneGroup ?? GetGroupBySceneName(World.Current.Scenes.Active.Name);
        if (from?.Name == sceneGroupName)
        {
            Log.Error(
                "Cannot do a sceneGroup transition to a sceneGroup you are already in. Did you mean to use an Off-Network link to go to a different scene within this sceneGroup?",
                this);
            return null;
        }
        if (GetGroupByName(sceneGroupName) is not { } target)
        {
            Log.Error($"There is no scene group '{sceneGroupName}' to go to", this);
            return null;
        }
        return Depart(
            from, target, needToFadeOut ? fadeOutDuration : -1f, needToFadeIn ? fadeInDuration : -1f, optionalLinkedZoneData, allowCombinedLoads,
            cleanUpExistingScenes, extraSceneGroupsToLoad ?? [],
            allowHeldItemsToBeKept && target.LoadBehaviour != SceneGroupLoadBehaviour.AllowUnloading); // what is put down there ends with the place
    }

    /// <summary>The game that the loaded groups remember is gone: whichever way the player leaves by, they all begin anew.</summary>
    public void ForgetGroupsOnLeaving() => areGroupsOutdated = true;

    /// <summary>Sets the group back to how it was, and forgets all others.</summary>
    public Routine ReloadSceneGroup() => Depart(
        CurrentSceneGroup, CurrentSceneGroup, 1f, 0.5f, linkedZone: null, allowCombinedLoads: true, cleanUpExistingScenes: true, [], allowHeldItemsToBeKept: false);

    private Routine Depart(
        SceneGroupDefinition from, SceneGroupDefinition target, float fadeOutDuration, float fadeInDuration, TeleportZoneData linkedZone, bool allowCombinedLoads,
        bool cleanUpExistingScenes, string[] extraGroups, bool allowHeldItemsToBeKept)
    {
        if (IsChangingScene)
        {
            Log.Error($"The way to scene group '{target.Name}' can't begin while another one is under way", this);
            return null;
        }
        IsChangingScene = true;
        TeleportManager.Instance.GiveWay();
        OnSceneGroupTransitionBegan.Raise(l => l(from, target));
        bool fadesOut = fadeOutDuration != -1f;
        if (fadesOut) Rig.ScreenFader.FadeOut(fadeOutDuration, isSceneLoad: true, FadeContext.MultiSceneLoad, FadePriority.OverrideAll, fadeAudio: true);

        return Start(DoSceneGroupTransitionAsync(
            target, fadesOut ? fadeOutDuration : 0f, fadeInDuration, linkedZone, allowCombinedLoads, cleanUpExistingScenes, extraGroups, allowHeldItemsToBeKept));
    }

    /// <remarks>Each step that may fail runs on its own, and so do those who listen: the player arrives whatever happens on the way.</remarks>
    private IEnumerator DoSceneGroupTransitionAsync(
        SceneGroupDefinition target, float fadeOutDuration, float fadeInDuration, TeleportZoneData linkedZone, bool allowCombinedLoads,
        bool cleanUpExistingScenes, string[] extraGroups, bool allowHeldItemsToBeKept)
    {
        Log.Info($"<color=yellow>Starting SceneGroup transition to {target.Name}</color> (allowCombinedLoads: {allowCombinedLoads}, "
            + $"cleanUpExistingScenes: {cleanUpExistingScenes}, allowHeldItemsToBeKept: {allowHeldItemsToBeKept})");
        var timeScale = QuillfenVRStorage.Instance.TimeScaleLens;
        var ahead = sceneGroupStatusLookup.ContainsKey(target.Name) ? [] : target.Scenes.Select(static s => new ReadAhead(s.SceneNameWithLayout)).ToArray();
        var luggage = new List<HandLuggage>();
        bool hasArrived = false;
        try
        {
            var reading = ahead.Select(scene => Start(scene.Run())).ToArray();
            yield return fadeOutDuration > 0f ? Wait.Seconds(fadeOutDuration) : null;
            foreach (var scene in reading) yield return scene;
            yield return null; // to read the rest and to leave would make one long frame

            Guard.Run(HandLuggage.LeaveOnOtherHand);
            foreach (var hand in Rig.Hands) Guard.Run(() => luggage.Add(new HandLuggage(hand, allowHeldItemsToBeKept)));
            if (target.ShowLoadingDisplay) Rig.EnableLoadingDisplay(true);
            yield return Wait.EndOfFrame;

            if (settings.PauseTimeScaleDuringTransitions) timeScale.AddRequest(pauseRequest);
            float startTime = Time.RealNow;
            var left = CurrentSceneGroup ?? GetGroupBySceneName(World.Current.Scenes.Active.Name);
            if (CurrentSceneGroup is not null)
            {
                Guard.Run(CalmCurrentGroup);
                yield return null; // to calm a place and to hide it would make one long frame

                Guard.Run(HideCurrentGroup);
            }
            var groupsToUnload = EstablishGroupsToUnload(left, cleanUpExistingScenes);
            yield return Start(UnloadBeforeArrival(groupsToUnload, left == target ? null : left));

            OnSceneGroupTransitionPreResourceCleanup.Raise(l => l(left, target));
            yield return null; // to leave a place makes garbage, and may itself have had to stop for it

            Mesh.ForgetCorners();
            if (!hasUnloadedSinceCleanup) GameUtils.CollectYoungGarbage(andOldLater: true);
            yield return null;

            Guard.Run(GameUtils.CleanupForSceneChange);
            Assets.ForgetTexts();
            if (hasUnloadedSinceCleanup) Assets.UnloadUnused();
            hasUnloadedSinceCleanup = false;
            OnSceneGroupTransitionResourceCleanupComplete.Raise(l => l(left, target));
            CurrentSceneGroup = target;
            yield return Start(Enter(target, allowCombinedLoads));
            GC.KeepAlive(ahead);

            // The place that was left goes only now, when there is another one to stand in.
            foreach (var group in groupsToUnload) yield return Start(UnloadSceneGroupAsync(group));

            if (settings.UseCombinedLoadsInBuilds && extraGroups.Length > 0) yield return Start(LoadSceneGroupList(FindGroups(extraGroups)));
            if (AddressableAsyncOperationHandleManager.LoadInProgress) yield return WaitForAddressables();
            foreach (var task in sceneTransitionTasks.ToArray()) yield return Start(WaitFor(task));

            Log.Info($"<color=yellow> SceneGroup transition took {Time.RealNow - startTime} seconds\nExtra settling time will be {lastSettlingTimeUsed}s </color>");
            if (linkedZone != null)
            {
                yield return TeleportManager.Instance.Arrive(linkedZone);
                yield return null;
            }
            while (World.Current.IsAwakening) yield return null;
            yield return Wait.PhysicsStep;

            foreach (var piece in luggage) Guard.Run(piece.PickUp);
            timeScale.RemoveRequest(pauseRequest);
            OnSceneGroupTransitionSettlingTimeBegan.Raise(l => l(left, target));
            timeLastSceneChangeOccurred = Time.Now;
            hasArrived = true;
            IsChangingScene = false;
            Log.Info($"<color=lime> Scene Group Transition Ended: {target.Name}. This Kicks off runtime static batching. </color>");
            OnSceneGroupTransitionEnded.Raise(l => l(left, target));
            Start(GameUtils.GiveBackFreeMemory());
            Guard.Run(RebuildWorldItems);
            yield return Wait.Seconds(lastSettlingTimeUsed);

            Guard.Run(RebuildWorldItems);
            foreach (var piece in luggage) Guard.Run(piece.Reorient);
            if (target.ShowLoadingDisplay && !IsChangingScene) Rig.EnableLoadingDisplay(false);
            yield return WaitForBatching();
        }
        finally
        {
            if (!hasArrived)
            {
                foreach (var piece in luggage) Guard.Run(piece.PickUp); // who quits on the way has it the next day
                timeScale.RemoveRequest(pauseRequest);
                IsChangingScene = false;
                if (!SceneObject.IsDoomed) OnSceneGroupTransitionEnded.Raise(l => l(CurrentSceneGroup, CurrentSceneGroup)); // whoever stood still meanwhile goes on
            }
            if (fadeInDuration != -1f && !IsChangingScene) // who already travels on stays in the dark
                Rig.ScreenFader.FadeIn(fadeInDuration, isSceneLoad: true, FadeContext.MultiSceneLoad, FadePriority.OverrideAll, fadeAudio: true);
        }
    }

    private static void RebuildWorldItems() => WorldItemTrackingManager.Instance.RebuildDirtyWorldItems(WorldItemSeconds);

    private IEnumerator WaitForBatching()
    {
        float start = Time.Now;
        while (RuntimeStaticBatchManager.AreAnyBatchesInProgress)
        {
            yield return null;
            if (Time.Now <= start + LongestWaitForBatching) continue;

            Log.Error("Took longer than 5 seconds waiting for static batching during MSC's transition, so it is likely stuck. Moving ahead regardless.", SceneObject);
            yield break;
        }
    }

    private static IEnumerator WaitFor(ISceneTransitionTask task)
    {
        while (task is { IsTransitionTaskComplete: false }) yield return null;
    }

    private void CalmCurrentGroup()
    {
        AddSceneGroupToDictionaryIfNeeded(CurrentSceneGroup).SetIsActive(false);
        foreach (var scene in FindScenes(CurrentSceneGroup, state: false)) Calm(scene);
    }

    private void HideCurrentGroup()
    {
        foreach (var scene in FindScenes(CurrentSceneGroup, state: false))
        {
            BrainManager.Instance?.CancelAllExecutionInScene(scene); // what began since
            Hide(scene);
        }
    }

    private List<SceneGroupDefinition> EstablishGroupsToUnload(SceneGroupDefinition left, bool cleanUpExistingScenes)
    {
        var groups = new List<SceneGroupDefinition>();
        if (left is null) return groups;

        if (settings.ForceSingleSceneGroupLoaded || left.LoadBehaviour == SceneGroupLoadBehaviour.AllowUnloading) groups.Add(left);
        if (!cleanUpExistingScenes && !areGroupsOutdated) return groups;

        areGroupsOutdated = false;
        foreach (var status in sceneGroupStatusLookup.Values)
            if (!groups.Contains(status.GroupDefinition)) groups.Add(status.GroupDefinition);
        return groups;
    }

    /// <summary>Makes room for the new group. Afterwards at most the group that is being left remains in the list.</summary>
    private IEnumerator UnloadBeforeArrival(List<SceneGroupDefinition> groups, SceneGroupDefinition left)
    {
        for (int i = groups.Count - 1; i >= 0; i--)
        {
            var group = groups[i];
            if (group == left && group.Scenes is not [{ SceneName: Scenes.TRAVEL_MUSEUM }, ..]) continue;

            groups.RemoveAt(i);
            yield return UnloadSceneGroupAsync(group);
        }
    }

    private IEnumerator Enter(SceneGroupDefinition target, bool allowCombinedLoads)
    {
        if (!sceneGroupStatusLookup.TryGetValue(target.Name, out var status))
        {
            lastSettlingTimeUsed = GetExtraSettlingTime(hasBeenVisited: false);
            Log.Info($"SceneGroup {target.Name} isn't loaded yet, loading now.");
            yield return LoadSceneGroupAsync(target, null, activateWhenDone: true, allowCombinedLoads);
            yield break;
        }
        lastSettlingTimeUsed = GetExtraSettlingTime(status.HasBeenVisited);
        status.SetHasBeenVisited();
        if (allowCombinedLoads)
        {
            Log.Info($"Loading combined groups for {target.Name}");
            yield return LoadMoreSceneGroupsIfNeeded(target);
        }
        status.SetIsActive(true);
        foreach (var scene in FindScenes(target, state: true)) yield return Show(scene);
        yield return DoActivationStepsForGroup(target);
    }

    /// <summary>In real time: the game's own stands still meanwhile.</summary>
    internal static IEnumerator WaitForAddressables()
    {
        float start = Time.RealNow;
        Log.Info($"<color=lime> Addressable Load In Progress. Frame: {Time.FrameCount} </color>");
        while (AddressableAsyncOperationHandleManager.LoadInProgress)
        {
            if (Time.RealNow - start > LongestWaitForAssets)
            {
                Log.Error($"Addressable Load Took Longer Than 10 Seconds, Forcing Scene Transition to continue. {AddressableAsyncOperationHandleManager.LoadingHandlesCount}");
                break;
            }
            yield return null;
        }
        Log.Info($"<color=lime> Addressable Load Completed. Frame: {Time.FrameCount} Timer: {Time.RealNow - start} </color>");
    }
}

/// <summary>Steps that a scene change waits for.</summary>
internal sealed class Preparation : ISceneTransitionTask
{
    public bool IsTransitionTaskComplete { get; private set; }

    public IEnumerator Run(MultiSceneController journey, IEnumerator steps)
    {
        journey.AddSceneTransitionTask(this);
        try
        {
            yield return steps;
        }
        finally
        {
            IsTransitionTaskComplete = true;
            journey.RemoveSceneTransitionTask(this);
        }
    }
}

/// <summary>Something that a scene change waits for.</summary>
public interface ISceneTransitionTask
{
    bool IsTransitionTaskComplete { get; }
}
