namespace QuillfenVR.Brain;

/// <summary>A node of a running brain. It starts its effects in time and goes on when they complete.</summary>
/// <remarks>Modules may complete an effect before its call returns, and nodes may stop each other
/// at any time: each step looks anew whether it still counts.</remarks>
public class BrainNodeStatusController
{
    /// <summary>An effect never starts inside the call that asked for it.</summary>
    private const float ShortestDelay = 0.001f;

    private readonly BrainEffectInstance[] effects;
    private readonly List<int> pendingEffectIndexes = [];
    private int lastRandomEffect = -1;

    public BrainNodeStatusController(BrainNode node, BrainDataStatusController parent)
    {
        (Node, ParentDataStatus) = (node, parent);
        effects = [.. node.Effects.Select(e => new BrainEffectInstance(e, this))];
    }

    public BrainNode Node { get; }
    public BrainDataStatusController ParentDataStatus { get; }

    /// <summary>Effects that wait for their time or have begun and not yet completed.</summary>
    public int NumberOfEffectsRunning { get; private set; }
    public bool IsRunning => NumberOfEffectsRunning > 0;

    /// <summary>True until the node first runs, and after it was cancelled.</summary>
    public bool IsStopped { get; private set; } = true;

    /// <summary>The effects in order; the same objects serve each time the node runs.</summary>
    public IReadOnlyList<BrainEffectInstance> EffectStatusControllersList => effects;

    internal int IndexOf(BrainEffectInstance effect) => Array.IndexOf(effects, effect);

    /// <summary>False when the node refuses, because it is still at work.</summary>
    public bool Execute()
    {
        if (Node.InterruptType == BrainNode.InterruptTypes.InterruptSelf) CancelExecution();
        else if (Node.InterruptType == BrainNode.InterruptTypes.DontRunIfAlreadyRunning && IsRunning) return false;

        IsStopped = false;
        switch (Node.ExecuteType)
        {
            case BrainNode.ExecuteTypes.ExecuteInOrder:
                for (int i = 0; i < effects.Length; i++)
                    if (effects[i].Effect.TimingMode == BrainEffect.EffectTimingModes.Normal) ExecuteEffectWithDelay(i);
                break;
            case BrainNode.ExecuteTypes.OneRandomEffect when effects.Length > 0:
                ExecuteEffectWithDelay(SharedRandom.Range(0, effects.Length));
                break;
            case BrainNode.ExecuteTypes.OneRandomEffectNonRepeating when effects.Length > 0:
                ExecuteEffectWithDelay(DrawAnotherEffect());
                break;
            case BrainNode.ExecuteTypes.WaitForAllThenContinue or BrainNode.ExecuteTypes.WaitForAnyThenContinue:
                if (effects.Length < 2)
                    Log.Error($"Node {Node} is set to execute {Node.ExecuteType} but it has less than 2 effects. It will not execute at all.");
                else
                    for (int i = 0; i < effects.Length - 1; i++) ExecuteEffectWithDelay(i);
                break;
        }
        return true;
    }

    /// <summary>Any effect but the one drawn last.</summary>
    private int DrawAnotherEffect()
    {
        if (effects.Length == 1) return 0;
        if (lastRandomEffect < 0) return lastRandomEffect = SharedRandom.Range(0, effects.Length);

        int drawn = SharedRandom.Range(0, effects.Length - 1);
        return lastRandomEffect = drawn < lastRandomEffect ? drawn : drawn + 1;
    }

    private void ExecuteEffectWithDelay(int index)
    {
        if (IsStopped) return;

        NumberOfEffectsRunning++;
        pendingEffectIndexes.Add(index);
        float delay = effects[index].Effect.DelayTime;
        TimeManager.Invoke(EffectFired, index, delay == 0f ? ShortestDelay : delay);
    }

    private void EffectFired(int index)
    {
        pendingEffectIndexes.Remove(index);
        if (IsStopped) return;

        ParentDataStatus.ParentInstance.EffectNeedsToExecute(this, effects[index]);
        if (HasTiming(index + 1, BrainEffect.EffectTimingModes.WithPrevious)) ExecuteEffectWithDelay(index + 1);
    }

    internal void EffectCompleted(BrainEffectInstance effect, string outcome)
    {
        if (IsStopped) return; // it comes too late

        int index = IndexOf(effect), last = effects.Length - 1;
        NumberOfEffectsRunning--;
        if (HasTiming(index + 1, BrainEffect.EffectTimingModes.AfterPrevious)) ExecuteEffectWithDelay(index + 1);
        ParentDataStatus.EffectCompletedWithinNode(effect, this, outcome);

        // What follows from the outcome may have stopped this node.
        if (IsStopped || index == last) return;

        if (Node.ExecuteType == BrainNode.ExecuteTypes.WaitForAnyThenContinue)
        {
            CancelExecution();
            IsStopped = false;
            ExecuteEffectWithDelay(last);
        }
        else if (Node.ExecuteType == BrainNode.ExecuteTypes.WaitForAllThenContinue && !IsRunning) ExecuteEffectWithDelay(last);
    }

    private bool HasTiming(int index, BrainEffect.EffectTimingModes mode) => index < effects.Length && effects[index].Effect.TimingMode == mode;

    /// <summary>Stops all that the node has begun. Modules hear of it and drop what they wait for.</summary>
    public void CancelExecution()
    {
        NumberOfEffectsRunning = 0;
        IsStopped = true;
        ParentDataStatus.ParentInstance.ObjectInstance.NodeExecutionCancelled(this);
        foreach (var effect in effects) effect.VariablesWaitedFor?.CancelVariableCallback(effect);
        foreach (int index in pendingEffectIndexes) TimeManager.CancelInvoke(EffectFired, index);
        pendingEffectIndexes.Clear();
    }
}
