namespace QuillfenVR;

/// <summary>A camera in the hand: it looks at what the player points at, shows that to who holds it to the eyes, and turns round for a selfie.</summary>
public interface ITakesPhotos
{
    /// <summary>One sticks out of it, for the other hand.</summary>
    bool HasPhoto => false;

    static bool IsCamera(GrabbableItem held) => held && held.Get<ITakesPhotos>() is not null;
}
