using System.Diagnostics;
using System.Globalization;
using System.Reflection;

namespace Tidewick.Bench;

/// <summary>One row of the table: our way of doing a thing against the barest way to do it.</summary>
/// <remarks>Derive with an empty constructor and it is found. <see cref="Ours"/> and <see cref="Bare"/> do the same amount of work per call.</remarks>
public abstract class Benchmark
{
    public abstract string Name { get; }

    /// <summary>The greatest ratio of ours to bare that is still good.</summary>
    public abstract double Target { get; }

    /// <summary>Turns of each side.</summary>
    public virtual int Rounds => 200;

    /// <summary>How many programs measure it, one after the other: where code and data come to lie differs from one to the next, and so does their pace.</summary>
    public virtual int Programs => 3;

    /// <summary>Builds what the calls need; not measured.</summary>
    public virtual void Prepare() { }
    public abstract void Ours();
    public abstract void Bare();
}

/// <summary>Prints a table of all benchmarks, or of those whose class is named on the command line.</summary>
internal static class Program
{
    private const string Help = """
        ./measure            all rows of the table, in a quarter of an hour: wants a machine that does nothing else, and a display or xvfb-run
        ./measure NAME ...   some rows, with all that they were measured from

        The names:
        """;

    /// <summary>More measures of a kind than this are told by their worst.</summary>
    private const int MostRows = 3;

    /// <summary>Given to this very program, with a class, makes it time that one.</summary>
    private const string Timed = "--time";

    /// <summary>What a turn of both sides lasts at least, in milliseconds: so long that each clears away its own garbage, not the other's.</summary>
    private const double Turn = 6;

    private static int breaches;

    private static int Main(string[] names)
    {
        if (names is [StartUp.EmptyWindow]) return StartUp.ShowEmptyWindow();
        if (names is [PlaceMemory.Traveller]) return PlaceMemory.Travel();
        if (names is [Journeys.Guest]) return OwnProgram.Tell(Journeys.Travel());
        if (names is [CountInScenes.Part, var kind, var scene]) return CountInScenes.Tell(kind, scene);
        if (names is [Timed, var timed]) return OwnProgram.Tell(Compare((Benchmark)Activator.CreateInstance(Type.GetType($"{typeof(Program).Namespace}.{timed}")!)!));

        var all = Assembly.GetExecutingAssembly().GetTypes()
            .Where(t => !t.IsAbstract && (t.IsSubclassOf(typeof(Benchmark)) || t.IsSubclassOf(typeof(Limit)))).OrderBy(static t => t.Name).ToArray();
        var classes = names.Length == 0 ? all : Array.FindAll(all, t => names.Contains(t.Name, StringComparer.OrdinalIgnoreCase));
        if (classes.Length < names.Length)
        {
            Console.WriteLine($"{Help}\n{string.Join(' ', all.Select(static t => t.Name))}");
            return names is ["--help" or "-h"] ? 0 : 1;
        }
        var clock = Stopwatch.StartNew();
        Console.WriteLine($"{"",-90} {"measured",9} {"against",9} {"ratio",6} {"allowed",7}");
        // What is timed has the machine for itself, and the world: each row makes its own. Then all that is counted begins at once.
        var counted = classes.Where(static t => t.IsSubclassOf(typeof(CountInScenes))).ToArray();
        foreach (var type in classes.Except(counted)) Measure(Activator.CreateInstance(type)!, isWhole: names.Length > 0);
        var counts = Array.ConvertAll(counted, static t => (CountInScenes)Activator.CreateInstance(t)!);
        foreach (var row in counts) row.Begin();
        foreach (var row in counts) Measure(row, isWhole: names.Length > 0);
        Console.WriteLine($"{(breaches == 0 ? "All hold" : $"{breaches} above what is allowed")}, after {clock.Elapsed.TotalMinutes:F0} minutes");
        return breaches == 0 ? 0 : 1;
    }

    /// <summary>One that can't be measured counts as a breach, and the others follow all the same.</summary>
    private static void Measure(object row, bool isWhole)
    {
        try
        {
            if (row is Limit limit) Measure(limit, isWhole);
            else Measure((Benchmark)row);
        }
        catch (Exception fault)
        {
            breaches++;
            Console.WriteLine($"{row.GetType().Name} can't be measured: {fault.Message}  <-- failed");
        }
    }

    private static void Measure(Limit limit, bool isWhole)
    {
        var all = limit.Measure().ToArray();
        if (!isWhole && all.Length > MostRows)
        {
            var (worst, most) = all.MaxBy(static m => m.Value);
            all = [($"{worst}, worst of {all.Length}", most)];
        }
        foreach (var (name, value) in all) Print(name, value, limit.Most, 1, limit.Unit);
    }

    private static void Print(string name, double ours, double other, double allowed, string unit)
    {
        double ratio = ours / other;
        if (ratio > allowed) breaches++;
        string verdict = ratio > allowed ? "  <-- too much" : "";
        Console.WriteLine(FormattableString.Invariant($"{name,-90} {Short(ours),6} {unit,-2} {Short(other),6} {unit,-2} {ratio,6:F2} {allowed,7:F1}{verdict}"));

        static string Short(double value) => value.ToString(Math.Abs(value) switch { >= 100 => "F0", >= 10 => "F1", >= 1 => "F2", _ => "F3" }, CultureInfo.InvariantCulture);
    }

    /// <summary>In programs of its own: what other rows have loaded, compiled and left in memory would slow one side more than the other.</summary>
    private static void Measure(Benchmark bench)
    {
        var told = Enumerable.Range(0, bench.Programs).Select(_ => OwnProgram.Ask(Timed, bench.GetType().Name).GetAwaiter().GetResult());
        var middle = told.OrderBy(static sides => sides[0].Value / sides[1].Value).ElementAt(bench.Programs / 2);
        Print(bench.Name, middle[0].Value, middle[1].Value, bench.Target, "ms");
    }

    /// <summary>Takes turns, so that a busy machine slows both sides alike, and compares the medians.</summary>
    private static IEnumerable<(string Name, double Value)> Compare(Benchmark bench)
    {
        bench.Prepare();
        double both = double.MaxValue;
        // The runtime compiles hot code anew in the background, twice: each time once nothing new has been called for a while.
        for (int i = 0; i < 5; i++)
        {
            for (double warm = 0; warm < 150; warm += both) both = Math.Min(both, Time(bench.Ours) + Time(bench.Bare));
            Thread.Sleep(150);
        }
        int calls = (int)Math.Ceiling(Turn / both);
        var (ours, bare) = (new double[bench.Rounds], new double[bench.Rounds]);
        for (int i = 0; i < bench.Rounds; i++) (ours[i], bare[i]) = (Time(bench.Ours, calls), Time(bench.Bare, calls));
        Array.Sort(ours);
        Array.Sort(bare);
        yield return ("ours", ours[ours.Length / 2]);
        yield return ("bare", bare[bare.Length / 2]);
    }

    /// <summary>Milliseconds of a call, on average.</summary>
    private static double Time(Action call, int calls = 1)
    {
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < calls; i++) call();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / calls;
    }
}
