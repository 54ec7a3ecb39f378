using System.Diagnostics;

namespace Tidewick.Bench;

/// <summary>What a newcomer waits after "git clone" and "./play", until the game's window shows a picture: all is built, and no compiler is running yet.</summary>
/// <remarks>Packages that this machine lacks are fetched before the clock starts: how long that takes is up to the network.</remarks>
public sealed class FreshClone : Limit
{
    public override double Most => 30;
    public override string Unit => "s";

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        StartUp.BuildGame(); // with the same packages
        string clone = Directory.CreateTempSubdirectory("tidewick").FullName;
        string compiler = $"{Path.GetFileName(clone)}-compiler"; // puts a file of that name beside the clone
        CopySources(Path.GetDirectoryName(Folders.Content)!, clone);
        var start = FirstStart.AsNewcomer(clone, "bash", Path.Combine(clone, "play"));
        start.Environment["SharedCompilationId"] = compiler; // others may have one at work
        start.Environment["MSBUILDDISABLENODEREUSE"] = "1";
        start.Environment["NuGetAudit"] = "false"; // asks the network, too
        var clock = Stopwatch.StartNew();
        using var game = Process.Start(start)!;
        try
        {
            game.ErrorDataReceived += static (_, _) => { };
            game.BeginErrorReadLine();
            StartUp.WaitFor("The player sees how far", game);
            yield return ("a fresh clone, built and started, to the first picture in its window", clock.Elapsed.TotalSeconds);
        }
        finally
        {
            game.Kill(entireProcessTree: true);
            game.WaitForExit();
            string tools = Run("dotnet", "msbuild", Path.Combine(clone, "app"), "-getProperty:RoslynTargetsPath");
            Run("dotnet", Path.Combine(tools, "bincore", "VBCSCompiler.dll"), "-shutdown", $"-pipename:{compiler}");
            Directory.Delete(clone, recursive: true);
        }
    }

    private static void CopySources(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (string file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
        foreach (string folder in Directory.GetDirectories(from))
            if (Path.GetFileName(folder) is var name and not ("out" or "bin" or "obj" or ".git")) CopySources(folder, Path.Combine(to, name));
    }

    private static string Run(string program, params string[] words)
    {
        using var tool = Process.Start(new ProcessStartInfo(program, words) { RedirectStandardOutput = true })!;
        string told = tool.StandardOutput.ReadToEnd().Trim();
        tool.WaitForExit();
        return told;
    }
}
