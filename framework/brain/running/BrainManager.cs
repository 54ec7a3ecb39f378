using QuillfenVR.SceneManagement;

namespace QuillfenVR.Brain;

/// <summary>Knows all running brains, what they share, and (in its other half) what they wait for in the world.</summary>
/// <remarks>
/// It owns a <see cref="BrainInstanceStatusController"/> for each object with a brain; that one owns the brains that run on the object,
/// each of them its nodes, and each node its effects.
/// </remarks>
public partial class BrainManager : SingletonBehaviour<BrainManager>
{
    private readonly List<BrainInstanceStatusController> registeredInstanceStatusControllers = [];

    // Effects address the same few objects again and again.
    private readonly Dictionary<UniqueObjectData, BrainControlledObjectInstance> quickLookupForInstancesByUniqueObjectData = [];

    /// <summary>In the order in which the objects registered.</summary>
    public IReadOnlyList<BrainInstanceStatusController> RegisteredInstanceStatusControllers => registeredInstanceStatusControllers;

    /// <summary>The variables that all brains share.</summary>
    public BrainVariableListStatusController GlobalVariableListStatus { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        GlobalVariableListStatus = new();
    }

    /// <summary>Gives an object with a brain its status, in which nothing runs yet. Null for one that has it already.</summary>
    public BrainInstanceStatusController RegisterBrainControlledObjectInstance(BrainControlledObjectInstance instance)
    {
        if (GetInstanceStatusFromObjectInstance(instance) is not null)
        {
            Log.Error($"BrainControlledObjectInstance {instance.Name} tried to register itself more than once!", instance.SceneObject);
            return null;
        }
        var status = new BrainInstanceStatusController(instance);
        registeredInstanceStatusControllers.Add(status);
        if (instance.TryGet<UniqueObject>(out var unique))
        {
            if (unique.UniqueObjectData != null) quickLookupForInstancesByUniqueObjectData[unique.UniqueObjectData] = instance;
            unique.OnUniqueObjectDataWasSwapped += InstanceUniqueObjectDataSwapped;
        }
        else if (instance.Data == null)
        {
            Log.Error($"BrainControlledObject {instance.Name} doesn't have either a BrainData of its own, or a UniqueObject to recieve commands from elsewhere, "
                + "therefore it can never execute any brain commands.", instance.SceneObject);
        }
        return status;
    }

    public void UnregisterBrainControlledObjectInstance(BrainControlledObjectInstance instance)
    {
        if (GetInstanceStatusFromObjectInstance(instance) is not { } status)
        {
            Log.Warning($"BrainControlledObjectInstance {instance.Name} tried to unregister itself but it was not registered!");
            return;
        }
        status.CancelExecution();
        registeredInstanceStatusControllers.Remove(status);
        if (!instance.TryGet<UniqueObject>(out var unique)) return;

        unique.OnUniqueObjectDataWasSwapped -= InstanceUniqueObjectDataSwapped;
        if (unique.UniqueObjectData != null) quickLookupForInstancesByUniqueObjectData.Remove(unique.UniqueObjectData);
    }

    /// <summary>Stops all brains and starts the shared variables anew. What outlives its scene starts over at once, all else when it is next enabled.</summary>
    public void CancelAllExecution()
    {
        var instances = registeredInstanceStatusControllers.ConvertAll(static s => s.ObjectInstance);
        foreach (var instance in instances) instance.UnregisterIfNeeded();
        GlobalVariableListStatus.Cleanup();
        GlobalVariableListStatus = new();
        Log.Info($"Cleaning up BrainManager: cancelled {instances.Count} BrainControlledObjectInstances and refreshed variable list", SceneObject);
        foreach (var instance in instances)
            if (instance.SceneObject.Scene.BuildIndex < 0) instance.RegisterIfNeeded(autoStart: instance.IsActive);
    }

    /// <summary>Stops the brains of one scene; the shared variables go on.</summary>
    public void CancelAllExecutionInScene(SceneController scene)
    {
        foreach (var status in registeredInstanceStatusControllers.ToArray())
            if (status.ObjectInstance.GetSceneController() == scene) status.ObjectInstance.UnregisterIfNeeded();
    }

    public BrainControlledObjectInstance GetObjectInstanceFromUniqueObjectData(UniqueObjectData data)
    {
        data = UniqueObjectManager.Instance.Redirectors.GetValueOrDefault(data, data);
        if (quickLookupForInstancesByUniqueObjectData.TryGetValue(data, out var known) && known != null) return known;

        var thing = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(data);
        if (thing == null)
        {
            Log.Error($"No BrainInstance was found using the UniqueObjectData '{data.UniqueName}'");
            return null;
        }
        return quickLookupForInstancesByUniqueObjectData[data] = thing.Get<BrainControlledObjectInstance>();
    }

    /// <summary>The first running brain of this kind; null when none runs.</summary>
    public BrainDataStatusController GetBrainStatusFromBrainData(BrainData data, bool warnAboutMultiple)
    {
        BrainDataStatusController found = null;
        foreach (var instance in registeredInstanceStatusControllers)
        {
            foreach (var brain in instance.AllContainedBrainStatuses)
            {
                if (brain.Data != data) continue;

                if (found is null) found = brain;
                else if (warnAboutMultiple) Log.Warning($"Found multiple instances of {data.Name} running, only the first found will be returned.");
            }
        }
        return found;
    }

    public bool IsBrainCurrentlyRunning(BrainData data) => GetBrainStatusFromBrainData(data, warnAboutMultiple: true) is { Enabled: true };

    /// <summary>Calls an effect's method on the module of its class. What can't be called stays running, and is reported.</summary>
    public static void ExecuteEffectWithContext(BrainEffectInstance effect, BrainInstanceStatusController context)
    {
        var (thing, className, verb) = (context.ObjectInstance, effect.Effect.ClassName, effect.Effect.FunctionToCall);
        if (!thing.RegisteredModuleEvents.TryGetValue(className, out var module))
        {
            Log.Error($"{thing.Name} has no {className}, so {verb}() was not called for {effect}", thing.SceneObject);
            return;
        }
        if (!module.Enabled)
        {
            Log.Info($"{thing.Name}'s {className} was disabled, so {verb}() was not called.");
            return;
        }
        if (BrainModuleClassLookup.Find(className) is not { } lookup || !lookup.FunctionLookup.TryGetValue(verb, out var method))
        {
            Log.Error($"{className} has no {verb}() to call for {effect}", thing.SceneObject);
            return;
        }
        effect.ExecutedOnModule(module);
        try
        {
            method.Call(module, effect.CachedArguments);
        }
        catch (Exception fault)
        {
            // One broken verb must not stop the clock that drives all brains.
            Log.Exception(fault, module);
        }
    }

    private BrainInstanceStatusController GetInstanceStatusFromObjectInstance(BrainControlledObjectInstance instance) =>
        registeredInstanceStatusControllers.Find(s => s.ObjectInstance == instance);

    private void InstanceUniqueObjectDataSwapped(UniqueObject changed, UniqueObjectData oldData, UniqueObjectData newData)
    {
        if (oldData != null && newData != null && quickLookupForInstancesByUniqueObjectData.Remove(oldData, out var instance))
            quickLookupForInstancesByUniqueObjectData[newData] = instance;
    }
}
