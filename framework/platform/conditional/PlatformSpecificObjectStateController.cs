namespace QuillfenVR;

/// <summary>Knows whether the game runs on one of some platforms.</summary>
public abstract class VRPlatformChecker : Component
{
    [Authored] private List<VRPlatformTypeContainer> _supportedPlatformTypes = [];

    public bool IsInMask => _supportedPlatformTypes.Exists(static p => p.platformType == FenPlatformManager.CurrentPlatform);

    public class VRPlatformTypeContainer
    {
        public PlatformType platformType;
    }
}

/// <summary>Shows some objects on its platforms, and others everywhere else.</summary>
public class PlatformSpecificObjectStateController : VRPlatformChecker
{
    [Authored] private SceneObject[] _validPlatformSceneObjects = [];
    [Authored] private SceneObject[] _invalidPlatformSceneObjects = [];

    protected override void OnCreated()
    {
        foreach (var thing in _validPlatformSceneObjects) thing.SetActive(IsInMask);
        foreach (var thing in _invalidPlatformSceneObjects) thing.SetActive(!IsInMask);
    }
}
