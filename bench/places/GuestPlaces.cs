using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>Where guests get to.</summary>
internal static class GuestPlaces
{
    public static IEnumerable<string> Scenes => SceneList.Shipped.Where(static s => s is not ("Loading" or "Blank" or "DevTools"));

    /// <summary>The places of the open scene, each by its name and with the spots where one stands.</summary>
    public static IGrouping<string, TeleportZone>[] Of(World world) =>
    [
        .. world.Scenes.FindAll<TeleportZone>(includeInactive: true)
            .Where(static z => z.PointType == TeleportZone.TeleportPointTypes.TeleportZone)
            .GroupBy(static z => z.Transform.Parent is { Parent: { } place } ? place.Name : z.Name)
    ];
}
