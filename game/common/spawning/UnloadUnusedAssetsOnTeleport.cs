/*
 * Unloads unused assets when the player enters or exits one teleport zone, if the flag for the
 * device's performance level allows it. Both events lead to the same handler, and only while this
 * is enabled.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Makes room in memory when the player comes to a place, or leaves it.</summary>
public class UnloadUnusedAssetsOnTeleport : Component
{
    [Authored] private TeleportZone zone;
    [Authored] private bool callOnLowPerfPlatforms = true, callOnHighPerfPlatforms;

    protected override void OnEnabled()
    {
        zone.OnPlayerEntered += PlayerCameOrWent;
        zone.OnPlayerExited += PlayerCameOrWent;
    }

    protected override void OnDisabled()
    {
        zone.OnPlayerEntered -= PlayerCameOrWent;
        zone.OnPlayerExited -= PlayerCameOrWent;
    }

    private void PlayerCameOrWent(TeleportZone here, TeleportZone other)
    {
        // Only one flag counts on a given device: the first below standard performance, the second
        // otherwise.
        if (FenPlatformManager.IsPerformanceLevelBelowStandard ? callOnLowPerfPlatforms : callOnHighPerfPlatforms) Assets.UnloadUnused();
    }
}
