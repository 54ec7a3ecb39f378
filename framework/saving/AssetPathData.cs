namespace QuillfenVR.Saving;

/// <summary>Assets of this class can be named by saves and brains, wherever they are kept.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class CreateAssetPathDataLookupAttribute : Attribute;

/// <summary>Finds assets by class and name alone. It lists itself what the content folder holds.</summary>
public class AssetPathData
{
    private readonly Dictionary<(Type, string), string> pathLookupByType = new(1000);
    private readonly HashSet<string> paths = new(1000);

    public AssetPathData()
    {
        // Most templates are items. Whether one is shows only when it is read, so that is left to where two have the same name.
        foreach (var namesakes in Assets.PathsOf("template").GroupBy(NameIn))
            foreach (string path in namesakes)
                if (namesakes.Count() == 1 || Assets.Load<WorldItem>(path) != null) Add(typeof(WorldItem), path);
        foreach (string path in Assets.PathsOf("asset"))
            if (Assets.ClassOf(path) is { } type && type.IsDefined(typeof(CreateAssetPathDataLookupAttribute), inherit: false)) Add(type, path);
    }

    /// <summary>Empty when there is none. Of two with the same name the last one counts.</summary>
    public string GetPathForAsset(string assetName, Type assetType)
    {
        if (pathLookupByType.TryGetValue((assetType, assetName), out string path)) return path;

        Log.Error($"Path for asset '{assetName}' was not indexed by the AssetPathData asset");
        return "";
    }

    /// <summary>An asset's path is all the identity it has, so this only tells whether there still is one; null when not.</summary>
    public string GetPathForGuid(string guid)
    {
        if (paths.TryGetValue(guid, out string path)) return path;

        Log.Error($"Path for GUID '{guid}' was not indexed by the AssetPathData asset");
        return null;
    }

    private void Add(Type type, string path)
    {
        pathLookupByType[(type, NameIn(path))] = path;
        paths.Add(path);
    }

    private static string NameIn(string path) => path[(path.LastIndexOf('/') + 1)..];
}
