namespace AddressableHandler;

/// <summary>When asset loaders load.</summary>
public enum LoadMethods { None = -1, sceneActivation, objectActivation, Initialization }

/// <summary>The rule for all loaders of single assets.</summary>
public static class LoadMethod
{
    private static readonly PerWorld<LoadMethods> Current = new();

    public static LoadMethods Value { get => Current.Value; set => Current.Value = value; }
}

/// <summary>The loads under way. Whoever starts one adds it, and takes it back when it is done, so that others can wait until loading has settled.</summary>
public static class AddressableAsyncOperationHandleManager
{
    private static readonly PerWorld<HashSet<IProgress>> Handles = new(static () => []);

    public static HashSet<IProgress> LoadingHandles => Handles.Value;
    public static int LoadingHandlesCount => LoadingHandles.Count;
    public static bool LoadInProgress => LoadingHandlesCount > 0;
}
