using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static Belongings;

/// <summary>Remembers how the player left its scene: what lies about and where, and what has become of the furniture.</summary>
/// <remarks>What hangs on other things is saved with those.</remarks>
public class PlaceMemory : ChangesUnnoticed, IBuiltForEachSave
{
    internal const float InOneHand = 0.2f; // metres
    private const float NextFrame = 0.001f; // seconds
    private const float SettlingTime = 0.5f; // seconds, until what a hand brings has arrived

    private static readonly PerWorld<int> LastBroughtBackIn = new(); // frame

    // Set in the template. What has left the area is found where the tide washes it up.
    [Authored] private Bounds area;
    [Authored] private Transform washedUp;

    /// <summary>Out there, where a boat floats: what lies in it isn't adrift.</summary>
    [Authored] private Bounds mooring;

    private LooseItem[] savedLooseItems;
    private Fixture[] savedFixtures;
    private string[] savedSpots = [];

    private readonly Resting resting = new();
    private OwnTools OwnTools => field ??= new(this);
    private PuttingBack PuttingBack => field ??= new(this, resting);
    internal Surplus Surplus => field ??= new(this);

    internal Bounds Area => area;
    internal Transform WashedUp => washedUp;
    internal ScenePlace Home => GetAbove<ScenePlace>(includeInactive: true);
    internal bool IsVisited => SceneObject.ActiveInHierarchy;

    /// <summary>In such a game, no thing says where it came from.</summary>
    internal bool IsOfOlderGame { get; private set; }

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

        /// <summary>The part of the place in which it lies, as a spot of a trail.</summary>
        [SaveAndLoad] public string Spot;

        /// <summary>The set of a counter with which it waits out of sight.</summary>
        [SaveAndLoad] public string Set;

