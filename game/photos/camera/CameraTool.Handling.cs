using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>How it is held, placed in the air, triggered and put away.</summary>
public partial class CameraTool
{
    private const float RegrabTime = 0.16f, ButtonTime = 0.15f, ButtonDepth = 0.01f;

    // Set in the template.
    [Authored] private float velocityCutoffForPlacing = 2f;
    [Authored] private bool allowReGrabToTakePicture, allowWaveWhenCameraHeld, cancelCountdownWhenGrabbed;
    [Authored] private ParticleSystem[] hoverPFX = [];

    /// <summary>The button on top, and the zone in which a finger presses it.</summary>
    [Authored] private Transform topButtonOffset;
    [Authored] private BaseCollectionZone topButtonZone;
    [Authored] private SceneObject screenInfoRoot, timerBlinker;
    [Authored] private SoundClip timerBlinkSound;
    [Authored] private ParticleSystem timerPFX;
    [Authored] private Text timerCountdownLabel;

    private Vector3 buttonStart;
    private InteractionHandController handToFollow;
    private Vector3 positionRelativeToHand;
    private Quaternion rotationRelativeToHand;
    private Routine timerRoutine;
    private Handedness buttonHandedness = Handedness.Unknown;
    private float timeOfRelease;
    private int frameWhenGrabbed;
    private bool isVelocityBelowPlacingCutoff = true;

    private void SetUpControls()
    {
        buttonStart = topButtonOffset.LocalPosition;
        slotRotation = pictureAttachPoint.Transform.LocalRotation;
        topButtonZone.OnItemEnterTrigger += HandleButtonPressed;
        topButtonZone.OnItemExitTrigger += HandleButtonReleased;
        timerBlinker.SetActive(false);
        timerCountdownLabel.SceneObject.SetActive(false);
        SetHoverRing(false);
    }

    private void HandleGrab(GrabbableItem item, InteractionHandController hand)
    {
        SetHoverRing(false);
        isVelocityBelowPlacingCutoff = false;
        if (grabbable.Rigidbody is { } body && body) body.IsKinematic = false;
        if (gestureListener != null) gestureListener.Enabled = allowWaveWhenCameraHeld;
        if (cancelCountdownWhenGrabbed) CancelCountdown();
        if (handToFollow != null)
        {
            handToFollow = null;
            TakePicture();
        }
        frameWhenGrabbed = Time.FrameCount;
        PlaceButton(atOnce: false);
    }

    private void HandleHeld(GrabbableItem item, InteractionHandController hand)
    {
        if (IsStowed || Time.FrameCount == frameWhenGrabbed) return;

        var controller = hand.HandController.TrackedController;
        if (controller.GetButtonDown(TrackedController.ControllerButton.InteractCustom) || controller.GetButtonDown(TrackedController.ControllerButton.Trackpad)) TakePicture();
        bool isCalm = hand.GetHandVelocity().Length < velocityCutoffForPlacing;
        if (isCalm != isVelocityBelowPlacingCutoff) SetHoverRing(isCalm);
        isVelocityBelowPlacingCutoff = isCalm;
    }

    /// <summary>Let go gently it stays in the air, ready for a photo of oneself. Thrown it falls.</summary>
    private void HandleRelease(GrabbableItem item, InteractionHandController hand)
    {
        handToFollow = null;
        SetHoverRing(isVelocityBelowPlacingCutoff && !IsStowed);
        if (gestureListener != null) gestureListener.Enabled = true;
        if (!isVelocityBelowPlacingCutoff || !IsActive) return;

        Start(FloatNextFrame());
        if (!allowReGrabToTakePicture || autoOrient.Enabled) return;

        var grip = hand.Transform;
        handToFollow = hand;
        timeOfRelease = Time.RealNow;
        positionRelativeToHand = grip.ToLocalPoint(Transform.Position);
        rotationRelativeToHand = grip.Rotation.Inverse * Transform.Rotation;
    }

    private IEnumerator FloatNextFrame()
    {
        yield return null;
        if (!grabbable.IsCurrInHand && grabbable.Rigidbody is { } body && body) body.IsKinematic = true;
    }

