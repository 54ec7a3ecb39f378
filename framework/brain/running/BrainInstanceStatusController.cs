namespace QuillfenVR.Brain;

/// <summary>What runs on one object: its own brain, and those that effects have started there.</summary>
public class BrainInstanceStatusController
{
    private readonly List<BrainDataStatusController> allContainedBrainStatuses = [];

    public BrainInstanceStatusController(BrainControlledObjectInstance objectInstance)
    {
        ObjectInstance = objectInstance;
        if (objectInstance.Data == null) return;

        MainBrainStatus = new(objectInstance.Data, this, templateCaller: null, settings: null);
        allContainedBrainStatuses.Add(MainBrainStatus);
    }

    /// <summary>A node of any brain on this object has begun, for those who watch what brains do.</summary>
    public event Action<BrainNodeStatusController> OnNodeExecuted;

    public BrainControlledObjectInstance ObjectInstance { get; }

    /// <summary>The object's own brain; null when it has none.</summary>
    public BrainDataStatusController MainBrainStatus { get; private set; }

    /// <summary>The main brain first, then the others as they started.</summary>
    public IReadOnlyList<BrainDataStatusController> AllContainedBrainStatuses => allContainedBrainStatuses;
    public bool HasLocalVariablesThatNeedSaving => allContainedBrainStatuses.Exists(static b => b.HasLocalVariablesThatNeedSaving);

    internal void NodeExecuted(BrainNodeStatusController node) => OnNodeExecuted?.Invoke(node);

    public void Start()
    {
        if (MainBrainStatus is not null) Start(MainBrainStatus);
    }

    /// <summary>Runs another brain on this object. As a template it has a caller, and settings for what it requires.</summary>
    public BrainDataStatusController StartRunningBrain(BrainData data, BrainDataStatusController templateCaller, BrainTemplateExecutionSettings settings)
    {
        var brain = new BrainDataStatusController(data, this, templateCaller, settings);
        allContainedBrainStatuses.Add(brain);
        Start(brain);
        return brain;
    }

    private static void Start(BrainDataStatusController brain)
    {
        brain.SetEnabledState(true);
        brain.ExecuteNodeByID(brain.Data.StartingNodeID);
    }

    /// <summary>Stops a brain for good; one that has ended already stays as it is.</summary>
    public void StopRunningBrain(BrainDataStatusController brain)
    {
        if (!allContainedBrainStatuses.Contains(brain)) return;

        // First it stops, so that whoever hears of it can still find the brain.
        brain.CancelExecution();
        allContainedBrainStatuses.Remove(brain);
        if (brain == MainBrainStatus) MainBrainStatus = null;
    }

    public void CancelExecution()
    {
        while (allContainedBrainStatuses.Count > 0) StopRunningBrain(allContainedBrainStatuses[0]);
    }

    /// <summary>Completes the brain that an effect belongs to, and stops it unless it is the object's own.</summary>
    public void CompleteBrainsContainingEffect(BrainEffectInstance effect, string outcome)
    {
        if (GetBrainForEffect(effect) is not { } brain)
        {
            Log.Error($"{ObjectInstance.Name} was told to Complete one of its BrainData by an effect it does not contain.");
            return;
        }
        brain.Complete(outcome);
        if (brain != MainBrainStatus) StopRunningBrain(brain);
    }

    /// <summary>The brain on this object that an effect belongs to; null for an effect of another object's brain.</summary>
    public BrainDataStatusController GetBrainForEffect(BrainEffectInstance effect) =>
        effect is not null && allContainedBrainStatuses.Contains(effect.ParentNodeStatus.ParentDataStatus) ? effect.ParentNodeStatus.ParentDataStatus : null;

    public BrainNodeStatusController GetNodeForEffect(BrainEffectInstance effect) => GetBrainForEffect(effect) is null ? null : effect.ParentNodeStatus;

    /// <summary>Finds the object on which an effect acts, and has it executed there.</summary>
    public void EffectNeedsToExecute(BrainNodeStatusController node, BrainEffectInstance effect)
    {
        if (effect.Effect.ContextIsSelf)
        {
            BrainManager.ExecuteEffectWithContext(effect, this);
            return;
        }
        var brain = node.ParentDataStatus;
        var target = effect.Effect.ContextObject;
        if (brain.Data.GetTemplateRequirementByID(effect.Effect.ContextObjectTemplateID) is { } requirement)
            target = brain.TemplateSettings.GetValueOrDefault(requirement.Label) as UniqueObjectData;
        if (target == null)
        {
            Log.Error($"Effect on {ObjectInstance.Name} is set to have an external context, but no UniqueObjectData is specified.", ObjectInstance.SceneObject);
            return;
        }
        var context = BrainManager.Instance.GetObjectInstanceFromUniqueObjectData(target);
        if (context != null && context.HasBeenAwake) context.RegisterIfNeeded(autoStart: false); // the guest may have left it in another scene, which sleeps
        if (context == null)
        {
            Log.Error($"Effect on {ObjectInstance.Name} is set to execute in the context of '{target.UniqueName}', "
                + "but that UniqueObject does not contain a BrainControlledObjectInstance.");
        }
        else if (!context.IsRegistered)
        {
            Log.Error($"{context.Name} has no CurrentRuntimeStatusController, most likely because an effect was called on it before its scene object was created. "
                + "It can't serve as context for "
                + $"{(ObjectInstance.Data == null ? "" : ObjectInstance.Data.Name)}'s effect! "
                + $"(Node {node.Node.FormattedName} [#{node.Node.ID}], effect #{node.IndexOf(effect)}, {brain.Data.Name})", context.SceneObject);
        }
        else BrainManager.ExecuteEffectWithContext(effect, context.CurrentRuntimeStatusController);
    }
}
