namespace QuillfenVR;

/// <summary>There to be thrown, as a dart or a basketball: whoever holds one for the first time learns how a pointer throws.</summary>
public interface IForThrowing;
