using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// Guests eat, lose and break things, and machines grind whatever they get. Each lies where it first lay when they come
// by again, unless it is somewhere else by now. Only what a play stops without is fetched from there.
public partial class PlaceMemory
{
    private const float SettlingTime = 0.5f; // seconds, until what a hand brings has arrived
    private const float Nearby = 1f; // metres

    private OwnTool[] ownTools;
    private WorldItem[] newToday = []; // and perhaps somewhere else since yesterday
    private int visit;
    private bool isOfOlderGame;

    /// <summary>Known in older games only: in those, no thing says where it came from.</summary>
    [SaveAndLoad]
    public string[] Tools
    {
        get => isOfOlderGame ? [] : null; // until what is missing has come back
        set => isOfOlderGame = value is not null;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        NoteOwnTools();
        TakeOverSavedStrays();
    }

    /// <summary>The tape in a recorder may be back before the place itself is: by then, it would seem to be one more.</summary>
    private void ItemWillBeRestored()
    {
        if (!World.Current.IsAwakening) NoteOwnTools();
    }

    /// <summary>Before anything is put back, all lies as it came. Looks at the place alone, not at all that its scene has: that would take long while a guest arrives.</summary>
    private void NoteOwnTools()
    {
        if (ownTools is not null) return;

        var parts = FindOwnParts();
        foreach (var cook in parts.SelectMany(static r => r.AllBelow<IMakesWay>(includeInactive: true))) cook.MakeWay();
        AttachPoint[] holders = [.. FindHolders(parts).Where(static p => KindIn(p) is not null && !IsOfThing(p.Transform))];
        WorldItem[] tools = [.. FindOwnTools(parts, holders)];
        foreach (var tool in tools) Origin.Set(tool, OriginOf(tool));
        foreach (var holder in holders)
        {
            string origin = OriginOf(holder);
            holder.OnRefilled += (_, attachment) =>
            {
                if (attachment.ChildItem.Alive is { } item) Origin.Set(item.WorldItem, origin); // a glove may be gone before it has grown
            };
            if (holder.FirstAttachedItem is { } item) Origin.Set(item.WorldItem, origin);
        }
        newToday = [.. tools.Concat(holders.Select(static h => h.FirstAttachedItem?.WorldItem).OfType<WorldItem>()).Where(IsNewEachDay)];
        StandStill.During(() => ownTools =
        [
            .. holders.Select(h => new OwnTool { Origin = OriginOf(h), Kind = h.ChildPrefabs[0].Template, Holder = h, Data = KindIn(h) }),
            .. tools.OrderBy(static t => t.Transform.Position.y).Select(t => new OwnTool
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
        ?? $"{SceneObject.Scene.Name}/{(thing.Get<MoveToTransientRootOnEnable>()?.CameIn.Alive is { } chest ? $"{WayTo(chest)}/{thing.Name}" : WayTo(thing.Transform))}";

    /// <summary>Its own state changes with it.</summary>
    private LooseItem DescribeAtFirst(PickupableItem item)
    {
        var described = Describe(item);
        described.Item = described.Item.Copy(isAnother: false);
        return described;
    }

    /// <summary>The place, and what stands between the places of its scene and is nearest to this one, as a gondola.</summary>
    private SceneObject[] FindOwnParts()
    {
        if (Home is not { Transform: var home }) return SceneObject.Scene.Roots;
        if (home.Parent is not { } scene || scene.GetAbove<ScenePlace>(includeInactive: true) is not null) return [home.SceneObject];

        var open = this.GetSceneController().TransientRoot;
        var (places, others) = (new List<Transform>(), new List<Transform>());
        foreach (var part in scene.Children)
            if (part != open) (HasMemory(part) ? places : others).Add(part);
        return [home.SceneObject, .. others.Where(o => places.MinBy(p => Vector3.Distance(p.Position, o.Position)) == home).Select(static o => o.SceneObject)];
    }

    private static bool HasMemory(Transform part) =>
        part.Get<ScenePlace>() is { } place && (place.Near is { Later: not null } || place.AllBelow<PlaceMemory>(includeInactive: true).Length > 0);

    private static bool IsOwn(ScenePlace place, SceneObject[] parts) => place is null || parts.Contains(place.SceneObject);

    /// <summary>It goes wherever a hand takes that.</summary>
    private static bool IsOfThing(Transform part) => part.GetAbove<PickupableItem>(includeInactive: true) != null;

    private IEnumerable<WorldItem> FindOwnTools(SceneObject[] parts, AttachPoint[] holders)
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

    /// <summary>What is made of that was put together where it lay.</summary>
    private static bool IsNoKind(string template) => Assets.Load<SceneObject>(SerializationHelper.GetResourcesPathOfAssetFromName(template, typeof(WorldItem)))?.Get<WorldItem>() is { Data: null };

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

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (from == null || !ReferenceEquals(from.GetAbove<ScenePlace>(includeInactive: true), Home)) visit++;
        TimeManager.Invoke(BringToolsBack, SettlingTime);
    }

    private void BringToolsBack()
    {
        if (!IsVisited || ownTools is null) return;

        if (MultiSceneController.Instance.IsChangingSceneOrLoadingGroup)
        {
            TimeManager.Invoke(BringToolsBack, SettlingTime);
            return;
        }
        ClearDoubles();
        Fetch();
        var there = FindOrigins();
        List<WorldItem> strangers = null;
        foreach (var own in ownTools)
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
                    if (Origin.Of(part) is { } origin && !there.Add(origin) && part != tool) DestroyNow(part.SceneObject);
            }
        }
        isOfOlderGame = false;
    }

    /// <summary>What a guest has taken along on another day is not there a second time.</summary>
    private void ClearDoubles()
    {
        if (newToday.Length == 0) return;

        var elsewhere = FindOrigins(static i => !IsNewEachDay(i));
        foreach (var tool in newToday)
            if (tool && IsNewEachDay(tool) && elsewhere.Contains(Origin.Of(tool))) DestroyNow(tool.SceneObject);
        newToday = [];
    }

    /// <summary>From wherever a guest has put it down and forgotten it: it is missed here, and comes as it was left there.</summary>
    private void Fetch()
    {
        if (!IsGuestHere) return;

        ILookup<string, WorldItem> all = null;
        foreach (var own in ownTools.Where(static t => t.IsFetched && HasRoomFor(t)))
        {
            all ??= World.Current.Scenes.FindAll<WorldItem>(includeInactive: true).ToLookup(Origin.Of);
            WorldItem[] found = [.. all[own.Origin].Where(static i => i)]; // a lid has come with its pot
            if (!Array.Exists(found, i => IsAtHand(i) || IsBuiltIn(i)) && (found.Length > 0 ? TakeUp(found[0]) : Forget(own.Origin)) is { } left) BringBack(own, left);
        }
    }

    /// <summary>A machine has it, and no hand could take it, as the handle on a crank: that isn't forgotten.</summary>
    private static bool IsBuiltIn(WorldItem item) => AttachItem.IsItemAttachedToParent(item) && item.PickupableItem is { Enabled: false };

    private static WorldItemState TakeUp(WorldItem item)
    {
        var left = item.BuildWorldItemState(representsInstance: true);
        DestroyNow(item.SceneObject);
        return left;
    }

    private bool IsGuestHere => TeleportManager.Instance.CurrentZone.Alive is { } zone
        && zone.SceneObject.Scene == SceneObject.Scene && ReferenceEquals(zone.GetAbove<ScenePlace>(includeInactive: true), Home);

    /// <summary>In this place, or wherever the guest goes: in a hand, worn, or in the backpack.</summary>
    private bool IsAtHand(WorldItem item)
    {
        if (item.SceneObject.Scene != SceneObject.Scene) return item.SceneObject.Scene.BuildIndex < 0;

        var place = HomeOf(item, this.GetSceneController().TransientRoot) ?? (Covers(item.Transform.Position) ? Home : null);
        return ReferenceEquals(place, Home) || IsCarried(item);
    }

    /// <summary>What comes from nowhere, and grows nowhere.</summary>
    private static List<WorldItem> FindStrangers() => [.. World.Current.Scenes.FindAll<WorldItem>(includeInactive: true)
        .Where(static i => i is { PickupableItem: not null, SceneObject.IsDoomed: false } && Origin.Of(i) is null && !GrewThere(i) && !i.IsLeftover)];

    /// <summary>Somebody may have seen to it already that there is another one, as the home that its scene has for the kind.</summary>
    private WorldItem FindSubstitute(OwnTool own, List<WorldItem> strangers)
    {
        var place = own.Holder.Alive?.Transform.Position ?? PoseOf(own.AtFirst).Position;
        return strangers.Where(s => s.TemplateName == own.Kind && (isOfOlderGame || HasHomeFor(s.Data) || DistanceTo(s) < Nearby)).MinBy(DistanceTo);

        float DistanceTo(WorldItem item) => Vector3.Distance(item.Transform.Position, place);
    }

    private bool HasHomeFor(WorldItemData kind) =>
        ItemRetrievalManager.Instance.GetListOfHomePointsForItem(kind)?.Exists(h => h.SceneObject.Scene == SceneObject.Scene) == true;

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
        var (position, rotation) = PoseOf(own.AtFirst);
        var tool = (left ?? own.AtFirst.Item).InstantiateItemFromSerializedInfo(position, rotation, own.Part ? own.Part : this.GetTransientSceneRoot(), loadState: left is not null);
        if (tool.Get<IUsedUp>() is { MakesRoom: true }) ClearSpent(own.Kind, position);
        tool.Name = own.AtFirst.Name;
        if (left is null) Furnish(tool, own.AtFirst.Item);
        Origin.Set(tool, own.Origin);
        if (own.Part && own.Part.TryGet(out AttachPoint hook) && hook.IsFreeToBeParent && tool.TryGet(out AttachItem hung)) hung.ForceAttachTo(hook, playEffects: false, mute: true);
        else if (tool.TryGet(out ChangeKinematicWhenGrabbed post)) post.BeAsAtFirst();
        else tool.PickupableItem.PhysicsItem.LieHereAgain();
        return tool;
    }

