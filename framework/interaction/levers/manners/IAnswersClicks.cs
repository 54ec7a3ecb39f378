namespace QuillfenVR;

/// <summary>A device with several knobs or levers, of which a click on one may mean more than its other end.</summary>
public interface IAnswersClicks
{
    /// <returns>The axis value to which the hand turns what was clicked.</returns>
    float Answer(LimitedIndirectGrabbableController clicked);
}
