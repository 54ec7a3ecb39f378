/*
 * Finishes its effect when the counter is reset from a high enough count, which the event passes
 * along: with aboveNum 5, a previous 5 passes the test and 4 doesn't.
 */
using QuillfenVR.Brain;

/// <summary>Waits until somebody who had so many berries regrets it.</summary>
public class BrainCallback_BerryCountResetFromAbove : BrainCallback
{
    public BrainCallback_BerryCountResetFromAbove(
        BrainEffectInstance requestingEffect, Action<BrainEffectInstance, string> completeDelegate, EatenBerryCounter berryCounter, int aboveNum)
        : base(requestingEffect, completeDelegate) =>
        Listen<Action<float>>(previous => FinishIf(previous >= aboveNum), h => berryCounter.OnBerryCountReset += h, h => berryCounter.OnBerryCountReset -= h);
}
