/*
 * Switches objects on when a goal is complete, either on enabling or when the goal manager reports
 * it. Nothing here switches them off, so their hidden state has to be set up elsewhere.
 */
using QuillfenVR;

/// <summary>Things that are there once a goal has been reached.</summary>
public class RevealObjectsOnGoalComplete : Component
{
    [Authored] private GoalData goal;
    [Authored] private SceneObject[] objectsToReveal = [];

    protected override void OnEnabled()
    {
        if (GoalManager.Instance.IsGoalCompleted(goal)) Reveal();
        else GoalManager.Instance.OnGoalCompleted += GoalManager_OnGoalCompleted;
    }

    protected override void OnDisabled() => GoalManager.Instance?.OnGoalCompleted -= GoalManager_OnGoalCompleted;

    private void GoalManager_OnGoalCompleted(GoalData completed)
    {
        if (completed != goal) return;

        // One report is enough; OnDisabled may remove the handler again, which does nothing.
        GoalManager.Instance.OnGoalCompleted -= GoalManager_OnGoalCompleted;
        Reveal();
    }

    private void Reveal()
    {
        foreach (var thing in objectsToReveal) thing.SetActive(true);
    }
}
