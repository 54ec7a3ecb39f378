namespace QuillfenVR;

/// <summary>A child point on a parent point under one relation: as a possibility while a hand holds the child near, later as the link itself.</summary>
/// <remarks>
/// The two points face each other. So offsets of the child point are measured in the parent point's frame turned half round about
/// its up axis: at zero the child point sits on the parent point, facing it. The frame's z axis leads into the parent.
/// </remarks>
public class Attachment(AttachPoint parentPoint, AttachPoint childPoint, AttachRelationData relationData)
{
    private const float MostBehind = 0.01f, LeastUp = 0.7f;

    private static readonly Quaternion HalfRound = new(0f, 1f, 0f, 0f);

    private Vector3 desiredAttachingAlignmentPosOffset, desiredDetachingAlignmentPosOffset;
    private Quaternion desiredAttachingAlignmentRotOffset = Quaternion.Identity, desiredDetachingAlignmentRotOffset = Quaternion.Identity;

    public AttachPoint ParentPoint => parentPoint;
    public AttachPoint ChildPoint => childPoint;
    public AttachRelationData RelationData => relationData;
    public AttachItem ParentItem => parentPoint.AttachItem;
    public AttachItem ChildItem => childPoint.AttachItem;

    /// <summary>The child hangs on the parent by this attachment, which so far may have been only possible.</summary>
    public bool IsAttached => ChildItem != null && ReferenceEquals(ChildItem.ParentAttachment, this);
    public bool WereEffectsPlayedOnAttach { get; private set; }
    public bool WereEffectsPlayedOnDetach { get; private set; }
    public Vector3 Location => childPoint.Transform.Position;

    /// <summary>How far the child item is from the parent point, squared.</summary>
    public float SqrDistance => (ChildItem.Transform.Position - parentPoint.Transform.Position).LengthSquared;
    public float Distance => MathF.Sqrt(SqrDistance);

    // Where the child point should sit once attached, and while it is pulled off.
    public Vector3 DesiredAttachingAlignmentPositionalOffset => desiredAttachingAlignmentPosOffset;
    public Quaternion DesiredAttachingAlignmentRotationalOffset => desiredAttachingAlignmentRotOffset;
    public Vector3 DesiredDetachingAlignmentPositionalOffset => desiredDetachingAlignmentPosOffset;
    public Quaternion DesiredDetachingAlignmentRotationalOffset => desiredDetachingAlignmentRotOffset;

    /// <summary>How much the child was shrunk to fit; 0 while nobody has measured it. It stays as large as it came, whatever is put on it here.</summary>
    public float FitScale { get; set; }

    public void _SetEffectsPlayedOnAttach(bool effectsPlayed) => WereEffectsPlayedOnAttach = effectsPlayed;
    public void _SetEffectsPlayedOnDetach(bool effectsPlayed) => WereEffectsPlayedOnDetach = effectsPlayed;

    // ---- whether it fits ----
    public bool IsClearToAttach
    {
        get
        {
            if (!parentPoint._IsAllowedChildCandidate(this) || !childPoint.IsFreeToBeChild || !parentPoint.IsFreeToBeParent) return false;
            if (parentPoint.ParentModifier != null && !parentPoint.ParentModifier.CanAcceptChild(childPoint)) return false;
            if (relationData.ParentMustBeHeldToAttach && IsLoose(ParentItem)) return false;
            if (relationData.ChildMustBeHeldToAttach && IsLoose(ChildItem)) return false;

            var (parent, child) = (parentPoint.Transform, childPoint.Transform);
            var parentForward = parent.Forward;
            var fromIdeal = child.Position - parent.ToWorldPoint(Flipped(desiredAttachingAlignmentPosOffset));
            bool parentIsOneSided = parentPoint.UseOneSidedDetection || relationData.DetachMotionConstraint != DetachMotionConstraint.Spherical;
            if (parentIsOneSided && Vector3.Dot(fromIdeal, parentForward) <= -MostBehind) return false;
            if (childPoint.UseOneSidedDetection && Vector3.Dot(fromIdeal, child.Forward) >= MostBehind) return false;
            if (relationData.ParentMustBePointingUpToAttachUnheldChild && !ChildItem.IsGrabbed && parentForward.y < LeastUp) return false;

            return Vector3.Angle(parent.Up, child.Up) <= relationData.RequiredAttachAnglePrecision
                && Vector3.Angle(-parentForward, child.Forward) <= relationData.RequiredAttachAnglePrecision;
        }
    }

    private static bool IsLoose(AttachItem item) => item.PickupableItem != null && !item.PickupableItem.IsCurrInHand;

    // ---- alignment ----
    private static Vector3 Flipped(Vector3 v) => new(-v.x, v.y, -v.z);

