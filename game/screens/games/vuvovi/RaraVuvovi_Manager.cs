/*
 * Runs the fishing game from menu to rounds to game over and back to the menu. Menu_Async waits
 * for a push up and starts PlayGame_Async, which plays rounds without end; the net and the kill
 * zone report by events what has left the river. Losing the last life starts GameOver_Async beside
 * the game, and that calls CleanupGame to stop the rounds before it opens the menu again. The
 * lists of active fish and trash steer the spawning, so whatever leaves the river has to leave its
 * list too.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A fishing game: a net takes fish out of a river, and had better leave the rubbish.
/// Rounds follow each other until three pieces were caught.</summary>
public class RaraVuvovi_Manager : PropertyItem
{
    private const float PushedUp = 0.8f, BannerSeconds = 1.5f;

    [Authored] private VirodidevContentController contentController;
    [Authored] private SceneObject menuRoot, gameRoot;
    [Authored] private ClipPlayer menuPointAnimation;
    [Authored] private Text scoreText, highScoreText, menuHighScoreText, roundText, loadingText;
    [Authored] private ClipPlayer transitionAnimation;
    [Authored] private AnimationClip transitionInClip, transitionOutClip;

    // The river. Its things appear on a line, around the middle of it.
    [Authored] private RaraVuvovi_Net net;
    [Authored] private RaraVuvovi_KillZone killZone;
    [Authored] private RaraVuvovi_Fish fishPrefab;
    [Authored] private RaraVuvovi_Trash[] trashPrefabs = [];
    [Authored] private Transform spawnRoot;
    /// <summary>
    /// The whole width: at 5, things appear from 2.5 left to 2.5 right of the middle.
    /// </summary>
    [Authored] private float spawnRange = 5f;

    /// <summary>How many fish there should be, over each second.</summary>
    [Authored] private Curve[] fishSpawnCurves = [];

    /// <summary>How much rubbish there should be, over each round. The last ones are for all rounds that have none of their own.</summary>
    [Authored] private Curve[] trashSpawnCurves = [];
    /// <summary>
    /// Has to lie between 1 and the number of trash curves, since late rounds draw an index from
    /// that many at the end.
    /// </summary>
    [Authored] private int numHardRoundsToShuffle = 3;

    [Authored] private Transform[] lifeSprites = [];
    [Authored] private int numStartingLives = 3;
    [Authored] private string firstRoundText = "Catch those fish!";
    [Authored] private string[] roundTextLines = [], loadingQuips = [];
    [Authored] private SoundClip musicClip, startClip, nextRoundClip, caughtFishClip, caughtTrashClip, gameOverClip;

    private readonly List<RaraVuvovi_Fish> activeFish = [];
    private readonly List<RaraVuvovi_Trash> activeTrash = [];
    /// <summary>
    /// The quip starts at -1, which is no index, so the first draw may give any of them.
    /// </summary>
    private int currentScore, numLivesRemaining, lastRoundTextLine, lastLoadingQuipNum = -1;
    /// <summary>
    /// Parent of all that is spawned, and of the ripples left behind, so destroying it empties the
    /// river at once.
    /// </summary>
    private SceneObject riverItemsRoot;
    private Routine gameRoutine;

    [SaveAndLoad] private int highScore;

    /// <summary>The river flows on while one reads it.</summary>
    private bool IsOver => numLivesRemaining == 0;

    // ---- life ----
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // The loaded high score has to reach the texts.
        RefreshScoreText();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        net.OnCaughtFish += Net_OnCaughtFish;
        net.OnCaughtTrash += Net_OnCaughtTrash;
        killZone.OnKillFish += KillZone_OnKillFish;
        killZone.OnKillTrash += KillZone_OnKillTrash;
        // A game cut short by disabling can leave either text showing.
        loadingText.SceneObject.SetActive(false);
        roundText.SceneObject.SetActive(false);
        RefreshScoreText();
        contentController.PlayAudio(musicClip, loop: true, 0);
        Start(Menu_Async());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        net.OnCaughtFish -= Net_OnCaughtFish;
        net.OnCaughtTrash -= Net_OnCaughtTrash;
        killZone.OnKillFish -= KillZone_OnKillFish;
        killZone.OnKillTrash -= KillZone_OnKillTrash;
        CleanupGame();
    }

    private IEnumerator Menu_Async()
    {
        menuRoot.SetActive(true);
        gameRoot.SetActive(false);
        menuPointAnimation.Play();
        yield return Transition_Async(transitionIn: true);

        while (ConsoleGame.Stick.y <= PushedUp) yield return null;

        contentController.PlayAudio(startClip, loop: false, 1);
        ConsoleGame.Buzz();
        // Kept so that CleanupGame can stop the rounds, which do not end by themselves.
        gameRoutine = Start(PlayGame_Async()).WaitForGuest();
    }

    private IEnumerator Transition_Async(bool transitionIn) => transitionAnimation.PlayThrough(transitionIn ? transitionInClip : transitionOutClip);

    // ---- a game ----
    private IEnumerator PlayGame_Async()
    {
        yield return Transition_Async(transitionIn: false);
        yield return ShowLoading_Async();

        (currentScore, numLivesRemaining) = (0, numStartingLives);
        RefreshScoreText();
        RefreshLifeSprites();
        riverItemsRoot = new SceneObject("RiverItemsRoot", spawnRoot);
        menuRoot.SetActive(false);
        gameRoot.SetActive(true);
        net.Transform.Parent.SceneObject.SetActive(true);
        // The net may have been left aside and turned by the game before.
        net.Transform.LocalPosition = Vector3.Zero;
        net.Transform.Rotation = Quaternion.Identity;
        yield return Transition_Async(transitionIn: true);

        // Only stopping gameRoutine gets out of this loop.
        for (int round = 0; ; round++) yield return PlayRound_Async(round);
    }

    /// <summary>There is nothing to load, but a lot to learn.</summary>
    private IEnumerator ShowLoading_Async()
    {
        loadingText.SceneObject.SetActive(true);
        // Drawn once, so the tip stays the same while the dots go from none to three, a second
        // each.
        lastLoadingQuipNum = DrawOther(loadingQuips, lastLoadingQuipNum);
        for (int dots = 0; dots < 4; dots++)
        {
            loadingText.Value = $"LOADING{new string('.', dots)}\n<size=6.5>FISHING TIP: {loadingQuips[lastLoadingQuipNum].ToUpperInvariant()}";
            yield return Wait.Seconds(1f);
        }
        loadingText.SceneObject.SetActive(false);
    }

    private IEnumerator PlayRound_Async(int roundNum)
    {
        var fishCurve = MathUtils.Random(fishSpawnCurves);
        // Early rounds have their own curve. With five curves and three to shuffle, rounds 0 to 4
        // use theirs, and from round 5 on index 2, 3 or 4 is drawn.
        var trashCurve = trashSpawnCurves[
            roundNum < trashSpawnCurves.Length ? roundNum : SharedRandom.Range(trashSpawnCurves.Length - numHardRoundsToShuffle, trashSpawnCurves.Length)
        ];
        if (roundNum > 0) lastRoundTextLine = DrawOther(roundTextLines, lastRoundTextLine);
        string title = roundNum == 0 ? firstRoundText : roundTextLines[lastRoundTextLine];
        roundText.Value = $"ROUND {roundNum + 1}\n<size=7>{title.ToUpperInvariant()}";
        roundText.SceneObject.SetActive(true);
        ConsoleGame.Buzz();
        contentController.PlayAudio(nextRoundClip, loop: false, 1);
        yield return Wait.Seconds(BannerSeconds);

        // Trash from the round before can still be caught during the banner. If that took the last
        // life, the text now reads GAME OVER and has to stay.
        roundText.SceneObject.SetActive(IsOver); // which it says itself by now
        // The last key of the trash curve sets how long the round spawns.
        for (float timer = 0f; timer < trashCurve.Keys[^1].time;)
        {
            timer += Time.Delta;
            // The fish curve repeats every second, while the trash curve runs once through the
            // round. Each adds at most one thing a frame: a value of 2.5 brings a third fish, but
            // no fourth.
            if (fishCurve.Evaluate(timer % 1f) > activeFish.Count) SpawnFish();
            if (trashCurve.Evaluate(timer) > activeTrash.Count) SpawnTrash();
            yield return null;
        }
        while (activeFish.Count > 0 || IsOver) yield return null;
    }

    /// <summary>
    /// Runs apart from gameRoutine, so CleanupGame can stop the rounds without cutting this off
    /// before the menu starts. PlayRound_Async meanwhile waits on IsOver, so no new round begins.
    /// </summary>
    private IEnumerator GameOver_Async()
    {
        contentController.PlayAudio(gameOverClip, loop: false, 1);
        roundText.Value = "GAME OVER";
        roundText.SceneObject.SetActive(true);
        // With its parent switched off, the net catches nothing more, and the lives stay at zero.
        net.Transform.Parent.SceneObject.SetActive(false);
        ConsoleGame.Buzz(3f);
        yield return Wait.Seconds(3f);
        yield return Transition_Async(transitionIn: false);

        roundText.SceneObject.SetActive(false);
        CleanupGame();
        Start(Menu_Async());
    }

    /// <summary>
    /// Also called when the component is disabled in the middle of a game. The lists are cleared
    /// along with the things, or the next game would count fish that are gone and spawn too few.
    /// </summary>
    private void CleanupGame()
    {
        Stop(gameRoutine);
        Destroy(riverItemsRoot);
        activeFish.Clear();
        activeTrash.Clear();
    }

    /// <summary>Any line but the last one, if there are others.</summary>
    private static int DrawOther(string[] lines, int last)
    {
        // Needs at least one line, as the callers use the result as an index. A single line is
        // repeated, since drawing again would never end.
        int drawn = SharedRandom.Range(0, lines.Length);
        while (drawn == last && lines.Length > 1) drawn = SharedRandom.Range(0, lines.Length);
        return drawn;
    }

    // ---- what swims ----
    private void SpawnFish() => activeFish.Add(Spawn(fishPrefab));
    private void SpawnTrash() => activeTrash.Add(Spawn(MathUtils.Random(trashPrefabs)));

    private T Spawn<T>(T prefab) where T : Component =>
        SpawnUtils.SpawnFromTemplate(prefab, GetSafeSpawnPos(), prefab.Transform.Rotation, riverItemsRoot.Transform);

    /// <summary>Where nothing else swims, if such a place is soon found.</summary>
    private Vector3 GetSafeSpawnPos()
    {
        // Bounds the search in a crowded river: after the last draw its place is used even if
        // something is there.
        const int mostDraws = 21;
        var room = new Vector2(1f, 5f);
        Vector3 place = default;
        for (int i = 0; i < mostDraws; i++)
        {
            place = spawnRoot.ToWorldPoint(new Vector3(SharedRandom.Range(-spawnRange / 2f, spawnRange / 2f), 0f, 0f));
            if (World.Current.Physics2D.OverlapBox((Vector2)place, room) == null) break;
        }
        return place;
    }

    private void Net_OnCaughtFish(RaraVuvovi_Fish fish)
    {
        currentScore += fish.Points;
        ConsoleGame.Buzz();
        contentController.PlayAudio(caughtFishClip, loop: false, 1);
        // Only a higher score counts as a change to be saved; an equal one does not.
        if (currentScore > highScore)
        {
            highScore = currentScore;
            StateChanged();
        }
        RefreshScoreText();
        activeFish.Remove(fish);
    }

    private void Net_OnCaughtTrash(RaraVuvovi_Trash trash)
    {
        numLivesRemaining--;
        RefreshLifeSprites();
        activeTrash.Remove(trash);
        // The last life skips the usual buzz and sound, because GameOver_Async has its own.
        if (numLivesRemaining == 0)
        {
            Start(GameOver_Async());
            return;
        }
        ConsoleGame.Buzz();
        contentController.PlayAudio(caughtTrashClip, loop: false, 2);
    }

    /// <summary>
    /// No points and no lost life for what drifts out; the list only makes room for the next one.
    /// </summary>
    private void KillZone_OnKillFish(RaraVuvovi_Fish fish) => activeFish.Remove(fish);
    private void KillZone_OnKillTrash(RaraVuvovi_Trash trash) => activeTrash.Remove(trash);

    private void RefreshScoreText()
    {
        scoreText.Value = $"SCORE: {currentScore}";
        highScoreText.Value = menuHighScoreText.Value = $"HIGHSCORE: {highScore}";
    }

    private void RefreshLifeSprites()
    {
        // With two lives left, sprites 0 and 1 show and the rest are hidden.
        for (int i = 0; i < lifeSprites.Length; i++) lifeSprites[i].SceneObject.SetActive(i < numLivesRemaining);
    }
}
