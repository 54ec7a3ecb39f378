namespace QuillfenVR;

/// <summary>On what a click turns on by so much, and not to its other end. What has an end goes back from there.</summary>
public class TurnsOnClick : Component
{
    [Authored] private float degrees = 360f;

    /// <summary>What it moves has come to its end: the next click leads back.</summary>
    public bool GoesBack { get; set; }
    public float Degrees => GoesBack ? -degrees : degrees;
}
