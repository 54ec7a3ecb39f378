namespace Tidewick.Bench;

/// <summary>A frame of each place without drawing, the player standing still. Half of a headset's frame is left to the drawing.</summary>
public sealed class PlaceFrames : Limit
{
    public override double Most => 5.5;

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        foreach (string place in GuestPlaces.Scenes)
        {
            using var world = new World();
            Resort.Open(place);
            yield return ($"a frame of {place}", Frames.Median(world, warm: 600, count: 300));
        }
    }
}
