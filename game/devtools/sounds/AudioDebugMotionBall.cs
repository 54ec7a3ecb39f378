using QuillfenVR;

/// <summary>Hangs beside the head: let go of it, and the mixing desk is there.</summary>
public class AudioDebugMotionBall : Component
{
    [Authored] private GrabbableItem pickupable;

    protected override void OnEnabled() => pickupable.OnReleased += CallDesk;
    protected override void OnDisabled() => pickupable.OnReleased -= CallDesk;

    private void CallDesk(GrabbableItem item, InteractionHandController hand)
    {
        AudioDebugMixingConsole.Instance.MoveMixingConsole();
        Destroy(SceneObject);
    }
}
