using QuillfenVR;

/// <summary>Base of what shows how far the player has come: refreshed when it appears, and with every goal that is reached.</summary>
public abstract class GoalListener : Component
{
    protected override void OnEnabled()
    {
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
        Refresh(immediate: true);
    }

    protected override void OnDisabled() => GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;

    protected virtual void GoalCompleted(GoalData goal) => Refresh(immediate: false);

    /// <param name="immediate">Nobody has seen the old state: nothing need be celebrated.</param>
    protected abstract void Refresh(bool immediate);
}
