/*
 * Keeps a timed round that a brain starts, feeds with orders and scores. The brain's methods
 * change the board or the score and report their effect as complete before they return. A round
 * ends when the clock runs out, when the brain stops it, or when the component is disabled. The
 * routine's field doubles as the sign that a round is on, so it has to be emptied at each of these
 * ends.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Clock, score and order board of a game in which a host wants snow cones.</summary>
public class BrainControlledModule_SnowCones : BrainControlledModule
{
    private const float MusicFade = 1f;

    // Set in the template.
    [Authored] private float timerDuration;
    [Authored] private Text timerText, scoreText;
    [Authored] private int scoreToWin;
    [Authored] private GoalData highScoreGoal;
    [Authored] private MusicSongCollectionData music;
    [Authored] private UniqueObjectData musicPlayerUniqueObjectData;
    [Authored] private SoundClip winClip, loseClip;
    [Authored] private WorldItemData myWorldItemData;
    [Authored] private SceneObject iconDisplay;

    /// <summary>Pictures of the syrups, for the first snowball and for the second.</summary>
    [Authored] private SnowConeItemAndSpriteData[] snowConeItemAndSpriteDataListA = [], snowConeItemAndSpriteDataListB = [];
    [Authored] private Text displayRequestText;
    [Authored] private SpriteRenderer singleSnowConeSprite, doubleSnowConeSprite;

    private int currentScore;
    private Routine gameTimerCoroutine;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        UpdateScore(0);
        ShowTime(0f);
        DisplaySnowCone(null, null);
    }

    /// <summary>Whoever leaves in the middle has given up.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        // No round is on, so there is no music to turn back and no end to report.
        if (gameTimerCoroutine is null) return;

        // Emptied first, so that the same round cannot be reported as ended twice. No losing sound
        // is played on this way out, and the board is wiped by the next OnEnabled.
        gameTimerCoroutine = null;
        MusicManager.Instance?.ReturnToDefaultMusic(MusicFade, MusicFade);
        if (WorldEventsManager.Instance) ReportEnd(); // the host goes on listening
    }

    // ---- for brains ----
    public void StartGame(BrainEffectInstance effect)
    {
        // An older clock left running would end the new round too early.
        Stop(gameTimerCoroutine);
        gameTimerCoroutine = Start(GameTimer()).WaitForGuest();
        MusicManager.Instance.Play(music, musicPlayerUniqueObjectData, 0f, 0f, crossfade: false, startDelay: 0f, songNumber: -1);
        UpdateScore(0);
        DisplaySnowCone(null, null);
        Complete(effect);
    }

    public void StopGame(BrainEffectInstance effect)
    {
        EndGame();
        Complete(effect);
    }

    public void SuccessfulSnowCone(BrainEffectInstance effect)
    {
        DisplaySnowCone(null, null);
        UpdateScore(currentScore + 1);
        // Reaching the score does not end the round: the clock runs on, and each further cone
        // plays the sound again.
        if (currentScore >= scoreToWin)
        {
            AudioManager.Instance.Play(winClip, Transform);
            if (highScoreGoal != null) GoalManager.Instance.CompleteGoal(highScoreGoal);
        }
        Complete(effect);
    }

    public void DisplaySnowConeSingle(BrainEffectInstance effect, WorldItemData a)
    {
        DisplaySnowCone(a, null);
        Complete(effect);
    }

    public void DisplaySnowConeDouble(BrainEffectInstance effect, WorldItemData a, WorldItemData b)
    {
        DisplaySnowCone(a, b);
        Complete(effect);
    }

    // ---- the game ----
    private IEnumerator GameTimer()
    {
        // Counts down in seconds of game time. The last fraction of a second already reads 0:00,
        // as ShowTime cuts off decimals.
        for (float timer = timerDuration; timer > 0f; timer -= Time.Delta)
        {
            ShowTime(timer);
            yield return null;
        }
        // This stops the very routine that it is called from, so nothing may follow it here.
        EndGame();
    }

    private void EndGame()
    {
        Stop(gameTimerCoroutine);
        // Left filled, it would make OnDisabled report a second end later.
        gameTimerCoroutine = null;
        DisplaySnowCone(null, null);
        MusicManager.Instance.ReturnToDefaultMusic(MusicFade, MusicFade);
        ReportEnd();
        // Only a loss sounds here, for a win has sounded when the score was reached. The score
        // itself stays on the board until the next start or enabling.
        if (currentScore < scoreToWin) AudioManager.Instance.Play(loseClip, Transform);
    }

    private void ReportEnd() => WorldEventsManager.Instance.EventOccurredSingleItem(myWorldItemData, WorldEvents.ENDED);

    // ---- the board ----
    private void ShowTime(float seconds) => timerText.Value = $"{(int)seconds / 60}:{(int)seconds % 60:D2}";

    private void UpdateScore(int score)
    {
        currentScore = score;
        scoreText.Value = $"{score}";
    }

    private void DisplaySnowCone(WorldItemData a, WorldItemData b)
    {
        // The first syrup decides whether the display is seen at all, so a second one makes sense
        // only together with a first.
        iconDisplay.SetActive(a != null);
        Show(singleSnowConeSprite, a, snowConeItemAndSpriteDataListA);
        Show(doubleSnowConeSprite, b, snowConeItemAndSpriteDataListB);
        // Two syrups are joined as "A & B", one stands alone, and none leaves the text empty.
        displayRequestText.Value = string.Join(" & ", new[] { a, b }.Where(static syrup => syrup != null).Select(static syrup => syrup.ItemFullName));
    }

    private static void Show(SpriteRenderer icon, WorldItemData syrup, SnowConeItemAndSpriteData[] sprites)
    {
        // A syrup missing from the list gives no picture, and the icon is then switched off; its
        // name still appears in the text.
        icon.Sprite = syrup == null ? null : Array.Find(sprites, s => s.WorldItemData == syrup)?.Sprite;
        icon.Enabled = icon.Sprite != null;
    }
}

/// <summary>What a syrup looks like on the order board.</summary>
public class SnowConeItemAndSpriteData
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private Sprite sprite;

    public WorldItemData WorldItemData => worldItemData;
    public Sprite Sprite => sprite;
}
