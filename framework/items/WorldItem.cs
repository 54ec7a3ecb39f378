using QuillfenVR.Audio;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Who an interactive object is: its kind, its behaviours by type, and what others make of its colour, surface and name.</summary>
/// <remarks>A destroyed item equals null, as everything of the engine does.</remarks>
[CreateAssetPathDataLookup]
public partial class WorldItem : Component
{
    private static readonly Type PROPERTYITEM_TYPE = typeof(PropertyItem);

    private readonly Dictionary<int, PropertyItem> registeredPropertyItems = [];
    [Authored] private WorldItemData worldItemData;
    [Authored] private GrabbableItem grabbableItem;

    private readonly LensManager<Color> overallColorLensManager = new(static colors => LensUtils.CombineColors(colors, Color.White));
    private readonly LensManager<SurfaceTypeData> surfaceTypeDataLensManager = new(static types => LensUtils.MostRecentObject(types));
    private readonly LensManager<AffixAndType> itemNameLensManager = new(static affixes => LensUtils.CombineAffixAndTypes(affixes));
    private readonly LensManager<string> itemDescriptionLensManager = new(static texts => LensUtils.MostRecentString(texts));

    /// <summary>Whether somebody needs this item right now, so that it must not be tidied away.</summary>
    public readonly LensManager<bool> importantLens = new(static requests => LensUtils.AnyTrue(requests));

    private string cachedItemName = "";
    private bool registeredAsExisting, registeredAsEnabled, wokeWithoutKind;
    private WorldItemState lastGeneratedState;
    private WorldItem builtInto;
    private WorldItemData firstKind; // an ice lolly may be a stick by now

    public event Action<PropertyItem> OnPropertyItemChangedState;

    /// <summary>A behaviour was enabled (true) or disabled.</summary>
    public event Action<PropertyItem, bool> OnPropertyItemEnableChange;
    public event Action<WorldItem> OnWorldItemDataWillChange;
    public event Action<WorldItem> OnWorldItemDataHasChanged;
    public event Action<PropertyItem> OnPropertyItemRegister;
    public event Action<PropertyItem> OnPropertyItemUnRegister;

    public WorldItemData Data => worldItemData;
    public IReadOnlyDictionary<int, PropertyItem> RegisteredPropertyItems => registeredPropertyItems;

    /// <summary>Each behaviour once; the registry also names it by its base classes.</summary>
    internal IEnumerable<PropertyItem> PropertyItems =>
        registeredPropertyItems.Where(static e => e.Key == TypeKey.Of(e.Value.GetType())).Select(static e => e.Value);
    public GrabbableItem GrabbableItem => grabbableItem;
    public PickupableItem PickupableItem => grabbableItem as PickupableItem;
    public bool HasStartRun { get; private set; }

    /// <summary>Until then, nobody counts it.</summary>
    public bool HasWoken { get; private set; }

    /// <summary>What was saved of an item that has yet to wake.</summary>
    public WorldItemState StateToWakeWith { get; private set; }

    /// <summary>A saved game is giving it its behaviours, and what hangs on it.</summary>
    public bool IsBeingRestored { get; internal set; }

    /// <summary>The saved game has just hung this on it, as it was.</summary>
    public bool IsGettingBack(WorldItem child) => IsBeingRestored && child.GetPropertyItem<AttachItem>() is { IsRestored: true };

    /// <summary>Out of sight, but not lost.</summary>
    public bool IsPutAside { get; internal set; }

    /// <summary>Only a core, a stick or an opened can is there.</summary>
    public bool IsLeftover => Get<IUsedUp>() is { IsUsedUp: true };

    /// <summary>The set of things with which it waits, if it does.</summary>
    public string SetPutAside { get; internal set; }

    /// <summary>The saved state must be rebuilt before it is used.</summary>
    public bool IsDirty { get; private set; } = true;

    public Color OverallColor => overallColorLensManager.CachedResult;
    public SurfaceTypeData SurfaceTypeData => surfaceTypeDataLensManager.CachedResult;
    public string ItemName => cachedItemName;
    public string ItemDescription => itemDescriptionLensManager.CachedResult;
    public static bool IsImportant(WorldItem item) => item.importantLens.CachedResult;

    /// <summary>Tells the world what happened to this item.</summary>
    public void Report(string verb)
    {
        if (worldItemData != null) WorldEventsManager.Instance?.EventOccurredSingleItem(worldItemData, verb);
    }

    /// <summary>It was built into another item, as a boat into its rail, and no template makes the
    /// like of it. What only lies in a crate is no part of that.</summary>
    public bool IsPart => (HasWoken ? builtInto : FindOwner()).Alive is { } owner && Transform.IsBelow(owner.Transform) && !HasTemplate;

    /// <summary>Whether it can't come along to other places, into the backpack or to a host: a part of something
    /// bigger, or a thing that nothing could make anew.</summary>
    public bool StaysInPlace => IsPart || !CanBeMade || TryGet<BelongsToPlace>(out _);

    /// <summary>Whether a saved game could make it anew.</summary>
    public bool CanBeMade => SerializationHelper.HasTemplate(TemplateName);

