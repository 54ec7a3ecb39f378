using QuillfenVR;

/// <summary>An arrow that climbs a notch for each lesson in safety.</summary>
public class ForestSafetySignController : Component
{
    private const float SecondsUntilShown = 0.1f;

    [Authored] private GoalData signGoalData;

    /// <summary>With a place to snap to for each number of lessons.</summary>
    [Authored] private GrabbableHinge arrow;

    private int numGoalsComplete;

    protected override void OnEnabled()
    {
        numGoalsComplete = signGoalData.Subgoals.Count(GoalManager.Instance.IsGoalCompleted);
        GoalManager.Instance.OnGoalCompleted += GoalManager_OnGoalCompleted;
        TimeManager.Invoke(SetLevel, numGoalsComplete, SecondsUntilShown);
    }

    protected override void OnDisabled()
    {
        TimeManager.CancelInvoke(SetLevel, numGoalsComplete);
        if (GoalManager.Instance) GoalManager.Instance.OnGoalCompleted -= GoalManager_OnGoalCompleted;
    }

    private void GoalManager_OnGoalCompleted(GoalData goal)
    {
        if (signGoalData.Subgoals.Contains(goal)) SetLevel(++numGoalsComplete);
    }

    private void SetLevel(int level) => arrow.SetSnapIndex(level, suppressEvents: false);
}
