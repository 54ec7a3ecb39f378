using QuillfenVR;

/// <summary>What hung in the air falls once the player has had it.</summary>
public class AddGravityOnReleaseNotSwapped : Component
{
    [Authored] private PickupableItem pickupable;

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Pickupable_OnGrabbed;
        pickupable.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnLetGo;
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Pickupable_OnGrabbed;
        pickupable.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnLetGo;
    }

    /// <summary>Whoever quits with it in the hand finds it on something the next day, and not in mid-air.</summary>
    private static void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => item.ForceSetCachedUseGravity(true);

    private void Pickupable_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
        if (item.Rigidbody != null) item.Rigidbody.UseGravity = true;
    }
}
