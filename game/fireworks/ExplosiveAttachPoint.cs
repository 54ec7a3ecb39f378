/*
 * Closes a teleport link when created and opens it once an explosive goes off on the attach point.
 * It listens to an item's explosion only from attaching to detaching. The explosion opens the
 * link, completes the goal if there is one, and removes this object.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Bars a way until something explodes on it.</summary>
public class ExplosiveAttachPoint : Component
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private TeleportZoneDataPair teleportLinkToEnable = new();

    /// <summary>Completed then; remembers that the way is open. May be missing.</summary>
    [Authored] private GoalData goal;

    protected override void OnCreated() => SetOpen(false);

    protected override void OnEnabled()
    {
        attachPoint.OnChildAttached += AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached += AttachPoint_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        attachPoint.OnChildAttached -= AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached -= AttachPoint_OnChildDetached;
    }

    private void AttachPoint_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        // Items that aren't explosive may be attached as well; they are simply not listened to.
        if (attachment.ChildItem.Get<ExplosiveObject_Legacy>() is { } explosive) explosive.OnExplosion += Explosive_OnExplosion;
    }

    private void AttachPoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        // An explosive that was taken away again no longer opens the way when it goes off
        // elsewhere.
        if (attachment.ChildItem.Get<ExplosiveObject_Legacy>() is { } explosive) explosive.OnExplosion -= Explosive_OnExplosion;
    }

    private void Explosive_OnExplosion(ExplosiveObject_Legacy explosive)
    {
        SetOpen(true);
        if (goal != null) GoalManager.Instance.CompleteGoal(goal);
        Destroy(SceneObject);
    }

    private void SetOpen(bool isOpen)
    {
        // Without a valid link nothing is switched, but an explosion still completes the goal and
        // removes the object.
        if (teleportLinkToEnable.IsValid()) TeleportManager.Instance.SetEnabledStateOfLink(teleportLinkToEnable, isOpen);
    }
}
