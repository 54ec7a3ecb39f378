/*
 * Plays a song, moves pose tiles to its beat and keeps the dancer's score. SetDifficulty picks
 * song, poses and goal; SetMusicPlaying starts or stops DoRhythmAsync, which sets rhythmicTime
 * each frame and calls UpdateTiles. A tile that is struck leads to HandleTileClear, and a miss
 * sets the streak to 0. Set the difficulty before the music: beatDuration and poseList are worked
 * out when a dance starts and hold until it ends. Leaving the dance zone, disabling the station
 * and reaching the song's end all go through SetMusicPlaying.
 */
using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>A dance floor with a song. Tiles rise with the beat; whoever strikes a tile's pose as
/// it crosses the line scores, and more so without a miss.</summary>
/// <remarks>Here: a dance from its count-in to its end. Beside it: Tiles and Judging.</remarks>
public partial class DanceStationController : PropertyItem
{
    private const int FirstStreak = 5, BeatsOfCountIn = 4, BeatsOfLight = 10;
    private const float LeaveMusic = 0.2f;

    /// <summary>When it clicks before a song, in beats.</summary>
    private static readonly float[] Clicks = [0f, 1f, 2f, 2.5f, 3f, 3.5f];

    [Authored] private int baseScoreIncrement = 500, highScoreToBeat = 5000;

    /// <summary>The two layers of the song.</summary>
    [Authored] private AudioSourceHelper[] musicAudios = [];

    /// <summary>A song for each difficulty.</summary>
    [Authored] private MusicSongInfoData[] songInfoList = [];

    /// <summary>The poses of each difficulty. Where they are missing, they come at random.</summary>
    [Authored] private DanceLevelData[] danceLevelDatas = [];
    [Authored] private SoundClip drumstickClip, clearClip;
    [Authored] private Text scoreText, comboText, multiplierText, highScoreText;
    [Authored] private TeleportZoneData danceZoneData;
    [Authored] private Light danceLight;
    [Authored] private Gradient danceLightGradient;
    [Authored] private ParticleSystem[] pfxConfettis = [];

    /// <summary>The dancer stands in its middle, and looks along z.</summary>
    [Authored] private Transform danceRoot;

    private Transform playerHeadTransform;
    private bool isPlayingMusic;
    private Routine rhythmCoroutine;
    private GoalData currentGoalData;
    private Color origianlTextColor;
    private int difficulty, score, bestScore, clearStreak, scoreMultiplier = 1, streakVOThreshold = FirstStreak;

    /// <summary>Beats since the song began; before that, below 0. A beat here is that of a pose.</summary>
    private float rhythmicTime;
    /// <summary>
    /// Seconds for one pose: at 120 beats a minute and 2 beats per pose, 2 * 60 / 120 = 1.
    /// </summary>
    private float beatDuration = 1f;

    public bool IsPlayingMusic => isPlayingMusic;
    public int Score => score;
    public int Difficulty => difficulty;

