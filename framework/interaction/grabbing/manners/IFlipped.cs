namespace QuillfenVR;

/// <summary>A bottle to flip: a pointer's flick tosses it up, and down to where the player pointed.</summary>
public interface IFlipped : IForThrowing
{
    /// <summary>So long a thing is in the air for one somersault.</summary>
    public const float Seconds = 0.8f;
}
