/*
 * Builds a slice's attach points for other slices and for sauce, and decides when they may be
 * used. FlexibleAwake makes the parts through SandwichManager, OnEnabled subscribes to their
 * events, and the Configure methods set roles and switch faces on or off. Something put on a base
 * leads to BecomeSandwich, which waits a frame; when the slice itself is attached or detached, its
 * orientation, shape and usable faces change instead. All this works on two Side objects, whose
 * fields stay null for parts that the slice type lacks.
 */
namespace QuillfenVR;

// What may stick to a slice's two faces. Sauce piles up on a stack of its own, and the face rises with it.
public partial class SandwichSliceItem
{
    private sealed class Side(SandwichFaceOrientation orientation)
    {
        public readonly SandwichFaceOrientation Orientation = orientation;
        public readonly float Up = orientation == SandwichFaceOrientation.Top ? 1f : -1f;

        // None where the type has no such side, or takes no sauce.
        public AttachPoint Face, SplatStack;
        public SandwichSplatReceiver Receiver;

        public void Configure(bool allowAttaching, AttachRelationRole attachRole, bool allowSplatting)
        {
            // Callers can configure both sides without asking whether the slice type has them.
            if (Face is null) return;

            // AttachPointSandwichFaceModifier reads the role from this same first entry: when two
            // held slices are both Neutral, the child may not be the thicker one.
            Face._AllowedRelations[0].Role = attachRole;
            Face.SceneObject.SetActive(allowAttaching);
            if (SplatStack is not null) SplatStack.SceneObject.SetActive(allowSplatting);
        }
    }

    private readonly Side top = new(SandwichFaceOrientation.Top), bottom = new(SandwichFaceOrientation.Bottom);
    private Side[] sides;

    public AttachPoint TopFaceAttachPoint => top.Face;
    public AttachPoint BottomFaceAttachPoint => bottom.Face;
    public AttachPoint TopSplatStack => top.SplatStack;
    public AttachPoint BottomSplatStack => bottom.SplatStack;
    public SandwichSplatReceiver TopSplatReceiver => top.Receiver;
    public SandwichSplatReceiver BottomSplatReceiver => bottom.Receiver;

    /// <summary>Of a slice that can be both: at the bottom as a base, at the top as a cap.</summary>
    public SandwichFaceOrientation BaseCapOrientation { get; private set; } = SandwichFaceOrientation.Bottom;

    /// <summary>
    /// Built on first use, because a field initializer can't refer to other instance fields.
    /// </summary>
    private Side[] Sides => sides ??= [top, bottom];

    private void MakeParts(Side side)
    {
        var manager = SandwichManager.Instance;
        float height = HeightOf(side);
        side.Face = manager.CreateFaceAttachPoint(Transform, height, side.Orientation, IntegratedThickness);
        // These types get a face but no stack or receiver, hence the null tests on both elsewhere.
        if (sliceType is SandwichSliceType.Content or SandwichSliceType.Cap or SandwichSliceType.Splat) return;

        side.SplatStack = manager.CreateSplatStack(Transform, height, side.Orientation);
        side.Receiver = manager.CreateSplatReceiver(side.Orientation, side.SplatStack, side.SplatStack);
        side.Receiver.SetRadius(radius);
        manager.CreateStackPrecisionInteractable(side.SplatStack);
    }

    /// <summary>
    /// Uses the loose thickness: with a centre offset of 0.01 and a thickness of 0.04 the top lies
    /// at 0.03 and the bottom at -0.01. MoveFaces scales the result for a squished slice.
    /// </summary>
    private float HeightOf(Side side) => centerOffset + (side.Up * thickness * 0.5f);

    // ---- when they may be used ----
    public void ConfigureTopFace(bool allowAttaching, AttachRelationRole attachRole, bool allowSplatting) =>
        top.Configure(allowAttaching, attachRole, allowSplatting);
    public void ConfigureBottomFace(bool allowAttaching, AttachRelationRole attachRole, bool allowSplatting) =>
        bottom.Configure(allowAttaching, attachRole, allowSplatting);

    public void ConfigureFacesForLooseSlice()
    {
        // Sauce gets its usable face from StickByFace, according to the side it hangs by.
        if (sliceType == SandwichSliceType.Splat) return;

        var role = sliceType switch
        {
            SandwichSliceType.Base => AttachRelationRole.Parent,
            SandwichSliceType.BaseContent or SandwichSliceType.BaseCap => AttachRelationRole.Neutral,
            _ => AttachRelationRole.Child,
        };
        bool isBoth = sliceType == SandwichSliceType.BaseCap;
        // A BaseCap offers one face at a time: its top while it is a base (Bottom), its underside
        // while it is a cap (Top).
        top.Configure(!isBoth || BaseCapOrientation == SandwichFaceOrientation.Bottom, role, allowSplatting: true);
        bottom.Configure(!isBoth || BaseCapOrientation == SandwichFaceOrientation.Top, role, allowSplatting: true);
    }

