/*
 * Gathers log messages into a bounded queue and shows them on a panel. Hear runs on whichever
 * thread logs and only formats and enqueues, while OnLateFrame alone touches the text and the
 * background. Both hold the same lock around logBuffer and isStale, so the text is joined anew
 * only after something has arrived.
 */
using System.Globalization;

namespace QuillfenVR;

/// <summary>The latest messages of the log, on a panel as high as they need.</summary>
public class DebugConsole : FloatingPanel
{
    private const int maxLines = 16;

    [Authored] private Text consoleText;

    /// <summary>Grows with the text.</summary>
    [Authored] private Transform bgQuad;
    [Authored] private float spacePerLine = 1.1f;

    // Other threads log, too.
    private readonly Lock @lock = new();
    /// <summary>
    /// Room for one more than is shown, because Hear enqueues first and drops the oldest after: the
    /// 17th message is held for a moment, then the first goes.
    /// </summary>
    private readonly Queue<string> logBuffer = new(maxLines + 1);
    private bool isStale = true;

    protected override void OnCreated() => Log.OnMessage += Hear;
    protected override void OnDestroyed() => Log.OnMessage -= Hear;

    private void Hear(LogLevel level, string message, string stackTrace, object about)
    {
        string line = FormatConsoleLine(Time.RealNow, level switch { LogLevel.Error => "red", LogLevel.Warning => "yellow", _ => "white" }, message);
        lock (@lock)
        {
            logBuffer.Enqueue(line);
            if (logBuffer.Count > maxLines) logBuffer.Dequeue();
            isStale = true;
        }
    }

    private static string FormatConsoleLine(float time, string color, string message) =>
        string.Create(CultureInfo.InvariantCulture, $"<color=#666666>{time:0000.00}:</color> <color={color}>{message}</color>");

    protected override void OnLateFrame()
    {
        lock (@lock)
        {
            if (!isStale) return;

            isStale = false;
            consoleText.Value = string.Join('\n', logBuffer);
        }
        // Reached only when the text has changed. Three lines at the default spacing give 3 * 1.1
        // + 0.01 = 3.31.
        bgQuad.LocalScale = MathUtils.SetY(bgQuad.LocalScale, (spacePerLine * consoleText.LineCount) + 0.01f);
    }
}
