/*
 * Hands a brain's effects on to PartyCredits and completes them in the same call, so the brain
 * doesn't wait until the credits have rolled.
 */
using QuillfenVR.Brain;

/// <summary>Lets a brain roll the credits.</summary>
public class BrainControlledModule_PartyCredits : BrainControlledModule
{
    [Authored] private PartyCredits partyCredits;

    public void StartCredits(BrainEffectInstance requestingEffect)
    {
        partyCredits.StartCredits();
        Complete(requestingEffect);
    }

    public void EndCredits(BrainEffectInstance requestingEffect)
    {
        partyCredits.EndCredits();
        Complete(requestingEffect);
    }
}
