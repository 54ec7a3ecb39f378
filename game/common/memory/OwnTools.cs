using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static Belongings;
using LooseItem = PlaceMemory.LooseItem;

/// <summary>Brings back what a place had at first. Guests eat, lose and break things, and machines grind whatever they get. Each lies where
/// it first lay when they come by again, unless it is somewhere else by now. Only what a play stops without is fetched from there.</summary>
internal sealed class OwnTools(PlaceMemory place)
{
    private const float Nearby = 1f; // metres

    private OwnTool[] tools;
    private WorldItem[] newToday = []; // and perhaps somewhere else since yesterday
    private int visit;

    public void BeginVisit() => visit++;

    /// <summary>Before anything is put back, all lies as it came. Looks at the place alone, not at all that its scene has: that would take long while a guest arrives.</summary>
    public void Note()
    {
        if (tools is not null) return;

        var parts = FindOwnParts();
        foreach (var cook in parts.SelectMany(static r => r.AllBelow<IMakesWay>(includeInactive: true))) cook.MakeWay();
        AttachPoint[] holders = [.. FindHolders(parts).Where(static p => KindIn(p) is not null && !IsOfThing(p.Transform))];
        WorldItem[] loose = [.. FindLoose(parts, holders)];
        foreach (var tool in loose) Origin.Set(tool, OriginOf(tool));
        foreach (var holder in holders)
        {
            string origin = OriginOf(holder);
            holder.OnRefilled += (_, attachment) =>
            {
                if (attachment.ChildItem.Alive is { } item) Origin.Set(item.WorldItem, origin); // a glove may be gone before it has grown
            };
            if (holder.FirstAttachedItem is { } item) Origin.Set(item.WorldItem, origin);
        }
        newToday = [.. loose.Concat(holders.Select(static h => h.FirstAttachedItem?.WorldItem).OfType<WorldItem>()).Where(IsNewEachDay)];
        StandStill.During(() => tools =
        [
            .. holders.Select(h => new OwnTool { Origin = OriginOf(h), Kind = h.ChildPrefabs[0].Template, Holder = h, Data = KindIn(h) }),
            .. loose.OrderBy(static t => t.Transform.Position.y).Select(t => new OwnTool
            {
                Origin = Origin.Of(t),
                Kind = t.Get<IBecomesAnother>()?.Becomes.Template ?? t.TemplateName,
                AtFirst = DescribeAtFirst(t.PickupableItem),
                Part = IsOfThing(t.Transform.Parent) ? null : t.Transform.Parent,
                Data = t.Data,
                IsFetched = t.Get<ComesBack>() is { IsFetched: true },
            }),
        ]);
    }

    /// <summary>Of unique things, another one may be made, which is the same. And what leaves a chest as it wakes came in that, whether it has woken by now or not.</summary>
    private string OriginOf(Component thing) =>
        (thing is AttachPoint holder ? holder.ChildPrefabs[0] : thing.SceneObject).Get<UniqueObject>()?.UniqueObjectData?.UniqueName
        ?? $"{place.SceneObject.Scene.Name}/{(thing.Get<MoveToTransientRootOnEnable>()?.CameIn.Alive is { } chest ? $"{WayTo(chest)}/{thing.Name}" : WayTo(thing.Transform))}";

    /// <summary>Its own state changes with it.</summary>
    private LooseItem DescribeAtFirst(PickupableItem item)
    {
        var described = place.Describe(item);
        described.Item = described.Item.Copy(isAnother: false);
        return described;
    }

    /// <summary>The place, and what stands between the places of its scene and is nearest to this one, as a gondola.</summary>
    private SceneObject[] FindOwnParts()
    {
        if (place.Home is not { Transform: var home }) return place.SceneObject.Scene.Roots;
        if (home.Parent is not { } scene || scene.GetAbove<ScenePlace>(includeInactive: true) is not null) return [home.SceneObject];

        var open = place.GetSceneController().TransientRoot;
        var (places, others) = (new List<Transform>(), new List<Transform>());
        foreach (var part in scene.Children)
            if (part != open) (HasMemory(part) ? places : others).Add(part);
        return [home.SceneObject, .. others.Where(o => places.MinBy(p => Vector3.Distance(p.Position, o.Position)) == home).Select(static o => o.SceneObject)];
    }

