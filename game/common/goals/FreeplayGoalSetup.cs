using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Who only wants to play about has some goals behind them already.</summary>
public class FreeplayGoalSetup : Component
{
    [Authored] private GoalData[] _freeplayCompleteGoals = [];

    protected override void OnEnabled() => SaveStateManager.Instance.OnGameLoaded += GameLoaded;

    protected override void OnDisabled() => SaveStateManager.Instance?.OnGameLoaded -= GameLoaded;

    private void GameLoaded()
    {
        if (!ProgressionManager.IsFreeplay) return;

        foreach (var goal in _freeplayCompleteGoals)
            if (goal) GoalManager.Instance.CompleteGoal(goal);
    }
}
