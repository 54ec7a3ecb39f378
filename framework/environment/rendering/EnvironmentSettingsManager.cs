/*
 * Collects the markers that register here, chooses the one nearest to the player's current zone
 * and copies its values to sea and fog. Registering, unregistering, enabling, a teleport and a
 * moved zone all lead to UpdateWithMarker, which remembers its marker so that
 * UpdateFromCurrentMarker can copy it again without a search. The fog notes each change itself and
 * shows it with a coming frame. The sea only stores the values, so a teleport sets its viewer
 * position last, which lays out the patches anew and sends everything to the shaders.
 */
using QuillfenVR;
using QuillfenVR.Environment;
using QuillfenVR.Teleportation;

/// <summary>Gives a scene's sea and fog the values of the marker nearest to the player's zone, and
/// decides whether the sea lies flat to spare a weak device.</summary>
public class EnvironmentSettingsManager : Component
{
    private static readonly PropertyName LightmapShadowOffset = "_LightmapShadowOffset";

    [Authored] private PatchOcean ocean;
    [Authored] private EnvironmentFog fog;
    [Authored] private float lightmapShadowOffset;

    /// <summary>Who stands there is out on the ocean.</summary>
    [Authored] private TeleportZoneData[] zonesInOcean = [];
    [Authored] private bool lowPerfUsesWavesWhenInOcean = true, lowPerfUsesWavesWhenOutsideOfOcean;

    private readonly List<EnvironmentSettingsMarker> settingsMarkers = [];
    private EnvironmentSettingsMarker currentMarker;
    private TeleportZone zone;
    private bool isInOceanZone;

    /// <summary>The waves have come or gone.</summary>
    public event Action<PatchOcean> OnOceanChangedOptimizedState;

    public PatchOcean Ocean => ocean;

    private static bool IsWeakest => FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile;

    /// <summary>
    /// Only the weakest level can lose the waves. With the default flags the sea is flat there
    /// outside the listed zones and has waves inside them; on other levels the flags don't count.
    /// </summary>
    public bool IsUsingOptimizedFlatOcean() => IsWeakest && !(isInOceanZone ? lowPerfUsesWavesWhenInOcean : lowPerfUsesWavesWhenOutsideOfOcean);

    // ---- markers ----

    public void RegisterSettingsMarker(EnvironmentSettingsMarker marker)
    {
        if (!settingsMarkers.Contains(marker)) settingsMarkers.Add(marker);
        UpdateForCurrentZone();
    }

    public void UnregisterSettingsMarker(EnvironmentSettingsMarker marker)
    {
        // When the last marker goes, the search gives null, and sea and fog keep the values they
        // had.
        settingsMarkers.Remove(marker);
        UpdateForCurrentZone();
    }

    /// <summary>Of equally near ones the first; none without markers.</summary>
    public EnvironmentSettingsMarker FindClosestSettingsMarker(Transform target, EnvironmentSettingsMarker[] among = null)
    {
        EnvironmentSettingsMarker closest = null;
        float least = float.MaxValue;
        // A given array takes the place of the registered markers, it doesn't add to them.
        foreach (var marker in among ?? (IEnumerable<EnvironmentSettingsMarker>)settingsMarkers)
        {
            float distance = Vector3.Distance(target.Position, marker.Transform.Position);
            if (distance < least) (closest, least) = (marker, distance);
        }
        return closest;
    }

    public void UpdateOceanWithMarkerNearestTo(Transform target, EnvironmentSettingsMarker[] among = null) =>
        UpdateWithMarker(FindClosestSettingsMarker(target, among));

    public void UpdateFromCurrentMarker()
    {
        if (currentMarker) UpdateWithMarker(currentMarker);
    }

    /// <summary>The sea shows the new values when it is next refreshed, as with a teleport.</summary>
    public void UpdateWithMarker(EnvironmentSettingsMarker marker)
    {
        currentMarker = marker;
        if (!marker) return;

        if (ocean) Apply(marker, ocean);
        if (fog) Apply(marker, fog);
    }

