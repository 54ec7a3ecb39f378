using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Tidies up behind the guest: what hangs there is gone when they leave, and new when they come back.</summary>
public class DestroyAttachedItemOnTeleportAway : Component
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private bool isForceRefill = true;

    /// <summary>Where the guest has to leave; without one, wherever they stand as this is made.</summary>
    [Authored] private TeleportZoneData startingTeleportZone;

    protected override void OnCreated()
    {
        if (startingTeleportZone == null) startingTeleportZone = TeleportManager.Instance.CurrentZoneData;
    }

    protected override void OnEnabled() => TeleportManager.Instance.OnTeleport += Teleported;

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleported;

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (from == null || from.TeleportZoneData != startingTeleportZone || to == from) return;

        if (attachPoint.FirstAttachedItem is { } item)
        {
            item.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: true);
            Destroy(item.SceneObject);
        }
        if (isForceRefill) attachPoint.ForceRefill(immediate: true, playAudio: true);
    }
}
