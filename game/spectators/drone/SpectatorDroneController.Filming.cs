using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>What it films, and how it shows that to whoever looks at it.</summary>
public partial class SpectatorDroneController
{
    private const float WidthOfScreens = 25f; // degrees, for both

    // Set in the template. Its forward axis is the lens's.
    [Authored] private SpectatorViewPoint capturePoint;

    /// <summary>The gimbal: the second hangs on the first.</summary>
    [Authored] private Transform cameraYawPivot, cameraPitchPivot;
    [Authored] private float cameraAimSnappiness = 10f, maxCameraPitch = 60f, minCameraPitch = -60f;

    /// <summary>Whole cones, in degrees: a look within the inner one wakes its attention, one within the outer keeps it.</summary>
    [Authored] private float playerGazeInnerConeAngle = 30f, playerGazeOuterConeAngle = 60f;
    [Authored] private float attentionSpan = 5f;
    [Authored] private Renderer antennaLightRenderer;
    [Authored] private Material antennaLightOnMat;
    [Authored] private ParticleSystem listeningPfx;
    [Authored] private SoundClip listenClip;

    /// <summary>The screen that unfolds above it.</summary>
    [Authored] private Transform projectionRoot;
    [Authored] private Picture projectionRenderer;
    [Authored] private float projectionGrowthDuration = 0.25f;
    [Authored] private Curve projectionHorizontalGrowthCurve, projectionVerticalGrowthCurve;

    private RenderTarget screenTex;
    private Material[] antennaLightOffMats;
    private float idleTime, projectionGrowthRatio;
    private bool isFilming, wasRollLocked, wasSmoothing;
    private float formerFieldOfView;

    public bool IsListening { get; private set; }

    /// <summary>Holds the camera still, to compare pictures taken one after the other.</summary>
    public bool DisableCameraAimUpdate { get; set; }

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private static ExternalCameraController Eye => ExternalCameraController.Instance;
    private static CameraTool HandCamera => CameraToolManager.Instance is { ActiveCameraTool: { IsDeployed: true } camera } && camera ? camera : null;

    private void SetUpScreen()
    {
        screenTex = Views.ViewTexture;
        projectionRenderer.Texture = screenTex;
        var size = projectionRenderer.Transform.LocalScale;
        projectionRenderer.Transform.LocalScale = MathUtils.SetY(size, size.x / screenTex.Width * screenTex.Height);
        antennaLightOffMats = antennaLightRenderer.SharedMaterials;
        FoldAway();
    }

    private void FoldAway()
    {
        SetListening(false);
        SpinPropellers(false);
        GrowProjection(0f);
    }

    // ---- the onlookers' camera ----
    private void StartFilming()
    {
        (wasRollLocked, wasSmoothing, formerFieldOfView) = (Eye.SmoothFollow.IsRollLocked, Eye.SmoothFollow.IsSmoothingEnabled, Views.CameraFOV);
        isFilming = true;
        Views.SetViewPoint(capturePoint);
        Views.ViewActiveChanged += ViewSwitched;
        Views.ViewPointChanged += ViewChanged;
        CameraToolManager.Instance.OnDeployedStateChanged += HandCameraMoved;
        SpinPropellers(true);
        UpdateCameraTarget();
    }

    private void StopFilming()
    {
        if (!isFilming) return;

        isFilming = false;
        CameraToolManager.Instance?.OnDeployedStateChanged -= HandCameraMoved;
        if (Eye) (Eye.SmoothFollow.IsRollLocked, Eye.SmoothFollow.IsSmoothingEnabled) = (wasRollLocked, wasSmoothing);
        if (!Views) return;

        Views.ViewActiveChanged -= ViewSwitched;
        Views.ViewPointChanged -= ViewChanged;
        if (Views.CurrentViewPoint != null && Views.CurrentViewPoint != capturePoint) return; // who films now has an angle of their own

        Views.CameraFOV = formerFieldOfView;
        if (Views.ViewActive) Views.EnableShowSpectatorView(false);
    }

    private void ViewSwitched(bool isActive)
    {
        if (!isActive) EndFlight();
    }

    /// <summary>Another camera films now: there is nothing left to do for this one.</summary>
    private void ViewChanged(SpectatorViewPoint point)
    {
        if (point != capturePoint) EndFlight();
    }

    private void HandCameraMoved(CameraTool camera, bool isDeployed) => UpdateCameraTarget();

