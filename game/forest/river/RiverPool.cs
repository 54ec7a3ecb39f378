using QuillfenVR;

/// <summary>Items that a river carries again and again: they wait under an object, asleep, until it
/// is their turn. Whoever takes one out of the water keeps it.</summary>
public class RiverPool<T>(T template, Transform parent) where T : PropertyItem
{
    private readonly List<T> items = [];

    /// <summary>Those on their way, unless a hand or a thing holds them.</summary>
    public T[] FindAfloat() =>
        [.. items.Where(static i => i != null && i.SceneObject.ActiveSelf && !i.GrabbableItem.IsCurrInHand && !AttachItem.IsItemAttachedToParent(i.WorldItem))];

    /// <summary>Makes up for those that were lost or taken.</summary>
    public void Restock(int size)
    {
        items.RemoveAll(static i => i == null);
        while (items.Count < size) Make();
    }

    /// <summary>One that waits; a new one when all are on their way.</summary>
    public T Take()
    {
        items.RemoveAll(static i => i == null);
        return items.Find(static i => !i.SceneObject.ActiveSelf) ?? Make();
    }

    /// <summary>Takes one of its own back; false for anything else.</summary>
    public bool Park(T item)
    {
        if (!items.Contains(item)) return false;

        item.SceneObject.SetActive(false);
        Hang(item);
        return true;
    }

    public bool GiveUp(T item)
    {
        if (!items.Remove(item)) return false;

        item.GrabbableItem.OnGrabbed -= Grabbed;
        EngineObject.Destroy(item.Get<RiverStock>());
        return true;
    }

    private T Make()
    {
        var item = SpawnUtils.SpawnFromTemplate(template, parent: parent, spawnDeactivated: true);
        Hang(item);
        item.Get<GrabbableItem>().OnGrabbed += Grabbed;
        item.Add<RiverStock>();
        items.Add(item);
        return item;
    }

    private void Hang(T item)
    {
        item.Transform.SetParent(parent);
        (item.Transform.LocalPosition, item.Transform.LocalRotation, item.Transform.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    private void Grabbed(GrabbableItem grabbed, InteractionHandController hand) => GiveUp(grabbed.Get<T>());
}
