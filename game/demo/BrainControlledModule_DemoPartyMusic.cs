/*
 * Passes a brain's requests on to the party's music player. The fades complete their effect after
 * the same time that the player gets, so a waiting brain goes on when the fade should be over; the
 * shutdown completes at once.
 */
using QuillfenVR.Brain;

/// <summary>Lets a brain play a party's song.</summary>
public class BrainControlledModule_DemoPartyMusic : BrainControlledModule
{
    [Authored] private DEMO_PartyMusicPlayer demoMusicPlayer;

    public void DEMOStartPartyMusic(BrainEffectInstance requestingEffect, float fadeTime)
    {
        demoMusicPlayer.FadeInPartyMusic(fadeTime);
        CompleteAfter(requestingEffect, fadeTime);
    }

    public void DEMOLowerPartyMusicVolume(BrainEffectInstance requestingEffect, float volumeTarget, float fadeTime)
    {
        // The player takes the time first and the volume second, the reverse of this method; both
        // are floats, so a swap would compile unnoticed.
        demoMusicPlayer.LowerPartyMusic(fadeTime, volumeTarget);
        CompleteAfter(requestingEffect, fadeTime);
    }

    public void DEMOShutDownMusic(BrainEffectInstance requestingEffect)
    {
        demoMusicPlayer.PartyShutDown();
        Complete(requestingEffect);
    }
}
