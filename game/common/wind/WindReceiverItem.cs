namespace QuillfenVR.Environment;

/// <summary>An item that the wind pushes. A <see cref="WindArea"/> gives one to what enters its force zones without.</summary>
public class WindReceiverItem : PropertyItem
{
    [Authored] private float windForceMultiplier = 1f;

    public float WindForceMultipler => windForceMultiplier;
    public PhysicsItem PhysicsItem { get; private set; }

    protected override void OnCreated()
    {
        PhysicsItem = Get<PhysicsItem>();
        base.OnCreated();
    }
}

public class WindReceiverItemCollectionZone : GenericPropertyItemCollectionZone<WindReceiverItem>;
