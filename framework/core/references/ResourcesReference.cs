namespace QuillfenVR;

/// <summary>Names an asset without loading it.</summary>
public abstract class ResourcesReference : IEquatable<ResourcesReference>
{
    // The asset's path under content/.
    [Authored] private string _assetGuid = "";

    protected string AssetGuid => _assetGuid;

    public static bool operator ==(ResourcesReference a, ResourcesReference b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(ResourcesReference a, ResourcesReference b) => !(a == b);

    public bool Equals(ResourcesReference other) => other is not null && other.GetType() == GetType() && other._assetGuid == _assetGuid;
    public override bool Equals(object other) => Equals(other as ResourcesReference);
    public override int GetHashCode() => _assetGuid.GetHashCode(StringComparison.Ordinal);
}

/// <summary>An asset that is loaded when somebody needs it: large ones, or one of many.</summary>
public class ResourcesReference<T> : ResourcesReference where T : EngineObject
{
    private T _loadedResource;

    public bool IsLoaded => _loadedResource != null;

    /// <exception cref="InvalidOperationException">It is not loaded.</exception>
    public T Resource => IsLoaded ? _loadedResource : throw new InvalidOperationException("Attempting to access resource without first loading it!");

    public void Load()
    {
        if (string.IsNullOrEmpty(AssetGuid))
        {
            Log.Error("Resource handle is invalid!");
            return;
        }
        try
        {
            _loadedResource = Assets.Load<T>(AssetGuid);
            if (!IsLoaded) Log.Error($"Failed to determine resources path. Handle: {AssetGuid}");
        }
        catch (Exception fault)
        {
            Log.Error($"Failed to load resource! Handle: {AssetGuid}; Exception: {fault}");
        }
    }

    /// <summary>Lets go of the asset; the store keeps it.</summary>
    public void Unload() => _loadedResource = null;
}
