/*
 * Two components resize things by what an item hangs on: one scales the parent point, the other
 * the item itself. Both act on AttachItem events, filter them by relation, and show the coming
 * size on the ghost while a parent is only a candidate. The first remembers the point's scale when
 * attaching and writes it back on detaching; the second goes back to 1.
 */
using QuillfenVR;

/// <summary>Makes the point that it hangs on larger or smaller, and itself with it.</summary>
public class ScaleParentPointOnAttach : Component
{
    [Authored] private AttachItem attachItem;
    [Authored] private AttachRelationData attachRelationData;
    [Authored] private AttachRelationData[] relationsToChangeScaleFor = [];
    [Authored] private float desiredParentScale = 1f;

    /// <summary>Among others it takes the point as it is.</summary>
    [Authored] private bool mustBeOnlyChild;

    /// <summary>
    /// Holds the scale of the point scaled last, overwritten at each scaling and written back on
    /// detaching.
    /// </summary>
    private Vector3 origParentScale = Vector3.One;

    public float DesiredParentScale => desiredParentScale;

    protected override void OnEnabled()
    {
        attachItem.OnAttachedToParent += ScaleParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        attachItem.OnBestParentCandidateChanged += AttachItem_OnBestParentCandidateChanged;
    }

    protected override void OnDisabled()
    {
        attachItem.OnAttachedToParent -= ScaleParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        attachItem.OnBestParentCandidateChanged -= AttachItem_OnBestParentCandidateChanged;
    }

    public void ScaleParent(AttachItem item, Attachment attachment)
    {
        // Compared with 1 and not 0, since the item itself is expected among the children by now.
        if (!IsMeant(attachment) || (mustBeOnlyChild && attachment.ParentPoint.NumChildren != 1)) return;

        var point = attachment.ParentPoint.Transform;
        // Has to be read before the scale is overwritten, for both the signs and the way back.
        origParentScale = point.LocalScale;
        // What is mirrored stays so.
        point.LocalScale = new Vector3(WithSignOf(origParentScale.x), WithSignOf(origParentScale.y), WithSignOf(origParentScale.z));

        // The size is replaced, not multiplied: with 0.5 wanted, an old (-2, 1, 1) becomes (-0.5,
        // 0.5, 0.5). Zero counts as positive.
        float WithSignOf(float old) => old < 0f ? -desiredParentScale : desiredParentScale;
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        // With mustBeOnlyChild the old scale returns only if the point is empty at this moment;
        // otherwise the others there keep the scale they have.
        if (IsMeant(attachment) && !(mustBeOnlyChild && attachment.ParentPoint.HasChildren)) attachment.ParentPoint.Transform.LocalScale = origParentScale;
    }

    private void AttachItem_OnBestParentCandidateChanged(AttachItem item, Attachment candidate)
    {
        // Null means there is no candidate, and has to be ruled out before IsMeant reads the
        // relation.
        if (candidate is not null && IsMeant(candidate)) candidate.ShowGhostAt(desiredParentScale);
    }

    /// <summary>
    /// The single relation and the list count alike. An empty attachRelationData does not stand for
    /// any relation here; it matches only an attachment whose relation is null.
    /// </summary>
    internal bool IsMeant(Attachment attachment) =>
        attachment.RelationData == attachRelationData || relationsToChangeScaleFor.Contains(attachment.RelationData);
}

/// <summary>Is larger or smaller than usual while it hangs on something.</summary>
public class ScaleSelfOnAttachToParent : Component
{
    /// <summary>
    /// With an empty list nothing is scaled, neither item nor ghost.
    /// </summary>
    [Authored] private AttachRelationData[] relationsToChangeScaleFor = [];
    [Authored] private AttachItem attachItem;
    [Authored] private float scaleWhileAttached = 1f;

    protected override void OnEnabled()
    {
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        attachItem.OnBestParentCandidateChanged += AttachItem_OnBestParentCandidateChanged;
    }

    protected override void OnDisabled()
    {
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        attachItem.OnBestParentCandidateChanged -= AttachItem_OnBestParentCandidateChanged;
    }

    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment) => SetScale(attachment, scaleWhileAttached);
    /// <summary>
    /// Sets 1 and not a remembered scale, so the item's usual scale is taken to be 1.
    /// </summary>
    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) => SetScale(attachment, 1f);

    private void SetScale(Attachment attachment, float scale)
    {
        // All three axes get the same positive or negative factor; unlike the parent's scaling,
        // this keeps no mirrored axis.
        if (relationsToChangeScaleFor.Contains(attachment.RelationData)) attachItem.Transform.LocalScale = Vector3.One * scale;
    }

    private void AttachItem_OnBestParentCandidateChanged(AttachItem item, Attachment candidate)
    {
        if (candidate is not null && relationsToChangeScaleFor.Contains(candidate.RelationData)) candidate.ShowGhostAt(scaleWhileAttached);
    }
}
