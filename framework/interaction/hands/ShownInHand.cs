namespace QuillfenVR;

/// <summary>On a figure that one takes to look at it: thumb and fingers hold it, and not a fist around it.</summary>
public class ShownInHand : Component;
