/*
 * Three camera events split each picture into two spans: from culling to rendering, and from there
 * to the end. Both spans are summed over a batch of pictures, then shown as averages and set back
 * to zero.
 */
using System.Diagnostics;

/// <summary>Reads how long a camera takes for its pictures, to choose what it sees and to draw it.</summary>
public class CameraEventsTest : Component
{
    private const int PicturesPerReading = 60;

    [Authored] private CameraEvents events;
    [Authored] private Text label;

    private long began;
    private TimeSpan choosing, drawing;
    private int pictures;

    protected override void OnEnabled()
    {
        events.OnPreCullEvent += Begin;
        events.OnPreRenderEvent += Chosen;
        events.OnPostRenderEvent += Drawn;
    }

    protected override void OnDisabled()
    {
        events.OnPreCullEvent -= Begin;
        events.OnPreRenderEvent -= Chosen;
        events.OnPostRenderEvent -= Drawn;
    }

    private void Begin(CameraEvents camera) => began = Stopwatch.GetTimestamp();

    private void Chosen(CameraEvents camera)
    {
        choosing += Stopwatch.GetElapsedTime(began);
        // One timestamp serves both spans, so it must restart here, or the time for choosing would
        // count as drawing too.
        began = Stopwatch.GetTimestamp();
    }

    private void Drawn(CameraEvents camera)
    {
        drawing += Stopwatch.GetElapsedTime(began);
        // Sums of 30 ms over 60 pictures show as 0.50 ms; until the batch is full, the label keeps
        // its last reading.
        if (++pictures < PicturesPerReading) return;

        label.Value = $"Chosen in {choosing.TotalMilliseconds / pictures:0.00} ms\nDrawn in {drawing.TotalMilliseconds / pictures:0.00} ms";
        (choosing, drawing, pictures) = (default, default, 0);
    }
}
