using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Remembers how the player left its scene: what lies about and where, and what has become of the furniture.</summary>
/// <remarks>What hangs on other things is saved with those.</remarks>
public partial class PlaceMemory : ChangesUnnoticed, IBuiltForEachSave
{
    private const float Unmoved = 0.02f; // metres that a thing settles by itself
    private const float AtHome = 0.3f, DoorStep = 2f, InOneHand = 0.2f;
    private const float LongestFall = 1f; // seconds

    // Set in the template. What has left the area is found where the tide washes it up.
    [Authored] private Bounds area;
    [Authored] private Transform washedUp;

    /// <summary>Out there, where a boat floats: what lies in it isn't adrift.</summary>
    [Authored] private Bounds mooring;

    private LooseItem[] savedLooseItems;
    private Fixture[] savedFixtures;
    private string[] savedSpots = [];

    /// <summary>What is laid to rest where it lay, each time the place wakes: else what hovers would fall, and what leans would tip.</summary>
    private readonly List<(Body Body, Vector3 Position, Quaternion Rotation, bool IsBorne)> sleepers = [];
    private readonly List<(WorldItem Item, string Host)> offers = [];
    private readonly List<(WorldItem Item, string Host, Vector3 Position, Quaternion Rotation)> hovering = [];
    private readonly List<PickupableItem> landing = []; // what has yet to come to rest, be it on others
    private readonly List<(PickupableItem Item, string PlayspaceLeft)> strays = [];
    private bool areAtRest;

    [SaveAndLoadSupportedClass]
    public class LooseItem
    {
        [SaveAndLoad] public WorldItemState Item;

        /// <summary>The name that its place has for it, of several of the kind.</summary>
        [SaveAndLoad] public string Name;
        [SaveAndLoad] public Vector3 Position;
        [SaveAndLoad] public Quaternion Rotation;

        /// <summary>It lies outside its place, in a neighbour that may wake first: its pose is seen from the scene, which may stand aside.</summary>
        [SaveAndLoad] public bool IsBeyond;

        /// <summary>It may lie on a brink: awake, it would fall at last. And what was in a hand waits there for it.</summary>
        [SaveAndLoad] public bool IsAsleep;

        /// <summary>It lies on something, and falls if that is gone.</summary>
        [SaveAndLoad] public bool IsBorne;

        /// <summary>On a slope, where it would roll off.</summary>
        [SaveAndLoad] public bool IsLaidDown;

        /// <summary>A camera waits where it was let go.</summary>
        [SaveAndLoad] public bool HangsInAir;

        /// <summary>The host who holds it out, and goes on doing so.</summary>
        [SaveAndLoad] public string OfferedBy;

        /// <summary>The host who has let it hover there, and may take it back.</summary>
        [SaveAndLoad] public string SentBy;

        /// <summary>The part of the place in which it lies, as a spot of a trail.</summary>
        [SaveAndLoad] public string Spot;

        /// <summary>The set of a counter with which it waits out of sight.</summary>
        [SaveAndLoad] public string Set;

        /// <summary>It was out of reach, thrown from there. None for what can be had.</summary>
        [SaveAndLoad] public string PlayspaceLeft;
    }

    /// <summary>An item that belongs to its place.</summary>
    [SaveAndLoadSupportedClass]
    public class Fixture
    {
        /// <summary>The names that lead to it.</summary>
        [SaveAndLoad] public string Way;
        [SaveAndLoad] public WorldItemState Item;
    }

    [SaveAndLoad]
    public LooseItem[] LooseItems
    {
        get
        {
            var items = FindLooseItems().ToArray(); // the guest may quit here each day, and never see it asleep
            return [.. items.Except(FindSurplus(items.Where(static i => IsLeftBehind(i, i.GetTransientSceneRoot())))).Select(Describe)];
        }
        set => savedLooseItems = value;
    }

