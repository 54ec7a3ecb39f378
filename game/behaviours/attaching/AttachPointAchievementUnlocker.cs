/*
 * Listens, while enabled, to the AttachPoint it gets from its object and completes one authored
 * achievement when an item whose data is in the authored list is attached.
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
        // Items are matched by their data, not one by one; an empty list matches none.
        if (_attachTargetWorldItemDatas.Contains(attachment.ChildItem.WorldItem.Data)) AchievementManager.CompleteAchievement(_achievement);
    }
}
