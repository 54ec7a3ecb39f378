namespace QuillfenVR;

/// <summary>Whoever points at this clear wall means what one sees behind it, as the fruit in a blender.</summary>
public class MeansInside : Component;
