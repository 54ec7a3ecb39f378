using System.Collections;
using QuillfenVR;

/// <summary>Shrinks with every step towards a goal, and is gone at the end.</summary>
public class ScaleDownOnSubgoalComplete : Component
{
    [Authored] private Transform scalingTransform;
    [Authored] private float scalingTime = 1f;

    /// <summary>The sizes by the number of steps that are left, from none on.</summary>
    [Authored] private Vector3[] sizesWhenXGoalsAreLeft = [];
    [Authored] private GoalData mainGoal;

    protected override void OnEnabled()
    {
        if (!mainGoal || GoalManager.Instance.IsGoalCompleted(mainGoal))
        {
            Destroy(SceneObject);
            return;
        }
        if (mainGoal.Subgoals.Length > 0) scalingTransform.LocalScale = SizeNow;
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
    }

    protected override void OnDisabled() => GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;

    private Vector3 SizeNow
    {
        get
        {
            int left = mainGoal.Subgoals.Length - GoalManager.Instance.GetNumCompletedSubgoals(mainGoal, recursive: false, onlyMemories: false);
            return sizesWhenXGoalsAreLeft[Math.Clamp(left, 0, sizesWhenXGoalsAreLeft.Length - 1)];
        }
    }

    // The last step is told before the goal itself. A goal that is reached at one go is told before its steps: those change nothing more.
    private void GoalCompleted(GoalData goal)
    {
        if (goal == mainGoal) GoalManager.Instance.OnGoalCompleted -= GoalCompleted;
        else if (mainGoal.Subgoals.Contains(goal)) Start(ScaleDown());
    }

    private IEnumerator ScaleDown()
    {
        scalingTransform.ScaleTo(SizeNow, scalingTime);
        yield return Wait.Seconds(scalingTime);

        if (GoalManager.Instance.IsGoalCompleted(mainGoal)) Destroy(SceneObject);
    }
}
