using System.Diagnostics;
using System.Globalization;

namespace Tidewick.Bench;

/// <summary>Has this very program measure something once more from the start: nothing is loaded or compiled there yet.</summary>
internal static class OwnProgram
{
    /// <summary>Before each line that tells a measure: the game writes to its log, too.</summary>
    private const char Mark = '\t';

    public static async Task<(string Name, double Value)[]> Ask(params string[] words)
    {
        using var program = Process.Start(new ProcessStartInfo("dotnet", [typeof(OwnProgram).Assembly.Location, .. words]) { RedirectStandardOutput = true })!;
        string told = await program.StandardOutput.ReadToEndAsync().ConfigureAwait(false);
        await program.WaitForExitAsync().ConfigureAwait(false);
        if (program.ExitCode != 0) throw new InvalidOperationException($"'{string.Join(' ', words)}' failed");

        return
        [
            .. told.Split('\n').Where(static l => l.StartsWith(Mark)).Select(static l => l.Split(Mark))
                .Select(static l => (l[2], double.Parse(l[1], CultureInfo.InvariantCulture)))
        ];
    }

    /// <summary>What the program does that was asked.</summary>
    public static int Tell(IEnumerable<(string Name, double Value)> measures)
    {
        foreach (var (name, value) in measures) Console.WriteLine(FormattableString.Invariant($"{Mark}{value}{Mark}{name}"));
        return 0;
    }
}
