using QuillfenVR;

/// <summary>Rides in front of a decoration on a falling cube, and tells what it meets.</summary>
public class IceSculptFallBlockTrigger : Component
{
    public AttachPoint AssociatedAttachPoint;

    public event Action<IceSculptFallBlockTrigger, Collider> OnBlockTriggerEntered = delegate { };

    protected override void OnTriggerEntered(Collider other) => OnBlockTriggerEntered(this, other);
}
