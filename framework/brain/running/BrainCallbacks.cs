using System.Collections;

namespace QuillfenVR.Brain;

/// <summary>Runs another brain on an object and waits until it completes; its outcome becomes the effect's.</summary>
public class BrainCallback_BrainComplete : BrainCallback
{
    private readonly BrainInstanceStatusController instance;
    private readonly BrainDataStatusController brainStatus;

    /// <summary>With settings the brain runs as a template of the one that asks.</summary>
    public BrainCallback_BrainComplete(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete,
        BrainInstanceStatusController instance, BrainData data, BrainTemplateExecutionSettings settings) : base(effect, complete)
    {
        this.instance = instance;
        brainStatus = instance.StartRunningBrain(data, settings is null ? null : effect.ParentNodeStatus.ParentDataStatus, settings);
        brainStatus.OnBrainComplete += BrainComplete;
    }

    public override void Cancel(bool beingDestroyed)
    {
        brainStatus.OnBrainComplete -= BrainComplete;
        instance.StopRunningBrain(brainStatus);
    }

    private void BrainComplete(BrainDataStatusController brain, string outcome)
    {
        brainStatus.OnBrainComplete -= BrainComplete;
        Complete(outcome);
    }
}

/// <summary>Waits for causes that come true from now on.</summary>
public class BrainCallback_CauseGroup : BrainCallback
{
    public BrainCallback_CauseGroup(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BrainCauseGroup causeGroup) : base(effect, complete)
    {
        var causes = BrainManager.Instance.RegisterCauseGroup(causeGroup);
        Listen<Action<BrainCauseGroupStatusController>>(_ => Finish(), h => causes.OnCauseGroupCompleted += h, h =>
        {
            causes.OnCauseGroupCompleted -= h;
            BrainManager.Instance?.UnregisterCauseGroup(causes);
        });
    }
}

/// <summary>Waits for causes that have been watched since the brain's start.</summary>
public class BrainCallback_InlineVar : BrainCallback
{
    public BrainCallback_InlineVar(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BrainInlineVariableStatusController inlineVariable)
        : base(effect, complete) =>
        Listen<Action<BrainInlineVariableStatusController>>(_ => Finish(), h => inlineVariable.OnComplete += h, h => inlineVariable.OnComplete -= h);
}

/// <summary>Waits for a routine that runs already, and stops it when nobody waits any more.</summary>
public class BrainCallback_Coroutine(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Component host, Routine hostRoutine)
    : BrainCallback(effect, complete)
{
    private Routine routine;

    public override void WasRegistered() => routine = host.Start(CompleteAfterRoutine());

    public override void Cancel(bool beingDestroyed)
    {
        host.Stop(hostRoutine);
        host.Stop(routine);
    }

    private IEnumerator CompleteAfterRoutine()
    {
        yield return hostRoutine;
        Complete("");
    }
}

/// <summary>Waits until an object's brain is registered.</summary>
public class BrainCallback_InstanceIsRunning : BrainCallback
{
    public BrainCallback_InstanceIsRunning(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BrainControlledObjectInstance objectToMonitor)
        : base(effect, complete) =>
        Listen<Action<BrainControlledObjectInstance>>(
            _ => Finish(), h => objectToMonitor.OnInstanceStatusControllerCreated += h, h => objectToMonitor.OnInstanceStatusControllerCreated -= h);
}

/// <summary>Waits until an item has a behaviour, or no longer has it. Looks when one of the item's behaviours reports a change.</summary>
public class BrainCallback_PropertyItemExists : BrainCallback
{
    public BrainCallback_PropertyItemExists(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, WorldItem item, Type behaviour, bool desiredExistState)
        : base(effect, complete) =>
        Listen<Action<PropertyItem>>(_ => FinishIf(item.GetPropertyItem(behaviour) != null == desiredExistState),
            h => item.OnPropertyItemChangedState += h, h => item.OnPropertyItemChangedState -= h);
}

/// <summary>Waits until an item meets a condition.</summary>
public class BrainCallback_PropertyItemState : BrainCallback
{
    public BrainCallback_PropertyItemState(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, PropertyItemCondition condition, WorldItem item)
        : base(effect, complete) =>
        Listen<Action<PropertyItem>>(_ => FinishIf(condition.Evaluate(item)), h => item.OnPropertyItemChangedState += h, h => item.OnPropertyItemChangedState -= h);
}

/// <summary>Waits until a unique object is there.</summary>
public class BrainCallback_UniqueObjectExists : BrainCallback
{
    public BrainCallback_UniqueObjectExists(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, UniqueObjectData target) : base(effect, complete)
    {
        var things = UniqueObjectManager.Instance;
        Listen<Action<UniqueObject>>(registered => FinishIf(registered.UniqueObjectData == target), h => things.ObjectRegistered += h, h => things.ObjectRegistered -= h);
    }
}
