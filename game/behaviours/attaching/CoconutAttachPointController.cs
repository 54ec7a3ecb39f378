using QuillfenVR;

/// <summary>Fruit that grows on a point passes through the leaves around it, until it has been taken away.</summary>
public class CoconutAttachPointController : Component
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private List<Collider> CollidersToIgnore = [];

    protected override void OnEnabled()
    {
        if (attachPoint.Attachments is [var ripe, ..]) AttachPoint_OnRefilled(attachPoint, ripe);
        attachPoint.OnRefilled += AttachPoint_OnRefilled;
    }

    protected override void OnDisabled() => attachPoint.OnRefilled -= AttachPoint_OnRefilled;

    private void AttachPoint_OnRefilled(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.Alive is { } fruit && fruit.TryGet(out IgnoreCollisionUntilMoved passing))
            passing.SetCollidersToIgnore(CollidersToIgnore, overrideColliders: false);
    }
}
