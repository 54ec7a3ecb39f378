using System.Diagnostics;
using System.Globalization;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>What the program holds once a guest has been everywhere, as a share of what a weak laptop has to give; and
/// what it can't give back, which may be no more after the fifth time than after the second. Without a window: what a graphics driver takes is its own affair.</summary>
public sealed class PlaceMemory : Limit
{
    /// <summary>Given to this very program, makes it go everywhere: only a fresh one holds nothing else.</summary>
    public const string Traveller = "--travel";

    private const int Rounds = 5;
    private const double Megabytes = 700, Wobble = 10; // code that is compiled anew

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
        double held = Read();
        double[] kept = [.. Enumerable.Range(0, Rounds).Select(_ => Read())];
        program.WaitForExit();
        yield return ($"after every place was visited: {held} of {Megabytes} MB", held / Megabytes);
        // What only a second visit needs, some 20 MB, stays from then on, and is no growth.
        yield return ($"kept after every place was visited {Rounds} times: {kept[^1]} MB, {kept[1]} after twice", kept[^1] / (kept[1] + Wobble));

        double Read() => double.Parse(program.StandardOutput.ReadLine()!, CultureInfo.InvariantCulture);
    }

    private static Process Start() =>
        Process.Start(new ProcessStartInfo("dotnet", [typeof(PlaceMemory).Assembly.Location, Traveller]) { RedirectStandardOutput = true })!;

    public static int Travel()
    {
        using var world = new World();
        using var drawing = new WorldDrawing(world, null); // who sees nothing would need no models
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
            if (i == 0) Tell();
            // How much room there is for garbage differs by 40 MB from one moment to the next.
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
            Tell();
        }
        return 0;

        static void Tell() => Console.WriteLine(FormattableString.Invariant($"{Environment.WorkingSet / 1e6:F0}"));
    }
}
