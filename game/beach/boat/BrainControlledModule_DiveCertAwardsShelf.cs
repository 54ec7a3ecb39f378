/*
 * Fills the trophy or the ribbon place for a brain effect; both ways go through Award, which asks
 * for a gradual, audible refill and completes the effect without waiting for it.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A shelf on which divers find what they have earned.</summary>
public class BrainControlledModule_DiveCertAwardsShelf : BrainControlledModule
{
    [Authored] private AttachPoint trophyAttach, ribbonAttach;

    public void AttachRibbon(BrainEffectInstance requestingEffect) => Award(ribbonAttach, requestingEffect);
    public void AttachTrophy(BrainEffectInstance requestingEffect) => Award(trophyAttach, requestingEffect);

    private void Award(AttachPoint place, BrainEffectInstance requestingEffect)
    {
        place.ForceRefill(immediate: false, playAudio: true);
        Complete(requestingEffect);
    }
}
