using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>What the dearest view of each place asks of the graphics card, shadows included, as a share of the most it may ask.</summary>
public class Views : CountInScenes
{
    private const int MostDraws = 350, MostTriangles = 900_000, Directions = 4;

    public override double Most => 1;
    public override string Unit => "";

    public override IEnumerable<(string Name, double Value)> MeasureIn(string scene)
    {
        // What is drawn doesn't depend on the picture's size.
        using var device = GraphicsDevice.Open(64, 36, "Bench", isHidden: true);
        device.OnlyCounts = true;
        using var world = new World();
        using var drawing = new WorldDrawing(world, device) { IsSkipped = true, Quality = Quality.Full };
        Resort.Open(scene);
        Frames.Run(world, 200);
        foreach (var place in GuestPlaces.Of(world))
        {
            DrawnAmount most = default;
            foreach (var zone in place)
            {
                TeleportManager.Instance.Teleport(zone, instant: true);
                Frames.Run(world, 150);
                for (int i = 0; i < Directions; i++)
                {
                    BeforeTurn();
                    most = DrawnAmount.Greater(most, TurnTo(world, drawing, (i + 1) * 360f / Directions));
                }
            }
            yield return (
                $"dearest view of {scene}, {place.Key}: {most.Draws} draws, {most.Triangles} triangles",
                Math.Max((double)most.Draws / MostDraws, (double)most.Triangles / MostTriangles));
        }
    }

    /// <summary>The player stands in a zone, and is about to look elsewhere.</summary>
    protected virtual void BeforeTurn() { }

    /// <summary>The most that any frame takes while the head turns on, and when it has come to rest.</summary>
    private static DrawnAmount TurnTo(World world, WorldDrawing drawing, float angle)
    {
        const int frames = 30;
        _ = new InputScript(FormattableString.Invariant($"0: {{ head: {{ turn: [8 {angle} 0] in: {frames} }} }}"), world);
        drawing.IsSkipped = false;
        Frames.Run(world, 1); // after frames that went undrawn, there are no shadows yet to be shared
        DrawnAmount most = default;
        for (int i = 0; i < frames + 6; i++)
        {
            var before = drawing.Device!.Drawn;
            Frames.Run(world, 1);
            drawing.Device.Present();
            most = DrawnAmount.Greater(most, drawing.Device.Drawn - before);
        }
        drawing.IsSkipped = true;
        return most;
    }
}
