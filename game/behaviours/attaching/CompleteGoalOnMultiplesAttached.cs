/*
 * Listens to a set of attach points and, at the attachment that leaves none of them empty,
 * completes the goal and, if so set, disables the PickupableItem of the first item on each.
 */
using QuillfenVR;

/// <summary>Completes a goal when there is something on each of its points.</summary>
public class CompleteGoalOnMultiplesAttached : Component
{
    [Authored] private GoalData goalToComplete;
    [Authored] private AttachPoint[] attachPoints = [];
    [Authored] private bool lockAttachPointsAfterComplete = true;

    public void SetGoal(GoalData goal) => goalToComplete = goal;

    protected override void OnEnabled()
    {
        foreach (var point in attachPoints) point.OnAttached += Point_OnAttached;
    }

    protected override void OnDisabled()
    {
        foreach (var point in attachPoints) point.OnAttached -= Point_OnAttached;
    }

    private void Point_OnAttached(AttachPoint point, Attachment attachment)
    {
        // Removals aren't tracked, so the state of all points is read afresh at each attachment.
        if (!Array.TrueForAll(attachPoints, static p => p.IsAttached)) return;

        GoalManager.Instance.CompleteGoal(goalToComplete);
        if (!lockAttachPointsAfterComplete) return;

        foreach (var filled in attachPoints) filled.FirstAttachedItem.PickupableItem.Enabled = false;
    }
}
