using QuillfenVR;

/// <summary>A place for one thing: the next one pushes it off.</summary>
public class AttachPointItemReplacementModifier : AttachPointParentModifier
{
    public enum OffsetSpace { LocalToReplacedItem, LocalToAttachPoint, World }

    private const float NearHome = 3f; // metres

    // Where the one that is pushed off goes; zero lets it fall where it was.
    [Authored] private Vector3 replacedItemDropOffset;
    [Authored] private OffsetSpace dropOffsetRelativeTo;

    /// <summary>A rack, say: the one that is pushed off goes back there as long as it has room and stands near.</summary>
    [Authored] private UniqueObjectData home;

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
        if (GoesHome(item) || replacedItemDropOffset.LengthSquared < 1e-10f) return;

        var thing = item.Transform;
        thing.Position = dropOffsetRelativeTo switch
        {
            OffsetSpace.LocalToReplacedItem => thing.Position + thing.ToWorldDirection(replacedItemDropOffset),
            OffsetSpace.LocalToAttachPoint => Transform.ToWorldPoint(Transform.LocalPosition + replacedItemDropOffset),
            _ => thing.Position + replacedItemDropOffset,
        };
    }

    private bool GoesHome(AttachItem item)
    {
        if (home == null
            || UniqueObjectManager.Instance.GetComponentByUniqueObjectData<AttachItem>(home) is not { } rack
            || Vector3.Distance(rack.Transform.Position, Transform.Position) > NearHome)
        {
            return false;
        }

        foreach (var place in rack.AttachPoints)
            if (item.ForceAttachTo(place, playEffects: true, mute: false) is not null) return true;
        return false;
    }
}
