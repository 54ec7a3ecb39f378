namespace QuillfenVR;

/// <summary>A thing that a hand sets on its way and leaves there. A saved game puts it there again.</summary>
public interface ISetByHand
{
    /// <summary>The share of its way, or of a turn.</summary>
    float NormalizedAxisValue { get; }

    /// <summary>The value for a saved game: what moves by itself is found at the end of its way.</summary>
    float RestingValue => NormalizedAxisValue;

    /// <summary>Sets it at once, as if it had always been there.</summary>
    void Restore(float normalizedValue);
}
