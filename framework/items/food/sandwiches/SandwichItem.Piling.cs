/*
 * Distributes the ordered slice list over two piles that start at the sandwich's middle, then
 * works out what may still be stuck on or pulled off. AddSlices only extends and orders the list;
 * Rebuild must follow to move the slices. Rebuild measures the anchor, takes the slices from their
 * old places, poses the sandwich, piles from the middle outward and ends with PlaceFaces. While it
 * runs, isRebuilding keeps the pile handlers from rereading a half-built sandwich.
 */
namespace QuillfenVR;

// Puts all slices anew onto the two piles, without anybody seeing it: neither the sandwich nor the hand that holds it moves.
public partial class SandwichItem
{
    /// <summary>What stays in its place.</summary>
    public enum RebuildAnchorMode { Middle, Bottom, Top }

    /// <summary>
    /// Lowest y of a pile's forward axis at which an ambiguous sandwich still gives up that pile's
    /// outer slice; for a unit vector, about 9 degrees below level.
    /// </summary>
    private const float LeastUp = -0.15f;

    private bool isRebuilding;
    /// <summary>
    /// Counted anew by TakeOver in each Rebuild; GetOuterSliceGrabbability uses it to hold back a
    /// sole base slice.
    /// </summary>
    private int numBaseSlices;

    /// <summary>Metres.</summary>
    public float TotalThickness { get; private set; }

    /// <summary>Nothing in it tells top from bottom.</summary>
    public bool IsDirectionallyAmbiguous { get; private set; } = true;

    /// <summary>Lists slices, and the sauce on them. They are ordered along the new axis, or stay as given when it is zero.</summary>
    public void AddSlices(SandwichSliceItem[] newSlices, Vector3 newUpAxis)
    {
        foreach (var slice in newSlices)
        {
            Add(slice);
            AddAllOn(slice.TopSplatStack);
            AddAllOn(slice.BottomSplatStack);
        }
        slices.RemoveAll(static s => s == null);
        if (newUpAxis.LengthSquared >= 1e-10f)
        {
            // Only the sign counts: a dot product of 0.3 sorts along Transform.Up, one of -0.3 or
            // 0 along its opposite, which turns the order of the list round.
            var up = Transform.Up * (Vector3.Dot(newUpAxis, Transform.Up) > 0f ? 1f : -1f);
            slices.Sort((a, b) => Vector3.Dot(a.Middle, up).CompareTo(Vector3.Dot(b.Middle, up)));
        }
        ApplyContentsAffix();
        StateChanged();

        void Add(SandwichSliceItem slice)
        {
            // Children of a splat stack that aren't slices arrive as null, and a slice already
            // listed keeps its one entry.
            if (slice == null || slices.Contains(slice)) return;

            slice.GiveWay();
            slices.Add(slice);
        }

        void AddAllOn(AttachPoint stack)
        {
            // For a null stack the comparison is false, and the loop doesn't run.
            for (int i = 0; i < stack?.NumChildren; i++) Add(stack.GetAttachedItem(i).WorldItem.GetPropertyItem<SandwichSliceItem>());
        }
    }

    public void Rebuild(RebuildAnchorMode anchorMode)
    {
        slices.RemoveAll(static s => s == null);
        if (slices.Count < 2)
        {
            Log.Error("Attempting to rebuild sandwich with fewer than 2 slices. This should never happen.", this);
            return;
        }
        isRebuilding = true;
        var hand = LetGo(attachItem);
        // Measured before TakeOver and SetPose, which can move the slices whose positions it
        // reads.
        var (place, up) = FindAnchor(anchorMode);
        attachItem.AddPhysicsOperationsSuppressor(this);
        DropStrangers(topContentStack);
        DropStrangers(bottomContentStack);
        // The upper pile gets the odd one: of five slices, 0 and 1 go down, and 2, 3 and 4 go up.
        int middle = slices.Count / 2;
        TakeOver(middle, ref hand);

        // Aligns the sandwich with the new axis but keeps its heading, by projecting the old
        // forward onto the plane across that axis.
        Transform.SetPose(place, Quaternion.LookRotation(Vector3.ProjectOnPlane(Transform.Forward, up), up));
        // Backwards, because place 0 of a pile is next to the middle: slice 1 is piled before
        // slice 0.
        for (int i = middle - 1; i >= 0; i--) Pile(slices[i], bottomContentStack, middle - 1 - i);
        for (int i = middle; i < slices.Count; i++) Pile(slices[i], topContentStack, i - middle);
        if (slices.Count == 2)
        {
            // With two slices, the faces that meet name each other as last parent; with more, Pile
            // names the sandwich's outer face.
            var (under, over) = (slices[0].TopFaceAttachPoint, slices[1].BottomFaceAttachPoint);
            under._ForceSetLastAttachedParentStillInRange(over);
            over._ForceSetLastAttachedParentStillInRange(under);
        }
        attachItem.RemovePhysicsOperationsSuppressor(this);
        attachItem.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        PlaceFaces();
        if (hand != null) hand.ReGrabGrabbable(GrabbableItem);
        isRebuilding = false;
        StateChanged();
    }

