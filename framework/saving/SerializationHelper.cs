namespace QuillfenVR.Saving;

/// <summary>Finds the assets that saves name.</summary>
public static class SerializationHelper
{
    private static Dictionary<string, string> templatesByName;

    /// <summary>The name up to the first dash or blank: "Crate (3)" is a "Crate".</summary>
    public static string GetFormattedWorldItemID(string name)
    {
        int end = name.IndexOfAny(['-', ' ']);
        return end < 0 ? name : name[..end];
    }

    /// <summary>Where the asset store keeps an item's template of this name; empty when it has none.</summary>
    public static string GetResourcesPathOfAssetFromName(string name, Type type)
    {
        if (templatesByName == null)
        {
            templatesByName = [];
            foreach (string path in Assets.PathsOf("template")) templatesByName[path[(path.LastIndexOf('/') + 1)..]] = path;
        }
        if (templatesByName.TryGetValue(name, out string found)) return found;

        Log.Error($"Path for asset '{name}' was not indexed by the AssetPathData asset");
        return "";
    }
}
