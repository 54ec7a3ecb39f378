/*
 * Holds a replaceable reference to an item and tells subscribers when a different one is set.
 */
namespace QuillfenVR;

/// <summary>Names the item that a hand takes when it grabs through this collider.</summary>
public class InteractableColliderPointer : Component
{
    [Authored] private GrabbableItem grabbableItem;

    public delegate void GrabbableItemChangedEventHandler(InteractableColliderPointer pointer, GrabbableItem oldItem, GrabbableItem newItem);

    /// <summary>
    /// The empty handler lets the setter raise this without a null check.
    /// </summary>
    public event GrabbableItemChangedEventHandler OnGrabbableItemChanged = delegate { };

    public GrabbableItem GrabbableItem => grabbableItem;

    public void SetGrabbableItem(GrabbableItem item)
    {
        if (item == grabbableItem) return;

        var old = grabbableItem;
        // Stored before the event is raised, so handlers reading the property already see the new
        // item.
        grabbableItem = item;
        OnGrabbableItemChanged(this, old, item);
    }
}
