namespace QuillfenVR;

/// <summary>On a collider through which an object can be grabbed: names what the hand then takes.</summary>
public class InteractableColliderPointer : Component
{
    public delegate void GrabbableItemChangedEventHandler(InteractableColliderPointer pointer, GrabbableItem oldItem, GrabbableItem newItem);

    [Authored] private GrabbableItem grabbableItem;

    public event GrabbableItemChangedEventHandler OnGrabbableItemChanged;

    public GrabbableItem GrabbableItem => grabbableItem;

    public void SetGrabbableItem(GrabbableItem item)
    {
        if (ReferenceEquals(item, grabbableItem)) return;

        var old = grabbableItem;
        grabbableItem = item;
        OnGrabbableItemChanged?.Invoke(this, old, item);
    }
}
