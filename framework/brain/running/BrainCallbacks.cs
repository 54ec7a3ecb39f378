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
    private readonly BrainCauseGroupStatusController causeStatus;

    public BrainCallback_CauseGroup(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BrainCauseGroup causeGroup) : base(effect, complete)
    {
        causeStatus = BrainManager.Instance.RegisterCauseGroup(causeGroup);
        causeStatus.OnCauseGroupCompleted += CauseStatusCompleted;
    }

    public override void Cancel(bool beingDestroyed)
    {
        causeStatus.OnCauseGroupCompleted -= CauseStatusCompleted;
        if (BrainManager.Instance) BrainManager.Instance.UnregisterCauseGroup(causeStatus);
    }

    private void CauseStatusCompleted(BrainCauseGroupStatusController group) => Finish();
}

/// <summary>Waits for causes that have been watched since the brain's start.</summary>
public class BrainCallback_InlineVar : BrainCallback
{
    private readonly BrainInlineVariableStatusController inlineVariable;

    public BrainCallback_InlineVar(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BrainInlineVariableStatusController inlineVariable) : base(effect, complete)
    {
        this.inlineVariable = inlineVariable;
        inlineVariable.OnComplete += InlineVarCompleted;
    }

    public override void Cancel(bool beingDestroyed) => inlineVariable.OnComplete -= InlineVarCompleted;
    private void InlineVarCompleted(BrainInlineVariableStatusController variable) => Finish();
}

/// <summary>Waits for a routine that runs already, and stops it when nobody waits any more.</summary>
public class BrainCallback_Coroutine(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Component host, Routine hostRoutine) : BrainCallback(effect, complete)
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
    private readonly BrainControlledObjectInstance objectToMonitor;

    public BrainCallback_InstanceIsRunning(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BrainControlledObjectInstance objectToMonitor) : base(effect, complete)
    {
        this.objectToMonitor = objectToMonitor;
        objectToMonitor.OnInstanceStatusControllerCreated += InstanceStatusControllerCreated;
    }

    public override void Cancel(bool beingDestroyed) => objectToMonitor.OnInstanceStatusControllerCreated -= InstanceStatusControllerCreated;
    private void InstanceStatusControllerCreated(BrainControlledObjectInstance instance) => Finish();
}

/// <summary>Waits until an item has a behaviour, or no longer has it. Looks when one of the item's behaviours reports a change.</summary>
public class BrainCallback_PropertyItemExists : BrainCallback
{
    private readonly WorldItem worldItemContext;
    private readonly Type propertyItemType;
    private readonly bool desiredExistState;

    public BrainCallback_PropertyItemExists(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, WorldItem item, Type behaviour, bool desiredExistState) : base(effect, complete)
    {
        (worldItemContext, propertyItemType, this.desiredExistState) = (item, behaviour, desiredExistState);
        worldItemContext.OnPropertyItemChangedState += PropertyItemStatedChanged;
    }

    public override void Cancel(bool beingDestroyed) => worldItemContext.OnPropertyItemChangedState -= PropertyItemStatedChanged;

    private void PropertyItemStatedChanged(PropertyItem changed)
    {
        if (worldItemContext.GetPropertyItem(propertyItemType) != null == desiredExistState) Finish();
    }
}

/// <summary>Waits until an item meets a condition.</summary>
public class BrainCallback_PropertyItemState : BrainCallback
{
    private readonly WorldItem worldItemContext;
    private readonly PropertyItemCondition condition;

    public BrainCallback_PropertyItemState(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, PropertyItemCondition condition, WorldItem item) : base(effect, complete)
    {
        (worldItemContext, this.condition) = (item, condition);
        worldItemContext.OnPropertyItemChangedState += PropertyItemStateChanged;
    }

    public override void Cancel(bool beingDestroyed) => worldItemContext.OnPropertyItemChangedState -= PropertyItemStateChanged;

    private void PropertyItemStateChanged(PropertyItem changed)
    {
        if (condition.Evaluate(worldItemContext)) Finish();
    }
}

/// <summary>Waits until a unique object is there.</summary>
public class BrainCallback_UniqueObjectExists : BrainCallback
{
    private readonly UniqueObjectData targetObjectData;

    public BrainCallback_UniqueObjectExists(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, UniqueObjectData target) : base(effect, complete)
    {
        targetObjectData = target;
        UniqueObjectManager.Instance.ObjectRegistered += OnUniqueObjectDataRegistered;
    }

    public override void Cancel(bool beingDestroyed)
    {
        if (UniqueObjectManager.Instance) UniqueObjectManager.Instance.ObjectRegistered -= OnUniqueObjectDataRegistered;
    }

    private void OnUniqueObjectDataRegistered(UniqueObject registered)
    {
        if (registered.UniqueObjectData == targetObjectData) Finish();
    }
}
