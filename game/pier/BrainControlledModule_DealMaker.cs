/*
 * Turns the events of a DealMaker into steps that a brain effect can wait for. Offering completes
 * its effect at once, while the two waits register a callback that completes theirs when the event
 * comes.
 */
using QuillfenVR.Brain;

/// <summary>Lets brains wait for a yes or a no.</summary>
public class BrainControlledModule_DealMaker : BrainControlledModule
{
    [Authored] private DealMaker dealMaker;

    public void OfferNewDeal(BrainEffectInstance requestingEffect)
    {
        dealMaker.OfferNewDeal();
        Complete(requestingEffect);
    }

    /// <summary>
    /// DealMaker raises this only at the shake that lights the last lamp, and counts on past it.
    /// After a finished deal, OfferNewDeal has to reset the count before another wait can end.
    /// </summary>
    public void WaitForDealFinished(BrainEffectInstance requestingEffect) =>
        RegisterCallback(new BrainCallback_DealMakerFinished(requestingEffect, AutoUnregisterCallbackAndComplete, dealMaker));

    public void WaitForDealRejected(BrainEffectInstance requestingEffect) =>
        RegisterCallback(new BrainCallback_DealMakerRejected(requestingEffect, AutoUnregisterCallbackAndComplete, dealMaker));
}

public class BrainCallback_DealMakerFinished : BrainCallback
{
    public BrainCallback_DealMakerFinished(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, DealMaker dealMaker) : base(effect, complete) =>
        Listen<Action<DealMaker>>(_ => Finish(), h => dealMaker.OnDealFinished += h, h => dealMaker.OnDealFinished -= h);
}

public class BrainCallback_DealMakerRejected : BrainCallback
{
    public BrainCallback_DealMakerRejected(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, DealMaker dealMaker) : base(effect, complete) =>
        Listen<Action<DealMaker>>(_ => Finish(), h => dealMaker.OnDealRejected += h, h => dealMaker.OnDealRejected -= h);
}