    /// <summary>Makes the hand forget the item for a moment; what lies near must not take it meanwhile. None when it isn't held.</summary>
    private static InteractionHandController LetGo(AttachItem item)
    {
        if (item.HoldingHand is not { } hand) return null;

        item.UntrackAllParentCandidates();
        item._ForceUpdateParentCandidates();
        hand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
        return hand;
    }

    /// <summary>Where the two piles are to meet, and which way is up.</summary>
    private (Vector3 Place, Vector3 Up) FindAnchor(RebuildAnchorMode mode)
    {
        int middle = slices.Count / 2;
        float scale = Transform.WorldScale.x;
        if (mode == RebuildAnchorMode.Middle)
        {
            var between = slices[1].Middle - slices[0].Middle;
            var slice = slices[middle];
            // The middle slice starts the upper pile, so its lower side marks the meeting place.
            // If it lies upside down, that is its top face; a missing face is replaced by the
            // other.
            bool isUpright = Vector3.Dot(between, slice.Transform.Up) > 0f;
            var face = (isUpright ? slice.BottomFaceAttachPoint : slice.TopFaceAttachPoint) ?? slice.TopFaceAttachPoint ?? slice.BottomFaceAttachPoint;
            return (face.Transform.Position, between.Normalized);
        }
        bool fromBottom = mode == RebuildAnchorMode.Bottom;
        var up = (fromBottom ? slices[0] : slices[^1]).Transform.Up;
        var start = (fromBottom ? slices[0].TopFaceAttachPoint : slices[^1].BottomFaceAttachPoint).Transform.Position;
        float thickness = 0f;
        for (int i = fromBottom ? 0 : middle; i < (fromBottom ? middle : slices.Count); i++) thickness += slices[i].IntegratedThickness;
        return (start + (up * (fromBottom ? 1f : -1f) * thickness * scale), up);
    }

    private void DropStrangers(AttachPoint stack)
    {
        // From the end, as detaching shortens the list of children.
        for (int i = stack.NumChildren - 1; i >= 0; i--)
        {
            var item = stack.GetAttachedItem(i);
            if (item.WorldItem.GetPropertyItem<SandwichSliceItem>() is not { } slice || !slices.Contains(slice))
                item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        }
    }

    /// <summary>Takes the slices from wherever they are, also out of hands.</summary>
    private void TakeOver(int middle, ref InteractionHandController hand)
    {
        (numBaseSlices, TotalThickness) = (0, 0f);
        contentsItem.ClearChildren();
        for (int i = 0; i < slices.Count; i++)
        {
            var (slice, item) = (slices[i], slices[i].AttachItem);
            contentsItem.AddChild(slice.WorldItem);
            if (slice.IsValidBaseSlice) numBaseSlices++;
            TotalThickness += slice.IntegratedThickness;
            // The first hand found is kept and grabs the whole sandwich at the end of Rebuild; the
            // sandwich's own hand has precedence.
            hand ??= LetGo(item);
            slice.BeginSandwichIntegration(this);
            // A slice already on the right pile stays attached and gets only its index in Pile.
            // When two on top turn four slices into six, the middle goes from 2 to 3, so slice 2
            // must change piles.
            if (!item.HasParent || item.ParentPoint == (i < middle ? bottomContentStack : topContentStack)) continue;

            // It has no body of its own, and needs none between two piles.
            if (!item.PhysicsItem.HasRigidbody) item.AddPhysicsOperationsSuppressor(this);
            item.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
        }
    }

