using QuillfenVR;

/// <summary>Marks a living thing, which no machine may take in.</summary>
public class LivingThingController : PropertyItem
{
    public static bool IsLivingThing(WorldItem item) => item != null && item.GetPropertyItem<LivingThingController>() != null;

    /// <summary>Whether the item is one, or carries one anywhere.</summary>
    public static bool HasLivingThingInChildren(PhysicsItem physicsItem)
    {
        if (IsLivingThing(physicsItem.WorldItem)) return true;

        foreach (var child in physicsItem.PhysicsItemChildren)
            if (HasLivingThingInChildren(child)) return true;
        return false;
    }

    /// <summary>Takes all living things off an item. What they carry themselves stays with them.</summary>
    public static void DetachLivingThingsInChildren(PhysicsItem physicsItem)
    {
        var living = new List<AttachItem>();
        foreach (var child in physicsItem.PhysicsItemChildren)
        {
            if (!IsLivingThing(child.WorldItem)) DetachLivingThingsInChildren(child);
            else if (child.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true } attached) living.Add(attached);
        }
        foreach (var attached in living) attached.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
    }
}
