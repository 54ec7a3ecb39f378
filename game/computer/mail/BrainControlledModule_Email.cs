/*
 * Sends an email through EmailManager, then completes the brain effect that asked for it, in the
 * same call.
 */
using QuillfenVR.Brain;

/// <summary>Lets brains write to the player.</summary>
public class BrainControlledModule_Email : BrainControlledModule
{
    public void SendEmailToPlayer(BrainEffectInstance requestingEffect, EmailData email)
    {
        EmailManager.Instance.SendEmailToPlayer(email);
        Complete(requestingEffect);
    }
}