    private LooseItem Describe(PickupableItem item)
    {
        var carrier = item.Transform.Parent?.Get<BotInventoryFlyoutItem>(); // what a host hands over hovers before the guest
        var (position, rotation) = carrier?.Destination ?? WhereLaidDown(item)
            ?? (FloorItemHoverManager.Instance.Alive?.WhereItLay(item) ?? item.Transform.Position, item.Transform.Rotation);
        var host = FindHostOffering(item);
        bool isHeld = carrier is not null || IsInHand(item) || host is not null, isBeyond = !Covers(position);
        var frame = FrameOf(isBeyond);
        return new()
        {
            Item = item.WorldItem.BuildWorldItemState(representsInstance: true),
            Name = item.Name,
            Position = frame.ToLocalPoint(position),
            Rotation = frame.Rotation.Inverse * rotation,
            IsBeyond = isBeyond,
            IsAsleep = isHeld || (item.Rigidbody != null && item.Rigidbody.IsAtRest)
                || (!areAtRest && sleepers.Exists(s => s.Body == item.Rigidbody)), // the guest quits before it was laid to rest
            IsBorne = !isHeld && item.Rigidbody is { HangsInAir: false } body && !sleepers.Exists(s => s.Body == body && !s.IsBorne),
            IsLaidDown = item.Rigidbody is { IsLaidDown: true },
            OfferedBy = NameOf(host),
            SentBy = NameOf(carrier?.Host),
            HangsInAir = item.Get<IHangsInAir>() is { HangsInAir: true },
            Spot = PlacePart.Of(item)?.Name,
            Set = item.WorldItem.SetPutAside,
            PlayspaceLeft = isHeld ? null : ItemRetrievalManager.Instance.Alive?.FindPlayspaceLeft(item) ?? strays.Find(s => s.Item == item).PlayspaceLeft,
        };
    }

    private (Vector3 Position, Quaternion Rotation) PoseOf(LooseItem item)
    {
        var frame = FrameOf(item.IsBeyond);
        return (frame.ToWorldPoint(item.Position), frame.Rotation * item.Rotation);
    }

    private Transform FrameOf(bool isBeyond) => isBeyond ? this.GetSceneRoot() : Transform;

    private static string NameOf(Bot host) => host?.Get<UniqueObject>()?.UniqueObjectData?.UniqueName;

    public static Bot FindHostOffering(PickupableItem item) =>
        item.OfferedBy.Alive is BotInventoryController keeper && keeper.IsHoldingOut(item.WorldItem) ? keeper.GetAbove<Bot>(includeInactive: true) : null;

    /// <summary>The parts of the place, as the spots of a trail: each has things of its own, of which none may be left.</summary>
    [SaveAndLoad]
    public string[] Spots
    {
        get => [.. FindSpots().Select(static s => s.Name)];
        set => savedSpots = value ?? [];
    }

    [SaveAndLoad]
    public Fixture[] Fixtures
    {
        get => [.. FindFixtures().Select(static i => new Fixture { Way = WayTo(i.Transform), Item = i.BuildWorldItemState(representsInstance: false) })];
        set => savedFixtures = value;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (savedLooseItems is not null) PutBack(savedLooseItems);
        if (savedFixtures is not null)
        {
            var states = savedFixtures.DistinctBy(static f => f.Way).ToDictionary(static f => f.Way, static f => f.Item);
            var known = new HashSet<WorldItem>();
            for (int round = 0; round < 2 && states.Count > 0; round++) // the second one for what furniture has brought with it
                foreach (var fixture in FindFixtures().Where(known.Add).ToArray())
                    if ((states.Remove(WayTo(fixture.Transform), out var state) ? state : FindMoved(fixture.Transform)) is { } left)
                        left.ApplyStateToExistingWorldItem(fixture);
        }
        (savedLooseItems, savedFixtures) = (null, null);
    }

    /// <summary>What lies there is found there again.</summary>
    public bool Covers(Vector3 position) => Transform.ToLocalPoint(position) is var place && (area.Contains(place) || mooring.Contains(place));

