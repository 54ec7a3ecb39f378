namespace QuillfenVR;

/// <summary>Piles children up. The point itself climbs: it is always where the next child goes, and the children stay where they are.</summary>
public class AttachPointStackModifier : AttachPointParentModifier
{
    /// <summary>Which children a hand can take.</summary>
    public enum ItemAccessMode { TopmostOnly, Any, TopmostOnlyWhenFull, None }

    /// <summary>Metres of children in all.</summary>
    [Authored] private float maxThickness = 1f;
    [Authored] private float spacing;
    [Authored] private ItemAccessMode itemAccessMode;

    /// <summary>Sideways, for the child that offers itself; zero for none.</summary>
    [Authored] private Vector2 popOutVector;

    /// <summary>Which way the stack grows, in the point's own axes.</summary>
    protected Vector3 stackDir = Vector3.Forward;
    protected Vector3 origLocalPos, parentSpaceStackDir;

    public float MaxThickness => maxThickness;
    public float Spacing => spacing;
    public Vector3 StackDirection => stackDir;
    public float TotalThickness { get; private set; }
    public bool _supportsPopOut => itemAccessMode == ItemAccessMode.TopmostOnlyWhenFull;

    public override int ChildCandidateLimit => 1;
    public override bool IsFreeToBeParent => TotalThickness < maxThickness;

    /// <summary>Things go right onto it, or fall.</summary>
    public virtual bool IsTower => false;

    private bool PopsOut => popOutVector.LengthSquared >= 1e-10f;
    private int PoppedOutPlace => AttachPoint.MinChildCount - 1;

    public override void Initialize(AttachPoint attachPoint)
    {
        var point = attachPoint.Transform;
        origLocalPos = point.LocalPosition;
        stackDir = stackDir.Normalized;
        parentSpaceStackDir = point.LocalRotation * stackDir;
        base.Initialize(attachPoint);
    }

    public override bool CanAcceptChild(AttachPoint childPoint) => TotalThickness + childPoint.Thickness <= maxThickness;

    public override bool GetChildGrabbability(int childIndex, AttachPoint childPoint) => itemAccessMode switch
    {
        ItemAccessMode.TopmostOnly => childIndex == AttachPoint.NumAttachments - 1,
        ItemAccessMode.Any => true,
        ItemAccessMode.TopmostOnlyWhenFull => childIndex == PoppedOutPlace,
        _ => false,
    };

    public override void OnChildAttached(Attachment attachment)
    {
        float shift = attachment.ChildPoint.Thickness + (AttachPoint.NumAttachments > 1 ? spacing : 0f);
        TotalThickness += shift;
        if (!AttachPoint.IsRefilling || !AttachPoint.RefillFromBack) Shift(shift);
    }

    public override void OnChildDetached(Attachment attachment) => ForceRealignChildren();

    public void Shift(float shiftDistance)
    {
        var point = AttachPoint.Transform;
        point.Translate(stackDir * (shiftDistance * point.WorldScale.z));
        foreach (var child in AttachPoint.AttachedPoints) child.AttachItem.Transform.LocalPosition -= stackDir * shiftDistance;
    }

    /// <summary>Builds the pile anew from the top down.</summary>
    public override void ForceRealignChildren()
    {
        TotalThickness = 0f;
        var point = AttachPoint.Transform;
        if (AttachPoint.IsParent)
        {
            float worldScale = point.WorldScale.z;
            for (int i = AttachPoint.NumAttachments - 1; i >= 0; i--)
            {
                var attachment = AttachPoint.Attachments[i];
                var child = attachment.ChildItem.Transform;
                Realign(attachment);
                TotalThickness += attachment.ChildPoint.Thickness + SpacingBelow(i);
                float fromChildPoint = Vector3.Dot(child.Position - attachment.Location, point.Forward) / worldScale;
                child.SetLocalPositionZOnly(fromChildPoint - TotalThickness);
                if (i == PoppedOutPlace) PopOutChildItem(attachment, 1f);
            }
        }
        point.LocalPosition = origLocalPos + (parentSpaceStackDir * (TotalThickness * point.LocalScale.z));
    }

    /// <summary>What is kept free under a child when the pile is built anew; the lowest one lies on the point itself.</summary>
    protected virtual float SpacingBelow(int place) => place > 0 ? spacing : 0f;

    /// <summary>Puts one child straight on the pile; its height comes after that.</summary>
    protected virtual void Realign(Attachment attachment) => attachment._AlignAttaching();

    public override void RefillUpdate(float progress, Attachment childAttachment, ref Vector3 posOffset, ref Quaternion rotOffset, ref float scale)
    {
        float own = childAttachment.ChildPoint.Thickness + spacing;
        posOffset.z = own;
        if (AttachPoint.RefillFromBack)
        {
            // The pile rises while the new child pushes in from below.
            float risen = TotalThickness - ((1f - progress) * own);
            var point = AttachPoint.Transform;
            point.LocalPosition = origLocalPos + (parentSpaceStackDir * (risen * point.LocalScale.z));
            posOffset.z = AttachPoint.ScaleRefillingChild ? risen : TotalThickness;
        }
        if (PopsOut && AttachPoint.NumAttachments == AttachPoint.MinChildCount && AttachPoint.GetAttachment(PoppedOutPlace) is { } offered)
            PopOutChildItem(offered, MathF.Max((5f * progress) - 4f, 0f));
    }

    private void PopOutChildItem(Attachment attachment, float popOutProgress)
    {
        attachment.GetDesiredAttachingRelativeChildTransformations(out var position, out _);
        float way = CommonCurves.Overshoot.Evaluate(popOutProgress);
        var child = attachment.ChildItem.Transform;
        child.LocalPosition = new Vector3(position.x + (popOutVector.x * way), position.y + (popOutVector.y * way), child.LocalPosition.z);
    }

    /// <summary>What has popped out is drawn further the same way, and no other.</summary>
    public override void ModifyDesiredDetachingAlignmentOffsets(
        Vector3 currPosOffset, Quaternion currRotOffset, Vector3 posOffsetOnBeginDetach, Quaternion rotOffsetOnBeginDetach,
        ref Vector3 desiredPosOffset, ref Quaternion desiredRotOffset)
    {
        if (!PopsOut) return;

        // The offsets' x axis runs against the point's own.
        desiredPosOffset = new Vector3(0f, 0f, posOffsetOnBeginDetach.z);
        if (popOutVector.x != 0f) desiredPosOffset.x = Outwards(-popOutVector.x, posOffsetOnBeginDetach.x, currPosOffset.x);
        else desiredPosOffset.y = Outwards(popOutVector.y, posOffsetOnBeginDetach.y, currPosOffset.y);

        static float Outwards(float way, float begin, float now) => way > 0f ? MathF.Max(begin, now) : MathF.Min(begin, now);
    }
}
