/*
 * Forwards a brain's requests to the shared FinaleMusicController and completes each effect at
 * once, so after a stop the brain goes on without waiting for fadeOutTime to pass.
 */
using QuillfenVR.Brain;

/// <summary>Lets a brain play the music of the finale.</summary>
public class BrainControlledModule_FinaleMusic : BrainControlledModule
{
    public void StartFinaleMusic(BrainEffectInstance requestingEffect)
    {
        FinaleMusicController.Instance.StartFinaleMusic();
        Complete(requestingEffect);
    }

    public void StopFinaleMusic(BrainEffectInstance requestingEffect, float fadeOutTime)
    {
        FinaleMusicController.Instance.FadeOutAndStopFinaleMusic(fadeOutTime);
        Complete(requestingEffect);
    }
}
