namespace QuillfenVR;

/// <summary>A tool for each hand: whoever takes one wants its partner in the other hand, and uses them tip to tip.</summary>
public interface IWorksInPairs
{
    /// <summary>None while it is alone.</summary>
    GrabbableItem Partner { get; }

    /// <summary>From the end on, away from the hand.</summary>
    Ray End { get; }
}