    public static Vector3 GetAlignmentPositionalOffset(Transform parentAlign, Transform childAlign) =>
        Flipped(parentAlign.ToLocalPoint(childAlign.Position));

    public static Quaternion GetAlignmentRotationalOffset(Transform parentAlign, Transform childAlign) =>
        (parentAlign.Rotation * HalfRound).Inverse * childAlign.Rotation;

    public Vector3 GetAlignmentPositionalOffset() => GetAlignmentPositionalOffset(parentPoint.Transform, childPoint.Transform);
    public Quaternion GetAlignmentRotationalOffset() => GetAlignmentRotationalOffset(parentPoint.Transform, childPoint.Transform);

    /// <summary>The root's pose, in the parent point's frame, that puts the child's point at the offsets.</summary>
    public static void GetAlignedRelativeChildTransformations(
        Transform childAlign, Transform childRoot, Vector3 posOffset, Quaternion rotOffset, out Vector3 relChildPos, out Quaternion relChildRot)
    {
        // An item that is still growing has a scale of its own.
        var fromPointToRoot = childAlign.ToLocalPoint(childRoot.Position) * childRoot.LocalScale.x;
        relChildPos = Flipped(posOffset + (rotOffset * fromPointToRoot));
        relChildRot = HalfRound * rotOffset * childAlign.Rotation.Inverse * childRoot.Rotation;
    }

    /// <summary>Moves the root so that the child's point sits at the offsets.</summary>
    public static void Align(Transform parentAlign, Transform childAlign, Transform childRoot, Vector3 posOffset, Quaternion rotOffset)
    {
        GetAlignedRelativeChildTransformations(childAlign, childRoot, posOffset, rotOffset, out var position, out var rotation);
        if (childRoot.Parent == parentAlign) childRoot.SetLocalPose(position, rotation);
        else childRoot.SetPose(parentAlign.ToWorldPoint(position), parentAlign.Rotation * rotation);
    }

    public void SetAlignmentOffsets(Vector3 posOffset, Quaternion rotOffset) =>
        Align(parentPoint.Transform, childPoint.Transform, ChildItem.Transform, posOffset, rotOffset);

    public void SetAlignmentPositionalOffset(Vector3 posOffset) => SetAlignmentOffsets(posOffset, GetAlignmentRotationalOffset());
    public void SetAlignmentRotationalOffset(Quaternion rotOffset) => SetAlignmentOffsets(GetAlignmentPositionalOffset(), rotOffset);

    /// <summary>The child hangs there from now on, as far as the parent lets it.</summary>
    public void MoveTo(Vector3 place)
    {
        SetAlignmentPositionalOffset(Flipped(parentPoint.Transform.ToLocalPoint(place)));
        _CalculateDesiredAttachingAlignmentOffsets();
        _AlignAttaching();
    }

    public void _AlignAttaching() => SetAlignmentOffsets(desiredAttachingAlignmentPosOffset, desiredAttachingAlignmentRotOffset);
    public void _AlignDetaching() => SetAlignmentOffsets(desiredDetachingAlignmentPosOffset, desiredDetachingAlignmentRotOffset);

    /// <summary>Puts rounding errors right.</summary>
    public void QuickRealign()
    {
        if (IsAttached) SetAlignmentOffsets(GetAlignmentPositionalOffset(), GetAlignmentRotationalOffset());
    }

    public void GetDesiredAttachingRelativeChildTransformations(out Vector3 relChildPos, out Quaternion relChildRot) => GetAlignedRelativeChildTransformations(
        childPoint.Transform, ChildItem.Transform, desiredAttachingAlignmentPosOffset, desiredAttachingAlignmentRotOffset, out relChildPos, out relChildRot);

    public void GetDesiredDetachingRelativeChildTransformations(out Vector3 relChildPos, out Quaternion relChildRot) => GetAlignedRelativeChildTransformations(
        childPoint.Transform, ChildItem.Transform, desiredDetachingAlignmentPosOffset, desiredDetachingAlignmentRotOffset, out relChildPos, out relChildRot);

    // ---- whether a hand can take it off ----
    private bool? isChildHeldBack;

    /// <summary>Lets go only what was held back here: the disk inside a drive stays there, whoever comes by or looks at it.</summary>
    internal void HoldChildBack(GrabbableItem child, bool isHeldBack)
    {
        if (isHeldBack ? isChildHeldBack is not null && !child.Enabled : isChildHeldBack is false) return;

        child.Enabled = !isHeldBack;
        isChildHeldBack = isHeldBack;
    }

