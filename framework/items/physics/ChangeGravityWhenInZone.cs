using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>In some zones things are as light as on the moon, or fall upwards.</summary>
public class ChangeGravityWhenInZone : Component
{
    private static readonly Vector3 Usual = new(0f, -9.81f, 0f);

    [Authored] private Vector3 desiredGravity = Usual;
    [Authored] private TeleportZoneData[] whenInZones = [];

    protected override void OnEnabled()
    {
        Apply(null, null);
        TeleportManager.Instance?.OnTeleport += Apply;
    }

    /// <summary>No other place is to inherit it.</summary>
    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Apply;
        if (Physics.Gravity == desiredGravity) Physics.Gravity = Usual;
    }

    private void Apply(TeleportZone to, TeleportZone from)
    {
        bool isHere = TeleportManager.Instance?.CurrentZoneData is { } zone && Array.IndexOf(whenInZones, zone) >= 0;
        Physics.Gravity = isHere ? desiredGravity : Usual;
    }
}
