namespace QuillfenVR;

/// <summary>A loose item hangs by the side that is down: only that side's point is there.</summary>
public class FaceDownAttachController : Component
{
    private readonly List<AttachPoint> attachPoints = [];
    private AttachItem attachItem;

    public void SetAttachItemAndPoints(AttachItem item, List<AttachPoint> points)
    {
        attachItem = item;
        attachPoints.Clear();
        attachPoints.AddRange(points);
    }

    protected override void OnStarted()
    {
        attachItem.OnAttachedToParent += AttachedToParent;
        attachItem.OnDetachedFromParent += DetachedFromParent;
        Enabled = !attachItem.HasParent; // it may hang there already
    }

    protected override void OnDestroyed()
    {
        if (attachItem is null) return;

        attachItem.OnAttachedToParent -= AttachedToParent;
        attachItem.OnDetachedFromParent -= DetachedFromParent;
    }

    private void AttachedToParent(AttachItem item, Attachment attachment) => Enabled = false;
    private void DetachedFromParent(AttachItem item, Attachment attachment) => Enabled = true;

    protected override void OnFrame()
    {
        AttachPoint lowest = null;
        foreach (var point in attachPoints)
            if (lowest is null || point.Transform.Forward.y < lowest.Transform.Forward.y) lowest = point;
        foreach (var point in attachPoints) point.SceneObject.SetActive(point == lowest);
    }
}
