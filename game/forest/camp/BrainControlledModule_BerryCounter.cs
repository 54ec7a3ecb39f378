/*
 * Answers brain effects from the berry counter: the count check completes its effect at once,
 * while the two waits register callbacks that complete theirs on a later event.
 */
using QuillfenVR.Brain;

/// <summary>Lets brains know how many berries the player has had.</summary>
public class BrainControlledModule_BerryCounter : BrainControlledModule
{
    [Authored] private EatenBerryCounter berryCounter;

    /// <summary>
    /// The outcomes named here have to match the strings given to Complete; a count equal to
    /// berryCount gives "true".
    /// </summary>
    [BrainEffectOutcomes("true", "false")]
    public void HasAtLeastBerryCount(BrainEffectInstance requestingEffect, int berryCount) =>
        Complete(requestingEffect, berryCounter.BerryCount >= berryCount ? "true" : "false");

    /// <summary>
    /// Berries eaten before this call don't count.
    /// </summary>
    public void WaitForBerryCountChanged(BrainEffectInstance requestingEffect) =>
        RegisterCallback(new BrainCallback_BerryCountChanged(requestingEffect, AutoUnregisterCallbackAndComplete, berryCounter));

    public void WaitForBerryCountResetFromAboveAmount(BrainEffectInstance requestingEffect, int amount) =>
        RegisterCallback(new BrainCallback_BerryCountResetFromAbove(requestingEffect, AutoUnregisterCallbackAndComplete, berryCounter, amount));
}
