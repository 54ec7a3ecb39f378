/*
 * Keeps the items of a container disabled while its cap is on, and those with a ContainedItem
 * within their radius. OnStarted takes the first state from whether the cap's attach point has a
 * child; later a detached cap or a broken container unlocks the items through SetReachable. Until
 * then OnFrame renews the lock each frame.
 */
namespace QuillfenVR;

/// <summary>What is inside can't be reached until the cap is off, or the container in pieces.</summary>
public class CappedContainer : Component
{
    [Authored] private GrabbableItem[] items = [];
    [Authored] private AttachPoint capAttachPoint;
    [Authored] private BreakableItem optionalBreakableItem;

    /// <summary>Taking the cap off is enough.</summary>
    [Authored] private bool breakOnOpen;

    private bool isReachable;

    protected override void OnEnabled()
    {
        SetReachable(isReachable);
        if (optionalBreakableItem != null) optionalBreakableItem.OnBreak += Broken;
        if (capAttachPoint != null) capAttachPoint.OnChildDetached += Opened;
        else Log.Error("Cap AttachPoint required", this);
    }

    protected override void OnStarted()
    {
        // Has to come before SetReachable, which acts on this list.
        if (items.Length == 0) items = FindInside(); // out of a saved game it comes alone
        if (capAttachPoint != null) SetReachable(!capAttachPoint.HasChildren);
    }

    private GrabbableItem[] FindInside()
    {
        // These bounds are in the container's own space, so each position is converted before the
        // test, however the container is turned.
        var inside = Get<PhysicsItem>().LocalBounds;
        return [.. World.Current.Scenes.FindAll<ContainedItem>().Where(i => inside.Contains(Transform.ToLocalPoint(i.Transform.Position))).Select(static i => i.PickupableItem)];
    }

    protected override void OnDisabled()
    {
        // Tests the bare reference, so that an object which merely compares equal to null is still
        // unsubscribed from.
        if (optionalBreakableItem is not null) optionalBreakableItem.OnBreak -= Broken;
        if (capAttachPoint is not null) capAttachPoint.OnChildDetached -= Opened;
    }

    protected override void OnFrame()
    {
        if (isReachable) return;

        foreach (var item in items)
        {
            if (item == null) continue;

            item.Enabled = false; // a loaded game lets everybody take what has moved
            if (item.TryGet(out ContainedItem contained)) contained.KeepIn(Transform);
        }
    }

    private void Opened(AttachPoint point, Attachment cap)
    {
        // If this raises OnBreak, Broken unlocks the items first, and the call below only repeats
        // it.
        if (breakOnOpen && optionalBreakableItem != null) optionalBreakableItem.Break();
        SetReachable(true);
    }

    private void Broken(BreakableItem container) => SetReachable(true);

    private void SetReachable(bool isReachable)
    {
        this.isReachable = isReachable;
        foreach (var item in items)
            if (item != null) item.Enabled = isReachable;
    }
}
