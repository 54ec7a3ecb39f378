using QuillfenVR.Brain;

namespace QuillfenVR.Audio;

/// <summary>Lets brains show the words of what a source plays.</summary>
public class BrainControlledModule_Caption : BrainControlledModule, ICaptionTrigger
{
    [Authored] private AudioSourceHelper helper;

    // Only the beginning is a brain's business.
    public event Action<Component> OnCaptionTriggerEnabled { add { } remove { } }
    public event Action<Component> OnCaptionTriggerDisabled { add { } remove { } }
    public event Action<Component, AudioSourceHelper> OnBeganPlayingCaptionedAudio = delegate { };
    public event Action<Component, AudioSourceHelper> OnStoppedPlayingCaptionedAudio { add { } remove { } }

    public void BeginShowingCaption(BrainEffectInstance requestingEffect)
    {
        if (helper != null) OnBeganPlayingCaptionedAudio(this, helper);
        else Log.Error("No audiosource helper defined", this);
        Complete(requestingEffect);
    }
}
