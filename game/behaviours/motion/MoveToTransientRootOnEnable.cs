using QuillfenVR.SceneManagement;

/// <summary>Belongs to the place where it is, not to what it came from.</summary>
public class MoveToTransientRootOnEnable : Component
{
    /// <summary>None for what has yet to wake in there.</summary>
    public Transform CameIn { get; private set; }

    protected override void OnEnabled()
    {
        CameIn ??= Transform.Parent;
        Transform.SetParent(this.GetTransientSceneRoot());
    }
}
