using QuillfenVR;

/// <summary>A place for one thing: the next one pushes it off.</summary>
public class AttachPointItemReplacementModifier : AttachPointParentModifier
{
    public enum OffsetSpace { LocalToReplacedItem, LocalToAttachPoint, World }

    // Where the one that is pushed off goes; zero lets it fall where it was.
    [Authored] private Vector3 replacedItemDropOffset;
    [Authored] private OffsetSpace dropOffsetRelativeTo;

    public override void Initialize(AttachPoint attachPoint)
    {
        base.Initialize(attachPoint);
        attachPoint.MaxChildCount = 2; // the old one is still there when the new one comes
    }

    public override void OnChildAttached(Attachment attachment)
    {
        if (AttachPoint.NumAttachments == 2) DetachAndOffsetFirstChild();
    }

    public void DetachAndOffsetFirstChild()
    {
        var item = AttachPoint.FirstAttachedItem;
        item.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        if (replacedItemDropOffset.LengthSquared < 1e-10f) return;

        var thing = item.Transform;
        thing.Position = dropOffsetRelativeTo switch
        {
            OffsetSpace.LocalToReplacedItem => thing.Position + thing.ToWorldDirection(replacedItemDropOffset),
            OffsetSpace.LocalToAttachPoint => Transform.ToWorldPoint(Transform.LocalPosition + replacedItemDropOffset),
            _ => thing.Position + replacedItemDropOffset,
        };
    }
}
