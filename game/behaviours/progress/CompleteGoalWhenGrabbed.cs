/*
 * Completes a goal when an item is grabbed while this is enabled; the handler stays attached, and
 * the goal's own state keeps later grabs from completing it again.
 */
using QuillfenVR;

/// <summary>Who takes it for the first time has achieved something.</summary>
public class CompleteGoalWhenGrabbed : Component
{
    [Authored] private GoalData goal;
    [Authored] private GrabbableItem grabbable;

    protected override void OnEnabled() => grabbable.OnGrabbed += Complete;

    protected override void OnDisabled()
    {
        if (grabbable is not null) grabbable.OnGrabbed -= Complete;
    }

    private void Complete(GrabbableItem item, InteractionHandController hand)
    {
        if (!goal.IsComplete) GoalManager.Instance.CompleteGoal(goal);
    }
}
