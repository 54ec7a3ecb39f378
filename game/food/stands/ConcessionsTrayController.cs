/*
 * Copies the items on this tray to another one when the player teleports to targetZone.
 * PlayerTeleported first clears away copies from the last trip that still lie by the other tray,
 * then makes new ones and remembers them in copies for the next trip.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>What a guest puts on this tray is there, too, where they go next.</summary>
public class ConcessionsTrayController : Component
{
    [Authored] private PickupableItemCollectionZone trayCollectionZone;
    [Authored] private TeleportZoneData targetZone;
    [Authored] private Transform copyToThisTray;

    private readonly List<WorldItem> copies = [];

    protected override void OnEnabled() => TeleportManager.Instance.OnTeleport += PlayerTeleported;

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= PlayerTeleported;

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        if (from == null || to.TeleportZoneData != targetZone) return;

        // Copies in a hand or at least 0.4 away are spared, and then forgotten by the Clear below,
        // so later trips leave them alone.
        foreach (var copy in copies)
            if (copy
                && Vector3.Distance(copy.Transform.Position, copyToThisTray.Position) < 0.4f
                && !copy.GrabbableItem.IsCurrInHand)
            {
                Destroy(copy.SceneObject);
            }
        copies.Clear();
        // The rotation from this tray to the other: with trays at yaw 0 and 90, an item at 30
        // arrives at 120.
        var turn = copyToThisTray.Rotation * Transform.Rotation.Inverse;
        foreach (var item in trayCollectionZone.CollectionList)
        {
            if (AttachItem.IsItemAttachedToParent(item.WorldItem)
                || item.WorldItem.InstantiateCopy(
                    copyToThisTray.ToWorldPoint(Transform.ToLocalPoint(item.Transform.Position)),
                    turn * item.Transform.Rotation,
                    this.GetTransientSceneRoot(),
                    true) is not { } copy)
            {
                continue;
            }
            copy.Add<Unclaimed>(); // the next day it is served anew
            copies.Add(copy);
        }
    }
}