    private static bool HasMemory(Transform part) =>
        part.Get<ScenePlace>() is { } home && (home.Near is { Later: not null } || home.AllBelow<PlaceMemory>(includeInactive: true).Length > 0);

    private static bool IsOwn(ScenePlace home, SceneObject[] parts) => home is null || parts.Contains(home.SceneObject);

    private IEnumerable<WorldItem> FindLoose(SceneObject[] parts, AttachPoint[] holders)
    {
        var tables = FindTables(parts);
        RespawnItemsOnTeleport[] crates = [.. parts.SelectMany(static r => r.AllBelow<RespawnItemsOnTeleport>(includeInactive: true))];
        return FindItems(parts).Where(i => i is { CanBeMade: true, PickupableItem: not null } && IsMissed(i) && IsOwn(HomeOf(i, open: null), parts)
            && !i.SceneObject.IsDoomed && !i.TryGet<PersistentItem>(out _) && i.Get<IBecomesAnother>() is null or { Becomes: not null } && !IsNoKind(i.TemplateName)
            && !Array.Exists(tables, t => t.IsInStock(i.PickupableItem)) && !IsCarried(i)
            && !Array.Exists(crates, c => c.Keeps(i.Data)) && !GrewThere(i) && !holders.Contains(i.GetPropertyItem<AttachItem>()?.ParentPoint));
    }

    /// <summary>A cap comes back with its bottle only, and a hat with who wears it, unless it says that it would be missed by itself.</summary>
    private static bool IsMissed(WorldItem item) =>
        item.Data is { } kind && (kind.ComesBack || (!IsOfThing(item.Transform.Parent) && !IsWorn(item.Transform.Parent)));

    private static bool IsWorn(Transform spot) => spot.GetAbove<Bot>(includeInactive: true) is not null
        || spot.GetAbove<BackgroundBot>(includeInactive: true) is not null || spot.GetAbove<BotStatueController>(includeInactive: true) is not null;

    /// <summary>There is always another one. What a play needs may come anew on another day only: until then, it would be missed.</summary>
    private static bool GrewThere(WorldItem item) =>
        item.GetPropertyItem<AttachItem>() is { ParentPoint.MinChildCount: > 0 }
        || (!IsNewEachDay(item) && (item.Data is { ComesBack: true } ? item.GetAbove<IStocksItself>(includeInactive: true)?.ComesAnew(item) == true : ComesByItself(item)));

    private static bool IsNewEachDay(WorldItem item) => item.GetAbove<IStocksItself>(includeInactive: true) is { RunsOut: true };

    /// <summary>They come with one thing, and make no other.</summary>
    private static IEnumerable<AttachPoint> FindHolders(SceneObject[] parts) => parts.SelectMany(static r => r.AllBelow<AttachPoint>(includeInactive: true))
        .Where(p => p is { ChildPrefabs.Count: 1, InitialChildCount: > 0, MinChildCount: 0 } && IsOwn(p.GetAbove<ScenePlace>(includeInactive: true), parts));

    private static bool IsBare(AttachPoint holder) => holder is { HasWoken: true, HasChildren: false, IsRefilling: false };

    /// <summary>A lid lies on its pot again, wherever in the place that stands by now.</summary>
    private AttachPoint FindPotWithout(string lid) => FindHolders(FindOwnParts()).FirstOrDefault(h => h.ChildPrefabs[0].Template == lid && IsBare(h) && h.IsActive);

    private static WorldItemData KindIn(AttachPoint holder) => WorldItemData.GetWorldItemDataOfPrefab(holder.ChildPrefabs[0]);

    public void BringBack()
    {
        if (tools is null) return;

        ClearDoubles();
        Fetch();
        var there = FindOrigins();
        List<WorldItem> strangers = null;
        foreach (var own in tools)
        {
            bool isThere = there.Contains(own.Origin);
            if (isThere) own.LastVisit = visit;
            if (isThere || (!own.Data.ComesBack && own.LastVisit == visit)) continue;

            strangers ??= FindStrangers();
            if (FindSubstitute(own, strangers) is { } substitute)
            {
                Origin.Set(substitute, own.Origin);
                strangers.Remove(substitute);
            }
            else if (BringBack(own) is { } tool)
            {
                ItemRetrievalManager.Instance.NoteWhatComesWith(tool.SceneObject);
                foreach (var part in tool.AllBelow<WorldItem>())
                    // It may be the pot that is gone, but not its lid.
                    if (Origin.Of(part) is { } origin && !there.Add(origin) && part != tool) EngineObject.DestroyNow(part.SceneObject);
            }
        }
    }

