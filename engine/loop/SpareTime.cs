namespace Tidewick.Engine;

/// <summary>Work that only saves time later, such as making music before somebody plays it. It is done in
/// the background, one piece after another, once the game has got going.</summary>
public static class SpareTime
{
    private static readonly TaskCompletionSource Begun = new();
    private static readonly Lock Gate = new();
    private static Task last = Begun.Task;

    /// <summary>From now on there is some. Where nobody says so, as in tests, the work is never done.</summary>
    public static void Begin() => Begun.TrySetResult();

    internal static void Use(Action work)
    {
        lock (Gate) last = last.ContinueWith(_ => Guard.Run(work), TaskScheduler.Default);
    }
}
