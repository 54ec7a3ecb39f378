using QuillfenVR.Teleportation;

/// <summary>From here, looking ahead, the drone films a player who stands in the zone.</summary>
public class SpectatorDroneView : Component
{
    [Authored] private TeleportZoneData teleportZoneData;
    [Authored] private float fieldOfView = 70f;

    /// <summary>Made while the game runs, not by hand.</summary>
    [Authored] private bool isProgrammatic;

    public TeleportZoneData TeleportZoneData => teleportZoneData;
    public float FieldOfView => fieldOfView;
    public bool IsProgrammatic => isProgrammatic;

    /// <summary>Before it wakes.</summary>
    public void _SetTeleportZoneData(TeleportZoneData zone) => teleportZoneData = zone;
    public void SetFieldOfView(float degrees) => fieldOfView = degrees;

    protected override void OnCreated() => SpectatorDroneEnvironment.Instance._RegisterView(this);

    protected override void OnDestroyed()
    {
        SpectatorDroneEnvironment.Instance?._UnregisterView(this);
    }
}
