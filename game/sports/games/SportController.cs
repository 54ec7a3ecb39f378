using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A ball sport against the clock, with a host. Derive to say what happens to the balls, and what scores.</summary>
/// <remarks>Its object, with all that stands about for it, is only there while somebody plays.</remarks>
public abstract partial class SportController : Component
{
    private const int LastSeconds = 3;
    private const float SilenceAtEnd = 0.5f; // seconds

    // Set in the template.
    [Authored] protected SportsStationController manager;
    [Authored] private int timeLimit = 30; // seconds
    [Authored] private ClipPlayer animationController;
    [Authored] private AnimationClip gamePrepAnimation, gameCleanUpAnimation;
    [Authored] private string FriendlyName = "";
    [Authored] private SceneObjectTemplateSpawner scoreboardSpawner;

    /// <summary>None for that of the board.</summary>
    [Authored] private MusicSource musicSource;
    [Authored] private Transform sportSoundLocation;
    [Authored] private SoundClip countdownBeep, pointScoredSound, countdownLowSound;
    [Authored] private float chanceToPlayEncouragement = 0.2f;
    [Authored] private ParticleSystem[] scoringParticles = [];
    [Authored] private Sprite sportIcon;
    [Authored] private GoalData goalOnPlay, goalOnBeat;

    /// <summary>The sport's ball. It lies about once the sport has been played.</summary>
    [Authored] protected SceneObject unlockedBall;
    [Authored] private int initialHighScore = 5;

    private WaterPoolSportScoreboard scoreboard;
    private int score, highScore, remainingTime;
    private bool gameRunning;
    private Routine gameRoutine;

    public event Action<int> OnPlayerScored = delegate { };

    /// <summary>With whether the best score so far has been beaten.</summary>
    public event Action<bool> OnGameComplete = delegate { };
    public event Action OnGameCancelled = delegate { };
    public event Action OnGameAboutToStart = delegate { };
    public event Action OnGameStarted = delegate { };
    public event Action<SportController, int> OnHighScoreChanged = delegate { };

    public int Score => score;
    public int HighScore => highScore;
    public int InitialHighScore => initialHighScore;
    public bool GameRunning => gameRunning;
    public int RemainingTime => remainingTime;
    public Sprite SportIcon => sportIcon;
    public GoalData GoalOnPlay => goalOnPlay;
    public GoalData GoalOnBeat => goalOnBeat;
    public MusicSource MusicSource => musicSource;

    /// <summary>Seconds until all has been put away again.</summary>
    protected float CleanUpSeconds => gameCleanUpAnimation.Length;
    protected Bot Opponent => manager.SportsBot;

    [Serializable]
    public class ScoringArea
    {
        public BaseCollectionZone trigger;
        public int numberOfPoints = 1;
    }

    protected override void OnCreated()
    {
        highScore = Math.Max(highScore, initialHighScore);
        scoreboard = scoreboardSpawner.SpawnObject().Get<WaterPoolSportScoreboard>();
        scoreboard.sportNameText.Value = FriendlyName;
        if (!musicSource) musicSource = scoreboard.musicSource;
        animationController.Clip = gamePrepAnimation;
        animationController.SetToNormalizedTimeAndSample(0f);
    }

    public void DoSceneLoadChecks()
    {
        bool isReplaced = BallToHold is not null && Rig is { IsUsingHandTracking: true }; // also on later visits
        if (isReplaced && BallToHold)
        {
            BallToHold.SetActive(false);
            Destroy(BallToHold);
        }
        if (unlockedBall != null && (isReplaced || goalOnPlay != null)) unlockedBall.SetActive(isReplaced || GoalManager.Instance.IsGoalCompleted(goalOnPlay));
    }

    // ---- what each sport does of its own ----

    /// <summary>Lies about from the first day, for guests who can hold one; for bare hands it makes way to the sport's own.</summary>
    protected virtual SceneObject BallToHold => null;

    /// <summary>Called while the board counts down.</summary>
    protected virtual void Prepare() => manager.MoveBotOutOfWay();
    protected abstract void Begin();

    /// <summary>However it ends, but when the guest has gone: the place has fallen asleep then.</summary>
    protected abstract void CleanUp(bool isCancelled);

    // ---- a game ----

    public void StartGame(BotActionData startingVO)
    {
        TimeManager.CancelInvoke(DeactivateSelf); // the last game's end
        SceneObject.SetActive(true);
        Stop(gameRoutine);
        gameRoutine = Start(GameRoutine(startingVO)).WaitForGuest();
        Opponent.WorldItem.Report(WorldEvents.ACTIVATED);
        if (goalOnPlay != null) GoalManager.Instance.CompleteGoal(goalOnPlay);
    }

