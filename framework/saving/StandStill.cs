namespace QuillfenVR.Saving;

/// <summary>While many items are written down, nothing moves: what one of them has found out holds for all.</summary>
public static class StandStill
{
    private static readonly PerWorld<Dictionary<(object Subject, Delegate Look), object>> Known = new();

    public static void During(Action writing)
    {
        using (Begin()) writing();
    }

    /// <summary>For what takes several frames: it lasts until the result is disposed of.</summary>
    public static IDisposable Begin()
    {
        Known.Value = [];
        return new End();
    }

    /// <summary>Looks once, as long as it lasts; at other times each time.</summary>
    public static TResult Find<TSubject, TResult>(TSubject subject, Func<TSubject, TResult> look)
    {
        if (Known.Value is not { } known) return look(subject);
        if (!known.TryGetValue((subject, look), out object found)) known[(subject, look)] = found = look(subject);
        return (TResult)found;
    }

    private sealed class End : IDisposable
    {
        public void Dispose() => Known.Value = null;
    }
}
