/*
 * Gives brain effects ways to wait for something on a climbing wall, and to set its finale mode. A
 * method that waits registers a callback object, which listens to one event of the wall and
 * finishes when its condition is met; AutoUnregisterCallbackAndComplete is handed along to
 * complete the effect. Where there is nothing to wait for, the method completes the effect itself.
 */
using QuillfenVR.Brain;

/// <summary>Lets a brain follow what happens on the climbing wall.</summary>
public class BrainControlledModule_ClimbingWall : BrainControlledModule
{
    public enum CompletionState { GameFinished, GameInProgress }

    [Authored] private ClimbingWall climbingWall;

    /// <summary>So many metres more than anybody has climbed so far.</summary>
    public void WaitForPlayerToClimbDistance(BrainEffectInstance effect, float distance) =>
        RegisterCallback(new BrainCallback_ClimbingWallDistance(effect, AutoUnregisterCallbackAndComplete, climbingWall, distance));

    public void WaitForNonMatchingRockGrab(BrainEffectInstance effect) =>
        RegisterCallback(new BrainCallback_ClimbingWallNonMatchingGrab(effect, AutoUnregisterCallbackAndComplete, climbingWall));

    [BrainEffectOutcomes("gotOffGround", "didntGetOffGround")]
    public void WaitForGameToEnterState(BrainEffectInstance effect, CompletionState state)
    {
        // Equal sides mean that the state holds already: playing and GameInProgress, or not
        // playing and GameFinished. An outcome is named only when a game ends while this waits.
        if (climbingWall.IsPlaying == (state == CompletionState.GameInProgress)) Complete(effect);
        else RegisterCallback(new BrainCallback_ClimbingWallCompletion(effect, AutoUnregisterCallbackAndComplete, climbingWall, state));
    }

    public void SetClimbWallFinaleMode(BrainEffectInstance effect, bool IsFinaleMode)
    {
        climbingWall.FinaleMode = IsFinaleMode;
        Complete(effect);
    }
}

public class BrainCallback_ClimbingWallDistance : BrainCallback
{
    public BrainCallback_ClimbingWallDistance(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, ClimbingWall climbingWall, float distance)
        : base(effect, complete)
    {
        // Fixed once, here: with 12 metres as the highest so far and a distance of 5, the target
        // stays at 17, however the record grows during the wait.
        float targetHeight = climbingWall.HighestDistanceThisSession + distance;
        // An event can't be passed as a value, so Listen gets the handler together with the steps
        // that add and remove it.
        Listen<Action<ClimbingWall, float>>((_, height) => FinishIf(height >= targetHeight), h => climbingWall.OnReachedHeight += h, h => climbingWall.OnReachedHeight -= h);
    }
}

public class BrainCallback_ClimbingWallNonMatchingGrab : BrainCallback
{
    public BrainCallback_ClimbingWallNonMatchingGrab(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, ClimbingWall climbingWall)
        : base(effect, complete) =>
        Listen<Action<ClimbingWall, ClimbingRock>>((_, _) => Finish(), h => climbingWall.OnNonMatchingRockGrabbed += h, h => climbingWall.OnNonMatchingRockGrabbed -= h);
}

public class BrainCallback_ClimbingWallCompletion : BrainCallback
{
    public BrainCallback_ClimbingWallCompletion(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, ClimbingWall climbingWall,
        BrainControlledModule_ClimbingWall.CompletionState desiredState) : base(effect, complete)
    {
        // Only the end of a game has outcomes. Their names have to match those in the attribute on
        // WaitForGameToEnterState.
        if (desiredState == BrainControlledModule_ClimbingWall.CompletionState.GameInProgress)
            Listen<Action<ClimbingWall>>(_ => Finish(), h => climbingWall.OnGameBegan += h, h => climbingWall.OnGameBegan -= h);
        else
            Listen<Action<ClimbingWall, bool>>(
                (_, gotOffGround) => Finish(gotOffGround ? "gotOffGround" : "didntGetOffGround"),
                h => climbingWall.OnGameCompleted += h,
                h => climbingWall.OnGameCompleted -= h);
    }
}
