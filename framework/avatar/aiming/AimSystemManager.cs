namespace QuillfenVR;

/// <summary>Lets aims act on the pose that a frame's animations have left, unless nobody sees it.</summary>
public class AimSystemManager : Component, IManualLateUpdate
{
    [Authored] private AimSystem[] systems = [];
    [Authored] private VisibilityEvents optionalVisibilityEvents;

    protected override void OnEnabled() => UpdateManager.RegisterManualLateUpdate(this);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualLateUpdate(this);

    public void ManualLateUpdate()
    {
        if (optionalVisibilityEvents != null && !optionalVisibilityEvents.IsVisibleByAnyCamera) return;

        foreach (var system in systems)
            if (system.IsActive) system.Calculate();
    }
}
