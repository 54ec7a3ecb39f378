namespace QuillfenVR.Brain;

/// <summary>One run of a brain: its nodes, its own variables, and what it was given when it runs as a template. Never started twice.</summary>
public class BrainDataStatusController
{
    private readonly BrainNodeStatusController[] nodeStatusControllers;
    private readonly List<BrainInlineVariableStatusController> inlineVariables = [];

    public BrainDataStatusController(BrainData data, BrainInstanceStatusController parent, BrainDataStatusController templateCaller, BrainTemplateExecutionSettings settings)
    {
        (Data, ParentInstance, TemplateCaller) = (data, parent, templateCaller);
        LocalVariableListStatus = new(data.LocalVariables);
        if (settings is not null) TakeSettings(settings);

        nodeStatusControllers = [.. data.Nodes.Select(n => new BrainNodeStatusController(n, this))];
        foreach (var effect in nodeStatusControllers.SelectMany(static n => n.EffectStatusControllersList))
        {
            if (data.CacheEffectArgumentsOnCreate) _ = effect.CachedArguments;
            TrackCausesFromNowOn(effect);
        }
    }

    public event Action<BrainDataStatusController, string> OnBrainComplete;

    public bool Enabled { get; private set; }
    public BrainData Data { get; }
    public bool WasRunAsTemplate => TemplateCaller is not null;

    /// <summary>The brain whose effect runs this one as a template. Its variables are this one's as well.</summary>
    public BrainDataStatusController TemplateCaller { get; }
    public BrainInstanceStatusController ParentInstance { get; }
    public IReadOnlyList<BrainNodeStatusController> NodeStatusControllers => nodeStatusControllers;
    public BrainVariableListStatusController LocalVariableListStatus { get; }

    /// <summary>What it was given for its template requirements, by their labels.</summary>
    public Dictionary<string, object> TemplateSettings { get; } = [];
    public bool IsCompleted { get; private set; }
    internal bool HasLocalVariablesThatNeedSaving => Data.LocalVariables.Exists(static v => v.IsValueSaved);

    private void TakeSettings(BrainTemplateExecutionSettings settings)
    {
        for (int i = 0; i < Data.TemplateRequirements.Count; i++)
        {
            if (i < settings.Settings.Count) TemplateSettings[Data.TemplateRequirements[i].Label] = settings.Settings[i];
            else
                Log.Error(
                    $"Incorrect settings for running the brain '{Data.Name}' as a template through {ParentInstance.ObjectInstance.Name}",
                    ParentInstance.ObjectInstance.SceneObject);
        }
    }

    /// <summary>Some waits count what has happened since the brain's start, long before they run.</summary>
    private void TrackCausesFromNowOn(BrainEffectInstance effect)
    {
        if (effect.Effect.FunctionToCall != nameof(BrainControlledModule_Core.WaitForCauseGroup)
            || effect.Effect.GetArgumentProviderSetByID(0) is not { } arguments)
        {
            return;
        }

        if (arguments.GetValueFromProvider<CauseGroupTrackingType>(effect.Effect, "trackingType", this) == CauseGroupTrackingType.StartTrackingWhenBrainStarts)
            inlineVariables.Add(new(effect, arguments.GetValueFromProvider<BrainCauseGroup>(effect.Effect, "causeGroup", this)));
    }

    public BrainInlineVariableStatusController GetInlineVariableForEffect(BrainEffectInstance effect) => inlineVariables.Find(v => v.Effect == effect);
    public BrainNodeStatusController GetNodeStatusByID(int id) => Array.Find(nodeStatusControllers, n => n.Node.ID == id);
    public BrainNodeStatusController GetNodeStatusByName(string name) => Array.Find(nodeStatusControllers, n => n.Node.Name == name);

    public void ExecuteNodeByID(int id)
    {
        if (GetNodeStatusByID(id) is { } node)
        {
            if (node.Execute()) ParentInstance.NodeExecuted(node);
        }
        else Log.Error($"Node #{id} was told to execute, but could not be found in the {Data.Name} brain.", Data);
    }

    /// <summary>Follows an effect's links: the one for whatever outcome, then the one for this outcome.</summary>
    internal void EffectCompletedWithinNode(BrainEffectInstance effect, BrainNodeStatusController node, string outcome)
    {
        if (!Enabled || node.IsStopped) return;

        if (effect.Effect.NodeIDToTriggerOnComplete != -1) ExecuteNodeByID(effect.Effect.NodeIDToTriggerOnComplete);
        int next = effect.Effect.GetTargetNodeIDForOutcome(outcome);
        if (next != -1) ExecuteNodeByID(next);
    }

    /// <summary>Reports the end to whoever runs this brain. Its nodes go on until somebody stops it.</summary>
    public void Complete(string outcome)
    {
        if (IsCompleted)
        {
            Log.Warning($"{Data.Name} completed when it was already marked as complete");
            return;
        }
        IsCompleted = true;
        OnBrainComplete?.Invoke(this, outcome);
    }

    public void SetEnabledState(bool enabled)
    {
        Enabled = enabled; // first: what one node lets go of may end another's wait, and that must lead nowhere any more
        if (enabled) return;

        foreach (var node in nodeStatusControllers) node.CancelExecution();
    }

    /// <summary>The end of this run.</summary>
    public void CancelExecution()
    {
        SetEnabledState(false);
        foreach (var variable in inlineVariables) variable.Cancel();
        inlineVariables.Clear();
        LocalVariableListStatus.Cleanup();
    }
}
