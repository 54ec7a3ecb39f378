namespace QuillfenVR;

/// <summary>On what a click turns on by so much, and not to its other end. What has an end goes back from there.</summary>
public class TurnsOnClick : Component
{
    private const float AtEnd = 0.02f; // of the way

    [Authored] private float degrees = 360f;

    private bool goesBack;

    public float Degrees => goesBack ? -degrees : degrees;

    /// <summary>Hears how far that is which it moves, from 0 to 1: once there, clicks turn it the other way, until that is back.</summary>
    public void Follow(float share) => goesBack = share > (goesBack ? AtEnd : 1f - AtEnd);
}