    private IEnumerator GameRoutine(BotActionData startingVO)
    {
        try
        {
            if (startingVO != null)
            {
                Opponent.PlayBotAction(null, startingVO);
                yield return Wait.Seconds(startingVO.VoClip.Length);
            }
        }
        finally
        {
            if (Opponent) Opponent.ClearInventory(null); // the station has what he was given, also for who quits now
        }
        score = 0;
        scoreboard.scoreText.Value = "0";
        highScore = Math.Max(highScore, initialHighScore);
        scoreboard.highScoreText.Value = Written(highScore);
        scoreboard.timeText.Value = $"0:{timeLimit:00}";
        Play(gamePrepAnimation);
        yield return Wait.Seconds(gamePrepAnimation.Length);

        Prepare();
        OnGameAboutToStart();
        yield return Wait.Seconds(1f);

        for (int light = 0; light < WaterPoolSportScoreboard.Lights; light++)
        {
            scoreboard.CountDown(light);
            PlaySound(countdownBeep, 1f, 1f);
            yield return Wait.Seconds(1f);
        }
        scoreboard.ShowReady();
        PlaySound(countdownBeep, 1f, 1.5f);
        gameRunning = true;
        manager.PlayMusicFromSpeakers(this);
        Begin();
        OnGameStarted();
        for (remainingTime = timeLimit + 1; remainingTime >= 1;)
        {
            remainingTime--;
            scoreboard.timeText.Value = $"{remainingTime / 60}:{remainingTime % 60:00}";
            if (remainingTime <= LastSeconds) PlaySound(countdownLowSound, 1.5f, 1f);
            yield return Wait.Seconds(1f);
        }
        GameComplete();
    }

    public void GameComplete()
    {
        bool isBest = score > highScore;
        if (isBest && highScore == initialHighScore && goalOnBeat != null) GoalManager.Instance.CompleteGoal(goalOnBeat);
        if (IsActive) CleanUp(isCancelled: false);
        OnGameComplete(isBest);
        SetHighScore(Math.Max(score, highScore));
        EndGame();
    }

    public void EndGame()
    {
        PutAway();
        Opponent.WorldItem.Report(WorldEvents.DEACTIVATED);
        AnalyticsManager.CustomEvent("Played_Sport", ["Item_Name", "Score"], [Name, Written(score)]);
    }

    public void CancelGame()
    {
        PutAway();
        if (Opponent) Opponent.WorldItem.Report(WorldEvents.CLOSED);
        if (IsActive) CleanUp(isCancelled: true);
        OnGameCancelled();
    }

    /// <summary>Whoever bats has the host, the ball's whole way and the board before their eyes.</summary>
    protected void KeepInView() => DesktopPlayer.KeepInView(sportSoundLocation);

    private void PutAway()
    {
        DesktopPlayer.KeepInView(null);
        Play(gameCleanUpAnimation);
        Stop(gameRoutine);
        gameRunning = false;
        TimeManager.CancelInvoke(DeactivateSelf);
        TimeManager.Invoke(DeactivateSelf, CleanUpSeconds);
    }

    public void DeactivateSelf() => SceneObject.SetActive(false);

    // ---- points ----

    public void AddScore(int increment) => SetScore(score + increment);

    public void SetScore(int value)
    {
        score = value;
        OnPlayerScored(value);
        scoreboard.scoreText.Value = Written(value);
        foreach (var particles in scoringParticles) particles.Play();
        if (SharedRandom.Value < chanceToPlayEncouragement) PlayEncouragement();
        AudioManager.Instance.Play(pointScoredSound, sportSoundLocation);
    }

    public void SetHighScore(int value)
    {
        highScore = value;
        if (scoreboard) scoreboard.highScoreText.Value = Written(value);
        OnHighScoreChanged(this, value);
    }

    public void PlayEncouragement()
    {
        var line = manager.GetRandomEncourageVO(this);
        if (line.VoClip.Length + SilenceAtEnd < remainingTime && !Opponent.VoiceController.VoiceAudioSourcHelper.IsPlaying) Opponent.PlayBotAction(null, line);
    }

    private static string Written(int number) => number.ToString(CultureInfo.InvariantCulture);

    private void Play(AnimationClip clip)
    {
        animationController.Clip = clip;
        animationController.Play();
    }

    private void PlaySound(SoundClip clip, float volume, float pitch) => AudioManager.Instance.Play(clip, sportSoundLocation.Position, volume, pitch);
}
