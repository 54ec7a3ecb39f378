using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// Racks, boxes and trees always have another one. Of those that guests have left on the ground, a place keeps only so many,
// and so it does of cores and sticks, wherever they lie: for each, the whole thing has come back.
public partial class PlaceMemory
{
    /// <summary>More than anybody would lay out, and few enough to save and draw.</summary>
    private const int MostOfAKind = 24;
    private const float LowestTable = 0.25f; // metres above where guests stand

    /// <summary>Once the place sleeps: nobody sees them go. What came last stays.</summary>
    private void ClearSurplus()
    {
        if (IsDoomed || IsVisited || this.GetTransientSceneRoot() is not { } root || !ItemRetrievalManager.Instance) return;

        TeleportZone[] zones = null;
        foreach (var kind in root.Children.ToArray().Select(static t => t.Get<PickupableItem>()).Where(IsSurplus).GroupBy(static i => (i.WorldItem.Data, IsLeftover: EdibleItem.IsLeftover(i.WorldItem))))
        {
            if (kind.Count() <= MostOfAKind) continue;

            zones ??= [.. SceneObject.Scene.Roots.SelectMany(static r => r.AllBelow<TeleportZone>(includeInactive: true))];
            foreach (var item in kind.Where(i => kind.Key.IsLeftover || IsOnGround(i.Transform.Position, zones)).SkipLast(MostOfAKind)) Destroy(item.SceneObject);
        }
    }

    private static bool IsSurplus(PickupableItem item) => item != null
        && item.SceneObject.ActiveSelf
        && (ItemRetrievalManager.Instance.IsRenewed(item.WorldItem.Data) || EdibleItem.IsLeftover(item.WorldItem))
        && !IsInHand(item)
        && !AttachItem.IsItemAttachedToParent(item.WorldItem)
        && !HasCompany(item)
        && FindHostOffering(item) is null
        && item.Get<ItemRetrievalDontDestroy>() == null
        && ItemRetrievalSettings.ShouldDestroyIfLeftOnFloorWhenChangingSceneGroup(item.WorldItem, defaultSetting: true);

    /// <summary>Something that it didn't come with hangs on it, or lies in it.</summary>
    private static bool HasCompany(PickupableItem item) => Array.Exists(
        item.AllBelow<PickupableItem>(includeInactive: true), i => i != item && !i.WorldItem.IsPart && !CameAlong(i.WorldItem));

    /// <summary>As the cork of a bottle.</summary>
    private static bool CameAlong(WorldItem part) => part.GetPropertyItem<AttachItem>() is { ParentPoint: { } point }
        && point.ChildPrefabs.Exists(p => WorldItemData.GetWorldItemDataOfPrefab(p) == part.Data);

    private static bool IsOnGround(Vector3 place, TeleportZone[] zones) =>
        zones.MinBy(z => Vector3.Distance(z.Position, place)) is not { } nearest || place.y < nearest.Position.y + LowestTable;
}
