/*
 * Keeps the play space, the camera, the head and the two hands together, and applies pause, scale,
 * recentring and code-driven hands to them. OnCreated copies the hands under the origin and the
 * head under the camera, so the hands can't be used before it has run. OnFrame passes the answer
 * of CheckPauseConditions to SetPauseState, which tells the hands at once and leaves time scale,
 * events and haptics to a coroutine at the end of the frame. Recenter and ApplyUniformScaling
 * change the origin, and what hangs below it follows. Subclasses override the virtual methods for
 * their hardware.
 */
using System.Collections;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>The player in the world: head camera, head and two hands. Each platform has its own subclass.</summary>
public class MasterHMDAndInputController : Component
{
    private const float FieldOfViewWithoutTracking = 60f;
    /// <summary>
    /// Distances in the space of the camera. The left hand takes the first one negated, so it sits
    /// at -0.2 and the right hand at 0.2.
    /// </summary>
    private const float DebugHandAside = 0.2f, DebugHandBelow = -0.1f, DebugHandAhead = 0.5f;

    [Authored] private protected Camera hmdCamera;
    [Authored] private Transform camTransform;
    [Authored] private SceneObject headPrefab;
    [Authored] private SceneObject controllerPrefab;
    [Authored] private Transform origin;
    [Authored] private TrackedPoseDriver _headsetPoseDriver, _leftControllerPoseDriver, _rightControllerPoseDriver;
    [Authored] private HapticsController _hapticsController;
    [Authored] private ScreenFader screenFader;

    private readonly List<HandController> hands = [];
    /// <summary>
    /// Asks for a time scale of 0. The same object is added on pausing and removed on resuming, so
    /// it must not be replaced in between.
    /// </summary>
    private LensRequest<float> pauseRequest;
    /// <summary>
    /// IsPaused holds the answer of the last check, isPauseInForce what the time scale and the
    /// listeners were last told. They differ until the coroutine has run.
    /// </summary>
    private bool isUpdatingPauseState, isPauseInForce, debugModeEnabled;
    /// <summary>
    /// Read from the camera at creation, so that EnableTracking can put it back after
    /// DisableTracking.
    /// </summary>
    private float fieldOfView;

    public event Action<MasterHMDAndInputController> OnPaused;
    public event Action<MasterHMDAndInputController> OnUnpaused;
    public event Action<MasterHMDAndInputController, float> OnUniformScaleChanged;
    public event Action<bool> OnHandTrackingUseChanged;

    public HeadController Head { get; private set; }

    /// <summary>Left, then right.</summary>
    public List<HandController> Hands => hands;
    public Transform Origin => origin;
    public Camera HMDCamera => hmdCamera;
    public Transform CameraTransform => camTransform;
    public HapticsController HapticsController => _hapticsController;
    public ScreenFader ScreenFader => screenFader;
    public bool IsPaused { get; private set; }

    /// <summary>The game runs on, whatever happens to the headset.</summary>
    public bool DisablePausing { get; set; }
    public bool IsHMDAndInputReady { get; protected set; }
    public virtual bool IsUsingHandTracking { get; set; }
    public virtual bool IsHandTrackedTeleportConfirmed { get; set; }
    public MultiInputVariableManagerInt FixedFoveatedRenderingLevelSettingManager { get; private set; }

    /// <summary>
    /// One axis stands for all three, since ApplyUniformScaling sets them alike.
    /// </summary>
    public float UniformScale => origin.LocalScale.x;

    /// <summary>In a zone that is turned, a scale of 1 comes out a hair off.</summary>
    public bool IsScaled => MathF.Abs(UniformScale - 1f) > 0.001f;
    /// <summary>
    /// Recenter saves the offset as for a scale of 1, so it is multiplied by the current scale
    /// here. An offset of -1 at a scale of 2 is saved as -0.5 and comes back as -1.
    /// </summary>
    public Vector3 OriginAdjustedPosition => origin.Position - (QuillfenVRStorage.Instance.PlayspacePositionalOffset * UniformScale);

