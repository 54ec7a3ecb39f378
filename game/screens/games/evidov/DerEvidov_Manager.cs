/*
 * Runs the skating game from menu to rink and back, as a chain of coroutines. LevelSelect_Async
 * reads the stick until a push up, then SetupLevel closes the curtain, spawns the chosen level and
 * subscribes to its events. Those events change the score until the level reports that it is
 * complete, and ReturnToMenu_Async then removes it and starts the menu loop again. The field
 * currentLevel serves both halves: it is the selected button in the menu and the index into
 * highScores on the rink.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A skating game: whoever takes all that lies on the rink is through, and points melt away meanwhile. Each rink keeps its best score.</summary>
public class DerEvidov_Manager : PropertyItem
{
    [Authored] private VirodidevContentController contentController;
    [Authored] private SceneObject menuUIRoot, gameUIRoot, skateRinkRoot;
    [Authored] private Text scoreText, highScoreText, menuHighScoreText, levelText;
    [Authored] private Camera skaterCamera;
    [Authored] private DerEvidov_Level[] levelPrefabs = [];

    // The menu: a row of buttons, copies of the first.
    [Authored] private Transform levelButtonsRoot;
    [Authored] private SpriteRenderer levelButtonTemplate;
    [Authored] private float levelButtonSelectScale = 1.2f, levelButtonOffset = 1f, tweenLevelsTime = 0.2f;

    /// <summary>How far the stick has to be pushed to count, and seconds after a push aside in which nothing does.</summary>
    [Authored] private float directionPushedThreshold = 0.8f, directionPushedCooldown = 0.3f;

    /// <summary>A hole in a curtain, which closes over the picture and opens again.</summary>
    [Authored] private SceneObject transitionRoot;
    [Authored] private Transform transitionMask;
    [Authored] private float transitionMaskMaxScale = 1.8f, transitionTime = 1f;

    [Authored] private SoundClip musicClip, changeSelectionClip, chooseLevelClip, finishLevelClip;

    private Transform[] levelButtons = [];
    private int currentLevel, currentScore;
    /// <summary>
    /// Minus infinity lets the first push count, whatever the time is.
    /// </summary>
    private float lastDirectionPushedTime = float.NegativeInfinity;
    private DerEvidov_Level activeLevel;

    /// <summary>The best score of each level.</summary>
    [SaveAndLoad] private int[] highScores = [];

    public VirodidevContentController ContentController => contentController;
    public Camera Camera => skaterCamera;

    // ---- life ----
    protected override void FlexibleAwake()
    {
        // RefreshScoreText indexes highScores by level, so the array must be as long as
        // levelPrefabs before anything is shown. Loading can replace it, which is why
        // DeserializationCompleted fits it again.
        FitHighScores();
        levelButtons = new Transform[levelPrefabs.Length];
        for (int i = 0; i < levelButtons.Length; i++)
        {
            var button = SpawnUtils.SpawnFromTemplate(levelButtonTemplate, parent: levelButtonsRoot);
            button.Transform.SetLocalPose(new Vector3(i * levelButtonOffset, 0f, 0f), Quaternion.Identity);
            button.GetBelow<Text>().Value = levelPrefabs[i].LevelName;
            levelButtons[i] = button.Transform;
        }
        levelButtonTemplate.SceneObject.SetActive(false);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        FitHighScores();
        RefreshScoreText();
    }

    /// <summary>A saved game may come from a day with more levels, or fewer.</summary>
    private void FitHighScores() => Array.Resize(ref highScores, levelPrefabs.Length);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowMenu(true);
        transitionRoot.SetActive(false);
        contentController.PlayAudio(musicClip, loop: true, 0);
        currentLevel = 0;
        levelButtonsRoot.LocalPosition = Vector3.Zero;
        // Matches the reset of currentLevel to 0: the first button is large, the others have their
        // plain size.
        for (int i = 0; i < levelButtons.Length; i++) levelButtons[i].LocalScale = Vector3.One * (i == 0 ? levelButtonSelectScale : 1f);
        RefreshScoreText();
        Start(LevelSelect_Async());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        CleanupActiveLevel();
    }

    private void ShowMenu(bool shown)
    {
        menuUIRoot.SetActive(shown);
        gameUIRoot.SetActive(!shown);
        skateRinkRoot.SetActive(!shown);
    }

    // ---- the menu ----
    private IEnumerator LevelSelect_Async()
    {
        while (true)
        {
            // Waiting a frame at the top also covers the continue below, so the loop cannot spin
            // within a single frame.
            yield return null;
            if (Time.Now < lastDirectionPushedTime + directionPushedCooldown) continue;

            var stick = ConsoleGame.Stick;
            // Up is tested before sideways, so a diagonal push of 0.8 and more both ways starts
            // the level instead of moving the row.
            if (stick.y > directionPushedThreshold) break;
            if (MathF.Abs(stick.x) > directionPushedThreshold) SelectLevel(currentLevel + (stick.x > 0f ? 1 : -1));
        }
        ConsoleGame.Buzz();
        contentController.PlayAudio(chooseLevelClip, loop: false, 1);
        SetupLevel(currentLevel);
    }

    private void SelectLevel(int level)
    {
        // Set before the early return, so a push against the end of the row starts the cooldown
        // too. At level 0 a push to the left asks for -1, is clamped to 0 and ends there without
        // sound or buzz.
        lastDirectionPushedTime = Time.Now;
        level = Math.Clamp(level, 0, levelPrefabs.Length - 1);
        if (level == currentLevel) return;

        currentLevel = level;
        contentController.PlayAudio(changeSelectionClip, loop: false, 2);
        ConsoleGame.Buzz(pulseRateMicroSec: 200f);
        Start(TweenLevels_Async());
    }

    private IEnumerator TweenLevels_Async()
    {
        yield return ConsoleGame.SlideRow(levelButtonsRoot, levelButtons, currentLevel, levelButtonOffset, levelButtonSelectScale, 1f, tweenLevelsTime);
        // The high score shown changes when the row has arrived, not when the push is made.
        RefreshScoreText();
    }

    // ---- on the rink ----
    public void SetupLevel(int level)
    {
        if (activeLevel == null) Start(SetupLevel_Async(level));
        else Log.Warning("Trying to start level while another level is active. This should not happen", this);
    }

    private IEnumerator SetupLevel_Async(int level)
    {
        // The curtain has to be closed before menu and rink change places, or the guest would see
        // the swap.
        yield return TransitionScreen_Async(toBlack: true);

        (currentScore, currentLevel) = (0, level);
        ShowMenu(false);
        activeLevel = SpawnUtils.SpawnFromTemplate(levelPrefabs[level], skateRinkRoot.Transform.Position, skateRinkRoot.Transform.Rotation, skateRinkRoot.Transform);
        // A skater without a manager switches itself off in its first frame, so this must follow
        // the spawn at once. It needs Skater, which the level sets in its OnCreated.
        activeLevel.Skater.SetManager(this);
        activeLevel.OnScoredPoints += ActiveLevel_OnScoredPoints;
        activeLevel.OnLevelComplete += ActiveLevel_OnLevelComplete;
        RefreshScoreText();
        levelText.Value = $"LEVEL {level}\n<size=10>{activeLevel.LevelName}";
        levelText.SceneObject.SetActive(true);
        yield return TransitionScreen_Async(toBlack: false);

        yield return Wait.Seconds(2f);
        levelText.SceneObject.SetActive(false);
    }

    private void ActiveLevel_OnScoredPoints(int numPoints)
    {
        // The loss each second cannot push the score below zero: 3 points less 5 leave 0.
        currentScore = Math.Max(0, currentScore + numPoints);
        // The best score follows the highest point within a run, not its end. From 50 a loss of 5
        // leaves 45, while the record stays at 50. StateChanged is called just when the record
        // rises.
        if (currentScore > highScores[currentLevel])
        {
            highScores[currentLevel] = currentScore;
            StateChanged();
        }
        RefreshScoreText();
    }

    private void ActiveLevel_OnLevelComplete(DerEvidov_Level level) => Start(ReturnToMenu_Async());

    private IEnumerator ReturnToMenu_Async()
    {
        contentController.PlayAudio(finishLevelClip, loop: false, 1);
        yield return TransitionScreen_Async(toBlack: true);

        CleanupActiveLevel();
        ShowMenu(true);
        yield return TransitionScreen_Async(toBlack: false);

        // The earlier loop ended when a level was chosen, so the menu needs a new one to react to
        // the stick.
        Start(LevelSelect_Async());
    }

    private void CleanupActiveLevel()
    {
        if (activeLevel) Destroy(activeLevel.SceneObject);
        // Cleared so that SetupLevel accepts the next level.
        activeLevel = null;
    }

    private IEnumerator TransitionScreen_Async(bool toBlack)
    {
        transitionRoot.SetActive(true);
        yield return Wait.Over(transitionTime, open =>
        {
            // The hole shrinks to nothing on the way to black and grows on the way back. With a
            // maximum of 1.8 it measures 0.9 halfway in both directions.
            transitionMask.LocalScale = Vector3.One * (transitionMaskMaxScale * (toBlack ? 1f - open : open));
        });
        // A closed curtain stays up until the opening call, which removes it at its end.
        transitionRoot.SetActive(toBlack);
    }

    private void RefreshScoreText()
    {
        scoreText.Value = $"SCORE: {currentScore}";
        highScoreText.Value = menuHighScoreText.Value = $"HIGHSCORE: {highScores[currentLevel]}";
    }
}
