using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Belongs to the place where it is, not to what it came from.</summary>
public class MoveToTransientRootOnEnable : Component
{
    protected override void OnEnabled() => Transform.SetParent(this.GetTransientSceneRoot());
}

/// <summary>Lets others find what is still hidden below it.</summary>
public class ForceChildrenUODRegisterOnAwake : Component
{
    protected override void OnCreated()
    {
        foreach (var unique in AllBelow<UniqueObject>(includeInactive: true)) unique.Register();
    }
}
