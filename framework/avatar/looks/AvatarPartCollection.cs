namespace QuillfenVR;

/// <summary>Parts that are offered together.</summary>
public class AvatarPartCollection : Asset
{
    [Authored] private AvatarPartData[] parts = [];
    public AvatarPartData[] Parts => parts;
}