    // ---- where it should sit ----
    public void _CalculateDesiredAttachingAlignmentOffsets()
    {
        var (position, rotation) = (GetAlignmentPositionalOffset(), GetAlignmentRotationalOffset());
        desiredAttachingAlignmentPosOffset = Vector3.Zero;
        desiredAttachingAlignmentRotOffset = relationData is { AttachAngleSnapCount: 1f, AttachAngleJitter: 0f }
            ? Quaternion.Identity
            : Quaternion.AngleAxis(SnappedRoll(rotation.EulerAngles.z), Vector3.Forward);
        if (parentPoint.ParentModifier != null)
            parentPoint.ParentModifier.ModifyDesiredAttachingAlignmentOffsets(position, rotation, ref desiredAttachingAlignmentPosOffset, ref desiredAttachingAlignmentRotOffset);
    }

    private float SnappedRoll(float degrees)
    {
        if (relationData.AttachAngleSnapCount == 0f) return degrees;

        float step = 360f / relationData.AttachAngleSnapCount;
        float snapped = MathF.Round(degrees / step) * step;
        return Math.Clamp(degrees, snapped - relationData.AttachAngleJitter, snapped + relationData.AttachAngleJitter);
    }

    /// <summary>What is put there by nobody's hand lies a little untidily.</summary>
    public void _ApplyAngleJitter()
    {
        if (relationData.AttachAngleJitter == 0f) return;

        desiredAttachingAlignmentRotOffset *= Quaternion.AngleAxis(SharedRandom.Range(-1f, 1f) * relationData.AttachAngleJitter, Vector3.Forward);
    }

    /// <summary>What the relation leaves of a pull, seen from where it began.</summary>
    public void _CalculateDesiredDetachingAlignmentOffsets(Vector3 posOffsetOnBeginDetach, Quaternion rotOffsetOnBeginDetach)
    {
        var position = GetAlignmentPositionalOffset();
        float outwards = MathF.Min(posOffsetOnBeginDetach.z, position.z);
        desiredDetachingAlignmentPosOffset = relationData.DetachMotionConstraint switch
        {
            DetachMotionConstraint.Linear => MathUtils.SetZ(posOffsetOnBeginDetach, outwards),
            DetachMotionConstraint.Hemispherical => MathUtils.SetZ(position, outwards),
            _ => position,
        };
        desiredDetachingAlignmentRotOffset = rotOffsetOnBeginDetach;
        if (parentPoint.ParentModifier != null)
        {
            parentPoint.ParentModifier.ModifyDesiredDetachingAlignmentOffsets(position, GetAlignmentRotationalOffset(),
                posOffsetOnBeginDetach, rotOffsetOnBeginDetach, ref desiredDetachingAlignmentPosOffset, ref desiredDetachingAlignmentRotOffset);
        }
        desiredDetachingAlignmentPosOffset = Vector3.LerpUnclamped(desiredDetachingAlignmentPosOffset, posOffsetOnBeginDetach, relationData.DetachResistance);
    }

    // ---- the ghost that shows a held item where it would sit ----
    public bool IsHighlighted { get; private set; }
    public HighlightController ChildHighlight { get; private set; }

    public void _SetHighlightState(bool state)
    {
        if (state == IsHighlighted) return;

        IsHighlighted = state;
        // A point with a highlight of its own shows that instead.
        if (state && parentPoint.ChildHighlightOverride == null) ShowGhost();
        else if (ChildHighlight != null)
        {
            HighlightManager.Instance?.HideHighlight(ChildHighlight);
            ChildHighlight = null;
        }
        parentPoint._CheckIfHighlightedAsParent();
    }

    private void ShowGhost()
    {
        if (ChildHighlight != null) ChildHighlight.SetUnboundParent(parentPoint.Transform, keepWorldPose: false);
        else if (ChildItem.HighlightModel != null && HighlightManager.Instance)
            ChildHighlight = HighlightManager.Instance.ShowUnboundHighlight(ChildItem.HighlightModel, QuillfenVRSettings.Instance.AttachHighlightMaterial, parentPoint.Transform);
    }

    /// <summary>For a child that has another size here: shows its ghost so large, whatever the scale of the point.</summary>
    public void ShowGhostAt(float scale) => ChildHighlight?.SetUnboundLocalScale(Vector3.One * (scale / MathF.Abs(parentPoint.Transform.LocalScale.x)));

    public void _UpdateHighlight()
    {
        if (ChildHighlight == null) return;

        _CalculateDesiredAttachingAlignmentOffsets();
        if (ChildItem.HoldingHand?.Guide is { Place: { } place } guide && guide.Slot == parentPoint)
            desiredAttachingAlignmentPosOffset = Flipped(parentPoint.Transform.ToLocalPoint(place));
        GetDesiredAttachingRelativeChildTransformations(out var position, out var rotation);
        ChildHighlight.SetUnboundLocalPosition(Vector3.Scale(position, ChildHighlight.UnboundLocalScale));
        ChildHighlight.SetUnboundLocalRotation(rotation);
    }
}
