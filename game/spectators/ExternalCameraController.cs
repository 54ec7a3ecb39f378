/*
 * Steers the onlookers' camera and copies its picture to further screens. Callers set target,
 * layers, lens effects and field of view; the follower moves the camera, and a routine eases the
 * angle towards its goal. FieldOfView holds the angle that was asked for, while the camera itself
 * may show one in between or that of a lens. CameraBlitter works apart from this, after each
 * drawing of its camera, on the targets that others have added.
 */
using System.Collections;
using QuillfenVR;

/// <summary>The one camera of those who look on. Others tell it whom to follow, how wide to see and through which lens.</summary>
public class ExternalCameraController : SingletonBehaviour<ExternalCameraController>
{
    private const float DegreesPerSecond = 360f;

    [Authored] private Camera targetCamera;
    [Authored] private SmoothFollow smoothFollow;
    [Authored] private CameraBlitter camBlitter;
    [Authored] private ReducedFrameRateCameraAdvanced reducedFrameRateCamera;

    /// <summary>What each lens switches on.</summary>
    [Authored] private SceneObject fisheyeLensEffect, tripleALensEffect, oldTimeyLensEffect, noiseGrainLensEffect;

    /// <summary>
    /// Set only while an angle is being eased; null tells EndFieldOfViewChange that there is
    /// nothing to stop.
    /// </summary>
    private Routine fieldOfViewCoroutine;

    /// <summary>Whether it looks through the player's eyes.</summary>
    public bool ShowingPlayerView { get; set; }
    public Camera Camera => targetCamera;
    public SmoothFollow SmoothFollow => smoothFollow;
    public CameraBlitter CameraBlitter => camBlitter;
    public ReducedFrameRateCameraAdvanced ReducedFrameRateCamera => reducedFrameRateCamera;
    public Transform Target { get; private set; }
    public bool IsCapturing => reducedFrameRateCamera.Enabled;

    /// <summary>Where it is going while it still changes.</summary>
    public float FieldOfView { get; private set; }

    protected override void OnEnabled() => FieldOfView = targetCamera.FieldOfView;
    protected override void OnStarted() => SetCapturing(false);

    protected override void OnDisabled() => EndFieldOfViewChange();

    /// <summary>Off, it also stays where it is.</summary>
    public void SetCapturing(bool isCapturing)
    {
        reducedFrameRateCamera.Enabled = isCapturing;
        smoothFollow.Enabled = isCapturing;
        if (!isCapturing) targetCamera.Enabled = false;
    }

    public void SetTarget(Transform target, bool snap)
    {
        Target = target;
        smoothFollow.SetTarget(target);
        // The head layer is left out only when following the player's own eyes; any other target
        // brings it back.
        SetLayer(Layers.HEAD_INT, target != Rig.CameraTransform);
        if (snap) SnapToTarget();
    }

    public void SnapToTarget() => smoothFollow.SnapToTarget();

    /// <summary>
    /// One bit stands for each layer: layer 3 is 8 in the mask. The other bits stay as they are.
    /// </summary>
    public void SetLayer(int layer, bool isSeen) => targetCamera.Layers = isSeen ? targetCamera.Layers | (1 << layer) : targetCamera.Layers & ~(1 << layer);

    public void SetFieldOfView(float fov, bool immediate)
    {
        // Must come before FieldOfView is overwritten, because it puts a camera that is still on
        // its way at the old goal.
        EndFieldOfViewChange();
        FieldOfView = fov;
        if (immediate) targetCamera.FieldOfView = fov;
        else fieldOfViewCoroutine = Start(SetFieldOfViewAsync(targetCamera.FieldOfView, fov));
    }

    /// <summary>A lens before it decides how wide it sees, until somebody says so anew.</summary>
    /// <param name="degrees">None once the lens is gone.</param>
    public void SetLensFieldOfView(float? degrees)
    {
        // A change still running would overwrite the lens's angle on the next frame.
        EndFieldOfViewChange();
        targetCamera.FieldOfView = degrees ?? FieldOfView;
    }

    private void EndFieldOfViewChange()
    {
        if (fieldOfViewCoroutine is null) return;

        fieldOfViewCoroutine.Stop();
        fieldOfViewCoroutine = null;
        targetCamera.FieldOfView = FieldOfView;
    }

    private IEnumerator SetFieldOfViewAsync(float from, float to)
    {
        // From 100 to 24 degrees takes 76 / 360, about 0.21 seconds.
        float duration = MathF.Abs(to - from) / DegreesPerSecond;
        for (float progress = 0f; progress < 1f;)
        {
            yield return null;
            // Without a distance the duration is zero; going straight to 1 avoids dividing by it.
            progress = duration > 0f ? MathF.Min(progress + (Time.RealDelta / duration), 1f) : 1f;
            targetCamera.FieldOfView = Maths.Lerp(from, to, CommonCurves.Ease.Evaluate(progress));
        }
        // Otherwise a later EndFieldOfViewChange would take this for a running change and set the
        // angle back to FieldOfView.
        fieldOfViewCoroutine = null;
    }

    public void EnableFisheyeLens(bool enable) => fisheyeLensEffect.SetActive(enable);
    public void EnableFancy(bool enable) => tripleALensEffect.SetActive(enable);
    public void EnableOldTimey(bool enable) => oldTimeyLensEffect.SetActive(enable);
    public void EnablePhotobomb(bool enable) => noiseGrainLensEffect.SetActive(enable);
}

/// <summary>Copies what a camera has drawn to more screens than its own.</summary>
public class CameraBlitter : Component
{
    [Authored] private Camera cam;

    private readonly List<RenderTarget> blitTargets = [];
    private readonly CommandList copying = new("Copies for other screens");

    public void AddBlitTarget(RenderTarget target) => blitTargets.Add(target);
    public void RemoveBlitTarget(RenderTarget target) => blitTargets.Remove(target);

    protected override void OnAfterDraw(Camera camera)
    {
        if (camera != cam || cam.Target == null || blitTargets.Count == 0) return;

        // Screens may have destroyed their targets without removing them here; copying to those
        // has to be avoided.
        blitTargets.RemoveAll(static t => t == null);
        // The list is reused, so without clearing it would repeat all earlier copies.
        copying.Clear();
        foreach (var target in blitTargets) copying.Copy(cam.Target, target);
        copying.Run();
    }
}
