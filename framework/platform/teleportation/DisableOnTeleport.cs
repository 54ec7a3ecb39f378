using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Switches objects off right before the player is moved.</summary>
public class DisableOnTeleport : Component
{
    [Authored] private List<SceneObject> _targets = [];

    public void AddTarget(SceneObject target)
    {
        if (!_targets.Contains(target)) _targets.Add(target);
    }

    public bool RemoveTarget(SceneObject target) => _targets.Remove(target);

    protected override void OnStarted() => TeleportManager.Instance.OnWillTeleport += OnWillTeleport;

    // Also while disabled: only the end ends it.
    protected override void OnDestroyed() => TeleportManager.Instance?.OnWillTeleport -= OnWillTeleport;

    private void OnWillTeleport(TeleportZone to, TeleportZone from)
    {
        foreach (var target in _targets)
            if (target != null) target.SetActive(false);
    }
}
