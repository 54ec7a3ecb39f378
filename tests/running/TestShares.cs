using System.Globalization;

namespace Tidewick.Tests;

/// <summary>What the processes of one run know of each other: a file for each class that one of them has begun.</summary>
/// <remarks>Two folders up lies how long each class took last time.</remarks>
internal static class TestShares
{
    private static readonly string Folder = System.Environment.GetEnvironmentVariable("TIDEWICK_TESTS");

    /// <summary>Whether this process is the one to run a class.</summary>
    public static bool Take(string name)
    {
        if (Folder is null) return true;

        string file = Path.Combine(Folder, name);
        try
        {
            new FileStream(file, FileMode.CreateNew).Dispose();
            return true;
        }
        catch (IOException) when (File.Exists(file))
        {
            return false;
        }
    }

    public static void KeepTime(string name, decimal seconds)
    {
        if (Folder is not null) File.WriteAllText(TimeFile(name), seconds.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Seconds, as last time. One that is new may take long.</summary>
    public static decimal TimeOf(string name) =>
        Folder is not null && File.Exists(TimeFile(name)) && decimal.TryParse(File.ReadAllText(TimeFile(name)), CultureInfo.InvariantCulture, out decimal time)
            ? time : 10;

    private static string TimeFile(string name) => Path.Combine(Folder, "..", "..", name);
}
