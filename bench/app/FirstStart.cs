using System.Diagnostics;
using System.Globalization;

namespace Tidewick.Bench;

/// <summary>The very first start of the game, as "./play" last built it, on a machine with two cores: no model, sound or picture is kept from before.</summary>
public sealed class FirstStart : Limit
{
    private const int Cores = 2;

    public override double Most => 10_000;

    public override IEnumerable<(string Name, double Milliseconds)> Measure()
    {
        string home = Directory.CreateTempSubdirectory("tidewick").FullName;
        var start = new ProcessStartInfo("dotnet", [StartUp.LastBuilt, "--frames", "1"]) { RedirectStandardOutput = true, RedirectStandardError = true };
        // Where systems keep what programs can make again.
        start.Environment["XDG_DATA_HOME"] = start.Environment["LOCALAPPDATA"] = home;
        using var game = Process.Start(start)!;
        if (OperatingSystem.IsLinux() || OperatingSystem.IsWindows()) game.ProcessorAffinity = (1 << Cores) - 1;
        game.StandardError.ReadToEndAsync();
        while (game.StandardOutput.ReadLine() is { } line)
        {
            if (line.Split("First picture after ") is not [_, var seconds]) continue;

            yield return ($"the very first start on {Cores} cores, to the first picture", 1000 * double.Parse(seconds.Split(' ')[0], CultureInfo.InvariantCulture));
        }
        game.WaitForExit();
        Directory.Delete(home, recursive: true);
    }
}
