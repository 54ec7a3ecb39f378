using System.Reflection;

namespace Tidewick.Engine;

/// <summary>The game's data by path: everything under content/, read when somebody asks for it.</summary>
/// <remarks>
/// The ending of a file tells its kind: <c>Items/Mug.template</c>, <c>Items/Mug.asset</c>. A kind in the plural holds many,
/// each under its name: <c>mug</c> in <c>Models/tableware.models</c> is <c>Models/mug</c>. A folder in small letters only keeps
/// files together, as <c>Beach/band</c> does: what lies there is named as if it lay in <c>Beach</c>.
/// A second load gives the same instance, which the game may have written on.
/// </remarks>
public static class Assets
{
    private static readonly Lock Gate = new();
    private static AssetKind[] Kinds = []; // a new one each time it grows: assets that are read meanwhile can make it grow
    private static readonly Dictionary<Type, AssetKind[]> KindsByType = [];
    private static readonly Dictionary<(AssetKind, string), EngineObject> Loaded = [];
    private static readonly HashSet<(AssetKind, string)> BeingRead = [];
    private static readonly Dictionary<Type, string> Homes = [];
    private static readonly Dictionary<string, List<SceneObject>> ScenesAhead = [];
    private static ContentIndex? index;
    private static ModelLibrary? models;

    static Assets()
    {
        AddKind("template", static file => new ObjectReader(file).Template());
        AddKind<Asset>("asset", ReadAsset);
        AddKind("sound", SoundClip.Read, "Sounds");
        AddKind("voice", SpeechVoice.Read, "Sounds");
        AddKind("mixer", Mixer.Read, "Sounds");
        AddRawKind("png", static file => Texture.FromPng(File.ReadAllBytes(file)));
        AddRawKind("glsl", static file => new Shader(Path.GetFileNameWithoutExtension(file), File.ReadAllText(file)), "Shaders");
        AddKind("colors", Palette.Read);
        AddKind("animator", AnimatorStates.Read);
        AddKind("clip", ClipReader.Read, home: "Clips");
        AddKind("model", static file => Models.Load(file.Path), home: ModelLibrary.Home);
        AddKind("target", RenderTarget.Read);
        AddKind("font", Font.Read, home: "Fonts");
        AddKind("sprite", SpritePainter.Read, home: "Sprites");
        AddKind("picture", SpritePainter.ReadPicture);
    }

    private static ContentIndex Index => index ??= new ContentIndex(Folders.Content);

    /// <summary>The colours that content files name.</summary>
    internal static Palette Palette => Load<Palette>("Models/palette") is { } palette ? palette : new Palette();

    private static ModelLibrary Models => models ??= new ModelLibrary(
        Index.PathsIn("", "model").Select(p => Index.Find(p, "model")!), Palette, KeptMeshes.Shared);

    /// <summary>Teaches the store a kind of text file. Assets of a home folder can be named without it.</summary>
    public static void AddKind<T>(string ending, Func<ContentFile, T?> read, string home = "") where T : EngineObject
    {
        Add(new AssetKind(ending, typeof(T), home, read));
    }

    /// <summary>Teaches the store a kind of file that isn't text, such as a picture or a font.</summary>
    public static void AddRawKind<T>(string ending, Func<string, T?> read, string home = "") where T : EngineObject
    {
        Add(new AssetKind(ending, typeof(T), home, null) { ReadRaw = read });
    }

    /// <summary>The asset at a path; null when there is none. A component class loads the template that carries it.</summary>
    public static T? Load<T>(string path) where T : EngineObject => (T?)Load(typeof(T), path);

    public static EngineObject? Load(Type type, string path)
    {
        if (typeof(Component).IsAssignableFrom(type))
        {
            if (Load(typeof(SceneObject), path) is not SceneObject template) return null;

            foreach (var component in template.Components)
                if (type.IsInstanceOfType(component)) return component;
            return null;
        }
        lock (Gate)
        {
            string home = HomeOf(type);
            foreach (var kind in KindsFor(type))
                foreach (string place in kind.Places(path, home))
                    if (Load(kind, place) is { } found && type.IsInstanceOfType(found)) return found;
            return null;
        }
    }

    /// <summary>All assets of a type in a folder and below, ordered by path.</summary>
    public static T[] LoadAll<T>(string folder = "") where T : EngineObject
    {
        lock (Gate)
        {
            var found = new List<T>();
            HomeOf(typeof(T));
            foreach (var kind in KindsFor(typeof(T)))
                foreach (string path in Index.PathsIn(folder, kind.Ending))
                    if (Load(kind, path) is T asset) found.Add(asset);
            return [.. found];
        }
    }

