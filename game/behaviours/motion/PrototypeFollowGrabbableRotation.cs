using QuillfenVR;

/// <summary>Turns a body along with something that a hand turns.</summary>
public class PrototypeFollowGrabbableRotation : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private Body rb;

    private Quaternion startRotation;

    protected override void OnStarted() => startRotation = Transform.Rotation;

    protected override void OnPhysicsStep()
    {
        if (grabbable) rb.Rotation = startRotation * grabbable.Transform.Rotation;
    }
}