    /// <summary>What has done its only service and still stands there makes room for the next one.</summary>
    private void ClearSpent(string kind, Vector3 place)
    {
        var spent = FindLeftBehind().Where(i => i.WorldItem.TemplateName == kind && i.WorldItem.IsLeftover && !WasTaken(i.WorldItem) && IsSurplus(i)).MinBy(DistanceTo);
        if (spent != null && DistanceTo(spent) < InOneHand) DestroyNow(spent.SceneObject);

        float DistanceTo(PickupableItem item) => Vector3.Distance(item.Transform.Position, place);
    }

    /// <summary>With what its place had made of it, as a carafe that was empty. Whatever it chooses by itself, it chooses anew.</summary>
    private static void Furnish(WorldItem tool, WorldItemState atFirst)
    {
        var usual = tool.BuildWorldItemState(representsInstance: true);
        var special = atFirst.Copy();
        special.PropertyItemStates = Array.FindAll(atFirst.PropertyItemStates, s => HasParts(s) || usual.GetPropertyItemStateByType(s.PropertyItemType) is not { } made || HasParts(made) || made.ToString() != s.ToString());
        special.ApplyStateToExistingWorldItem(tool);

        static bool HasParts(PropertyItemState state) => state.Properties.Concat(state.Fields).Any(static e => e.Object is Array { Length: > 0 });
    }

