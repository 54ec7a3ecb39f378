using QuillfenVR.Brain;

/// <summary>Lets a brain start and end rides, and give the poles back.</summary>
public class BrainControlledModule_Skiing : BrainControlledModule
{
    [Authored] private SkeeStationController skiStation;

    public void StartSkiing(BrainEffectInstance effect)
    {
        skiStation.StartRide();
        Complete(effect);
    }

    public void StopSkiing(BrainEffectInstance effect)
    {
        skiStation.StopRide();
        Complete(effect);
    }

    public void AllowPoleRespawning(BrainEffectInstance effect, bool SetTo)
    {
        skiStation.CanRespawnPoles = SetTo;
        Complete(effect);
    }
}
