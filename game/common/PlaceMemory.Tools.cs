using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// Guests eat, lose and break things, and machines grind whatever they get. Each lies where it first lay when they come
// by again, unless there are still as many as there were at first.
public partial class PlaceMemory
{
    private const float SettlingTime = 0.5f; // seconds, until what a hand brings has arrived

    private OwnTool[] ownTools;
    private int visit;

    /// <summary>Where one comes with the place. On an earlier day it may have gone from there.</summary>
    private AttachPoint[] ownHolders;

    /// <summary>What the surf brings without end isn't one of those that lay there.</summary>
    private string[] ownSurf = [];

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

    /// <summary>What came with the place, for others to know while nobody has been here.</summary>
    [SaveAndLoad]
    public string[] Tools
    {
        get => [.. OwnIDs];
        set { }
    }

    private IEnumerable<string> OwnIDs =>
        (ownTools ?? []).Select(static t => t.AtFirst.Item.ID).Concat((ownHolders ?? []).Where(static h => h).Select(static h => h.ChildPrefabs[0].Template)).Concat(ownSurf);

    /// <summary>Before anything is put back, all lies as it came. Looks at the place alone, not at all that its scene has: that would take long while a guest arrives.</summary>
    private void NoteOwnTools()
    {
        if (ownTools is not null) return;

        var parts = FindOwnParts();
        ownHolders = [.. FindHolders(parts).Where(static p => KindIn(p) is { ComesBack: true } && !IsOfThing(p.Transform))];
        ownSurf = [.. parts.SelectMany(static r => r.AllBelow<SeashellCollectingController>(includeInactive: true)).SelectMany(static s => s.Stock)];
        var crates = parts.SelectMany(static r => r.AllBelow<RespawnItemsOnTeleport>(includeInactive: true)).ToArray();
        ownTools = [.. FindOwnTools(parts).Select(i => new OwnTool
        {
            Item = i,
            AtFirst = i.Data.ComesBack || i.TryGet<UniqueObject>(out _) ? Describe(i.PickupableItem) : DescribeAsMade(i),
            Part = IsOfThing(i.Transform.Parent) ? null : i.Transform.Parent,
            IsRenewed = Array.Exists(crates, c => c.Keeps(i.Data)),
            IsNeeded = i.Data.ComesBack,
        })];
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

    private IEnumerable<WorldItem> FindOwnTools(SceneObject[] parts)
    {
        var tables = FindTables(parts);
        return FindItems(parts).Where(i => i is { CanBeMade: true, PickupableItem: not null } && IsMissed(i) && IsOwn(HomeOf(i, open: null), parts)
            && !i.SceneObject.IsDoomed && !i.TryGet<PersistentItem>(out _) && !i.TryGet<IBecomesAnother>(out _)
            && !Array.Exists(tables, t => t.IsInStock(i.PickupableItem)) && !IsCarried(i)
            && !GrewThere(i) && !ownHolders.Contains(i.GetPropertyItem<AttachItem>()?.ParentPoint));
    }

    /// <summary>A cap comes back with its bottle only, and a hat with who wears it, unless it says that it would be missed by itself.</summary>
    private static bool IsMissed(WorldItem item) =>
        item.Data is { } kind && (kind.ComesBack || (!IsOfThing(item.Transform.Parent) && !AttachItem.IsItemAttachedToParent(item)));

    /// <summary>There is always another one. What a play needs may come anew on another day only: until then, it would be missed.</summary>
    private static bool GrewThere(WorldItem item) =>
        item.GetPropertyItem<AttachItem>() is { ParentPoint.MinChildCount: > 0 }
        || (item.Data is { ComesBack: true } ? item.GetAbove<IStocksItself>(includeInactive: true) is { RunsOut: false } stock && stock.ComesAnew(item) : ComesByItself(item));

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
        var missing = CountMissing();
        foreach (var holder in ownHolders)
            if (holder && IsBare(holder) && Fetch(holder.ChildPrefabs[0].Template)) holder.ForceRefill(immediate: true, playAudio: false);
        foreach (var own in ownTools)
        {
            if (own.Item) own.LastVisit = visit;
            if (own.Item || own.IsRenewed || (!own.IsNeeded && own.LastVisit == visit) || (own.Part && !own.Part.SceneObject.ActiveInHierarchy) || IsOneOff(own.AtFirst.Item) || !Fetch(own.AtFirst.Item.ID)) continue;

            if (own.Part is null && FindPotWithout(own.AtFirst.Item.ID) is { } pot)
            {
                pot.ForceRefill(immediate: true, playAudio: false);
                own.Item = pot.FirstAttachedItem?.WorldItem;
                continue;
            }
            var (position, rotation) = PoseOf(own.AtFirst);
            var tool = own.Item = own.AtFirst.Item.InstantiateItemFromSerializedInfo(position, rotation, own.Part ? own.Part : this.GetTransientSceneRoot());
            tool.Name = own.AtFirst.Name;
            // It may be the pot that is gone, but not its lid.
            foreach (var part in tool.AllBelow<WorldItem>())
                if (part != tool && !part.SceneObject.IsDoomed && part.Data.ComesBack && !Fetch(part.TemplateName)) DestroyNow(part.SceneObject);
            if (own.Part && own.Part.TryGet(out AttachPoint hook) && hook.IsFreeToBeParent && tool.TryGet(out AttachItem hung)) hung.ForceAttachTo(hook, playEffects: false, mute: true);
            else tool.PickupableItem.PhysicsItem.GoBesideOthers();
        }

        bool Fetch(string id)
        {
            if (missing.GetValueOrDefault(id) is var number && (number <= 0 || number + MissingElsewhere(id) - CountAsleep(id) <= 0)) return false;

            missing[id]--;
            return true;
        }
    }

