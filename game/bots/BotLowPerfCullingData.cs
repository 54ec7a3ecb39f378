using QuillfenVR.Teleportation;

/// <summary>From where a bot can't be seen, and from how near it counts as near.</summary>
public class BotLowPerfCullingData : Asset
{
    [Authored] private TeleportZoneData[] zones = [];
    [Authored] private bool useLODDistanceOverride;
    [Authored] private float lodDistanceOverride = Bot.BOT_LOOK_AT_PLAYER_MAX_DIST;

    public TeleportZoneData[] Zones => zones;
    public bool UseLODDistanceOverride => useLODDistanceOverride;
    public float LODDistanceOverride => lodDistanceOverride;
}