    // A quick squeeze opens the hand for a moment: the camera waits for it to close again, and then takes a picture.
    private void FollowHandIfReleasedJustNow()
    {
        if (handToFollow == null) return;

        Transform.Position = handToFollow.Transform.ToWorldPoint(positionRelativeToHand);
        Transform.Rotation = handToFollow.Transform.Rotation * rotationRelativeToHand;
        if (Time.RealNow >= timeOfRelease + RegrabTime) handToFollow = null;
    }

    private void HandleButtonPressed(PhysicsItem finger, BaseCollectionZone zone)
    {
        // A photo that makes room for the next one falls past the button.
        if (IsStowed || finger.WorldItem.GetPropertyItem<CameraPicture>() != null) return;

        TakePictureViaButton();
        topButtonOffset.LocalPosition = MathUtils.SetX(buttonStart - (Vector3.Up * ButtonDepth), topButtonOffset.LocalPosition.x);
    }

    private void HandleButtonReleased(PhysicsItem finger, BaseCollectionZone zone) => topButtonOffset.LocalPosition = MathUtils.SetX(buttonStart, topButtonOffset.LocalPosition.x);

    /// <summary>With nobody holding it and a face before it, the first press starts the countdown, and a second one doesn't wait for it.</summary>
    public void TakePictureViaButton()
    {
        if (IsInSelfieMode && !grabbable.IsCurrInHand && timerRoutine is null)
        {
            InitCountDownTimer();
            return;
        }
        CancelCountdown();
        _WaitFrameAndTakePicture();
    }

    private void HandleWave(HandGestureListener listener, HandGestureController hand)
    {
        if (IsInSelfieMode && IsPlayerSmilingAtCamera) InitCountDownTimer();
    }

    public void InitCountDownTimer() => timerRoutine ??= Start(CountDown());

    private IEnumerator CountDown()
    {
        ShowCountdown(true);
        for (int seconds = 3; seconds > 0; seconds--)
        {
            timerCountdownLabel.Value = seconds.ToString(CultureInfo.InvariantCulture);
            timerBlinker.SetActive(true);
            AudioManager.Instance.Play(timerBlinkSound, Transform, 1f, 1f);
            yield return Wait.Seconds(0.1f);
            timerBlinker.SetActive(false);
            yield return Wait.Seconds(0.25f);
            timerPFX.Play();
            yield return Wait.Seconds(0.45f);
        }
        timerCountdownLabel.Value = "";
        timerBlinker.SetActive(true);
        timerRoutine = null; // it is over: the picture needn't end it
        TakePicture();
        yield return Wait.Seconds(0.05f);
        timerBlinker.SetActive(false);
        ShowCountdown(false);
    }

    public void CancelCountdown()
    {
        if (timerRoutine is null) return;

        timerRoutine.Stop();
        timerRoutine = null;
        timerBlinker.SetActive(false);
        ShowCountdown(false);
    }

    private void ShowCountdown(bool isOn)
    {
        timerCountdownLabel.SceneObject.SetActive(isOn);
        screenInfoRoot.SetActive(!isOn);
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
        PlaceButton(atOnce: true);
        RefreshHangingPhoto(null);
        IsDeployed = true;
    }

    // In the backpack there is no room for it.
    private void RefreshHangingPhoto(Attachment stowedBy)
    {
        pictureAttachPoint.SceneObject.SetActive(stowedBy == null || stowedBy.RelationData != backpackAttachRelationData);
    }

    /// <summary>The button lies where the index finger of the holding hand is.</summary>
    private void PlaceButton(bool atOnce)
    {
        if (grabbable.IsCurrInHand) buttonHandedness = grabbable.CurrInteractableHand.HandController.Handedness;
        bool isMirrored = buttonHandedness == Handedness.Left != IsInSelfieMode;
        var place = MathUtils.SetX(buttonStart, isMirrored ? -buttonStart.x : buttonStart.x);
        topButtonZone.Transform.LocalPosition = MathUtils.SetX(topButtonZone.Transform.LocalPosition, place.x);
        topButtonOffset.StopTweens();
        if (atOnce) topButtonOffset.LocalPosition = place;
        else topButtonOffset.MoveLocalTo(place, ButtonTime).Ease(Easing.QuadOut);
    }

    private void SetHoverRing(bool isOn)
    {
        foreach (var ring in hoverPFX) ring.IsEmissionOn = isOn;
    }

    private void RecalculateBounds()
    {
        grabbable.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        highlightModel.Refresh();
    }
}
