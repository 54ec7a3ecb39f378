/*
 * Passes a brain's effects on to PartyManager and completes them in the same call.
 */
using QuillfenVR.Brain;

/// <summary>Lets a brain begin and end the party.</summary>
public class BrainControlledModule_PartyManager : BrainControlledModule
{
    [Authored] private PartyManager partyManager;

    public void SetPartyActive(BrainEffectInstance requestingEffect, bool setActive)
    {
        partyManager.SetPartyActive(setActive);
        Complete(requestingEffect);
    }

    /// <summary>
    /// The strings given to Complete must match the outcomes named here.
    /// </summary>
    [BrainEffectOutcomes("true", "false")]
    public void IsPartyActive(BrainEffectInstance requestingEffect) => Complete(requestingEffect, partyManager.IsPartyActive ? "true" : "false");
}
