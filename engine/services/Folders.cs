namespace Tidewick.Engine;

/// <summary>Where the program finds and keeps its files.</summary>
public static class Folders
{
    // What systems say of a file that another program holds.
    private const int HeldOnWindows = unchecked((int)0x80070020), HeldOnLinux = 11, HeldOnMac = 35;

    private static string? persistent, cache, temporary, content, pictures;

    /// <summary>Here lie the executable and its libraries.</summary>
    public static string Program => AppContext.BaseDirectory;

    /// <summary>For what must outlast the program: saved games, settings, photos. Set it at start, before anybody writes.</summary>
    public static string Persistent
    {
        get => persistent ??= AtHome(AppDomain.CurrentDomain.FriendlyName);
        set => persistent = Ready(value);
    }

    /// <summary>Takes <see cref="Persistent"/> for this start of the program, until the claim is given back. False while another one has it:
    /// each would undo what the other saves.</summary>
    /// <param name="claim">None where nothing can be written: then there is nothing to undo, either.</param>
    public static bool TryClaim(out IDisposable? claim)
    {
        claim = null;
        try
        {
            claim = new FileStream(Path.Combine(Persistent, "running"), FileMode.OpenOrCreate, FileAccess.Write, FileShare.None, bufferSize: 0);
        }
        catch (IOException fault) when (fault.HResult is HeldOnWindows or HeldOnLinux or HeldOnMac)
        {
            return false;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Nothing can be kept: {fault.Message}");
        }
        return true;
    }

    /// <summary>The player's own pictures, of this program and all others. Systems without such a folder keep them with the rest.</summary>
    public static string Pictures
    {
        get => pictures ??= Environment.GetFolderPath(Environment.SpecialFolder.MyPictures) is { Length: > 0 } theirs ? theirs : Persistent;
        set => pictures = value;
    }

    /// <summary>For what can be made again from the content. All programs of this engine share it, whatever their other folders.</summary>
    public static string Cache => cache ??= AtHome(typeof(Folders).Assembly.GetName().Name!);

    /// <summary>For what the system may delete once the program has ended.</summary>
    public static string Temporary => temporary ??= Ready(Path.Combine(Path.GetTempPath(), AppDomain.CurrentDomain.FriendlyName));

    /// <summary>The game's data: beside a published program, or in the repository that it was built from.</summary>
    public static string Content
    {
        get => content ??= FindContent();
        set => content = value;
    }

    private static string FindContent()
    {
        string beside = Path.Combine(Program, "content");
        if (Directory.Exists(beside)) return beside;

        // Folders on the way up may hold a "content" of their own; the repository's stands beside the solution.
        for (var at = new DirectoryInfo(Program); at is not null; at = at.Parent)
            if (at.EnumerateFiles("*.slnx").Any()) return Path.Combine(at.FullName, "content");
        return beside;
    }

    /// <summary>Who has no home, as at a stand in a hall, plays all the same.</summary>
    private static string AtHome(string name)
    {
        try
        {
            return Ready(Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), name));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            string passing = Ready(Path.Combine(Path.GetTempPath(), name));
            Log.Warning($"What is kept in {passing} may be gone the next day: {fault.Message}");
            return passing;
        }
    }

    private static string Ready(string folder) => Directory.CreateDirectory(folder).FullName;
}
