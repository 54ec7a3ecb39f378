/*
 * Runs a camera that can be held, left hanging or attached to something, and whose power decides
 * whether it has the onlookers' view. Button, trigger and pointer all end in TogglePower; changes
 * of the view from elsewhere call TurnCameraOn and TurnCameraOff too, so both return at once if
 * there is nothing to do. Switching on takes the view, remembers who had it, and starts light,
 * side screen and lens; switching off undoes all of that. Each frame turns the side screen to suit
 * where the player's head is, and lets a hanging camera look after them.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A camera to leave in the air. While it is on, its picture is the onlookers' view, and
/// shows on a screen at its side and in a corner of the window.</summary>
public class PlaceableSpectatorCamera : Component, IWorksByTrigger, IHasScreen
{
    private const float PowerButtonDepressedOffset = 0.008f, BlinkTime = 0.7f, SwingTime = 0.2f, ChinBelowEyes = 0.12f, WidestLook = 75f, LookSpeed = 3f;
    /// <summary>
    /// Just short of a half turn, so that one way round is the shorter one.
    /// </summary>
    private static readonly Quaternion SideScreenFlip = Quaternion.Euler(0f, 0f, 179f);

    public enum SideScreen { None, Left, Right }

    // Set in the template: the body.
    [Authored] private GrabbableItem grabbable;
    [Authored] private AttachItem attachItem;
    [Authored] private SpectatorViewPoint spectatorViewPoint;
    [Authored] private HoverOnRelease hover;
    [Authored] private GrabbableItem powerButton;
    [Authored] private BaseCollectionZone powerButtonCollectionZone;
    [Authored] private SceneObject onIndicatorLight;

    /// <summary>The hinges, with a picture below each.</summary>
    [Authored] private Transform leftSideScreen, rightSideScreen;
    [Authored] private Picture leftSideScreenView, rightSideScreenView;
    [Authored] private ParticleSystem[] hoverRingParticles = [];
    [Authored] private AttachPoint lensAttachPoint;

    /// <summary>
    /// Who had the view when this camera took it; ResetViewPoint hands it back.
    /// </summary>
    private SpectatorViewPoint previousViewPoint;
    private Routine blinkRoutine;
    /// <summary>
    /// None means closed. Hinge and ScreenView then yield the right-hand ones, so this must be set
    /// before they are used and cleared only after.
    /// </summary>
    private SideScreen currentSideScreen;
    /// <summary>
    /// Must change together with a call of MirrorView, which only reverses the picture's present
    /// state.
    /// </summary>
    private bool sideScreenFlipped;

    public event Action PowerOn, PowerOff;

    public bool IsPowerOn { get; private set; }
    public bool IsSideScreenFlipped => sideScreenFlipped;

    public Transform Screen => currentSideScreen == SideScreen.None ? null : ScreenView.Transform;

    private Transform Hinge => currentSideScreen == SideScreen.Left ? leftSideScreen : rightSideScreen;
    private Picture ScreenView => currentSideScreen == SideScreen.Left ? leftSideScreenView : rightSideScreenView;
    /// <summary>
    /// Null without an attached item, and also if that item is no lens; ShowLens accepts both.
    /// </summary>
    private CameraLens Lens => lensAttachPoint.HasChildren ? lensAttachPoint.FirstAttachedItem.WorldItem.GetPropertyItem<CameraLens>() : null;
    /// <summary>
    /// The sign of the dot product tells the side: a head 2 metres ahead of the lens gives 2, one
    /// behind it a negative number.
    /// </summary>
    private bool IsHeadBefore => Vector3.Dot(Rig.CameraTransform.Position - Transform.Position, Transform.Forward) > 0f;
    private static SpectatorViewManager Views => SpectatorViewManager.Instance;

    protected override void OnCreated()
    {
        onIndicatorLight.SetActive(false);
        ShowHoverRings(false);
    }

    protected override void OnEnabled()
    {
        attachItem.OnAttachedToParent += Attached;
        attachItem.OnDetachedFromParent += Detached;
        grabbable.OnGrabbed += Grabbed;
        grabbable.OnGrabbedUpdate += Held;
        hover.OnThrown += Thrown;
        powerButton.OnGrabbed += PowerButtonGrabbed;
        powerButtonCollectionZone.OnItemEnterTrigger += PowerButtonTouched;
        powerButtonCollectionZone.OnItemExitTrigger += PowerButtonLeft;
        lensAttachPoint.OnChildAttached += LensAttached;
        lensAttachPoint.OnChildDetached += LensDetached;
        Views.ViewActiveChanged += Views_ViewActiveChanged;
        Views.ViewPointChanged += Views_ViewPointChanged;
        TeleportManager.Instance.OnTeleport += StayBehind;
        // Both sides show the same picture and stay dark until ShowSideScreen picks one.
        leftSideScreenView.Texture = rightSideScreenView.Texture = Views.ViewTexture;
        leftSideScreenView.Enabled = rightSideScreenView.Enabled = false;
    }

    protected override void OnDisabled()
    {
        attachItem.OnAttachedToParent -= Attached;
        attachItem.OnDetachedFromParent -= Detached;
        grabbable.OnGrabbed -= Grabbed;
        grabbable.OnGrabbedUpdate -= Held;
        hover.OnThrown -= Thrown;
        powerButton.OnGrabbed -= PowerButtonGrabbed;
        powerButtonCollectionZone.OnItemEnterTrigger -= PowerButtonTouched;
        powerButtonCollectionZone.OnItemExitTrigger -= PowerButtonLeft;
        lensAttachPoint.OnChildAttached -= LensAttached;
        lensAttachPoint.OnChildDetached -= LensDetached;
        ShowHoverRings(false);
        TeleportManager.Instance?.OnTeleport -= StayBehind;
        // When the scene ends the manager may be gone first; what follows needs it, both for the
        // events and for giving the view back.
        if (!Views) return;

        Views.ViewActiveChanged -= Views_ViewActiveChanged;
        Views.ViewPointChanged -= Views_ViewPointChanged;
        TurnCameraOff(instant: true);
    }

    // ---- on and off ----
    public void TurnCameraOn()
    {
        if (IsPowerOn) return;

        // Set before the view is taken: should that raise ViewPointChanged, the handler calls this
        // method again and has to find the work begun.
        IsPowerOn = true;
        if (Views.CurrentViewPoint != spectatorViewPoint)
        {
            previousViewPoint = Views.CurrentViewPoint;
            Views.SetViewPoint(spectatorViewPoint);
        }
        blinkRoutine ??= Start(Blink());
        // Opens unturned, even if the player stands before the lens; the next OnFrame sees the
        // difference and flips it.
        ShowSideScreen(FreeSide);
        ShowLens(Lens, show: true);
        PowerOn?.Invoke();
    }

    public void TurnCameraOff(bool instant)
    {
        if (!IsPowerOn) return;

        // Cleared before ResetViewPoint for the same reason as it is set early in TurnCameraOn.
        IsPowerOn = false;
        blinkRoutine?.Stop();
        blinkRoutine = null;
        onIndicatorLight.SetActive(false);
        ShowLens(Lens, show: false);
        ResetViewPoint();
        HideSideScreen(instant);
        PowerOff?.Invoke();
    }

    private void TogglePower()
    {
        if (IsPowerOn) TurnCameraOff(instant: false);
        else TurnCameraOn();
    }

    private IEnumerator Blink()
    {
        for (bool isLit = true; ; isLit = !isLit)
        {
            onIndicatorLight.SetActive(isLit);
            yield return Wait.Seconds(BlinkTime);
        }
    }

    /// <summary>Gives the view back to who had it.</summary>
    public void ResetViewPoint()
    {
        // If somebody else has taken the view meanwhile, it stays theirs.
        if (Views.CurrentViewPoint == spectatorViewPoint) Views.GiveBackTo(previousViewPoint);
    }

    /// <summary>Nobody is left for it to show, but for who works: that leads to and fro between stations close by.</summary>
    private void StayBehind(TeleportZone to, TeleportZone from)
    {
        if (!grabbable.IsCurrInHand && !attachItem.HasParent && to.SceneObject.Scene.Name != Scenes.VERODIRAV) TurnCameraOff(instant: false);
    }

    private void Views_ViewActiveChanged(bool isActive)
    {
        if (!isActive) TurnCameraOff(instant: false);
    }

    private void Views_ViewPointChanged(SpectatorViewPoint point)
    {
        // Attached has already switched the camera off, and while it hangs on something a change
        // of view doesn't wake it.
        if (attachItem.HasParent) return;

        if (point == spectatorViewPoint) TurnCameraOn();
        else TurnCameraOff(instant: false);
    }

    private void PowerButtonTouched(PhysicsItem finger, BaseCollectionZone zone)
    {
        // Things other than hands may press the button too; only a hand has to pass IsTouch, or
        // holding the camera could switch it by accident.
        if (attachItem.HasParent || (finger.WorldItem.GetPropertyItem<BodyPartItem>() is { HandController: { } hand } && !IsTouch(hand))) return;

        TogglePower();
        powerButton.Transform.LocalPosition = Vector3.Down * PowerButtonDepressedOffset;
    }

    private void PowerButtonLeft(PhysicsItem finger, BaseCollectionZone zone) => powerButton.Transform.LocalPosition = Vector3.Zero;

    private void PowerButtonGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (attachItem.HasParent)
        {
            // On an attached camera the button is just part of the body, so the grab goes on to
            // that.
            hand.ReGrabGrabbable(grabbable);
            return;
        }
        if (!hand.PressOrTake(TogglePower, grabbable)) return;

        // No finger will leave the zone here, so the button goes down at once and slides back by
        // itself, unlike after a touch.
        powerButton.Transform.LocalPosition = Vector3.Down * PowerButtonDepressedOffset;
        powerButton.Transform.MoveLocalTo(Vector3.Zero, SwingTime);
    }

    /// <summary>A hand can't help touching what it holds, nor can one that follows a pointer whenever it reaches for it.</summary>
    private bool IsTouch(HandController hand) => hand.InteractionHandController is { IsLedByPointer: false } own && own.CurrGrabbedItem != grabbable;

    // ---- in the hand and in the air ----
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        ShowHoverRings(true);
        // The other hand may have taken it, which changes the free side; if it hasn't,
        // ShowSideScreen does nothing.
        if (IsPowerOn) ShowSideScreen(FreeSide);
    }

    private void Thrown() => ShowHoverRings(false);

    private void Held(GrabbableItem item, InteractionHandController hand)
    {
        if (hand.HandController.TrackedController.GetButtonDown(TrackedController.ControllerButton.InteractCustom)) TogglePower();
    }

    private void Attached(AttachItem item, Attachment attachment)
    {
        TurnCameraOff(instant: true);
        ShowHoverRings(false);
    }

    private void Detached(AttachItem item, Attachment attachment) => ShowHoverRings(true);

    private void ShowHoverRings(bool isOn)
    {
        foreach (var ring in hoverRingParticles) ring.IsEmissionOn = isOn;
    }

    protected override void OnFrame()
    {
        // Hands led by a pointer fail IsTouch, so for them a squeeze while they are guided to the
        // body or the button works as the press.
        if (!attachItem.HasParent && !grabbable.IsCurrInHand)
            foreach (var hand in Rig.Hands)
                if (hand.InteractionHandController is { Guide: { } guide } own && (guide.Wanted == grabbable || guide.Wanted == powerButton) && own.IsSqueezedButtonDown()) TogglePower();

        // Flips once when the head crosses the plane of the lens; after that both values agree
        // again.
        if (currentSideScreen != SideScreen.None && IsHeadBefore != sideScreenFlipped) FlipSideScreen();
        // Only while it hangs still: a camera in the hand is aimed by the hand, and one that isn't
        // kinematic is moved by physics.
        if (IsPowerOn && !grabbable.IsCurrInHand && grabbable.Rigidbody is { IsKinematic: true }) LookAfterPlayer();
    }

    /// <summary>Whoever was before the lens when it was let go stays in the picture.</summary>
    private void LookAfterPlayer()
    {
        // Aims 12 centimetres below the eyes. Someone more than 75 degrees off the lens's
        // direction is no longer followed. Each frame covers a part of the remaining angle, 0.06
        // of it at 0.02 seconds; the cap at 1 keeps a long frame from turning too far.
        var way = Rig.CameraTransform.Position + (Vector3.Down * ChinBelowEyes) - Transform.Position;
        if (Vector3.Angle(way, Transform.Forward) < WidestLook)
            Transform.Rotation = Quaternion.Slerp(Transform.Rotation, Quaternion.LookRotation(way), MathF.Min(Time.Delta * LookSpeed, 1f));
    }

    // ---- screens ----
    public void ShowSideScreen(SideScreen side)
    {
        if (side == currentSideScreen) return;

        // Works on the side that is still current, so it has to come before the new one is set.
        HideSideScreen(instant: false);
        currentSideScreen = side;
        if (side == SideScreen.None) return;

        ScreenView.Enabled = true;
        Hinge.TurnLocalTo(OpenRotation, SwingTime).Ease(Easing.QuadInOut);
    }

    /// <summary>Where no hand covers the screen: each takes the camera by the grip on its own side, from wherever it comes.</summary>
    private SideScreen FreeSide =>
        grabbable.IsCurrInHand && grabbable.CurrInteractableHand.HandController.Handedness == Handedness.Left ? SideScreen.Right : SideScreen.Left;

    /// <summary>
    /// Swings out by a quarter turn, left or right. The flip stands last in the product and so
    /// turns about the axis of the hinge as already swung.
    /// </summary>
    private Quaternion OpenRotation =>
        Quaternion.Euler(0f, currentSideScreen == SideScreen.Left ? 90f : -90f, 0f) * (sideScreenFlipped ? SideScreenFlip : Quaternion.Identity);

    public void HideSideScreen(bool instant)
    {
        if (currentSideScreen == SideScreen.None) return;

        // Undoes the mirroring, or the picture would open the wrong way up next time, when the
        // flag says it isn't flipped.
        if (sideScreenFlipped) MirrorView();
        sideScreenFlipped = false;
        ScreenView.Enabled = false;
        // A swing still under way would otherwise go on against the rotation set next.
        Hinge.StopTweens();
        if (instant) Hinge.LocalRotation = Quaternion.Identity;
        else Hinge.TurnLocalTo(Quaternion.Identity, SwingTime).Ease(Easing.QuadInOut);
        // Last, since Hinge and ScreenView above depend on it.
        currentSideScreen = SideScreen.None;
    }

    /// <summary>Who steps before the lens sees themself.</summary>
    public void FlipSideScreen()
    {
        // Changed first, because OpenRotation and Widen read it.
        sideScreenFlipped = !sideScreenFlipped;
        Hinge.StopTweens();
        Hinge.TurnLocalTo(OpenRotation, SwingTime).Ease(Easing.QuadInOut);
        MirrorView();
        // A lens may have another angle for each direction, so it is applied again after the turn.
        if (IsPowerOn && Lens is { } lens) Widen(lens);
    }

    private void MirrorView()
    {
        // A height of 0.2 becomes -0.2 and with the next call 0.2 again.
        var size = ScreenView.Transform.LocalScale;
        ScreenView.Transform.LocalScale = MathUtils.SetY(size, -size.y);
    }

    // ---- lenses ----
    private void LensAttached(AttachPoint point, Attachment attachment)
    {
        // With the power off nothing happens yet; TurnCameraOn shows the lens that it finds
        // attached.
        if (IsPowerOn) ShowLens(attachment.ChildItem.WorldItem.GetPropertyItem<CameraLens>(), show: true);
    }

    private void LensDetached(AttachPoint point, Attachment attachment)
    {
        // Takes the lens from the event, since the attach point that Lens asks is just losing it.
        if (IsPowerOn) ShowLens(attachment.ChildItem.WorldItem.GetPropertyItem<CameraLens>(), show: false);
    }

    public void ShowLens(CameraLens lens, bool show)
    {
        if (lens == null) return;

        Views.ShowLens(lens, show);
        // A lens that alters the angle sets its own when shown; when hidden, null brings back the
        // angle last asked for by others.
        if (show) Widen(lens);
        else if (lens.AltersFOV) ExternalCameraController.Instance.SetLensFieldOfView(null);
    }

    private void Widen(CameraLens lens)
    {
        if (lens.AltersFOV) ExternalCameraController.Instance.SetLensFieldOfView(sideScreenFlipped ? lens.SelfieCameraFOV : lens.ForwardFacingFOV);
    }
}
