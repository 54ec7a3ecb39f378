using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Knows all kinds of items there are to find, and which of them the player has met.</summary>
public class EncyclopediaManager : SingletonPropertyItem<EncyclopediaManager>
{
    // Set in the template. Of two entries for a kind the first one counts; those that have a description and a template need none.
    [Authored] private List<EncyclopediaEntry> itemEntries = [];
    [Authored] private List<EncyclopediaEntryCollection> specialEntries = [];
    [Authored] private List<WorldItemData> ignoredEntryDatas = [];

    private readonly Dictionary<string, EncyclopediaEntry> entriesByWidName = [];
    private List<EncyclopediaEntry> entries;
    private string[] unlockedStatesToApplyAfterDeserialization;

    public event Action<EncyclopediaEntry> OnEntryUnlocked = delegate { };

    public int NumEntries => entries?.Count ?? 0;

    [SaveAndLoad]
    public string[] _UnlockedWorldItemDataNames
    {
        get => [.. GetUnlockedEntries().Select(static e => e.worldItemData.ItemName)];
        set => unlockedStatesToApplyAfterDeserialization = value;
    }

    protected override void FlexibleAwake() => GatherEntries();

    public override void DeserializationCompleted()
    {
        foreach (var entry in GetAllEntries()) entry.IsUnlocked = unlockedStatesToApplyAfterDeserialization.Contains(entry.worldItemData.ItemName);
        unlockedStatesToApplyAfterDeserialization = null;
    }

    /// <summary>The player has met such an item, or never did. Kinds without an entry don't matter.</summary>
    public void SetEntryUnlocked(WorldItemData kind, bool unlocked)
    {
        if (GetEntry(kind) is not { } entry || entry.IsUnlocked == unlocked) return;

        entry.IsUnlocked = unlocked;
        if (unlocked) OnEntryUnlocked(entry);
        StateChanged();
    }

    /// <summary>The player has met an item, unless at work: there is no time for reading there.</summary>
    public static void Meet(WorldItem item)
    {
        if (Instance is { } encyclopedia && encyclopedia && !TidewickWatchManager.ISDLCModeOn) encyclopedia.SetEntryUnlocked(item.Data, true);
    }

    /// <summary>Null for a kind without an entry.</summary>
    public EncyclopediaEntry GetEntry(WorldItemData kind)
    {
        GatherEntries();
        return kind == null ? null : entriesByWidName.GetValueOrDefault(kind.ItemName);
    }

    public bool ContainsEntry(WorldItemData kind) => GetEntry(kind) is not null;
    public bool IsEntryUnlocked(WorldItemData kind) => GetEntry(kind) is { IsUnlocked: true };

    /// <summary>By name.</summary>
    public EncyclopediaEntry[] GetAllEntries()
    {
        GatherEntries();
        return [.. entries];
    }

    public IEnumerable<EncyclopediaEntry> GetUnlockedEntries() => entries.Where(static e => e.IsUnlocked);
    public int GetNumUnlockedEntries() => GetUnlockedEntries().Count();

    private void GatherEntries()
    {
        if (entries is not null) return;

        entries = [];
        var described = SerializationHelper.LoadAll<WorldItemData>().Where(k => k.ItemDescription.Length > 0 && !ignoredEntryDatas.Contains(k) && SerializationHelper.HasAsset<WorldItem>(k.Name));
        foreach (var entry in itemEntries.Concat(specialEntries.SelectMany(static c => c.Entries)).Concat(described.Select(static k => new EncyclopediaEntry { worldItemData = k })))
        {
            if (entry.worldItemData == null) Log.Error($"Encyclopedia contains entry with a null WID for the prefab: '{entry.prefabName}'.", this);
            else if (entriesByWidName.TryAdd(entry.worldItemData.ItemName, entry)) entries.Add(entry);
            entry.IsUnlocked = false; // another game may have used it
        }
        entries.Sort(static (a, b) => string.Compare(a.worldItemData.ItemFullName, b.worldItemData.ItemFullName, StringComparison.CurrentCultureIgnoreCase));
    }
}
