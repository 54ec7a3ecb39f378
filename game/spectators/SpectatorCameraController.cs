using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A film camera that comes when it is called, and films as long as it is there. Who
/// steps before its lens has its screen swing round to them.</summary>
public class SpectatorCameraController : Component, IHasScreen
{
    public const float DefaultPositionalSmoothing = 0.2f, DefaultRotationalSmoothing = 0.2f, DefaultFieldOfView = 70f;

    private const string PositionalKey = "SpectatorPosSmooth", RotationalKey = "SpectatorRotSmooth", FieldOfViewKey = "SpectatorFOV";
    private const float Before = 0.5f; // the lens: within 60 degrees of its way

    [Authored] private PickupableItem pickupable;
    [Authored] private SpectatorViewPoint capturePoint;
    [Authored] private Picture screen;

    /// <summary>Its hinge turns about x.</summary>
    [Authored] private Transform screenPivot;
    [Authored] private float screenPivotSpeed = 720f;
    [Authored] private SoundClip swingClip, jumpClip;
    [Authored] private SceneObject jumpEffect;

    /// <summary>Follows its lens as calmly as ever, whatever the player sets for the other cameras.</summary>
    [Authored] private bool lockPositionalSmoothing;

    private Transform home;
    private SpectatorViewPoint formerViewPoint;
    private CameraSettings formerSettings;
    private float screenAngle;
    private bool selfieMode, targetSelfieMode;

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private static Transform Head => Rig.CameraTransform;

    public bool IsGrabbed => pickupable.IsCurrInHand;
    public Transform Screen => screen.Transform;

    // ---- settings, kept from one holiday to the next once somebody has chosen them ----
    public static float PositionalSmoothing => Settings.GetFloat(PositionalKey, DefaultPositionalSmoothing);
    public static float RotationalSmoothing => Settings.GetFloat(RotationalKey, DefaultRotationalSmoothing);
    public static float FOV => Settings.GetFloat(FieldOfViewKey, DefaultFieldOfView);

    private float AppliedPositionalSmoothing => lockPositionalSmoothing ? DefaultPositionalSmoothing : PositionalSmoothing;

    public void SetPositionalSmoothing(float seconds)
    {
        Settings.Set(PositionalKey, seconds);
        Views.PositionalSmoothing = AppliedPositionalSmoothing;
    }

    public static void SetRotationalSmoothing(float seconds)
    {
        Settings.Set(RotationalKey, seconds);
        Views.RotationalSmoothing = seconds;
    }

    public static void SetFOV(float degrees)
    {
        Settings.Set(FieldOfViewKey, degrees);
        ExternalCameraController.Instance.SetFieldOfView(degrees, immediate: false);
    }

    public void ResetSettings()
    {
        SetPositionalSmoothing(DefaultPositionalSmoothing);
        SetRotationalSmoothing(DefaultRotationalSmoothing);
        SetFOV(DefaultFieldOfView);
    }

    // ---- here and gone ----
    protected override void OnCreated() => home = Transform.Parent;

    protected override void OnEnabled()
    {
        (formerViewPoint, formerSettings) = (Views.CurrentViewPoint, Views.Settings);
        Views.ApplyCameraSettings(new(AppliedPositionalSmoothing, RotationalSmoothing, FOV));
        Views.SetViewPoint(capturePoint);
        screen.Texture = Views.ViewTexture;
    }

    protected override void OnDisabled()
    {
        if (IsGrabbed) pickupable.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        SceneObject.SetActive(false); // who comes back later hasn't called it
        selfieMode = targetSelfieMode = false;
        Swing(0f);
        if (!Views) return;

        if (Views.CurrentViewPoint == null || Views.ShowingOwnCamera) Views.ApplyCameraSettings(formerSettings);
        if (Views.CurrentViewPoint == capturePoint) Views.GiveBackTo(formerViewPoint);
    }

    /// <summary>Comes to where its lens is at a place.</summary>
    public void JumpTo(Vector3 position, Quaternion rotation)
    {
        if (IsGrabbed) pickupable.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        if (home) Transform.SetParent(home); // from a place that sleeps by now
        SceneObject.SetActive(true);
        var lens = capturePoint.Transform;
        var turn = rotation * lens.Rotation.Inverse;
        var place = position + (turn * (Transform.Position - lens.Position));
        pickupable.Rigidbody.SetPose(place, turn * Transform.Rotation);
        pickupable.Rigidbody.IsKinematic = true; // hangs there
        Views.SetViewPoint(capturePoint);
        AudioManager.Instance.Play(jumpClip, place);
        jumpEffect.Copy(place, Quaternion.Identity);
    }

    /// <summary>Goes away. Onlookers see with the player's eyes.</summary>
    public void FollowHead()
    {
        SceneObject.SetActive(false);
        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
    }

    // ---- its screen ----
    protected override void OnFrame()
    {
        float ahead = Vector3.Dot((Head.Position - capturePoint.Transform.Position).Normalized, capturePoint.Transform.Forward);
        // Between the two, it stays as it is.
        if (ahead > Before) targetSelfieMode = true;
        else if (ahead < -Before) targetSelfieMode = false;
        if (targetSelfieMode == selfieMode) return;

        float goal = targetSelfieMode ? 180f : 0f;
        Swing(Maths.MoveTowards(screenAngle, goal, screenPivotSpeed * Time.Delta));
        if (screenAngle != goal) return;

        selfieMode = targetSelfieMode;
        Swing(goal);
        AudioManager.Instance.Play(swingClip, screenPivot.Position);
    }

    /// <summary>Turned over, the picture would stand on its head.</summary>
    private void Swing(float angle)
    {
        screenAngle = angle;
        screenPivot.LocalRotation = Quaternion.Euler(angle, 0f, 0f);
        var size = screen.Transform.LocalScale;
        screen.Transform.LocalScale = MathUtils.SetY(size, selfieMode ? -MathF.Abs(size.y) : MathF.Abs(size.y));
    }
}
