using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>Tells brains whether the player has fewer than two hands.</summary>
public class BrainControlledModule_OneHandManager : BrainControlledModule
{
    [BrainEffectOutcomes("true", "false")]
    public void IsOneHandMode(BrainEffectInstance brainEffect) => Complete(brainEffect, OneHandManager.Instance.IsOneHandMode ? "true" : "false");
}
