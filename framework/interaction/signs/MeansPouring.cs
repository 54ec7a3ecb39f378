namespace QuillfenVR;

/// <summary>Whoever points here with a full mug may want to pour it out, however large this is, as ice that holds levers fast.</summary>
public class MeansPouring : Component;
