namespace Tidewick.Bench;

/// <summary>A frame of each place without drawing, the player standing still. Half of a headset's frame is left to the drawing.</summary>
public sealed class PlaceFrames : Limit
{
    private const int Warm = 600, Measured = 300;

    public override double Most => 5.5;

    public override IEnumerable<(string Name, double Milliseconds)> Measure()
    {
        foreach (string place in SceneList.Shipped)
        {
            if (place == "Loading") continue;

            using var world = new World();
            Resort.Open(place);
            var times = new double[Measured];
            for (int i = -Warm; i < Measured; i++)
            {
                double time = ThreadTime.Of(() => world.Step(1f / 90f));
                if (i >= 0) times[i] = time;
            }
            Array.Sort(times);
            yield return ($"a frame of {place}", times[Measured / 2]);
        }
    }
}
