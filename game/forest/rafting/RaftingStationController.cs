/*
 * Runs a ride as one coroutine and keeps its clock, its score and how it ended. StartRide starts
 * Ride, which loads the music, resets the counters in SetOut, and then in each frame records
 * progress, works out RhythmicTime, starts a section that is due, moves what floats and sends out
 * what comes next. A ride ends by itself when its last section has played out, or through StopRide
 * after too many strikes, a dropped paddle or a teleport. StopRide returns true only if it ended a
 * ride, and callers name the reason with EndAs only then. CleanUpRide puts the raft, the speakers
 * and the track back to rest.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>How the last ride ended.</summary>
public enum RaftingCompletionState
{
    NotFinishedYet = -1,
    FinishedSuccess = 0,
    DroppedPaddle = 2,
    LeftZone = 3,
    StruckOutByRock = 4,
    StruckOutByMiss = 5,
    LeftZoneHoldingPaddle = 6,
}

/// <summary>
/// A ride on the river, in time with its music. Whoever takes the paddle in both hands sets out: targets float by to be struck on
/// their beat, and rocks not to be. Too many mistakes end the ride.
/// </summary>
public partial class RaftingStationController : PropertyItem
{
    /// <summary>
    /// BeatsOnTrack and SecondsBeforeMusic belong together: 8 beats of a quarter second are the 2
    /// seconds before the music, so RhythmicTime starts at -8 and a thing for beat 0 can set out at
    /// once.
    /// </summary>
    private const float BeatsPerSecond = 1f / RideScript.BeatDuration, BeatsOnTrack = 8f, SecondsBeforeMusic = 2f, MusicFade = 1f;
    private const int TargetsReady = 32;

    [Authored] private GrabbableSlider levelSelector;

    /// <summary>The rides in the order of the selector's stops.</summary>
    [Authored] private RaftingLevelData[] raftingLevels = [];
    [Authored] private RiverGameController riverGameController;
    [Authored] private TeleportZoneData rideZoneData;

    /// <summary>The raft, which is only there during a ride.</summary>
    [Authored] private SceneObject raftRoot;

    /// <summary>One for each clip of a section.</summary>
    [Authored] private AudioSourceHelper[] musicAudios = [];
    [Authored] private SoundClip raftDeployClip, failGameFromObstaclesSound, missTargetClip;

    private RaftingCompletionState currentCompletionState = RaftingCompletionState.NotFinishedYet;
    private Routine rideCoroutine;
    private RideScript script;
    /// <summary>
    /// Not the same as IsRideInProgress, which stays true until the music is over.
    /// </summary>
    private bool rideRunning; // until the last thing has set out
    private int numStrikes, currRideEventIndex, currMusicEventIndex, currTotalDestroyedTargets;
    private float songTime, songTotalTime, timeStartedCurrentMusicIndex; // seconds since it set out

    /// <summary>The best result of each ride, in per cent.</summary>
    [SaveAndLoad]
    public int[] HighScores
    {
        get;
        // Saved scores may be of another length than the list of rides; resizing keeps those that
        // fit and fills up with 0.
        set
        {
            field = value;
            if (field.Length != raftingLevels.Length) Array.Resize(ref field, raftingLevels.Length); // there may be other levels now
            RefreshHighscoreLabel(SelectedLevel);
        }
    } = [];

    public bool IsRideInProgress => rideCoroutine is { IsRunning: true };

    /// <summary>Beats into the song; before it begins, below zero.</summary>
    public float RhythmicTime { get; private set; }
    public int TargetsBroken => currTotalDestroyedTargets;
    /// <summary>
    /// Needs at least one ride, because Math.Clamp throws when the upper limit is below the lower.
    /// </summary>
    private int SelectedLevel => Math.Clamp(levelSelector.CurrentSnapIndex, 0, raftingLevels.Length - 1);
    private bool HasMusicStarted => currMusicEventIndex > 0;

    public static bool IsAtCompletionState(WorldItem item, RaftingCompletionState state) =>
        item.GetPropertyItem<RaftingStationController>() is { } station && station.currentCompletionState == state;

    protected override void OnStarted()
    {
        HighScores = HighScores; // one for each level, also of who has none yet
        MultiSceneController.Prepare(MakePools());
        FetchPaddle();
        CleanUpRide();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TeleportManager.Instance.OnWillTeleport += Instance_OnWillTeleport; // before the hands let go
        levelSelector.OnSnapIndexSelected += LevelSelector_OnSnapIndexSelected;
        levelSelector.OnReleasedAtSnapIndex += LevelSelector_OnReleasedAtSnapIndex;
        riverGameController.OnGameLoaded += RiverGameController_OnGameLoaded;
        riverGameController.OnGameUnloaded += RiverGameController_OnGameUnloaded;
        // Goes before the check below, which raises the holder again if the game is already
        // loaded.
        HideAtOnce();
        if (riverGameController.IsLoaded) RiverGameController_OnGameLoaded(riverGameController); // whoever left it so comes back
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnWillTeleport -= Instance_OnWillTeleport;
        levelSelector.OnSnapIndexSelected -= LevelSelector_OnSnapIndexSelected;
        levelSelector.OnReleasedAtSnapIndex -= LevelSelector_OnReleasedAtSnapIndex;
        riverGameController.OnGameLoaded -= RiverGameController_OnGameLoaded;
        riverGameController.OnGameUnloaded -= RiverGameController_OnGameUnloaded;
    }

    // ---- the ride ----

    public void StartRide()
    {
        if (IsRideInProgress)
        {
            Log.Error("Cannot start ride when ride is already in progress.", this);
            return;
        }
        WorldItem.Report(WorldEvents.ACTIVATED);
        currentCompletionState = RaftingCompletionState.NotFinishedYet;
        // True already while the clips load, so dropping the paddle then ends the ride.
        rideRunning = true;
        isPaddleAside = false;
        rideCoroutine = Start(Ride(raftingLevels[SelectedLevel], SelectedLevel)).WaitForGuest(() => isPaddleAside, musicAudios);
    }

    /// <param name="cancelled">It didn't come to its end.</param>
    /// <returns>Whether there was a ride.</returns>
    public bool StopRide(bool cancelled)
    {
        // Has to be read before the routine is stopped. Returning the paddle can raise its release
        // event and lead back here, and that inner call then finds no ride and returns false, so
        // the ending isn't set twice.
        bool wasRiding = IsRideInProgress;
        if (wasRiding)
        {
            Stop(rideCoroutine);
            WorldItem.Report(cancelled ? WorldEvents.INTERRUPTED : WorldEvents.ENDED);
        }
        ForceReturnPaddle();
        if (wasRiding) riverGameController.DoGameFinishedEvent();
        return wasRiding;
    }

    private IEnumerator Ride(RaftingLevelData level, int number)
    {
        try
        {
            raftRoot.SetActive(true);
            AudioManager.Instance.Play(raftDeployClip, raftRoot.Transform);
            MusicManager.Instance.StopOrFadeOut(MusicFade);
            var clips = level.MusicSectionClips.SelectMany(static s => s.MusicClips).ToArray();
            foreach (var clip in clips) clip.Load();
            // Waits a frame at least once, then until no clip is loading; a clip in any other
            // state but Loaded ends the ride.
            do yield return null;
            while (Array.Exists(clips, static c => c.State == SoundClipState.Loading));
            if (Array.Find(clips, static c => c.State != SoundClipState.Loaded) is { } silent)
            {
                Log.Error($"Failed to load audioclip {silent.Name}", this);
                StopRide(cancelled: true);
                yield break;
            }
            SetPaddleHolderHidden(true);
            SetOut(level);
            // Sections before the last one loop, so the first speaker falls silent by itself only
            // after the closing section.
            while (!HasMusicStarted || musicAudios[0].IsPlaying)
            {
                RecordProgress(number);
                RhythmicTime = GetActualSongPlaybackTime() * BeatsPerSecond;
                // Starts one section a frame at most.
                if (currMusicEventIndex < script.MusicEvents.Count && RhythmicTime >= script.MusicEvents[currMusicEventIndex].BeatIndex) PlayNextSection();
                UpdateTrackObjects();
                // UpdateTrackObjects can add the strike that stops this very routine; without this
                // check more things would still be sent out after the clean-up.
                if (!IsRideInProgress) yield break; // the last strike

                // A thing for beat 20 sets out at beat 12 with z at 0, is halfway at beat 16 and
                // reaches targetClearDistance on beat 20.
                while (currRideEventIndex < script.RideEvents.Count && RhythmicTime >= script.RideEvents[currRideEventIndex].BeatIndex - BeatsOnTrack)
                    ProcessRideEvent(script.RideEvents[currRideEventIndex++]);
                rideRunning = currRideEventIndex < script.RideEvents.Count;
                yield return null;
                // Counted after the wait, so that the first pass runs at exactly 0.
                songTime += Time.Delta;
            }
            GoalManager.Instance.CompleteGoal(level.GoalDataForClear);
            // Written outright, since the music may end a little before the reckoned total and
            // leave the progress short of 100.
            HighScores[number] = 100;
            EndAs(RaftingCompletionState.FinishedSuccess);
            WorldItem.Report(WorldEvents.ENDED);
        }
        finally
        {
            // Runs on the normal end and on each early exit from the try, and sets rideRunning to
            // false before the paddle is returned below.
            CleanUpRide(); // also when the place falls asleep
            if (IsActive) MusicManager.Instance?.ReturnToDefaultMusic(MusicFade, MusicFade);
        }
        // An early yield break skips this and the next line; StopRide has done both by then.
        ForceReturnPaddle(); // a mouse can't let go of it: its buttons strike
        riverGameController.DoGameFinishedEvent();
    }

    /// <summary>
    /// The total includes the lead: a script of 240 beats lasts 248 quarter seconds, so 62 seconds.
    /// The strike markers are refreshed after numStrikes is 0, which puts them all out.
    /// </summary>
    private void SetOut(RaftingLevelData level)
    {
        script = new RideScript(level);
        (numStrikes, currRideEventIndex, currMusicEventIndex, currTotalDestroyedTargets) = (0, 0, 0, 0);
        wasTargetForgiven = false;
        (songTime, songTotalTime, RhythmicTime) = (0f, (script.Beats + BeatsOnTrack) * RideScript.BeatDuration, -BeatsOnTrack);
        RefreshStrikeIndicators();
        SetRaftingBoardHidden(false);
    }

    private void PlayNextSection()
    {
        var section = script.MusicEvents[currMusicEventIndex++];
        // Taken from the frame in which the section really starts, for GetActualSongPlaybackTime
        // to count from.
        timeStartedCurrentMusicIndex = songTime;
        for (int i = 0; i < musicAudios.Length; i++)
        {
            musicAudios[i].Loop = !section.IsEnd;
            // Speaker and clip share an index, so a section needs at least as many clips as there
            // are speakers.
            musicAudios[i].Play(section.MusicPairClip.MusicClips[i]);
        }
    }

    /// <summary>Seconds, after the music that is really heard.</summary>
    private float GetActualSongPlaybackTime()
    {
        // Without music to go by, the plain clock serves: 0.5 seconds after setting out gives
        // -1.5, which is beat -6.
        if (!HasMusicStarted || !musicAudios[0].IsPlaying) return songTime - SecondsBeforeMusic;

        float before = 0f;
        // The index already points to the next section, so the current one is left out. Adding
        // whole lengths keeps late starts from piling up: if the first section began at 2.01, then
        // at 5.01 the music is at 3 seconds, not 3.01.
        for (int i = 0; i < currMusicEventIndex - 1; i++) before += script.MusicEvents[i].Length;
        return before + songTime - timeStartedCurrentMusicIndex;
    }

    private void CleanUpRide()
    {
        rideRunning = false;
        ReturnAll();
        foreach (var speaker in musicAudios) speaker.Stop();
        raftRoot.SetActive(false);
        // The rest moves parts and starts a routine, which is only for an active station;
        // HideAtOnce sets the poses at the next enabling.
        if (!IsActive) return;

        SetRaftingBoardHidden(true);
        CanoeAnimation.PlayBackwards();
        RefreshHighscoreLabel(SelectedLevel);
    }

    private void EndAs(RaftingCompletionState state)
    {
        currentCompletionState = state;
        StateChanged();
    }

    // ---- what happens on the way ----

    public void TargetBroke() => currTotalDestroyedTargets++;

    /// <summary>True when this one ends the ride.</summary>
    public bool AddStrike(bool hitObstacle)
    {
        numStrikes++;
        RefreshStrikeIndicators();
        // With three markers the third strike ends the ride. If none was running, StopRide returns
        // false, and neither the sound nor the ending follows.
        if (numStrikes < strikeIndicators.Length || !StopRide(cancelled: true)) return false;

        AudioManager.Instance.Play(failGameFromObstaclesSound, MiscAudioDataManager.Instance.Get2DAudioPreset, Transform, 0.5f);
        EndAs(hitObstacle ? RaftingCompletionState.StruckOutByRock : RaftingCompletionState.StruckOutByMiss);
        return true;
    }

    private void Instance_OnWillTeleport(TeleportZone to, TeleportZone from)
    {
        if (!from || from.TeleportZoneData != rideZoneData) return;

        // Settled before StopRide, which takes the paddle out of the hands.
        var state = paddle && paddle.IsHeldWithAtLeastOneHand ? RaftingCompletionState.LeftZoneHoldingPaddle : RaftingCompletionState.LeftZone;
        if (StopRide(cancelled: true)) EndAs(state);
    }

    private void RiverGameController_OnGameLoaded(RiverGameController game)
    {
        SetPaddleHolderHidden(false);
        // Forgets how the last ride ended, so that IsAtCompletionState doesn't report an old
        // result in a newly loaded game.
        EndAs(RaftingCompletionState.NotFinishedYet);
    }

    private void RiverGameController_OnGameUnloaded(RiverGameController game) => SetPaddleHolderHidden(true);
    /// <summary>
    /// Changes the label only; which ride it will be is read from the selector when StartRide runs.
    /// </summary>
    private void LevelSelector_OnSnapIndexSelected(GrabbableSlider slider, int index) => RefreshHighscoreLabel(index);
    private void LevelSelector_OnReleasedAtSnapIndex(LimitedIndirectGrabbableController slider, int index) => RefreshHighscoreLabel(index);
}
