using System.Diagnostics;

namespace Tidewick.Bench;

/// <summary>From the command to the first picture in a window, as a player gets it: the game, as "./play" builds it, against a program that only clears one.</summary>
public class StartUp : Benchmark
{
    /// <summary>Given to this very program, makes it the empty one.</summary>
    public const string EmptyWindow = "--empty-window";

    private Process last;

    internal static string LastBuilt { get; } = Path.Combine(Path.GetDirectoryName(Folders.Content)!, "out/publish/App/release/Tidewick.dll");
    private protected string Game { get; set; } = LastBuilt;
    private protected string Holiday { get; private set; } = "";

    public override string Name => "start of the program, to the first picture";
    public override double Target => 5;
    public override int Rounds => 12;
    public override int Programs => 1; // each call is one

    public override void Prepare()
    {
        Holiday = Directory.CreateTempSubdirectory("tidewick").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(Holiday, recursive: true);
        BuildGame();
        Rehearse();
    }

    /// <summary>As "./play" does it for a player.</summary>
    internal static void BuildGame()
    {
        string script = Path.Combine(Path.GetDirectoryName(Folders.Content)!, "play");
        var start = new ProcessStartInfo("bash", [script, "--frames", "1"]) { RedirectStandardOutput = true };
        start.Environment["CI"] = "yes"; // or a run of a few frames would be built without compiling ahead
        using var game = Process.Start(start)!;
        game.StandardOutput.ReadToEnd();
        if (!File.Exists(LastBuilt)) throw new FileNotFoundException("./play built no game", LastBuilt);
    }

    /// <summary>Plays for a while, and ends as a player does: models and sounds that it had not kept, or that another version
    /// has cleared away, are made now and not in each start, and the card's programs are known.</summary>
    private protected void Rehearse()
    {
        using var program = StartGame();
        program.StandardError.ReadToEndAsync();
        program.StandardOutput.ReadToEndAsync();
        Thread.Sleep(TimeSpan.FromSeconds(15));
        if (!program.CloseMainWindow()) Process.Start("kill", $"{program.Id}").WaitForExit();
        program.WaitForExit();
    }

    public override void Ours()
    {
        last?.WaitForExit(); // two can't play the same holiday
        last = StartGame();
        WaitFor("First picture", last);
        last.Kill();
    }

    public override void Bare()
    {
        using var program = Start(typeof(StartUp).Assembly.Location, EmptyWindow);
        program.WaitForExit();
    }

    /// <summary>Until the program writes a line that begins like this.</summary>
    internal static void WaitFor(string sign, Process program)
    {
        while (program.StandardOutput.ReadLine() is { } line)
            if (line.StartsWith(sign, StringComparison.Ordinal)) return;
        throw new InvalidOperationException($"the game ended before it wrote '{sign}'");
    }

    public static int ShowEmptyWindow()
    {
        using var device = GraphicsDevice.Open(1280, 720, "Empty");
        device.Present();
        return 0;
    }

    private Process StartGame() => Start(Game, "--data", Holiday);

    private static Process Start(params string[] words) =>
        Process.Start(new ProcessStartInfo("dotnet", words) { RedirectStandardOutput = true, RedirectStandardError = true })!;
}
