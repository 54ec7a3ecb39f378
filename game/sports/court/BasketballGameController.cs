/*
 * Runs a timed round of throwing balls and keeps its score, on orders from a brain. Each order
 * completes its effect at once, so a brain that begins a game does not wait for its end. Begin
 * leads to BeginGame, which resets the points and starts gameAsync as gameRoutine; that counts
 * down, runs the clock, shows the result and cleans up. Meanwhile the zones call Scored, through
 * handlers that OnEnabled adds and OnDisabled takes off. Level, picked by difficultyIndex, decides
 * whose labels and animation are used.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

/// <summary>Baskets against the clock, on the court. A host's brain begins a game, and ends it.</summary>
/// <remarks>Here: a game, and what scores. Beside it: where the balls come from, and what the host says.</remarks>
public partial class BasketballGameController : BrainControlledModule
{
    private const float UntilCountdown = 2f, Beat = 1f; // seconds

    // Set in the template.
    [Authored] private List<BasketballGames> difficultyLevels = [];
    [Authored] private AnimationClip basketInAnimation, basketOutAnimation;
    [Authored] private List<scoringArea> scoringAreas = [];
    [Authored] private float gameTime = 25f; // seconds

    /// <summary>The kind of item for which the game's events are reported.</summary>
    [Authored] private WorldItemData dataToPassEventsTo;
    [Authored] private SceneObject selfDeletingPoofParticle;
    [Authored] private UniqueObjectData highScoreLabelUniqueData;
    [Authored] private ParticleSystem[] confettiParticles = [];
    [Authored] private SoundClip pointScoredSound, endRoundBellSound, countdownLowSound;

    private readonly Dictionary<BaseCollectionZone, scoringArea> scoringDictionary = [];
    /// <summary>
    /// The levels share one highScore, and it starts at 6, so 7 points make the first record.
    /// </summary>
    private int difficultyIndex, highScore = 6, points;
    private bool gameRunning, gameDisabled;
    private Routine gameRoutine;

    public int Points => points;

    private BasketballGames Level => difficultyLevels[difficultyIndex];

    [Serializable]
    public class BasketballGames
    {
        public Text countdownLabel, scoringLabel;
        public ClipPlayer gameAnimation;
    }

    [Serializable]
    public class scoringArea
    {
        public BaseCollectionZone trigger;
        public int numberOfPoints = 1;
    }

    protected override void OnEnabled()
    {
        foreach (var area in scoringAreas)
        {
            // Set by key, so enabling a second time overwrites the entry where Add would throw.
            scoringDictionary[area.trigger] = area;
            area.trigger.OnItemEnterTrigger += Scored;
        }
        validBallArea.OnItemEnterTrigger += BallInZone;
        validBallArea.OnItemExitTrigger += BallNotInArea;
        TeleportManager.Instance.OnTeleport += HasTeleported;
    }

    protected override void OnDisabled()
    {
        foreach (var area in scoringAreas) area.trigger.OnItemEnterTrigger -= Scored;
        validBallArea.OnItemEnterTrigger -= BallInZone;
        validBallArea.OnItemExitTrigger -= BallNotInArea;
        TeleportManager.Instance?.OnTeleport -= HasTeleported;
        TimeManager.CancelInvoke(SpawnBall);
        ballsInArea.Clear(); // they come in anew
        if (gameRoutine is { IsRunning: true }) Cleanup(); // the guest has left in the middle of it
        gameRunning = false;
    }

    // ---- for brains ----

    public void BeginBasicGame(BrainEffectInstance effect) => Begin(effect, 0);
    /// <summary>
    /// One level up on each call, as far as the last: with three levels, 0 becomes 1, 1 becomes 2,
    /// and 2 stays 2.
    /// </summary>
    public void BeginAdvancedGame(BrainEffectInstance effect) => Begin(effect, Math.Min(difficultyIndex + 1, difficultyLevels.Count - 1));

    public void CancelGame(BrainEffectInstance effect)
    {
        // A stopped routine gets no further, so the tidying at the end of gameAsync is done here.
        // ShowResult is left out: a cancelled game sets no record.
        Stop(gameRoutine);
        Cleanup();
        gameRunning = false;
        Complete(effect);
    }

    public void DisableBasketball(BrainEffectInstance effect)
    {
        if (gameDisabled) Log.Error("Error! Basketball has already been disabled!", this);
        gameDisabled = true;
        // Walks over a copy, so that the list may change while its balls are destroyed.
        foreach (var ball in ballsInArea.ToArray())
            if (ball) Destroy(ball.SceneObject);
        Complete(effect);
    }

    public void EnableBasketball(BrainEffectInstance effect)
    {
        if (!gameDisabled) Log.Error("Basketball hasn't been disabled, but you're trying to re-enable it!", this);
        if (HasBasketball) SpawnBall();
        gameDisabled = false;
        Complete(effect);
    }

    private void Begin(BrainEffectInstance effect, int difficulty)
    {
        BeginGame(difficulty);
        Complete(effect);
    }

    // ---- a game ----

    private void BeginGame(int difficulty)
    {
        // A hoop always stands there, also for who only wants to throw.
        if (difficulty != difficultyIndex)
        {
            // Play works on the current Level, so the old hoop must go out before the index
            // changes and the new one come in after it.
            Play(basketOutAnimation);
            difficultyIndex = difficulty;
            Play(basketInAnimation);
        }
        points = 0;
        Report(WorldEvents.OPENED);
        Level.scoringLabel.Value = "0";
        // Otherwise an earlier round would run on and write its own time to the countdown label.
        Stop(gameRoutine);
        gameRoutine = Start(gameAsync()).WaitForGuest();
    }

    private IEnumerator gameAsync()
    {
        FindHost();
        gameRunning = false;
        // With three beats of counting after this, the clock starts 5 seconds after the routine
        // does; gameRunning stays false until then.
        yield return Wait.Seconds(UntilCountdown);

        for (int count = 3; count > 0; count--)
        {
            Level.countdownLabel.Value = count.ToString();
            PlaySound(countdownLowSound);
            yield return Wait.Seconds(Beat);
        }
        gameRunning = true;
        timeSinceLastScored = 0f;
        if (ballsInArea.Count == 0) SpawnBall();
        for (float remaining = gameTime; remaining > 0f; remaining -= Time.Delta)
        {
            WaitForScore();
            // Rounded up, so 24.3 seconds left show as 0:25 and 0.2 as 0:01, and 0:00 appears only
            // when time is up. The minute is fixed text, so gameTime must not go above 59.
            Level.countdownLabel.Value = $"0:{(int)MathF.Ceiling(remaining):D2}";
            yield return null;
        }
        Level.countdownLabel.Value = "0:00";
        PlaySound(endRoundBellSound);
        // Comes before Cleanup, so the result is reported ahead of CLOSED.
        ShowResult();
        gameRunning = false;
        yield return Wait.Seconds(Beat);

        Cleanup();
        yield return Wait.Seconds(Beat);

        // In the beat before this the routine still counts as running, and Scored brings no new
        // ball then, so a missing one is seen to here.
        SpawnBallIfMissing();
    }

    private void ShowResult()
    {
        // Compared before highScore is raised, and a tie is no record: against 6, 6 points report
        // DEACTIVATED and 7 report ACTIVATED.
        Report(points > highScore ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
        if (points <= highScore) return;

        highScore = points;
        UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Text>(highScoreLabelUniqueData).Value = highScore.ToString();
    }

    private void Cleanup()
    {
        Level.countdownLabel.Value = "0:00"; // also when it was broken off
        RemoveBalls();
        Report(WorldEvents.CLOSED);
    }

    private void Scored(PhysicsItem item, BaseCollectionZone zone)
    {
        // This branch is for a zone that has no entry in the dictionary. It scores nothing, but
        // the item still goes up in a poof below; an item of another kind in a known zone is left
        // alone.
        if (!scoringDictionary.TryGetValue(zone, out var area))
            Log.Error("Tried to score a basketball point with an object that was not a basketball! This should never happen.", this);
        else if (item.WorldItem.Data != basketballData) return;
        else
        {
            AudioManager.Instance.Play(pointScoredSound, item.Transform.Position);
            foreach (var confetti in confettiParticles)
                if (confetti.SceneObject.ActiveInHierarchy) confetti.Play();
            // Counts without a game too; BeginGame sets the sum back to 0.
            points += area.numberOfPoints;
            Level.scoringLabel.Value = points.ToString();
        }
        SpawnUtils.SpawnFromTemplate(selfDeletingPoofParticle, item.Transform.Position);
        timeSinceLastScored = 0f;
        Praise();
        Destroy(item.SceneObject);
        if (gameRoutine is { IsRunning: true }) return;

        // The ball just destroyed must not count as one that is still there.
        ballsInArea.Remove(item);
        SpawnBallIfMissing(); // for who only wants to throw
    }

    private void Play(AnimationClip clip)
    {
        Level.gameAnimation.Clip = clip;
        Level.gameAnimation.Play();
    }

    private void PlaySound(SoundClip sound) => AudioManager.Instance.Play(sound, Level.countdownLabel.Transform.Position);
    private void Report(string verb) => WorldEventsManager.Instance?.EventOccurredSingleItem(dataToPassEventsTo, verb);
}
