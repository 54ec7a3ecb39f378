using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static Belongings;

/// <summary>Clears away what is too much. Racks, boxes and trees always have another one. Of those that guests have left on the ground, a place
/// keeps only so many, and so it does of cores, sticks and lids, wherever they lie: for each, the whole thing has come back.</summary>
internal sealed class Surplus(PlaceMemory place)
{
    /// <summary>More than anybody would leave about, and few enough to save and draw.</summary>
    private const int MostOfAKind = 24;

    /// <summary>On tables and shelves: somebody may have wanted them there.</summary>
    private const int MostLaidOut = 72;
    private const float LowestTable = 0.25f; // metres above where guests stand

    public void Clear()
    {
        if (!place.GetTransientSceneRoot()) return;

        foreach (var item in Find(FindLeftBehind())) EngineObject.Destroy(item.SceneObject);
    }

    /// <summary>What has done its only service and still stands there makes room for the next one.</summary>
    public void ClearSpent(string kind, Vector3 spot)
    {
        var spent = FindLeftBehind().Where(i => i.WorldItem.TemplateName == kind && i.WorldItem.IsLeftover && !WasTaken(i.WorldItem) && MayGo(i)).MinBy(DistanceTo);
        if (spent != null && DistanceTo(spent) < PlaceMemory.InOneHand) EngineObject.DestroyNow(spent.SceneObject);

        float DistanceTo(PickupableItem item) => Vector3.Distance(item.Transform.Position, spot);
    }

    public PickupableItem[] FindAmong(PickupableItem[] items) => Find(items.Where(static i => IsLeftBehind(i, i.GetTransientSceneRoot())));

    /// <summary>What came last, or was in a hand last, is none.</summary>
    private PickupableItem[] Find(IEnumerable<PickupableItem> leftBehind)
    {
        if (!ItemRetrievalManager.Instance) return [];

        TeleportZone[] zones = null;
        return [.. leftBehind.Where(MayGo).GroupBy(CountedAs).Where(static k => k.Count() > MostOfAKind)
            .SelectMany(k => k.GroupBy(i => k.Key.IsWaste || IsOnGround(i.Transform.Position, zones ??= FindZones())))
            .SelectMany(static level => level.OrderBy(static i => Origin.Of(i.WorldItem) is not null).ThenBy(static i => i.TimeOfLastGrab).SkipLast(level.Key ? MostOfAKind : MostLaidOut))
            .Where(static i => !i.WorldItem.BuildWorldItemState(representsInstance: true).HasPicture)];
    }

    private TeleportZone[] FindZones() => [.. place.SceneObject.Scene.Roots.SelectMany(static r => r.AllBelow<TeleportZone>(includeInactive: true))];

    private IEnumerable<PickupableItem> FindLeftBehind()
    {
        var open = place.GetTransientSceneRoot();
        return (place.Home is { } home ? [home.SceneObject] : place.SceneObject.Scene.Roots).SelectMany(static r => r.AllBelow<PickupableItem>(includeInactive: true)).Where(i => IsLeftBehind(i, open));
    }

    /// <summary>A core or an opened can still belongs to where it came from, though it may lie elsewhere.</summary>
    private static bool IsLeftBehind(PickupableItem item, Transform open) =>
        (item.Transform.IsBelow(open) || item.WorldItem.IsLeftover) && !IsOfThing(item.Transform.Parent);

    /// <summary>What was brought home is no waste, nor is a surprise: somebody may have laid it out.</summary>
    private (WorldItemData Kind, bool IsWaste) CountedAs(PickupableItem item)
    {
        var kind = item.WorldItem.Data;
        return item.WorldItem.IsLeftover ? (kind, true)
            : place.Home is not { IsIndoors: true } && ItemRetrievalManager.Instance.FindByproduct(kind) is { } byproduct ? (byproduct, byproduct == kind)
            : (kind, false);
    }

    private static bool MayGo(PickupableItem item) => item.SceneObject.ActiveSelf
        && (ItemRetrievalManager.Instance.IsRenewed(item.WorldItem.Data) || ItemRetrievalManager.Instance.FindByproduct(item.WorldItem.Data) is not null || item.WorldItem.IsLeftover)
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

    private static bool IsOnGround(Vector3 spot, TeleportZone[] zones) =>
        zones.MinBy(z => Vector3.Distance(z.Position, spot)) is not { } nearest || spot.y < nearest.Position.y + LowestTable;
}
