using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>Bytes that a frame leaves to be collected in each place, the player standing still: most frames leave none, and what hosts say or do now and then costs little.</summary>
public sealed class Garbage : Limit
{
    private const int Warm = 600, Measured = 300;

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
                long before = GC.GetAllocatedBytesForCurrentThread();
                for (int i = 0; i < Measured; i++) world.Step(1f / 90f);
                yield return ($"bytes left by a frame of {scene}, {place.Key} (a number)", (GC.GetAllocatedBytesForCurrentThread() - before) / (double)Measured);
            }
        }
    }
}
