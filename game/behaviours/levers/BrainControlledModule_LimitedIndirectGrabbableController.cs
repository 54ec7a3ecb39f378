/*
 * Passes a brain effect's value straight on to the lever and completes the effect in the same
 * call, so the effect doesn't wait for anything the lever does afterwards.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains move levers.</summary>
public class BrainControlledModule_LimitedIndirectGrabbableController : BrainControlledModule
{
    [Authored] private LimitedIndirectGrabbableController limitedIndirectGrabbableController;

    public void SetNormalizedAxisValue(BrainEffectInstance requestingEffect, float value, bool suppressEvents, bool suppressAudio)
    {
        limitedIndirectGrabbableController.SetNormalizedAxisValue(value, suppressEvents, suppressAudio);
        Complete(requestingEffect);
    }
}
