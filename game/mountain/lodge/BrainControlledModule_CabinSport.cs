using QuillfenVR.Brain;

/// <summary>Lets a brain end the running game for the player.</summary>
public class BrainControlledModule_CabinSport : BrainControlledModule
{
    [Authored] private MountainGameController controller;

    public void PlayerForfeited(BrainEffectInstance effect)
    {
        controller.PlayerForfeit();
        Complete(effect);
    }
}
