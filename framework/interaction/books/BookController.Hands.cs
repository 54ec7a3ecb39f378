namespace QuillfenVR;

// Which hand holds what: the book, a cover, and how the two change places.
public partial class BookController
{
    private const float HAND_TRANSFER_PULL_THRESHOLD = 0.04f;
    private const float SIDE_GRIP_BOUNDS_LATERAL_MARGIN = 0.12f, SIDE_GRIP_BOUNDS_DEPTH_MARGIN = 0.09f;
    private const float DegreesBeforeItOpens = 5f, FollowSpeed = 20f;
    private const int SmoothedRates = 3;

    // Openness per second over the last frames.
    private readonly List<float> openingRates = new(SmoothedRates + 1);
    private float prevOpenness;

    // Within these a hand still grips a side, in its pivot's space.
    private Bounds sideGripBounds, closedSideGripBounds;
    private Vector3 pivotSpaceGrabPosOnManipStart;
    private bool allowHandTransferForThisGrab;
    private InteractionHandController prevGrabbingHand;

    private static bool IsOneHandMode => OneHandManager.Instance && OneHandManager.Instance.IsOneHandMode;

    private void DeriveGripBounds()
    {
        const float lateral = SIDE_GRIP_BOUNDS_LATERAL_MARGIN, depth = SIDE_GRIP_BOUNDS_DEPTH_MARGIN;
        sideGripBounds = Grown(new(2f * lateral, 2f * depth, lateral), new(0f, 0f, lateral / 2f));
        closedSideGripBounds = Grown(new(2f * lateral, depth, lateral), new(0f, depth / 2f, lateral / 2f));

        Bounds Grown(Vector3 by, Vector3 shift) => new(sideBounds.center + shift, sideBounds.extents + (by / 2f));
    }

    private void Listen(bool listens)
    {
        foreach (var side in sides)
        {
            if (side.grabbable is null) continue;

            side.grabbable.OnGrabbed -= ControlPoint_OnGrabbed;
            side.grabbable.OnReleased -= ControlPoint_OnReleased;
            side.grabbable.OnGrabbedUpdate -= ControlPoint_OnGrabbedUpdate;
            if (side.content is { WorldItem: { } content }) content.OnPropertyItemChangedState -= Content_OnPropertyItemChangedState;
            if (!listens) continue;

            side.grabbable.OnGrabbed += ControlPoint_OnGrabbed;
            side.grabbable.OnReleased += ControlPoint_OnReleased;
            side.grabbable.OnGrabbedUpdate += ControlPoint_OnGrabbedUpdate;
            if (side.content is { WorldItem: { } item }) item.OnPropertyItemChangedState += Content_OnPropertyItemChangedState;
        }
        if (attachItem is not null)
        {
            attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
            attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
            if (listens)
            {
                attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
                attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
            }
        }
        if (PickupableItem is not { } book) return;

        book.OnGrabbed -= Book_OnGrabbed;
        book.OnGrabbedWasNotSwappedBetweenHands -= Book_OnGrabbedWasNotSwappedBetweenHands;
        book.OnReleasedWasNotSwappedBetweenHands -= Book_OnReleasedWasNotSwappedBetweenHands;
        if (!listens) return;

        book.OnGrabbed += Book_OnGrabbed;
        book.OnGrabbedWasNotSwappedBetweenHands += Book_OnGrabbedWasNotSwappedBetweenHands;
        book.OnReleasedWasNotSwappedBetweenHands += Book_OnReleasedWasNotSwappedBetweenHands;
    }

    public int GetSideIndex(GrabbableItem grabbable) => Array.FindIndex(sides, s => s.grabbable == grabbable);

    /// <summary>The covers are handles only while a hand holds the book, and nothing else does.</summary>
    public void UpdateSideGrabbabilities()
    {
        bool canOpen = !IsLocked && IsHeld && (attachItem == null || !attachItem.HasParent);
        foreach (var side in sides)
        {
            if (!canOpen) side.grabbable.LeaveHand(applyReleaseForces: true);
            side.fullHoldTrigger.SceneObject.SetActive(!canOpen);
            side.shrunkenHoldTrigger.SceneObject.SetActive(canOpen);
            side.grabbable.Enabled = canOpen;
        }
        RecalculateColliders();
    }

    // ---- a cover in the hand ----
    private void ControlPoint_OnGrabbed(GrabbableItem cover, InteractionHandController hand)
    {
        StopSettling();
        int side = GetSideIndex(cover);
        if (openSideIndex < 0) openSideIndex = side;
        else if (openSideIndex != side) SwitchOpenSides();
        pivotSpaceGrabPosOnManipStart = OpenSide.pivot.ToLocalPoint(hand.GetGrabPointPos());
        allowHandTransferForThisGrab = true;
        prevOpenness = Openness;
    }

    private void ControlPoint_OnGrabbedUpdate(GrabbableItem cover, InteractionHandController hand)
    {
        if (openSideIndex < 0 || Time.Delta <= 0f) return;

        float target = Maths.Clamp01((AngleAroundHinge(OpenSide.offset.ToLocalPoint(hand.GetGrabPointPos())) - DegreesBeforeItOpens) / 180f);
        SetOpenness(Maths.Lerp(Openness, target, FollowSpeed * Time.Delta));
        openingRates.Add((Openness - prevOpenness) / Time.Delta);
        if (openingRates.Count > SmoothedRates) openingRates.RemoveAt(0);
        prevOpenness = Openness;

        var grip = OpenSide.pivot.ToLocalPoint(hand.GetGrabPointPos());
        if (!sideGripBounds.Contains(grip)) hand.TryRelease(applyReleaseForces: true, forced: true);
        else if (Openness is > 0.2f and < 0.8f) allowHandTransferForThisGrab = false;
        else if (allowHandTransferForThisGrab && Openness is < 0.1f or > 0.9f && IsPulledAway(grip)) TransferToOpeningHand(hand, snap: true);
    }

