namespace QuillfenVR;

/// <summary>One hand holds it, the other one goes to and fro over it: strings, or the skin of a drum.</summary>
public interface IStrummedByOtherHand
{
    /// <summary>Its y looks out of the instrument, and its z away from the neck.</summary>
    Transform Strings { get; }

    // In their space: where the other hand waits, and where a stroke takes it.
    Vector3 StrokeFrom { get; }
    Vector3 StrokeTo { get; }
}
