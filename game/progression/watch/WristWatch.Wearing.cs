using QuillfenVR;

// On which wrist the watch is, and its way back there. The other hand can take it off; let go, it returns.
public abstract partial class WristWatch
{
    private const float Moment = 0.001f, FarthestFromHead = 3f;

    // Set in the template.
    [Authored] private AttachItem attachItem;
    [Authored] private HighlightModel highlightModel;

    /// <summary>What is seen. It goes with the visible arm, which the hand's body follows a little later.</summary>
    [Authored] private Transform artOffset;

    /// <summary>Turned over on the right arm, which is a mirror image, so that its writing can be read.</summary>
    [Authored] private Transform flipForHandedness;
    [Authored] private MeshRenderer watchMeshFilter;
    [Authored] private Mesh watchFullMesh, watchNoBandMesh;

    /// <summary>Switched with the hand.</summary>
    [Authored] private Collider physicalCollider, interactionCollider;

    private HandController hand, desiredHand;

    /// <summary>Where it belongs, while it is on the only hand there is.</summary>
    private HandController missedHand;
    private bool isHandVisible, isNextAttachSilent;

    public bool IsAttachedToParent => attachItem.HasParent;
    public AttachItem AttachItem => attachItem;
    private bool IsHeld => PickupableItem.IsCurrInHand;
    private bool IsWornByFreeHand => hand != null && !IsHeld && !hand.InteractionHandController.IsGrabbableCurrInHand;

    /// <summary>False when there is one already.</summary>
    protected abstract bool Register();
    protected abstract void Unregister();

    // ---- life ----

    protected override void FlexibleAwake()
    {
        if (!Register())
        {
            Log.Error("Destroying duplicate watch", this);
            Enabled = false;
            Destroy(SceneObject);
            return;
        }
        rejectionAnimationHaptic.SetAsPermanent();
        ShowHologram(false);
        attachItem.OnAttachedToParent += PutOn;
        attachItem.OnDetachedFromParent += TakeOff;
        OneHandManager.Instance?.OnAvailableHandsChanged += FollowHands;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ListenToHand();
        PickupableItem.OnGrabbed += Grabbed;
        PickupableItem.OnReleased += Released;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands += LetGo;
        RefreshBand();
        StateChanged();
    }

    protected override void OnDisabled()
    {
        if (IsOpen) CloseAtOnce();
        EndRejection();
        StopListeningToHand();
        PickupableItem.OnGrabbed -= Grabbed;
        PickupableItem.OnReleased -= Released;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands -= LetGo;
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        attachItem.OnAttachedToParent -= PutOn;
        attachItem.OnDetachedFromParent -= TakeOff;
        OneHandManager.Instance?.OnAvailableHandsChanged -= FollowHands;
        if (artOffset) Destroy(artOffset.SceneObject); // it may hang on the arm
        Unregister();
        base.OnDestroyed();
    }

    // ---- on and off ----

    private void PutOn(AttachItem item, Attachment attachment)
    {
        isNextAttachSilent = false;
        hand = FindHand(attachment.ParentPoint);
        ListenToHand();
        RefreshBand();
        StateChanged();
    }

    private void TakeOff(AttachItem item, Attachment attachment)
    {
        StopListeningToHand();
        hand = null;
        RefreshGrabbable();
        RefreshBand();
        StateChanged();
    }

    private static HandController FindHand(AttachPoint wrist)
    {
        foreach (var candidate in Rig.Hands)
            if (WristOf(candidate) == wrist) return candidate;
        return null;
    }

    private static AttachPoint WristOf(HandController hand) => hand.Get<TidewickWatchUser>().WatchAttachPoint;

    private void ListenToHand()
    {
        if (hand == null) return;

        StopListeningToHand();
        hand.OnHandednessChange += StayOnSide;
        hand.InteractionHandController.OnGrabSuccess += HandIsBusy;
        hand.InteractionHandController.OnReleasedGrabbable += HandIsBusy;
        if (hand.GetBelow<AnimatedHandController>(includeInactive: true) is { } looks)
        {
            looks.OnAdditionalRenderersSet += ShowWithHand;
            ShowWithHand(looks, looks.AreAdditionalRenderersVisibile);
        }
        RefreshGrabbable();
    }

