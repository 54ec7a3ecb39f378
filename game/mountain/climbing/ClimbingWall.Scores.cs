/*
 * Turns the state of a climb into signs, sounds and music. RefreshUI writes the height and the
 * next target in wall units, UpdateMonitorKey shows what KeyRockData asks for, and PlaySuccess
 * picks a clip by comparing a grab's height with that of the grab before. On the way up Climb
 * calls CompleteOnce, SetPersonalBest and RefreshUI in that order, so a goal completed by a move
 * already counts for the clip and the labels of the same move. shownHeight and isPlayingWallMusic
 * keep repeated calls from doing the work again.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;

// What the climber sees and hears of it.
public partial class ClimbingWall
{
    private const float WallUnits = 5f; // to the metre: it sounds like more

    [Authored] private GoalData memory1Goal, memory2Goal;

    /// <summary>Tells how high they are.</summary>
    [Authored] private ClimbingWallDifficultyData difficultyData;
    [Authored] private string memory1Label = "FIRST MEMORY", memory2Label = "FINAL MEMORY", postMemoryLabel = "PERSONAL BEST";
    [Authored] private Text[] highscoreHeaderLabel = [], highscoreText = [], heightText = [];

    // What the next rock has to share.
    [Authored] private SpriteRenderer topHintColorRenderer, topHintShapeRenderer;
    [Authored] private SpriteRenderer[] sideHintShapeRenderers = [];
    [Authored] private Sprite[] hintShapeSprites = [], hintColorSprites = [];
    [Authored] private Color[] hintColors = [];
    [Authored] private Text[] hintTexts = [];

    [Authored] private ParticleSystem difficultyChangeParticleEffect, difficultyChangeParticleEffect_LowPerf;

    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private SoundClip errorGrabClip, checkpointReachedClip, failedClip, onLowerLockedClip;

    /// <summary>A ladder: higher rocks sound higher.</summary>
    [Authored] private SoundClip[] successGrabClips = [];
    [Authored] private SoundClip[] onSegmentLoadedClips = [];
    [Authored] private MusicSongCollectionData climbingMusicCollection;
    [Authored] private MusicSource climbingMusicSource;

    /// <summary>Seconds without a hand on the wall.</summary>
    [Authored] private float unfocusedTimeToStopMusic = 3f;

    private int lastSuccessClipPlayed, shownHeight = -1;
    private float currentSegmentDistance;
    private bool isPlayingWallMusic;

    /// <summary>From a saved game.</summary>
    public void InitPersonalBest(float best)
    {
        // Raises no OnPersonalBestChanged, so loading a value doesn't announce it as a new one.
        HighestDistanceEverReached = best;
        RefreshUI();
    }

    /// <summary>
    /// At least two checkpoints are needed, since Climb compares each new height of the session
    /// with both.
    /// </summary>
    private float Goal1Dist => difficultyData.Checkpoints[0];
    private float Goal2Dist => difficultyData.Checkpoints[1];

    /// <summary>
    /// Rounds down, so a unit shows only once it is fully climbed: 2.39 m make 11.95 and show as
    /// 11.
    /// </summary>
    private static int ConvertDistanceToWallSpace(float distance) => (int)MathF.Floor(distance * WallUnits);
    private static bool IsComplete(GoalData goal) => GoalManager.Instance.IsGoalCompleted(goal);

    private void CompleteOnce(GoalData goal)
    {
        if (IsComplete(goal)) return;

        OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, highscoreText[0].Transform.Position);
        GoalManager.Instance.CompleteGoal(goal);
    }

    private void SetPersonalBest()
    {
        HighestDistanceEverReached = HighestDistanceThisSession;
        // Raised for every further bit of height, while the lines below the flag run once a game,
        // at its first record. The flag is set even if the clip stays silent because memory2Goal
        // is still open.
        OnPersonalBestChanged?.Invoke(this, HighestDistanceEverReached);
        if (wasNewHighScoreSetThisGame) return;

        wasNewHighScoreSetThisGame = true;
        myWorldItem.Report(WorldEvents.USED);
        if (IsComplete(memory2Goal)) AudioManager.Instance.Play(checkpointReachedClip, audioSourceHelper.Transform.Position);
    }

    private void RefreshUI()
    {
        int height = ConvertDistanceToWallSpace(CurrentDistance);
        // At 0 everything is written again, because a reset or a loaded record can change label
        // and value while the height stays the same.
        if (height == shownHeight && height != 0) return; // the rest changes on the way up only

        shownHeight = height;
        var (label, value) = !IsComplete(memory1Goal)
            ? (memory1Label, Goal1Dist)
            : !IsComplete(memory2Goal)
            ? (memory2Label, Goal2Dist)
            : (postMemoryLabel, HighestDistanceEverReached);
        foreach (var text in highscoreHeaderLabel) text.Value = label;
        Write(highscoreText, ConvertDistanceToWallSpace(value));
        Write(heightText, height);
    }

    private static void Write(Text[] texts, int number)
    {
        string words = number.ToString(CultureInfo.InvariantCulture);
        foreach (var text in texts) text.Value = words;
    }

    private void UpdateMonitorKey()
    {
        bool isKnown = KeyRockData is not null;
        topHintColorRenderer.Enabled = topHintShapeRenderer.Enabled = isKnown;
        foreach (var side in sideHintShapeRenderers) side.Enabled = isKnown;
        if (!isKnown) return;

        // The indices come from the rock's data, so hintColors and hintColorSprites must both
        // cover every colour, and hintShapeSprites every shape, in the same order as the rocks
        // use.
        var (shape, color) = (hintShapeSprites[KeyRockData.ShapeIndex], hintColors[KeyRockData.ColorIndex]);
        topHintColorRenderer.Sprite = hintColorSprites[KeyRockData.ColorIndex];
        topHintShapeRenderer.Sprite = shape;
        foreach (var side in sideHintShapeRenderers) (side.Sprite, side.Color) = (shape, color);
        foreach (var text in hintTexts) text.Color = color;
    }

    private void PlaySuccess(float height)
    {
        // One clip further for a higher plank, one back for a lower one, the same clip for the
        // same plank: from clip 2, a grab at 1.5 m after one at 1.2 m plays clip 3. The remainder
        // and Abs keep the index inside the array, also when a step down from 0 gives -1.
        if (currentSegmentDistance != height)
            lastSuccessClipPlayed = Math.Abs((lastSuccessClipPlayed + (currentSegmentDistance < height ? 1 : -1)) % successGrabClips.Length);
        currentSegmentDistance = height;
        audioSourceHelper.Play(successGrabClips[lastSuccessClipPlayed]);
    }

    private void PlayMusic()
    {
        if (isPlayingWallMusic) return;

        isPlayingWallMusic = true;
        MusicManager.Instance.Play(climbingMusicCollection, climbingMusicSource, 0.5f, 0.5f, crossfade: true, 0f, MusicManager.NextSong);
    }

    private void EndMusic()
    {
        if (!isPlayingWallMusic) return;

        isPlayingWallMusic = false;
        // Music that something else has started in the meantime is left alone.
        if (MusicManager.Instance && MusicManager.Instance.CurrentSongCollection == climbingMusicCollection) MusicManager.Instance.ReturnToDefaultMusic(1f, 1f);
    }
}
