using System.Runtime;

namespace Tidewick.App;

/// <summary>Each start calls the same code. The runtime notes which, and next time makes it ready on another core, ahead of the thread that comes to it.</summary>
internal static class LastStart
{
    private static readonly string Folder = Path.Combine(Folders.Cache, "start"), Notes = Path.Combine(Folder, "notes");

    /// <summary>Of this program alone: others may start at the same time.</summary>
    private static readonly string Draft = Path.Combine(Folder, $"{Environment.ProcessId}");

    /// <summary>Call it before anything else.</summary>
    public static void Repeat() => Try(static () =>
    {
        Directory.CreateDirectory(Folder);
        if (File.Exists(Notes)) File.Copy(Notes, Draft, overwrite: true);
        ProfileOptimization.SetProfileRoot(Folder);
        ProfileOptimization.StartProfile(Path.GetFileName(Draft));
        File.Delete(Draft); // it has been read
    });

    /// <summary>Call it when the game has started.</summary>
    public static void Keep() => Try(static () =>
    {
        ProfileOptimization.StartProfile(null);
        if (File.Exists(Draft)) File.Move(Draft, Notes, overwrite: true);
    });

    private static void Try(Action step)
    {
        try
        {
            step();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Info($"The next start will be as slow as the first one: {fault.Message}");
        }
    }
}
