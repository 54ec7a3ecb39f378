using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Gives each zone the echo of its room.</summary>
public class ReverbTeleportController : Component
{
    public class ReverbTeleportSetting
    {
        public ReverbPreset reverbPreset;
        public TeleportZoneData[] teleportZones = [];
    }

    [Authored] private ReverbTeleportSetting[] reverbSettings = [];

    protected override void OnEnabled()
    {
        OnTeleport(TeleportManager.Instance.CurrentZone, null);
        TeleportManager.Instance.OnTeleport += OnTeleport;
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= OnTeleport;

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        if (to == null) return;

        // A zone without a room of its own leaves the echo as it was.
        foreach (var setting in reverbSettings)
            if (setting.reverbPreset != null && setting.teleportZones.Contains(to.TeleportZoneData)) ReverbManager.LoadReverbPreset(setting.reverbPreset);
    }
}
