using System.Collections.Concurrent;

namespace Tidewick.Engine;

/// <summary>Turns the models' texts into meshes: each once, on whichever thread comes first, and kept on the disk for the next start.</summary>
internal sealed class ModelLibrary
{
    /// <summary>The folder of the models that many places wear.</summary>
    public const string Home = "Models";

    /// <summary>Raise it when the builder makes other meshes of the same texts.</summary>
    private const int BuilderVersion = 3;

    private readonly Dictionary<string, ContentFile> texts;
    private readonly Palette palette;
    private readonly KeptMeshes cache;
    private readonly ConcurrentDictionary<string, Lazy<Mesh>> underway = [];
    private readonly ConcurrentDictionary<ContentFile, string> files = [];
    private readonly Lazy<ulong> look;

    public ModelLibrary(IEnumerable<ContentFile> texts, Palette palette, KeptMeshes cache)
    {
        this.texts = texts.ToDictionary(t => t.Path);
        this.palette = palette;
        this.cache = cache;
        look = new(LookOfAll);
    }

    public Mesh? Load(string path)
    {
        if (!texts.TryGetValue(path, out var text)) return null;

        var bounds = new Lazy<Bounds?>(() => FindBounds(path, text));
        // Hundreds are loaded before anything is seen: whoever asks for the box finds it there, and loading goes on.
        ThreadPool.UnsafeQueueUserWorkItem(static b => _ = b.Value, bounds, preferLocal: false);
        return new Mesh(text.Name, () => Read(path, text), bounds);
    }

    private Bounds? FindBounds(string path, ContentFile text)
    {
        try
        {
            if (MeshFile.ReadBounds(FileOf(text)) is { } kept) return kept;
        }
        catch (Exception fault) when (fault is SheetException or IOException)
        {
            // Told when it is built.
        }
        // One that no start has built yet: those that somebody will see are built at once, the others for the disk alone.
        SpareTime.Use(() => Read(path, text));
        return null;
    }

    private Mesh Read(string path, ContentFile text)
    {
        // One that another thread is building is waited for.
        var mesh = underway.GetOrAdd(path, _ => new(() => Make(text))).Value;
        underway.TryRemove(path, out _);
        return mesh;
    }

    private Mesh Make(ContentFile text)
    {
        try
        {
            string file = FileOf(text);
            if (cache.Find(file, text.Name) is { } known) return known;

            var mesh = ModelBuilder.Build(text, palette, Find, out bool isWhole);
            // One with faults is built anew at each start, to report them until somebody mends them.
            if (isWhole) cache.Keep(mesh, file);
            return mesh;
        }
        catch (SheetException fault)
        {
            text.Fault(fault.Line, "", fault.Message);
            return new Mesh(text.Name);
        }
        catch (Exception fault)
        {
            Log.Exception(fault, text.Path);
            return new Mesh(text.Name);
        }
    }

    /// <summary>A model that another one uses: from the same folder, from those that all share, or by its whole path.</summary>
    private ContentFile? Find(ContentFile user, string name) =>
        texts.GetValueOrDefault(user.Beside(name)) ?? texts.GetValueOrDefault($"{Home}/{name}") ?? texts.GetValueOrDefault(name);

    /// <summary>Where the built mesh is kept. The name changes with all that the mesh is made of.</summary>
    private string FileOf(ContentFile text) => files.GetOrAdd(text, static (text, library) =>
    {
        var sum = new Fingerprint();
        sum.Add(library.look.Value);
        foreach (var part in library.PartsOf(text, [])) sum.Add(part.Sheet);
        return library.cache.FileOf(text.Path.Replace('/', '.'), sum);
    }, this);

    /// <summary>What all models have in common.</summary>
    private ulong LookOfAll()
    {
        var sum = new Fingerprint();
        sum.Add(BuilderVersion);
        sum.Add(palette.ToString().AsSpan());
        return sum.Value;
    }

    /// <summary>A model's text and those that it uses, each once.</summary>
    private HashSet<ContentFile> PartsOf(ContentFile text, HashSet<ContentFile> found)
    {
        if (found.Add(text)) Gather(text.Sheet);
        return found;

        void Gather(Sheet sheet)
        {
            foreach (var (word, value) in sheet.Entries)
            {
                if (word == "use" && Find(text, value.Text) is { } used) PartsOf(used, found);
                else Gather(value);
            }
            foreach (var item in sheet.Items) Gather(item);
        }
    }
}
