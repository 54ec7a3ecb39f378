namespace Tidewick.Bench;

/// <summary>How often the terrace's picture calls the graphics card, as on a good one: the most in any direction.</summary>
public sealed class TerraceCalls : Limit
{
    private const int Directions = 8;

    public override double Most => 4000;
    public override string Unit => "";

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        if (!CallCounter.IsPossible) yield break;

        CallCounter.Begin();
        using var device = GraphicsDevice.Open(1280, 720, "Bench", isHidden: true);
        using var world = new World();
        using var drawing = new WorldDrawing(world, device);
        Resort.Open();
        drawing.Quality = Quality.Full;
        long most = 0;
        for (int i = 0; i < Directions; i++)
        {
            // The first frames of a direction bring new things to the card.
            for (int frame = 0; frame < 6; frame++)
            {
                Input.Headset.Head.Report(new Vector3(0, 1.65f, 0), Quaternion.Euler(0, i * 360f / Directions, 0));
                long before = CallCounter.Calls;
                world.Step(1f / 90f);
                if (frame >= 3) most = Math.Max(most, CallCounter.Calls - before);
            }
        }
        yield return ("calls of the graphics card in a frame of the terrace", most);
    }
}
