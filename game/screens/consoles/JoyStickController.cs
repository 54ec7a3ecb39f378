using QuillfenVR;

/// <summary>A joystick: one hand may hold it by its base while the other leans the stick, or it stands on a table.
/// Who has keys to walk leans it with them, too, while there is a game.</summary>
public class JoyStickController : Component, IManualUpdate, ISteersWithSteps
{
    private const float StickLength = 0.2f, VelocityCutoffForHovering = 2f;

    [Authored] private Transform stickTransform;
    [Authored] private PickupableItem pickupable;
    [Authored] private GrabbableItem stickGrabbable;

    /// <summary>Degrees that the stick leans at most.</summary>
    [Authored] private float angleLimit = 45f;

    /// <summary>Seconds in which it springs back from there.</summary>
    [Authored] private float returnTime = 0.25f;

    /// <summary>Metres from the stick's tip at which a hand loses it.</summary>
    [Authored] private float releaseDistance = 0.25f;

    /// <summary>The stick follows where a bare hand is shown, and not its fingertips.</summary>
    [Authored] private bool useFollowingPositionForStick;

    // Lit while a console is on, and while the stick leans that way.
    [Authored] private MeshRenderer powerLightRenderer;
    [Authored] private MeshRenderer upRenderer, downRenderer, leftRenderer, rightRenderer;
    [Authored] private Material offMaterial, onMaterial;
    [Authored] private float directionLightThreshold = 0.25f;

    /// <summary>Where the base is taken. While a hand holds it, the other one means the stick.</summary>
    [Authored] private SceneObject defaultInteractTrigger, bottomHeldInteractTrigger;

    /// <summary>Rings under a joystick that stays in the air for who has one hand.</summary>
    [Authored] private ParticleSystem[] hoverPFX = [];

    private Quaternion originalRotation;
    private Vector2 previousInput, leanByKeys;
    private bool isVelocityBelowPlacingCutoff, isHovering;

    public PickupableItem Pickupable => pickupable;
    public GrabbableItem StickGrabbable => stickGrabbable;

    /// <summary>How the stick leans: x to the right, y forward, 1 at most.</summary>
    public Vector2 InputVector { get; private set; }

    public bool IsSteering => GameConsoleManager.Instance.Screen.Alive is not null;

    private Vector3 Tip => stickTransform.Position + (stickTransform.Up * StickLength);

    // ---- life ----
    protected override void OnCreated()
    {
        ShowHoverRings(false);
        originalRotation = stickTransform.LocalRotation;
    }

    protected override void OnEnabled()
    {
        UpdateManager.RegisterManualUpdate(this);
        GameConsoleManager.Instance.RegisterJoystick(this);
        GameConsoleManager.Instance.OnConsolePowerStateChanged += ShowPower;
        ShowPower(GameConsoleManager.Instance.LastConsolePowerState);
        pickupable.OnGrabbed += BaseGrabbed;
        pickupable.OnGrabbedUpdate += BaseHeld;
        pickupable.OnReleasedWasNotSwappedBetweenHands += BaseReleased;
        OneHandManager.Instance?.OnAvailableHandsChanged += HandsChanged;
        HandsChanged(OneHandManager.Instance is { IsOneHandMode: true }); // the other hand may be back since
        SetBaseHeld(false);
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this);
        if (GameConsoleManager.Instance)
        {
            GameConsoleManager.Instance.UnregisterJoystick(this);
            GameConsoleManager.Instance.OnConsolePowerStateChanged -= ShowPower;
        }
        pickupable.OnGrabbed -= BaseGrabbed;
        pickupable.OnGrabbedUpdate -= BaseHeld;
        pickupable.OnReleasedWasNotSwappedBetweenHands -= BaseReleased;
        OneHandManager.Instance?.OnAvailableHandsChanged -= HandsChanged;
    }

    // ---- the stick ----
    public void ManualUpdate()
    {
        if (stickGrabbable.IsCurrInHand) FollowHand(stickGrabbable.CurrInteractableHand);
        else
        {
            var goal = originalRotation * Quaternion.Euler(leanByKeys.y * angleLimit, 0f, -leanByKeys.x * angleLimit);
            stickTransform.LocalRotation = Quaternion.RotateTowards(stickTransform.LocalRotation, goal, angleLimit * Time.Delta / returnTime);
        }
        leanByKeys = default; // they say so in each frame

        var angles = AngleUtils.NormalizedAngles((originalRotation.Inverse * stickTransform.LocalRotation).EulerAngles);
        InputVector = new Vector2(-angles.z, angles.x) / angleLimit;
        if (InputVector == previousInput) return;

        previousInput = InputVector;
        Light(rightRenderer, InputVector.x >= directionLightThreshold);
        Light(leftRenderer, InputVector.x <= -directionLightThreshold);
        Light(upRenderer, InputVector.y >= directionLightThreshold);
        Light(downRenderer, InputVector.y <= -directionLightThreshold);
    }

    public void Go(Vector2 way, bool isFast, float seconds) => leanByKeys = way;

    private void FollowHand(InteractionHandController hand)
    {
        bool follows = useFollowingPositionForStick && hand.HandController.IsUsingHandTracking(out _);
        var grip = follows ? hand.FollowerAlignTransform.Position : hand.GetGrabPointPos();
        stickTransform.LocalRotation = originalRotation;
        var upright = stickTransform.Rotation;
        stickTransform.Rotation = Quaternion.RotateTowards(upright, Quaternion.FromTo(stickTransform.Up, grip - stickTransform.Position) * upright, angleLimit);
        if (Vector3.Distance(grip, Tip) > releaseDistance) hand.TryRelease(applyReleaseForces: true, forced: true);
    }

    public void PlayHaptic(float pulseRateMicroSec, float length)
    {
        foreach (var held in (ReadOnlySpan<GrabbableItem>)[pickupable, stickGrabbable])
            if (held.IsCurrInHand) held.CurrInteractableHand.HapticsController.BeginBasicHaptic(pulseRateMicroSec, length);
    }

    private void ShowPower(bool isOn) => Light(powerLightRenderer, isOn);
    private void Light(MeshRenderer lamp, bool isOn) => lamp.SharedMaterial = isOn ? onMaterial : offMaterial;

    // ---- the base ----
    private void BaseGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        ShowHoverRings(false);
        SetBaseHeld(true);
    }

    private void BaseHeld(GrabbableItem item, InteractionHandController hand) =>
        isVelocityBelowPlacingCutoff = hand.GetHandVelocity().Length < VelocityCutoffForHovering;

    private void BaseReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (OneHandManager.Instance && OneHandManager.Instance.IsOneHandMode) Hover(isVelocityBelowPlacingCutoff);
        SetBaseHeld(false);
    }

    private void HandsChanged(bool isOneHandMode)
    {
        if (!isOneHandMode && isHovering) Hover(false);
    }

    /// <summary>Who has one hand needs it for the stick.</summary>
    private void Hover(bool hovers)
    {
        ShowHoverRings(hovers);
        if (pickupable.Rigidbody.Alive is { } body) body.IsKinematic = hovers;
    }

    private void SetBaseHeld(bool isHeld)
    {
        bottomHeldInteractTrigger.SetActive(isHeld);
        defaultInteractTrigger.SetActive(!isHeld);
        pickupable.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        stickGrabbable.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    private void ShowHoverRings(bool shown)
    {
        isHovering = shown;
        foreach (var ring in hoverPFX) ring.IsEmissionOn = shown;
    }
}
