namespace QuillfenVR.Saving;

/// <summary>Assets of this class can be named by saves and brains, wherever they are kept.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class CreateAssetPathDataLookupAttribute : Attribute;

/// <summary>Finds assets by class and name alone. It knows the names from the start, and reads only what it is asked for.</summary>
public class AssetPathData
{
    private readonly ILookup<string, string> templates = Assets.PathsOf("template").ToLookup(NameIn);
    private readonly ILookup<string, string> assets = Assets.PathsOf("asset").ToLookup(NameIn);

    /// <summary>Empty when there is none. Of two with the same name the last one counts.</summary>
    public string GetPathForAsset(string assetName, Type assetType)
    {
        string path = assetType == typeof(WorldItem) ? templates[assetName].LastOrDefault(IsItem)
            : IsListed(assetType) ? assets[assetName].LastOrDefault(p => assetType.IsAssignableFrom(Assets.ClassOf(p))) : null;
        if (path is not null) return path;

        Log.Error($"Path for asset '{assetName}' was not indexed by the AssetPathData asset");
        return "";
    }

    /// <summary>Of all data assets of a class. It looks into every file: slow the first time.</summary>
    public IEnumerable<string> GetPathsOfType(Type assetType) => assets.SelectMany(static a => a).Where(p => Assets.ClassOf(p) == assetType);

    public bool HasTemplate(string name) => templates.Contains(name);

    /// <summary>An asset's path is all the identity it has, so this only tells whether there still is one; null when not.</summary>
    public string GetPathForGuid(string guid)
    {
        string name = NameIn(guid);
        if (templates[name].Contains(guid) && IsItem(guid)) return guid;
        if (assets[name].Contains(guid) && IsListed(Assets.ClassOf(guid))) return guid;

        Log.Error($"Path for GUID '{guid}' was not indexed by the AssetPathData asset");
        return null;
    }

    // Most templates are items. Whether one is shows only when it is read, so that is left to where two have the same name.
    private bool IsItem(string path) => templates[NameIn(path)].Count() == 1 || Assets.Load<WorldItem>(path) != null;

    private static bool IsListed(Type type) => type?.IsDefined(typeof(CreateAssetPathDataLookupAttribute), inherit: false) == true;

    private static string NameIn(string path) => path[(path.LastIndexOf('/') + 1)..];
}
