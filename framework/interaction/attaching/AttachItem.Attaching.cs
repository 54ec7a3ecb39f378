using QuillfenVR.SceneManagement;

namespace QuillfenVR;

// In the hand: where would it attach? Letting go, pulling off, and what follows from it for the item's body.
public partial class AttachItem
{
    public const float DETACHING_HAPTIC_BASE_INTENSITY = 240f;

    /// <summary>Metres that a hand can be ahead of an item which its parent still holds back.</summary>
    public const float DETACH_HAND_BREAK_DIST = 0.2f;
    public const float DETACH_HAND_BREAK_SQR_DIST = DETACH_HAND_BREAK_DIST * DETACH_HAND_BREAK_DIST;

    /// <summary>Seconds after a release in which two loose items still attach by themselves.</summary>
    public const float LOOSE_ITEM_FORCE_ATTACH_RELEASE_TIMEOUT = 1f;

    private const float DetachingHapticLength = 0.01f;

    // In the order in which they came near.
    private readonly List<Attachment> parentCandidates = [];
    private Attachment bestParentCandidate;

    // How the item hung, and lay in the hand, when the hand closed around it.
    private Vector3 alignPosOffsetFromParentOnBeginDetach, posRelToHandHandOnBeginDetach;
    private Quaternion alignRotOffsetFromParentOnBeginDetach = Quaternion.Identity, rotRelToHandOnBeginDetach = Quaternion.Identity;
    private float lastDetachingHapticDistance;
    private int lastInUse = -2;

    /// <summary>What letting go would attach the held item to.</summary>
    public Attachment BestParentCandidate => bestParentCandidate;

    /// <summary>Off while something carries it: then neither it nor another attaches by mere touch.</summary>
    public bool AttachesByItself { get; set; } = true;

    // ---- candidates ----

    /// <summary>One of the item's points has come near another. A loose item may attach to it at once.</summary>
    public void _TrackParentCandidate(AttachPoint localPoint, AttachPoint otherPoint, AttachRelationData relationData)
    {
        if (relationData.ProgrammaticAttachOnly || IsTracked(localPoint, otherPoint, relationData)) return;

        var attachment = new Attachment(otherPoint, localPoint, relationData);
        parentCandidates.Add(attachment);
        otherPoint._TrackChildCandidate(attachment);

        bool wasJustThere = localPoint._LastAttachedParentPointStillInRange == otherPoint;
        if (!wasJustThere && !IsGrabbed && Time.FrameCount - lastInUse > 1 && attachment.IsClearToAttach && MayAttachByItself(otherPoint.AttachItem, relationData))
            AttachPoint._PerformAttachment(attachment, playEffects: true, mute: false);
    }

    private bool IsTracked(AttachPoint localPoint, AttachPoint otherPoint, AttachRelationData relationData)
    {
        foreach (var known in parentCandidates)
            if (known.ChildPoint == localPoint && known.ParentPoint == otherPoint && ReferenceEquals(known.RelationData, relationData)) return true;
        return false;
    }

    /// <summary>Things that lie about together don't stick: one of them must have just come out of a hand.</summary>
    private bool MayAttachByItself(AttachItem other, AttachRelationData relationData)
    {
        if (!AttachesByItself || !other.AttachesByItself) return false;

        bool areBothLoose = relationData.MustBeRecentlyReleasedToAutoAttach && IsLooseGrabbable(this) && IsLooseGrabbable(other);
        return !areBothLoose || WasJustReleased(GrabbableItem) || WasJustReleased(other.GrabbableItem);

        static bool IsLooseGrabbable(AttachItem item) =>
            item.GrabbableItem != null && !item.GrabbableItem.IsCurrInHand && item.physicsItem != null && item.physicsItem.IsPhysicallySimulated;

        static bool WasJustReleased(GrabbableItem item) => Time.Now - item.TimeOfLastRelease <= LOOSE_ITEM_FORCE_ATTACH_RELEASE_TIMEOUT;
    }

    public void _UntrackParentCandidate(AttachPoint localPoint, AttachPoint otherPoint)
    {
        foreach (var candidate in parentCandidates)
        {
            if (candidate.ChildPoint != localPoint || candidate.ParentPoint != otherPoint) continue;

            UntrackParentCandidate(candidate);
            return;
        }
    }

