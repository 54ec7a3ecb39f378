/*
 * Keeps one snowfall effect, spawned under this object when first needed, and moves it to the
 * destination of each teleport heard while enabled. Zones whose data is on the exception list
 * switch it off.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Snow that falls wherever the player goes, but not indoors.</summary>
public class SnowfallController : Component
{
    [Authored] private SceneObject snowfallPFXPrefab;
    [Authored] private TeleportZoneData[] exceptionZoneDatas = [];

    private Transform snowfallPFXContainer;

    public Transform SnowfallPFXContainer => snowfallPFXContainer ??= SpawnUtils.SpawnFromTemplate(snowfallPFXPrefab, parent: Transform).Transform;

    protected override void OnEnabled() => TeleportManager.Instance.OnTeleport += PlayerTeleport;

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= PlayerTeleport;

    protected override void OnStarted()
    {
        // Treats a zone the player is already in like an arrival; the handler does not read where
        // the player came from, so null will do.
        if (TeleportManager.Instance.CurrentZone is { } zone) PlayerTeleport(zone, null);
    }

    private void PlayerTeleport(TeleportZone to, TeleportZone from)
    {
        SnowfallPFXContainer.SceneObject.SetActive(Array.IndexOf(exceptionZoneDatas, to.TeleportZoneData) < 0);
        SnowfallPFXContainer.Position = to.Position;
    }
}
