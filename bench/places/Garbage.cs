using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>Bytes that a frame leaves to be collected in each place, the player standing still: most
/// frames leave none, and what hosts say or do now and then costs little.</summary>
/// <remarks>The middle one of some spans: a picture that is painted when it is first seen stays, and comes once. So does room
/// for as many drops and fish as a river ever has at a time, but that takes minutes.</remarks>
public sealed class Garbage : CountInScenes
{
    private const int Warm = 600, Spans = 9, Measured = 300;

    public override double Most => 256;
    public override string Unit => "B";

    public override IEnumerable<(string Name, double Value)> MeasureIn(string scene)
    {
        using var world = new World();
        using var drawing = new WorldDrawing(world, null);
        Resort.Open(scene);
        foreach (var place in GuestPlaces.Of(world))
        {
            TeleportManager.Instance.Teleport(place.First(), instant: true);
            Frames.Run(world, Warm);
            yield return ($"bytes left by a frame of {scene}, {place.Key}", Usual(world, Spans));
        }
    }

    /// <summary>Bytes a frame, in the middle one of the spans.</summary>
    internal static double Usual(World world, int spans = 3) => Enumerable.Range(0, spans).Select(_ => Span(world)).Order().ElementAt(spans / 2);

    private static double Span(World world)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames.Run(world, Measured);
        return (GC.GetAllocatedBytesForCurrentThread() - before) / (double)Measured;
    }
}
