using System.Diagnostics;
using System.Globalization;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>What the program holds once a guest has been everywhere, as a share of what a weak laptop has to give; and
/// after the fifth time, when it may be no more. Without a window: what a graphics driver takes is its own affair.</summary>
public sealed class PlaceMemory : Limit
{
    /// <summary>Given to this very program, makes it go everywhere: only a fresh one holds nothing else.</summary>
    public const string Traveller = "--travel";

    private const int Rounds = 5;
    private const double Megabytes = 700, Wobble = 10; // garbage that is there by chance

    public override double Most => 1;
    public override string Unit => "";

    private static bool hasRehearsed;

    /// <summary>Sends a first guest everywhere: models and sounds that are new since the last time are made now, and not while somebody measures.</summary>
    internal static void Rehearse()
    {
        if (hasRehearsed) return;

        hasRehearsed = true;
        using var program = Start();
        program.StandardOutput.ReadLine();
        program.Kill();
        program.WaitForExit();
    }

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        Rehearse();
        using var program = Start();
        double[] held = new double[Rounds];
        for (int i = 0; i < Rounds; i++) held[i] = double.Parse(program.StandardOutput.ReadLine()!, CultureInfo.InvariantCulture);
        program.WaitForExit();
        yield return ($"after every place was visited: {held[0]} of {Megabytes} MB", held[0] / Megabytes);
        yield return ($"after every place was visited {Rounds} times: {held[^1]} MB, {held[0]} after once", held[^1] / (held[0] + Wobble));
    }

    private static Process Start() =>
        Process.Start(new ProcessStartInfo("dotnet", [typeof(PlaceMemory).Assembly.Location, Traveller]) { RedirectStandardOutput = true })!;

    public static int Travel()
    {
        using var world = new World();
        using var drawing = new Drawing(world, null); // who sees nothing would need no models
        Resort.Open();
        for (int i = 0; i < Rounds; i++)
        {
            foreach (string scene in GuestPlaces.Scenes)
            {
                MultiSceneController.Instance.DoSceneGroupTransition(scene, 0.3f, 0.3f);
                do Frames.Run(world, 1);
                while (MultiSceneController.Instance.IsChangingScene);
                foreach (var place in GuestPlaces.Of(world))
                {
                    TeleportManager.Instance.Teleport(place.First(), instant: true);
                    Frames.Run(world, 90);
                }
            }
            using var own = Process.GetCurrentProcess();
            Console.WriteLine(FormattableString.Invariant($"{own.WorkingSet64 / 1e6:F0}"));
        }
        return 0;
    }
}
