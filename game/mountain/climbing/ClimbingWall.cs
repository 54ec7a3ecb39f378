/*
 * Runs a climbing game on a looping track: hands pull the track down, and it sinks back when
 * nobody holds on. Rocks report through events; Rock_OnGrabbed starts the game and checks the rock
 * against KeyRockData, and the hand fields it fills are read by OnLateFrame, which turns them into
 * moveSpeed and calls Climb or Fall. Falling too long starts EndGame, which waits and then calls
 * StopGame, while touching the ground without a hold calls StopGame at once. StopGame clears the
 * state of the game and resets the track, but leaves the heights reached in this session.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>
/// A wall without end: whoever pulls a hold down brings the next ones into reach. Each has to share its colour or its shape
/// with the last one, and who holds none falls.
/// </summary>
public partial class ClimbingWall : LoopingTrack
{
    /// <summary>Speeds are metres in a frame of such a length, however long it really is.</summary>
    private const float FramesPerSecond = 90f;

    private const float ShareOfRocks = 0.7f, SecondsWithoutHold = 0.5f, SecondsOfDefeat = 1f, OneHandedGravity = 0.75f;

    [Authored] private ClimbingRock climbingRockPrefab;

    // How one falls: at first, and high up.
    [Authored] private float gravity = 1f, gravityHard = 2f;
    /// <summary>
    /// Negative is down, in metres per 1/90 second: -0.1 is 9 metres a second, -0.5 is 45.
    /// </summary>
    [Authored] private float maxFallSpeed = -0.1f, maxFallSpeedHard = -0.5f;

    /// <summary>Seconds of falling that end the game; 0 for never.</summary>
    [Authored] private float fallFailTime = 3f, fallFailTimeHard = 1f;

    /// <summary>Seconds that a rock can be held.</summary>
    [Authored] private float maxHoldTime = 5f, maxHoldTimeHard = 1f;

    /// <summary>Who throws the wall down goes on rising: the share of gravity, over the share of the speed below.</summary>
    [Authored] private Curve flickCurve;
    [Authored] private float maxFlickSpeed = 20f;

    /// <summary>Whoever plays with one hand sinks more slowly for so long, to find the next rock.</summary>
    [Authored] private float oneHandHangTime = 0.7f;
    [Authored] private Curve difficultyCurve;
    [Authored] private float difficultyStartHeight = 10f, difficultyEndHeight = 300f;
    [Authored] private WorldItem myWorldItem;
    [Authored] private Color alternateSegmentColor = new(0.85f, 0.85f, 0.85f);

    /// <summary>All rocks that come from now on are alike.</summary>
    public bool FinaleMode;

    private ClimbingRock leftHandRock, rightHandRock;
    private float leftHandDistance, rightHandDistance;
    private float moveSpeed, fallTime = float.PositiveInfinity, timeSinceLastTouched;
    private bool isFalling, wasNewHighScoreSetThisGame;
    private bool waitsForHold; // who took the hands off for the options hangs there until they have a hold again, or leave
    private TeleportZone zone; // from where somebody climbs
    private Routine endGameRoutine;

    /// <summary>Somebody is higher than ever since the place was opened.</summary>
    public event Action<ClimbingWall, float> OnReachedHeight;
    public event Action<ClimbingWall, ClimbingRock> OnNonMatchingRockGrabbed;
    public event Action<ClimbingWall> OnGameBegan;

    /// <summary>Whether the climber got anywhere.</summary>
    public event Action<ClimbingWall, bool> OnGameCompleted;
    public event Action<ClimbingWall, float> OnPersonalBestChanged;

    /// <summary>What the next rock has to match.</summary>
    public ClimbingRockData KeyRockData
    {
        get;
        private set
        {
            field = value;
            UpdateMonitorKey();
        }
    }

    public bool IsPlaying { get; private set; }
    public float HighestDistanceThisSession { get; private set; }
    public float HighestDistanceEverReached { get; private set; }

    private bool IsHeld => leftHandRock || rightHandRock;
    private float Difficulty => Maths.Clamp01(NormalizedDifficulty(CurrentDistance));

    /// <summary>
    /// With 10 and 300 the curve is read at 0 up to 10 m, at 0.5 for 160 m and at 1 from 310 m on.
    /// The curve itself may leave the range from 0 to 1, which is why Difficulty clamps the result.
    /// </summary>
    public float NormalizedDifficulty(float height) =>
        difficultyCurve.Evaluate(Maths.Clamp01(MathF.Max(height - difficultyStartHeight, 0f) / difficultyEndHeight));

    protected override void OnStarted()
    {
        base.OnStarted();
        SetLowerLimit(0f);
        for (int i = 0; i < segments.Count; i++)
        {
            // The wall works only with segments of this type, and their rocks must exist by now,
            // or nobody listens to them.
            var segment = (ClimbingWallSegment)segments[i];
            if (i % 2 == 0) segment.Renderer.Tint = alternateSegmentColor;
            foreach (var rock in segment.ClimbingRocks)
            {
                rock.OnGrabbed += Rock_OnGrabbed;
                rock.OnGrabbedUpdate += Rock_OnGrabbedUpdate;
                rock.OnReleased += Rock_OnReleased;
            }
        }
        UpdateMonitorKey();
        RefreshUI();
    }

    /// <summary>Who left in the middle of it starts at the bottom.</summary>
    protected override void OnEnabled()
    {
        // OnDisabled stops just the music, so a game cut short is still marked as running here and
        // is cleared before anybody can go on with it.
        if (IsPlaying || CurrentDistance > 0f) StopGame(gotOffGround: CurrentDistance > 0f);
    }

    protected override void OnDisabled() => EndMusic();

    // ---- the rocks ----

    protected override SegmentData MakeSegmentData(int dataIndex)
    {
        var data = new ClimbingWallSegmentData(dataIndex) { IsCheckPoint = difficultyData.IsCheckpoint(dataIndex) };
        // Kept for the case that no rock passes the draw below, about 0.3 * 0.3 * 0.3 or 2.7
        // planks in 100, so that each plank has at least one hold.
        int sure = SharedRandom.Range(0, ClimbingWallSegmentData.RockCount);
        bool isAnyThere = false;
        foreach (var rock in data.ClimbingRockDatas)
        {
            isAnyThere |= rock.Enabled = SharedRandom.Value < ShareOfRocks;
            // In the finale both indices stay 0, so these rocks all match each other.
            if (!FinaleMode) (rock.ShapeIndex, rock.ColorIndex) = (climbingRockPrefab.RandomShape, climbingRockPrefab.RandomColor);
            rock.Rotation = SharedRandom.Range(0, 360);
        }
        if (!isAnyThere) data.ClimbingRockDatas[sure].Enabled = true;
        return data;
    }

    public override SegmentData TryGetSegmentData(int dataIndex)
    {
        AudioManager.Instance.Play(MathUtils.Random(onSegmentLoadedClips), audioSourceHelper.Transform.Position, 0.6f, SharedRandom.Range(0.9f, 1.1f));
        return base.TryGetSegmentData(dataIndex);
    }

    private void Rock_OnGrabbed(ClimbingRock rock, GrabbableItem grabbable, InteractionHandController hand)
    {
        // A grab during the seconds of defeat doesn't bring the game back to life; StopGame still
        // follows. The zone is kept to notice later that the climber has gone elsewhere.
        if (endGameRoutine is not { IsRunning: true })
        {
            (IsPlaying, zone) = (true, TeleportManager.Instance.CurrentZone);
            myWorldItem.Report(WorldEvents.OPENED);
            OnGameBegan?.Invoke(this);
        }
        PlayMusic();
        // Without a key any rock will do, as at the start. A rock that doesn't match never becomes
        // the key or a held rock, so its release changes nothing in Rock_OnReleased.
        if (KeyRockData is { } key && !key.CheckForMatchingShapeOrColor(rock.Data))
        {
            Punish(rock);
            return;
        }
        KeyRockData = rock.Data;
        // Fixed at the moment of the grab: with 5 and 1 seconds, a difficulty of 0.5 gives 3
        // seconds, however high the climber gets while holding it.
        rock.SetMaxHoldTime(Maths.Lerp(maxHoldTime, maxHoldTimeHard, Difficulty));
        rock.GrabFeedback(success: true);
        (isFalling, fallTime) = (false, float.PositiveInfinity);
        // The height is that of the plank, so all rocks on one plank count as equally high.
        PlaySuccess(BoundsLength * rock.Data.ClimbingWallSegmentData.DataIndex);
        // The distance starts at 0, so that the pull of the last rock in this hand can't move the
        // wall before the new one reports.
        if (hand.HandController.Handedness == Handedness.Right) (rightHandRock, rightHandDistance) = (rock, 0f);
        else (leftHandRock, leftHandDistance) = (rock, 0f);
    }

    private void Punish(ClimbingRock rock)
    {
        rock.GrabFeedback(success: false);
        if (errorGrabClip) audioSourceHelper.Play(errorGrabClip);
        // Both are read before either is disabled, because a release that follows from it clears
        // these fields in Rock_OnReleased.
        var (left, right) = (leftHandRock, rightHandRock);
        if (right) right.DisableRock(SecondsWithoutHold);
        if (left) left.DisableRock(SecondsWithoutHold);
        OnNonMatchingRockGrabbed?.Invoke(this, rock);
    }

    private void Rock_OnGrabbedUpdate(ClimbingRock rock, GrabbableItem grabbable, InteractionHandController hand, float distance)
    {
        if (rock == rightHandRock) rightHandDistance = distance;
        else if (rock == leftHandRock) leftHandDistance = distance;
    }

    private void Rock_OnReleased(ClimbingRock rock, GrabbableItem grabbable, InteractionHandController hand)
    {
        if (rock == rightHandRock) rightHandRock = null;
        else if (rock == leftHandRock) leftHandRock = null;
        else return;

        // The key goes back to the rock that is still held: with A in the left hand and B in the
        // right, letting go of B makes A the key. If both hands are empty the old key stays, so
        // whoever falls must still catch a matching rock.
        if (IsHeld) KeyRockData = (rightHandRock ? rightHandRock : leftHandRock).Data;
    }

    // ---- up and down ----

    protected override void OnLateFrame()
    {
        timeSinceLastTouched = IsHeld ? 0f : timeSinceLastTouched + Time.Delta;
        if (timeSinceLastTouched >= unfocusedTimeToStopMusic) EndMusic();
        if (!IsPlaying) return;

        // A frame of 1/45 second counts as 2. Dividing by it gives a speed that Fall can go on
        // with after the release, and multiplying in Climb gives the distance back: 0.02 m pulled
        // is a speed of 0.01 and moves the wall by 0.02 m. Without time there is nothing to divide
        // by, hence the return.
        float frames = Time.Delta * FramesPerSecond;
        if (frames <= 0f) return;

        // A pause without a hold sets the flag, and it then keeps itself set after the pause is
        // over. While it is set the return below skips the fall, the end on the ground and the
        // loss of the key.
        waitsForHold = !IsHeld && TeleportManager.Instance.CurrentZone == zone && (waitsForHold || DesktopPlayer.HasPaused);
        if (waitsForHold)
        {
            (isFalling, fallTime, moveSpeed) = (false, float.PositiveInfinity, 0f);
            return;
        }
        // With two hands the larger distance wins; they are not added up.
        if (IsHeld)
            moveSpeed = (!leftHandRock ? rightHandDistance : !rightHandRock ? leftHandDistance : MathF.Max(leftHandDistance, rightHandDistance)) / frames;
        else if (CurrentDistance > 0f) Fall();
        else
        {
            moveSpeed = 0f;
            // Whoever sinks back to 0 ends with false, however high they were, while a fall that
            // lasts too long ends with true.
            StopGame(gotOffGround: false);
        }
        if (moveSpeed != 0f && IsPlaying) Climb(moveSpeed * frames);
        // The key is given up once nobody holds on and the wall is at its lower lock or at 0, so
        // the next climb can begin with any rock.
        if (KeyRockData is null || IsHeld || (!LowerLocked && CurrentDistance != 0f)) return;

        KeyRockData = null;
        AudioManager.Instance.Play(onLowerLockedClip, audioSourceHelper.Transform.Position);
    }

    private void Fall()
    {
        float difficulty = Difficulty, rate = Maths.Lerp(gravity, gravityHard, difficulty);
        // Right after the release the factor is 0 and the speed stays as it is; with 0.7 seconds
        // of hanging it reaches 0.375 after 0.35 seconds and 0.75 at the end.
        if (OneHandManager.Instance.IsOneHandMode) rate *= OneHandedGravity * Maths.Clamp01(timeSinceLastTouched / oneHandHangTime);
        if (moveSpeed > 0f) rate *= flickCurve.Evaluate(moveSpeed / maxFlickSpeed);
        // Goes a share of the way to the top speed in each frame, so the fall speeds up quickly at
        // first and then levels off. From rest, with a rate of 1 and a limit of -0.1, a frame of
        // 1/90 second gives about -0.0011.
        moveSpeed = Maths.Lerp(moveSpeed, Maths.Lerp(maxFallSpeed, maxFallSpeedHard, difficulty), Maths.Clamp01(rate * Time.Delta));
        // The clock starts when the wall really sinks, so the rise after a flick doesn't count as
        // falling. With limits of 3 and 1 seconds, a difficulty of 0.5 allows 2. The next matching
        // grab stops the clock.
        if (!isFalling && moveSpeed < 0f) (isFalling, fallTime) = (true, Time.Now);
        if (fallFailTime > 0f && isFalling && Time.Now - fallTime > Maths.Lerp(fallFailTime, fallFailTimeHard, difficulty)) endGameRoutine = Start(EndGame());
    }

    private void Climb(float distance)
    {
        MoveTrack(distance);
        // The highest point survives the end of a game, so in later games goals and
        // OnReachedHeight wait until it is passed again.
        if (CurrentDistance > HighestDistanceThisSession)
        {
            HighestDistanceThisSession = CurrentDistance;
            OnReachedHeight?.Invoke(this, CurrentDistance);
            if (CurrentDistance >= Goal1Dist) CompleteOnce(memory1Goal);
            if (CurrentDistance >= Goal2Dist) CompleteOnce(memory2Goal);
        }
        if (HighestDistanceThisSession > HighestDistanceEverReached) SetPersonalBest();
        RefreshUI();
    }

    // ---- the end ----

    private IEnumerator EndGame()
    {
        // Cleared first, so that OnLateFrame leaves the wall where it is until the seconds of
        // defeat are over.
        IsPlaying = false;
        AudioManager.Instance.Play(failedClip, audioSourceHelper.Transform.Position);
        AnalyticsManager.CustomEvent("Mountain_Climbing", "Score", HighestDistanceThisSession);
        yield return Wait.Seconds(SecondsOfDefeat);
        endGameRoutine = null;
        StopGame(gotOffGround: true);
    }

    public void StopGame(bool gotOffGround)
    {
        (isFalling, IsPlaying, waitsForHold, fallTime, moveSpeed) = (false, false, false, float.PositiveInfinity, 0f);
        KeyRockData = null;
        ResetWall();
        myWorldItem.Report(WorldEvents.CLOSED);
        OnGameCompleted?.Invoke(this, gotOffGround);
        wasNewHighScoreSetThisGame = false;
    }

    public void ResetWall()
    {
        ResetCheckpoint();
        UnlockTrack();
        ForceTrackReset();
        // Has to come after the track is reset, as it reads CurrentDistance.
        RefreshUI();
        var effect = FenPlatformManager.IsPerformanceLevelBelowStandard ? difficultyChangeParticleEffect_LowPerf : difficultyChangeParticleEffect;
        if (effect && !effect.IsPlaying) effect.Play();
    }

    public void ResetCheckpoint() => SetLowerLimit(0f);
}
