using QuillfenVR;

/// <summary>Keeps one level of detail while it hangs on something, however near the player is.</summary>
[Needs(typeof(AttachItem))]
public class OverrideLODOnAttach : Component
{
    /// <summary>None means any.</summary>
    [Authored] private AttachRelationData _attachRelation;
    [Authored] private bool _useHighDetail;

    private AttachItem _attachItem;
    private LODController _lodController;

    protected override void OnCreated() => (_attachItem, _lodController) = (Get<AttachItem>(), Get<LODController>());

    protected override void OnEnabled()
    {
        _attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        _attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        if (_attachItem.HasParent) AttachItem_OnAttachedToParent(_attachItem, _attachItem.ParentAttachment);
    }

    protected override void OnDisabled()
    {
        _attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        _attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
    }

    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        if (IsMeant(attachment)) _lodController.OverrideLOD(_useHighDetail);
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        if (IsMeant(attachment)) _lodController.ClearLODOverride();
    }

    private bool IsMeant(Attachment attachment) => _attachRelation == null || attachment.RelationData == _attachRelation;
}
