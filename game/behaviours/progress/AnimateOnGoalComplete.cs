using QuillfenVR;

/// <summary>A clip that plays when a goal is reached; whoever comes later finds it at its end.</summary>
public class AnimateOnGoalComplete : Component
{
    [Authored] private GoalData goal;
    [Authored] private ClipPlayer goalAnimation;

    protected override void OnStarted()
    {
        bool isOver = GoalManager.Instance.IsGoalCompleted(goal);
        if (!isOver) GoalManager.Instance.OnGoalCompleted += GoalManager_OnGoalCompleted;
        goalAnimation.SetToNormalizedTimeAndSample(isOver ? 1f : 0f);
    }

    protected override void OnDestroyed() => GoalManager.Instance?.OnGoalCompleted -= GoalManager_OnGoalCompleted;

    private void GoalManager_OnGoalCompleted(GoalData completed)
    {
        if (completed != goal) return;

        GoalManager.Instance.OnGoalCompleted -= GoalManager_OnGoalCompleted;
        goalAnimation.Play();
    }
}
