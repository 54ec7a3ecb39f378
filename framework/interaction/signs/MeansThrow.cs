namespace QuillfenVR;

/// <summary>Whoever points at this with something in the hand means to throw it in, as into lava, however near a table is.</summary>
public class MeansThrow : Component;
