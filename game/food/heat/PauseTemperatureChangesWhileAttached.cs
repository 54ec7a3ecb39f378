/*
 * Stops items from warming or cooling while they hang on an attach point, by setting their rate
 * multiplier to 0, and sets it to 1 when they leave or this component is disabled. Attach events
 * and a first pass in OnEnabled lead to Pause; detach events and OnDisabled lead to Unpause.
 * itemsPaused links the two: an item is in it from Pause to Unpause, and its child events are
 * heard for that time.
 */
using QuillfenVR;

/// <summary>What hangs on a point stays as warm as it is.</summary>
public class PauseTemperatureChangesWhileAttached : Component
{
    [Authored] private AttachPoint point;

    private readonly List<PhysicsItem> itemsPaused = [];

    protected override void OnEnabled()
    {
        for (int i = 0; i < point.NumChildren; i++) Pause(point.GetAttachedItem(i).PhysicsItem);
        point.OnChildAttached += Point_OnChildAttached;
        point.OnChildDetached += Point_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        point.OnChildAttached -= Point_OnChildAttached;
        point.OnChildDetached -= Point_OnChildDetached;
        // Counts down, as Unpause shortens the list.
        for (int i = itemsPaused.Count - 1; i >= 0; i--) Unpause(itemsPaused[i]);
    }

    private void Point_OnChildAttached(AttachPoint parent, Attachment attachment) => Pause(attachment.ChildItem.PhysicsItem);
    private void Point_OnChildDetached(AttachPoint parent, Attachment attachment) => Unpause(attachment.ChildItem.PhysicsItem);

    private void Pause(PhysicsItem item)
    {
        if (itemsPaused.Contains(item)) return;

        itemsPaused.Add(item);
        SetRate(item, 0f);
        item.OnPhysicsItemChildAdded += Item_OnChildAdded;
        item.OnPhysicsItemChildRemoved += Item_OnChildRemoved;
    }

    private void Unpause(PhysicsItem item)
    {
        // Remove answers false for an item that isn't paused, so its rate is not touched.
        if (!itemsPaused.Remove(item) || item == null) return;

        item.OnPhysicsItemChildAdded -= Item_OnChildAdded;
        item.OnPhysicsItemChildRemoved -= Item_OnChildRemoved;
        SetRate(item, 1f);
    }

    private static void Item_OnChildAdded(PhysicsItem parent, PhysicsItem child) => SetRate(child, 0f);
    private static void Item_OnChildRemoved(PhysicsItem parent, PhysicsItem child) => SetRate(child, 1f);

    private static void SetRate(PhysicsItem item, float rate)
    {
        if (item.WorldItem.GetPropertyItem<TemperatureItem>() is { } warmth) warmth.SetRateOfChangeMultiplier(rate);
        foreach (var child in item.PhysicsItemChildren) SetRate(child, rate);
    }
}
