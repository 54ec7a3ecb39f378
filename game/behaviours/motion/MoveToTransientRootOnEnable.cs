using QuillfenVR.SceneManagement;

/// <summary>Belongs to the place where it is, not to what it came from.</summary>
public class MoveToTransientRootOnEnable : Component
{
    protected override void OnEnabled() => Transform.SetParent(this.GetTransientSceneRoot());
}
