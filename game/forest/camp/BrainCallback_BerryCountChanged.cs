/*
 * Finishes its effect at the next OnBerryConsumed, whatever the count is by then; Listen gets one
 * lambda to subscribe the handler and one to unsubscribe it.
 */
using QuillfenVR.Brain;

/// <summary>Waits until the player has eaten a berry.</summary>
public class BrainCallback_BerryCountChanged : BrainCallback
{
    public BrainCallback_BerryCountChanged(BrainEffectInstance requestingEffect, Action<BrainEffectInstance, string> completeDelegate, EatenBerryCounter berryCounter)
        : base(requestingEffect, completeDelegate) =>
        Listen<Action>(() => Finish(), h => berryCounter.OnBerryConsumed += h, h => berryCounter.OnBerryConsumed -= h);
}
