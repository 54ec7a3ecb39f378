namespace QuillfenVR;

/// <summary>Changes how a point takes its children: how many, where they sit, which of them a hand can take. Only with one can a point hold several.</summary>
[Needs(typeof(AttachPoint))]
public class AttachPointParentModifier : Component
{
    public AttachPoint AttachPoint { get; private set; }

    /// <summary>So many items at once can show that they would fit.</summary>
    public virtual int ChildCandidateLimit => 1;
    public virtual bool IsFreeToBeParent => true;

    /// <summary>Called by the point when it wakes; before that the modifier rests.</summary>
    public virtual void Initialize(AttachPoint attachPoint)
    {
        AttachPoint = attachPoint;
        Enabled = true;
    }

    protected override void OnCreated()
    {
        if (AttachPoint == null) Enabled = false;
    }

    protected override void OnEnabled() => ForceRealignChildren();

    public virtual bool CanAcceptChild(AttachPoint childPoint) => true;

    // Offsets are those of an attachment. The desired ones come as the relation has them.
    public virtual void ModifyDesiredAttachingAlignmentOffsets(
        Vector3 currPosOffset, Quaternion currRotOffset, ref Vector3 desiredPosOffset, ref Quaternion desiredRotOffset) => desiredPosOffset = Vector3.Zero;

    public virtual void ModifyDesiredDetachingAlignmentOffsets(
        Vector3 currPosOffset, Quaternion currRotOffset, Vector3 posOffsetOnBeginDetach, Quaternion rotOffsetOnBeginDetach,
        ref Vector3 desiredPosOffset, ref Quaternion desiredRotOffset)
    { }

    /// <summary>Whether a hand can take the child at this place.</summary>
    public virtual bool GetChildGrabbability(int childIndex, AttachPoint childPoint) => true;

    /// <summary>Moves what else goes along while a new child grows.</summary>
    public virtual void RefillUpdate(float progress, Attachment childAttachment, ref Vector3 posOffset, ref Quaternion rotOffset, ref float scale) { }

    public virtual void ForceRealignChildren()
    {
        if (AttachPoint is { IsParent: true }) AttachPoint.RealignEachChild();
    }

    public virtual void OnChildAttached(Attachment attachment) { }
    public virtual void OnChildDetached(Attachment attachment) { }
}

/// <summary>A round surface: things stay where they are put, moved in to the rim at most.</summary>
public class AttachPointRoundSurfaceModifier : AttachPointParentModifier
{
    [Authored] private float radius;

    public override int ChildCandidateLimit => int.MaxValue;

    public override void ModifyDesiredAttachingAlignmentOffsets(
        Vector3 currPosOffset, Quaternion currRotOffset, ref Vector3 desiredPosOffset, ref Quaternion desiredRotOffset) =>
        desiredPosOffset = Vector3.ClampLength(MathUtils.SetZ(currPosOffset, 0f), radius);
}

/// <summary>A rectangular surface: things stay where they are put.</summary>
public class AttachPointSurfaceModifier : AttachPointParentModifier
{
    [Authored] private Vector2 dimensions = new(0.4f, 0.3f);

    public override int ChildCandidateLimit => int.MaxValue;

    public override void ModifyDesiredAttachingAlignmentOffsets(
        Vector3 currPosOffset, Quaternion currRotOffset, ref Vector3 desiredPosOffset, ref Quaternion desiredRotOffset) => desiredPosOffset = Within(currPosOffset);

    /// <summary>Where it takes the item, nearest to a place in the world. Null where it makes no difference what hangs there already, or where it is full.</summary>
    public virtual Vector3? FindRoom(AttachItem item, Vector3 place) => null;

    protected Vector3 Within(Vector3 offset)
    {
        var half = dimensions / 2f;
        return new(Math.Clamp(offset.x, -half.x, half.x), Math.Clamp(offset.y, -half.y, half.y), 0f);
    }
}
