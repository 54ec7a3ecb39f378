using QuillfenVR.Saving;

namespace QuillfenVR.Brain;

/// <summary>Runs a brain on this object. Without one, it lets the brains of others act on the object's modules.</summary>
/// <remarks>The brain starts when the object is first enabled, and goes on while it is disabled.</remarks>
public class BrainControlledObjectInstance : Component
{
    // Set in the template.
    [Authored] private BrainData data;
    [Authored] private WorldItem worldItem;

    private readonly Dictionary<string, BrainControlledModule> registeredModuleEvents = [];

    /// <summary>The object has a new status. Its brain has not started yet.</summary>
    public event Action<BrainControlledObjectInstance> OnInstanceStatusControllerCreated;

    public BrainData Data => data;
    public WorldItem WorldItem => worldItem;

    /// <summary>The object's modules by the full name of their class.</summary>
    public IReadOnlyDictionary<string, BrainControlledModule> RegisteredModuleEvents => registeredModuleEvents;

    /// <summary>What runs on this object; null while it is not registered.</summary>
    public BrainInstanceStatusController CurrentRuntimeStatusController { get; private set; }
    public bool IsRegistered => CurrentRuntimeStatusController is not null;
    public bool HasStartCurrentController { get; private set; }
    internal bool HasBeenAwake => registeredModuleEvents.Count > 0;

    protected override void OnCreated()
    {
        if (worldItem == null) worldItem = Get<WorldItem>();
        RegisterIfNeeded(autoStart: false);
    }

    protected override void OnEnabled() => RegisterIfNeeded(autoStart: true);
    protected override void OnDestroyed() => UnregisterIfNeeded();

    public void RegisterIfNeeded(bool autoStart)
    {
        if (!IsRegistered && BrainManager.Instance)
        {
            CurrentRuntimeStatusController = BrainManager.Instance.RegisterBrainControlledObjectInstance(this);
            SaveStateManager.Instance?.RestoreBrainInstance(CurrentRuntimeStatusController);
            HasStartCurrentController = false;
            if (!TryGet<BrainControlledModule_Core>(out _)) Add<BrainControlledModule_Core>();
            OnInstanceStatusControllerCreated?.Invoke(this);
        }
        if (!autoStart || !IsRegistered || HasStartCurrentController) return;

        HasStartCurrentController = true;
        CurrentRuntimeStatusController.Start();
    }

    public void UnregisterIfNeeded()
    {
        if (!IsRegistered) return;

        BrainManager.Instance?.UnregisterBrainControlledObjectInstance(this);
        CurrentRuntimeStatusController = null;
        HasStartCurrentController = false;
    }

    /// <summary>Stops the present brain and starts another, which on a sleeping object waits until that wakes.</summary>
    public void ManualSetBrain(BrainData brain)
    {
        UnregisterIfNeeded();
        data = brain;
        RegisterIfNeeded(autoStart: IsActive);
    }

    /// <summary>False, with an error, for a second module of one class.</summary>
    public bool RegisterModule(BrainControlledModule module)
    {
        var type = module.GetType();
        if (registeredModuleEvents.TryAdd(type.FullName, module)) return true;

        Log.Error($"The same module is used twice on {Name}: {type.Name}", SceneObject);
        return false;
    }

    public void UnregisterModule(BrainControlledModule module)
    {
        string name = module.GetType().FullName;
        if (registeredModuleEvents.GetValueOrDefault(name) == module) registeredModuleEvents.Remove(name);
    }

    /// <summary>Tells whoever works for a node's effects to let it be.</summary>
    internal void NodeExecutionCancelled(BrainNodeStatusController node)
    {
        foreach (var effect in node.EffectStatusControllersList)
        {
            if (!effect.Effect.ContextIsSelf)
            {
                if (effect.ModuleLastUsedToExecute) effect.ModuleLastUsedToExecute.CancelCallbackForEffect(effect);
                continue;
            }
            foreach (var module in registeredModuleEvents.Values) module.CancelCallbackForEffect(effect);
        }
    }
}
