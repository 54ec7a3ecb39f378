/*
 * Turns a hinged arrow to the snap place whose index is the number of finished subgoals of one
 * goal. The count is taken afresh on each enabling and goes up by one for each matching event from
 * GoalManager.
 */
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
        var goals = GoalManager.Instance;
        // A finished goal counts as all its subgoals, whatever they say themselves; otherwise 3
        // finished out of 5 give index 3.
        numGoalsComplete = goals.IsGoalCompleted(signGoalData) ? signGoalData.Subgoals.Length : signGoalData.Subgoals.Count(goals.IsGoalCompleted);
        goals.OnGoalCompleted += GoalManager_OnGoalCompleted;
        TimeManager.Invoke(ShowLevel, SecondsUntilShown);
    }

    protected override void OnDisabled()
    {
        // Else a sign disabled within the first 0.1 seconds would still turn its arrow.
        TimeManager.CancelInvoke(ShowLevel);
        GoalManager.Instance?.OnGoalCompleted -= GoalManager_OnGoalCompleted;
    }

    private void GoalManager_OnGoalCompleted(GoalData goal)
    {
        if (!signGoalData.Subgoals.Contains(goal)) return;

        numGoalsComplete++;
        ShowLevel();
    }

    private void ShowLevel() => arrow.SetSnapIndex(numGoalsComplete, suppressEvents: false);
}
