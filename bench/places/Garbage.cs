using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>Bytes that a frame leaves to be collected in each place, the player standing still: most
/// frames leave none, and what hosts say or do now and then costs little.</summary>
/// <remarks>The middle one of three spans: a picture that is painted when it is first seen stays, and comes once.</remarks>
public sealed class Garbage : CountInScenes
{
    private const int Warm = 600, Spans = 3, Measured = 300;

    public override double Most => 256;
    public override string Unit => "B";

    public override IEnumerable<(string Name, double Value)> MeasureIn(string scene)
    {
        using var world = new World();
        using var drawing = new Drawing(world, null);
        Resort.Open(scene);
        foreach (var place in GuestPlaces.Of(world))
        {
            TeleportManager.Instance.Teleport(place.First(), instant: true);
            Frames.Run(world, Warm);
            yield return ($"bytes left by a frame of {scene}, {place.Key}", Usual(world));
        }
    }

    /// <summary>Bytes a frame, in the middle one of the spans.</summary>
    internal static double Usual(World world) => Enumerable.Range(0, Spans).Select(_ => Span(world)).Order().ElementAt(Spans / 2);

    private static double Span(World world)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames.Run(world, Measured);
        return (GC.GetAllocatedBytesForCurrentThread() - before) / (double)Measured;
    }
}
