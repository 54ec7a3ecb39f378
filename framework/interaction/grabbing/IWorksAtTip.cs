namespace QuillfenVR;

/// <summary>A held thing that does something where its end touches, as a brush.</summary>
public interface IWorksAtTip
{
    /// <summary>From the end on, away from the hand.</summary>
    Ray Tip { get; }
}
