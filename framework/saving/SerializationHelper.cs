namespace QuillfenVR.Saving;

/// <summary>Finds the assets that saves name.</summary>
public static class SerializationHelper
{
    private static readonly PerWorld<AssetPathData> AssetPathData = new(static () => new AssetPathData());

    /// <summary>Makes the index now, so that the first item doesn't wait for it.</summary>
    public static void Initialize() => _ = AssetPathData.Value;

    /// <summary>The name up to the first dash or blank: "Crate (3)" is a "Crate".</summary>
    public static string GetFormattedWorldItemID(string name)
    {
        int end = name.IndexOfAny(['-', ' ']);
        return end < 0 ? name : name[..end];
    }

    /// <summary>The states of live items, followed by those of items that aren't loaded now.</summary>
    public static WorldItemState[] BuildWorldItemStateList(WorldItemState[] existingEntries, PersistentItem[] newEntries, bool representsInstances) =>
        [.. newEntries.Select(i => i.BuildWorldItemState(representsInstances)).Concat(existingEntries ?? []).DistinctBy(static e => e.ID)];

    public static string GetResourcesPathOfAssetFromName<T>(string name) => GetResourcesPathOfAssetFromName(name, typeof(T));

    /// <summary>Where the asset store keeps the data asset, or the item's template, of this name; empty when it has none.</summary>
    public static string GetResourcesPathOfAssetFromName(string name, Type type) => AssetPathData.Value.GetPathForAsset(name, type);

    public static bool HasTemplate(string name) => AssetPathData.Value.HasTemplate(name);

    /// <summary>Every data asset of a class, wherever it is kept. Slow the first time.</summary>
    public static IEnumerable<T> LoadAll<T>() where T : Asset => AssetPathData.Value.GetPathsOfType(typeof(T)).Select(Assets.Load<T>);

    /// <summary>The path of the asset with that identity, or none.</summary>
    public static string GetResourcesPathOfAssetFromGuid(string guid) => AssetPathData.Value.GetPathForGuid(guid);
}
