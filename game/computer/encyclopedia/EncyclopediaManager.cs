using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Knows all kinds of items there are to find, and which of them the player has met.</summary>
/// <remarks>A kind has an entry if it has a description, and a template of the same name or an entry in a list.</remarks>
public class EncyclopediaManager : SingletonPropertyItem<EncyclopediaManager>
{
    // Set in the template.
    [Authored] private List<EncyclopediaEntry> itemEntries = [];
    [Authored] private List<WorldItemData> ignoredEntryDatas = [];
    [Authored] private List<EncyclopediaEntryCollection> specialEntries = [];

    /// <summary>The hosts have entries, too.</summary>
    [Authored] private bool includeBots = true;

    private readonly Dictionary<string, EncyclopediaEntry> entriesByWidName = [];
    private HashSet<string> unlockedNames = [];
    private string[] namesToLoad;
    private EncyclopediaEntry[] entries;

    public event Action<EncyclopediaEntry> OnEntryUnlocked = delegate { };

    [SaveAndLoad]
    public string[] _UnlockedWorldItemDataNames { get => [.. unlockedNames]; set => namesToLoad = value; }

    protected override void FlexibleAwake()
    {
        foreach (var entry in itemEntries.Concat(specialEntries.SelectMany(static c => c.Entries)))
        {
            if (entry.worldItemData == null) Log.Error($"Encyclopedia contains entry with a null WID for the prefab: '{entry.prefabName}'.", this);
            else if (includeBots || entry.entryType != EncyclopediaEntryType.Bot) entriesByWidName.TryAdd(entry.worldItemData.ItemName, entry);
        }
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (namesToLoad is not null) unlockedNames = [.. namesToLoad];
        namesToLoad = null;
    }

    /// <summary>The player has met such an item, or never did. Kinds without an entry don't matter.</summary>
    public void SetEntryUnlocked(WorldItemData kind, bool unlocked)
    {
        if (GetEntry(kind) is not { } entry || !(unlocked ? unlockedNames.Add(kind.ItemName) : unlockedNames.Remove(kind.ItemName))) return;

        if (unlocked) OnEntryUnlocked(entry);
        StateChanged();
    }

    /// <summary>The player has met an item, unless at work: there is no time for reading there. A variety without an entry counts as what it varies.</summary>
    public static void Meet(WorldItem item)
    {
        if (Instance.Alive is { } encyclopedia && !VEROdiravManager.IsAtWork)
            encyclopedia.SetEntryUnlocked(encyclopedia.ContainsEntry(item.Data) ? item.Data : FindVaried(item), true);
    }

    private static WorldItemData FindVaried(WorldItem item) =>
        item.SceneObject.Template is { } name && SerializationHelper.HasTemplate(name)
            ? SpawnUtils.GetComponentOnBaseTemplate<WorldItem>(Assets.Load<SceneObject>(SerializationHelper.GetResourcesPathOfAssetFromName<WorldItem>(name)))?.Data
            : null;

    /// <summary>Null for a kind without an entry.</summary>
    public EncyclopediaEntry GetEntry(WorldItemData kind)
    {
        if (kind == null) return null;
        if (entriesByWidName.TryGetValue(kind.ItemName, out var known)) return known?.worldItemData == kind ? known : null; // not a namesake's

        bool isDescribed = kind.ItemDescription.Length > 0 && !ignoredEntryDatas.Contains(kind) && SerializationHelper.HasTemplate(kind.ItemName);
        return entriesByWidName[kind.ItemName] = isDescribed ? new EncyclopediaEntry { worldItemData = kind } : null;
    }

    public bool ContainsEntry(WorldItemData kind) => GetEntry(kind) is not null;
    public bool IsEntryUnlocked(WorldItemData kind) => kind != null && unlockedNames.Contains(kind.ItemName);

    /// <summary>By name. Slow the first time.</summary>
    public EncyclopediaEntry[] GetAllEntries() => entries ??=
    [
        .. SerializationHelper.LoadAll<WorldItemData>()
            .Select(GetEntry)
            .Where(static e => e is not null)
            .Distinct()
            .OrderBy(static e => e.worldItemData.ItemFullName, StringComparer.CurrentCultureIgnoreCase),
    ];

    public EncyclopediaEntry[] GetAllItemEntries() => Array.FindAll(GetAllEntries(), static e => e.entryType == EncyclopediaEntryType.Item);
    public EncyclopediaEntry[] GetUnlockedEntries() => Array.FindAll(GetAllEntries(), static e => e.IsUnlocked);

    public int NumEntries => GetAllEntries().Length;
    public int NumItemEntries => GetAllItemEntries().Length;
    public int GetNumUnlockedEntries() => GetUnlockedEntries().Length;
}
