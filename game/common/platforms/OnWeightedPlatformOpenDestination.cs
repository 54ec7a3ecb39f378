using QuillfenVR.Teleportation;

/// <summary>A way to another place that is shut until enough weight lies on a platform. From then on it stays open.</summary>
public class OnWeightedPlatformOpenDestination : Component
{
    [Authored] private PhysicsWeightPlatform weightPlatform;
    [Authored] private TeleportZoneDataPair linkToOpen;
    [Authored] private ClipPlayer doorAnimation;

    protected override void OnStarted() => TeleportManager.Instance.SetEnabledStateOfLink(linkToOpen, false);
    protected override void OnEnabled() => weightPlatform.OnMaxWeighted += Open;
    protected override void OnDisabled() => weightPlatform.OnMaxWeighted -= Open;

    private void Open()
    {
        TeleportManager.Instance.SetEnabledStateOfLink(linkToOpen, true);
        doorAnimation.Play();
    }
}
