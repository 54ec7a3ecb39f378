namespace AddressableHandler;

public interface IAddressableLoader
{
    void StartLoad();
    void Unload();
}

/// <summary>Loads one asset when <see cref="LoadMethod"/> says so, and lets go of it again.</summary>
public abstract class AddressableLoader<T> : Component, IAddressableLoader where T : EngineObject
{
    private Scene scene;

    /// <summary>Raised each time that the asset is put to use.</summary>
    public event Action<T> AssetLoaded = delegate { };

    /// <summary>The load under way, or the one that brought the asset; null while there is none.</summary>
    public AssetRequest<T> Handle { get; private set; }

    public abstract void StartLoad();
    protected abstract void OnAssetLoaded(T asset);

    protected override void OnCreated()
    {
        if (LoadMethod.Value == LoadMethods.Initialization) StartLoad();
    }

    protected override void OnStarted()
    {
        if (LoadMethod.Value != LoadMethods.sceneActivation) return;

        var scenes = World.Current.Scenes;
        scene = SceneObject.Scene;
        if (scene == scenes.Active) StartLoad();
        scenes.OnActiveChanged += ActiveSceneChanged;
    }

    protected override void OnEnabled()
    {
        if (LoadMethod.Value == LoadMethods.objectActivation) StartLoad();
    }

    protected override void OnDisabled()
    {
        if (LoadMethod.Value == LoadMethods.objectActivation) Unload();
    }

    protected override void OnDestroyed()
    {
        if (scene is null) return;

        World.Current.Scenes.OnActiveChanged -= ActiveSceneChanged;
        Unload();
    }

    private void ActiveSceneChanged(Scene current, Scene next)
    {
        if (scene == current) Unload();
        else if (scene == next) StartLoad();
    }

    protected AssetRequest<T> LoadAsset(AssetReference<T> reference)
    {
        if (!reference.RuntimeKeyIsValid) return null;

        Handle ??= reference.LoadAssetAsync();
        if (!Handle.IsDone) AddressableAsyncOperationHandleManager.LoadingHandles.Add(Handle);
        Handle.OnCompleted += LoadCompleted;
        return Handle;
    }

    private void LoadCompleted(AssetRequest<T> handle)
    {
        AddressableAsyncOperationHandleManager.LoadingHandles.Remove(handle);
        if (handle != Handle || !EngineObject.IsAlive(handle.Result)) return; // given up meanwhile, or failed

        OnAssetLoaded(handle.Result);
        AssetLoaded(handle.Result);
    }

    /// <summary>The store forgets the asset once nobody holds it any more.</summary>
    public virtual void Unload()
    {
        if (Handle is null) return;

        AddressableAsyncOperationHandleManager.LoadingHandles.Remove(Handle);
        Handle = null;
    }
}