    /// <summary>What a guest has taken along on another day is not there a second time.</summary>
    private void ClearDoubles()
    {
        if (newToday.Length == 0) return;

        var elsewhere = FindOrigins(static i => !IsNewEachDay(i));
        foreach (var tool in newToday)
            if (tool && IsNewEachDay(tool) && elsewhere.Contains(Origin.Of(tool))) EngineObject.DestroyNow(tool.SceneObject);
        newToday = [];
    }

    /// <summary>From wherever a guest has put it down and forgotten it: it is missed here, and comes as it was left there.</summary>
    private void Fetch()
    {
        if (!IsGuestHere) return;

        ILookup<string, WorldItem> all = null;
        foreach (var own in tools.Where(static t => t.IsFetched && HasRoomFor(t)))
        {
            all ??= World.Current.Scenes.FindAll<WorldItem>(includeInactive: true).ToLookup(Origin.Of);
            WorldItem[] found = [.. all[own.Origin].Where(static i => i)]; // a lid has come with its pot
            if (!Array.Exists(found, i => IsAtHand(i) || IsBuiltIn(i)) && (found.Length > 0 ? TakeUp(found[0]) : PlacesToCome.Forget(own.Origin)) is { } left) BringBack(own, left);
        }
    }

    /// <summary>A machine has it, and no hand could take it, as the handle on a crank: that isn't forgotten.</summary>
    private static bool IsBuiltIn(WorldItem item) => AttachItem.IsItemAttachedToParent(item) && item.PickupableItem is { Enabled: false };

    private static WorldItemState TakeUp(WorldItem item)
    {
        var left = item.BuildWorldItemState(representsInstance: true);
        EngineObject.DestroyNow(item.SceneObject);
        return left;
    }

    private bool IsGuestHere => TeleportManager.Instance.CurrentZone.Alive is { } zone
        && zone.SceneObject.Scene == place.SceneObject.Scene && ReferenceEquals(zone.GetAbove<ScenePlace>(includeInactive: true), place.Home);

    /// <summary>In this place, or wherever the guest goes: in a hand, worn, or in the backpack.</summary>
    public bool IsAtHand(WorldItem item)
    {
        if (item.SceneObject.Scene != place.SceneObject.Scene) return item.SceneObject.Scene.BuildIndex < 0;

        var home = HomeOf(item, place.GetSceneController().TransientRoot) ?? (place.Covers(item.Transform.Position) ? place.Home : null);
        return ReferenceEquals(home, place.Home) || IsCarried(item);
    }

    /// <summary>What comes from nowhere, and grows nowhere.</summary>
    private static List<WorldItem> FindStrangers() => [.. World.Current.Scenes.FindAll<WorldItem>(includeInactive: true)
        .Where(static i => i is { PickupableItem: not null, SceneObject.IsDoomed: false } && Origin.Of(i) is null && !GrewThere(i) && !i.IsLeftover)];

    /// <summary>Somebody may have seen to it already that there is another one, as the home that its scene has for the kind.</summary>
    private WorldItem FindSubstitute(OwnTool own, List<WorldItem> strangers)
    {
        var spot = own.Holder.Alive?.Transform.Position ?? place.PoseOf(own.AtFirst).Position;
        return strangers.Where(s => s.TemplateName == own.Kind && (place.IsOfOlderGame || HasHomeFor(s.Data) || DistanceTo(s) < Nearby)).MinBy(DistanceTo);

        float DistanceTo(WorldItem item) => Vector3.Distance(item.Transform.Position, spot);
    }

    private bool HasHomeFor(WorldItemData kind) =>
        ItemRetrievalManager.Instance.GetListOfHomePointsForItem(kind)?.Exists(h => h.SceneObject.Scene == place.SceneObject.Scene) == true;

