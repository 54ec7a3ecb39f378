/*
 * Loads a set of assets as one batch. A subclass's StartLoad hands its references to LoadAssets,
 * and LoadCompleted passes on the whole set once the last request is done. While the shared
 * requests array holds anything, LoadAssets refuses to start, so Unload must come before a new
 * load.
 */
namespace AddressableHandler;

/// <summary>Loads several assets together while its object is there.</summary>
public abstract class AddressableCollectionLoader<T> : Component, IAddressableLoader where T : EngineObject
{
    [Authored] private bool loadOnEnable = true, unloadOnDisable = true;

    private AssetRequest<T>[] requests = [];

    public abstract void StartLoad();

    /// <summary>All of them, in the order of their references.</summary>
    protected abstract void OnAssetsLoaded(T[] assets);
    protected virtual void OnAssetLoaded(T asset) { }

    protected override void OnEnabled()
    {
        if (loadOnEnable) StartLoad();
    }

    protected override void OnDisabled()
    {
        if (unloadOnDisable) Unload();
    }

    protected void LoadAssets(IEnumerable<AssetReference<T>> references)
    {
        if (requests.Length > 0)
        {
            // A call while requests are still running is dropped silently; only a finished set
            // logs the error.
            if (Array.TrueForAll(requests, static r => r.IsDone)) Log.Error("Trying to load a loaded asset - The asset was not fully unloaded", this);
            return;
        }
        // Repeated keys load once: A, B, A gives two assets, not three.
        requests = [.. references.Keys().Distinct().Select(Assets.LoadLater<T>)];
        // Subscribes only after the array is set, since LoadCompleted ignores requests it can't
        // find there.
        foreach (var request in requests) request.OnCompleted += LoadCompleted;
    }

    private void LoadCompleted(AssetRequest<T> request)
    {
        if (!requests.Contains(request)) return; // given up meanwhile

        if (EngineObject.IsAlive(request.Result)) OnAssetLoaded(request.Result);
        if (!Array.TrueForAll(requests, static r => r.IsDone)) return;

        // One failed asset withholds the whole set, though OnAssetLoaded has already run for those
        // that arrived.
        if (Array.TrueForAll(requests, static r => EngineObject.IsAlive(r.Result))) OnAssetsLoaded([.. requests.Select(static r => r.Result)]);
        else Log.Error($"Failed to load collection of assets! {Name}", this);
    }

    public virtual void Unload() => requests = [];
}

/// <summary>Dresses a renderer in a whole set of materials.</summary>
public class AddressableLoader_Materials : AddressableCollectionLoader<Material>
{
    [Authored] private MeshRenderer meshRenderer;
    [Authored] private AssetReferenceMaterial[] assetReferenceMaterials = [];

    public override void StartLoad() => LoadAssets(assetReferenceMaterials);
    protected override void OnAssetsLoaded(Material[] assets) => meshRenderer.SharedMaterials = assets;
}
