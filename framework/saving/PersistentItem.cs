namespace QuillfenVR.Saving;

/// <summary>Saves the item on its object, under the object's unique name.</summary>
/// <remarks>All other items are saved only inside what keeps them: a box, an attachment, the place where they lie.</remarks>
public class PersistentItem : Component
{
    [Authored] private PersistentItemTypes type;

    private WorldItem worldItem;
    private UniqueObject uniqueObject;

    /// <summary>Saved with its scene, or with what all scenes share.</summary>
    public enum PersistentItemTypes { SceneItem, GlobalItem }

    public PersistentItemTypes Type => type;
    public WorldItem WorldItem => worldItem ? worldItem : worldItem = Get<WorldItem>();
    public UniqueObject UniqueObject => uniqueObject ? uniqueObject : uniqueObject = Get<UniqueObject>();

    /// <summary>Until then, nothing of it is in any save.</summary>
    public bool IsRegistered { get; private set; }
    internal string UniqueName => UniqueObject.UniqueObjectData.UniqueName;

    /// <summary>Takes part in saving from now on, and gets back what was saved of it.</summary>
    public void Register()
    {
        if (IsRegistered) return;

        if (UniqueObject == null || UniqueObject.UniqueObjectData == null || WorldItem == null)
        {
            Log.Error($"{Name} can't be saved without an item and a unique name", this);
            return;
        }
        IsRegistered = true;
        SaveStateManager.Instance.RegisterPersistentItem(this);
    }

    protected override void OnStarted() => Register();

    protected override void OnDestroyed()
    {
        if (IsRegistered) SaveStateManager.Instance?.UnregisterPersistentItem(this);
        IsRegistered = false;
    }

    public WorldItemState BuildWorldItemState(bool representsInstance) => BuildWorldItemState(representsInstance, out _);

    /// <summary>The item's own state leads back to its template. This one leads to the item, so it is another.</summary>
    public WorldItemState BuildWorldItemState(bool representsInstance, out bool wasDirty) =>
        WorldItem.BuildWorldItemState(representsInstance, out wasDirty).Under(UniqueName);
}
