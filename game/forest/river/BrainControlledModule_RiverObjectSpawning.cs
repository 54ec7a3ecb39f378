using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains decide whether a river brings anything.</summary>
public class BrainControlledModule_RiverObjectSpawning : BrainControlledModule
{
    /// <summary>The second one is for the weakest hardware.</summary>
    [Authored] private RiverDebrisSpawner riverDebrisManager, questRiverDebrisManager;
    [Authored] private FishControllerSpawner riverFishController;

    public void EnableSpawning(BrainEffectInstance effect, bool spawningOn)
    {
        riverFishController.EnableSpawning(spawningOn);
        (FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile ? questRiverDebrisManager : riverDebrisManager).EnableSpawning(spawningOn);
        Complete(effect);
    }
}