    private void Apply(EnvironmentSettingsMarker marker, PatchOcean to)
    {
        var place = marker.Transform.Position;
        to.Transform.Position = new Vector3(place.x, marker.SurfaceY, place.z);
        to.DisplacementUVScale = marker.DisplacementUVScale;
        // Height 0 also makes the sea answer 0 to whoever asks how far the waves rise, so what
        // floats lies level with the flat surface.
        to.DisplacementMaxHeight = IsUsingOptimizedFlatOcean() ? 0f : marker.DisplacementMaxHeight;
        (to.CrestsUVScale, to.CrestsUVOffset) = (marker.CrestsUVScale, marker.CrestsUVOffset);
        (to.CrestsDistortion, to.CrestsDistortionSpeed) = (marker.CrestsDistortion, marker.CrestsDistortionSpeed);
        to.FlippedRenderQueueForUnderWaterCamera = marker.FlippedRenderQueueForUnderWaterCamera;
        to.UnderwaterWallDistance = marker.UnderwaterWallDistance;
    }

    private static void Apply(EnvironmentSettingsMarker marker, EnvironmentFog to)
    {
        to.UnderwaterTintMaxDepth = marker.UnderwaterTintMaxDepth;
        (to.FogStart, to.FogEnd, to.MaskFade, to.FogTint) = (marker.FogStart, marker.FogEnd, marker.MaskFade, marker.FogTint);
        to.UseLocalizedFog = marker.UseLocalizedFog;
        var box = marker.GetLocalizedFogBounds();
        // A marker at x = 10 and a fog at x = 4 give 6; the fog adds its own 4 again when it tells
        // the shaders.
        to.LocalizedFogBounds = new Bounds(box.center - to.Transform.Position, box.extents); // the fog counts from itself
    }

    // ---- life ----

    protected override void OnCreated()
    {
        SetLightmapShadowStrengthShaderGlobal();
        if (ocean) ocean.UseLowPerformance = IsWeakest;
    }

    protected override void OnEnabled()
    {
        TeleportManager.Instance?.OnTeleport += TeleportManager_OnTeleport;
        UpdateForCurrentZone();
    }

    /// <summary>
    /// Tries again, because in OnEnabled there may be no teleport manager or zone yet, and then
    /// nothing is copied.
    /// </summary>
    protected override void OnStarted() => UpdateForCurrentZone();

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
        // Otherwise a zone that moves would still change sea and fog while this is disabled.
        Follow(null);
    }

    public void SetLightmapShadowStrengthShaderGlobal() => Shader.Globals.SetFloat(LightmapShadowOffset, lightmapShadowOffset);

    private void UpdateForCurrentZone()
    {
        if (TeleportManager.Instance?.CurrentZone.Alive is { } current) UpdateOceanWithMarkerNearestTo(current.Transform);
    }

    private void TeleportManager_OnTeleport(TeleportZone target, TeleportZone previous)
    {
        Follow(target);
        if (target == null) return;

        // Has to be read before isInOceanZone changes, or the comparison below would find no
        // difference. That flag in turn has to be set before the marker is applied, since it helps
        // to decide the wave height.
        bool wasFlat = IsUsingOptimizedFlatOcean();
        isInOceanZone = Array.IndexOf(zonesInOcean, target.TeleportZoneData) >= 0;
        if (ocean && IsUsingOptimizedFlatOcean() != wasFlat) OnOceanChangedOptimizedState?.Invoke(ocean);
        UpdateOceanWithMarkerNearestTo(target.Transform);
        if (ocean) ocean.LODViewerWorldspacePosition = target.Transform.Position;
    }

    /// <summary>A zone may be moved while the player stands in it.</summary>
    private void Follow(TeleportZone target)
    {
        // Tests the reference alone, so that the handler is also taken from a zone that is no
        // longer alive.
        if (zone is not null) zone.OnRepositioned -= Zone_OnRepositioned;
        zone = target;
        if (target) target.OnRepositioned += Zone_OnRepositioned;
    }

    private void Zone_OnRepositioned(TeleportZone moved) => UpdateOceanWithMarkerNearestTo(moved.Transform);
}
