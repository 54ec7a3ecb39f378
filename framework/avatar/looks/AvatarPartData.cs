using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Something to choose for one place of an avatar: a haircut, a beard, a shirt, a pair of glasses.</summary>
[CreateAssetPathDataLookup]
public class AvatarPartData : Asset
{
    [Authored] private PlayerAvatarController.AvatarPart avatarPart;
    [Authored] private SceneObject template;

    /// <summary>Takes a second colour.</summary>
    [Authored] private bool multicolored;
    [Authored] private AvatarPartAnimationMappingData animationMappingData;

    public PlayerAvatarController.AvatarPart AvatarPart => avatarPart;
    public SceneObject Template => template;
    public bool Multicolored => multicolored;
    public AvatarPartAnimationMappingData AnimationMappingData => animationMappingData;
}
