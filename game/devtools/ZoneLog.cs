/*
 * Subscribes two handlers to a collection zone while the component is enabled; a derived class
 * supplies the zone and what is done when an item enters or leaves. The one below writes both to
 * the log.
 */
using QuillfenVR;

/// <summary>Writes down what comes into a zone and what leaves it.</summary>
public abstract class ZoneLog : Component
{
    /// <summary>
    /// Read anew for subscribing and for unsubscribing, so it must give the same zone until the
    /// component is disabled, or the handlers stay on the old one.
    /// </summary>
    protected abstract BaseCollectionZone Zone { get; }

    protected override void OnEnabled()
    {
        Zone.OnItemEnterTrigger += Entered;
        Zone.OnItemExitTrigger += Exited;
    }

    protected override void OnDisabled()
    {
        Zone.OnItemEnterTrigger -= Entered;
        Zone.OnItemExitTrigger -= Exited;
    }

    protected abstract void Entered(PhysicsItem item, BaseCollectionZone zone);
    protected abstract void Exited(PhysicsItem item, BaseCollectionZone zone);
}

/// <summary>In the developers' room.</summary>
public class CompoundTriggerTest : ZoneLog
{
    [Authored] private BaseCollectionZone zone;

    protected override BaseCollectionZone Zone => zone;
    protected override void Entered(PhysicsItem item, BaseCollectionZone entered) => Log.Info($"Enter: {item.Name} is inside.", this);
    protected override void Exited(PhysicsItem item, BaseCollectionZone left) => Log.Info($"Exit: {item.Name} is outside.", this);
}
