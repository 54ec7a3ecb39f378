/*
 * Turns the game mode, as it is when the effect runs, into the outcome that the brain branches on;
 * a mode without a case here gives an empty outcome.
 */
namespace QuillfenVR.Brain;

/// <summary>Tells brains in which mode the game runs.</summary>
public class BrainControlledModule_Progression : BrainControlledModule
{
    [BrainEffectOutcomes("fullPlaythrough", "developerMode", "demoMode")]
    public void IfGameMode(BrainEffectInstance requestingEffect) => Complete(requestingEffect, ProgressionManager.Instance.CurrentGameMode switch
    {
        ProgressionManager.GameModes.Normal => "fullPlaythrough",
        ProgressionManager.GameModes.Freeplay => "developerMode",
        ProgressionManager.GameModes.Demo => "demoMode",
        _ => "",
    });
}