    protected override void OnCreated()
    {
        base.OnCreated();
        memories.Value.Add(this);
        SaveStateManager.Instance.OnWillRestoreItem += ItemWillBeRestored;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TimeManager.Invoke(ShareOut, 0.001f);
        TeleportManager.Instance.OnTeleport += Teleported;
        visit++;
        TimeManager.Invoke(BringToolsBack, SettlingTime);
        if (areAtRest) sleepers.RemoveAll(static s => !s.Body || Vector3.Distance(s.Body.Transform.Position, s.Position) > Unmoved);
        if (sleepers.Count + landing.Count + offers.Count + strays.Count > 0) Start(LayToRest());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnTeleport -= Teleported;
        TimeManager.CancelInvoke(BringToolsBack);
        TakeLooseThingsIn();
        TimeManager.Invoke(ShareOut, 0.001f); // also what a host or a machine lets go of now
        TimeManager.Invoke(ClearSurplus, 0.002f);
    }

    protected override void OnDestroyed()
    {
        memories.Value.Remove(this);
        SaveStateManager.Instance?.OnWillRestoreItem -= ItemWillBeRestored;
        TimeManager.CancelInvoke(ShareOut);
        TimeManager.CancelInvoke(ClearSurplus);
        base.OnDestroyed();
    }

    private void PutBack(LooseItem[] items)
    {
        var authored = FindLooseItems().Where(i => !IsBrought(i) && (PlacePart.Of(i) is not { } known || savedSpots.Contains(known.Name))).ToList();
        var taken = TakeAuthored(items, authored);
        // At once: there is room for one of each unique thing.
        foreach (var item in authored) DestroyNow(item.SceneObject);
        Lay(items, taken);
    }

    private void Lay(LooseItem[] items, Dictionary<LooseItem, PickupableItem> taken)
    {
        var places = FindPlaces(SceneObject.Scene);
        var heaps = new List<(Vector3 Lost, Vector3 Found)>();
        areAtRest = false;
        var all = items.ToList();
        for (int i = 0; i < all.Count; i++)
        {
            var item = all[i];
            var known = taken.GetValueOrDefault(item) ?? FindStocked(item);
            if (known is null && FindComeAlong(item.Item) is { } there)
            {
                all.AddRange(TakeOff(item, there));
                continue;
            }

            if (known is null && IsLaidOutAnew(item)) continue;

            var (position, rotation) = PoseOf(item);
            bool isHere = Array.Exists(places, p => p.Covers(position)) // or below, in a neighbour's garden
                || (known is not null && Vector3.Distance(known.Transform.Position, position) < AtHome) // where it came with the place
                || (item.IsAsleep && area.DistanceSquared(Transform.ToLocalPoint(position)) < DoorStep * DoorStep) // or just beside it
                || IsInPlaceToCome(position);
            if (!isHere)
            {
                (position, rotation) = known?.Get<ObjectGravityScalar>() is not null
                    ? (known.Transform.Position, known.Transform.Rotation) // no tide brings back what drifted off: it begins anew
                    : (WashUp(position, heaps), item.IsAsleep ? rotation : washedUp.Rotation);
            }
            var thing = known is null
                ? item.Item.InstantiateItemFromSerializedInfo(position, rotation, this.GetTransientSceneRoot())?.PickupableItem
                : Restore(known, item.Item, position, rotation);
            if (thing == null) continue;

            if (known is null && item.Name is not null) thing.Name = item.Name; // what came with the place has its own
            if (item.Set is { } set) thing.WorldItem.PutAside(set);
            else
            {
                landing.Add(thing);
                if (isHere && thing.Rigidbody is { } body) LetLie(thing, body, item, position, rotation);
            }
            if (FindSpots().FirstOrDefault(s => s.Name == item.Spot) is { } spot) thing.Transform.SetParent(spot.Storage);
        }
        if (IsActive) Start(LayToRest());
    }

