using QuillfenVR;

/// <summary>A cracker that is piled on either face, and gives under what lies on it.</summary>
public class GrahamCrackerItem : DoubleSidedStackableItem
{
    [Authored] private SquishableItem squishableItem;

    protected override void StackAttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        squishableItem.SetAttachPoint(point);
        base.StackAttachPoint_OnAttached(point, attachment);
    }
}
