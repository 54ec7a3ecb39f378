namespace Tidewick.Bench;

/// <summary>A row for what has no barest way to do it: what was measured, against the most that players don't notice.</summary>
/// <remarks>Derive with an empty constructor and it is found. Of more than a few measures, the table shows the worst; named on the command line, the class shows all.</remarks>
public abstract class Limit
{
    public abstract double Most { get; }

    /// <summary>Of <see cref="Most"/>, and of what is measured; empty for shares of a limit that the name tells.</summary>
    public virtual string Unit => "ms";

    /// <summary>What was measured, each with its value.</summary>
    public abstract IEnumerable<(string Name, double Value)> Measure();
}
