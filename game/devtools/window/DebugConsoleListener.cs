using System.Text;
using QuillfenVR;

namespace QuillfenVRTools;

/// <summary>Hears all that is logged: keeps the latest messages to look at, and everything to write into a file.</summary>
public class DebugConsoleListener : Component
{
    private const int MostLogged = 4_000_000; // letters; beyond, the older half goes

    [Authored] private int _maxLines = 16;

    private readonly List<LogMessage> _lines = [];
    private readonly StringBuilder _logBuilder = new(), _fullLogBuilder = new();
    private int thread;
    private bool isReporting;

    /// <summary>After each message.</summary>
    public event Action LogUpdated;

    /// <summary>The oldest first; one that came again stands at the end, and says how often.</summary>
    public IReadOnlyList<LogMessage> Lines => _lines;
    public string LogString => _logBuilder.ToString();

    protected override void OnCreated()
    {
        thread = System.Environment.CurrentManagedThreadId;
        Log.OnMessage += Hear;
    }

    protected override void OnDestroyed() => Log.OnMessage -= Hear;

    public void Clear()
    {
        _lines.Clear();
        _logBuilder.Clear();
    }

    private void Hear(LogLevel level, string message, string stackTrace, object about)
    {
        // What other threads say would come in the middle of a frame.
        if (System.Environment.CurrentManagedThreadId == thread) LogMessageReceived(message, stackTrace, level);
    }

    public void LogMessageReceived(string message, string stackTrace, LogLevel level)
    {
        if (_fullLogBuilder.Length > MostLogged) _fullLogBuilder.Remove(0, MostLogged / 2);
        _fullLogBuilder.Append($"\r\n\r\n{level} message\r\n==============================\r\n{message}\r\n------------------------------\r\n{stackTrace}");

        var line = new LogMessage(Time.RealNow, message, level, 1, stackTrace);
        int known = _lines.IndexOf(line);
        if (known >= 0)
        {
            line = line with { count = _lines[known].count + 1 };
            _lines.RemoveAt(known);
        }
        _lines.Add(line);
        if (_lines.Count > _maxLines) _lines.RemoveRange(0, _lines.Count - _maxLines);
        _logBuilder.Clear().AppendJoin('\n', _lines);
        Report();
    }

    /// <summary>A reader that logs would be told of its own message for ever.</summary>
    private void Report()
    {
        if (isReporting) return;

        isReporting = true;
        try
        {
            LogUpdated?.Invoke();
        }
        finally
        {
            isReporting = false;
        }
    }

    /// <summary>Writes everything into a new file. A failure is logged, too.</summary>
    public Task SaveToFile()
    {
        string build = FenBuildInfo.ChangesetUsedForThisBuild is { number: > 0 } made ? $"_cs{made.number}" : "";
        string folder = Path.Combine(Folders.Persistent, "PlayerLogs");
        string path = Path.Combine(folder, $"PlayerLog_{AppDomain.CurrentDomain.FriendlyName}{build}_{DateTime.UtcNow.ToLocalTime():yyyy-MM-dd--HH-mm-ss}.txt");
        Log.Info($"Logs saved to: {path}");
        return Write(folder, path, _fullLogBuilder.ToString());
    }

    private static async Task Write(string folder, string path, string text)
    {
        try
        {
            Directory.CreateDirectory(folder);
            await File.WriteAllTextAsync(path, text).ConfigureAwait(false);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The logs could not be saved: {fault.Message}");
        }
    }

    /// <summary>The same message from the same place counts as one, whenever it came and however grave it was.</summary>
    public readonly record struct LogMessage(float time, string message, LogLevel type, int count, string stackTrace)
    {
        public bool Equals(LogMessage other) => message == other.message && stackTrace == other.stackTrace;
        public override int GetHashCode() => HashCode.Combine(message, stackTrace);

        private string Color => type switch { LogLevel.Error => "red", LogLevel.Warning => "yellow", _ => "white" };
        private string Repeats => count < 2 ? "" : count < 1000 ? $" [x{count}]" : " [x999+]";

        public override string ToString() => FormattableString.Invariant($"<color=#666666>{time:0000.00}: </color><color={Color}>{message}{Repeats}</color>");
    }
}
