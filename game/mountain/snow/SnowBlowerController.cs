/*
 * Plays a particle system from the grab of an item to its release, by two handlers that are
 * subscribed while the component is enabled.
 */
using QuillfenVR;

/// <summary>Sprays snow while somebody holds it.</summary>
public class SnowBlowerController : Component
{
    [Authored] private PickupableItem pickupable;
    [Authored] private ParticleSystem particles;

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Pickupable_OnGrabbed;
        pickupable.OnReleased += Pickupable_OnReleased;
    }

    protected override void OnDisabled()
    {
        // Undoes OnEnabled; otherwise each further enabling would add the handlers once more.
        pickupable.OnGrabbed -= Pickupable_OnGrabbed;
        pickupable.OnReleased -= Pickupable_OnReleased;
    }

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => particles.Play();
    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand) => particles.Stop();
}