    /// <summary>Nobody wants the cookie back that was bitten into.</summary>
    private LooseItem DescribeAsMade(WorldItem item) => new()
    {
        Item = new() { ID = item.TemplateName, RepresentsItemInstance = true, PropertyItemStates = [] },
        Name = item.Name,
        Position = Transform.ToLocalPoint(item.Transform.Position),
        Rotation = Transform.Rotation.Inverse * item.Transform.Rotation,
    };

    /// <summary>Put together where it lay, of a template that is no kind of its own.</summary>
    private static bool IsOneOff(WorldItemState item) => item.GetPrefab()?.Get<WorldItem>() is { Data: null };

    /// <summary>How many of each came with the places, less those that are there.</summary>
    private static Dictionary<string, int> CountMissing()
    {
        var missing = known.Value.SelectMany(static p => p.OwnIDs).CountBy(static id => id).ToDictionary();
        var tables = FindTables([.. known.Value.Select(static p => p.SceneObject.Scene).Distinct().SelectMany(static s => s.Roots)]);
        foreach (var item in WorldItemTrackingManager.Instance.AllWorldItems)
            if (missing.TryGetValue(item.TemplateName, out int number) && !GrewThere(item) && !Array.Exists(tables, t => t.IsInStock(item.PickupableItem))) missing[item.TemplateName] = number - 1;
        return missing;
    }

    /// <summary>Nobody has counted what has yet to wake, nor what that will hold.</summary>
    private static int CountAsleep(string id) =>
        World.Current.Scenes.FindAll<WorldItem>(includeInactive: true).Where(static i => !i.HasWoken)
            .Sum(i => i.StateToWakeWith is { } saved ? Count(saved, id) : i.TemplateName == id ? 1 : 0)
        + World.Current.Scenes.FindAll<AttachPoint>(includeInactive: true)
            .Where(p => p is { HasWoken: false, InitialChildCount: > 0 } && p.ChildPrefabs[0].Template == id && SavedOn(p.GetAbove<WorldItem>(includeInactive: true)?.StateToWakeWith) is null)
            .Sum(static p => p.InitialChildCount);

    private static int NumberOf(WorldItemData kind) => WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(kind, includeDisabled: true);

    /// <summary>Whether there is such a thing anywhere: of what a guest wins, there needn't be a second one.</summary>
    public static bool IsThere(SceneObject template) => NumberOf(WorldItemData.GetWorldItemDataOfPrefab(template)) > 0 || WaitsElsewhere(template.Template);

    /// <summary>In a place that is known from the saved game only, as nobody has been there yet.</summary>
    public static bool WaitsElsewhere(string id) => ItemsToCome.Any(i => Count(i, id) > 0);

    /// <summary>Fewer than none, if something was left there.</summary>
    private static int MissingElsewhere(string id) => ItemsToCome.Sum(i =>
        i.PropertyItemStates.SelectMany(static p => p.Properties).Where(static e => e.Key == nameof(Tools)).Sum(e => ((string[])e.Object).Count(t => t == id)) - Count(i, id));

    private static IEnumerable<WorldItemState> ItemsToCome => (SaveStateManager.Instance.SaveState?.SceneStates ?? []).SelectMany(static s => s.ItemsToCome);

    private static int Count(object saved, string id) => saved switch
    {
        LooseItem loose => Count(loose.Item, id),
        AttachItem._SerializedAttachment attached => Count(attached.ChildItemState, id),
        WorldItemState item => (item.ID == id ? 1 : 0) + item.PropertyItemStates.Sum(p => p.Properties.Concat(p.Fields).Sum(e => Count(e.Object, id))),
        Array list => list.Cast<object>().Sum(o => Count(o, id)),
        _ => 0,
    };

    private sealed class OwnTool
    {
        public WorldItem Item { get; set; }
        public LooseItem AtFirst { get; init; }

        /// <summary>Of the place: it may be shut.</summary>
        public Transform Part { get; init; }

        /// <summary>By a crate that fills itself.</summary>
        public bool IsRenewed { get; init; }

        /// <summary>For a play: even who stays gets it back.</summary>
        public bool IsNeeded { get; init; }

        /// <summary>On which it was still there.</summary>
        public int LastVisit { get; set; }
    }
}
