/*
 * Logs the name of each item that a collection zone reports as entering or leaving. Its handlers
 * are only attached while it is enabled, so enabling it again doesn't write each line twice.
 */
using QuillfenVR;

/// <summary>Writes down what comes into a zone and what leaves it.</summary>
public class CompoundTriggerTest : Component
{
    [Authored] private BaseCollectionZone zone;

    protected override void OnEnabled()
    {
        zone.OnItemEnterTrigger += Entered;
        zone.OnItemExitTrigger += Exited;
    }

    protected override void OnDisabled()
    {
        zone.OnItemEnterTrigger -= Entered;
        zone.OnItemExitTrigger -= Exited;
    }

    private void Entered(PhysicsItem item, BaseCollectionZone entered) => Log.Info($"Enter: {item.Name} is inside.", this);
    private void Exited(PhysicsItem item, BaseCollectionZone left) => Log.Info($"Exit: {item.Name} is outside.", this);
}
