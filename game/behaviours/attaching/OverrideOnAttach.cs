/*
 * Turns the attach and detach events of the AttachItem on the same object into calls of Override
 * and Revert, which subclasses fill in. Both events pass the same relation test. OnCreated has to
 * run before OnEnabled because it fetches the item, so a subclass that overrides it must call the
 * base.
 */
using QuillfenVR;

/// <summary>Changes something about an item while it hangs on another.</summary>
[Needs(typeof(AttachItem))]
public abstract class OverrideOnAttach : Component
{
    /// <summary>None means any.</summary>
    [Authored] private AttachRelationData _attachRelation;

    private AttachItem _attachItem;

    protected override void OnCreated() => _attachItem = Get<AttachItem>();

    protected override void OnEnabled()
    {
        _attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        _attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        // An item that hangs already is handled as if it had just attached. Override can thus run
        // twice with no Revert between, and must bear that.
        if (_attachItem.HasParent) AttachItem_OnAttachedToParent(_attachItem, _attachItem.ParentAttachment);
    }

    protected override void OnDisabled()
    {
        _attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        _attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
    }

    protected abstract void Override();
    protected abstract void Revert();

    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        if (IsMeant(attachment)) Override();
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        if (IsMeant(attachment)) Revert();
    }

    private bool IsMeant(Attachment attachment) => _attachRelation == null || attachment.RelationData == _attachRelation;
}