    public string TemplateName => SceneObject.Template ?? SerializationHelper.GetFormattedWorldItemID(Name);

    private bool HasTemplate => SceneObject.Template is { } name
        && Assets.Load<SceneObject>(SerializationHelper.GetResourcesPathOfAssetFromName<WorldItem>(name)) is { } template
        && WorldItemData.GetWorldItemDataOfPrefab(template) == (firstKind ?? worldItemData);

    protected override void OnCreated()
    {
        HasWoken = true;
        builtInto = FindOwner();
        SetupLensManagersBasedOnCurrentWID();
        ReportExisting();
        firstKind = worldItemData;
        wokeWithoutKind = worldItemData == null;
    }

    protected override void OnEnabled()
    {
        (IsPutAside, SetPutAside) = (false, null);
        ReportEnabled();
    }

    protected override void OnStarted()
    {
        HasStartRun = true;
        if (StateToWakeWith is not { } state) return;

        StateToWakeWith = null;
        state.ApplyStateToExistingWorldItem(this);
    }

    protected override void OnDisabled()
    {
        if (!registeredAsEnabled) return;

        registeredAsEnabled = false;
        WorldItemTrackingManager.Instance?.InternalItemBecameDisabled(worldItemData, isBeingSwitched: false);
    }

    protected override void OnDestroyed()
    {
        if (!WorldItemTrackingManager.Instance) return;

        if (worldItemData == null)
        {
            if (wokeWithoutKind) Log.Error($"World Item {Name} has NULL World Item Data", SceneObject);
            return;
        }
        // An item can be counted as enabled without ever having been active: its kind was set while it slept.
        OnDisabled();
        if (registeredAsExisting) WorldItemTrackingManager.Instance.ItemDestroyed(this, isBeingSwitched: false, suppressEvents: false);
        registeredAsExisting = false;
    }

    private WorldItem FindOwner() => Transform.Parent?.GetAbove<WorldItem>(includeInactive: true);

    // ---- behaviours ----

    /// <summary>The behaviour of a type, or null. A behaviour is also found by the classes it derives from.</summary>
    public T GetPropertyItem<T>() where T : PropertyItem => (T)GetPropertyItem(TypeKey<T>.Value);

    public PropertyItem GetPropertyItem(Type type) => GetPropertyItem(TypeKey.Of(type));

    private PropertyItem GetPropertyItem(int key) => registeredPropertyItems.GetValueOrDefault(key);

    public void RegisterPropertyItem(PropertyItem behaviour)
    {
        var type = behaviour.GetType();
        if (!registeredPropertyItems.TryAdd(TypeKey.Of(type), behaviour))
        {
            Log.Error($"The same PropertyItem is used twice on {Name}: {behaviour}", SceneObject);
            return;
        }
        behaviour.OnPropertyStateChanged += PropertyItem_OnPropertyStateChanged;
        behaviour.OnEnableChange += PropertyItem_OnEnableChange;
        for (var at = type.BaseType; ShouldRegister(at); at = at.BaseType)
        {
            if (!registeredPropertyItems.TryAdd(TypeKey.Of(at), behaviour))
                Log.Error($"Multiple PropertyItems tried to register as {at.Name} on {Name}: {behaviour}", SceneObject);
        }
        IsDirty = true;
        OnPropertyItemRegister?.Invoke(behaviour);
    }

    public void UnregisterPropertyItem(PropertyItem behaviour)
    {
        var type = behaviour.GetType();
        if (!registeredPropertyItems.TryGetValue(TypeKey.Of(type), out var registered) || !ReferenceEquals(registered, behaviour)) return;

        registeredPropertyItems.Remove(TypeKey.Of(type));
        for (var at = type.BaseType; ShouldRegister(at); at = at.BaseType)
        {
            if (ReferenceEquals(GetPropertyItem(at), behaviour)) registeredPropertyItems.Remove(TypeKey.Of(at));
        }
        behaviour.OnPropertyStateChanged -= PropertyItem_OnPropertyStateChanged;
        behaviour.OnEnableChange -= PropertyItem_OnEnableChange;
        IsDirty = true;
        OnPropertyItemUnRegister?.Invoke(behaviour);
    }

    private static bool ShouldRegister(Type type) => type != null && !type.IsGenericType && type != PROPERTYITEM_TYPE;

    private void PropertyItem_OnPropertyStateChanged(PropertyItem behaviour)
    {
        IsDirty = true;
        OnPropertyItemChangedState?.Invoke(behaviour);
    }

    private void PropertyItem_OnEnableChange(PropertyItem behaviour, bool enabled) => OnPropertyItemEnableChange?.Invoke(behaviour, enabled);

    // ---- kind ----

