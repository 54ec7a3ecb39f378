namespace QuillfenVR;

/// <summary>On an item that does its work once it is let go.</summary>
public interface IWorksLeftAlone
{
    /// <summary>Meanwhile no hand hovers over it, unless to take it.</summary>
    bool IsWorking { get; }
}
