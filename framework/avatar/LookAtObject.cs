namespace QuillfenVR;

/// <summary>Faces something, and stays upright.</summary>
public class LookAtObject : Component
{
    [Authored] private Transform target;

    protected override void OnFrame() => Transform.LookAt(target.Position);
}
