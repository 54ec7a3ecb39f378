using QuillfenVR.Events;

namespace QuillfenVR;

/// <summary>For finding out who destroys an object by destroying something above it.</summary>
public class LogIndirectDestroy : Component
{
    protected override void OnStarted()
    {
        for (var above = Transform.Parent; above != null; above = above.Parent)
            above.Add<DispatchOnDestroyEvent>().OnWillDestroy += Report;
    }

    private void Report(DispatchOnDestroyEvent above)
    {
        // Not whether it is active: by now nothing below is.
        if (this && SceneObject.ActiveSelf) Log.Error($"One of {Name}'s parents was destroyed ({above.Name})", this);
    }
}
