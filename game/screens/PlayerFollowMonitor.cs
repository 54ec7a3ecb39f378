using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A monitor that shows the player, live while they are near, and a single picture of the room otherwise.</summary>
/// <remarks>It draws one frame in three, and blends the last two. Where its camera looks is told beside it, in Following.</remarks>
[Order(Wake = 1)] // after its screen
public partial class PlayerFollowMonitor : Component, IManualUpdate
{
    private const int BucketCount = 3;

    private static readonly PropertyName PreviousTexture = new("_PreviousTex"), PreviousBlend = new("_PreviousBlend"),
        Vignette = new("_Vignette"), ScanLines = new("_ScanLines");

    [Authored] private Camera monitorCamera;
    [Authored] private MeshRenderer monitorRenderer;
    [Authored] private Material monitorMaterial;
    [Authored] private UpdateManager.LoadBalancedTypes frameToRenderOn;
    [Authored] private bool frameInterpolationEnabled = true, alwaysOn;

    // From the first it is seen; who aims at one of the others will be there soon.
    [Authored] private TeleportZoneData[] mirrorEnabledZones = [], mirrorEnabledOnFocusZones = [];

    /// <summary>Seconds that it stays live after somebody has aimed elsewhere.</summary>
    [Authored] private float focusLossDelay;
    [Authored] private VisibilityEvents visibilityEvents;

    /// <summary>They are on exactly while it is live.</summary>
    [Authored] private Component[] enabledWhenShouldRenderMirror = [];
    [Authored] private int width = 320, height = 240;

    // How its tube looks.
    [Authored] private float vignetteStart = 0.4f, vignetteEnd = 1.91f;
    [Authored] private float scanlineComponentStart = 0.5f, scanlineComponentEnd = 0.86f, scanlineComponentBright = 0.67f, scanlineTotalMix = 1f;

    private readonly RenderTarget[] textures = new RenderTarget[2];
    private Routine stopFocus;
    private int currentTexture;
    private bool isFocusedOnEnableZone, hasRenderedFirstFrame;

    public bool ShouldRenderMirror { get; private set; }

    // ---- life ----
    protected override void OnCreated()
    {
        monitorCamera.Enabled = false;
        monitorRenderer.SharedMaterial = monitorMaterial = new Material(monitorMaterial);
        monitorMaterial.SetVector(Vignette, new Vector4(vignetteStart, vignetteEnd, 0f, 0f));
        monitorMaterial.SetVector(ScanLines, new Vector4(scanlineComponentStart, scanlineComponentEnd, scanlineComponentBright, scanlineTotalMix));
    }

    protected override void OnStarted()
    {
        if (stationaryTargetTransform != null) stationaryTarget = stationaryTargetTransform.Position;
    }

    protected override void OnEnabled()
    {
        for (int i = 0; i < textures.Length; i++) textures[i] = new RenderTarget(width, height, depthBits: 16) { Name = $"{Name}-{i}" };
        TeleportManager.Instance.OnTeleport += Teleport;
        if (visibilityEvents != null)
        {
            visibilityEvents.OnObjectBecameVisible += VisibilityChanged;
            visibilityEvents.OnObjectBecameInvisible += VisibilityChanged;
        }
        foreach (var zone in FocusZones)
        {
            zone.OnFocusStarted += FocusStarted;
            zone.OnFocusStopped += FocusStopped;
        }
        UpdateManager.RegisterManualUpdate(this, frameToRenderOn);
        Start(monitorCamera.SwitchOffAfterEachFrame());
        RefreshShouldRenderMirror();
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleport;
        if (visibilityEvents is not null)
        {
            visibilityEvents.OnObjectBecameVisible -= VisibilityChanged;
            visibilityEvents.OnObjectBecameInvisible -= VisibilityChanged;
        }
        foreach (var zone in FocusZones)
        {
            zone.OnFocusStarted -= FocusStarted;
            zone.OnFocusStopped -= FocusStopped;
        }
        UpdateManager.UnRegisterManualUpdate(this, frameToRenderOn);
        monitorCamera.Enabled = isFocusedOnEnableZone = hasRenderedFirstFrame = false;
        monitorCamera.Target = null;
        monitorMaterial.MainTexture = null;
        foreach (var texture in textures) Destroy(texture);
    }

    private IEnumerable<TeleportZone> FocusZones =>
        TeleportManager.Instance ? mirrorEnabledOnFocusZones.Select(TeleportManager.Instance.GetZoneByData).Where(static z => z != null) : [];

    // ---- live or not ----
    private void Teleport(TeleportZone to, TeleportZone from) => RefreshShouldRenderMirror();
    private void VisibilityChanged(VisibilityEvents screen) => RefreshShouldRenderMirror();

    private void FocusStarted(TeleportZone zone, bool linkIsEnabled)
    {
        Stop(stopFocus);
        isFocusedOnEnableZone = true;
        RefreshShouldRenderMirror();
    }

    private void FocusStopped(TeleportZone zone, bool linkIsEnabled)
    {
        Stop(stopFocus);
        stopFocus = Start(StopFocus());
    }

    private IEnumerator StopFocus()
    {
        yield return Wait.Seconds(focusLossDelay);

        isFocusedOnEnableZone = false;
        RefreshShouldRenderMirror();
    }

    public void RefreshShouldRenderMirror()
    {
        bool isNear = isFocusedOnEnableZone || mirrorEnabledZones.Contains(TeleportManager.Instance.CurrentZoneData);
        ShouldRenderMirror = alwaysOn || (isNear && (visibilityEvents == null || visibilityEvents.IsVisibleByAnyCamera));
        foreach (var component in enabledWhenShouldRenderMirror) component.Enabled = ShouldRenderMirror;
        if (!ShouldRenderMirror) monitorMaterial.SetFloat(PreviousBlend, 0f);
    }

    // ---- pictures ----

    /// <summary>Off, it keeps its last picture, and takes one if it has none.</summary>
    public void ManualUpdate()
    {
        if (!ShouldRenderMirror && hasRenderedFirstFrame) return;

        Follow();
        monitorMaterial.SetTexture(PreviousTexture, textures[currentTexture]);
        currentTexture = 1 - currentTexture;
        monitorMaterial.MainTexture = monitorCamera.Target = textures[currentTexture];
        monitorCamera.Enabled = true;
    }

    /// <summary>On the way into the game nothing is drawn yet.</summary>
    protected override void OnAfterDraw(Camera camera) => hasRenderedFirstFrame |= camera == monitorCamera;

    /// <summary>The picture before fades while the newest is on.</summary>
    protected override void OnLateFrame()
    {
        if (!ShouldRenderMirror || !frameInterpolationEnabled) return;

        int age = (Time.PictureCount - (int)frameToRenderOn) % BucketCount;
        monitorMaterial.SetFloat(PreviousBlend, 1f - (0.5f * age));
    }
}