    public static bool HasMusic(WorldItem item) => item.GetPropertyItem<DanceStationController>() is { isPlayingMusic: true };

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        origianlTextColor = comboText.Color;
        highScoreText.Value = highScoreToBeat.ToString();
        scoreText.SceneObject.SetActive(false);
        ComputeTiming();
        // Must come before ResetTiles, which walks the lists that are filled here.
        LayTiles();
        ResetTiles();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        playerHeadTransform = Rig.CameraTransform;
        TeleportManager.Instance.OnTeleport += HasTeleported;
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= HasTeleported;
        SetMusicPlaying(false);
        base.OnDisabled();
    }

    private void HasTeleported(TeleportZone to, TeleportZone from)
    {
        if (from != null && from.TeleportZoneData == danceZoneData) SetMusicPlaying(false);
    }

    public void SetDifficulty(int newDifficulty, GoalData goalData)
    {
        (difficulty, currentGoalData) = (newDifficulty, goalData);
        // Outside 0 to 3 the difficulty and goal are still taken over, but the settings for random
        // poses stay as they were.
        if (newDifficulty is < 0 or > 3) return;

        skipEveryOtherBeat = newDifficulty == 0;
        (numPossibleHeadPoses, numPossibleHandPoses) = (1, newDifficulty < 2 ? 3 : newDifficulty == 2 ? 5 : 7);
    }

    public void SetMusicPlaying(bool playing)
    {
        // Makes repeated calls harmless: the routine calls this at its end, and OnDisabled does so
        // even when nobody dances.
        if (playing == isPlayingMusic) return;

        isPlayingMusic = playing;
        // Clears the score at the start and at the end, so Score is 0 once a dance is over;
        // bestScore stays.
        SetScore(0);
        clearStreak = 0;
        UpdateClearStreakText();
        foreach (var text in new[] { scoreText, comboText, multiplierText }) text.SceneObject.SetActive(playing);
        danceLight.Enabled = playing;
        danceLight.Color = Color.Black;
        if (playing)
        {
            poseList = Level is { } level ? ParseStringToDancePoses(level.DanceLevelString) : null;
            ComputeTiming();
            rhythmCoroutine = Start(DoRhythmAsync(Song)).WaitForGuest(music: musicAudios);
        }
        else
        {
            Stop(rhythmCoroutine);
            WorldItem.Report(WorldEvents.DEACTIVATED);
            ResetTiles();
        }
    }

    /// <summary>
    /// Wraps round when there are fewer songs than difficulties: with two songs, difficulty 3 plays
    /// song 1. The list needs at least one.
    /// </summary>
    private MusicSongInfoData Song => songInfoList[difficulty % songInfoList.Length];
    private DanceLevelData Level => difficulty < danceLevelDatas.Length ? danceLevelDatas[difficulty] : null;

    private IEnumerator DoRhythmAsync(MusicSongInfoData song)
    {
        MusicManager.Instance?.AddExternalAudioSource(musicAudios[0], stopMusic: true, LeaveMusic);
        DesktopPlayer.StrikePoses(tileTrack);
        try
        {
            int clicks = 0;
            // Runs on frame time from -4 to 0, as there is no music yet to go by.
            for (rhythmicTime = -BeatsOfCountIn; rhythmicTime < 0f; rhythmicTime += Time.Delta / beatDuration)
            {
                // At most one click a frame; after a slow frame the next click follows one frame
                // later. The last falls at beat -0.5.
                if (clicks < Clicks.Length && rhythmicTime + BeatsOfCountIn >= Clicks[clicks])
                {
                    AudioManager.Instance.Play(drumstickClip, tileTrack.Position);
                    clicks++;
                }
                UpdateTiles();
                yield return null;
            }
            // With a single recording, both layers play the same one.
            for (int i = 0; i < musicAudios.Length; i++) musicAudios[i].Play(song.MultiMono[i % song.MultiMono.Length]);
            while (musicAudios[0].IsPlaying)
            {
                // Read from the audio and not added up, so a slow frame cannot put the tiles out
                // of step with the song.
                rhythmicTime = musicAudios[0].RealTime / beatDuration;
                // One pass of the gradient takes 10 beats: beat 12 gives 0.2.
                danceLight.Color = danceLightGradient.Evaluate(rhythmicTime / BeatsOfLight % 1f);
                UpdateTiles();
                yield return null;
            }
        }
        finally
        {
            // Sits in a finally so that a dance that is broken off also hands the music back.
            DesktopPlayer.StrikePoses(null);
            foreach (var layer in musicAudios) layer.Stop();
            MusicManager.Instance?.RemoveExternalAudioSource(musicAudios[0], resumeDefaultMusic: true);
        }
        SetMusicPlaying(false);
    }

    // ---- score ----

    private void HandleTileClear()
    {
        AudioManager.Instance.Play(clearClip, tileTrack.Position);
        // Paid before the streak grows, so the clear that raises the multiplier still earns the
        // old rate. At 500 points, clears 1 to 5 bring 2500 and the sixth is the first to bring
        // 1000.
        SetScore(score + (baseScoreIncrement * scoreMultiplier));
        clearStreak++;
        UpdateClearStreakText();
    }

    private void SetScore(int newScore)
    {
        score = newScore;
        scoreText.Value = score.ToString();
        // The score must be above highScoreToBeat, not equal to it. Until then the label keeps
        // that target; afterwards it shows the best score, which a weaker dance does not lower.
        if (score <= highScoreToBeat) return;

        bestScore = Math.Max(bestScore, score);
        highScoreText.Value = bestScore.ToString();
        if (currentGoalData != null) GoalManager.Instance.CompleteGoal(currentGoalData);
    }

    private void UpdateClearStreakText()
    {
        if (clearStreak == 0) (streakVOThreshold, scoreMultiplier) = (FirstStreak, 1);
        else if (clearStreak % streakVOThreshold == 0)
        {
            (streakVOThreshold, scoreMultiplier) = (streakVOThreshold * 2, scoreMultiplier * 2);
            // Reached at streaks of 5, 10, 20 and 40, where the multiplier becomes 2, 4, 8 and 16,
            // because the threshold doubles with it.
            foreach (var confetti in pfxConfettis) confetti.Play();
            WorldItem.Report(WorldEvents.DELIVERED);
        }
        comboText.Value = clearStreak.ToString();
        multiplierText.Value = $"X{scoreMultiplier}";
        comboText.Color = multiplierText.Color = clearStreak >= FirstStreak ? Color.Red : origianlTextColor;
    }
}
