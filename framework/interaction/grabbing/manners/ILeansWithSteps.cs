namespace QuillfenVR;

/// <summary>A lever that leads something to and fro. While it is in the hand, the keys that walk push it.</summary>
public interface ILeansWithSteps;
