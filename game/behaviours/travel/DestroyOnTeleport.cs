/*
 * Destroys its own scene object when a teleport is reported while the item is in a hand, unless
 * the zone gone to is one of the safe zones.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Can't be taken elsewhere: on the way it is gone.</summary>
public class DestroyOnTeleport : Component
{
    [Authored] private PickupableItem pickupableItem;

    /// <summary>Here it may go.</summary>
    [Authored] private TeleportZoneData[] safeZones = [];
    [Authored] private OneShotEffect destroyEffect;

    protected override void OnEnabled() => TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;

    /// <summary>
    /// The manager may be gone before this is, hence the question mark.
    /// </summary>
    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from)
    {
        if (!pickupableItem.IsCurrInHand || safeZones.Contains(to.TeleportZoneData)) return;

        // The hand must let go first, while there is still an item to release.
        pickupableItem.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
        if (destroyEffect != null) OneShotEffectManager.Instance.PlayEffect(destroyEffect, Transform.Position, Transform.Rotation);
        Destroy(SceneObject);
    }
}
