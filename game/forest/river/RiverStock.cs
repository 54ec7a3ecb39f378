using QuillfenVR;

/// <summary>On what belongs to a river as long as nobody has taken it out.</summary>
public class RiverStock : Component, ILaidOutAnew;
