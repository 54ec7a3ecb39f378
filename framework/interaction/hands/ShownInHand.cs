namespace QuillfenVR;

/// <summary>On what one wants to see in the hand, as a figure or a hot dog: thumb and fingers hold it, and not a fist around it.</summary>
public class ShownInHand : Component;
