namespace QuillfenVR;

/// <summary>A lever that leads something to and fro. While it is in the hand, the keys that walk push it.</summary>
public interface ILeansWithSteps
{
    /// <summary>What it drives: there one looks meanwhile, and not at the hand.</summary>
    Vector3? Watched => null;
}
