using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Meshes that take long to make, kept on the disk for the next start. Whatever happens to them there costs only time.</summary>
public sealed class KeptMeshes
{
    private readonly string folder;

    /// <summary>The files of each mesh, the latest first.</summary>
    private readonly Lazy<ConcurrentDictionary<string, string[]>> versions;

    internal KeptMeshes(string folder) => (this.folder, versions) = (folder, new(FindVersions));

    /// <summary>The one that all programs of this engine share.</summary>
    internal static KeptMeshes Shared { get; } = new(Path.Combine(Folders.Cache, "meshes"));

    /// <summary>A mesh that a component makes by code: from its authored fields and the place where it stands, and from nothing else.</summary>
    /// <remarks>It is made on another thread, or read when somebody asks for its corners.</remarks>
    public static Mesh Get(Component maker, Func<Mesh> make)
    {
        string name = $"{maker.SceneObject.Scene?.Name}.{maker.Name}";
        var (sum, place) = (new Fingerprint(), maker.Transform.ToWorld);
        sum.Add(maker.GetType().Module.ModuleVersionId.ToByteArray());
        sum.Add(MemoryMarshal.AsBytes(new ReadOnlySpan<Matrix4x4>(in place)));
        sum.AddFields(maker);
        string file = Shared.FileOf(name, sum);
        if (MeshFile.ReadBounds(file) is { } bounds) return new Mesh(name, () => Shared.Find(file, name) ?? make(), new(bounds));

        Lazy<Mesh>? fresh = new(() =>
        {
            var made = make();
            Shared.Keep(made, file, othersToKeep: 8); // versions of the program that are tried by turns
            return made;
        });
        // Players arrive in the dark: by the time they see it, it is there. Without pictures, hardly anybody will ask.
        if (WorldDrawing.Current is not null) MakeSoon(fresh);
        return new Mesh(name, () => Interlocked.Exchange(ref fresh, null)?.Value ?? Shared.Find(file, name) ?? make());

        static void MakeSoon(Lazy<Mesh> mesh) => Task.Run(() => mesh.Value);
    }

    /// <param name="name">What it is called.</param>
    /// <param name="sum">Of all that it is made of.</param>
    internal string FileOf(string name, Fingerprint sum) => Path.Combine(folder, $"{name}-{sum}.mesh");

    /// <summary>Null when it isn't there, or is damaged.</summary>
    internal Mesh? Find(string file, string name)
    {
        try
        {
            return File.Exists(file) ? MeshFile.Read(file, name) : null;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{name} is built again: {fault.Message}");
            return null;
        }
    }

    /// <summary>Keeps a mesh, in place of what it was before.</summary>
    internal void Keep(Mesh mesh, string file, int othersToKeep = 0)
    {
        try
        {
            Directory.CreateDirectory(folder);
            string name = NameOf(file);
            string[] others = [.. versions.Value.GetValueOrDefault(name, []).Where(f => f != file)];
            foreach (string old in others.Skip(othersToKeep)) File.Delete(old);
            MeshFile.Write(file, mesh);
            versions.Value[name] = [file, .. others.Take(othersToKeep)];
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{mesh.Name} can't be kept for the next start: {fault.Message}");
        }
    }

    private ConcurrentDictionary<string, string[]> FindVersions() => new(new DirectoryInfo(folder).GetFiles("*-????????????????.mesh")
        .OrderByDescending(static f => f.LastWriteTimeUtc)
        .GroupBy(static f => NameOf(f.Name), static f => f.FullName)
        .Select(static g => KeyValuePair.Create(g.Key, g.ToArray())));

    private static string NameOf(string file) => Path.GetFileName(file[..file.LastIndexOf('-')]);
}
