namespace QuillfenVR;

/// <summary>Beside colliders of clay, dough and the like, which a hand gets into, and of what it taps.</summary>
public class SoftSurface : Component
{
    /// <summary>Where a hand comes down, wherever one points at it.</summary>
    [Authored] private Transform top;

    public Transform Top => top;
}
