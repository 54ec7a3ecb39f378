namespace Tidewick.Engine;

/// <summary>A set of root objects that are loaded and unloaded together.</summary>
public sealed class Scene
{
    internal readonly List<Transform> RootList = [];

    internal Scene(string name, int buildIndex = -1) => (Name, BuildIndex) = (name, buildIndex);

    public string Name { get; }

    /// <summary>Place in the list of scenes that the game ships; -1 for scenes made while it runs.</summary>
    public int BuildIndex { get; }
    public bool IsLoaded { get; internal set; }
    public bool IsValid { get; internal set; } = true;

    public SceneObject[] Roots => [.. RootList.Select(t => t.SceneObject)];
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

    /// <summary>An empty scene, ready for objects.</summary>
    public Scene Create(string name, int buildIndex = -1)
    {
        var scene = new Scene(name, buildIndex) { IsLoaded = true };
        scenes.Add(scene);
        return scene;
    }

    /// <summary>Takes an object, with all that hangs on it, out of the scenes' lives.</summary>
    public void Keep(SceneObject thing) => Move(thing, Kept);

    public void Move(SceneObject thing, Scene to)
    {
        if (thing.Transform.Parent is not null)
        {
            Log.Error($"{thing.Name} hangs on another object, so it can't move to scene {to.Name} alone", thing);
            return;
        }
        thing.Transform.PlaceInScene(to);
    }

    /// <summary>Wakes the objects of a scene that has just been built, as one batch.</summary>
    internal void Wake(Scene scene)
    {
        Waking.Wake(scene.Roots);
        scene.IsLoaded = true;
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
