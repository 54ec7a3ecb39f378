/*
 * Keeps an attached item together with its place relative to the attach point, so that it comes
 * back in the same spot even if the point has moved or turned since.
 */
namespace QuillfenVR.Saving;

/// <summary>What is saved of an item that lies on an attach point, and where on it.</summary>
[SaveAndLoadSupportedClass]
public class SerializableAttachedSurfaceItem
{
    [SaveAndLoad] public WorldItemState Item;
    [SaveAndLoad] public Vector3 PositionRelToPoint;
    [SaveAndLoad] public Quaternion RotationRelToPoint = Quaternion.Identity;

    public SerializableAttachedSurfaceItem() { }

    public SerializableAttachedSurfaceItem(AttachItem item)
    {
        Item = item.WorldItem.BuildWorldItemState(representsInstance: true);
        // Without a parent the offsets stay at zero and identity, which is the point itself.
        if (!item.HasParent) return;

        var point = item.ParentPoint.Transform;
        PositionRelToPoint = point.ToLocalPoint(item.Transform.Position);
        // Undone on loading: point * (inverse of point * item) gives the item's rotation again.
        RotationRelToPoint = point.Rotation.Inverse * item.Transform.Rotation;
    }

    public void InstantiateAndAttachRelativeToPoint(AttachPoint point, AttachItemAssimilator assimilator = null)
    {
        var item = Item.InstantiateItemFromSerializedInfo(point.Transform.ToWorldPoint(PositionRelToPoint), point.Transform.Rotation * RotationRelToPoint);
        if (item == null) return;

        // This comes before the search for an AttachItem, which the assimilator may have to
        // provide.
        if (assimilator != null) assimilator.Assimilate(item);
        if (item.GetPropertyItem<AttachItem>() is { } child) child.ForceAttachTo(point, playEffects: true, mute: false);
        else Log.Error($"Couldn't attach {item.Name} because it didn't have an AttachItem and wasn't assimilated");
    }
}
