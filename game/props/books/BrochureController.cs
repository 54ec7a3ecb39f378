using System.Collections;
using QuillfenVR;

/// <summary>Unfolds for whoever holds it and looks at it; folds again in its rack, on its way there, or when nobody reads any more.</summary>
public class BrochureController : Component
{
    /// <summary>Metres to the side of the hand: when it folds, it doesn't stay out where its far page was.</summary>
    private const float FarthestFromHand = 0.07f;

    [Authored] private GrabbableItem grabbableItem;
    [Authored] private AttachItem attachItem;
    [Authored] private AutoOrientPickupable autoOrient;

    /// <summary>Who picks it up elsewhere holds it as it lay.</summary>
    [Authored] private bool onlyOrientWhenDetaching = true;
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip openClip;

    /// <summary>Looks out of the page; its back counts as well.</summary>
    [Authored] private Transform forwardNormal;

    // Degrees at which reading begins and ends, and the seconds until it folds then.
    [Authored] private float lookAtAngleRange = 38f, dismissAngleRange = 50f, foldDelayTime = 1f;

    private bool isClosed = true, isBeingLookedAt, wasLookedAt, isInRangeOfPoint;
    private Routine waitingForFoldRoutine;

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbedWasNotSwappedBetweenHands += GrabbedOrReleased;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands += GrabbedOrReleased;
        attachItem.OnAttachedToParent += AttachedToParent;
        attachItem.OnDetachedFromParent += DetachedFromParent;
        attachItem.OnBestParentCandidateChanged += BestParentCandidateChanged;
        anim.SetToNormalizedTimeAndSample(openClip, isClosed ? 0f : 1f);
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbedWasNotSwappedBetweenHands -= GrabbedOrReleased;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands -= GrabbedOrReleased;
        attachItem.OnAttachedToParent -= AttachedToParent;
        attachItem.OnDetachedFromParent -= DetachedFromParent;
        attachItem.OnBestParentCandidateChanged -= BestParentCandidateChanged;
    }

    protected override void OnFrame()
    {
        var toEyes = Rig.Head.Transform.Position - Transform.Position;
        float angle = Vector3.Angle(toEyes, forwardNormal.Forward);
        bool isFaced = MathF.Min(angle, 180f - angle) <= (isBeingLookedAt ? dismissAngleRange : lookAtAngleRange);
        if (isFaced == isBeingLookedAt) return;

        isBeingLookedAt = isFaced;
        RefreshState();
    }

    /// <summary>Dropped on the floor, it is a leaflet again.</summary>
    protected override void OnContactBegan(Contact contact)
    {
        if (!grabbableItem.IsCurrInHand) SetState(shouldBeClosed: true);
    }

    private void GrabbedOrReleased(GrabbableItem item, InteractionHandController hand) => RefreshState();

    private void AttachedToParent(AttachItem item, Attachment attachment)
    {
        Stop(waitingForFoldRoutine);
        isClosed = true;
        anim.SetToNormalizedTimeAndSample(openClip, 0f); // in its rack it is a leaflet at once
        if (onlyOrientWhenDetaching) autoOrient.Enabled = true;
    }

    /// <summary>The hand took it as it hung there, and now takes it by its lower edge.</summary>
    private void DetachedFromParent(AttachItem item, Attachment attachment)
    {
        if (!onlyOrientWhenDetaching || grabbableItem.CurrInteractableHand.Alive is not { } hand) return;

        autoOrient.Enabled = true;
        hand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
        hand.GrabGrabbable(grabbableItem);
        autoOrient.Enabled = false;
    }

    private void BestParentCandidateChanged(AttachItem item, Attachment candidate)
    {
        isInRangeOfPoint = candidate != null;
        RefreshState();
    }

    private void RefreshState()
    {
        if (grabbableItem.IsCurrInHand && !attachItem.HasParent)
        {
            if (isInRangeOfPoint || isBeingLookedAt || !wasLookedAt) SetState(isInRangeOfPoint || !isBeingLookedAt);
            else
            {
                Stop(waitingForFoldRoutine);
                waitingForFoldRoutine = Start(FoldLater());
            }
        }
        wasLookedAt = isBeingLookedAt;
    }

    private IEnumerator FoldLater()
    {
        yield return Wait.Seconds(foldDelayTime);

        SetState(shouldBeClosed: true);
    }

    private void SetState(bool shouldBeClosed)
    {
        Stop(waitingForFoldRoutine);
        if (shouldBeClosed == isClosed) return;

        isClosed = shouldBeClosed;
        if (isClosed) anim.PlayBackwards(openClip);
        else anim.PlayForwards(openClip);
        if (isClosed && grabbableItem.IsCurrInHand) PullToHand(grabbableItem.CurrInteractableHand);
    }

    private void PullToHand(InteractionHandController hand)
    {
        var place = hand.Transform.ToLocalPoint(Transform.Position);
        if (MathF.Abs(place.x) < FarthestFromHand) return;

        place.x = MathF.CopySign(FarthestFromHand, place.x);
        hand.ReorientCurrItemInHand(hand.Transform.ToWorldPoint(place), Transform.Rotation);
    }
}
