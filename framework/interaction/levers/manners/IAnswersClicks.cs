namespace QuillfenVR;

/// <summary>A device that knows how far a click turns its knobs and levers, and what else comes of it.</summary>
public interface IAnswersClicks
{
    /// <returns>The axis value to which the hand turns what was clicked.</returns>
    float Answer(LimitedIndirectGrabbableController clicked);
}
