/*
 * Counts frames and adds up time until more than half a second has gathered, then shows the
 * average rate beside the sizes of the managed heap and begins the next interval.
 */
using System.Globalization;

namespace QuillfenVR;

/// <summary>Pictures a second, and how much memory the game has and uses.</summary>
public class DebugProfiler : FloatingPanel
{
    private const double updateRate = 0.5;

    [Authored] private Text profilerText;

    private int frameCount;
    private double timeAccumulator;

    protected override void OnFrame()
    {
        if (Time.FramesLeft == 1) frameCount++;
        timeAccumulator += Time.Delta;
        if (timeAccumulator <= updateRate) return;

        // The check above guarantees a divisor over 0.5. With 45 frames in 0.51 seconds this
        // passes 88.2, which Show cuts to 88.
        Show(frameCount / timeAccumulator);
        frameCount = 0;
        timeAccumulator -= updateRate;
    }

    private void Show(double fps)
    {
        var heap = GC.GetGCMemoryInfo();
        // Passing false reads the total without waiting for a collection, so garbage not yet
        // collected can be included.
        profilerText.Value = string.Join('\n',
            FormatProfilerLine("FPS", "#00ff00", $"{(int)fps}"),
            FormatProfilerLine("Heap", "white", Bytes(heap.TotalCommittedBytes)),
            FormatProfilerLine("Used", "white", Bytes(GC.GetTotalMemory(forceFullCollection: false))));
    }

    private static string FormatProfilerLine(string label, string color, string value) => $"<color=#cdcdcd>{label}:</color> <color={color}>{value}</color>";
    private static string Bytes(long count) => string.Create(CultureInfo.InvariantCulture, $"{count:N0}bytes");
}
