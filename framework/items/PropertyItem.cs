using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Base of everything an item can do or be: physics, cooking, grabbing and the rest, side by side on the item's object.</summary>
/// <remarks>
/// Call the base first in an overridden call. Call <see cref="StateChanged"/> whenever something changes that is saved or watched.
/// A query for conditions and brains is a public static method that returns bool and takes the <see cref="QuillfenVR.WorldItem"/> first.
/// </remarks>
[Needs(typeof(WorldItem))]
public abstract class PropertyItem : Component
{
    /// <summary>The query by which conditions ask whether an item has a behaviour at all.</summary>
    public const string HAS_PROPERTYITEM_FUNCTION_NAME = "HasPropertyItem";

    [Authored] private WorldItem worldItem;
    private bool isWaking, isAwake, isDirty = true;
    private PropertyItemState lastGeneratedState;

    public event Action<PropertyItem> OnPropertyStateChanged;

    /// <summary>Enabled (true) or disabled.</summary>
    public event Action<PropertyItem, bool> OnEnableChange;

    public WorldItem WorldItem => worldItem ??= Get<WorldItem>(); // a placeholder may set up what has yet to wake
    public GrabbableItem GrabbableItem => worldItem.GrabbableItem;
    public PickupableItem PickupableItem => worldItem.PickupableItem;

    /// <summary>Whether the set-up is done; effects tell a first state from a change by it.</summary>
    protected bool IsAwake => isAwake;

    protected override void OnCreated() => AwakeIfNeeded();
    protected override void OnEnabled() => OnEnableChange?.Invoke(this, true);
    protected override void OnDisabled() => OnEnableChange?.Invoke(this, false);

    protected override void OnDestroyed()
    {
        if (worldItem) worldItem.UnregisterPropertyItem(this);
    }

    /// <summary>Sets the behaviour up, once. Others call it when they need the behaviour before its own turn has come.</summary>
    public void AwakeIfNeeded()
    {
        if (isAwake || isWaking) return;

        isWaking = true;
        if (worldItem == null || worldItem.SceneObject != SceneObject) worldItem = Get<WorldItem>();
        if (worldItem == null)
        {
            isAwake = true;
            Log.Error($"All PropertyItems must be on the same sceneObject as a WorldItem: {Name}", SceneObject);
            return;
        }
        worldItem.RegisterPropertyItem(this);
        FlexibleAwake();
        isAwake = true;
        StateChanged();
    }

    /// <summary>The subclass's own set-up: the item already knows this behaviour.</summary>
    protected virtual void FlexibleAwake() { }

    /// <summary>The saved members have been written back.</summary>
    public virtual void DeserializationCompleted() { }

    /// <summary>Tells the behaviour so; what goes wrong in it stays with it.</summary>
    internal void CompleteDeserialization()
    {
        try
        {
            DeserializationCompleted();
        }
        catch (Exception fault)
        {
            Log.Error($"Error in DeserializationCompleted callback on Item - {worldItem}:\n{fault}");
        }
    }

    public void StateChanged()
    {
        isDirty = true;
        OnPropertyStateChanged?.Invoke(this);
    }

    /// <summary>The behaviour's saved state, rebuilt if out of date. The members of the given class decide what goes in.</summary>
    public PropertyItemState BuildPropertyItemState(Type lookupType)
    {
        if (!isDirty) return lastGeneratedState;

        lastGeneratedState ??= new PropertyItemState();
        lastGeneratedState.UpdateContents(this, lookupType);
        isDirty = false;
        return lastGeneratedState;
    }

    public static bool DoesWIDCollectionContainItem(WorldItem item, WorldItemDataCollection collection) =>
        item != null && collection.Contains(item.Data, topLevelSearch: true);
}
