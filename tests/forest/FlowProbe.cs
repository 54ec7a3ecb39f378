/*
 * Prints, without asserting anything, the UV point and flow vector that the river's first flow
 * surface gives for five world points after one simulated second.
 */
using QuillfenVR;
namespace Tidewick.Tests.Forest;
public sealed class FlowProbe
{
    [Fact]
    public void Probe()
    {
        using var world = new TestWorld();
        Resort.Open("Forest/River");
        world.Run(seconds: 1);
        var f = World.Current.Scenes.FindAll<FlowSurface>().First();
        foreach (var p in new Vector3[] { new(15, 0, 8), new(24, 0, 8), new(15, 0, 17), new(13, 0, 20.5f), new(9, 0, 3) })
            Console.WriteLine($"FLOW {p} uv {f.WorldPointToUVPoint(p)} flow {f.GetFlowVectorAtWorldPoint(p, false)}");
    }
}