    /// <summary>0 along the shut cover, 180 along the open one.</summary>
    private static float AngleAroundHinge(Vector3 hand)
    {
        if (hand.y == 0f && hand.z == 0f) return 0f;

        float angle = MathF.Atan2(hand.y, hand.z) * Maths.ToDegrees;
        return angle >= 0f ? angle : angle < -90f ? 180f : 0f;
    }

    private bool IsPulledAway(Vector3 grip)
    {
        float along = grip.z - pivotSpaceGrabPosOnManipStart.z, aside = grip.x - pivotSpaceGrabPosOnManipStart.x;
        return along > 0f && (along * along) + (aside * aside) >= HAND_TRANSFER_PULL_THRESHOLD * HAND_TRANSFER_PULL_THRESHOLD;
    }

    private void ControlPoint_OnReleased(GrabbableItem cover, InteractionHandController hand)
    {
        FullyOpenOrClose(immediate: false, wasFlicked: true);
        openingRates.Clear();
    }

    public float GetSmoothOpeningRate()
    {
        float sum = 0f;
        foreach (float rate in openingRates) sum += rate;
        return openingRates.Count == 0 ? 0f : sum / openingRates.Count;
    }

    // ---- changing hands ----

    /// <summary>Lets the other side be the one that has opened: the book turns over as a whole, and looks as before.</summary>
    public void SwitchOpenSides()
    {
        if (openSideIndex < 0) return;

        isSwitchingOpenSides = true;
        var hand = IsHeld ? PickupableItem.CurrInteractableHand : null;
        var (openness, next) = (Openness, 1 - openSideIndex); // a book that is let go may shut at once
        if (hand != null) hand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
        SetOpenness(0f);
        openSideIndex = next;
        SetOpenness(openness);

        var pivot = OpenSide.pivot;
        Transform.RotateAround(pivot.Position, pivot.Right, openness * 180f);
        RecalculateColliders();
        if (hand != null) hand.ReGrabGrabbable(PickupableItem);
        isSwitchingOpenSides = false;
    }

    /// <summary>The hand that held a cover now holds the book.</summary>
    public void TransferToOpeningHand(InteractionHandController openingHand, bool snap)
    {
        var offset = snap ? openingHand.GetGrabPointPos() - OpenSide.pivot.ToWorldPoint(pivotSpaceGrabPosOnManipStart) : Vector3.Zero;
        openingHand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
        SwitchOpenSides();
        Transform.Position += offset;
        openingHand.ReGrabGrabbable(GrabbableItem);
        FullyOpenOrClose(immediate: false, wasFlicked: false);
    }

    private void Book_OnGrabbed(GrabbableItem book, InteractionHandController hand)
    {
        if (isSwitchingOpenSides) return;

        // The hand that gave the book away may still grip one of its sides.
        if (prevGrabbingHand != null && prevGrabbingHand != hand && FindSideAt(prevGrabbingHand.GetGrabPointPos()) is { } side)
            prevGrabbingHand.ReGrabGrabbable(side.grabbable);
        prevGrabbingHand = hand;
    }

    private SideInfo FindSideAt(Vector3 grabPoint)
    {
        var grip = Openness > 0f ? sideGripBounds : closedSideGripBounds;
        return Array.Find(sides, s => grip.Contains(s.pivot.ToLocalPoint(grabPoint)));
    }

    private void Book_OnGrabbedWasNotSwappedBetweenHands(GrabbableItem book, InteractionHandController hand)
    {
        if (isSwitchingOpenSides) return;

        UpdateSideGrabbabilities();
        if (IsOneHandMode) OpenByItself(true);
    }

    /// <summary>Opens towards the reader, who has no hand left to do it; or shuts.</summary>
    public void OpenByItself(bool opens)
    {
        if (IsLocked) return;

        if (openOrCloseCoroutine == null && Openness == 0f)
        {
            var head = Rig.Head.Transform.Position;
            openSideIndex = Array.FindIndex(sides, s => Vector3.Dot(head - s.pivot.Position, s.pivot.Up) > 0f);
        }
        Settle(opens, immediate: !IsActive, SpeedWithOneHand);
    }

    private void Book_OnReleasedWasNotSwappedBetweenHands(GrabbableItem book, InteractionHandController hand)
    {
        if (isSwitchingOpenSides) return;

        prevGrabbingHand = null;
        if (IsActive && openSideIndex >= 0 && OpenSide.grabbable.IsCurrInHand)
        {
            TransferToOpeningHand(OpenSide.grabbable.CurrInteractableHand, snap: false);
            return;
        }
        UpdateSideGrabbabilities();
        if (IsOneHandMode) OpenByItself(false);
        else FullyOpenOrClose(immediate: false, wasFlicked: false);
    }

    // ---- on a shelf ----
    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        StopSettling();
        SetOpenness(0f);
        attachment.ParentPoint.ForceRealignChildren();
        UpdateSideGrabbabilities();
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) => UpdateSideGrabbabilities();
}
