using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>What takes a picture: a press of the hand that holds it, the button on top, a touch on the screen, and the timer.</summary>
public partial class CameraTool
{
    private const float ButtonTime = 0.15f, ButtonDepth = 0.01f, JustWoken = 0.2f;

    // Set in the template.
    [Authored] private bool allowTrackpadToTakePicture;

    /// <summary>The button on top, and the zone in which a finger presses it.</summary>
    [Authored] private GrabbableItem topButton;
    [Authored] private BaseCollectionZone topButtonZone;
    [Authored] private bool enableTopBtn = true, enableTouchScreen = true;

    /// <summary>A hand that touches the screen takes a picture.</summary>
    [Authored] private BodyPartItemCollectionZone touchScreenHandCollectionZone;
    [Authored] private SceneObject screenInfoRoot, timerBlinker;
    [Authored] private SoundClip timerBlinkSound;
    [Authored] private ParticleSystem timerPFX;
    [Authored] private Text timerCountdownLabel;

    private Collider buttonCollider;
    private Vector3 buttonStart;
    private float wokeAt;
    private Routine timerRoutine;
    private Handedness buttonHandedness = Handedness.Unknown;

    private void SetUpControls()
    {
        buttonCollider = topButton.Get<Collider>();
        buttonStart = topButton.Transform.LocalPosition;
        slotRotation = pictureAttachPoint.Transform.LocalRotation;
        topButtonZone.SceneObject.SetActive(enableTopBtn);
        touchScreenHandCollectionZone.SceneObject.SetActive(enableTouchScreen);
        touchScreenHandCollectionZone.OnHandEntered += HandleScreenTouched;
        topButton.OnGrabbed += HandleButtonGrabbed;
        topButtonZone.OnItemEnterTrigger += HandleButtonPressed;
        topButtonZone.OnItemExitTrigger += HandleButtonReleased;
        timerBlinker.SetActive(false);
        timerCountdownLabel.SceneObject.SetActive(false);
        SetHoverRing(false);
    }

    /// <summary>Controllers differ in which button is free while they hold something.</summary>
    private bool IsShutterPressed(InteractionHandController hand)
    {
        var hardware = FenPlatformManager.CurrentHardware;
        if (hardware is HardwareType.PSVR or HardwareType.PSVR2) return false; // none is: there is the one on the camera

        if (hardware == HardwareType.Rift && FenPlatformManager.CurrentPlatform == PlatformType.SteamVR)
            return hand.HandController.TrackedController.GetButtonDown(TrackedController.ControllerButton.Grip);

        bool hasFreeTrigger = hardware == HardwareType.Rift || FenPlatformManager.IsAndroidMobile();
        return hand.IsSqueezedButtonDown()
            || (hasFreeTrigger && hand.IsTriggerInputButtonDown())
            || (allowTrackpadToTakePicture && hand.IsTrackPadButtonDown());
    }

    /// <summary>The button lies where the index finger of the holding hand is; in a pocket, of the hand that reaches across for it.</summary>
    private void PlaceButton(bool atOnce)
    {
        var pocket = attachItem.ParentItem is { } holder && holder.TryGet(out BackpackController backpack)
            ? backpack.SideOf(attachItem.ParentPoint)
            : Handedness.Unknown;
        if (pocket != Handedness.Unknown) buttonHandedness = HandednessUtils.GetOpposite(pocket);
        else if (grabbable.IsCurrInHand) buttonHandedness = grabbable.CurrInteractableHand.HandController.Handedness;
        bool isMirrored = buttonHandedness == Handedness.Left != IsInSelfieMode;
        var place = MathUtils.SetX(buttonStart, isMirrored ? -buttonStart.x : buttonStart.x);
        topButtonZone.Transform.LocalPosition = MathUtils.SetX(topButtonZone.Transform.LocalPosition, place.x);
        topButton.Transform.StopTweens();
        if (atOnce) topButton.Transform.LocalPosition = place;
        else topButton.Transform.MoveLocalTo(place, ButtonTime).Ease(Easing.QuadOut);
    }

    private void HandleButtonPressed(PhysicsItem finger, BaseCollectionZone zone)
    {
        // A photo that makes room for the next one falls past the button, and what leans on it presses once, not on each return.
        if (IsStowed
            || IsLedByPointer
            || Time.Now - wokeAt < JustWoken
            || finger.WorldItem.GetPropertyItem<CameraPicture>() != null
            || (finger.WorldItem.GetPropertyItem<BodyPartItem>() is { HandController: { } hand } && !IsTouch(hand)))
        {
            return;
        }

        TakePictureViaButton();
        topButton.Transform.LocalPosition = MathUtils.SetX(buttonStart - (Vector3.Up * ButtonDepth), topButton.Transform.LocalPosition.x);
    }

    /// <summary>It brushes past things on its way, and whoever leads it has a key for a photo.</summary>
    private bool IsLedByPointer => grabbable.IsCurrInHand && grabbable.CurrInteractableHand.IsLedByPointer;

    private void HandleScreenTouched(BodyPartItem part)
    {
        if (!IsStowed && IsTouch(part.HandController)) TakePictureViaButton();
    }

    /// <summary>A hand around a controller that holds the camera can't help touching it; nor can
    /// one that is led by a pointer, whenever it reaches for it.</summary>
    private bool IsTouch(HandController hand) =>
        hand.InteractionHandController is { IsLedByPointer: false } own && (own.CurrGrabbedItem != grabbable || hand.IsUsingHandTracking());

    /// <summary>Who has a pointer points at the camera in the air, and uses it from there.</summary>
    private void HandlePointers()
    {
        buttonCollider.Enabled = HangsInAir; // elsewhere a click there takes the camera
        if (IsStowed || grabbable.IsCurrInHand) return;

        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController is { Guide: { } guide } own && (guide.Wanted == grabbable || guide.Wanted == topButton) && own.IsSqueezedButtonDown()) TakePictureViaButton();
    }

    private void HandleButtonGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (!hand.PressOrTake(TakePictureViaButton, grabbable)) return;

        topButton.Transform.LocalPosition -= Vector3.Up * ButtonDepth;
        PlaceButton(atOnce: false);
    }

    private void HandleButtonReleased(PhysicsItem finger, BaseCollectionZone zone) =>
        topButton.Transform.LocalPosition = MathUtils.SetX(buttonStart, topButton.Transform.LocalPosition.x);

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
        try
        {
            for (int seconds = 3; seconds > 0; seconds--)
            {
                timerCountdownLabel.Value = seconds.ToString(CultureInfo.InvariantCulture);
                timerBlinker.SetActive(true);
                AudioManager.Instance.Play(timerBlinkSound, Transform);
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
        }
        finally
        {
            timerBlinker.SetActive(false);
            ShowCountdown(false);
        }
    }

    public void CancelCountdown()
    {
        Stop(timerRoutine);
        timerRoutine = null;
    }

    private void ShowCountdown(bool isOn)
    {
        timerCountdownLabel.SceneObject.SetActive(isOn);
        screenInfoRoot.SetActive(!isOn);
    }
}
