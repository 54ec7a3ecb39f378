using QuillfenVR.Teleportation;

/// <summary>A toy watch that can't tell the time, but where one is: it shows pictures for some of the places.</summary>
public class DumbWatchController : Component
{
    public class DumbWatchZones
    {
        public TeleportZoneData zoneData;
        public int[] indexesOn = [];
    }

    /// <summary>The first is always there.</summary>
    [Authored] private SceneObject[] icons = [];
    [Authored] private DumbWatchZones[] dumbWatchZones = [];

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleport;
        Teleport(TeleportManager.Instance.CurrentZone, null);
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleport;

    private void Teleport(TeleportZone to, TeleportZone from) =>
        SetIconsToZone(to == null ? null : Array.Find(dumbWatchZones, z => z.zoneData == to.TeleportZoneData));

    private void SetIconsToZone(DumbWatchZones zone)
    {
        for (int i = 0; i < icons.Length; i++) icons[i].SetActive(i == 0 || (zone is not null && Array.IndexOf(zone.indexesOn, i) >= 0));
    }
}
