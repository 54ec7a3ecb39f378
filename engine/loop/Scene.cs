namespace Tidewick.Engine;

/// <summary>A set of root objects that are loaded and unloaded together.</summary>
public sealed class Scene
{
    internal readonly List<Transform> RootList = [];

    internal Scene(string name, int buildIndex = -1) => (Name, BuildIndex) = (name, buildIndex);

    /// <summary>Below this object stands now what was to be built later. It wakes next.</summary>
    public event Action<SceneObject>? OnBuiltLater;

    public string Name { get; }

    /// <summary>Place in the list of scenes that the game ships; -1 for scenes made while it runs.</summary>
    public int BuildIndex { get; }
    public bool IsLoaded { get; internal set; }
    public bool IsValid { get; internal set; } = true;

    public SceneObject[] Roots => [.. RootList.Select(t => t.SceneObject)];
    internal void TellBuiltLater(SceneObject parent) => OnBuiltLater?.Invoke(parent);
    public override string ToString() => Name;
}

/// <summary>The scenes of a world. Several can be loaded at once; new objects go to the active one.</summary>
public sealed class SceneList
{
    private readonly List<Scene> scenes = [];
    private Scene active;

    internal SceneList()
    {
        active = Create("Untitled");
        Kept = new Scene("Kept") { IsLoaded = true };
    }

    /// <summary>Raised with the old and the new active scene.</summary>
    public event Action<Scene, Scene>? OnActiveChanged;
    public event Action<Scene>? OnLoaded;
    public event Action<Scene>? OnUnloaded;

    public IReadOnlyList<Scene> Loaded => scenes;

    /// <summary>Home of the objects that survive scene changes.</summary>
    internal Scene Kept { get; }

    public Scene Active
    {
        get => active;
        set
        {
            if (active == value) return;

            var old = active;
            active = value;
            OnActiveChanged?.Invoke(old, value);
        }
    }

    public Scene? Find(string name) => scenes.Find(s => s.Name == name);

    /// <summary>Names of the scenes that the game ships, by build index.</summary>
    public static string[] Shipped => [.. Assets.ScenePaths.Select(NameOf)];
    internal static string? PathOf(string name) => Array.Find(Assets.ScenePaths, p => p == name || p.EndsWith("/" + name, StringComparison.Ordinal));
    private static string NameOf(string path) => path[(path.LastIndexOf('/') + 1)..];

    /// <summary>Builds scenes, so that loading them only wakes them. May run on any thread, but not beside the game.</summary>
    public static void BuildAhead(params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
            if (PathOf(name) is { } path) Assets.ReadSceneAhead(path);
    }

    /// <summary>Call it when scenes will soon be built ahead: their classes are loaded meanwhile.</summary>
    public static void Announce(params string[] names) => Assets.MeetClassesOf([.. names.Select(PathOf).OfType<string>()]);

    /// <summary>An empty scene, ready for objects.</summary>
    public Scene Create(string name, int buildIndex = -1)
    {
        var scene = new Scene(name, buildIndex) { IsLoaded = true };
        scenes.Add(scene);
        return scene;
    }

    /// <summary>Takes an object, with all that hangs on it, out of the scenes' lives. One that hangs on another lives as long as that one.</summary>
    public void Keep(SceneObject thing)
    {
        if (thing.Transform.Parent is null) Move(thing, Kept);
    }

    public void Move(SceneObject thing, Scene to)
    {
        if (thing.Transform.Parent is not null)
        {
            Log.Error($"{thing.Name} hangs on another object, so it can't move to scene {to.Name} alone", thing);
            return;
        }
        thing.Transform.PlaceInScene(to);
    }

    /// <summary>Loads a scene beside those that are loaded, by its path or its file's name. Null when there is none.</summary>
    public Scene? Load(string name)
    {
        var loading = Prepare(name);
        if (loading is null) return null;

        loading.Build();
        Join(loading);
        return loading.Scene;
    }

    /// <summary>Loads a scene over some frames: built first, then woken in one go once that is allowed.</summary>
    public SceneLoad? LoadLater(string name)
    {
        var loading = Prepare(name);
        if (loading is not null) World.Current.OnNextFrame(loading.Continue);
        return loading;
    }

    private SceneLoad? Prepare(string name)
    {
        if (PathOf(name) is not { } path)
        {
            Log.Error($"There is no scene '{name}'");
            return null;
        }
        var scene = new Scene(NameOf(path), Array.IndexOf(Assets.ScenePaths, path));
        scenes.Add(scene);
        return new SceneLoad(this, scene, path);
    }

    /// <summary>Wakes a scene's objects as one batch.</summary>
    internal void Join(SceneLoad loading)
    {
        var scene = loading.Scene;
        var roots = loading.Roots;
        foreach (var root in roots)
        {
            root.Transform.PlaceInScene(scene);
            root.IsShelved = false;
        }
        scene.IsLoaded = true;
        foreach (var root in roots) root.MarkActive();
        Waking.Wake(roots);
        OnLoaded?.Invoke(scene);
    }

    /// <summary>Destroys a scene's objects and forgets it.</summary>
    public void Unload(Scene scene)
    {
        if (!scenes.Remove(scene)) return;

        foreach (var root in scene.Roots) EngineObject.DestroyNow(root);
        (scene.IsLoaded, scene.IsValid) = (false, false);
        if (active == scene) Active = scenes.Count > 0 ? scenes[^1] : Create("Untitled");
        OnUnloaded?.Invoke(scene);
    }

    /// <summary>Everything of a type in the loaded scenes and among the kept objects.</summary>
    public T[] FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in scenes.Append(Kept))
            foreach (var root in scene.RootList) root.SceneObject.AllBelow(found, includeInactive);
        return [.. found];
    }

    internal void DestroyAll()
    {
        foreach (var scene in scenes.Append(Kept).ToArray())
            foreach (var root in scene.Roots) EngineObject.DestroyNow(root);
    }
}

/// <summary>A scene on its way in.</summary>
public sealed class SceneLoad : IProgress
{
    private readonly SceneList scenes;

    internal SceneLoad(SceneList scenes, Scene scene, string path) => (this.scenes, Scene, Path) = (scenes, scene, path);

    public Scene Scene { get; }
    internal string Path { get; }
    internal SceneObject[] Roots { get; private set; } = [];

    /// <summary>Stops at 0.9 until <see cref="AllowActivation"/> is true.</summary>
    public float Progress { get; private set; }
    public bool AllowActivation { get; set; } = true;
    public bool IsDone => Progress >= 1f;

    public event Action<SceneLoad>? OnCompleted;

    internal void Build() { Roots = [.. Assets.ReadScene(Path) ?? []]; }

    internal void Continue()
    {
        if (Progress < 0.9f) Build();
        if (!AllowActivation || Progress < 0.9f)
        {
            Progress = 0.9f;
            World.Current.OnNextFrame(Continue);
            return;
        }
        scenes.Join(this);
        Progress = 1f;
        OnCompleted?.Invoke(this);
    }
}
