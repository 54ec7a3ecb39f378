using QuillfenVR;

/// <summary>When something comes off one point, all that hangs on others comes off too.</summary>
public class DetachChildrenOnDetachFromParent : Component
{
    [Authored] private AttachPoint[] childAttachPoints = [];
    [Authored] private AttachPoint baseAttachPoint;

    protected override void OnEnabled() => baseAttachPoint.OnDetached += Detached;
    protected override void OnDisabled() => baseAttachPoint.OnDetached -= Detached;

    private void Detached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.IsBeingDestroyed) return; // a saved game brings its own

        foreach (var other in childAttachPoints) other.ForceDetachChildren(playEffects: true);
    }
}
