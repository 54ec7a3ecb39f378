/*
 * Slides an attach point between two local positions, depending on whether the item that hangs
 * there is selected. The point's events choose the item through ListenTo, which keeps handlers on
 * one interactable at a time, and that item's events drive Move. Move reads the present state
 * instead of toggling, so a repeated call does no harm.
 */
using QuillfenVR;

/// <summary>Holds its thing out to a hand that comes for it.</summary>
public class PositionAdjustingAttachPoint : Component
{
    private const float Seconds = 0.08f;

    [Authored] private AttachPoint attachPoint;

    // Seen from what the point belongs to.
    [Authored] private Vector3 localPositionNormal, localPositionHovered;

    /// <summary>
    /// Kept so that the handlers come off the very item they were put on; null while there is none.
    /// </summary>
    private InteractableItem listeningItem;

    protected override void OnEnabled()
    {
        attachPoint.OnChildAttached += AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached += AttachPoint_OnChildDetached;
        if (attachPoint.HasChildren) ListenTo(attachPoint.FirstAttachedItem.PickupableItem.InteractableItem);
    }

    protected override void OnDisabled()
    {
        // Comes first, because it can start a move of its own, which the next two lines stop and
        // replace with the final position.
        ListenTo(null);
        attachPoint.Transform.StopTweens();
        attachPoint.Transform.LocalPosition = localPositionNormal;
        attachPoint.OnChildAttached -= AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached -= AttachPoint_OnChildDetached;
    }

    private void AttachPoint_OnChildAttached(AttachPoint point, Attachment attachment) => ListenTo(attachment.ChildItem.PickupableItem.InteractableItem);
    private void AttachPoint_OnChildDetached(AttachPoint point, Attachment attachment) => ListenTo(null);

    private void ListenTo(InteractableItem item)
    {
        // Without this, the same item reported twice would start another move for nothing.
        if (item == listeningItem) return;

        if (listeningItem is not null)
        {
            listeningItem.OnSelected -= Move;
            listeningItem.OnDeselected -= Move;
        }
        listeningItem = item;
        if (item != null)
        {
            item.OnSelected += Move;
            item.OnDeselected += Move;
        }
        Move(item);
    }

    private void Move(InteractableItem item)
    {
        attachPoint.Transform.StopTweens();
        // A null item fails the pattern too, so an emptied point goes back to its normal position.
        attachPoint.Transform.MoveLocalTo(item is { IsSelected: true } ? localPositionHovered : localPositionNormal, Seconds);
    }
}
