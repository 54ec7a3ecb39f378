using System.Collections.Concurrent;
using System.Text;

namespace QuillfenVR;

/// <summary>Writes down why the program came to a sudden end, and what was known of it until then.</summary>
public static class EngineCrashReporter
{
    private static readonly ConcurrentDictionary<string, string> UserMetadata = [];

    /// <summary>Lies among the player's own files. It holds the last crash.</summary>
    public static string ReportFile => Path.Combine(Folders.Persistent, "crash.txt");

    /// <summary>Adds a line to later reports, or changes it.</summary>
    public static void SetUserMetadata(string key, string value) => UserMetadata[key] = value;

    public static void Report(Exception fault)
    {
        if (!Directory.Exists(Folders.Persistent)) return; // an unattended run has cleaned up behind itself

        var text = new StringBuilder($"{DateTime.UtcNow:u}\n");
        foreach (var (key, value) in UserMetadata.OrderBy(static m => m.Key, StringComparer.Ordinal)) text.Append($"{key}: {value}\n");
        try
        {
            File.WriteAllText(ReportFile, $"{text}\n{fault}\n");
        }
        catch (Exception another) when (another is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The crash can't be written to {ReportFile}: {another.Message}");
        }
    }
}
