using System.Diagnostics;
using System.Reflection;

namespace Tidewick.Bench;

/// <summary>One row of the table: our way of doing a thing against the barest way to do it.</summary>
/// <remarks>Derive with an empty constructor and it is found. <see cref="Ours"/> and <see cref="Bare"/> do the same amount of work per call.</remarks>
public abstract class Benchmark
{
    public abstract string Name { get; }

    /// <summary>The greatest ratio of ours to bare that is still good.</summary>
    public abstract double Target { get; }

    /// <summary>Measured calls of each side.</summary>
    public virtual int Rounds => 200;

    /// <summary>Builds what the calls need; not measured.</summary>
    public virtual void Prepare() { }
    public abstract void Ours();
    public abstract void Bare();
}

/// <summary>Prints a table of all benchmarks, or of those whose class is named on the command line.</summary>
internal static class Program
{
    private static int Main(string[] names)
    {
        if (names is [StartUp.EmptyWindow]) return StartUp.ShowEmptyWindow();
        if (names is [PlaceMemory.Traveller]) return PlaceMemory.Travel();

        var classes = Assembly.GetExecutingAssembly().GetTypes()
            .Where(t => (t.IsSubclassOf(typeof(Benchmark)) || t.IsSubclassOf(typeof(Limit))) && (names.Length == 0 || names.Contains(t.Name, StringComparer.OrdinalIgnoreCase)))
            .OrderBy(t => t.Name).ToArray();
        if (classes.Length == 0)
        {
            Console.Error.WriteLine("No such benchmark");
            return 1;
        }
        Console.WriteLine($"{"name",-70} {"ours ms",9} {"bare ms",9} {"ratio",6} {"target",6}");
        foreach (var type in classes)
        {
            if (Activator.CreateInstance(type) is Limit limit) Measure(limit);
            else Measure((Benchmark)Activator.CreateInstance(type)!);
        }
        return 0;
    }

    private static void Measure(Limit limit)
    {
        foreach (var (name, time) in limit.Measure())
            Console.WriteLine(FormattableString.Invariant($"{name,-70} {time,9:F4} {limit.Most,9:F4} {time / limit.Most,6:F2} {1,6:F2}"));
    }

    /// <summary>Takes turns, so that a busy machine slows both sides alike, and compares the medians.</summary>
    private static void Measure(Benchmark bench)
    {
        bench.Prepare();
        var (ours, bare) = (new double[bench.Rounds], new double[bench.Rounds]);
        // The runtime compiles hot code anew in the background, twice: each time once nothing new has been called for a while.
        for (int i = 0; i < 5; i++)
        {
            for (double warm = 0; warm < 150;) warm += Time(bench.Ours) + Time(bench.Bare);
            Thread.Sleep(150);
        }
        for (int i = 0; i < bench.Rounds; i++) (ours[i], bare[i]) = (Time(bench.Ours), Time(bench.Bare));
        Array.Sort(ours);
        Array.Sort(bare);
        double mine = ours[ours.Length / 2], least = bare[bare.Length / 2];
        Console.WriteLine(FormattableString.Invariant($"{bench.Name,-70} {mine,9:F4} {least,9:F4} {mine / least,6:F2} {bench.Target,6:F2}"));
    }

    internal static double Time(Action call)
    {
        long start = Stopwatch.GetTimestamp();
        call();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
