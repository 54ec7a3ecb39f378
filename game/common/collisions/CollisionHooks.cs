using QuillfenVR;

/// <summary>Tells when a thing of certain kinds hits this one.</summary>
public class WIDCollisionEvents : Component
{
    [Authored] private List<WorldItemData> acceptedWIDs = [];

    public event Action<WorldItem> OnHitWithWorldItem = delegate { };

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.Other.GetAbove<WorldItem>() is { } item && acceptedWIDs.Contains(item.Data)) OnHitWithWorldItem(item);
    }
}

/// <summary>Reports that an item was hurt, when something hits it hard.</summary>
public class WorldEventOnCollision : Component
{
    /// <summary>Metres a second.</summary>
    [Authored] private float forceThreshold = 2f;
    [Authored] private WorldItem worldItem;

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.RelativeVelocity.Length > forceThreshold) worldItem.Report(WorldEvents.HURT);
    }
}

/// <summary>Swallows the swing of what hits it: leaves, nets, cushions.</summary>
public class VelocityDampeningCollider : Component
{
    [Authored] private float velocityMultiplier;

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.Other.GetAbove<PhysicsItem>() is not { HasRigidbody: true } item) return;

        if (item.WorldItem.GetPropertyItem<PickupableItem>() is { IsCurrInHand: false }) item.PrimaryRigidbody.Velocity *= velocityMultiplier;
    }
}

/// <summary>Once hit, it never comes to rest again.</summary>
public class WakeUpForeverOnHit : Component
{
    [Authored] private Body hitRigidbody;

    protected override void OnContactBegan(Contact contact)
    {
        hitRigidbody.SleepThreshold = 0f;
        Destroy(this);
    }
}
