using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>No way leads here until certain goals have been reached.</summary>
public class LockTeleportZoneUntilGoalComplete : Component
{
    [Authored] private GoalData[] goals = [];

    /// <summary>Off, one goal will do.</summary>
    [Authored] private bool requireAllGoals = true;
    [Authored] private bool unlockInFreeplay = true;
    [Authored] private TeleportZoneData teleportZone;
    [Authored] private SceneObject[] objectsToEnableWhileLocked = [], objectsToEnableWhileUnlocked = [];

    /// <summary>Looks again each time that its place wakes up.</summary>
    [Authored] private bool checkOnEnable;

    private bool isUnlocked;

    private bool CanUnlock => (unlockInFreeplay && ProgressionManager.IsFreeplay)
        || (requireAllGoals ? Array.TrueForAll(goals, GoalManager.Instance.IsGoalCompleted) : Array.Exists(goals, GoalManager.Instance.IsGoalCompleted));

    protected override void OnEnabled()
    {
        if (checkOnEnable && CanUnlock != isUnlocked) Set(CanUnlock); // else a way that something else keeps shut would open
    }

    protected override void OnStarted()
    {
        GoalManager.Instance.OnGoalCompleted += GoalManager_OnGoalCompleted;
        Set(CanUnlock);
    }

    protected override void OnDestroyed() => GoalManager.Instance?.OnGoalCompleted -= GoalManager_OnGoalCompleted;

    private void GoalManager_OnGoalCompleted(GoalData completed)
    {
        if (!isUnlocked && CanUnlock) Set(true);
    }

    private void Set(bool unlocked)
    {
        isUnlocked = unlocked;
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(teleportZone, unlocked);
        foreach (var thing in objectsToEnableWhileLocked) thing.SetActive(!unlocked);
        foreach (var thing in objectsToEnableWhileUnlocked) thing.SetActive(unlocked);
    }
}
