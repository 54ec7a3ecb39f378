using QuillfenVR.Saving;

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

/// <summary>Tells of an item's blows to those who know the item rather than the object.</summary>
[PropertyItemSettings(SaveAndLoad = false, VisibleInBrainEditor = false)]
public class CollisionEventsProperty : PropertyItem
{
    public event Action<CollisionEventsProperty, Contact> OnEnterCollision;
    public event Action<CollisionEventsProperty, Contact> OnExitCollision;

    protected override void OnContactBegan(Contact contact)
    {
        if (Enabled) OnEnterCollision?.Invoke(this, contact);
    }

    protected override void OnContactEnded(Contact contact)
    {
        if (Enabled) OnExitCollision?.Invoke(this, contact);
    }
}

/// <summary>Passes on who enters and leaves its trigger, while enabled.</summary>
public class TriggerEvents : Component
{
    public event Action<Collider> OnEnterTrigger;
    public event Action<Collider> OnExitTrigger;

    protected override void OnTriggerEntered(Collider other)
    {
        if (Enabled) OnEnterTrigger?.Invoke(other);
    }

    protected override void OnTriggerLeft(Collider other)
    {
        if (Enabled) OnExitTrigger?.Invoke(other);
    }
}

/// <summary>Tells when a joint on its object gave way, and to how much force.</summary>
public class JointEvents : Component
{
    public event Action<float> OnJointBreakEvent;

    protected override void OnJointBroke(float force) => OnJointBreakEvent?.Invoke(force);
}