    public void UntrackParentCandidate(Attachment attachment)
    {
        parentCandidates.Remove(attachment);
        if (attachment.ParentPoint is not null) attachment.ParentPoint._UntrackChildCandidate(attachment);
    }

    public void UntrackAllParentCandidates()
    {
        for (int i = 0; i < parentCandidates.Count; i++) parentCandidates[i].ParentPoint._UntrackChildCandidate(parentCandidates[i]);
        parentCandidates.Clear();
    }

    /// <summary>Chooses the nearest parent that would take the item now; of equally near ones, the latest. A pointer says which is meant.</summary>
    public void UpdateParentCandidates()
    {
        var meant = HoldingHand?.Guide?.Slot;
        Attachment best = null;
        float nearest = float.PositiveInfinity;
        for (int i = parentCandidates.Count - 1; i >= 0; i--)
        {
            var candidate = parentCandidates[i];
            var (child, parent) = (candidate.ChildPoint, candidate.ParentPoint);
            if (child == null || parent == null || !child.IsFreeToBeChild || !parent.IsFreeToBeParent)
            {
                UntrackParentCandidate(candidate);
                continue;
            }
            // Not where the other item is about to hang on this one.
            bool isOtherWayRound = parent.AttachItem.bestParentCandidate is { } theirs && theirs.ParentPoint == child;
            float distance = parent == meant ? -1f : candidate.SqrDistance;
            if (isOtherWayRound || !candidate.IsClearToAttach || distance >= nearest) continue;

            (best, nearest) = (candidate, distance);
        }
        if (best != bestParentCandidate) SetBestParentCandidate(best);
    }

    /// <summary>What has become a part of this item can't hold it, too: both hands may let go at once.</summary>
    private void ForgetParentsBelow()
    {
        for (int i = parentCandidates.Count - 1; i >= 0; i--)
            if (IsBelow(parentCandidates[i])) UntrackParentCandidate(parentCandidates[i]);
        if (bestParentCandidate is { } best && IsBelow(best)) SetBestParentCandidate(null);

        bool IsBelow(Attachment candidate) => candidate.ParentPoint.Alive is { } point && point.Transform.IsBelow(Transform);
    }

    public void _ForceUpdateParentCandidates() => UpdateParentCandidates();

    private void SetBestParentCandidate(Attachment best)
    {
        if (bestParentCandidate is { } old && old.ParentItem != null)
        {
            old._SetHighlightState(false);
            StopWatchingReleaseOf(old.ParentItem);
        }
        bestParentCandidate = best;
        if (best != null)
        {
            best._SetHighlightState(true);
            if (best.ParentItem.GrabbableItem != null)
                best.ParentItem.GrabbableItem.OnReleasedWasNotSwappedBetweenHands += BestParentCandidateItem_OnReleasedWasNotSwappedBetweenHands;
        }
        OnBestParentCandidateChanged?.Invoke(this, best);
    }

    private void StopWatchingReleaseOf(AttachItem candidateItem)
    {
        if (candidateItem.GrabbableItem != null)
            candidateItem.GrabbableItem.OnReleasedWasNotSwappedBetweenHands -= BestParentCandidateItem_OnReleasedWasNotSwappedBetweenHands;
    }

    // ---- held ----
    private void GrabbableItem_OnGrabbedLateUpdate(GrabbableItem item, InteractionHandController hand) => InHandUpdate();

    /// <summary>For what is in use without being held, such as a glove: called each frame, it finds its place as in a hand, and doesn't go there by itself.</summary>
    public void _ForceInHandUpdate()
    {
        lastInUse = Time.FrameCount;
        InHandUpdate();
    }

    public void InHandUpdate()
    {
        if (HasParent)
        {
            UpdateDetaching();
            return;
        }
        UpdateParentCandidates();
        bestParentCandidate?._UpdateHighlight();
    }

    /// <summary>A held item that gets deep into its best parent attaches without being let go.</summary>
    public void _OnEnteredForceAttachTrigger(AttachPoint localPoint, AttachPoint otherPoint)
    {
        if (bestParentCandidate is not { RelationData.ProgrammaticAttachOnly: false } best
            || best.ChildPoint != localPoint
            || best.ParentPoint != otherPoint)
        {
            return;
        }

        // With one in each hand, nobody could tell which is to hang on which.
        bool isEitherWay = localPoint.GetRoleOfRelation(best.RelationData) == AttachRelationRole.Neutral
            && otherPoint.GetRoleOfRelation(best.RelationData) == AttachRelationRole.Neutral;
        if (isEitherWay && IsGrabbed && otherPoint.AttachItem.IsGrabbed) return;

        AttachPoint._PerformAttachment(best, playEffects: true, mute: false);
    }

