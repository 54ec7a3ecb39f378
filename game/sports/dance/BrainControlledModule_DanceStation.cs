/*
 * Hands a brain's orders to the dance station and completes the effect in the same call, so a
 * brain does not wait for the song to end.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains begin and end a dance.</summary>
public class BrainControlledModule_DanceStation : BrainControlledModule
{
    [Authored] private DanceStationController danceStation;

    public void SetDifficulty(BrainEffectInstance effect, int difficulty, GoalData goalData)
    {
        danceStation.SetDifficulty(difficulty, goalData);
        Complete(effect);
    }

    public void SetMusicPlaying(BrainEffectInstance effect, bool playing)
    {
        danceStation.SetMusicPlaying(playing);
        Complete(effect);
    }
}
