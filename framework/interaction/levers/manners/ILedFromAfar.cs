namespace QuillfenVR;

/// <summary>What is touched by moving something else, as a screen with its mouse.</summary>
public interface ILedFromAfar
{
    /// <summary>What one takes to do so; null while that would do nothing.</summary>
    GrabbableItem Leader { get; }
}
