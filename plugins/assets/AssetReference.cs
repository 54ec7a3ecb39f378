namespace AddressableHandler;

/// <summary>Names an asset that is loaded when somebody needs it.</summary>
public class AssetReference<T> where T : EngineObject
{
    // The asset's path under content/.
    [Authored] private string key = "";

    public AssetReference() { }
    public AssetReference(string key) => this.key = key;

    public string Key => key;
    public bool RuntimeKeyIsValid => !string.IsNullOrEmpty(key);

    public AssetRequest<T> LoadAssetAsync() => Assets.LoadLater<T>(key);
}

public class AssetReferenceMaterial : AssetReference<Material>
{
    public AssetReferenceMaterial() { }
    public AssetReferenceMaterial(string key) : base(key) { }
}

public static class AddressableExtensions
{
    public static List<string> Keys<T>(this IEnumerable<AssetReference<T>> references) where T : EngineObject => [.. references.Select(static r => r.Key)];

    /// <summary>One load for all who ask for the same asset.</summary>
    public static AssetRequest<T> LoadAssetAsync_OneInstanceRestriction<T>(this AssetReference<T> reference) where T : EngineObject =>
        AddressableSingletonAsyncOperationHandle<T>.LoadAssetAsyncSingleton(reference);
}

public static class AddressableSingletonAsyncOperationHandle<T> where T : EngineObject
{
    private static readonly PerWorld<Dictionary<string, AssetRequest<T>>> Handles = new(static () => []);

    public static AssetRequest<T> LoadAssetAsyncSingleton(AssetReference<T> reference)
    {
        // A load that brought nothing is tried again, as is one whose asset was thrown away since.
        if (Handles.Value.TryGetValue(reference.Key, out var known) && (!known.IsDone || EngineObject.IsAlive(known.Result))) return known;

        return Handles.Value[reference.Key] = reference.LoadAssetAsync();
    }
}
