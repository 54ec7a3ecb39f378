/*
 * Completes a brain's effect when the pool controller reports the end of a flush, through a
 * callback that listens for that event.
 */
using QuillfenVR.Brain;

/// <summary>Lets brains wait until the pool has been flushed.</summary>
public class BrainControlledModule_PoolFlusher : BrainControlledModule
{
    [Authored] private PoolFlushController poolFlushController;

    public void WaitForPoolFlushFinish(BrainEffectInstance requestingEffect) =>
        RegisterCallback(new BrainCallback_PoolFlusher(requestingEffect, AutoUnregisterCallbackAndComplete, poolFlushController));
}

public class BrainCallback_PoolFlusher : BrainCallback
{
    /// <summary>
    /// The first lambda ends the wait; the other two add and remove one and the same handler, so
    /// that nothing stays subscribed after unlistening.
    /// </summary>
    public BrainCallback_PoolFlusher(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, PoolFlushController poolFlushController) : base(effect, complete) =>
        Listen<Action<PoolFlushController>>(_ => Finish(), h => poolFlushController.OnPoolFlushFinish += h, h => poolFlushController.OnPoolFlushFinish -= h);
}
