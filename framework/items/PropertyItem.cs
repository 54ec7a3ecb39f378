namespace QuillfenVR;

/// <summary>Base of all item behaviours: registers with the item and reports what changes.</summary>
/// <remarks>Whoever overrides a call of the engine's calls the base first.</remarks>
[Needs(typeof(WorldItem))]
public abstract class PropertyItem : Component
{
    private bool isAwake;

    /// <summary>Raised by <see cref="StateChanged"/>, and once when the behaviour has woken.</summary>
    public event Action<PropertyItem> OnPropertyStateChanged = delegate { };
    public event Action<PropertyItem, bool> OnEnableChange = delegate { };

    public WorldItem WorldItem { get; private set; }

    /// <summary>Registers with the item and sets the behaviour up, once. For those who need it before it wakes by itself.</summary>
    public void AwakeIfNeeded()
    {
        if (isAwake) return;

        isAwake = true;
        WorldItem = Get<WorldItem>();
        if (WorldItem == null)
        {
            Log.Error($"All PropertyItems must be on the same sceneObject as a WorldItem: {Name}", SceneObject);
            return;
        }
        WorldItem.RegisterPropertyItem(this);
        FlexibleAwake();
        StateChanged();
    }

    /// <summary>Anything that others can see or that is saved has changed.</summary>
    public void StateChanged() => OnPropertyStateChanged(this);

    /// <summary>The behaviour's own set-up; the item knows it by now.</summary>
    protected virtual void FlexibleAwake() { }

    protected override void OnCreated() => AwakeIfNeeded();
    protected override void OnEnabled() => OnEnableChange(this, true);
    protected override void OnDisabled() => OnEnableChange(this, false);

    protected override void OnDestroyed()
    {
        if (WorldItem != null) WorldItem.UnregisterPropertyItem(this);
    }
}
