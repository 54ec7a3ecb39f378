namespace QuillfenVR;

/// <summary>A thing that a hand sets on its way and leaves there. A saved game puts it there again.</summary>
public interface ISetByHand
{
    /// <summary>The share of its way, or of a turn.</summary>
    float NormalizedAxisValue { get; }

    /// <summary>The value for a saved game: what moves by itself is found at the end of its way.</summary>
    float RestingValue => NormalizedAxisValue;

    /// <summary>What the value doesn't tell of a machine: how far each of its parts is.</summary>
    float[] Parts => null;

    /// <summary>Sets it at once, as if it had always been there.</summary>
    void Restore(float normalizedValue);

    /// <param name="parts">Null for what has none, and in games that were saved before they were kept.</param>
    void Restore(float normalizedValue, float[] parts) => Restore(normalizedValue);
}
