using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>The longest frame of a journey, without drawing: on a first visit a place is read and built, later it only wakes.</summary>
public sealed class Journeys : Limit
{
    private static readonly string[] Places = ["Beach", "DiveSite", "Overlook", "Resort"];

    /// <summary>Places of the first scene that are built when somebody comes near.</summary>
    private static readonly string[] Near = ["Square", "Galley", "Stage", "Studio"];

    public override double Most => 30;

    public override IEnumerable<(string Name, double Milliseconds)> Measure()
    {
        using var world = World.Current;
        Resort.Open("Resort");
        Run(world, 200);
        foreach (string place in Near)
            yield return ($"longest frame of a first way to the {place}", Teleport(world, place));
        foreach (string visit in new[] { "first", "second" })
            foreach (string place in Places)
                yield return ($"longest frame of a {visit} journey to {place}", Travel(world, place));
    }

    private static double Travel(World world, string place)
    {
        MultiSceneController.Instance.DoSceneGroupTransition(place, 0.3f, 0.3f);
        double longest = Run(world, 1);
        while (MultiSceneController.Instance.IsChangingScene) longest = Math.Max(longest, Run(world, 1));
        return Math.Max(longest, Run(world, 150));
    }

    private static double Teleport(World world, string place)
    {
        var zone = world.Scenes.Active.Roots[0].Transform.Find($"{place}/Zones")!.AllBelow<TeleportZone>()[0];
        TeleportManager.Instance.Teleport(zone, instant: false);
        return Run(world, 200);
    }

    private static double Run(World world, int frames)
    {
        double longest = 0;
        for (int i = 0; i < frames; i++) longest = Math.Max(longest, ThreadTime.Of(() => world.Step(1f / 90f)));
        return longest;
    }
}
