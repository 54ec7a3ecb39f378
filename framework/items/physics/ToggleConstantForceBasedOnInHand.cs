namespace QuillfenVR;

/// <summary>What pushes a thing on, as a balloon upwards, rests while somebody holds it.</summary>
public class ToggleConstantForceBasedOnInHand : Component
{
    [Authored] private ConstantForce constantForceComponent;
    [Authored] private PickupableItem pickupableItem;
    [Authored] private bool disableConstantForceOnCollision;

    private bool inNoGravityMode;

    protected override void OnEnabled()
    {
        pickupableItem.OnGrabbed += Grabbed;
        pickupableItem.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        pickupableItem.OnGrabbed -= Grabbed;
        pickupableItem.OnReleased -= Released;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => constantForceComponent.Enabled = false;
    private void Released(GrabbableItem item, InteractionHandController hand) => constantForceComponent.Enabled = !inNoGravityMode;

    protected override void OnContactBegan(Contact contact)
    {
        if (disableConstantForceOnCollision) constantForceComponent.Enabled = false;
    }

    /// <summary>Where nothing falls nothing has to be held up. It begins again with the next release outside.</summary>
    public void SetIsInNoGravityZone(bool noGrav)
    {
        inNoGravityMode = noGrav;
        if (noGrav) constantForceComponent.Enabled = false;
    }
}
