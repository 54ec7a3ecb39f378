using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR;

// What fell behind a counter lies near enough, but nobody gets to see it.
public partial class ItemRetrievalManager
{
    private const float HighestGround = 0.3f; // metres above where the guest stands

    /// <summary>The guest sees nothing by now, and the place is still awake.</summary>
    private void WillTeleport(TeleportZone to, TeleportZone from) => BringBackHiddenItems(from);

    /// <summary>Onto a spot of the zone that is being left, unless they are in sight from anywhere in it, or for who comes to a neighbour.</summary>
    private void BringBackHiddenItems(TeleportZone left)
    {
        if (left == null || GetPlayspaceByTeleportZone(left) is not { } playspace) return;

        var fallen = new HashSet<Body>(); // to the ground or onto others that have, and not into a drawer
        List<PickupableItem> hidden =
        [
            .. WorldItemTrackingManager.Instance.AllWorldItems.Select(static i => i.Alive?.PickupableItem).Where(i => i != null && CanHaveFallen(i, playspace))
                .OrderBy(static i => i.Transform.Position.y).Where(i => i.PhysicsItem.LiesOnFirmGround(orOn: fallen) && fallen.Add(i.Rigidbody)),
        ];
        foreach (var near in playspaces)
        {
            if (near.AssociatedTeleportZone.Alive is not { } zone || !hidden.Exists(i => GetDistanceFromPointToPlayspace(near, i.Transform.Position) < FarthestSight)) continue;

            var outlook = new Outlook(zone, walks: zone == left);
            hidden.RemoveAll(i => outlook.Shows(i.PhysicsItem));
        }
        foreach (var item in hidden) BringTo(playspace, item);
    }

    /// <summary>What its place keeps out of sight was never moved.</summary>
    private bool CanHaveFallen(PickupableItem item, ItemRetrievalPlayspace playspace) =>
        item.Transform.Position.y < playspace.Transform.Position.y + HighestGround
        && IsItemLoose(item)
        && (item.TimeOfLastGrab > 0f || item.Transform.Parent == item.GetTransientSceneRoot())
        && playspace.IsItemPhysicallyInsidePlayspace(item)
        && FindTracked(item) is null
        && item.PhysicsItem != null
        && ItemRetrievalSettings.ShouldRetrieveWhenDropped(item.WorldItem)
        && item.GetAbove<DestroyAfterTime>() == null;
}
