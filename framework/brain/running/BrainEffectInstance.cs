namespace QuillfenVR.Brain;

/// <summary>An effect of a running brain. Modules get it with each call and complete it, once, when their work is done.</summary>
public class BrainEffectInstance(BrainEffect effect, BrainNodeStatusController parentNodeStatus)
{
    private object[] cachedArguments;

    public BrainEffect Effect { get; } = effect;
    public BrainNodeStatusController ParentNodeStatus { get; } = parentNodeStatus;
    public BrainControlledModule ModuleLastUsedToExecute { get; private set; }

    /// <summary>Those of its own brain, those that all share, or another brain's.</summary>
    internal BrainVariableListStatusController VariablesWaitedFor { get; set; }

    /// <summary>What the module's method is called with. Worked out once, and the same each time the effect runs.</summary>
    public object[] CachedArguments
    {
        get
        {
            if (cachedArguments is not null) return cachedArguments;

            cachedArguments = Effect.GetArguments(this, out bool didErrorsOccur);
            if (didErrorsOccur)
                Log.Error($"Error while getting arguments for effect: {this}", ParentNodeStatus.ParentDataStatus.ParentInstance.ObjectInstance.SceneObject);
            return cachedArguments;
        }
    }

    /// <summary>Always empty, with an error: effects have arguments instead.</summary>
    public object[] CachedExtraData
    {
        get
        {
            Log.Error($"DEPRECATED BRAIN FUNCTION IS BEING USED\n{this}");
            return [];
        }
    }

    public void DoCompletedEvent(string outcome) => ParentNodeStatus.EffectCompleted(this, outcome);
    public void ExecutedOnModule(BrainControlledModule module) => ModuleLastUsedToExecute = module;

    public override string ToString() =>
        $"{{Effect #{ParentNodeStatus.IndexOf(this)} ({Effect.FunctionToCall}), {ParentNodeStatus.ParentDataStatus.Data.Name}.{ParentNodeStatus.Node.Name}}}";
}
