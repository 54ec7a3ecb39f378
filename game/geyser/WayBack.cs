using QuillfenVR.Teleportation;

/// <summary>Whoever is beyond a closed way, as after a saved game, gets back by it.</summary>
public class WayBack : Component
{
    /// <summary>Its zone B is the far one.</summary>
    [Authored] private TeleportEnvironmentConnection connection;

    protected override void OnStarted() => OpenFor(TeleportManager.Instance.CurrentZoneData);
    protected override void OnEnabled() => TeleportManager.Instance.OnTeleport += Teleported;

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleported;

    private void Teleported(TeleportZone to, TeleportZone from) => OpenFor(to.TeleportZoneData);

    private void OpenFor(TeleportZoneData zone)
    {
        if (zone == connection.ConnectedZoneB)
            TeleportManager.Instance.SetEnabledStateOfLink(connection.ConnectedZoneA, connection.ConnectedZoneB, linkEnabled: true);
    }
}