    /// <summary>Under the sandwich's middle a slice hangs by its top, above it stands on its bottom.</summary>
    public void ConfigureFacesForSandwichIntegration(SandwichFaceOrientation parentFaceOrientation)
    {
        // Touching faces are opposite: a parent face that looks down meets this slice's top. The
        // slice's other face and both sauce stacks are switched off.
        bool isUnder = parentFaceOrientation == SandwichFaceOrientation.Bottom;
        top.Configure(isUnder, AttachRelationRole.Child, allowSplatting: false);
        bottom.Configure(!isUnder, AttachRelationRole.Child, allowSplatting: false);
    }

    public void SetBaseCapOrientation(SandwichFaceOrientation orientation)
    {
        BaseCapOrientation = orientation;
        bool isBase = orientation == SandwichFaceOrientation.Bottom;
        if (top.Face is not null) top.Face.SceneObject.SetActive(isBase);
        if (bottom.Face is not null) bottom.Face.SceneObject.SetActive(!isBase);
        foreach (var thing in activeInBaseMode) thing.SetActive(isBase);
        foreach (var thing in activeInCapMode) thing.SetActive(!isBase);
    }

    /// <summary>
    /// Uses Face.Enabled and the receiver's own object, whereas Configure switches the objects of
    /// face and stack. So enabling again doesn't bring back a face that Configure has turned off.
    /// </summary>
    public void SetSandwichInteractionsEnabled(bool state)
    {
        foreach (var side in Sides)
        {
            if (side.Face is not null) side.Face.Enabled = state;
            if (side.Receiver is not null) side.Receiver.SceneObject.SetActive(state);
        }
    }

    // ---- something was put on this slice ----
    private void FaceAttachPoint_OnChildAttached(AttachPoint face, Attachment attachment)
    {
        // Whichever slice receives the other is the base. The sandwich itself is made a frame
        // later.
        if (sliceType == SandwichSliceType.BaseCap) SetBaseCapOrientation(SandwichFaceOrientation.Bottom);
        if (IsValidBaseSlice) BecomeSandwich();
    }

    private void SplatStack_OnChildAttached(AttachPoint stack, Attachment attachment)
    {
        // Comes before the base test, because SplattableContent takes sauce too but starts no
        // sandwich.
        MoveFaceOnto(stack);
        if (IsValidBaseSlice) BecomeSandwich();
    }

    private void SplatStack_OnChildDetached(AttachPoint stack, Attachment attachment) => MoveFaceOnto(stack);

    private void MoveFaceOnto(AttachPoint stack)
    {
        (stack == top.SplatStack ? top : bottom).Face.Transform.LocalPosition = stack.Transform.LocalPosition;
        RecalculateThickness();
    }

    /// <summary>With the sauce on it.</summary>
    public void RecalculateThickness()
    {
        // Sauce on both sides goes into one sum: a slice of 0.03 with two splats of 0.002 on top
        // and one below gives 0.036.
        float whole = IntegratedThickness;
        foreach (var side in Sides)
            if (side.SplatStack is { IsParent: true } stack)
                foreach (var splat in stack.AttachedPoints) whole += splat.Thickness;
        // Face and stack both carry the whole height, since the face modifier adds the thicknesses
        // of parent and child and compares the sum with MaxSandwichThickness.
        foreach (var side in Sides)
        {
            if (side.Face is not null) side.Face.Thickness = whole;
            if (side.SplatStack is not null) side.SplatStack.Thickness = whole;
        }
    }

    // ---- this slice was put on something ----
    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        // While a sandwich stacks this slice, the attachment must not change its orientation,
        // squishing or enabled faces.
        if (sandwichBeingIntegratedInto != null) return;

        bool isByFace = attachment.ChildPoint == top.Face || attachment.ChildPoint == bottom.Face;
        if (isByFace) StickByFace(attachment.ChildPoint);
        else if (SandwichManager.Instance && !SandwichManager.Instance.DoesParentRelationSupportSandwichInteractions(attachment.RelationData))
        {
            SetSandwichInteractionsEnabled(false);
            // Has to follow the call above, which disables both faces: on a pile the top stays
            // open to a slice of another kind, while the receivers stay off.
            if (IsValidBaseSlice && top.Face is not null && SandwichManager.Instance.IsOnPile(item)) top.Face.Enabled = true;
        }
        // If no effects were played on attaching, the shape is set at once, without animation or
        // sound.
        if (isByFace || Array.IndexOf(otherSquishableRelations, attachment.RelationData) >= 0)
            SetSquished(true, immediate: !attachment.WereEffectsPlayedOnAttach);
    }

    private void StickByFace(AttachPoint face)
    {
        if (sliceType == SandwichSliceType.BaseCap) SetBaseCapOrientation(SandwichFaceOrientation.Top);
        if (sliceType != SandwichSliceType.Splat) return;

        // Only the face that the sauce sticks by stays active, so nothing can be attached to its
        // other side.
        foreach (var side in Sides) side.Configure(side.Face == face, AttachRelationRole.Child, allowSplatting: false);
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        // Stands before the integration test, so that interactions also come back when the slice
        // is detached while a sandwich takes it in.
        if (attachment.ChildPoint != top.Face && attachment.ChildPoint != bottom.Face) SetSandwichInteractionsEnabled(true);
        if (sandwichBeingIntegratedInto != null) return;

        // BaseCapOrientation is kept, so a cap that was taken off still offers its underside.
        ConfigureFacesForLooseSlice();
        SetSquished(false, immediate: false);
    }
}
