/*
 * Moves the host's mallet during a match through routines that take turns with one body. Sweep
 * runs all the while and keeps attemptedHandlePosition going from side to side, but moves the
 * mallet only while overrideHandlePosition is false. When the puck leaves the player's half,
 * WatchPuck counts the time and then goes over into Strike, which takes the mallet out of the
 * sweep. StopWatching ends both, and ReturnMallet leads the mallet back to the moving sweep
 * position before the sweep gets it again.
 */
using System.Collections;
using QuillfenVR;

// The host's mallet sweeps before his goal. A puck that stays on his side he strikes.
public partial class IceHockeyTableController
{
    private const float SweepReach = 0.3f, SweepSpeed = 1f, ReturnSpeed = 1.5f; // metres, m/s
    private const float Close = 0.01f, LeastSeconds = 0.01f;
    /// <summary>
    /// A puck at 0.2 m/s or less is struck after 1 s, a faster one when it has slowed down to that,
    /// or after 5 s at the latest.
    /// </summary>
    private const float UntilStrike = 1f, UntilStrikeAtGliding = 5f, Gliding = 0.2f; // seconds, m/s

    [Authored] private UniqueObjectData botUniqueData, botIceHockeyPosition;

    /// <summary>What he may say when he scores.</summary>
    [Authored] private BotActionData[] BotScoreClipDatas = [];
    [Authored] private float chanceToMock = 0.3f;

    /// <summary>What he may say when the player scores.</summary>
    [Authored] private BotActionData[] PlayerScoreClipDatas = [];
    [Authored] private float chanceToCongratulate = 0.3f;

    private UniqueObjectRef<Bot> opponentBot;
    private Routine botHandleMovementHandle, watchPuckHandle, resetPuckRoutine;
    /// <summary>
    /// Where the sweep would have the mallet now. It moves on during a strike too, so that
    /// ReturnMallet has a place to rejoin.
    /// </summary>
    private Vector3 attemptedHandlePosition;
    private bool overrideHandlePosition; // by a strike, or on the way back from one

    private Body BotMallet => BotHandle.Rigidbody;

    private void StartSweep()
    {
        Stop(botHandleMovementHandle);
        // A match that ended in the middle of a strike leaves this true, and the new sweep would
        // not move the mallet.
        overrideHandlePosition = false;
        botHandleMovementHandle = Start(Sweep());
    }

    private void StopPlaying()
    {
        Stop(botHandleMovementHandle);
        Stop(watchPuckHandle);
        Stop(resetPuckRoutine);
    }

    /// <summary>
    /// Goes 0.3 m from the spawner to one side along x, then 0.6 m across and back, without end,
    /// until StopPlaying or a new StartSweep stops it.
    /// </summary>
    private IEnumerator Sweep()
    {
        var middle = botHandleSpawner.Transform.Position;
        attemptedHandlePosition = middle;
        for (float side = 1f; ; side = -side)
            while ((attemptedHandlePosition.x - middle.x) * side < SweepReach)
            {
                attemptedHandlePosition.x += side * SweepSpeed * Time.StepLength;
                if (!overrideHandlePosition) BotMallet.MoveTo(attemptedHandlePosition);
                yield return Wait.PhysicsStep;
            }
    }

    private void ItemLeftPlayersHalf(PhysicsItem item, BaseCollectionZone zone)
    {
        if (IsPuckInPlay(item)) StartWatching();
    }

    private void ItemEnteredPlayersHalf(PhysicsItem item, BaseCollectionZone zone)
    {
        if (IsPuckInPlay(item)) StopWatching(); // and not for a hand
    }

    private void StartWatching()
    {
        // A second watch beside the first would strike twice. The new one counts from zero.
        Stop(watchPuckHandle);
        watchPuckHandle = Start(WatchPuck()).WaitForGuest();
    }

    /// <summary>
    /// Runs when the puck comes to the player's half, and at the end of Strike, which is itself
    /// part of the watch that is stopped here. The rest of the method still runs to its end then.
    /// </summary>
    private void StopWatching()
    {
        Stop(watchPuckHandle);
        if (!BotHandle || !BotHandle.IsActive) return; // no match

        // Within a centimetre of the sweep the mallet can join it without a visible jump. From
        // farther off it has to be led back.
        if (Vector3.Distance(BotMallet.Position, attemptedHandlePosition) < Close) overrideHandlePosition = false;
        else
        {
            Stop(resetPuckRoutine);
            resetPuckRoutine = Start(ReturnMallet());
        }
        // A puck that a strike left on the host's side raises no new exit from the player's half,
        // so the watch has to begin again here.
        if (!IsPuckOnPlayersHalf()) StartWatching();
    }

    private bool IsPuckOnPlayersHalf()
    {
        foreach (var entry in playerPuckZone.ActivePhysicsItemsTriggerInfo)
            if (IsPuckInPlay(entry.PhysicsItem)) return true;
        return false;
    }

    private IEnumerator WatchPuck()
    {
        float speed = 1f;
        for (float outside = 0f; outside < UntilStrike || (outside < UntilStrikeAtGliding && speed > Gliding);)
        {
            yield return null;

            // A goal or the end of the match may have taken the puck while this waited.
            if (!currentPuck) yield break; // the next one comes on the player's side

            speed = currentPuck.CurrentMovementVector.Length;
            // In a hand the count starts over, so the host waits a full second after the puck is
            // let go.
            outside = currentPuck.Pickupable.IsCurrInHand ? 0f : outside + Time.Delta;
        }
        yield return Strike();
    }

    private IEnumerator Strike()
    {
        // A return still under way would move the same body, and at its end hand the mallet to the
        // sweep in mid-strike.
        Stop(resetPuckRoutine);
        // With isHeld set, the puck is reflected and takes on the mallet's speed, where otherwise
        // it is merely pushed.
        overrideHandlePosition = BotHandle.isHeld = BotMallet.IsKinematic = true;
        Vector3 start = BotMallet.Position, target = MathUtils.SetY(currentPuck.Transform.Position, start.y);
        // Half a second for each metre, so 0.4 m takes 0.2 s. The least duration keeps the
        // division below from dividing by zero.
        float duration = MathF.Max(Vector3.Distance(start, target) * 0.5f, LeastSeconds);
        for (float progress = 0f; progress < 1f && currentPuck && !currentPuck.Pickupable.IsCurrInHand;)
        {
            progress += Time.Delta / duration;
            // The aim follows the puck for the first half of the way and then stays, so a puck
            // already hit doesn't drag the mallet after it.
            if (progress < 0.5f) target = MathUtils.SetY(currentPuck.Transform.Position, start.y);
            BotMallet.MoveTo(Vector3.Lerp(start, target, Maths.Clamp01(progress)));
            yield return null;
        }
        BotHandle.isHeld = false;
        StopWatching();
    }

    private IEnumerator ReturnMallet()
    {
        var start = BotMallet.Position;
        float duration = MathF.Max(Vector3.Distance(start, attemptedHandlePosition) / ReturnSpeed, LeastSeconds);
        // The sweep position is read anew at each step, so the mallet arrives where the sweep is
        // by then, not where it was at the start.
        yield return Wait.Over(duration, way => BotMallet.MoveTo(Vector3.Lerp(start, attemptedHandlePosition, way)));
        overrideHandlePosition = BotMallet.IsKinematic = false;
    }
}
