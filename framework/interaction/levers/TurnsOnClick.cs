namespace QuillfenVR;

/// <summary>On what goes round without an end, but only one way round does something: a click turns it on that way.</summary>
public class TurnsOnClick : Component
{
    [Authored] private float degrees = 360f;

    public float Degrees => degrees;
}
