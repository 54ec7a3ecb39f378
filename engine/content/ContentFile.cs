namespace Tidewick.Engine;

/// <summary>One asset's text on its way into the game: what it says, where it stands, and what is wrong with it.</summary>
public sealed class ContentFile(string path, string file, Func<Sheet> read)
{
    public ContentFile(string path, string file, Sheet sheet) : this(path, file, () => sheet) { }

    /// <summary>The asset's path under content/, without ending.</summary>
    public string Path { get; } = path;
    public string Name => Path[(Path.LastIndexOf('/') + 1)..];

    /// <summary>The path that a name has in this asset's folder.</summary>
    internal string Beside(string name) => Path[..(Path.LastIndexOf('/') + 1)] + name;

    /// <summary>The file that holds it, for faults: several assets can share one.</summary>
    public string File { get; } = file;

    /// <summary>What it says, read when somebody first looks.</summary>
    /// <exception cref="SheetException">The text breaks the notation.</exception>
    public Sheet Sheet => read();

    /// <summary>Lets others find the asset before it is filled, for assets that refer to each other in a circle.</summary>
    internal Action<EngineObject>? Publish { get; set; }

    /// <summary>Reports a fault with its place. Reading goes on, so that one run shows them all.</summary>
    public void Fault(int line, string where, string message) =>
        Log.Error($"{File}:{line}: {Name}{(where.Length > 0 ? "/" : "")}{where}: {message}");
}
