using QuillfenVR;

/// <summary>Where a slingshot waits. A shop's demonstration on one kind of headset goes without.</summary>
public class SlingshotMountController : Component
{
    protected override void OnStarted()
    {
        if (FenPlatformManager.GetCurrentPlatform() == PlatformType.Oculus && ProgressionManager.IsDemo) SceneObject.SetActive(false);
    }
}