    private void Pile(SandwichSliceItem slice, AttachPoint stack, int place)
    {
        bool isUnder = stack == bottomContentStack;
        // SetSandwichInteractionsEnabled may have switched the pile off; it is on while the slice
        // is attached and then gets its former state back.
        var (wasEnabled, outerFace) = (stack.Enabled, isUnder ? bottomFaceAttachPoint : topFaceAttachPoint);
        stack.Enabled = true;
        slice.ConfigureFacesForSandwichIntegration(isUnder ? SandwichFaceOrientation.Bottom : SandwichFaceOrientation.Top);
        var face = isUnder ? slice.TopFaceAttachPoint : slice.BottomFaceAttachPoint;
        // Such as the sandwich that its slices have just left, or what came onto its other face in the same moment.
        foreach (var side in (AttachPoint[])[slice.TopFaceAttachPoint, slice.BottomFaceAttachPoint])
            if (side is { HasChildren: true }) DropStrangers(side);
        if (face.ParentPoint != stack && face.ForceAttachTo(stack, playEffects: false, mute: false) == null)
            Log.Error("Slice failed to integrate into sandwich. This is BAAAAAD and should not happen. Talk to Vosk.", slice);
        stack.SetAttachedPointIndex(face, Math.Min(place, stack.NumChildren - 1)); // one before it may have failed
        slice.EndSandwichIntegration();
        if (slices.Count > 2) face._ForceSetLastAttachedParentStillInRange(outerFace);
        slice.AttachItem.RemovePhysicsOperationsSuppressor(this);
        if (!slice.AttachItem.HasParent) slice.WorldItem.PutIntoWorld(); // or it would lie there without a body
        stack.Enabled = wasEnabled;
    }

    // ---- the outer faces ----
    private void PlaceFaces()
    {
        foreach (var point in (AttachPoint[])[topContentStack, bottomContentStack, topFaceAttachPoint, bottomFaceAttachPoint]) point.Thickness = TotalThickness;
        topContentStack.ForceRealignChildren();
        bottomContentStack.ForceRealignChildren();
        topFaceAttachPoint.Transform.LocalPosition = topContentStack.Transform.LocalPosition;
        bottomFaceAttachPoint.Transform.LocalPosition = bottomContentStack.Transform.LocalPosition;
        topSplatReceiver.SetRadius(TopSlice.IntegratedRadius);
        bottomSplatReceiver.SetRadius(BottomSlice.IntegratedRadius);
        RefreshSplatReceiverBiteRatios();

        var (highest, lowest) = (TopSlice.SliceType, BottomSlice.SliceType);
        // A BaseCap settles the direction only against a different type at the other end: Content
        // over BaseCap is clear, BaseCap over BaseCap is ambiguous.
        bool isOneBoth = highest != lowest && (highest == SandwichSliceType.BaseCap || lowest == SandwichSliceType.BaseCap);
        IsDirectionallyAmbiguous = highest != SandwichSliceType.Cap && lowest != SandwichSliceType.Base && !isOneBoth;
        if (highest == SandwichSliceType.Base) Log.Error($"Top slice of sandwich is of type {highest}. This should never happen.", this);
        if (lowest == SandwichSliceType.Cap) Log.Error($"Bottom slice of sandwich is of type {lowest}. This should never happen.", this);

        // Open reads IsDirectionallyAmbiguous, so this must come after it is set. A face that
        // closes keeps its old role.
        Open(topFaceAttachPoint, TakesMore(highest), AttachRelationRole.Parent);
        Open(bottomFaceAttachPoint, TakesMore(lowest), AttachRelationRole.Child);
        bottomSplatReceiver.SceneObject.SetActive(TakesMore(lowest));
        topContentStack.RefreshChildrenGrabbabilities();
        bottomContentStack.RefreshChildrenGrabbabilities();

        static bool TakesMore(SandwichSliceType type) =>
            type is SandwichSliceType.Content or SandwichSliceType.BaseContent or SandwichSliceType.SplattableContent or SandwichSliceType.Splat;

        void Open(AttachPoint face, bool isOpen, AttachRelationRole role)
        {
            if (isOpen) face._AllowedRelations[0].Role = IsDirectionallyAmbiguous ? AttachRelationRole.Neutral : role;
            face.SceneObject.SetActive(isOpen);
        }
    }

    /// <summary>Whether the outermost slice of a pile may be pulled off.</summary>
    public bool GetOuterSliceGrabbability(AttachPoint stack)
    {
        if (slices.Count == 0 || (IsDirectionallyAmbiguous && stack.Transform.Forward.y < LeastUp)) return false;

        bool isTop = stack == topContentStack;
        // Where the direction is clear, the top slice may go, the bottom one only if it is no
        // valid base.
        if (!IsDirectionallyAmbiguous) return isTop || !BottomSlice.IsValidBaseSlice;

        // With one base slice and one other, the other may go but the base may not; with two base
        // slices, either may.
        return !(isTop ? TopSlice : BottomSlice).IsValidBaseSlice || numBaseSlices != 1;
    }
}
