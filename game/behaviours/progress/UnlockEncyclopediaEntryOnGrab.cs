using QuillfenVR;

/// <summary>What a hand takes can be read about from then on; also what hangs on it, and what it is a part of.</summary>
public class UnlockEncyclopediaEntryOnGrab : Component
{
    [Authored] private InteractionHandController hand;

    protected override void OnEnabled() => hand.OnGrabSuccess += Hand_OnGrabSuccess;
    protected override void OnDisabled() => hand.OnGrabSuccess -= Hand_OnGrabSuccess;

    private static void Hand_OnGrabSuccess(InteractionHandController hand, GrabbableItem item)
    {
        if (item.PhysicsItem.Alive is { } body)
        {
            Meet(body); // a pancake is still on its griddle
            Meet(body.GetTopLevelPhysicsItemParent());
        }

        // For physics, a door is no part of its fridge. But whoever opens a fridge knows the fridge.
        for (var whole = item.Transform.Parent; whole != null; whole = whole.Parent)
            if (whole.TryGet(out WorldItem thing)) EncyclopediaManager.Meet(thing);
    }

    /// <summary>With all that is on it.</summary>
    public static void Meet(PhysicsItem body)
    {
        EncyclopediaManager.Meet(body.WorldItem);
        if (body.PickupableItem == null) return;

        foreach (var child in body.PhysicsItemChildren) Meet(child);
    }
}
