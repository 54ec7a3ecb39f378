using QuillfenVR.Teleportation;

/// <summary>Who comes to the zone is at the spot.</summary>
public class ZoneToHikeSpotPairs
{
    [Authored] public TeleportZoneData zoneData;
    [Authored] public HikeSpotData hikeSpotData;
}
