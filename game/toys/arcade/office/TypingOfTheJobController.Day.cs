/*
 * Runs the working day: orders come in at intervals, and the clock decides when lunch, closing
 * time and the end of the boss fight come. Work drives both from OnFrame, and the orders report
 * back through Complete and LetEscape. Free then gives their place back to spawnPoints, which
 * holds only the places not in use. AdvanceClock goes on serving the boss fight, at a slower rate.
 */
using System.Collections;
using QuillfenVR;

// From eight to five, with an hour for lunch, in which orders count twice.
public partial class TypingOfTheJobController
{
    private const int Morning = 8, Noon = 12, AfterLunch = 1, Evening = 5, TooLate = 6;
    /// <summary>
    /// An hour is over once the clock passes 59, so it lasts 59 of its minutes. By default that is
    /// about 9.8 seconds, 14.75 at lunch and 98 in the boss fight.
    /// </summary>
    private const float LastMinute = 59f;

    // In seconds.
    [Authored] private float clockTimerDelay = 3f, enemySpawnTime = 1.5f, bannerTime = 1.2f;

    // Minutes of the clock for a second.
    [Authored] private float clockTickRate = 6f, clockLunchTickRate = 4f, clockBossTickRate = 0.6f;
    [Authored] private Text clockTime, lunchBanner;
    [Authored] private TotJEnemy[] enemyCache = [];

    /// <summary>Those where nobody comes in; there are no more orders.</summary>
    [Authored] private List<Transform> spawnPoints = [];
    [Authored] private string[] easyStrings = [], mediumStrings = [], hardStrings = [];
    [Authored] private Sprite sprite0, sprite1, basicEnemy, lunchEnemy;
    [Authored] private Color activeTargetColor;

    /// <summary>Metres a second to the right.</summary>
    [Authored] private float enemyMoveSpeed;

    /// <summary>An order so far to the left is gone.</summary>
    [Authored] private float offscreenFloat;
    [Authored] private Text[] scoreIndicators = [];
    [Authored] private Curve basicLeftToRightSine;
    [Authored] private SoundClip success, fail, submit, lunchSubmit, hourPing, taskComplete, lunchTimeSound, lunchOverSound;

    /// <summary>
    /// shownMinute is the minute on the display, while clockMinute keeps the fraction.
    /// </summary>
    private int currentEnemyValue, scoreIndicatorIndex, shownMinute;
    private float clockMinute, clockTick, spawnTick;

    public Sprite Sprite0 => sprite0;
    public Sprite Sprite1 => sprite1;
    public Sprite BasicEnemy => basicEnemy;
    public Sprite LunchEnemy => lunchEnemy;
    public Color ActiveTargetColor => activeTargetColor;
    public float EnemyMoveSpeed => enemyMoveSpeed;
    public float OffscreenFloat => offscreenFloat;
    public int ClockHour { get; private set; }

    private void BeginDay()
    {
        // Gives all places back to spawnPoints before a new day. An order that was never sent out
        // has no place and adds none.
        foreach (var enemy in enemyCache) Free(enemy);
        // ResetGame stops the routines before they can hide the points and clear the banner
        // themselves, so it is done here.
        foreach (var points in scoreIndicators) points.SceneObject.SetActive(false);
        lunchBanner.Value = "";
        (currentEnemyValue, clockTick, spawnTick) = (0, 0f, 0f);
        SetClock(Morning, 0f);
    }

    private void Work()
    {
        spawnTick += Time.Delta;
        if (spawnTick >= enemySpawnTime)
        {
            spawnTick = 0f;
            SpawnEnemy();
        }
        // Orders already come in during the delay, but the clock stands at eight until
        // clockTimerDelay is over.
        if (GameState == StoJGameState.Playing_Normal) AdvanceClock();
        else if ((clockTick += Time.Delta) >= clockTimerDelay) GameState = StoJGameState.Playing_Normal;
    }