    /// <summary>Who takes photos shows them, too.</summary>
    private void UpdateCameraTarget()
    {
        var hand = HandCamera;
        Eye.SmoothFollow.IsRollLocked = Eye.SmoothFollow.IsSmoothingEnabled = hand == null;
        Eye.SetTarget(hand == null ? capturePoint.Transform : hand.ExternalCamera.Transform, snap: false);
        Eye.SetLensFieldOfView(hand == null ? null : hand.ExternalCamera.FieldOfView);
    }

    public void SetView(SpectatorDroneView view)
    {
        if (view == null) return;

        SetVantage(view.Transform.Position);
        if (HandCamera != null) return;

        Eye.SetTarget(capturePoint.Transform, snap: false);
        Eye.SetFieldOfView(view.FieldOfView, immediate: false);
    }

    // ---- each frame ----
    protected override void OnFrame()
    {
        if (Mode == SpectatorDroneMode.Automatic)
        {
            if (IsHeld) Vantage = trackingReferencePoint.Position;
            else if (monitor && monitor.IsSteering) SetVantage(monitor.PointedAt);
            else if (FindPlaceBesideBoards() is { } place) SetVantage(place);
            Focus = Head.Position;
        }
        if (Attend() && !DisableCameraAimUpdate) AimCamera(atOnce: false);
    }

    /// <summary>The projection is beside the monitor, which shows the same, and would cover a corner of it.</summary>
    private bool IsBesideMonitor =>
        monitor
        && monitor.IsActive
        && Vector3.Angle(monitor.Transform.Position - Head.Position, projectionRoot.Position - Head.Position) < WidthOfScreens;

    /// <summary>Players who look at it see themselves.</summary>
    /// <returns>False in the frame in which it begins to listen.</returns>
    private bool Attend()
    {
        float angle = Vector3.Angle(capturePoint.Transform.Position - Head.Position, Head.Forward), step = Time.Delta / projectionGrowthDuration;
        if (!IsListening && angle <= playerGazeInnerConeAngle / 2f)
        {
            SetListening(true);
            return false;
        }
        if (IsListening)
        {
            idleTime = angle <= playerGazeOuterConeAngle / 2f ? 0f : idleTime + Time.Delta;
            if (idleTime > attentionSpan) SetListening(false);
        }
        GrowProjection(Maths.Clamp01(projectionGrowthRatio + (IsListening && !IsBesideMonitor ? step : -step)));
        return true;
    }

    private void SetListening(bool isOn)
    {
        idleTime = 0f;
        IsListening = isOn;
        antennaLightRenderer.SharedMaterials = isOn ? [antennaLightOnMat] : antennaLightOffMats;
        if (!isOn)
        {
            listeningPfx.Stop();
            return;
        }
        if (listenClip != null) this.PlayHere(listenClip);
        listeningPfx.Play();
    }

    private void GrowProjection(float ratio)
    {
        projectionGrowthRatio = ratio;
        float high = projectionVerticalGrowthCurve.Evaluate(ratio);
        projectionRoot.LocalScale = new Vector3(projectionHorizontalGrowthCurve.Evaluate(ratio), high, high);
        projectionRoot.SceneObject.SetActive(ratio > 0f);
        // Who holds the drone stands behind it.
        projectionRoot.LocalRotation = Quaternion.Euler(0f, Transform.ToLocalPoint(Head.Position).z < 0f ? 180f : 0f, 0f);
    }

    /// <summary>Left to itself, its eye follows the player. Otherwise it looks straight ahead.</summary>
    private void AimCamera(bool atOnce)
    {
        var way = trackingReferencePoint.ToLocalDirection(Focus - trackingReferencePoint.Position);
        var wanted = Mode == SpectatorDroneMode.Manual || way == Vector3.Zero
            ? Vector3.Zero
            : AngleUtils.NormalizedAngles(Quaternion.LookRotation(way).EulerAngles);
        float share = atOnce ? 1f : Maths.Clamp01(Time.Delta * cameraAimSnappiness);
        cameraYawPivot.LocalEulerAngles = new Vector3(0f, Ease(cameraYawPivot.LocalEulerAngles.y, wanted.y, share), 0f);
        cameraPitchPivot.LocalEulerAngles = new Vector3(Math.Clamp(Ease(cameraPitchPivot.LocalEulerAngles.x, wanted.x, share), minCameraPitch, maxCameraPitch), 0f, 0f);

        static float Ease(float from, float to, float share) => Maths.Lerp(AngleUtils.NormalizedAngle(from), to, share);
    }
}
