/*
 * Checks the goal on enabling and, only if it is still open, listens to completed goals until it
 * is disabled; nothing here shows the object again.
 */
using QuillfenVR;

/// <summary>Takes an object away once a goal is complete.</summary>
public class HideObjectAfterGoalComplete : Component
{
    [Authored] private GoalData goalToHideThingsWhenCompleted;
    [Authored] private SceneObject objectToHide;

    protected override void OnEnabled()
    {
        if (GoalManager.Instance.IsGoalCompleted(goalToHideThingsWhenCompleted)) objectToHide.SetActive(false);
        else GoalManager.Instance.OnGoalCompleted += GoalCompleted;
    }

    /// <summary>
    /// Also runs when nothing was subscribed; taking off a handler that isn't there does nothing.
    /// </summary>
    protected override void OnDisabled() => GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;

    private void GoalCompleted(GoalData goal)
    {
        if (goal == goalToHideThingsWhenCompleted) objectToHide.SetActive(false);
    }
}
