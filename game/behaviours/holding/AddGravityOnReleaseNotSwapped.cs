using QuillfenVR;

/// <summary>What hung in the air falls once the player has had it.</summary>
public class AddGravityOnReleaseNotSwapped : Component
{
    [Authored] private PickupableItem pickupable;

    protected override void OnEnabled() => pickupable.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnLetGo;
    protected override void OnDisabled() => pickupable.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnLetGo;

    private void Pickupable_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
        if (item.Rigidbody != null) item.Rigidbody.UseGravity = true;
    }
}
