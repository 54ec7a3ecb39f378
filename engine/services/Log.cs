namespace Tidewick.Engine;

public enum LogLevel { Log, Warning, Error }

/// <summary>The game's log. Never throws, whatever the message or a listener does.</summary>
public static class Log
{
    /// <summary>Hears level, message, stack trace (empty for plain messages) and the object concerned, if any. Can come from any thread.</summary>
    public static event Action<LogLevel, string, string, object?>? OnMessage;

    private static int errorCount;

    public static int ErrorCount => errorCount;

    /// <summary>Off, nothing is written and nothing counted.</summary>
    public static bool IsOn { get; set; } = true;

    public static void Info(string message, object? about = null) => Write(LogLevel.Log, message, "", about);
    public static void Warning(string message, object? about = null) => Write(LogLevel.Warning, message, "", about);
    public static void Error(string message, object? about = null) => Write(LogLevel.Error, message, "", about);

    public static void Exception(Exception fault, object? about = null) =>
        Write(LogLevel.Error, $"{fault.GetType().Name}: {fault.Message}", fault.StackTrace ?? "", about);

    private static void Write(LogLevel level, string message, string stack, object? about)
    {
        if (!IsOn) return;

        if (level == LogLevel.Error) Interlocked.Increment(ref errorCount);
        if (OnMessage is not { } listeners) return;

        foreach (var listener in listeners.GetInvocationList())
        {
            try
            {
                ((Action<LogLevel, string, string, object?>)listener)(level, message, stack, about);
            }
            catch (Exception fault)
            {
                // Reporting it through the log could come back here for ever.
                Console.Error.WriteLine($"A listener of the log failed: {fault}");
            }
        }
    }
}
