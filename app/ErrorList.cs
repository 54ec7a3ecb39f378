using System.Text.RegularExpressions;

namespace Tidewick.App;

/// <summary>Prints the game's log, and the errors once more at the end, where they are seen.</summary>
internal sealed partial class ErrorList : IDisposable
{
    private const int MostShown = 20;

    private readonly Dictionary<string, int> timesByError = [];

    /// <summary>The game's own console shows some messages in colour; a terminal would only show the tags.</summary>
    [GeneratedRegex("</?color[^>]*>")]
    private static partial Regex ColorTags { get; }

    public ErrorList() => Log.OnMessage += Hear;

    public bool IsEmpty => timesByError.Count == 0;

    public void Dispose() => Log.OnMessage -= Hear;

    public void Print()
    {
        lock (timesByError)
        {
            if (IsEmpty) return;

            Console.Error.WriteLine("\nWhat went wrong:");
            foreach (var (error, times) in timesByError.Take(MostShown)) Console.Error.WriteLine(times > 1 ? $"{error}\n  ({times} times)" : error);
            if (timesByError.Count > MostShown) Console.Error.WriteLine($"and {timesByError.Count - MostShown} others");
        }
    }

    private void Hear(LogLevel level, string message, string stack, object? about)
    {
        string text = ColorTags.Replace(stack.Length > 0 ? $"{message}\n{stack}" : message, "");
        if (level == LogLevel.Error)
        {
            lock (timesByError)
            {
                int times = timesByError.GetValueOrDefault(text);
                timesByError[text] = times + 1;
                if (times > 0) return; // one that comes every frame would push all others off the screen
            }
        }
        (level == LogLevel.Error ? Console.Error : Console.Out).WriteLine(level == LogLevel.Log ? text : $"{level}: {text}");
    }
}
