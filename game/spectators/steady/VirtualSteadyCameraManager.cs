/*
 * Puts the steady camera's choices into the shared spectator view and reads them back from there.
 * It stores no settings of its own: smoothing and field of view live in Views, the roll lock in
 * the external camera. SetTarget chooses the player's view or the steered mark and then applies
 * the settings.
 */
namespace VirtualSteadyCamera;

/// <summary>A camera on an invisible arm: with the player's eyes, but calm, or behind a mark that somebody steers.</summary>
public class VirtualSteadyCameraManager : Component
{
    /// <summary>
    /// The order matters: tuple assignments here and in the interface take it apart by position, so
    /// swapping two of the floats would still compile.
    /// </summary>
    public readonly record struct CameraSettings(float PositionalSmoothing, float RotationalSmoothing, float FieldOfView, bool RollLocked);

    // Set in the template.
    [Authored] private SpectatorViewPoint defaultTarget;
    [Authored] private SceneObject cameraVisuals;
    [Authored] private CameraTargetDriver cameraDriver;

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private static ExternalCameraController Eye => ExternalCameraController.Instance;

    public CameraTargetDriver Driver => cameraDriver;
    public bool CameraRollLocked { get => Eye.SmoothFollow.IsRollLocked; set => Eye.SmoothFollow.IsRollLocked = value; }
    public CameraSettings Settings => new(Views.PositionalSmoothing, Views.RotationalSmoothing, Views.CameraFOV, CameraRollLocked);

    /// <summary>Whether onlookers see through it now.</summary>
    public bool IsFilming => Views.ViewActive && (Views.ShowingPlayerView || Views.CurrentViewPoint == defaultTarget);

    public void SetTarget(bool isPlayer, CameraSettings settings)
    {
        cameraVisuals.SetActive(!isPlayer);
        if (isPlayer) Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
        else Views.SetViewPoint(defaultTarget);
        // Comes last because the spectator window may answer the change of view by applying its
        // own settings.
        ApplyCameraSettings(settings);
    }

    public void ApplyCameraSettings(CameraSettings settings) =>
        (Views.PositionalSmoothing, Views.RotationalSmoothing, Views.CameraFOV, CameraRollLocked) = settings;
}
