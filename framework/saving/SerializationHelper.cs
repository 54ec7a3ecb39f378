namespace QuillfenVR.Saving;

/// <summary>Finds the assets that saves name.</summary>
public static class SerializationHelper
{
    private static readonly PerWorld<Dictionary<(string Kind, string Name), string>> PathsByName = new(() => []);

    /// <summary>The name up to the first dash or blank: "Crate (3)" is a "Crate".</summary>
    public static string GetFormattedWorldItemID(string name)
    {
        int end = name.IndexOfAny(['-', ' ']);
        return end < 0 ? name : name[..end];
    }

    /// <summary>The states of live items, followed by those of items that aren't loaded now.</summary>
    public static WorldItemState[] BuildWorldItemStateList(WorldItemState[] existingEntries, PersistentItem[] newEntries, bool representsInstances) =>
        [.. newEntries.Select(i => i.BuildWorldItemState(representsInstances)).Concat(existingEntries ?? []).DistinctBy(static e => e.ID)];

    /// <summary>Where the asset store keeps the template of an item, or the data asset, of this name; empty when it has none.</summary>
    public static string GetResourcesPathOfAssetFromName(string name, Type type)
    {
        string kind = typeof(Asset).IsAssignableFrom(type) ? "asset" : "template";
        var known = PathsByName.Value;
        if (known.Count == 0)
        {
            foreach (string every in (string[])["asset", "template"])
                foreach (string path in Assets.PathsOf(every)) known[(every, path[(path.LastIndexOf('/') + 1)..])] = path;
        }
        if (known.TryGetValue((kind, name), out string found)) return found;

        Log.Error($"Path for asset '{name}' was not indexed by the AssetPathData asset");
        return "";
    }
}
