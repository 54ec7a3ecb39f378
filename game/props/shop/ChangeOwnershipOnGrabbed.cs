/*
 * Gives the item to targetOwnership whenever it is grabbed while this component is enabled;
 * grabbing it again just sets the same owner once more.
 */
using QuillfenVR;

/// <summary>What the player has taken is the player's.</summary>
public class ChangeOwnershipOnGrabbed : Component
{
    [Authored] private PickupableItem pickupable;
    [Authored] private ItemOwnerType targetOwnership = ItemOwnerType.Player;

    protected override void OnEnabled() => pickupable.OnGrabbed += Pickupable_OnGrabbed;
    protected override void OnDisabled() => pickupable.OnGrabbed -= Pickupable_OnGrabbed;

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => pickupable.SetItemOwnership(targetOwnership);
}
