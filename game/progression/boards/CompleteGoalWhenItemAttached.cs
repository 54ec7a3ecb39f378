using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Completes a goal when something is put on a point. Later visits find it there already.</summary>
public class CompleteGoalWhenItemAttached : Component
{
    [Authored] private GoalData goalToComplete;
    [Authored] private AttachPoint attachPoint;
    [Authored] private bool disableRemovingOnceAttached;

    protected override void OnEnabled()
    {
        if (!GoalManager.Instance.IsGoalCompleted(goalToComplete)) attachPoint.OnChildAttached += ItemAttached;
        else Start(attachPoint.RefillUnlessRestored(immediate: true));
    }

    protected override void OnDisabled() => attachPoint.OnChildAttached -= ItemAttached;

    private void ItemAttached(AttachPoint point, Attachment attachment)
    {
        GoalManager.Instance.CompleteGoal(goalToComplete);
        if (disableRemovingOnceAttached) attachment.ChildItem.PickupableItem.Enabled = false;
    }
}

/// <summary>A point, and the goal that is reached when something hangs there.</summary>
public class AttachpointToSubgoalRelation
{
    [Authored] public AttachPoint attachPoint;
    [Authored] public GoalData subgoalToComplete;
}

/// <summary>Several points, of which each completes a goal of its own once something hangs there.</summary>
public class CompleteSubgoalsWhenItemAttached : Component
{
    [Authored] private bool disableRemovingOnceAttached;
    [Authored] private AttachpointToSubgoalRelation[] attachpointRelations = [];

    protected override void OnEnabled()
    {
        foreach (var relation in attachpointRelations)
        {
            if (!GoalManager.Instance.IsGoalCompleted(relation.subgoalToComplete)) relation.attachPoint.OnChildAttached += ItemAttached;
            else Start(relation.attachPoint.RefillUnlessRestored(immediate: false));
        }
    }

    protected override void OnDisabled()
    {
        foreach (var relation in attachpointRelations) relation.attachPoint.OnChildAttached -= ItemAttached;
    }

    private void ItemAttached(AttachPoint point, Attachment attachment)
    {
        GoalManager.Instance.CompleteGoal(Array.Find(attachpointRelations, r => r.attachPoint == point).subgoalToComplete);
        if (disableRemovingOnceAttached) attachment.ChildItem.PickupableItem.Enabled = false;
    }
}

internal static class LaterVisits
{
    /// <summary>Of a saved game, what the player left there counts, or that they took it away.</summary>
    public static IEnumerator RefillUnlessRestored(this AttachPoint point, bool immediate)
    {
        do yield return null;
        while (MultiSceneController.Instance is { IsChangingSceneOrLoadingGroup: true }); // what was saved comes at last

        if (point.IsFreeToBeParent && !point.AttachItem.IsRestored) point.ForceRefill(immediate, playAudio: true);
    }
}
