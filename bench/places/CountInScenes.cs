using System.Diagnostics;
using System.Globalization;

namespace Tidewick.Bench;

/// <summary>What is counted in every scene, not timed. No pace of the machine changes it, so each scene has a program of its own, and all run side by side.</summary>
public abstract class CountInScenes : Limit
{
    /// <summary>Given to this very program, with a class and a scene, makes it count there.</summary>
    public const string Part = "--count";

    /// <summary>Before each line that tells a count: scenes write to the log, too.</summary>
    private const char Mark = '\t';

    /// <summary>Each takes a core and up to a gigabyte.</summary>
    private static readonly SemaphoreSlim Room = new(Math.Clamp((int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 30), 1, Environment.ProcessorCount));

    private Task<(string Name, double Value)[]>[] counts = [];

    public abstract IEnumerable<(string Name, double Value)> MeasureIn(string scene);

    /// <summary>Call it for all kinds before the first one is asked: while one scene takes long, others are counted.</summary>
    public void Begin() => counts = [.. GuestPlaces.Scenes.Select(Count)];

    public sealed override IEnumerable<(string Name, double Value)> Measure() => counts.SelectMany(static c => c.GetAwaiter().GetResult());

    /// <summary>What the program of one scene does.</summary>
    public static int Tell(string kind, string scene)
    {
        var counter = (CountInScenes)Activator.CreateInstance(Type.GetType($"{typeof(CountInScenes).Namespace}.{kind}")!)!;
        foreach (var (name, value) in counter.MeasureIn(scene)) Console.WriteLine(FormattableString.Invariant($"{Mark}{value}{Mark}{name}"));
        return 0;
    }

    private async Task<(string Name, double Value)[]> Count(string scene)
    {
        await Room.WaitAsync().ConfigureAwait(false);
        try
        {
            using var program = Process.Start(new ProcessStartInfo("dotnet", [typeof(CountInScenes).Assembly.Location, Part, GetType().Name, scene]) { RedirectStandardOutput = true })!;
            string told = await program.StandardOutput.ReadToEndAsync().ConfigureAwait(false);
            await program.WaitForExitAsync().ConfigureAwait(false);
            if (program.ExitCode != 0) throw new InvalidOperationException($"{GetType().Name} failed in {scene}");

            return
            [
                .. told.Split('\n').Where(static l => l.StartsWith(Mark)).Select(static l => l.Split(Mark))
                    .Select(static l => (l[2], double.Parse(l[1], CultureInfo.InvariantCulture)))
            ];
        }
        finally
        {
            Room.Release();
        }
    }
}
