namespace Tidewick.Bench;

/// <summary>A row for what has no barest way to do it: its milliseconds against the most that players don't notice.</summary>
/// <remarks>Derive with an empty constructor and it is found.</remarks>
public abstract class Limit
{
    /// <summary>Milliseconds.</summary>
    public abstract double Most { get; }

    /// <summary>What was measured, each with its milliseconds.</summary>
    public abstract IEnumerable<(string Name, double Milliseconds)> Measure();
}