    /// <summary>Paths of all files of a kind ("template", "asset"...), in order, without reading them.</summary>
    public static string[] PathsOf(string kind, string folder = "")
    {
        lock (Gate) return [.. Index.PathsIn(folder, kind)];
    }

    /// <summary>The class of a data asset, without loading it; null for one that can't be read.</summary>
    public static Type? ClassOf(string path)
    {
        try
        {
            lock (Gate) return Index.Find(path, "asset") is { Sheet.Entries: [var (className, _)] } ? ClassTable.Find(className, typeof(Asset)) : null;
        }
        catch (SheetException)
        {
            return null; // told when somebody loads it
        }
    }

    /// <summary>Loads in the background of the game: the handle is done a frame later at the earliest.</summary>
    public static AssetRequest<T> LoadLater<T>(string path) where T : EngineObject => new(() => Load<T>(path));

    /// <summary>Forgets an asset; the next load reads its file again.</summary>
    public static void Unload(EngineObject asset)
    {
        lock (Gate)
        {
            foreach (var (place, loaded) in Loaded)
            {
                if (!ReferenceEquals(loaded, asset)) continue;

                Loaded.Remove(place);
                break;
            }
        }
        if (asset is Asset) EngineObject.DestroyNow(asset);
    }

    /// <summary>Gives back the memory of texts that have been turned into assets. Who wants one again has it read again.</summary>
    public static void ForgetTexts()
    {
        lock (Gate) index?.Forget();
    }

    /// <summary>Forgets all assets that nothing refers to. Slow: for scene changes.</summary>
    public static void UnloadUnused()
    {
        lock (Gate)
        {
            var weak = Loaded.Select(l => (l.Key, Value: new WeakReference(l.Value))).ToArray();
            Loaded.Clear();
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: false);
            foreach (var (place, asset) in weak)
                if (asset.Target is EngineObject alive) Loaded[place] = alive;
        }
        Task.Run(Machine.ReclaimMemory);
    }

    /// <summary>Forgets everything, also the list of files: the next load sees what has changed on the disk.</summary>
    public static void Reset()
    {
        lock (Gate)
        {
            Loaded.Clear();
            ScenesAhead.Clear();
            index = null;
            models = null;
        }
    }

    /// <summary>Reads every file there is, and with it logs every fault. Returns how many assets and scenes were read.</summary>
    public static int CheckAll()
    {
        int count = 0;
        lock (Gate)
        {
            foreach (var type in ClassTable.All(typeof(Asset))) HomeOf(type);
            foreach (var kind in Kinds)
            {
                foreach (string path in Index.PathsIn("", kind.Ending))
                {
                    if (Load(kind, path) is not { } asset) continue;

                    if (asset is Mesh model) model.Ready();
                    count++;
                }
            }
            foreach (string scene in Index.PathsIn("", "scene"))
            {
                foreach (var root in ReadScene(scene) ?? []) EngineObject.DestroyNow(root);
                count++;
            }
        }
        return count;
    }

    /// <summary>Ends when it is known which assets there are: until then, a thread that loads one only waits.</summary>
    public static Task Listed
    {
        get
        {
            lock (Gate) return Index.Opened;
        }
    }

    /// <summary>Loads the classes that scenes need, on a thread of its own: beside the one that reads them, both together are done sooner.</summary>
    internal static void MeetClassesOf(string[] scenes)
    {
        ContentIndex here;
        lock (Gate) here = Index;
        here.Opened.ContinueWith(_ => Array.ForEach(scenes, here.MeetClasses), TaskScheduler.Default);
    }

    /// <summary>How many are loaded.</summary>
    internal static int Count => Loaded.Count;

    /// <summary>Scenes by path, in the order that gives them their build index.</summary>
    internal static string[] ScenePaths
    {
        get
        {
            lock (Gate) return [.. Index.PathsIn("", "scene")];
        }
    }

    /// <summary>The templates that the text of another one, or of a scene, names; also those that it builds later.</summary>
    internal static IReadOnlyList<(string Path, bool IsLater)> TemplatesNamedIn(string path, string ending)
    {
        lock (Gate) return Index.TemplatesNamedIn(path, ending);
    }

    /// <summary>Builds a scene's objects, asleep. Null when there is no such scene.</summary>
    internal static List<SceneObject>? ReadScene(string path)
    {
        lock (Gate)
        {
            if (ScenesAhead.Remove(path, out var built)) return built;

            return Index.Find(path, "scene") is { } file ? new ObjectReader(file).Scene() : null;
        }
    }

    /// <summary>Its objects are there, asleep, and with them all that they are made of.</summary>
    internal static bool IsSceneAhead(string path)
    {
        lock (Gate) return ScenesAhead.ContainsKey(path);
    }

    /// <summary>Builds a scene's objects before they are asked for.</summary>
    internal static void ReadSceneAhead(string path)
    {
        lock (Gate)
        {
            if (ReadScene(path) is { } built) ScenesAhead[path] = built;
        }
    }

    /// <summary>Whether a template is on its way, so that a copy of it now would lack half of it.</summary>
    internal static bool IsBeingRead(string template) => BeingRead.Contains((Kinds[0], template));

    /// <summary>What a class says of its files; the first time, the store learns to read them.</summary>
    private static string HomeOf(Type type)
    {
        if (Homes.TryGetValue(type, out string? home)) return home;

        var content = type.GetCustomAttribute<ContentAttribute>();
        if (content is { Ending.Length: > 0 }) Add(new AssetKind(content.Ending, type, "", file => ReadFields(type, file, file.Sheet)));
        return Homes[type] = content?.Home ?? "";
    }

    private static void Add(AssetKind kind)
    {
        lock (Gate)
        {
            Kinds = [.. Kinds, kind];
            KindsByType.Clear();
        }
    }

    /// <summary>Those that can give an asset of this type, found out once.</summary>
    private static AssetKind[] KindsFor(Type type) =>
        KindsByType.TryGetValue(type, out var known) ? known : KindsByType[type] = Array.FindAll(Kinds, k => k.CanGive(type));

    private static EngineObject? Load(AssetKind kind, string path)
    {
        if (Loaded.TryGetValue((kind, path), out var known) && known) return known;

        EngineObject? asset = null;
        if (kind.ReadRaw is not null)
        {
            if (Index.FindRaw(path, kind.Ending) is { } rawFile) asset = kind.ReadRaw(rawFile);
        }
        else if (Index.Find(path, kind.Ending) is { } file)
        {
            file.Publish = early => Loaded[(kind, path)] = early;
            BeingRead.Add((kind, path));
            try
            {
                asset = kind.Read!(file);
            }
            catch (SheetException fault)
            {
                file.Fault(fault.Line, "", fault.Message);
            }
            finally
            {
                BeingRead.Remove((kind, path));
            }
        }
        if (asset is null) return null;

        Loaded[(kind, path)] = asset;
        if (asset is Asset data) data.AssetPath = path;
        if (asset.Name.Length == 0) asset.Name = path[(path.LastIndexOf('/') + 1)..];
        return asset;
    }

    /// <summary>A data asset: its class, then its fields.</summary>
    private static Asset? ReadAsset(ContentFile file)
    {
        if (file.Sheet.Entries is not [var (className, fields)] || ClassTable.Find(className, typeof(Asset)) is not { IsAbstract: false } type)
        {
            file.Fault(file.Sheet.Line, "", $"a data asset is written {{ Class: {{ fields }} }}, and there is no such class in '{file.Sheet}'");
            return null;
        }
        return ReadFields(type, file, fields);
    }

    private static Asset ReadFields(Type type, ContentFile file, Sheet fields)
    {
        var asset = (Asset)Activator.CreateInstance(type)!;
        asset.Name = file.Name;
        asset.AssetPath = file.Path;
        file.Publish?.Invoke(asset);
        asset.Read(new ValueReader(file), fields);
        asset.OnLoaded();
        return asset;
    }
}

