/*
 * Lets brain effects cancel a sport, switch the station on or off, or wait for a sport to begin or
 * end. Cancelling and switching complete their effect at once. A wait does so only if the state
 * already fits; otherwise a callback listens to the station's OnChangedActiveSport and completes
 * the effect later.
 */
using QuillfenVR.Brain;

/// <summary>For the brain of whoever plays at the station.</summary>
public class BrainControlledModule_SportManager : BrainControlledModule
{
    [Authored] private SportsStationController sportsStation;

    /// <summary>Without a word, and without giving the ball back.</summary>
    public void StopSport(BrainEffectInstance effect) => Cancel(effect, returnBall: false);
    public void StopSportAndReturnBall(BrainEffectInstance effect) => Cancel(effect, returnBall: true);

    public void WaitForSportStarted(BrainEffectInstance effect) => WaitFor(effect, isActive: true);
    public void WaitForSportEnded(BrainEffectInstance effect) => WaitFor(effect, isActive: false);

    public void DisableSports(BrainEffectInstance effect) => Switch(effect, isOn: false, "Sports was already disabled!");
    public void EnableSports(BrainEffectInstance effect) => Switch(effect, isOn: true, "Sports was already enabled!");

    private void Cancel(BrainEffectInstance effect, bool returnBall)
    {
        sportsStation.CancelCurrentGame(returnBall);
        Complete(effect);
    }

    private void WaitFor(BrainEffectInstance effect, bool isActive)
    {
        // Reads as (ActiveSport != null) == isActive: with no sport and isActive false, both sides
        // are false and the effect completes. Without this check it would wait for a change that
        // may not come, as the event tells only of later ones.
        if (sportsStation.ActiveSport != null == isActive) Complete(effect);
        else RegisterCallback(new BrainCallback_SportStateChanged(effect, AutoUnregisterCallbackAndComplete, sportsStation, isActive));
    }

    private void Switch(BrainEffectInstance effect, bool isOn, string warning)
    {
        // Only warns. The effect completes all the same, so the brain isn't kept waiting.
        if (sportsStation.Enabled == isOn) Log.Warning(warning, this);
        sportsStation.Enabled = isOn;
        Complete(effect);
    }
}

/// <summary>Waits until a sport begins, or until all is over.</summary>
public class BrainCallback_SportStateChanged : BrainCallback
{
    public BrainCallback_SportStateChanged(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, SportsStationController sportsController, bool desiredSportState)
        : base(effect, complete) =>
        Listen<Action<SportController>>(
            sport => FinishIf(sport != null == desiredSportState),
            h => sportsController.OnChangedActiveSport += h,
            h => sportsController.OnChangedActiveSport -= h);
}
