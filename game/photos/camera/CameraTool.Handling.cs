using System.Collections;
using QuillfenVR;

/// <summary>How it is held, placed in the air and put away.</summary>
public partial class CameraTool
{
    private const float TIME_TO_ALLOW_REGRAB = 0.16f, GapBelow = 0.03f;

    // Set in the template.
    [Authored] private float velocityCutoffForPlacing = 2f;
    [Authored] private bool allowReGrabToTakePicture, allowWaveWhenCameraHeld, cancelCountdownWhenGrabbed;
    [Authored] private ParticleSystem[] hoverPFX = [];

    /// <summary>Keeps right below the camera, however it is turned and whatever hangs on it.</summary>
    [Authored] private Transform positionAtBottomOfBounds;

    private InteractionHandController handToFollow;
    private Vector3 positionRelativeToHand;
    private Quaternion rotationRelativeToHand;
    private float timeOfRelease;
    private int frameWhenGrabbed;
    private bool isVelocityBelowPlacingCutoff = true, isHolderTracked = true;

    private void HandleGrab(GrabbableItem item, InteractionHandController hand)
    {
        SetHoverRing(false);
        isVelocityBelowPlacingCutoff = false;
        if (grabbable.Rigidbody.Alive is { } body) body.IsKinematic = false;
        if (gestureListener != null) gestureListener.Enabled = allowWaveWhenCameraHeld;
        if (cancelCountdownWhenGrabbed) CancelCountdown();
        if (handToFollow != null)
        {
            handToFollow = null;
            TakePicture();
        }
        frameWhenGrabbed = Time.FrameCount;
        ShowWhileTracked(hand);
        PlaceButton(atOnce: false);
        IsDeployed |= !IsStowed;
    }

    private void HandleHeld(GrabbableItem item, InteractionHandController hand)
    {
        ShowWhileTracked(hand);
        if (IsStowed || Time.FrameCount == frameWhenGrabbed) return;

        if (IsShutterPressed(hand)) TakePicture();
        // a mouse at rest throws nothing, even while the hand comes back from the face
        bool isCalm = (hand.Guide?.Throw ?? hand.GetHandVelocity()).Length < velocityCutoffForPlacing;
        if (isCalm != isVelocityBelowPlacingCutoff) SetHoverRing(isCalm);
        isVelocityBelowPlacingCutoff = isCalm;
    }

    /// <summary>A camera in a hand that is lost from sight isn't where it is shown. Some headsets know it all the same.</summary>
    private void ShowWhileTracked(InteractionHandController hand)
    {
        bool isTracked = hand == null || hand.HandController.TrackedController.IsControllerTracked()
            || FenPlatformManager.CurrentHardware is HardwareType.PSVR or HardwareType.PSVR2 or HardwareType.Pico4 or HardwareType.PicoNeo3;
        if (isTracked == isHolderTracked) return;

        isHolderTracked = isTracked;
        foreach (var part in mainRenderers) part.Enabled = isTracked;
        screenRenderer.SceneObject.SetActive(isTracked);
        highlightModel.Refresh();
    }

    /// <summary>Let go gently it stays in the air, ready for a photo of oneself. Thrown it falls.</summary>
    private void HandleRelease(GrabbableItem item, InteractionHandController hand)
    {
        handToFollow = null;
        ShowWhileTracked(null);
        SetHoverRing(isVelocityBelowPlacingCutoff && !IsStowed);
        if (gestureListener != null) gestureListener.Enabled = true;
        if (!isVelocityBelowPlacingCutoff || !IsActive) return;

        Start(FloatNextFrame());
        if (!allowReGrabToTakePicture || hand.IsLedByPointer) return; // a mouse has a key for that

        var grip = hand.Transform;
        handToFollow = hand;
        timeOfRelease = Time.RealNow;
        positionRelativeToHand = grip.ToLocalPoint(Transform.Position);
        rotationRelativeToHand = grip.Rotation.Inverse * Transform.Rotation;
    }

    public bool HangsInAir => !IsStowed && !grabbable.IsCurrInHand && grabbable.Rigidbody is { IsKinematic: true };