    private void LetLie(PickupableItem thing, Body body, LooseItem item, Vector3 position, Quaternion rotation)
    {
        if (item.HangsInAir || item.OfferedBy is not null) body.IsKinematic = true;
        else if (item.IsAsleep) sleepers.Add((body, position, rotation, item.IsBorne));
        if (item.IsLaidDown) body.IsLaidDown = true;
        if (item.OfferedBy is { } host) offers.Add((thing.WorldItem, host));
        if (item.SentBy is { } sender) hovering.Add((thing.WorldItem, sender, position, rotation));
        if (item.PlayspaceLeft is { } left) strays.Add((thing, left));
    }

    /// <summary>The cup that a rack has put where the guest filled one.</summary>
    private PickupableItem FindStocked(LooseItem item)
    {
        var place = PoseOf(item).Position;
        foreach (var stock in Transform.Parent.AllBelow<IStocksItself>())
            foreach (var thing in ((Component)stock).AllBelow<PickupableItem>())
                if (thing.SceneObject.Template == item.Item.ID && Vector3.Distance(thing.Transform.Position, place) < Unmoved) return thing;
        return null;
    }

    /// <summary>Older games kept what its place lays out by now, and knew no kind for it.</summary>
    private bool IsLaidOutAnew(LooseItem item) => IsNoKind(item.Item.ID)
        && Array.Exists(Transform.Parent.AllBelow<ILaidOutAnew>(), t => t.IsLaidOutAnew && ((Component)t).Name == item.Name);

    /// <summary>One above the other, so that they fall onto a heap; but what lay in a bowl comes down with it.</summary>
    private Vector3 WashUp(Vector3 position, List<(Vector3 Lost, Vector3 Found)> heaps)
    {
        int heap = heaps.FindIndex(h => Vector3.Distance(h.Lost, position) < InOneHand);
        if (heap < 0)
        {
            heap = heaps.Count;
            heaps.Add((position, washedUp.Position + (0.2f * heap * Vector3.Up)));
        }
        return position - heaps[heap].Lost + heaps[heap].Found;
    }

    /// <summary>Games and machines know the things that came with the place: pins, weights, what belongs to a
    /// play. So these are used again, but for what is put together of others.</summary>
    /// <param name="authored">Keeps those that nobody saved.</param>
    private static Dictionary<LooseItem, PickupableItem> TakeAuthored(LooseItem[] items, List<PickupableItem> authored)
    {
        var taken = new Dictionary<LooseItem, PickupableItem>();
        foreach (bool byName in (bool[])[true, false])
            foreach (var item in items)
            {
                if (taken.ContainsKey(item) || authored.Find(i => IsSame(i, item) && (!byName || i.Name == item.Name)) is not { } match) continue;

                taken[item] = match;
                authored.Remove(match);
            }
        return taken;

        static bool IsSame(PickupableItem authored, LooseItem saved) =>
            (authored.WorldItem.TemplateName == saved.Item.ID || WasOfCommonTemplate(authored, saved))
            && authored.WorldItem.GetPropertyItem<AttachItem>()?.AttachPoints.Exists(static p => p.HasChildren) != true
            && (authored.Get<UniqueObject>()?.UniqueObjectData?.UniqueName ?? "") == (saved.Item.UniqueName ?? "");
    }

    /// <summary>In older games, and only its place told it to come back.</summary>
    private static bool WasOfCommonTemplate(PickupableItem authored, LooseItem saved) => authored.Name == saved.Name && authored.TryGet<ComesBack>(out _)
        && saved.Item.GetPropertyItemStateByType(typeof(ComesBack).AssemblyQualifiedName) is not null;

