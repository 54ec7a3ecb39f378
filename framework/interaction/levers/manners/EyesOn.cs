namespace QuillfenVR;

/// <summary>On a lever: whoever holds it looks at what it moves, and not at the hand.</summary>
public class EyesOn : Component
{
    [Authored] private Transform place;

    public Vector3 Place => place.Position;
}
