/*
 * Runs a ski ride from the moment the poles are taken up until the speed has faded out. OnFrame
 * starts it, and the Ride coroutine counts down and then calls Ski once a frame, which turns lean
 * and gravity into speed and metres and queues obstacles and ramps on the treadmills. Payloads
 * call back when they touch something: an obstacle costs speed and counts as a hit, a ramp starts
 * a jump. Too many hits, a race's finish or a teleport away lead to StopRide, which empties the
 * lanes and hands over to SlowDown. Payloads come from pools and return through PutAway.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>
/// A ski run on the spot: lanes of snow come towards the player, who leans on two poles to change lanes. The third thing that is
/// hit ends the ride.
/// </summary>
public partial class SkeeStationController : PropertyItem
{
    /// <summary>
    /// RampsReady sizes the finish line pool too: a row of ramps and a finish line both take one
    /// piece for each lane.
    /// </summary>
    private const int MiddleLane = 1, ObstaclesReady = 8, RampsReady = 3, Beeps = 4;
    private const float SecondsPerBeep = 0.8f, TurnPerObstacle = 30f;

    [Authored] private GoalData completeSkiingGoal1, completeSkiingGoal2;
    [Authored] private SkeeScoreboard scoreboard;
    [Authored] private int Memory1Score = 300, Memory2Score = 600; // metres
    [Authored] private string memory1Label = "First Memory", memory2Label = "Final Memory", postMemoryLabel = "Personal Best";

    // Metres a second, at first and at full difficulty.
    [Authored] private float minPlayerSpeed = 1f, minPlayerSpeed_Hard = 3f;
    [Authored] private float maxPlayerSpeed = 5f, maxPlayerSpeed_Hard = 7f;
    [Authored] private float jumpSpeed = 6f, jumpSpeed_Hard = 10f;
    [Authored] private float gravityAcceleration = 0.5f, gravityAcceleration_Hard = 0.7f;

    /// <summary>How likely a lane has a ramp, and after how many metres one is due.</summary>
    [Authored] private float rampChance = 0.05f, rampChance_Hard = 0.05f, rampSpacing = 120f;

    /// <summary>Metres from row to row, and how likely all lanes but one are blocked.</summary>
    [Authored] private float obstacleDistance = 15f, obstacleDistanceHard = 5f, doubleChance = 0.05f, doubleChance_Hard = 0.75f;
    [Authored] private Curve difficultyCurve;
    [Authored] private float difficultyStartDistance = 20f, difficultyEndDistance = 500f;
    [Authored] private int numberOfHitsBeforeGameEnds = 3;
    [Authored] private float outroDuration = 3f;
    [Authored] private TeleportZoneData rideZoneData;

    /// <summary>The lanes from left to right.</summary>
    [Authored] private SkeeTreadmillController[] treadmills = [];

    /// <summary>Lies at the player's feet: what gets there is hit.</summary>
    [Authored] private Collider payloadTrigger;
    [Authored] private SceneObject[] obstaclePrefabs = [];
    [Authored] private SceneObject rampPrefab;
    [Authored] private Transform payloadPoolParent;

    /// <summary>
    /// Whole metres, raised during endless rides only, so a ride that is broken off counts as well.
    /// </summary>
    [SaveAndLoad] private int highScore;
    [SaveAndLoad] private bool firstTime = true;

    /// <summary>
    /// One pool for each prefab, in the same order; an obstacle's Index says which one it goes back
    /// to.
    /// </summary>
    private ObjectPool<SkeeObstacleController>[] obstaclePools = [];
    private ObjectPool<SkeeRampController> rampPool;
    private TeleportZone rideZone;
    private Routine rideCoroutine, outroCoroutine;
    /// <summary>
    /// lastKeyLane is the blocked lane of a single row but the free lane of a double one, and -1
    /// before the first row.
    /// </summary>
    private int numberOfHits, currTreadmillIndex = MiddleLane, lastKeyLane;
    private bool wasLastRowDouble;
    /// <summary>
    /// toNextRow and toNextRamp count metres down and stop at exactly 0, which means "due"; the
    /// tests for == 0f rely on that.
    /// </summary>
    private float distanceTravelled, playerSpeed, playerLean, toNextRow, toNextRamp, nextObstacleAngle;

    /// <summary>
    /// Already true during intro and countdown, false again in the outro.
    /// </summary>
    public bool IsRideInProgress => rideCoroutine is { IsRunning: true };
    private float Difficulty => Maths.Clamp01(NormalizedDifficulty(distanceTravelled));
    private float MinSpeed => Maths.Lerp(minPlayerSpeed, minPlayerSpeed_Hard, Difficulty);
    private float MaxSpeed => Maths.Lerp(maxPlayerSpeed, maxPlayerSpeed_Hard, Difficulty);

    /// <summary>
    /// The end distance is counted from the start distance: with 20 and 500, 270 m gives the curve
    /// (270 - 20) / 500 = 0.5, and 520 m gives it 1.
    /// </summary>
    public float NormalizedDifficulty(float distance) =>
        difficultyCurve.Evaluate(Maths.Clamp01(MathF.Max(distance - difficultyStartDistance, 0f) / difficultyEndDistance));

    protected override void OnStarted()
    {
        foreach (var treadmill in treadmills) treadmill.OnPayloadReleased += Treadmill_OnPayloadReleased;
        obstaclePools = Array.ConvertAll(obstaclePrefabs, p => new ObjectPool<SkeeObstacleController>(p, ObstaclesReady, payloadPoolParent));
        rampPool = new ObjectPool<SkeeRampController>(rampPrefab, RampsReady, payloadPoolParent);
        finishLinePool = new ObjectPool<SkeeFinishLineController>(finishLinePrefab, RampsReady, payloadPoolParent);
        (snowSpeed, snowLifetime, snowRate) = (snowPfx.Speed, snowPfx.Life, snowPfx.Rate);
        rideZone = TeleportManager.Instance.GetZoneByData(rideZoneData);
        ShowMode();
        SetUpPoles();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TeleportManager.Instance.OnTeleport += Instance_OnTeleport;
        pickupCollectionZone.OnPropertyItemExited += PickupZone_OnExited;
        OneHandManager.Instance.OnAvailableHandsChanged += OneHandedModeChanged;
        modeButton.OnButtonPushed += ModeButton_OnPushed;
        // Comes before the calls below: a finished ride may have left it false, and
        // OneHandedModeChanged brings the left pole back only while it is true.
        CanRespawnPoles = true;
        OneHandedModeChanged(IsOneHanded);
        // Does nothing for poles that were not hung up yet, so it may run before SetUpPoles.
        BringPolesHome();
        RefreshScoreboard(0); // whoever comes back from afar is on the skis before the place wakes
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnTeleport -= Instance_OnTeleport;
        OneHandManager.Instance?.OnAvailableHandsChanged -= OneHandedModeChanged;
        pickupCollectionZone.OnPropertyItemExited -= PickupZone_OnExited;
        modeButton.OnButtonPushed -= ModeButton_OnPushed;
        // Not StopRide, which would start the outro and the poles' return on a station that is
        // being switched off.
        ForgetRide();
        EndFeedback();
        foreach (var motor in Motors) motor.Stop();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // The best distance has only now been read, and the board may still show the one from
        // before.
        RefreshScoreboard(0);
    }

    protected override void OnFrame()
    {
        if (!IsRideInProgress && ArePolesHeld) StartRide();
        // A pause sets it, and it then holds itself: after the pause it stays true until the poles
        // are held again. Without a ride it is false.
        WaitsForPoles = IsRideInProgress && (DesktopPlayer.HasPaused || (WaitsForPoles && !ArePolesHeld));
    }

    // ---- the ride ----

    public void StartRide()
    {
        if (IsRideInProgress) return;

        // An outro that still runs would go on lowering playerSpeed under the new ride.
        Stop(outroCoroutine);
        numberOfHits = 0;
        rideCoroutine = Start(Ride());
        // After the start, since the hint depends on IsRideInProgress.
        ShowHint();
    }

    private IEnumerator Ride()
    {
        (distanceTravelled, playerSpeed) = (0f, 0f);
        // Needs distanceTravelled at 0, because the race's length comes from MaxSpeed, which grows
        // with the distance. At 5 m/s, a song of 180 s and a third of it make 300 m. It also
        // clears the trick points before the board shows them.
        PrepareRace();
        RefreshScoreboard(0);
        RecenterTreadmills();
        BeginFeedback();
        if (firstTime)
        {
            PlayMusic(introToMusicClips, loops: false);
            // Leaves room for four beeps of 0.8 s: an intro of 20 s waits 16.8 s here. One shorter
            // than 3.2 s doesn't wait.
            yield return Wait.Seconds(MathF.Max(introToMusicClips[0].Length - (Beeps * SecondsPerBeep), 0f)); // the last beep ends it

            firstTime = false; // who leaves before hears it again
            StateChanged();
        }
        for (int i = 1; i <= Beeps; i++)
        {
            yield return Wait.Seconds(SecondsPerBeep);
            AudioManager.Instance.Play(countdownBeepClip, treadmillWhirAudio.Transform.Position, 1f, i == Beeps ? 2f : 1f);
        }
        PlayMusic(musicClips, loops: true);
        (toNextRow, toNextRamp, lastKeyLane, wasLastRowDouble) = (0f, 0f, -1, false);
        // Has no exit of its own; ForgetRide stops the coroutine.
        while (true)
        {
            yield return null;
            if (WaitsForPoles) Brake();
            else Ski();
        }
    }

    private void Brake()
    {
        // No metres are counted meanwhile. Afterwards the clamp in Ski lifts the speed straight to
        // MinSpeed.
        playerSpeed = 0f;
        ReflectPlayerSpeed();
    }

    private void Ski()
    {
        // Only in a race does a jump suspend steering, rows and ramps; in endless mode they go on
        // in the air.
        bool isInTrick = !endless && IsInJump;
        playerLean = isInTrick ? 0f : CalculatePlayerLean();
        // Speed grows on the ground only. MinSpeed must not be above MaxSpeed, or Math.Clamp
        // throws.
        if (altitude <= 0f)
            playerSpeed = Math.Clamp(playerSpeed + (Maths.Lerp(gravityAcceleration, gravityAcceleration_Hard, Difficulty) * Time.Delta), MinSpeed, MaxSpeed);
        if (MathF.Abs(playerLean) > shiftTreadmillsLeanThreshold) ShiftTreadmills(Math.Sign(playerLean));

        float way = playerSpeed * Time.Delta;
        if (!isInTrick)
        {
            toNextRow = MathF.Max(toNextRow - way, 0f);
            // Looks at toNextRamp before this frame's way is taken off it. If a race has no room,
            // toNextRow stays 0 and the row comes as soon as there is some.
            if (toNextRow == 0f && IsRoomForRow) MakeRow();
            if (endless) toNextRamp = MathF.Max(toNextRamp - way, 0f);
            else ExtendRace(way);
        }
        LayFinishLine();
        float before = distanceTravelled;
        distanceTravelled += way;
        // Once for each new whole metre, not each frame: from 9.8 to 10.1 counts, from 10.1 to
        // 10.4 doesn't.
        if ((int)before != (int)distanceTravelled) CountMetres();
        ReflectPlayerLean();
        ReflectPlayerSpeed();
        // Stays last, as it stops this coroutine and zeroes speed and lean. Whoever is in the air
        // lands first. In endless mode MetresToGo is infinite, so it can't happen.
        if (MetresToGo < 0f && !IsInJump) FinishRace();
    }

    private void CountMetres()
    {
        // Goals come before the board is refreshed, which then shows the next target at once. They
        // count in a race too, the high score doesn't.
        if (distanceTravelled > Memory1Score) CompleteOnce(completeSkiingGoal1);
        if (distanceTravelled > Memory2Score) CompleteOnce(completeSkiingGoal2);
        if (endless && highScore < (int)distanceTravelled)
        {
            highScore = (int)distanceTravelled;
            StateChanged();
        }
        RefreshScoreboard((int)MathF.Round(distanceTravelled));
    }

    private void CompleteOnce(GoalData goal)
    {
        // CountMetres asks again at every metre past the mark; without this the effect would play
        // each time.
        if (GoalManager.Instance.IsGoalCompleted(goal)) return;

        OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, scoreboard.Transform.Position);
        GoalManager.Instance.CompleteGoal(goal);
    }

    private void RefreshScoreboard(int distance)
    {
        scoreboard.SetDistanceScore(distance);
        // Second line of the board: trick points in a race, otherwise the first goal still open,
        // and the player's best once both are done.
        if (!endless) scoreboard.SetHighScore(tricksScore, trickLabel);
        else if (!GoalManager.Instance.IsGoalCompleted(completeSkiingGoal1)) scoreboard.SetHighScore(Memory1Score, memory1Label);
        else if (!GoalManager.Instance.IsGoalCompleted(completeSkiingGoal2)) scoreboard.SetHighScore(Memory2Score, memory2Label);
        else scoreboard.SetHighScore(highScore, postMemoryLabel);
    }

    // ---- what comes ----

    /// <summary>One lane is blocked, or all but one; never the same way twice in a row.</summary>
    private void MakeRow()
    {
        bool isDouble = SharedRandom.Value < DoubleRowChance;
        int key = SharedRandom.Range(0, treadmills.Length);
        // The step is at least 1 and less than the number of lanes, so the key always changes: of
        // three lanes, 1 becomes 2 or 0. The same key is fine when the other kind of row follows.
        if (key == lastKeyLane && isDouble == wasLastRowDouble) key = (key + SharedRandom.Range(1, treadmills.Length)) % treadmills.Length;
        for (int i = 0; i < treadmills.Length; i++)
            if (i == key != isDouble) treadmills[i].QueuePayload(MakePayload());
        (lastKeyLane, wasLastRowDouble) = (key, isDouble);
        toNextRow = MetresToNextRow;
    }

    private SkeeTreadmillPayloadController MakePayload()
    {
        // A due ramp takes the first blocked lane of the row. Any ramp made here, due or by
        // chance, starts the count anew.
        if (toNextRamp == 0f || SharedRandom.Value < Maths.Lerp(rampChance, rampChance_Hard, Difficulty))
        {
            toNextRamp = rampSpacing;
            return MakeRamp();
        }
        int kind = SharedRandom.Range(0, obstaclePools.Length);
        var obstacle = obstaclePools[kind].Fetch();
        obstacle.Index = kind;
        obstacle.OnEnteredTrigger += Obstacle_OnEnteredTrigger;
        obstacle.SetArtRotation(nextObstacleAngle);
        nextObstacleAngle += TurnPerObstacle;
        return obstacle;
    }

    private SkeeRampController MakeRamp()
    {
        var ramp = rampPool.Fetch();
        // A pooled ramp may still know the row it last stood in, and FlattenGroup would reach for
        // those; MakeRampRow sets the new row afterwards.
        ramp.SetNeighbours([]);
        ramp.OnEnteredTrigger += Ramp_OnEnteredTrigger;
        return ramp;
    }

    private void Obstacle_OnEnteredTrigger(SkeeTreadmillPayloadController payload, Collider other)
    {
        if (other != payloadTrigger || !IsRideInProgress || altitude > 0f) return; // who flies, flies over it

        // One obstacle counts once, however often it touches the trigger.
        payload.OnEnteredTrigger -= Obstacle_OnEnteredTrigger;
        ((SkeeObstacleController)payload).Explode();
        ShakePoles(obstacleHitHapticRate, obstacleHitHapticLength);
        playerSpeed = MinSpeed;
        // With a limit of 3, hits one and two return here and the third ends the ride.
        if (++numberOfHits < numberOfHitsBeforeGameEnds) return;

        WorldItem.Report(WorldEvents.CLOSED);
        StopRide();
        // At once, while after a finished race the lanes are centred only when SlowDown is
        // through.
        RecenterTreadmills();
    }

    private void Ramp_OnEnteredTrigger(SkeeTreadmillPayloadController payload, Collider other)
    {
        if (other != payloadTrigger || !IsRideInProgress) return;

        payload.OnEnteredTrigger -= Ramp_OnEnteredTrigger;
        ((SkeeRampController)payload).FlattenGroup();
        StartJump();
        WorldItem.Report(WorldEvents.USED);
    }

    private void Treadmill_OnPayloadReleased(SkeeTreadmillController treadmill, SkeeTreadmillPayloadController payload)
    {
        if (payload is SkeeObstacleController { Exploded: false }) WorldItem.Report(WorldEvents.RELEASED);
        PutAway(payload);
    }

    private void PutAway(SkeeTreadmillPayloadController payload)
    {
        // Both go, whichever kind it is; removing a handler that isn't there does nothing. One
        // left on would be doubled at the next Fetch, and a single hit would count twice.
        payload.OnEnteredTrigger -= Obstacle_OnEnteredTrigger;
        payload.OnEnteredTrigger -= Ramp_OnEnteredTrigger;
        payload.Transform.SetParent(payloadPoolParent);
        if (payload is SkeeRampController ramp) rampPool.Release(ramp);
        else if (payload is SkeeFinishLineController line) finishLinePool.Release(line);
        else if (payload is SkeeObstacleController obstacle) obstaclePools[obstacle.Index].Release(obstacle);
    }

    // ---- the end ----

    public void StopRide()
    {
        if (!IsRideInProgress) return;

        AnalyticsManager.CustomEvent("Ski", "Score", distanceTravelled);
        // Kept for the outro, since ForgetRide sets playerSpeed to 0.
        float speed = playerSpeed;
        ForgetRide();
        snowPfx.Stop();
        // Before the poles are sent off, or ComeBack would hang them up right away. Setting it
        // also refreshes the hint, which can now tell of a crash or a finish.
        CanRespawnPoles = false;
        RespawnPole(leftPole);
        RespawnPole(rightPole);
        outroCoroutine = Start(SlowDown(speed));
    }

    /// <summary>Nothing is left on the way.</summary>
    private void ForgetRide()
    {
        // First, so that the hint below no longer sees a ride. distanceTravelled and numberOfHits
        // stay, because hint and board still need them.
        Stop(rideCoroutine);
        ShowHint();
        Stop(jumpCoroutine);
        altitude = playerLean = playerSpeed = 0f;
        ReflectJumpAltitude();
        EndMusic();
        foreach (var treadmill in treadmills)
        {
            foreach (var payload in treadmill.Clear()) PutAway(payload);
            treadmill.SetTargetSpeed(0f);
        }
    }

    private IEnumerator SlowDown(float speed)
    {
        FadeMotors();
        yield return Wait.Over(outroDuration, way =>
        {
            // Falls evenly: from 4 m/s, a quarter of the way through, 3 are left.
            playerSpeed = speed * (1f - way);
            ReflectPlayerSpeed();
            ReflectPlayerLean();
        });
        playerSpeed = 0f;
        ReflectPlayerSpeed();
        EndFeedback();
        RecenterTreadmills();
    }

    private void Instance_OnTeleport(TeleportZone to, TeleportZone from)
    {
        // A teleport to no zone counts as leaving.
        if (to != null && to.TeleportZoneData == rideZoneData)
        {
            RefreshScoreboard(0);
            if (!IsRideInProgress) BringPolesHome(); // wherever they were left
        }
        else if (IsRideInProgress)
        {
            WorldItem.Report(WorldEvents.INTERRUPTED);
            StopRide();
            RecenterTreadmills();
        }
    }
}
