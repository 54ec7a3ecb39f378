/*
 * Reacts to things being attached, in two separate components. AttachPointAchievementUnlocker
 * completes an achievement when an item with listed data comes onto its own point.
 * CompleteGoalOnMultiplesAttached watches several points and completes a goal once all of them are
 * filled, then may disable the items on them.
 */
using QuillfenVR;

/// <summary>An achievement for the right thing on this point.</summary>
[Needs(typeof(AttachPoint))]
public class AttachPointAchievementUnlocker : Component
{
    [Authored] private WorldItemData[] _attachTargetWorldItemDatas = [];
    [Authored] private AchievementManager.TidewickAchievement _achievement = AchievementManager.TidewickAchievement.None;

    private AttachPoint _attachPoint;

    protected override void OnEnabled()
    {
        _attachPoint = Get<AttachPoint>();
        _attachPoint.OnChildAttached += AttachPoint_OnChildAttached;
    }

    protected override void OnDisabled() => _attachPoint.OnChildAttached -= AttachPoint_OnChildAttached;

    private void AttachPoint_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        // Items are matched by their data; an empty list matches none.
        if (_attachTargetWorldItemDatas.Contains(attachment.ChildItem.WorldItem.Data)) AchievementManager.CompleteAchievement(_achievement);
    }
}

/// <summary>Completes a goal when there is something on each of its points.</summary>
public class CompleteGoalOnMultiplesAttached : Component
{
    [Authored] private GoalData goalToComplete;
    [Authored] private AttachPoint[] attachPoints = [];
    [Authored] private bool lockAttachPointsAfterComplete = true;

    /// <summary>
    /// Takes effect at the next completion; points that are already filled aren't checked again
    /// here.
    /// </summary>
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
        // Runs at each attachment: with three empty points, the first two return here and the
        // third goes on.
        if (!Array.TrueForAll(attachPoints, static p => p.IsAttached)) return;

        GoalManager.Instance.CompleteGoal(goalToComplete);
        if (!lockAttachPointsAfterComplete) return;

        // The lock disables the PickupableItem of what hangs there, not the points.
        foreach (var filled in attachPoints) filled.FirstAttachedItem.PickupableItem.Enabled = false;
    }
}
