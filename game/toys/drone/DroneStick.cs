using QuillfenVR;

/// <summary>With it in the hand one flies by the keys, too, and doesn't walk away from the panel.</summary>
public class DroneStick : Component, ILeansWithSteps;
