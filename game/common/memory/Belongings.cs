using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Says what belongs to which place, and whether it lies about there or is a part of it.</summary>
public static class Belongings
{
    public static IEnumerable<PickupableItem> FindLooseItems(PlaceMemory place) =>
        FindItems(place).Where(static i => !IsFixture(i) && !i.IsPart && !HangsOnOther(i) && !HostedContents.Has(i)).Select(static i => i.PickupableItem);

    public static bool IsInHand(PickupableItem item) => FindHeld(item) is not null;

    /// <summary>Itself, or the tray on which it lies.</summary>
    private static PickupableItem FindHeld(PickupableItem item) =>
        item.IsCurrInHand ? item : item.Transform.Parent?.GetAbove<PickupableItem>() is { IsCurrInHand: true } tray ? tray : null;

    /// <summary>In a hand, or hanging or lying on what is there.</summary>
    public static bool IsCarried(WorldItem item)
    {
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held && item.Transform.IsBelow(held.Transform)) return true;
        return false;
    }

    public static bool WasTaken(WorldItem item) => item.PickupableItem is { TimeOfLastGrab: > 0f };

    /// <summary>None for what lies in the open between the places.</summary>
    public static ScenePlace HomeOf(WorldItem item, Transform open) =>
        open is not null && item.Transform.IsBelow(open) ? null : item.GetAbove<ScenePlace>(includeInactive: true);

    public static Bot FindHostOffering(PickupableItem item) =>
        item.OfferedBy.Alive is BotInventoryController keeper && keeper.IsHoldingOut(item.WorldItem) ? keeper.GetAbove<Bot>(includeInactive: true) : null;

    /// <summary>What a host hands over hovers before the guest.</summary>
    public static BotInventoryFlyoutItem CarrierOf(PickupableItem item) => item.Transform.Parent?.Get<BotInventoryFlyoutItem>();

    /// <summary>Where the guest will look for it.</summary>
    public static (Vector3 Position, Quaternion Rotation) WhereToFind(PickupableItem item) => CarrierOf(item)?.Destination ?? WhereLaidDown(item)
        ?? (FloorItemHoverManager.Instance.Alive?.WhereItLay(item) ?? item.Transform.Position, item.Transform.Rotation);

    /// <summary>A hand that a mouse leads may wait anywhere: what it holds lies where it was taken
    /// or in view of who comes back, and so does what is on it.</summary>
    private static (Vector3 Position, Quaternion Rotation)? WhereLaidDown(PickupableItem item)
    {
        if (FindHeld(item) is not { CurrInteractableHand: { IsLedByPointer: true } hand } held
            || !Rig.TryGet(out DesktopPlayer player)
            || player.FindPlaceToLeave(hand) is not var (place, rotation))
        {
            return null;
        }

        var turn = rotation * held.Transform.Rotation.Inverse;
        return (place + (turn * (item.Transform.Position - held.Transform.Position)), turn * item.Transform.Rotation);
    }

    public static IEnumerable<WorldItem> FindFixtures(PlaceMemory place) =>
        FindItems(place).Where(static i => IsFixture(i) && !HangsOnOther(i) && i.Get<LeverMemory>() is not { IsCarried: true });

    private static bool IsFixture(WorldItem item) => item.PickupableItem == null || (!item.CanBeMade && !item.IsPart);

    /// <summary>It is saved with that, or comes anew with it.</summary>
    private static bool HangsOnOther(WorldItem item) => item.GetPropertyItem<AttachItem>() is { ParentPoint: { } point } && !IsChance(point);

    /// <summary>Where a dart happened to hit.</summary>
    private static bool IsChance(AttachPoint spot) => spot is { IsProcedural: true, SerializeChildAttachments: false };

    private static IEnumerable<WorldItem> FindItems(PlaceMemory place) => LookAround(place)[place].Where(i => IsSwitchedOn(i.Transform, place));

    public static ILookup<PlaceMemory, WorldItem> LookAround(PlaceMemory place) => StandStill.Find(place.SceneObject.Scene, FindAll);

    /// <summary>All that a scene has, by place.</summary>
    private static ILookup<PlaceMemory, WorldItem> FindAll(Scene scene)
    {
        var places = Array.ConvertAll(FindPlaces(scene), static p => new Surroundings(p));
        var open = scene.Roots.Select(static r => r.Get<SceneController>()).FirstOrDefault(static c => c is not null)?.TransientRoot;
        var tables = FindTables(scene.Roots);
        return FindItems(scene.Roots).Where(i => IsRemembered(i, tables)).ToLookup(i => PlaceOf(i, places, open));
    }

    public static IEnumerable<WorldItem> FindItems(SceneObject[] roots) => roots.SelectMany(static r => r.AllBelow<WorldItem>(includeInactive: true));
    public static IKeepsStock[] FindTables(SceneObject[] roots) => [.. roots.SelectMany(static r => r.AllBelow<IKeepsStock>(includeInactive: true))];

    private static bool IsRemembered(WorldItem item, IKeepsStock[] tables) =>
        IsLasting(item) && !Array.Exists(tables, t => t.IsInStock(item.PickupableItem));

    /// <summary>Whether a saved game has to hold it.</summary>
    public static bool IsLasting(WorldItem item) => !item.SceneObject.IsDoomed && item.Get<PersistentItem>() == null && !ComesByItself(item);

    public static PlaceMemory[] FindPlaces(Scene scene) => [.. scene.Roots.SelectMany(static r => r.AllBelow<PlaceMemory>(includeInactive: true))];

    /// <summary>A scene may have several places. What sleeps with its place belongs there; all else to the place in
    /// whose area it lies, if that is awake, too; else to its own, else to the nearest. What a hand brings or throws
    /// to a place that is in no save yet, as nobody has been there or it has just begun to wake, stays with the others for so long.</summary>
    /// <param name="open">What lies there is at home in none of them, even if the whole scene counts as one.</param>
    private static PlaceMemory PlaceOf(WorldItem item, Surroundings[] places, Transform open)
    {
        if (places.Length == 1) return places[0].Place;

        var position = item.Transform.Position;
        var home = HomeOf(item, open);
        bool isCarried = IsCarried(item), wasTaken = WasTaken(item);
        return places.MinBy(Strangeness).Place;

        float Strangeness(Surroundings place)
        {
            float distance = place.DistanceSquared(position);
            bool isHome = ReferenceEquals(place.Home, home);
            if (!place.IsSaved && (isCarried || (wasTaken && !isHome))) return float.PositiveInfinity;
            if (isHome && !place.IsVisited) return -3f;

            return distance > 0f ? (isHome ? 0f : distance) : isHome ? -2f : place.IsVisited ? -1f : float.Epsilon;
        }
    }

    /// <summary>What thousands of things ask of a place, found out once.</summary>
    private sealed class Surroundings(PlaceMemory place)
    {
        private readonly Bounds area = place.Area;
        private readonly Matrix4x4 toPlace = place.Transform.ToWorld.Inverse;

        public PlaceMemory Place { get; } = place;
        public ScenePlace Home { get; } = place.Home;
        public bool IsVisited { get; } = place.IsVisited;
        public bool IsSaved { get; } = place.Get<PersistentItem>().IsRegistered;

        public float DistanceSquared(Vector3 position) => area.DistanceSquared(toPlace.Point(position));
    }

    /// <summary>Whether it is there for the guest, or would be if its place were awake.</summary>
    private static bool IsSwitchedOn(Transform thing, PlaceMemory place)
    {
        for (var at = thing; at is not null && at != place.Transform.Parent && at.Parent is not null; at = at.Parent)
            if (!at.SceneObject.ActiveSelf && !IsPutAside(at)) return false;
        return true;
    }

    private static bool IsPutAside(Transform thing) =>
        thing.Get<WorldItem>() is { IsPutAside: true }
        || thing.TryGet(out WaitsAside _)
        || thing.Parent.Get<IPutsAside>() is not null;

    /// <summary>It goes wherever a hand takes that.</summary>
    public static bool IsOfThing(Transform part) => part.GetAbove<PickupableItem>(includeInactive: true) != null;

    /// <summary>What is made of that was put together where it lay.</summary>
    public static bool IsNoKind(string template) => Assets.Load<SceneObject>(SerializationHelper.GetResourcesPathOfAssetFromName(template, typeof(WorldItem)))?.Get<WorldItem>() is { Data: null };

    /// <summary>Its place makes it anew, or it is about to vanish: no saved game has to keep it.</summary>
    public static bool ComesByItself(WorldItem item) =>
        item.Get<ILaidOutAnew>() is { IsLaidOutAnew: true }
        || item.GetAbove<IStocksItself>(includeInactive: true)?.ComesAnew(item) == true
        || item.GetAbove<DestroyAfterTime>(includeInactive: true) is not null;

    /// <summary>The names that lead to it.</summary>
    public static string WayTo(Transform thing) => thing.Parent is null ? thing.Name : $"{WayTo(thing.Parent)}/{thing.Name}{NumberAmongNamesakes(thing)}";

    /// <summary>A row of levers may share one name. The first goes without a number.</summary>
    private static string NumberAmongNamesakes(Transform thing)
    {
        int before = 0;
        foreach (var sibling in thing.Parent.Children)
        {
            if (sibling == thing) break;
            if (sibling.Name == thing.Name) before++;
        }
        return before == 0 ? "" : $"#{before + 1}";
    }
}
