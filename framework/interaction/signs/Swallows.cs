namespace QuillfenVR;

/// <summary>What comes in here is gone, as in a woodchipper. Whoever means that points at it: nothing is put here that was let go elsewhere.</summary>
public class Swallows : Component;