    private static bool HasRoomFor(OwnTool own) =>
        own.Holder is { } holder ? holder && IsBare(holder) : !own.Part || own.Part.SceneObject.ActiveInHierarchy;

    /// <param name="left">What has become of it, unless it is gone.</param>
    private WorldItem BringBack(OwnTool own, WorldItemState left = null)
    {
        if (!HasRoomFor(own)) return null;

        if ((own.Holder ?? (own.Part is null ? FindPotWithout(own.AtFirst.Item.ID) : null)) is { } holder)
        {
            if (left is null) holder.ForceRefill(immediate: true, playAudio: false);
            else left.InstantiateItemFromSerializedInfo().Get<AttachItem>().ForceAttachTo(holder, playEffects: false, mute: true);
            if (holder.FirstAttachedItem is { } hanging) Origin.Set(hanging.WorldItem, own.Origin);
            return holder.FirstAttachedItem?.WorldItem;
        }
        var (position, rotation) = place.PoseOf(own.AtFirst);
        var tool = (left ?? own.AtFirst.Item).InstantiateItemFromSerializedInfo(position, rotation, own.Part ? own.Part : place.GetTransientSceneRoot(), loadState: left is not null);
        if (tool.Get<IUsedUp>() is { MakesRoom: true }) place.Surplus.ClearSpent(own.Kind, position);
        tool.Name = own.AtFirst.Name;
        if (left is null) Furnish(tool, own.AtFirst.Item);
        Origin.Set(tool, own.Origin);
        if (own.Part && own.Part.TryGet(out AttachPoint hook) && hook.IsFreeToBeParent && tool.TryGet(out AttachItem hung)) hung.ForceAttachTo(hook, playEffects: false, mute: true);
        else if (tool.TryGet(out ChangeKinematicWhenGrabbed post)) post.BeAsAtFirst();
        else tool.PickupableItem.PhysicsItem.LieHereAgain();
        return tool;
    }

    /// <summary>With what its place had made of it, as a carafe that was empty. Whatever it chooses by itself, it chooses anew.</summary>
    private static void Furnish(WorldItem tool, WorldItemState atFirst)
    {
        var usual = tool.BuildWorldItemState(representsInstance: true);
        var special = atFirst.Copy();
        special.PropertyItemStates = Array.FindAll(atFirst.PropertyItemStates, IsSpecial);
        special.ApplyStateToExistingWorldItem(tool);

        bool IsSpecial(PropertyItemState state) => HasParts(state)
            || usual.GetPropertyItemStateByType(state.PropertyItemType) is not { } made || HasParts(made) || made.GetListOfDifferences(state) is not "";

        static bool HasParts(PropertyItemState state) => state.Properties.Concat(state.Fields).Any(static e => e.Object is Array { Length: > 0 });
    }

    /// <summary>Of all that is anywhere, be it in a place that sleeps, or known from the saved game only as nobody has been there yet.</summary>
    private static HashSet<string> FindOrigins(Predicate<WorldItem> counts = null)
    {
        var there = PlacesToCome.Things.Select(Origin.Of).ToHashSet();
        foreach (var item in World.Current.Scenes.FindAll<WorldItem>(includeInactive: true))
        {
            if (item.SceneObject.IsDoomed || counts?.Invoke(item) == false) continue;

            if (item.StateToWakeWith is { } saved) there.UnionWith(PlacesToCome.StatesIn(saved).Select(Origin.Of));
            else there.Add(Origin.Of(item));
        }
        return there;
    }

    private sealed class OwnTool
    {
        /// <summary>None but this one lies there.</summary>
        public string Origin { get; init; }

        /// <summary>It comes with that.</summary>
        public AttachPoint Holder { get; init; }
        public LooseItem AtFirst { get; init; }

        /// <summary>Of the place: it may be shut.</summary>
        public Transform Part { get; init; }

        /// <summary>Its template, or that of what becomes of it.</summary>
        public string Kind { get; init; }

        /// <summary>If a play needs that kind, even who stays gets it back.</summary>
        public WorldItemData Data { get; init; }

        /// <summary>From wherever the guest has forgotten it.</summary>
        public bool IsFetched { get => field || Data.IsFetched; init; }

        /// <summary>On which it was still there.</summary>
        public int LastVisit { get; set; }
    }
}
