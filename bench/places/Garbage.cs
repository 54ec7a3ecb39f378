using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>Bytes that a frame leaves to be collected in each place, the player standing still: most frames leave none, and what hosts say or do now and then costs little.</summary>
/// <remarks>The middle one of three spans: a picture that is painted when it is first seen stays, and comes once.</remarks>
public sealed class Garbage : Limit
{
    private const int Warm = 600, Spans = 3, Measured = 300;

    public override double Most => 256;

    public override IEnumerable<(string Name, double Milliseconds)> Measure()
    {
        foreach (string scene in SceneList.Shipped)
        {
            if (scene is "Loading" or "Blank" or "DevTools") continue; // no guest gets there

            using var world = new World();
            using var drawing = new Drawing(world, null);
            Resort.Open(scene);
            var zones = world.Scenes.FindAll<TeleportZone>(includeInactive: true).Where(z => z.PointType == TeleportZone.TeleportPointTypes.TeleportZone);
            foreach (var place in zones.GroupBy(Views.PlaceOf).ToArray())
            {
                TeleportManager.Instance.Teleport(place.First(), instant: true);
                for (int i = 0; i < Warm; i++) world.Step(1f / 90f);
                double[] left = [.. Enumerable.Range(0, Spans).Select(_ => Span(world)).Order()];
                yield return ($"bytes left by a frame of {scene}, {place.Key} (a number)", left[Spans / 2]);
            }
        }
    }

    private static double Span(World world)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Measured; i++) world.Step(1f / 90f);
        return (GC.GetAllocatedBytesForCurrentThread() - before) / (double)Measured;
    }
}