    protected override void OnCreated()
    {
        pauseRequest = new LensRequest<float>(this, 0f);
        fieldOfView = hmdCamera.FieldOfView;
        // Both prefabs are checked before the first copy, so a missing one doesn't leave half a
        // rig behind.
        if (controllerPrefab == null) throw new InvalidOperationException("Controller Prefab not set");
        if (headPrefab == null) throw new InvalidOperationException("Head Prefab not set");

        for (int i = 0; i < 2; i++) hands.Add(controllerPrefab.Copy(origin).Get<HandController>());
        hands[0].SetHandedness(Handedness.Left);
        hands[1].SetHandedness(Handedness.Right);
        hands[0].SetOtherHandPointer(hands[1]);
        hands[1].SetOtherHandPointer(hands[0]);

        var head = headPrefab.Copy(camTransform);
        head.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        Head = head.Get<HeadController>();
        Transform.SetPose(Vector3.Zero, Quaternion.Identity);
    }

    protected override void OnStarted()
    {
        FixedFoveatedRenderingLevelSettingManager = new MultiInputVariableManagerInt();
        // With Max the highest requested level wins, over a default of 0.
        FixedFoveatedRenderingLevelSettingManager.SetDefault(0);
        FixedFoveatedRenderingLevelSettingManager.SetType(MultiInputVariableManagerInt.IntCalcTypes.Max);
        FixedFoveatedRenderingLevelSettingManager.SetInvoke(DesiredFixedFoveatedRenderingLevelChanged);
        FixedFoveatedRenderingLevelSettingManager.Calculate();
        // Hands the starting level to the platform directly, so that it arrives even if Calculate
        // finds no change to report.
        DesiredFixedFoveatedRenderingLevelChanged(FixedFoveatedRenderingLevelSettingManager.CurrentValue);
    }

    /// <summary>
    /// SetPauseState ignores a repeated answer, so this can run each frame. DisablePausing turns
    /// the answer to false, which also ends a pause that is already on.
    /// </summary>
    protected override void OnFrame() => SetPauseState(!DisablePausing && CheckPauseConditions());

    // ---- what a platform can do better ----
    protected virtual bool CheckPauseConditions() => !IsHMDMounted();
    /// <summary>
    /// As long as this stays true, the default CheckPauseConditions does not ask for a pause.
    /// </summary>
    public virtual bool IsHMDMounted() => true;
    public virtual void EnableTracking() => hmdCamera.FieldOfView = fieldOfView;
    public virtual void DisableTracking() => hmdCamera.FieldOfView = FieldOfViewWithoutTracking;
    public virtual void EnableLoadingDisplay(bool enable) { }
    public virtual void HMDHapticPulse(float frequency, float intensity) { }
    public virtual void ClearHaptics() { }
    public virtual void DesiredFixedFoveatedRenderingLevelChanged(int level) { }

    /// <summary>Moves the play space so that the head stands in the middle of the current teleport zone, and looks ahead from there.</summary>
    public virtual void Recenter()
    {
        var zone = TeleportManager.Instance.CurrentZone;
        if (zone == null) return;

        // The head's point at the height of the zone. Leaving its height out keeps the head as far
        // above the floor as it was.
        var head = MathUtils.SetY(Head.Transform.Position, zone.Position.y);
        var toHead = GetGroundedHeadRotation(Head.Transform, zone.Transform).Inverse;
        // The pose of the origin as seen from that point, with the level gaze as forward.
        var (position, rotation) = (toHead * (origin.Position - head), toHead * origin.Rotation);
        // Laid onto the zone, this pose brings the head's point to the middle. Without any turn, a
        // head at x = 1 and an origin at 0 give a position of -1. A zone at 5 then puts the origin
        // at 4 and the head at 5.
        origin.SetPose(zone.Transform.ToWorldPoint(position), zone.Transform.Rotation * rotation);
        QuillfenVRStorage.Instance.SetPlayspacePositionalOffset(position / UniformScale); // it grows with the player
        QuillfenVRStorage.Instance.SetPlayspaceRotationalOffset(rotation);
        OnRecentered();
    }

    /// <summary>The player stands in the middle of the place again.</summary>
    public event Action OnRecentered = delegate { };

    /// <summary>Where the head looks along the floor of a zone.</summary>
    public static Quaternion GetGroundedHeadRotation(Transform head, Transform zone)
    {
        // Dropping the height in the zone's own space also works on a tilted floor. A head that
        // looks straight up or down leaves no direction for LookRotation, so the zone's forward is
        // taken instead.
        var ahead = MathUtils.SetY(zone.ToLocalDirection(head.Forward), 0f);
        return zone.Rotation * Quaternion.LookRotation(ahead == Vector3.Zero ? Vector3.Forward : ahead, Vector3.Up);
    }

    public void EnableTrackedPoseDrivers(bool enabled)
    {
        foreach (var driver in new[] { _headsetPoseDriver, _leftControllerPoseDriver, _rightControllerPoseDriver })
            if (driver != null) driver.Enabled = enabled;
    }

