namespace QuillfenVR;

/// <summary>A kite: a pointer's flick throws it up, whatever stands behind it.</summary>
public interface IThrownUp : IForThrowing;