    /// <summary>Hangs there from now on, as if a hand had let go of it.</summary>
    public void PlaceInAir(Vector3 position, Quaternion rotation)
    {
        (grabbable.Rigidbody.IsKinematic, IsDeployed) = (true, true);
        grabbable.Rigidbody.SetPose(position, rotation);
        SetHoverRing(true);
    }

    private IEnumerator FloatNextFrame()
    {
        yield return null;
        if (!grabbable.IsCurrInHand && grabbable.Rigidbody.Alive is { } body) body.IsKinematic = true;
    }

    // A quick squeeze opens the hand for a moment: the camera waits for it to close again, and then takes a picture.
    private void FollowHandIfReleasedJustNow()
    {
        if (handToFollow == null) return;

        Transform.Position = handToFollow.Transform.ToWorldPoint(positionRelativeToHand);
        Transform.Rotation = handToFollow.Transform.Rotation * rotationRelativeToHand;
        if (Time.RealNow >= timeOfRelease + TIME_TO_ALLOW_REGRAB) handToFollow = null;
    }

    private void HandlePutAway(AttachItem item, Attachment attachment)
    {
        Cleanup();
        UpdateScreenCameraActivationState();
        PlaceButton(atOnce: true);
        RefreshHangingPhoto(attachment);
        IsDeployed = false;
    }

    private void HandleTakenOut(AttachItem item, Attachment attachment)
    {
        if (grabbable.IsCurrInHand) SettleIn(grabbable.CurrInteractableHand);
        PlaceButton(atOnce: true);
        RefreshHangingPhoto(null);
        IsDeployed = true;
    }

    /// <summary>The hand took hold of it as it hung. From now on it is held however it is taken, so that it can be turned round in the air.</summary>
    private void SettleIn(InteractionHandController hand)
    {
        autoOrient.Enabled = true;
        hand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
        handToFollow = null; // nobody squeezed it
        hand.ReGrabGrabbable(grabbable);
        autoOrient.Enabled = hand.IsLedByPointer; // a pointer aims it, and needs to know how it lies in the hand
    }

    // In the backpack there is no room for it. Taken out, it slides up again.
    private void RefreshHangingPhoto(Attachment stowedBy)
    {
        bool hasRoom = stowedBy == null || stowedBy.RelationData != backpackAttachRelationData;
        if (hasRoom == pictureAttachPoint.SceneObject.ActiveSelf) return;

        pictureAttachPoint.SceneObject.SetActive(hasRoom);
        if (!hasRoom || HangingPhoto is not { } photo) return;

        photo.PrepareForArtOffsetAnimation();
        photo.DoArtOffsetAnimation();
    }

    private CameraPicture HangingPhoto =>
        pictureAttachPoint.HasChildren ? pictureAttachPoint.Attachments[0].ChildItem.WorldItem.GetPropertyItem<CameraPicture>() : null;

    private void SetHoverRing(bool isOn)
    {
        foreach (var ring in hoverPFX) ring.IsEmissionOn = isOn;
    }

    /// <summary>Once what moves has come to rest.</summary>
    private void RecalculateBoundsIn(float seconds)
    {
        if (isUpdateBoundsInvokeRunning) return;

        isUpdateBoundsInvokeRunning = true;
        TimeManager.Invoke(RecalculateBounds, seconds);
    }

    private void RecalculateBounds()
    {
        isUpdateBoundsInvokeRunning = false;
        if (HangingPhoto is { } photo) photo.WorldItem.GetPropertyItem<PhysicsItem>().RecalculateCollidersSettingsChangeAndSendEvents();
        grabbable.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        PlaceBelow(grabbable.PhysicsItem);
        highlightModel.Refresh();
    }

    private void PlaceBelow(PhysicsItem body)
    {
        var screen = screenRenderer.Transform;
        float bottom = MathF.Min(body.LocalBounds.Min.y, Transform.ToLocalPoint(screen.Position).y - MathF.Abs(screen.LocalScale.y * 0.5f));
        var place = MathUtils.SetY(positionAtBottomOfBounds.LocalPosition, bottom - GapBelow);
        positionAtBottomOfBounds.StopTweens();
        if (IsActive) positionAtBottomOfBounds.MoveLocalTo(place, TurnTime).Ease(Easing.QuadInOut);
        else positionAtBottomOfBounds.LocalPosition = place;
    }
}
