using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;

namespace Tidewick.Engine;

/// <summary>Turns the models' texts into meshes: each once, on whichever thread comes first, and kept on the disk for the next start.</summary>
internal sealed class ModelLibrary
{
    /// <summary>Raise it when the builder makes other meshes of the same texts.</summary>
    private const int BuilderVersion = 2;

    private readonly Dictionary<string, ContentFile> texts;
    private readonly Palette palette;
    private readonly string cache;
    private readonly ConcurrentDictionary<string, Lazy<Mesh>> underway = [];

    /// <param name="cache">A folder for built meshes. Whatever happens to it costs only time.</param>
    public ModelLibrary(IEnumerable<ContentFile> texts, Palette palette, string cache)
    {
        this.texts = texts.ToDictionary(t => t.Path);
        this.palette = palette;
        this.cache = cache;
    }

    public Mesh? Load(string path)
    {
        if (!texts.TryGetValue(path, out var text)) return null;

        // One that no start has built yet is built at once, so that its faults are told where they belong.
        return File.Exists(CacheFile(text)) ? Mesh.Later(text.Name, () => Read(path, text)) : Read(path, text);
    }

    private Mesh Read(string path, ContentFile text)
    {
        // One that another thread is building is waited for.
        var mesh = underway.GetOrAdd(path, _ => new(() => Make(text))).Value;
        underway.TryRemove(path, out _);
        return mesh;
    }

    /// <summary>Builds what no earlier start has built, in the background.</summary>
    public Task BuildAhead() => Task.Run(() =>
    {
        var missing = texts.Values.Where(t => !File.Exists(CacheFile(t)));
        Parallel.ForEach(missing, new ParallelOptions { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount - 1) }, t => Read(t.Path, t));
    });

    private Mesh Make(ContentFile text)
    {
        string file = CacheFile(text);
        try
        {
            if (File.Exists(file) && MeshFile.Read(file, text.Name) is { } known) return known;
        }
        catch (IOException fault)
        {
            Log.Warning($"Model {text.Path} is built again: {fault.Message}");
        }
        try
        {
            var mesh = ModelBuilder.Build(text, palette, name => Find(text, name), out bool isWhole);
            // One with faults is built anew at each start, to report them until somebody mends them.
            if (isWhole) Keep(mesh, file, text);
            return mesh;
        }
        catch (Exception fault)
        {
            Log.Exception(fault, text.Path);
            return new Mesh(text.Name);
        }
    }

    private void Keep(Mesh mesh, string file, ContentFile text)
    {
        try
        {
            Directory.CreateDirectory(cache);
            foreach (string old in Directory.EnumerateFiles(cache, $"{FlatName(text)}-????????????????.mesh")) File.Delete(old);
            MeshFile.Write(file, mesh);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Model {text.Path} can't be kept for the next start: {fault.Message}");
        }
    }

    /// <summary>A model that another one uses: from the same folder, or by its whole path.</summary>
    private ContentFile? Find(ContentFile user, string name) =>
        texts.GetValueOrDefault(user.Path[..(user.Path.LastIndexOf('/') + 1)] + name) ?? texts.GetValueOrDefault(name);

    private static string FlatName(ContentFile text) => text.Path.Replace('/', '.');

    /// <summary>Its name changes with all that the mesh is made of.</summary>
    private string CacheFile(ContentFile text)
    {
        var all = new StringBuilder($"{BuilderVersion} {palette} ");
        var seen = new HashSet<ContentFile>();
        Gather(text, text.Sheet);
        byte[] hash = SHA256.HashData(Encoding.UTF8.GetBytes(all.ToString()));
        return Path.Combine(cache, $"{FlatName(text)}-{Convert.ToHexString(hash, 0, 8)}.mesh");

        void Gather(ContentFile owner, Sheet sheet)
        {
            if (seen.Add(owner)) all.Append(owner.Sheet);
            foreach (var (word, value) in sheet.Entries)
            {
                if (word == "use" && Find(owner, value.Text) is { } used && !seen.Contains(used)) Gather(used, used.Sheet);
                else Gather(owner, value);
            }
            foreach (var item in sheet.Items) Gather(owner, item);
        }
    }
}
