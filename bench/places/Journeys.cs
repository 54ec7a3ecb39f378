using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>The longest frame of a journey, without drawing: on a first visit a place is read and built, later it only wakes.</summary>
/// <remarks>Of several guests the middle one counts: a single frame can be long by chance.</remarks>
public sealed class Journeys : Limit
{
    /// <summary>Given to this very program, makes it one of the guests.</summary>
    public const string Guest = "--journeys";

    private const int Guests = 3;
    private static readonly string[] Places = ["Beach", "DiveSite", "Overlook", "Resort"];

    public override double Most => 30;

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        PlaceMemory.Rehearse();
        var told = Enumerable.Range(0, Guests).Select(static _ => OwnProgram.Ask(Guest).GetAwaiter().GetResult()).ToArray();
        return told[0].Select((way, i) => (way.Name, told.Select(t => t[i].Value).Order().ElementAt(Guests / 2)));
    }

    /// <summary>What the program of one guest does.</summary>
    public static IEnumerable<(string Name, double Value)> Travel()
    {
        using var world = new World();
        using var drawing = new WorldDrawing(world, null); // the game reads less in a frame while somebody might see it stutter
        Resort.Open("Resort");
        Frames.Run(world, 200);
        GC.Collect(); // as the program does once its first picture is there
        // Places of the first scene are built when somebody comes near.
        foreach (var place in world.Scenes.Active.Roots[0].Transform.Children.ToArray())
            if (place.Find("Zones") is { } zones)
                yield return ($"longest frame of a first way to the {place.Name}", Teleport(world, zones.AllBelow<TeleportZone>()[0]));
        yield return ("longest frame of a way on which the game is saved", Save(world));
        foreach (string visit in new[] { "first", "second" })
            foreach (string place in Places)
                yield return ($"longest frame of a {visit} journey to {place}", Travel(world, place));
    }

    private static double Save(World world)
    {
        string folder = Folders.Persistent = Directory.CreateTempSubdirectory("tidewick").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        var saves = SaveStateManager.Instance;
        saves.SetSaveStateIndex(0);
        saves.SaveFullSaveState(allowAsync: false); // paintings, which a graphics card hands out beside the game
        saves.RequestSaveNextTeleport();
        double longest = Teleport(world, world.Scenes.FindAll<TeleportZone>()[0]);
        saves.SetSaveStateIndex(-1);
        return longest;
    }

    private static double Travel(World world, string place)
    {
        MultiSceneController.Instance.DoSceneGroupTransition(place, 0.3f, 0.3f);
        double longest = Frames.Longest(world, 1);
        while (MultiSceneController.Instance.IsChangingScene) longest = Math.Max(longest, Frames.Longest(world, 1));
        return Math.Max(longest, Frames.Longest(world, 150));
    }

    private static double Teleport(World world, TeleportZone zone)
    {
        TeleportManager.Instance.Teleport(zone, instant: false);
        return Frames.Longest(world, 200);
    }
}
