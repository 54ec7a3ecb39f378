using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

/// <summary>Lets brains ask and wait for memories: of one area, or of all.</summary>
public class BrainControlledModule_Memories : BrainControlledModule
{
    [BrainEffectOutcomes("true", "false")]
    public void IfHasMemoriesForArea(BrainEffectInstance requestingEffect, string sceneGroup, int memories) =>
        Complete(requestingEffect, TidewickWatchManager.Instance.HasMemoriesInSceneGroup(sceneGroup, memories) ? "true" : "false");

    [BrainEffectOutcomes("true", "false")]
    public void IfHasTotalMemories(BrainEffectInstance requestingEffect, int memories) =>
        Complete(requestingEffect, TidewickWatchManager.Instance.HasGlobalMemories(memories) ? "true" : "false");

    /// <summary>For what no host has seen: the memory appears at a place, and waits to be taken.</summary>
    public void SpawnMemoryTrophy(BrainEffectInstance requestingEffect, GoalData goal, UniqueObjectData location)
    {
        var manager = TidewickWatchManager.Instance;
        var place = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location).Transform;
        var trophy = SpawnUtils.SpawnFromTemplate(manager.MemoryTrophyPrefab, place.Position, place.Rotation, place.GetTransientSceneRoot());
        trophy.SetGoalData(goal);
        trophy.Get<Body>().IsKinematic = true;
        trophy.Arrival = manager.GeneralProgressEffect;
        Complete(requestingEffect);
    }

    /// <summary>Whoever has their hands full gets it later: that is the moment to say something about it.</summary>
    public void WaitForMemoryToAppear(BrainEffectInstance requestingEffect, GoalData goal)
    {
        if (TidewickWatchManager.Instance.HoldsBack(goal))
            RegisterCallback(new BrainCallback_MemoryAppearance(requestingEffect, AutoUnregisterCallbackAndComplete, goal));
        else Complete(requestingEffect);
    }

    public void WaitForHasMemoriesForArea(BrainEffectInstance requestingEffect, string sceneGroup, int memories) =>
        WaitFor(requestingEffect, sceneGroup, memories);
    public void WaitForHasTotalMemories(BrainEffectInstance requestingEffect, int memories) => WaitFor(requestingEffect, null, memories);

    private void WaitFor(BrainEffectInstance effect, string sceneGroup, int memories)
    {
        if (IsMemoryConditionMet(sceneGroup, memories)) Complete(effect);
        else RegisterCallback(new BrainCallback_MemoryProgress(effect, AutoUnregisterCallbackAndComplete, sceneGroup, memories));
    }

    /// <param name="sceneGroup">None for all areas together.</param>
    public static bool IsMemoryConditionMet(string sceneGroup, int requiredMemories) => string.IsNullOrEmpty(sceneGroup)
        ? TidewickWatchManager.Instance.HasGlobalMemories(requiredMemories)
        : TidewickWatchManager.Instance.HasMemoriesInSceneGroup(sceneGroup, requiredMemories);
}

/// <summary>Waits until the player sees a memory.</summary>
public class BrainCallback_MemoryAppearance : BrainCallback
{
    public BrainCallback_MemoryAppearance(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, GoalData goal) : base(effect, complete)
    {
        var watches = TidewickWatchManager.Instance;
        Listen<Action>(() => FinishIf(!watches.HoldsBack(goal)), h => watches.OnMemoryTrophiesChanged += h, h => watches.OnMemoryTrophiesChanged -= h);
    }
}

/// <summary>Waits until the player has so many memories.</summary>
public class BrainCallback_MemoryProgress : BrainCallback
{
    public BrainCallback_MemoryProgress(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, string sceneGroup, int requiredMemories) : base(effect, complete)
    {
        var watches = TidewickWatchManager.Instance;
        Listen<Action<GoalData>>(_ => Check(), h => watches.OnLoggedMemory += h, h => watches.OnLoggedMemory -= h);

        // Brains of a saved game begin to wait before anybody wears a watch.
        Listen<Action>(Check, h => watches.OnWatchPutOn += h, h => watches.OnWatchPutOn -= h);

        void Check() => FinishIf(BrainControlledModule_Memories.IsMemoryConditionMet(sceneGroup, requiredMemories));
    }
}
