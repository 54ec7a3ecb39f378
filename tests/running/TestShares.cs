using System.Globalization;

namespace Tidewick.Tests;

/// <summary>What the processes of one run know of each other: a file for each class that one of them has begun.</summary>
/// <remarks>Two folders up lies how long each class took last time.</remarks>
internal static class TestShares
{
    private const int EnoughMegabytes = 480;

    private static readonly string Folder = System.Environment.GetEnvironmentVariable("TIDEWICK_TESTS");

    private static long most;

    /// <summary>Classes that take long, the longest first. To renew the list, sort what the last run has left in out/tests.</summary>
    private static readonly Lazy<string[]> Longest = new(static () =>
    {
        using var list = new StreamReader(typeof(TestShares).Assembly.GetManifestResourceStream("longest.txt")!);
        return list.ReadToEnd().Split('\n', StringSplitOptions.TrimEntries);
    });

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

    /// <summary>Leaves the other processes room: where there is plenty, garbage grows for minutes. Notes the
    /// most megabytes before that, of which the sum is told at the end.</summary>
    public static void GiveMemoryBack()
    {
        if (Folder is null) return;

        long now = OwnMemory() / 1000000;
        most = Math.Max(most, now);
        File.WriteAllText(Path.Combine(Folder, "..", $"{System.Environment.ProcessId}.memory"), FormattableString.Invariant($"{most}\n"));
        if (now < EnoughMegabytes) return;

        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        Machine.ReclaimMemory();
    }

    /// <summary>Of this process, and of those that started it to run tests. Without the libraries, where the system tells them apart: all processes share them.</summary>
    private static long OwnMemory()
    {
        if (!File.Exists("/proc/self/statm")) return System.Environment.WorkingSet;

        long pages = 0;
        string process = "self";
        do
        {
            long[] counts = [.. File.ReadAllText($"/proc/{process}/statm").Split(' ').Select(static n => long.Parse(n, CultureInfo.InvariantCulture))];
            pages += counts[1] - counts[2];
            process = File.ReadLines($"/proc/{process}/status").First(static line => line.StartsWith("PPid:", StringComparison.Ordinal))[5..].Trim();
        }
        while (File.ReadAllText($"/proc/{process}/comm") == "dotnet\n");
        return pages * System.Environment.SystemPageSize;
    }

    /// <summary>Seconds, as last time. Where that isn't known, as on a fresh clone, those come first that are listed as the longest.</summary>
    public static decimal TimeOf(string name)
    {
        if (Folder is null) return 0;
        if (File.Exists(TimeFile(name)) && decimal.TryParse(File.ReadAllText(TimeFile(name)), CultureInfo.InvariantCulture, out decimal time)) return time;

        int place = Array.IndexOf(Longest.Value, name);
        return place < 0 ? 10 : 1000 - place;
    }

    private static string TimeFile(string name) => Path.Combine(Folder, "..", "..", name);
}
