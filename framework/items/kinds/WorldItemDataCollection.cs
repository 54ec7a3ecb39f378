namespace QuillfenVR;

/// <summary>A set of item kinds, with other sets inside. Sets may contain each other in a circle.</summary>
public class WorldItemDataCollection : Asset
{
    // Shared by all collections: a question is asked and answered before the next one.
    private static readonly HashSet<WorldItemDataCollection> searchedCollections = [];
    private static readonly List<WorldItemData> allWIDs = [];

    [Authored] private List<WorldItemData> collection = [];
    [Authored] private List<WorldItemDataCollection> subCollections = [];
    private HashSet<WorldItemData> quickLookup;

    public List<WorldItemData> Collection => collection;

    /// <summary>Replaces the list; what <see cref="Contains"/> has looked up before stays as it was.</summary>
    public void SetCollection(List<WorldItemData> kinds) => collection = kinds;

    public void BuildQuickLookupIfNeeded() => quickLookup ??= [.. collection];

    public bool Contains(WorldItemData kind, bool topLevelSearch)
    {
        BuildQuickLookupIfNeeded();
        if (topLevelSearch) searchedCollections.Clear();
        searchedCollections.Add(this);
        if (quickLookup.Contains(kind)) return true;

        foreach (var inner in subCollections)
            if (!searchedCollections.Contains(inner) && inner.Contains(kind, topLevelSearch: false)) return true;
        return false;
    }

    /// <summary>One of all kinds here and below, each as likely as any other; null when there is none.</summary>
    public WorldItemData GetRandomRecursive()
    {
        var kinds = GetAllContainedWIDs();
        return kinds.Count > 0 ? MathUtils.Random(kinds) : null;
    }

    /// <summary>All kinds here and below, each once. The list is overwritten by the next question.</summary>
    public List<WorldItemData> GetAllContainedWIDs()
    {
        allWIDs.Clear();
        searchedCollections.Clear();
        Collect();
        return allWIDs;
    }

    private void Collect()
    {
        if (!searchedCollections.Add(this)) return;

        foreach (var kind in collection)
            if (!allWIDs.Contains(kind)) allWIDs.Add(kind);
        foreach (var inner in subCollections) inner.Collect();
    }

    /// <summary>For authors: drops every entry that is missing or can't be shown.</summary>
    public void ClearItemsWithoutIcons()
    {
        string cleared = "Cleared items:\n";
        collection.RemoveAll(kind =>
        {
            if (kind == null) return true;
            if (kind.ItemIcon != null) return false;

            cleared += kind.Name + "\n";
            return true;
        });
        Log.Info(cleared);
    }
}
