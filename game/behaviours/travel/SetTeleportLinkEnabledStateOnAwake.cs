using QuillfenVR.Teleportation;

/// <summary>Opens or closes a way between two zones from the start.</summary>
public class SetTeleportLinkEnabledStateOnAwake : Component
{
    [Authored] private TeleportZoneDataPair zoneLink;
    [Authored] private bool desiredState;

    protected override void OnCreated() => TeleportManager.Instance.SetEnabledStateOfLink(zoneLink, desiredState);
}
