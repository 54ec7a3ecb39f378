/*
 * Before a teleport it takes the item out of the hand that holds it and gives it to the retrieval
 * manager; an item that nobody holds is left alone.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Can't be taken elsewhere: it goes back to where it is kept.</summary>
public class ItemRetrieveOnTeleport : Component
{
    [Authored] private PickupableItem _pickupableItem;

    protected override void OnEnabled() => TeleportManager.Instance.OnWillTeleport += TeleportManager_OnWillTeleport;

    protected override void OnDisabled() => TeleportManager.Instance?.OnWillTeleport -= TeleportManager_OnWillTeleport;

    private void TeleportManager_OnWillTeleport(TeleportZone to, TeleportZone from)
    {
        if (_pickupableItem == null || !_pickupableItem.IsCurrInHand) return;

        // Forced, and without the forces of a throw, since the item is not meant to fly anywhere.
        _pickupableItem.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        ItemRetrievalManager.Instance.TryRetrieveItem(_pickupableItem);
    }
}