/// <summary>A kind of content file and the code that reads it.</summary>
internal sealed class AssetKind(string ending, Type gives, string home, Func<ContentFile, EngineObject?>? read)
{
    public string Ending => ending;
    public Func<ContentFile, EngineObject?>? Read => read;
    public Func<string, EngineObject?>? ReadRaw { get; init; }

    public bool CanGive(Type type) => type.IsAssignableFrom(gives) || gives.IsAssignableFrom(type);

    /// <summary>Where a path can lead: as it stands, and in the home folder of the kind or the class.</summary>
    public string[] Places(string path, string homeOfClass)
    {
        string folder = home.Length > 0 ? home : homeOfClass;
        return folder.Length == 0 ? [path] : [path, $"{folder}/{path}"];
    }
}

/// <summary>A load under way.</summary>
public sealed class AssetRequest<T> : IProgress where T : EngineObject
{
    private readonly Func<T?> load;
    private Action<AssetRequest<T>>? completed;

    internal AssetRequest(Func<T?> load)
    {
        this.load = load;
        World.Current.OnNextFrame(Complete);
    }

    public bool IsDone { get; private set; }

    /// <summary>What was loaded; null before the end, or when there is nothing.</summary>
    public T? Result { get; private set; }

    /// <summary>Raised once, on the main thread; for one that subscribes late, at once.</summary>
    public event Action<AssetRequest<T>> OnCompleted
    {
        add
        {
            if (IsDone) value(this);
            else completed += value;
        }
        remove => completed -= value;
    }

    private void Complete()
    {
        Result = load();
        IsDone = true;
        completed?.Invoke(this);
    }
}