    private void StopListeningToHand()
    {
        if (hand == null) return;

        hand.OnHandednessChange -= StayOnSide;
        hand.InteractionHandController.OnGrabSuccess -= HandIsBusy;
        hand.InteractionHandController.OnReleasedGrabbable -= HandIsBusy;
        if (hand.GetBelow<AnimatedHandController>(includeInactive: true) is { } looks) looks.OnAdditionalRenderersSet -= ShowWithHand;
        hand.InteractionHandController.HapticsController.RemoveHaptic(rejectionAnimationHaptic);
        isHandVisible = false;
    }

    private void ShowWithHand(AnimatedHandController looks, bool visible)
    {
        isHandVisible = visible;
        physicalCollider.SceneObject.SetActive(visible);
        if (interactionCollider != null) interactionCollider.SceneObject.SetActive(visible);
        PickupableItem.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        RefreshVisible();
    }

    private void HandIsBusy(InteractionHandController busy, GrabbableItem item) => RefreshGrabbable();

    /// <summary>A hand that holds something keeps its watch.</summary>
    private void RefreshGrabbable() => PickupableItem.Enabled = hand == null || !hand.InteractionHandController.IsGrabbableCurrInHand;

    /// <summary>Without an arm in it, the band is rolled up.</summary>
    private void RefreshBand()
    {
        bool isWorn = hand != null && !IsHeld;
        watchMeshFilter.Mesh = isWorn ? watchFullMesh : watchNoBandMesh;
        artOffset.SetParent(isWorn ? hand.GetBelow<WatchWrist>(includeInactive: true).Transform : Transform);
        artOffset.SetToDefaultPosRotScale();
        flipForHandedness.SetXScaleFlipped(isWorn && hand.Handedness == Handedness.Right);
        highlightModel.Refresh();
    }

    // ---- in the other hand ----

    /// <summary>It can't be put on the hand that holds it.</summary>
    private void Grabbed(GrabbableItem item, InteractionHandController by)
    {
        OpenWristOf(by.HandController.OtherHand);
        RefreshBand();
        RefreshVisible();
    }

    private void Released(GrabbableItem item, InteractionHandController by)
    {
        RefreshBand();
        RefreshVisible();
    }

    private void LetGo(GrabbableItem item, InteractionHandController by)
    {
        if (!attachItem.HasParent)
            ReturnTo(OneHandManager.Instance.IsOneHandMode ? OneHandManager.Instance.FirstAvailableHand : by.HandController.OtherHand, silent: false);
    }

    private static void OpenWristOf(HandController wanted)
    {
        foreach (var each in Rig.Hands) WristOf(each).SceneObject.SetActive(each == wanted);
    }

    /// <summary>Brings the watch to a wrist, a moment later: whoever let go of it, or took it off, has to finish first.</summary>
    private void ReturnTo(HandController wanted, bool silent)
    {
        (desiredHand, isNextAttachSilent) = (wanted, silent);
        TimeManager.CancelInvoke(Return);
        TimeManager.Invoke(Return, Moment);
    }

    private void Return()
    {
        if (attachItem.HasParent || IsHeld) return;

        if (desiredHand == null || !desiredHand.TrackedController.IsControllerReady()) desiredHand = Rig.Hands[0];
        OpenWristOf(desiredHand);
        attachItem.ForceAttachTo(WristOf(desiredHand), playEffects: !isNextAttachSilent, mute: false);
    }

    private void StayOnSide(Handedness now) => MoveTo(Rig.GetHand(HandednessUtils.GetOpposite(now)));

    /// <summary>To the only hand there is, and back once both are there.</summary>
    private void FollowHands(bool isOneHandMode)
    {
        if (isOneHandMode) missedHand ??= hand;
        var wanted = isOneHandMode ? OneHandManager.Instance.FirstAvailableHand : missedHand;
        if (!isOneHandMode) missedHand = null;
        if (wanted != null && wanted != hand && !IsHeld) MoveTo(wanted);
    }

    private void MoveTo(HandController wanted)
    {
        attachItem.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
        ReturnTo(wanted, silent: true);
    }

    private void ReturnIfLost()
    {
        if (attachItem.HasParent || IsHeld || PickupableItem.Rigidbody is not { IsKinematic: false }) return;
        if (Vector3.Distance(Transform.Position, Rig.CameraTransform.Position) <= FarthestFromHead) return;

        if (!OneHandManager.Instance.IsOneHandMode) Log.Warning("Watch failsafe triggered, this should never happen", this);
        ReturnTo(Rig.Hands[0], silent: false);
    }
}

/// <summary>Marks the place on the visible arm where a watch sits.</summary>
public class WatchWrist : Component;