    private void SpawnEnemy()
    {
        // With all orders on the screen this turn is skipped, and the next try comes after another
        // enemySpawnTime.
        if (Array.Find(enemyCache, static e => !e.EnemyInUse) is not { } enemy) return;

        string[] keys = SharedRandom.Range(0, 3) switch { 0 => easyStrings, 1 => mediumStrings, _ => hardStrings };
        // Free adds to the end of the list, so the last entry is the place that was freed last.
        // There must be at least as many places as orders in enemyCache, or the list could be
        // empty here and the index would throw.
        int place = SharedRandom.Range(0, spawnPoints.Count - 1); // not where the last one was, unless nothing else is free
        enemy.Initialize(this, MathUtils.Random(keys), spawnPoints[place], basicLeftToRightSine);
        spawnPoints.RemoveAt(place);
    }

    // ---- orders ----
    public void PlayProgress() => Say(success);

    public void Complete(TotJEnemy enemy, int points, bool isLunch)
    {
        Say(isLunch ? lunchSubmit : submit);
        // The bonus grows by one with each order done in a row and isn't doubled at lunch. A key
        // of four as the third in a row brings 4 + 2 = 6, or 8 + 2 = 10 if the order came in at
        // lunch.
        points += currentEnemyValue++;
        Score += points;
        Start(ShowPoints(points, enemy.Transform.Position));
        Free(enemy);
    }

    public void LetEscape(TotJEnemy enemy)
    {
        Say(fail);
        // An escape costs no points, only the bonus built up so far.
        currentEnemyValue = 0;
        Free(enemy);
    }

    private void Free(TotJEnemy enemy)
    {
        // Must come before ResetEnemy, which forgets the place. A second call finds none and so
        // can't add it twice.
        if (enemy.CurrentSpawnPoint is { } place) spawnPoints.Add(place);
        enemy.ResetEnemy();
    }

    private IEnumerator ShowPoints(int points, Vector3 place)
    {
        var shown = scoreIndicators[scoreIndicatorIndex];
        // The indicators take turns, so the points of several orders can be seen at once.
        scoreIndicatorIndex = (scoreIndicatorIndex + 1) % scoreIndicators.Length;
        shown.Value = $"{points}!!";
        shown.Transform.Position = place;
        shown.SceneObject.SetActive(true);
        yield return Wait.Seconds(1f);
        shown.SceneObject.SetActive(false);
    }

    // ---- clock ----
    private void SetClock(int hour, float minute)
    {
        (ClockHour, clockMinute, shownMinute) = (hour, minute, (int)minute);
        // A minute of 5.7 at eight shows as 8:05.
        clockTime.Value = $"{hour}:{shownMinute:00}";
    }

    private void AdvanceClock()
    {
        clockMinute += Time.Delta * (GameState == StoJGameState.BossFight ? clockBossTickRate : ClockHour == Noon ? clockLunchTickRate : clockTickRate);
        if (clockMinute <= LastMinute)
        {
            // The text is written only when the whole minute changes.
            if ((int)clockMinute != shownMinute) SetClock(ClockHour, clockMinute);
            return;
        }
        // What goes beyond 59 is carried over: 59.05 becomes 0.05 of the next hour. Twelve is
        // followed by one.
        SetClock(ClockHour == Noon ? AfterLunch : ClockHour + 1, clockMinute - LastMinute);
        Say(hourPing);
        if (ClockHour == Noon) Start(LunchUI("Lunch!\n<size=70%>Twice the points", lunchTimeSound));
        else if (ClockHour == AfterLunch) Start(LunchUI("Back to work", lunchOverSound));
        else if (ClockHour == Evening) EndDay();
        else if (ClockHour == TooLate) EndFight(hasWon: false);
    }

    private void EndDay()
    {
        // Drops the carried rest, so the boss fight starts at 5:00 sharp.
        SetClock(Evening, 0f);
        Say(taskComplete);
        music.Stop();
        // OnFrame no longer calls Work in this state, so no orders come in and the clock stands.
        // Those still on the screen can be typed or escape.
        GameState = StoJGameState.LastRemainingEnemies;
    }

    private IEnumerator LunchUI(string words, SoundClip sound)
    {
        Say(sound);
        lunchBanner.Value = words;
        yield return Wait.Seconds(bannerTime);
        lunchBanner.Value = "";
    }
}
