using QuillfenVR;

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
