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
        // By place: a target that wakes may add or remove others.
        for (int i = 0; i < _passthroughTargets.Count; i++)
            if (_passthroughTargets[i] != null) _passthroughTargets[i].SetActive(active);
    }
}
