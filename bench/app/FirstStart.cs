using System.Diagnostics;
using System.Runtime.Versioning;

namespace Tidewick.Bench;

/// <summary>The very first start of the game, as "./play" builds it, on a machine with two cores: no model, sound, picture or shader is kept from before.</summary>
/// <remarks>As a share of what a player waits without wondering: two seconds for any picture, and ten for the terrace.</remarks>
public sealed class FirstStart : Limit
{
    private const int Cores = 2;

    private static readonly (string Line, string What, double Most)[] Signs =
        [("The player sees how far", "a picture with a bar", 2), ("First picture after", "the terrace", 10)];

    public override double Most => 1;
    public override string Unit => "";

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        StartUp.BuildGame();
        string home = Directory.CreateTempSubdirectory("tidewick").FullName;
        var clock = Stopwatch.StartNew();
        using var game = Process.Start(AsNewcomer(home, "dotnet", StartUp.LastBuilt))!;
        if (OperatingSystem.IsLinux() || OperatingSystem.IsWindows()) game.ProcessorAffinity = FirstCores();
        game.StandardError.ReadToEndAsync();
        foreach (var (sign, what, most) in Signs)
        {
            StartUp.WaitFor(sign, game);
            double seconds = clock.Elapsed.TotalSeconds;
            yield return (FormattableString.Invariant($"the very first start on {Cores} cores, to {what}: {seconds:F1} of {most} s"), seconds / most);
        }
        game.Kill();
        game.WaitForExit();
        Directory.Delete(home, recursive: true);
    }

    /// <summary>Nothing is kept from before, and all that is kept goes to a folder of its own.</summary>
    internal static ProcessStartInfo AsNewcomer(string home, string program, params string[] words)
    {
        var start = new ProcessStartInfo(program, words) { RedirectStandardOutput = true, RedirectStandardError = true };
        // Where systems keep what programs can make again.
        start.Environment["XDG_DATA_HOME"] = start.Environment["XDG_CACHE_HOME"] = start.Environment["LOCALAPPDATA"] = home;
        start.Environment["SDL_VIDEO_DRIVER"] = "offscreen"; // a window all the same, for a machine without a display
        return start;
    }

    /// <summary>Of those that this program may use itself.</summary>
    [SupportedOSPlatform("linux"), SupportedOSPlatform("windows")]
    private static nint FirstCores()
    {
        using var own = Process.GetCurrentProcess();
        nint left = own.ProcessorAffinity, taken = 0;
        for (int i = 0; i < Cores && left != 0; i++)
        {
            nint lowest = left & -left;
            (taken, left) = (taken | lowest, left ^ lowest);
        }
        return taken;
    }
}
