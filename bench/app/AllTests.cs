using System.Diagnostics;
using System.Globalization;

namespace Tidewick.Bench;

/// <summary>All tests, as a newcomer runs them: the seconds that pass, and the memory that their
/// processes take, each as a share of what a small machine has to give.</summary>
public sealed class AllTests : Limit
{
    private const double Seconds = 180, Megabytes = 6000;

    public override double Most => 1;
    public override string Unit => "";

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        string script = Path.Combine(Path.GetDirectoryName(Folders.Content)!, "test");
        // The build isn't counted.
        using (var build = Process.Start(new ProcessStartInfo("bash", [script, "--filter", "FullyQualifiedName=None"]) { RedirectStandardOutput = true })!)
            build.StandardOutput.ReadToEnd();
        using var tests = Process.Start(new ProcessStartInfo("bash", [script]) { RedirectStandardOutput = true })!;
        string last = "";
        while (tests.StandardOutput.ReadLine() is { } line) last = line;
        tests.WaitForExit();
        // "Passed: 2800, Failed: 0, Skipped: 0, 160 s, 5500 MB"
        if (last.Split(", ") is not [_, var failed, _, var seconds, var megabytes]) throw new InvalidDataException($"./test ended with '{last}'");

        yield return ($"all tests: {seconds}", Number(seconds) / Seconds);
        yield return ($"all tests: {megabytes} in all their processes", Number(megabytes) / Megabytes);
        yield return ($"all tests: {failed}", failed == "Failed: 0" && tests.ExitCode == 0 ? 0 : double.PositiveInfinity); // a crash takes its tests along, uncounted
    }

    private static double Number(string text) => double.Parse(text.Split(' ')[0], CultureInfo.InvariantCulture);
}