    /// <summary>Turns the item into another kind, as when dough becomes bread.</summary>
    public void ManualSetData(WorldItemData data)
    {
        if (ReferenceEquals(data, worldItemData)) return;

        // Zones must not see the item leave and enter while it is neither kind.
        var body = Get<Body>();
        bool restoreCollisions = body != null && body.DetectsCollisions;
        if (restoreCollisions) body.DetectsCollisions = false;

        OnWorldItemDataWillChange?.Invoke(this);
        if (worldItemData != null)
        {
            var tracking = WorldItemTrackingManager.Instance;
            if (registeredAsEnabled) tracking.InternalItemBecameDisabled(worldItemData, isBeingSwitched: true);
            if (registeredAsExisting) tracking.ItemDestroyed(this, isBeingSwitched: true, suppressEvents: false);
            registeredAsEnabled = registeredAsExisting = false;
        }
        worldItemData = data;
        wokeWithoutKind = false;
        if (data != null)
        {
            SetupLensManagersBasedOnCurrentWID();
            ReportExisting();
            ReportEnabled();
        }
        else Log.Error($"ManualSetData set a worlditemdata to null, this should never happen: {this}", SceneObject);

        OnWorldItemDataHasChanged?.Invoke(this);
        if (restoreCollisions) body.DetectsCollisions = true;
        IsDirty = true;
    }

    /// <summary>Counts the item once it has a kind: only what was counted may be taken back.</summary>
    private protected void ReportExisting()
    {
        if (registeredAsExisting || worldItemData == null) return;

        registeredAsExisting = true;
        WorldItemTrackingManager.Instance.ItemAwoke(this);
    }

    private void ReportEnabled()
    {
        if (registeredAsEnabled || worldItemData == null) return;

        registeredAsEnabled = true;
        WorldItemTrackingManager.Instance.InternalItemBecameEnabled(worldItemData);
    }

    // ---- saving ----

    public WorldItemState BuildWorldItemState() => BuildWorldItemState(lastGeneratedState is { RepresentsItemInstance: true });
    public WorldItemState BuildWorldItemState(bool representsInstance) => BuildWorldItemState(representsInstance, out _);

    /// <summary>The item's saved state, rebuilt if it is out of date. It is one object, updated in place.</summary>
    public WorldItemState BuildWorldItemState(bool representsInstance, out bool wasDirty)
    {
        if (StateToWakeWith is { } asleep)
        {
            wasDirty = false;
            asleep.RepresentsItemInstance = representsInstance;
            return asleep;
        }
        wasDirty = IsDirty;
        if (IsDirty)
        {
            lastGeneratedState ??= new WorldItemState();
            SceneObject.RemoveCloneFromName();
            lastGeneratedState.UpdateContents(this, Name, representsInstance);
            IsDirty = false;
        }
        lastGeneratedState.RepresentsItemInstance = representsInstance;
        return lastGeneratedState;
    }

    /// <summary>What has never been awake has no behaviours yet that could take a state, unless others
    /// set them up before their time. It gets the state as it wakes.</summary>
    internal bool KeepsForWaking(WorldItemState state)
    {
        if (HasWoken || Array.TrueForAll(SceneObject.All<PropertyItem>(), b => ReferenceEquals(GetPropertyItem(b.GetType()), b))) return false;

        StateToWakeWith = state;
        return true;
    }

    /// <summary>All that was saved of the item is back, which can be nothing.</summary>
    internal void CompleteDeserialization()
    {
        foreach (var behaviour in PropertyItems.ToArray()) behaviour.CompleteDeserialization();
    }

    /// <summary>A new item from this one's template, with or without what has become of this one.</summary>
    public WorldItem InstantiateCopy(Vector3 position, Quaternion rotation, Transform parent, bool includeState) =>
        BuildWorldItemState(representsInstance: true).Copy().InstantiateItemFromSerializedInfo(position, rotation, parent, includeState);

    /// <summary>Development check: reports behaviours that changed without saying so.</summary>
    public void ValidateDirtyState(bool representsInstance)
    {
        if (IsDirty) return;

        if (lastGeneratedState == null)
        {
            Log.Error($"{Name}'s WorldItem was is not marked as dirty, but no WorldItemState was ever generated for it. This should be impossible.", SceneObject);
            IsDirty = true;
            return;
        }
        var actual = new WorldItemState();
        actual.UpdateContents(this, Name, representsInstance, isAnew: true);
        actual.ID = lastGeneratedState.ID;
        if (actual.ToString() == lastGeneratedState.ToString()) return;

        Log.Error($"State of {Name} wasn't dirtied correctly. StateChanged() must be called when the following state information changes. "
            + $"{actual.GetListOfDifferences(lastGeneratedState)}\n\n\nFull state dump (actual):\n\n{actual}\n\nFull state dump (cached):\n\n{lastGeneratedState}", SceneObject);
        foreach (var behaviour in PropertyItems.ToArray()) behaviour.StateChanged();
    }
}

/// <summary>A number for each type, for the registry of behaviours. Hash codes could meet; these can't.</summary>
internal static class TypeKey
{
    private static readonly System.Collections.Concurrent.ConcurrentDictionary<Type, int> Keys = new();
    private static int last;

    public static int Of(Type type) => Keys.GetOrAdd(type, static _ => Interlocked.Increment(ref last));
}

/// <summary>The number of a type known when compiling: no look-up at all.</summary>
internal static class TypeKey<T>
{
    public static readonly int Value = TypeKey.Of(typeof(T));
}
