using QuillfenVR;

/// <summary>A pile that something can finish off, such as a cherry: then it takes no more, and nothing can be drawn out of it.</summary>
public class AttachPointStackWithFinalObjectModifier : AttachPointStackModifier
{
    /// <summary>Where the last thing goes.</summary>
    [Authored] private AttachPoint[] pointsThatPreventFurtherStacking = [];

    /// <summary>Degrees that things lie askew, to one side and then to the other.</summary>
    [Authored] private float addedJitterAngle;
    [Authored] private bool forcePreventChildGrabability;

    private bool positiveAttachJitter;

    /// <summary>Whoever reaches for something in the pile takes the whole.</summary>
    public bool ForcePreventChildGrabability
    {
        set
        {
            forcePreventChildGrabability = value;
            AttachPoint.RefreshChildrenGrabbabilities();
        }
    }

    public override int ChildCandidateLimit => 1;
    public override bool IsTower => true;
    public override bool IsFreeToBeParent => !Array.Exists(pointsThatPreventFurtherStacking, static p => p.IsAttached) && base.IsFreeToBeParent;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var point in pointsThatPreventFurtherStacking)
        {
            point.OnAttached += FinalObject_OnChanged;
            point.OnDetached += FinalObject_OnChanged;
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var point in pointsThatPreventFurtherStacking)
        {
            if (point is null) continue;

            point.OnAttached -= FinalObject_OnChanged;
            point.OnDetached -= FinalObject_OnChanged;
        }
    }

    private void FinalObject_OnChanged(AttachPoint point, Attachment attachment) => AttachPoint.RefreshChildrenGrabbabilities();

    public override bool GetChildGrabbability(int childIndex, AttachPoint childPoint) => !forcePreventChildGrabability
        && !Array.Exists(pointsThatPreventFurtherStacking, static p => p.HasChildren) && base.GetChildGrabbability(childIndex, childPoint);

    public override void OnChildAttached(Attachment attachment)
    {
        if (addedJitterAngle != 0f)
        {
            float twist = SharedRandom.Range(-addedJitterAngle / 2f, addedJitterAngle);
            attachment.ChildItem.Transform.Rotate(new Vector3(0f, positiveAttachJitter ? twist : -twist, 0f));
            positiveAttachJitter = !positiveAttachJitter;
        }
        base.OnChildAttached(attachment);
    }

    public override void OnChildDetached(Attachment attachment)
    {
        if (addedJitterAngle != 0f) positiveAttachJitter = !positiveAttachJitter;
        base.OnChildDetached(attachment);
    }

    protected override float SpacingBelow(int place) => Spacing;

    /// <summary>The pile closes up, and everything stays as askew as it lay.</summary>
    protected override void Realign(Attachment attachment) { }
}
