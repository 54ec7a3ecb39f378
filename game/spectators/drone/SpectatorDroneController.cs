using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Automatic, it looks after the player and comes along. Manual, it stays where it was let go and looks ahead.</summary>
public enum SpectatorDroneMode { Automatic, Manual }

/// <summary>A camera that hangs in the air and films the player. It wakes when somebody takes it, and sleeps on its stand.</summary>
public partial class SpectatorDroneController : Component, IWorksByTrigger
{
    private const float SwitchTime = 0.15f, LongestTouch = 0.8f;

    // Set in the template: the body.
    [Authored] private PhysicsItem physicsItem;
    [Authored] private PickupableItem pickupableItem;
    [Authored] private AttachItem attachItem;
    [Authored] private ItemRetrievalSettings retrieval;

    /// <summary>A switch on its body: at the upper end the drone is left to itself no more.</summary>
    [Authored] private GrabbableHinge modeSwitch;

    /// <summary>A screen for the hand, made with the drone.</summary>
    [Authored] private SpectatorMonitorController monitorPrefab;

    private SpectatorMonitorController monitor;
    private AttachPoint home;
    private double grabbedAt;
    private bool wasAwake;

    /// <summary>Seen from here instead, whatever the zone.</summary>
    public SpectatorDroneView OverrideView { get; private set; }
    public SpectatorDroneMode Mode { get; private set; }
    public SpectatorMonitorController Monitor => monitor;

    /// <summary>Who only touches it wants to be filmed, too, though it may fall back onto its stand.</summary>
    private bool IsTouch => !wasAwake && Time.Now < grabbedAt + LongestTouch;
    private bool IsHeld => pickupableItem.IsCurrInHand;
    private static Transform Head => Rig.CameraTransform;
    private static SpectatorDroneEnvironment Environment => SpectatorDroneEnvironment.Instance;

    protected override void OnCreated()
    {
        SetUpFlight();
        SetUpScreen();
        attachItem.OnAttachedToParent += (_, _) => Enabled &= IsTouch;
        pickupableItem.OnGrabbed += (_, _) =>
        {
            home = attachItem.ParentPoint ?? home;
            (grabbedAt, wasAwake, Enabled) = (Time.Now, Enabled, true);
        };
    }

    protected override void OnEnabled()
    {
        physicsItem.SetUseGravity(false);
        retrieval.SetRetrievedWhenDroppedSetting(false);
        physicsItem.DesiredDragMultiInputVariableManager.AddInput(stillness);
        physicsItem.DesiredAngularDragMultiInputVariableManager.AddInput(stillness);
        pickupableItem.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
        pickupableItem.OnGrabbedUpdate += Held;
        pickupableItem.OnReleasedWasNotSwappedBetweenHands += Released;
        modeSwitch.OnHingeActivated += SwitchedToManual;
        modeSwitch.OnHingeDeactivated += SwitchedToAutomatic;
        TeleportManager.Instance.OnJustBeforeTeleport += ComeAlong;
        Environment._RegisterDrone(this);
        SetMode(modeSwitch.IsActivated ? SpectatorDroneMode.Manual : SpectatorDroneMode.Automatic, force: true);
        modeSwitch.Grabbable.Enabled = IsHeld;
        StartFilming();
        ShowMonitor();
        if (!IsHeld && physicsItem.HasRigidbody && Mode == SpectatorDroneMode.Automatic && TeleportManager.Instance.CurrentZone.Alive is { } zone) GoTo(zone);
    }

    protected override void OnDisabled()
    {
        pickupableItem.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        pickupableItem.OnGrabbedUpdate -= Held;
        pickupableItem.OnReleasedWasNotSwappedBetweenHands -= Released;
        modeSwitch.OnHingeActivated -= SwitchedToManual;
        modeSwitch.OnHingeDeactivated -= SwitchedToAutomatic;
        TeleportManager.Instance?.OnJustBeforeTeleport -= ComeAlong;
        if (Environment) Environment._UnregisterDrone(this);
        physicsItem.DesiredDragMultiInputVariableManager.RemoveInput(stillness);
        physicsItem.DesiredAngularDragMultiInputVariableManager.RemoveInput(stillness);
        if (!attachItem.HasParent) physicsItem.SetUseGravity(true);
        retrieval.SetRetrievedWhenDroppedSetting(true);
        StopFilming();
        FoldAway();
        if (monitor) monitor.SceneObject.SetActive(false);
    }

    protected override void OnDestroyed()
    {
        if (monitor) Destroy(monitor.SceneObject);
    }

    /// <summary>Nobody would look for it where it hung.</summary>
    private void EndFlight()
    {
        Enabled = false;
        if (!IsHeld && home && !home.HasChildren) attachItem.ForceAttachTo(home, playEffects: true, mute: false);
    }

    private void ShowMonitor()
    {
        if (monitorPrefab == null) return;

        if (!monitor)
        {
            var scene = this.GetSceneController().Alive ?? TeleportManager.Instance.CurrentZone.GetSceneController(); // the backpack is in none
            monitor = SpawnUtils.SpawnFromTemplate(monitorPrefab, Transform.Position, Transform.Rotation, scene.TransientRoot);
            monitor.SetScreenTexture(screenTex);
        }
        monitor.SceneObject.SetActive(true);
    }

    // ---- in the hand ----
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        shouldMove = false;
        modeSwitch.Grabbable.Enabled = true;
        UpdateStillness();
    }

    private void Held(GrabbableItem item, InteractionHandController hand)
    {
        if (hand.IsSqueezedButtonDown()) modeSwitch.TweenToNormalizedAxisValue(modeSwitch.IsActivated ? 0f : 1f, SwitchTime);
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (attachItem.HasParent && !IsTouch)
        {
            Enabled = false;
            return;
        }
        shouldMove = false;
        modeSwitch.Grabbable.Enabled = false;
        UpdateStillness();
    }

    private void SwitchedToManual(GrabbableHinge lever) => SetMode(SpectatorDroneMode.Manual, force: false);
    private void SwitchedToAutomatic(GrabbableHinge lever) => SetMode(SpectatorDroneMode.Automatic, force: false);

    public void SetMode(SpectatorDroneMode mode, bool force)
    {
        if (mode == Mode && !force) return;

        Mode = mode;
        UpdateStillness();
        DressPropellers();
        if (mode == SpectatorDroneMode.Manual) Eye.SmoothFollow.IsRollLocked = false;
        else if (isFilming) UpdateCameraTarget();
    }

    // ---- on the way with the player ----
    /// <summary>Before the place that is left falls asleep.</summary>
    private void ComeAlong(TeleportZone to, TeleportZone from)
    {
        if (Mode != SpectatorDroneMode.Automatic) return;

        var everywhere = to.GetSceneController().TransientRoot;
        if (monitor && !monitor.IsHeld)
        {
            monitor.Transform.SetParent(everywhere);
            monitor.ComeAlong();
        }
        if (IsHeld) return;

        attachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Transform.SetParent(everywhere);
        GoTo(to);
    }

    private void GoTo(TeleportZone zone)
    {
        if (Environment.GetZoneView(zone.TeleportZoneData, 0) is { } view) SetView(view);
        else SetVantage(SpectatorViewManager.Instance.GetViewFromOutside(zone).Transform.Position); // over the middle it would film only hair
        SnapToGoal();
    }
}
