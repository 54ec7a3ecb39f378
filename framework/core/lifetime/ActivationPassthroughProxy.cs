namespace QuillfenVR;

/// <summary>Switches other objects on and off together with itself.</summary>
public class ActivationPassthroughProxy : Component
{
    [Authored] private List<SceneObject> _passthroughTargets = [];

    /// <summary>One added while the proxy is on waits for its next switch.</summary>
    public void AddTarget(SceneObject target)
    {
        if (!_passthroughTargets.Contains(target)) _passthroughTargets.Add(target);
    }

    public bool RemoveTarget(SceneObject target) => _passthroughTargets.Remove(target);

    protected override void OnEnabled() => SwitchTargets(true);
    protected override void OnDisabled() => SwitchTargets(false);

    private void SwitchTargets(bool active)
    {
        foreach (var target in _passthroughTargets)
            if (target != null) target.SetActive(active);
    }
}