    /// <summary>Of all that is anywhere, be it in a place that sleeps, or known from the saved game only as nobody has been there yet.</summary>
    private static HashSet<string> FindOrigins(Predicate<WorldItem> counts = null)
    {
        var there = ItemsToCome.SelectMany(StatesIn).Select(Origin.Of).ToHashSet();
        foreach (var item in World.Current.Scenes.FindAll<WorldItem>(includeInactive: true))
        {
            if (item.SceneObject.IsDoomed || counts?.Invoke(item) == false) continue;

            if (item.StateToWakeWith is { } saved) there.UnionWith(StatesIn(saved).Select(Origin.Of));
            else there.Add(Origin.Of(item));
        }
        return there;
    }

    /// <summary>Whether the guest has such a thing, or finds it in this place: of what one wins, there needn't be a second one there.</summary>
    public static bool IsThere(SceneObject template, ScenePlace place)
    {
        var (kind, memory) = (WorldItemData.GetWorldItemDataOfPrefab(template), place.GetBelow<PlaceMemory>());
        return World.Current.Scenes.FindAll<WorldItem>(includeInactive: true).Any(i => i.Data == kind && !i.SceneObject.IsDoomed && memory.IsAtHand(i));
    }

    /// <summary>In a place that is known from the saved game only, as nobody has been there yet.</summary>
    public static bool WaitsElsewhere(string id) => ItemsToCome.SelectMany(StatesIn).Any(s => s.ID == id);

    /// <summary>What is made anew elsewhere no longer waits in a place that is known from the saved game only, be it there on a shelf or in a slot.</summary>
    /// <returns>As what it waited there.</returns>
    public static WorldItemState Forget(string origin)
    {
        WorldItemState left = null;
        foreach (var saved in ItemsToCome.SelectMany(StatesIn).SelectMany(static s => s.PropertyItemStates).SelectMany(static p => p.Properties).ToArray())
            if (saved.Object is LooseItem[] items) saved.SetValue(Array.FindAll(items, i => !IsIt(i.Item)));
            else if (saved.Object is AttachItem._SerializedAttachment[] hung) saved.SetValue(Array.FindAll(hung, a => !a.IsLoose || !IsIt(a.ChildItemState)));
        return left;

        bool IsIt(WorldItemState item)
        {
            if (Origin.Of(item) != origin) return false;

            left = item;
            return true;
        }
    }

    private static IEnumerable<WorldItemState> ItemsToCome => (SaveStateManager.Instance.SaveState?.SceneStates ?? []).SelectMany(static s => s.ItemsToCome);

    private static IEnumerable<WorldItemState> ItemsToComeIn(Scene scene) =>
        SaveStateManager.Instance.SaveState?.GetSceneStateForScene(scene.Name, createIfMissing: false)?.ItemsToCome ?? [];

    /// <summary>The item, and all that is saved with it.</summary>
    private static IEnumerable<WorldItemState> StatesIn(object saved) => saved switch
    {
        LooseItem loose => StatesIn(loose.Item),
        Fixture fixture => StatesIn(fixture.Item),
        AttachItem._SerializedAttachment attached => StatesIn(attached.ChildItemState),
        WorldItemState item => item.PropertyItemStates.SelectMany(static p => p.Properties.Concat(p.Fields)).SelectMany(static e => StatesIn(e.Object)).Prepend(item),
        Array list => list.Cast<object>().SelectMany(StatesIn),
        _ => [],
    };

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