    // ---- pause ----
    private void SetPauseState(bool paused)
    {
        if (paused == IsPaused) return;

        IsPaused = paused;
        Log.Info($"Pause state changing to {paused}");
        // A coroutine that is already waiting will read the newest state, so a second one is not
        // started.
        if (!isUpdatingPauseState) Start(UpdatePauseStatusNextFrame());
        foreach (var hand in hands) hand.InteractionHandController.SetHandPausedState(paused);
    }

    /// <summary>Takes effect once the frame is drawn. The state may have flipped back by then: what holds now, counts.</summary>
    private IEnumerator UpdatePauseStatusNextFrame()
    {
        isUpdatingPauseState = true;
        yield return Wait.EndOfFrame;

        // Cleared before the listeners are called, so that a change from here on can start a new
        // coroutine.
        isUpdatingPauseState = false;
        if (IsPaused == isPauseInForce) yield break;

        // Set before the events, so the new state is on record when the listeners run.
        isPauseInForce = IsPaused;
        var timeScale = QuillfenVRStorage.Instance.TimeScaleLens;
        if (IsPaused)
        {
            timeScale.AddRequest(pauseRequest);
            OnPaused?.Invoke(this);
        }
        else
        {
            timeScale.RemoveRequest(pauseRequest);
            OnUnpaused?.Invoke(this);
        }
        foreach (var hand in hands) hand.InteractionHandController.HapticsController.SetIsPaused(isPauseInForce);
    }

    // ---- scale ----
    public virtual void ApplyUniformScaling(float scale)
    {
        origin.LocalScale = Vector3.One * scale;
        // The body stays as large as it is: only the distance between its parts changes. The ears are a point of the camera.
        var opposite = Vector3.One / scale;
        // The hands hang below the origin, so the two scales multiply: at 2 a hand gets 0.5 and
        // keeps a world scale of 1. The scale must not be 0, as it is divided by.
        foreach (var hand in hands) hand.Transform.LocalScale = opposite;
        Head.Transform.LocalScale = opposite;
        OnUniformScaleChanged?.Invoke(this, scale);
    }

    // ---- hands ----
    public bool GetButtonDownEitherHand(TrackedController.ControllerButton button) =>
        hands[0].TrackedController.GetButtonDown(button) || hands[1].TrackedController.GetButtonDown(button);

    public bool GetButtonUpEitherHand(TrackedController.ControllerButton button) =>
        hands[0].TrackedController.GetButtonUp(button) || hands[1].TrackedController.GetButtonUp(button);

    public bool GetButtonEitherHand(TrackedController.ControllerButton button) =>
        hands[0].TrackedController.GetButton(button) || hands[1].TrackedController.GetButton(button);

    /// <summary>
    /// Whatever is not the handedness of the first hand yields the second. With onlyIfReady the
    /// result is null while that hand's controller is not ready, so callers have to check it.
    /// </summary>
    public HandController GetHand(Handedness handedness, bool onlyIfReady = false)
    {
        var hand = hands[0].Handedness == handedness ? hands[0] : hands[1];
        return onlyIfReady && !hand.TrackedController.IsControllerReady() ? null : hand;
    }

    /// <summary>
    /// Sends the current value of IsUsingHandTracking, so that has to be set before the call.
    /// </summary>
    public void RaiseHandTrackingUseChanged() => OnHandTrackingUseChanged?.Invoke(IsUsingHandTracking);

    /// <summary>Hands and head are moved by code, without tracking.</summary>
    public bool DebugModeEnabled
    {
        get => debugModeEnabled;
        set
        {
            if (value == debugModeEnabled) return;

            debugModeEnabled = value;
            // Tracking goes off before the hands are placed and comes back after they have left
            // debug mode. The camera thus has its untracked state while the hands are posed from
            // it.
            if (value) DisableTracking();
            foreach (var hand in hands)
            {
                hand.DebugModeEnabled = value;
                if (!value) continue;

                // Puts both hands in view, a little below and ahead of the camera, and turned as
                // it is.
                float aside = hand.Handedness == Handedness.Left ? -DebugHandAside : DebugHandAside;
                hand.TrackedTransform.SetPose(camTransform.ToWorldPoint(new Vector3(aside, DebugHandBelow, DebugHandAhead)), camTransform.Rotation);
            }
            if (!value) EnableTracking();
        }
    }
}