        // The rest says how it lies there.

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
            var items = FindLooseItems(this).ToArray();
            return [.. items.Except(Surplus.FindAmong(items)).Select(Describe)]; // the guest may quit here each day, and never see it asleep
        }
        set => savedLooseItems = value;
    }

    internal LooseItem Describe(PickupableItem item)
    {
        var (position, rotation) = WhereToFind(item);
        bool isBeyond = !Covers(position);
        var frame = FrameOf(isBeyond);
        var described = new LooseItem
        {
            Item = item.WorldItem.BuildWorldItemState(representsInstance: true),
            Name = item.Name,
            Position = frame.ToLocalPoint(position),
            Rotation = frame.Rotation.Inverse * rotation,
            IsBeyond = isBeyond,
            Spot = PlacePart.Of(item)?.Name,
            Set = item.WorldItem.SetPutAside,
        };
        resting.Describe(item, described);
        return described;
    }

    internal (Vector3 Position, Quaternion Rotation) PoseOf(LooseItem item)
    {
        var frame = FrameOf(item.IsBeyond);
        return (frame.ToWorldPoint(item.Position), frame.Rotation * item.Rotation);
    }

    private Transform FrameOf(bool isBeyond) => isBeyond ? this.GetSceneRoot() : Transform;

    /// <summary>The parts of the place, as the spots of a trail: each has things of its own, of which none may be left.</summary>
    [SaveAndLoad]
    public string[] Spots
    {
        get => [.. FindSpots().Select(static s => s.Name)];
        set => savedSpots = value ?? [];
    }

    internal IEnumerable<PlacePart> FindSpots() => Home?.AllBelow<PlacePart>(includeInactive: true) ?? [];

    [SaveAndLoad]
    public Fixture[] Fixtures
    {
        get => [.. FindFixtures(this).Select(static i => new Fixture { Way = WayTo(i.Transform), Item = i.BuildWorldItemState(representsInstance: false) })];
        set => savedFixtures = value;
    }

    /// <summary>Known in older games only.</summary>
    [SaveAndLoad]
    public string[] Tools
    {
        get => IsOfOlderGame ? [] : null; // until what is missing has come back
        set => IsOfOlderGame = value is not null;
    }

    void IBuiltForEachSave.LookAround() => LookAround(this);

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (savedLooseItems is not null) PuttingBack.PutBack(savedLooseItems, savedSpots);
        if (savedFixtures is not null)
        {
            var states = savedFixtures.DistinctBy(static f => f.Way).ToDictionary(static f => f.Way, static f => f.Item);
            var known = new HashSet<WorldItem>();
            for (int round = 0; round < 2 && states.Count > 0; round++) // the second one for what furniture has brought with it
                foreach (var fixture in FindFixtures(this).Where(known.Add).ToArray())
                    if ((states.Remove(WayTo(fixture.Transform), out var state) ? state : FindMoved(fixture.Transform)) is { } left)
                        left.ApplyStateToExistingWorldItem(fixture);
        }
        (savedLooseItems, savedFixtures) = (null, null);
    }

    /// <summary>From a time when the place was a scene of its own.</summary>
    private WorldItemState FindMoved(Transform fixture)
    {
        string place = WayTo(Transform.Parent) + "/", way = WayTo(fixture);
        return way.StartsWith(place) ? savedFixtures.FirstOrDefault(f => f.Way[(f.Way.IndexOf('/') + 1)..] == way[place.Length..])?.Item : null;
    }

    /// <summary>What lies there is found there again.</summary>
    public bool Covers(Vector3 position) => Transform.ToLocalPoint(position) is var place && (area.Contains(place) || mooring.Contains(place));

    /// <summary>Whether the guest has such a thing, or finds it in this place: of what one wins, there needn't be a second one there.</summary>
    public static bool IsThere(SceneObject template, ScenePlace place)
    {
        var (kind, memory) = (WorldItemData.GetWorldItemDataOfPrefab(template), place.GetBelow<PlaceMemory>());
        return World.Current.Scenes.FindAll<WorldItem>(includeInactive: true).Any(i => i.Data == kind && !i.SceneObject.IsDoomed && memory.OwnTools.IsAtHand(i));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Neighbours.Join(this);
        SaveStateManager.Instance.OnWillRestoreItem += ItemWillBeRestored;
    }

    /// <summary>The tape in a recorder may be back before the place itself is: by then, it would seem to be one more.</summary>
    private void ItemWillBeRestored()
    {
        if (!World.Current.IsAwakening) OwnTools.Note();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TimeManager.Invoke(TidyUp, NextFrame);
        TeleportManager.Instance.OnTeleport += Teleported;
        OwnTools.BeginVisit();
        Start(resting.LayToRest());
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        OwnTools.Note();
        foreach (var strays in PlacesToCome.GiveStrays(this)) PuttingBack.Lay(strays, []);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnTeleport -= Teleported;
        TimeManager.CancelInvoke(BringToolsBack);
        Neighbours.TakeLooseThingsIn(this);
        TimeManager.Invoke(TidyUp, NextFrame); // also what a host or a machine lets go of now
    }

    protected override void OnDestroyed()
    {
        Neighbours.Leave(this);
        SaveStateManager.Instance?.OnWillRestoreItem -= ItemWillBeRestored;
        TimeManager.CancelInvoke(TidyUp);
        base.OnDestroyed();
    }

    /// <summary>First, each thing goes to the place where it lies. Only then a place knows of what it has too much, and what it lacks.</summary>
    private void TidyUp()
    {
        Neighbours.ShareOut(this);
        if (IsVisited) TimeManager.Invoke(BringToolsBack, SettlingTime);
        else if (!IsDoomed) Surplus.Clear(); // nobody sees them go
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (from == null || !ReferenceEquals(from.GetAbove<ScenePlace>(includeInactive: true), Home)) OwnTools.BeginVisit();
        TimeManager.Invoke(BringToolsBack, SettlingTime);
    }

    private void BringToolsBack()
    {
        if (!IsVisited) return;

        if (MultiSceneController.Instance.IsChangingSceneOrLoadingGroup)
        {
            TimeManager.Invoke(BringToolsBack, SettlingTime);
            return;
        }
        // To look at all that there is takes a while: of neighbours that wake together, each does it in a frame of its own.
        if (LastBroughtBackIn.Value == Time.FrameCount)
        {
            TimeManager.Invoke(BringToolsBack, NextFrame);
            return;
        }
        LastBroughtBackIn.Value = Time.FrameCount;
        OwnTools.BringBack();
        IsOfOlderGame = false;
    }
}
