namespace QuillfenVR;

/// <summary>On an item that is held against what comes flying, as an umbrella or a shield.</summary>
public class KeepsOff : Component
{
    /// <summary>The middle of what covers the player. It looks away from them.</summary>
    [Authored] private Transform cover;

    public Transform Cover => cover;
}
