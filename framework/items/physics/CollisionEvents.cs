namespace QuillfenVR;

/// <summary>Passes on the contacts of its object's body, while enabled.</summary>
public class CollisionEvents : Component
{
    public event Action<CollisionEvents, Contact> OnEnterCollision;
    public event Action<CollisionEvents, Contact> OnExitCollision;

    protected override void OnContactBegan(Contact contact) => ManualCollisionEnter(contact);
    protected override void OnContactEnded(Contact contact) => ManualCollisionExit(contact);

    public void ManualCollisionEnter(Contact contact)
    {
        if (Enabled) OnEnterCollision?.Invoke(this, contact);
    }

    public void ManualCollisionExit(Contact contact)
    {
        if (Enabled) OnExitCollision?.Invoke(this, contact);
    }
}

/// <summary>Tells when a joint on its object gave way, and to how much force.</summary>
public class JointEvents : Component
{
    public event Action<float> OnJointBreakEvent;

    protected override void OnJointBroke(float force) => OnJointBreakEvent?.Invoke(force);
}
