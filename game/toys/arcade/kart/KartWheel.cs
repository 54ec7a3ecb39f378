using QuillfenVR;

/// <summary>Clockwise is to the right, also with the keys.</summary>
public class KartWheel : Component, ILeansWithSteps;
