/*
 * Starts fades on the rig's screen fader and times the effects apart from it: FadeOut and FadeIn
 * give the same duration to the fader and to CompleteAfter, and no fader event is listened to.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains cover the player's view. An effect completes after its time, whatever has become of the fade.</summary>
public class BrainControlledModule_ScreenFader : BrainControlledModule
{
    private static ScreenFader Fader => Rig.ScreenFader;

    public void FadeOut(BrainEffectInstance requestingEffect, float duration, bool fadeAudio = false, int fadePriority = (int)FadePriority.Low, bool turnOffHMD = false)
    {
        // The priority comes from the brain as an int and becomes a FadePriority here.
        Fader.FadeOut(duration, isSceneLoad: false, FadeContext.Brain, (FadePriority)fadePriority, fadeAudio, turnOffHMD);
        CompleteAfter(requestingEffect, duration);
    }

    public void FadeIn(BrainEffectInstance requestingEffect, float duration, bool fadeAudio = false, int fadePriority = (int)FadePriority.Low)
    {
        Fader.FadeIn(duration, isSceneLoad: false, FadeContext.Brain, (FadePriority)fadePriority, fadeAudio);
        CompleteAfter(requestingEffect, duration);
    }

    public void ForceFadeInEvent(BrainEffectInstance requestingEffect)
    {
        // No duration is involved, so the effect completes at once.
        Fader.ForceFadeInCompleteEvent();
        Complete(requestingEffect);
    }
}
