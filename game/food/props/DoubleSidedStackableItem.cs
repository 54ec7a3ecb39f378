/*
 * Lets flat items be stacked on either face. While an item lies on nothing, OnFrame opens the
 * stack points that face up or carry something; once it is laid on another, the empty ones are
 * closed. When something comes onto a face, the item's own childAttachPoint moves to the root for
 * that face, and a pile on the newcomer is moved over, so that the stack hangs on one point.
 */
using QuillfenVR;

/// <summary>A flat thing that others can be piled on, whichever of its faces looks up.</summary>
public class DoubleSidedStackableItem : PropertyItem
{
    // One of each for a face.
    [Authored] private AttachPoint[] stackAttachPoints = [];
    /// <summary>
    /// Goes by the same index as stackAttachPoints, so both need the same order and length.
    /// </summary>
    [Authored] private Transform[] childAttachRoots = [];

    /// <summary>The thing lies on others by this point.</summary>
    [Authored] private AttachPoint childAttachPoint;
    /// <summary>
    /// A point's forward must rise more than this: 0.2 lets it lean to about 78 degrees from
    /// straight up, so an item on its edge offers no empty face.
    /// </summary>
    [Authored] private float attachPointMinUpDot = 0.2f;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        childAttachPoint.OnAttached += ChildAttachPoint_OnAttached;
        foreach (var point in stackAttachPoints)
        {
            point.OnAttached += StackAttachPoint_OnAttached;
            point.OnDetached += StackAttachPoint_OnDetached;
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        childAttachPoint.OnAttached -= ChildAttachPoint_OnAttached;
        foreach (var point in stackAttachPoints)
        {
            point.OnAttached -= StackAttachPoint_OnAttached;
            point.OnDetached -= StackAttachPoint_OnDetached;
        }
    }

    protected override void OnFrame()
    {
        if (childAttachPoint.AttachItem.HasParent) return;

        foreach (var point in stackAttachPoints) point.SceneObject.SetActive(point.HasChildren || point.Transform.Forward.y > attachPointMinUpDot);
    }

    protected virtual void ChildAttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        foreach (var stack in stackAttachPoints) stack.SceneObject.SetActive(stack.HasChildren);
        StateChanged();
    }

    /// <summary>What lies on the newcomer comes onto this pile.</summary>
    protected virtual void StackAttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        childAttachPoint.Transform.SetParent(childAttachRoots[Array.IndexOf(stackAttachPoints, point)]);
        childAttachPoint.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        if (point.ParentModifier is AttachPointStackModifier
            && attachment.ChildItem.AttachPoints.Find(static p => p is { HasChildren: true, ParentModifier: AttachPointStackModifier }) is { } pile)
        {
            TakeOver(pile, point);
        }
        // An arrival ends as a departure does, with the children realigned and the change
        // reported.
        StackAttachPoint_OnDetached(point, attachment);
    }

    private static void TakeOver(AttachPoint from, AttachPoint to)
    {
        // ConvertAll makes a list of its own, as MoveTo takes items out of AttachedPoints during
        // the loop.
        foreach (var item in from.AttachedPoints.ConvertAll(static p => p.AttachItem))
        {
            // Sauce would burst on the way.
            var sauce = item.WorldItem.GetPropertyItem<HotdogSplatController>();
            if (sauce != null) sauce.Enabled = false;
            item.MoveTo(to, playEffects: false);
            if (sauce != null) sauce.Enabled = true;
        }
    }

    protected virtual void StackAttachPoint_OnDetached(AttachPoint point, Attachment attachment)
    {
        if (point.ParentModifier is not AttachPointStackModifier) return;

        point.ForceRealignChildren();
        StateChanged();
    }
}
