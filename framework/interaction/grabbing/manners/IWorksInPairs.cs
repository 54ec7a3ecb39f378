namespace QuillfenVR;

/// <summary>A thing for each hand: whoever takes one wants its partner in the other hand.</summary>
public interface IWorksInPairs
{
    /// <summary>None while it is alone.</summary>
    GrabbableItem Partner { get; }

    /// <summary>For what is used tip to tip: from the end on, away from the hand. None for what is held apart.</summary>
    Ray? End { get; }
}
