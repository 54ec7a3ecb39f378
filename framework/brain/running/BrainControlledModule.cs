namespace QuillfenVR.Brain;

/// <summary>Base of the components whose methods brains call.</summary>
/// <remarks>
/// A verb is a public method that takes the running effect first, and completes it once: before it returns, or later.
/// <code>
/// [BrainEffectOutcomes("true", "false")]
/// public void IfLit(BrainEffectInstance requestingEffect) => Complete(requestingEffect, lamp.IsLit ? "true" : "false");
///
/// public void WaitUntilLit(BrainEffectInstance requestingEffect) =>
///     RegisterCallback(new BrainCallback_Lit(requestingEffect, AutoUnregisterCallbackAndComplete, lamp));
/// </code>
/// </remarks>
public abstract partial class BrainControlledModule : Component
{
    private readonly List<BrainCallback> activeBrainCallbacks = [];
    private bool triedToFindParent, isRegistered;

    /// <summary>The brain object that this module belongs to.</summary>
    public BrainControlledObjectInstance ParentInstance { get; private set; }

    /// <summary>What effects wait for.</summary>
    public IReadOnlyList<BrainCallback> ActiveBrainCallbacks => activeBrainCallbacks;

    protected override void OnCreated() => FindParentInstance();

    protected override void OnDestroyed()
    {
        if (isRegistered) ParentInstance.UnregisterModule(this);
        while (activeBrainCallbacks.Count > 0) Cancel(activeBrainCallbacks[0], beingDestroyed: true);
    }

    /// <summary>Joins the brain object. Others call it when they need the module before it wakes.</summary>
    public void FindParentInstance()
    {
        if (triedToFindParent) return;

        triedToFindParent = true;
        ParentInstance = Get<BrainControlledObjectInstance>();
        if (ParentInstance != null) isRegistered = ParentInstance.RegisterModule(this);
        else Log.Error($"Brain system module(s) being used on {Name} but no {typeof(BrainControlledObjectInstance).FullName} is present", SceneObject);
    }

    public void Complete(BrainEffectInstance effect) => Complete(effect, "");

    /// <summary>Ends an effect; its brain goes on where the outcome leads. Nothing happens for no effect, so that code can call verbs too.</summary>
    public void Complete(BrainEffectInstance effect, string outcome)
    {
        if (effect is not null && isRegistered && ParentInstance.IsRegistered) effect.DoCompletedEvent(outcome);
    }

    /// <summary>Ends an effect after so many seconds of game time, unless its node is stopped before.</summary>
    protected void CompleteAfter(BrainEffectInstance effect, float seconds) => TimeManager.Invoke(CompleteLate, effect, seconds);

    private void CompleteLate(object effect) => Complete((BrainEffectInstance)effect);

    /// <summary>Keeps what an effect waits for, until it comes or nobody wants it any more. An effect can wait for one thing at a time.</summary>
    public void RegisterCallback(BrainCallback callback)
    {
        if (callback.HasCompleted)
        {
            Log.Error(
                $"Tried to register a brain callback that had already completed - please ensure the callback is not completing itself in its constructor: {callback}",
                SceneObject);
            return;
        }
        if (callback.RequestingEffect is { } effect)
        {
            if (activeBrainCallbacks.Exists(c => c.RequestingEffect == effect))
                Log.Error("Tried to add a callback for the same effect twice, it will not fire correctly. "
                    + $"Consider rearranging the flow or using a different interrupt type on this node: {effect}",
                    effect.ParentNodeStatus.ParentDataStatus.Data);
            activeBrainCallbacks.Add(callback);
        }
        callback.WasRegistered();
    }

    /// <summary>What callbacks complete their effects with.</summary>
    public void AutoUnregisterCallbackAndComplete(BrainEffectInstance effect, string outcome)
    {
        activeBrainCallbacks.RemoveAll(c => c.RequestingEffect == effect && c.HasCompleted);
        Complete(effect, outcome);
    }

    /// <summary>The effect's node was stopped. Override it to stop work of the module's own for that effect as well.</summary>
    public virtual void CancelCallbackForEffect(BrainEffectInstance effect)
    {
        while (activeBrainCallbacks.Find(c => c.RequestingEffect == effect) is { } callback) Cancel(callback, beingDestroyed: false);
        TimeManager.CancelInvoke(CompleteLate, effect);
    }

    private void Cancel(BrainCallback callback, bool beingDestroyed)
    {
        activeBrainCallbacks.Remove(callback);
        callback.Cancel(beingDestroyed);
    }

    /// <summary>A message that says which effect of which brain it is about.</summary>
    protected static string BuildDebugMessageWithStack(BrainEffectInstance effect, string message, bool formatHeader)
    {
        var node = effect.ParentNodeStatus;
        string brain = node.ParentDataStatus.Data.Name;
        string nodeName = node.Node.Name.Length > 0 ? $"'{node.Node.Name}' (#{node.Node.ID})" : $"#{node.Node.ID}";
        return $"{(formatHeader ? $"<b>{brain}</b>: " : "")}{message}\nEffect: #{node.IndexOf(effect)}, Node: {nodeName}\nBrainData: {brain}\n"
            + $"SceneObject: {node.ParentDataStatus.ParentInstance.ObjectInstance.Name}";
    }
}

/// <summary>Something that an effect waits for. It completes the effect when that comes.</summary>
/// <remarks>A subclass starts to listen in its constructor; it stops when it completes or is cancelled.</remarks>
public abstract class BrainCallback(BrainEffectInstance requestingEffect, Action<BrainEffectInstance, string> completeDelegate)
{
    private Action stopListening;

    public BrainEffectInstance RequestingEffect { get; } = requestingEffect;
    public bool HasCompleted { get; private set; }

    /// <summary>The module knows it now, so it may complete.</summary>
    public virtual void WasRegistered() { }

    /// <summary>Stops listening. Nobody waits any more: the effect's node was stopped, or its module is being destroyed.</summary>
    public virtual void Cancel(bool beingDestroyed)
    {
        stopListening?.Invoke();
        stopListening = null;
    }

    /// <summary>Hears of something until nobody waits any more.</summary>
    protected void Listen<T>(T handler, Action<T> begin, Action<T> end) where T : Delegate
    {
        begin(handler);
        stopListening += () => end(handler);
    }

    protected void FinishIf(bool hasCome, string outcome = "")
    {
        if (hasCome && !HasCompleted) Finish(outcome);
    }

    /// <summary>It has come: stops listening as if cancelled, and completes the effect.</summary>
    protected void Finish(string outcome = "")
    {
        Cancel(beingDestroyed: false);
        Complete(outcome);
    }

    protected void Complete(string outcome)
    {
        if (HasCompleted)
        {
            Log.Error($"Tried to complete a BrainCallback that was already completed: {this}");
            return;
        }
        HasCompleted = true;
        completeDelegate(RequestingEffect, outcome);
    }
}
