namespace QuillfenVR;

/// <summary>On the outer faces of slices and sandwiches: nothing gets too tall, and of two held ones the thinner hangs on the thicker.</summary>
public class AttachPointSandwichFaceModifier : AttachPointParentModifier
{
    private const float UnderFace = 0.004f; // metres

    private static readonly int Solid = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "IgnoreHands", "Water");
    private static readonly RayHit[] Between = new RayHit[16];

    public override bool CanAcceptChild(AttachPoint childPoint)
    {
        if (childPoint.Thickness + AttachPoint.Thickness > SandwichManager.Instance.MaxSandwichThickness) return false;
        if (SandwichManager.Instance.IsOnPile(AttachPoint.AttachItem) && !CanLieOnPile(childPoint.AttachItem, AttachPoint.AttachItem)) return false;

        if (IsAnythingBetween(childPoint)) return false;

        bool couldBeEither = AttachPoint.AttachItem.IsGrabbed && childPoint.AttachItem.IsGrabbed && IsNeutral(AttachPoint) && IsNeutral(childPoint);
        return !couldBeEither || childPoint.Thickness <= AttachPoint.Thickness;

        // One more of their kind belongs onto the pile itself.
        static bool CanLieOnPile(AttachItem item, AttachItem slice) =>
            slice.ParentPoint.LastAttachedItem == slice
            && item.WorldItem.Data != slice.WorldItem.Data
            && item.WorldItem.GetPropertyItem<SandwichSliceItem>() is not null;

        static bool IsNeutral(AttachPoint point) => point._AllowedRelations[0].Role == AttachRelationRole.Neutral;
    }

    /// <summary>As a pan that stands on a pile of pancakes, with an egg in it.</summary>
    private bool IsAnythingBetween(AttachPoint childPoint)
    {
        var (from, to) = (Under(childPoint), Under(AttachPoint));
        int count = Physics.RaycastAll(from, (to - from).Normalized, Between, Vector3.Distance(from, to), Solid);
        for (int i = 0; i < count; i++)
            if (!IsPartOf(childPoint.AttachItem, Between[i]) && !IsPartOf(AttachPoint.AttachItem, Between[i])) return true;
        return false;

        static Vector3 Under(AttachPoint face) => face.Transform.Position - (face.Transform.Forward * UnderFace);

        static bool IsPartOf(AttachItem item, in RayHit hit)
        {
            while (item is { HasParent: true }) item = item.ParentItem;
            return hit.Collider.Transform.IsBelow(item.Transform);
        }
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