    // ---- letting go ----
    private void GrabbableItem_OnReleasedWasNotSwappedBetweenHands(GrabbableItem item, InteractionHandController hand)
    {
        if (!IsActive) return;

        ForgetParentsBelow(); // what lies on it is a part of it on the way to another place
        if (bestParentCandidate is { ParentPoint.IsFreeToBeParent: false }) UpdateParentCandidates(); // the other hand was quicker
        if (HasParent) SnapBack();
        else if (bestParentCandidate is { RelationData.ProgrammaticAttachOnly: false })
            AttachPoint._PerformAttachment(bestParentCandidate, playEffects: true, mute: false);

        // The other hand can't hold a part of what now lies about.
        var otherHand = hand.OtherHandInteractionHandController;
        if (otherHand != null
            && otherHand.CurrGrabbedItem != null
            && otherHand.CurrGrabbedItem.WorldItem.GetPropertyItem<AttachItem>() is { } other
            && other.IsDirectlyOrIndirectlyAttachedTo(this))
        {
            otherHand.TryRelease(applyReleaseForces: true, forced: true);
        }
        RefreshChildrenGrabbabilities();
    }

    /// <summary>It was not pulled far enough.</summary>
    private void SnapBack()
    {
        if (Rigidbody.Alive is { } body) body.IsKinematic = true;
        ParentAttachment.SetAlignmentOffsets(alignPosOffsetFromParentOnBeginDetach, alignRotOffsetFromParentOnBeginDetach);
    }

    /// <summary>Letting go of the parent beside this held item joins them: the hand that held the child then holds both by the parent.</summary>
    private void BestParentCandidateItem_OnReleasedWasNotSwappedBetweenHands(GrabbableItem parentGrabbable, InteractionHandController parentHand)
    {
        if (HasParent || bestParentCandidate is not { RelationData: { AllowParentReleaseToAttach: true, ProgrammaticAttachOnly: false } } best) return;
        if (best.ParentItem is not { HasParent: false, IsActive: true } parent) return;

        var hand = HoldingHand;
        var before = Transform.ToWorld;
        AttachPoint._PerformAttachment(best, playEffects: true, mute: false);

        // The child aligned itself to the parent; but it is the parent that should have come.
        var place = before * Transform.ToWorld.Inverse * parent.Transform.ToWorld;
        parent.Transform.SetPose(place.Position, place.Rotation);
        if (hand == null) return;

        hand.TryRelease(applyReleaseForces: false, forced: true);
        hand.ReGrabGrabbable(parentGrabbable);
    }

    // ---- pulling off ----
    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (!HasParent) return;

