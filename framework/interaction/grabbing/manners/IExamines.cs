namespace QuillfenVR;

/// <summary>A held thing that looks closely at what is right before it, as a critic's device. What the player points at comes into its sight.</summary>
public interface IExamines
{
    /// <summary>The middle of what it sees, before it along its z axis.</summary>
    Transform Sight { get; }
}
