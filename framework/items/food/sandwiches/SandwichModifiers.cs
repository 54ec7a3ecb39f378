namespace QuillfenVR;

/// <summary>On the outer faces of slices and sandwiches: nothing gets too tall, and of two held ones the thinner hangs on the thicker.</summary>
public class AttachPointSandwichFaceModifier : AttachPointParentModifier
{
    public override bool CanAcceptChild(AttachPoint childPoint)
    {
        if (childPoint.Thickness + AttachPoint.Thickness > SandwichManager.Instance.MaxSandwichThickness) return false;
        if (SandwichManager.Instance.IsOnPile(AttachPoint.AttachItem) && !CanLieOnPile(childPoint.AttachItem, AttachPoint.AttachItem)) return false;

        bool couldBeEither = AttachPoint.AttachItem.IsGrabbed && childPoint.AttachItem.IsGrabbed && IsNeutral(AttachPoint) && IsNeutral(childPoint);
        return !couldBeEither || childPoint.Thickness <= AttachPoint.Thickness;

        // One more of their kind belongs onto the pile itself.
        static bool CanLieOnPile(AttachItem item, AttachItem slice) =>
            slice.ParentPoint.LastAttachedItem == slice
            && item.WorldItem.Data != slice.WorldItem.Data
            && item.WorldItem.GetPropertyItem<SandwichSliceItem>() is not null;

        static bool IsNeutral(AttachPoint point) => point._AllowedRelations[0].Role == AttachRelationRole.Neutral;
    }
}

/// <summary>On the two piles that make a sandwich: only what lies outside comes off.</summary>
public class AttachPointSandwichStackModifier : AttachPointStackModifier
{
    [Authored] private SandwichItem sandwich;

    public override bool GetChildGrabbability(int childIndex, AttachPoint childPoint) =>
        SandwichManager.Instance
        && sandwich.MaySlicesBeTaken
        && childIndex + 1 == AttachPoint.NumAttachments
        && sandwich.GetOuterSliceGrabbability(AttachPoint);
}