        alignPosOffsetFromParentOnBeginDetach = ParentAttachment.GetAlignmentPositionalOffset();
        alignRotOffsetFromParentOnBeginDetach = ParentAttachment.GetAlignmentRotationalOffset();
        posRelToHandHandOnBeginDetach = hand.Transform.ToLocalPoint(Transform.Position);
        rotRelToHandOnBeginDetach = hand.Transform.Rotation.Inverse * Transform.Rotation;
    }

    /// <summary>The hand goes to where the item is held, and pulls from there.</summary>
    public void GiveGripTo(InteractionHandController hand) =>
        posRelToHandHandOnBeginDetach = hand.Transform.ToLocalPoint(Transform.Position + hand.DrawOfGrip);

    private void GrabbableItem_OnGrabbedWasNotSwappedBetweenHands(GrabbableItem item, InteractionHandController hand) => RefreshChildrenGrabbabilities();

    private void InteractableItem_OnSelected(InteractableItem item)
    {
        if (HasParent) ParentPoint.RefreshChildrenGrabbabilities();
        else RefreshChildrenGrabbabilities();
    }

    /// <summary>Follows the hand as far as the relation lets it, and comes off when that is far enough.</summary>
    public void UpdateDetaching()
    {
        if (HoldingHand is not { } hand) return;

        // The parent has it: if the hand's joint pulled too, one of them would be torn away.
        if (Rigidbody is { IsKinematic: false } held && held) held.IsKinematic = true;

        var (attachment, relation) = (ParentAttachment, ParentAttachment.RelationData);
        var (handsPosition, handsRotation) = (hand.Transform.ToWorldPoint(posRelToHandHandOnBeginDetach), hand.Transform.Rotation * rotRelToHandOnBeginDetach);
        Transform.SetPose(handsPosition, handsRotation);
        var wanted = Transform.LocalPosition;
        attachment._CalculateDesiredDetachingAlignmentOffsets(alignPosOffsetFromParentOnBeginDetach, alignRotOffsetFromParentOnBeginDetach);
        attachment._AlignDetaching();

        float pull = (attachment.DesiredDetachingAlignmentPositionalOffset - alignPosOffsetFromParentOnBeginDetach).Length * ParentPoint.Transform.LocalScale.x;
        if (MathF.Abs(pull - lastDetachingHapticDistance) > relation.DistancePerDetachSlideHaptic)
        {
            lastDetachingHapticDistance = pull;
            Slide(hand);
            if (relation.MirrorDetachHapticsToOppositeHand && ParentItem.HoldingHand is { } parentHand) Slide(parentHand);
        }
        if (pull > relation.DetachDistance) ComeOff(hand, handsPosition, handsRotation);
        else if ((Transform.LocalPosition - wanted).LengthSquared > DETACH_HAND_BREAK_SQR_DIST) hand.TryRelease(applyReleaseForces: true, forced: true);

        void Slide(InteractionHandController feeling) =>
            feeling.HapticsController.BeginBasicHaptic(DETACHING_HAPTIC_BASE_INTENSITY * relation.DetachSlideHapticIntensityMultiplier, DetachingHapticLength);
    }

    private void ComeOff(InteractionHandController hand, Vector3 position, Quaternion rotation)
    {
        AttachPoint._PerformDetachment(ParentAttachment, playEffects: true, mute: false, childWillBeDestroyed: false);
        if (Rigidbody.Alive is { } body) body.IsKinematic = false;
        hand.ResetBreakForce();
        hand.ReorientCurrItemInHand(position, rotation); // makes up for what it was held back
    }

    /// <summary>For a hand that goes away with it before it has pulled.</summary>
    public void PullOff()
    {
        if (HasParent && HoldingHand is { } hand) ComeOff(hand, Transform.Position, Transform.Rotation);
    }

    // ---- what the points tell when they have attached or detached ----
    public void _NotifyAttachedToParent(Attachment attachment)
    {
        ProcessAttachPointAuthority(attachment.ChildPoint);
        ParentAttachment = attachment;
        attachment.ChildPoint.Enabled = false; // notices nothing while it hangs
        PhysicallyAttachToParentPoint();
        var parent = attachment.ParentItem;
        if (parent.forceRemoveChildPhysics || (parent.physicsItem != null && parent.physicsItem.DoesRigidbodyExistInSelfOrParents())) RemovePhysics();
        else if (Rigidbody.Alive is { } body) body.IsKinematic = true;

        UntrackAllParentCandidates();
        if (attachment == bestParentCandidate)
        {
            StopWatchingReleaseOf(parent);
            bestParentCandidate = null;
        }
        for (var above = parent; above != null; above = above.ParentItem) above.ForgetParentsBelow();
        if (attachment.ParentPoint.DisableChildCollidersOnAttach) DisableColliders();

        OnAttached?.Invoke(this, attachment);
        OnAttachedToParent?.Invoke(this, attachment);
        UntrackAllChildCandidates();
    }

    public void _NotifyChildAttached(Attachment attachment)
    {
        ProcessAttachPointAuthority(attachment.ParentPoint);
        var child = attachment.ChildItem;
        if (child != null && attachment.RelationData.PropagateHighlights && highlightModel != null && child.highlightModel != null)
            highlightModel.AddChild(child.highlightModel);
        if (child != null) child.WorldItem.OnPropertyItemChangedState += Child_OnPropertyItemChangedState;
        if (!attachment.ParentPoint.IsRefilling) RecalculateColliders();
        OnAttached?.Invoke(this, attachment);
        OnChildAttached?.Invoke(this, attachment);
        StateChanged();
    }

    public void _NotifyChildDetached(Attachment attachment)
    {
        ProcessAttachPointAuthority(attachment.ParentPoint);
        // Also for a child that is being destroyed.
        if (highlightModel != null
            && attachment.ChildItem is { highlightModel: { } childModel }
            && highlightModel.HasChild(childModel))
        {
            highlightModel.RemoveChild(childModel);
        }
        if (attachment.ChildItem is { WorldItem: { } childWorldItem }) childWorldItem.OnPropertyItemChangedState -= Child_OnPropertyItemChangedState;
        RecalculateColliders();
        OnDetached?.Invoke(this, attachment);
        OnChildDetached?.Invoke(this, attachment);
        StateChanged();
    }

    public void _NotifyDetachedFromParent(Attachment attachment)
    {
        if (IsBeingDestroyed) ParentAttachment = null;
        else ComeFree(attachment);
        OnDetached?.Invoke(this, attachment);
        OnDetachedFromParent?.Invoke(this, attachment);
        UntrackAllChildCandidates();
    }

    private void ComeFree(Attachment attachment)
    {
        ProcessAttachPointAuthority(attachment.ChildPoint);
        PhysicallyDetachFromParentPoint();
        if (Rigidbody.Alive is { } body) body.IsKinematic = false;
        else RestorePhysics();
        ParentAttachment = null;
        attachment.ChildPoint.Enabled = true;
        if (GrabbableItem != null)
        {
            GrabbableItem.Enabled = true;
            GrabbableItem.SetRedirectGrabbable(null);
        }
        if (attachment.ParentPoint.DisableChildCollidersOnAttach) EnableColliders();
    }

    private void UntrackAllChildCandidates()
    {
        foreach (var point in attachPoints)
            if (point != null && point.IsActive) point._UntrackAllChildCandidates();
    }

    // ---- place and body ----
    public void PhysicallyAttachToParentPoint()
    {
        if (!HasParent) return;

        Transform.SetParent(ParentPoint.Transform);
        Transform.LocalScale = Vector3.One;
    }

    public void PhysicallyDetachFromParentPoint()
    {
        if (!HasParent) return;

        Transform.SetParent(ParentPoint.GetTransientSceneRoot());
        Transform.LocalScale = Vector3.One;
    }

    /// <summary>While anybody suppresses them, attaching and detaching leave the item's body and the news of its colliders alone.</summary>
    public void AddPhysicsOperationsSuppressor(object suppressor) => physicsOperationsSuppressors.Add(suppressor);
    public void RemovePhysicsOperationsSuppressor(object suppressor) => physicsOperationsSuppressors.Remove(suppressor);
    private bool MayTouchPhysics => physicsItem != null && physicsOperationsSuppressors.Count == 0;

    public void RemovePhysics()
    {
        if (MayTouchPhysics) physicsItem.RemoveRigidbody();
    }

    public void RestorePhysics()
    {
        if (MayTouchPhysics) physicsItem.RestoreRigidbody();
    }

    private void RecalculateColliders()
    {
        if (MayTouchPhysics) physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    /// <summary>With what lies on it, in a point's own space; also while its colliders are off, as those of a topping.</summary>
    public Bounds MeasureIn(Transform space)
    {
        foreach (var collider in collidersDisabledOnAttach) collider.Enabled = true;
        physicsItem.CalculateBounds(space, includeChildren: true, out _, out var bounds);
        foreach (var collider in collidersDisabledOnAttach) collider.Enabled = false;
        return bounds;
    }

    private void DisableColliders()
    {
        if (physicsItem == null) return;

        int before = collidersDisabledOnAttach.Count;
        foreach (var collider in physicsItem.AllColliders)
        {
            if (collider == null || !collider.Enabled || collider.IsTrigger) continue;

            collider.Enabled = false;
            collidersDisabledOnAttach.Add(collider);
        }
        if (collidersDisabledOnAttach.Count > before) RecalculateColliders();
    }

    private void EnableColliders()
    {
        bool isAnyEnabled = false;
        foreach (var collider in collidersDisabledOnAttach)
        {
            if (collider == null || collider.Enabled) continue;

            collider.Enabled = isAnyEnabled = true;
        }
        collidersDisabledOnAttach.Clear();
        if (isAnyEnabled) RecalculateColliders();
    }
}