    private PickupableItem Restore(PickupableItem thing, WorldItemState state, Vector3 position, Quaternion rotation)
    {
        // What still lies where it came stays below whatever rules over it, a locked door for one.
        if (Vector3.Distance(thing.Transform.Position, position) > Unmoved)
        {
            thing.Transform.SetParent(this.GetTransientSceneRoot());
            thing.Enabled = true;
            if (thing.TryGet(out ChangeKinematicWhenGrabbed post)) post.BeAsLeftByHand();
        }
        if (thing.Rigidbody is { } body) body.SetPose(position, rotation);
        else thing.Transform.SetPose(position, rotation);
        if (!isOfOlderGame && thing.TryGet<Origin>(out _)) Origin.Set(thing.WorldItem, null); // it may be another one that lay here
        state.ApplyStateToExistingWorldItem(thing.WorldItem);
        return thing;
    }

    /// <summary>Once drawers and lids stand as they were left: until then, what lies in a heap pushes its neighbours about.</summary>
    private IEnumerator LayToRest()
    {
        yield return null;
        yield return null;

        foreach (var (item, host) in offers)
            if (item && UniqueObjectManager.Instance.Find(host)?.Get<Bot>() is { } bot)
                bot.InventoryController.EjectItem(item, new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
            else item.PutIntoWorld();
        offers.Clear();
        foreach (var (item, host, position, rotation) in hovering)
            if (item && UniqueObjectManager.Instance.Find(host)?.Get<Bot>() is { } bot) bot.InventoryController.LetHover(item, position, rotation);
        hovering.Clear();
        foreach (var thing in landing)
            if (thing) thing.WorldItem.GetPropertyItem<BreakableItem>()?.Protect(LongestFall);
        landing.Clear();
        while (Time.Scale <= 0f) yield return null; // while a guest is on the way here, time stands still, and nothing falls
        sleepers.RemoveAll(static s => !s.Body || s.Body.IsKinematic); // a machine has taken it in
        foreach (var (body, position, rotation, _) in sleepers)
        {
            body.SetPose(position, rotation);
            body.Halt();
        }
        yield return Wait.PhysicsStep; // they have to feel what they lie on, or that would wake them

        sleepers.RemoveAll(static s => !s.Body || (s.IsBorne && Falls(s.Body)));
        for (int i = 0; i < sleepers.Count; i++)
        {
            bool falls = Falls(sleepers[i].Body); // though it may touch something
            sleepers[i].Body.Sleep();
            sleepers[i] = sleepers[i] with { IsBorne = !falls && !sleepers[i].Body.HangsInAir };
        }
        areAtRest = true;
        foreach (var (item, left) in strays)
            if (item) ItemRetrievalManager.Instance.ProcessRestoredStray(item, left);
        strays.Clear();
    }

    /// <summary>After a single step: what leans or lies on a slope is slower.</summary>
    private static bool Falls(Body body) =>
        Vector3.Dot(body.Velocity, Physics.Gravity) > 0.75f * Physics.Gravity.LengthSquared * Time.StepLength;

    /// <summary>Of unique things, the one counts that the player has.</summary>
    private static SceneObject FindComeAlong(WorldItemState item) =>
        item.IsUnique ? UniqueObjectManager.Instance.Find(item.UniqueName)?.SceneObject : null;

    /// <summary>What the player had put onto one that stayed behind, as a photo on the camera.
    /// What such a thing always wears, the other one has, too.</summary>
    private static IEnumerable<LooseItem> TakeOff(LooseItem left, SceneObject there) =>
        (SavedOn(left.Item) ?? [])
            .Where(a => there.TryGet(out AttachItem wearer) && wearer.AttachPoints.Exists(p => p.Name == a.ParentPointName && p.ChildPrefabs.Count == 0))
            .Select(a => new LooseItem { Item = a.ChildItemState, Position = left.Position, Rotation = left.Rotation, IsBeyond = left.IsBeyond });

    private static AttachItem._SerializedAttachment[] SavedOn(WorldItemState item) =>
        item?.GetPropertyStateValueByKey(typeof(AttachItem).AssemblyQualifiedName, nameof(AttachItem.SerializedChildAttachments)) as AttachItem._SerializedAttachment[];
}
