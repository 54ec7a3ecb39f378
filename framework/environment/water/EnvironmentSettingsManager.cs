/*
 * Follows teleports to decide whether the ocean lies flat: each arrival updates isInOceanZone,
 * from which IsUsingOptimizedFlatOcean works out its answer anew, and listeners are told when that
 * answer changes.
 */
using QuillfenVR;
using QuillfenVR.Environment;
using QuillfenVR.Teleportation;

/// <summary>Knows a scene's ocean, and whether it lies flat to spare a weak device.</summary>
public class EnvironmentSettingsManager : Component
{
    [Authored] private PatchOcean ocean;

    /// <summary>Who stands there is out on the ocean.</summary>
    [Authored] private TeleportZoneData[] zonesInOcean = [];
    [Authored] private bool lowPerfUsesWavesWhenInOcean = true, lowPerfUsesWavesWhenOutsideOfOcean;

    private bool isInOceanZone;

    /// <summary>The waves have come or gone.</summary>
    public event Action<PatchOcean> OnOceanChangedOptimizedState;

    public PatchOcean Ocean => ocean;

    /// <summary>
    /// Any level but VeryLowMobile gives false at once. On that level, with the default flags, a
    /// player in an ocean zone gets waves, and one elsewhere a flat sea.
    /// </summary>
    public bool IsUsingOptimizedFlatOcean() => FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile
        && !(isInOceanZone ? lowPerfUsesWavesWhenInOcean : lowPerfUsesWavesWhenOutsideOfOcean);

    protected override void OnEnabled()
    {
        if (TeleportManager.Instance) TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
    }

    protected override void OnDisabled()
    {
        if (TeleportManager.Instance) TeleportManager.Instance.OnTeleport -= TeleportManager_OnTeleport;
    }

    private void TeleportManager_OnTeleport(TeleportZone target, TeleportZone previous)
    {
        if (target == null) return;

        // Has to be read before isInOceanZone is set, or there would be no old answer to compare
        // with.
        bool wasFlat = IsUsingOptimizedFlatOcean();
        isInOceanZone = Array.IndexOf(zonesInOcean, target.TeleportZoneData) >= 0;
        if (ocean != null && IsUsingOptimizedFlatOcean() != wasFlat) OnOceanChangedOptimizedState?.Invoke(ocean);
    }
}
