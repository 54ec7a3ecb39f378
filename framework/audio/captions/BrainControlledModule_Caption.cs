/*
 * Starts captions for one audio source when a brain effect asks, and completes that effect in the
 * same call, so it doesn't wait for the sound.
 */
using QuillfenVR.Brain;

namespace QuillfenVR.Audio;

/// <summary>Lets brains show the words of what a source plays.</summary>
public class BrainControlledModule_Caption : BrainControlledModule, ICaptionTrigger
{
    [Authored] private AudioSourceHelper helper;

    public CaptionEvents Captions { get; } = new();

    public void BeginShowingCaption(BrainEffectInstance requestingEffect)
    {
        if (helper != null) Captions.Begin(this, helper);
        else Log.Error("No audiosource helper defined", this);
        Complete(requestingEffect);
    }
}
