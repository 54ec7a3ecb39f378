/*
 * Runs a rally between host and guest with a copy of the ball that the host was given. Prepare
 * makes the copy, holds it before his hands and sets up a trigger on him; Begin throws it. In
 * flight, one routine moves the host under the ball and another guides his eyes. A ball that
 * reaches the trigger scores and is thrown again; a lost one goes back to his hands and is thrown
 * after a pause. isReady tells a held ball from a flying one, and CleanupEvents undoes the setup
 * while the ball still exists.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>The host throws the ball, the guest bats it back: a point each time that it gets there.</summary>
public class BeachBallSport : SportController
{
    private const float SecondsAhead = 1f / 3f;
    private const float AsGoodAsThere = 0.75f, UntilNextThrow = 1.5f; // of the way from the eyes to the ball; seconds

    /// <summary>
    /// Added to the position of the guest's teleport zone in world axes; it doesn't turn with the
    /// zone.
    /// </summary>
    private static readonly Vector3 BeforeGuest = new(0f, 1f, 0.1f);

    // Set in the template. Where the host plays, and the box that he doesn't leave.
    [Authored] private UniqueObject startingPosition;
    [Authored] private BoxCollider botAllowedAreaCollider;
    [Authored] private float throwSpeed = 2f;

    /// <summary>The ball is lost in the one, and outside the other.</summary>
    [Authored] private BaseCollectionZone ballKillZone, ballPlayableArea;

    /// <summary>The way from the ball that is ready to be thrown to the host's hands.</summary>
    [Authored] private Vector3 ballSpawnOffset;
    [Authored] private float bounceRadius = 0.6f, botFloatHeight = 0.8f, trackBallSpeed = 5f;
    [Authored] private SoundClip grabBuzzerClip, slapClip;

    /// <summary>How fast a mouse hand sends it back.</summary>
    [Authored] private float strokeSpeed = 2.5f;

    [Authored] private SceneObject existingBeachballGO;

    private SportsStationController.SportableItem beachBallCopy;
    private SceneObject bounceTrigger;
    private Transform betweenPlayerAndBallPose;
    /// <summary>
    /// True while the ball is held before the host. Catches and losses are ignored then, and the
    /// physics step carries the ball along.
    /// </summary>
    private bool isReady;
    private Routine waitAndThrowBallRoutine, trackBeachBallRoutine;

    public Vector3 StartingPosition => startingPosition.Transform.Position + (Vector3.Up * botFloatHeight);

    protected override SceneObject BallToHold => existingBeachballGO;

    /// <summary>
    /// Null while there is no copy. Code that runs over time asks again at each step, as the ball
    /// can go in the middle of a game.
    /// </summary>
    private PhysicsItem Ball => beachBallCopy?.PhysicsItem.Alive;

    protected override void OnEnabled()
    {
        ballKillZone.OnItemEnterTrigger += FailZone_RespawnBall;
        ballPlayableArea.OnItemExitTrigger += FailZone_RespawnBall;
    }

    protected override void OnDisabled()
    {
        ballKillZone.OnItemEnterTrigger -= FailZone_RespawnBall;
        ballPlayableArea.OnItemExitTrigger -= FailZone_RespawnBall;
        // This has to come before RemoveBalls, which clears the copy: the handler and the physics
        // of the ball are reached through it.
        CleanupEvents();
        RemoveBalls();
    }

    // ---- a rally ----

    protected override void Prepare()
    {
        RemoveBalls(); // of a game that was cancelled a moment ago
        Opponent.MoveToPosition(null, startingPosition.UniqueObjectData);
        Opponent.LookAtPlayer(null);
        Opponent.FloatAtHeight(null, botFloatHeight);
        // Ball yields nothing before this, so the steps below depend on it.
        beachBallCopy = new SportsStationController.SportableItem(manager.ItemGivenToBot.WorldItem, spawnActive: true);
        Ball.Add<LaidOutAnew>(); // only the one that was given is saved
        HoldReady();
        SubcribeEvents();
    }

    protected override void Begin()
    {
        KeepInView();
        Start(OpponentLookRoutine());
        ThrowBall(Ball, isFirstThrow: true);
    }

    private void SubcribeEvents()
    {
        // As a child of the host the trigger goes where he goes. CleanupEvents destroys it, and
        // the subscription to its event goes with it.
        bounceTrigger = new SceneObject("BounceZone", Opponent.Transform);
        bounceTrigger.Transform.MatchPositionAndRotation(Opponent.VoiceController.VoiceAudioSourcHelper.Transform);
        var sphere = bounceTrigger.Add<SphereCollider>();
        (sphere.Radius, sphere.IsTrigger) = (bounceRadius, true);
        bounceTrigger.Add<BaseCollectionZone>().OnItemEnterTrigger += BounceZone_BotCaughtItem;
        var ball = beachBallCopy.WorldItem;
        ball.GrabbableItem.OnGrabbed += BallGrabbed;
        ball.GrabbableItem.Enabled = Rig.Hands.All(static h => !h.InteractionHandController.IsLedByPointer); // a click is a slap
        foreach (var own in Opponent.PhysicsItem.AllColliders)
            foreach (var collider in Ball.AllColliders) PhysicsSafe.IgnoreCollision(collider, own, true); // it leaves from his hands, and comes back into them
        // The stroke aims at the trigger that counts the catch. Half the height of the ball's
        // bounds serves as its radius: 0.4 m high gives 0.2 m.
        ball.Add<BattedBall>().Play(Ball.PrimaryRigidbody, Ball.LocalBounds.Size.y * 0.5f, bounceTrigger.Transform, strokeSpeed, slapClip);
    }

    /// <summary>It is no part of the host: it only goes along with him.</summary>
    private void HoldReady()
    {
        isReady = true;
        // Kinematic, so that gravity doesn't pull it down while TakeAlong sets its pose.
        Ball.PrimaryRigidbody.IsKinematic = true;
        TakeAlong(Ball);
    }

    protected override void OnPhysicsStep()
    {
        if (isReady && Ball is { } ball) TakeAlong(ball);
    }

    /// <summary>
    /// The offset leads from ball to hands, so it is taken off: with (0, 0.1, 0) the ball is held
    /// 0.1 m below them.
    /// </summary>
    private void TakeAlong(PhysicsItem ball) =>
        ball.PrimaryRigidbody.SetPose(Opponent.InventoryController.HandOverLocation - ballSpawnOffset, ball.Transform.Rotation);

    private void ThrowBall(PhysicsItem item, bool isFirstThrow)
    {
        // Without this, two tracking routines would move the host at once after a catch.
        Stop(trackBeachBallRoutine);
        // With no ball left to throw, the game ends as completed.
        if (item == null || item.PrimaryRigidbody == null)
        {
            GameComplete();
            return;
        }
        isReady = false;
        item.PrimaryRigidbody.IsKinematic = false;
        // The first throw goes straight to the spot before the guest; later ones are scattered
        // around it.
        Throw(item, TeleportManager.Instance.CurrentZone.Position + BeforeGuest + (isFirstThrow ? Vector3.Zero : Scatter()), throwSpeed);
        trackBeachBallRoutine = Start(TrackBeachBall_Async());
    }

    private IEnumerator TrackBeachBall_Async()
    {
        var area = botAllowedAreaCollider;
        while (Opponent && Ball is { } ball)
        {
            // A straight-line guess without gravity: a ball that flies at 3 m/s is sought 1 m
            // further on. The point is taken into the area's own axes, so that the clamp also
            // holds for a turned box.
            var there = area.Transform.ToLocalPoint(ball.Position + (ball.Velocity * SecondsAhead));
            var half = area.Size * 0.5f;
            // A box 4 m wide lets him go 2 m to either side: 2.7 becomes 2. The height set here
            // doesn't matter, as his own is put in below.
            there = area.Transform.ToWorldPoint(new Vector3(Math.Clamp(there.x, -half.x, half.x), 0f, Math.Clamp(there.z, -half.z, half.z)));
            var standing = Opponent.StandingPosition;
            Opponent.SetStandingPosition(Vector3.MoveTowards(standing, MathUtils.SetY(there, standing.y), trackBallSpeed * Time.StepLength));
            yield return Wait.PhysicsStep;
        }
        // Reached when the host or the ball is gone. Stopping the routine ends it before this
        // line, so a normal end of the game doesn't cancel it.
        CancelGame();
    }

    /// <summary>The host watches the ball, and whoever plays it.</summary>
    private IEnumerator OpponentLookRoutine()
    {
        betweenPlayerAndBallPose = new SceneObject("BetweenPlayerAndBallPose", Transform).Transform;
        Opponent.LookAtTransform(betweenPlayerAndBallPose);
        while (betweenPlayerAndBallPose != null && Ball is { } ball)
        {
            // With the ball 4 m from the guest's eyes, the host looks at a point 3 m along that
            // line.
            betweenPlayerAndBallPose.Position = Vector3.Lerp(Rig.Head.Transform.Position, ball.Transform.Position, AsGoodAsThere);
            yield return null;
        }
        StopWatching();
    }

    private void StopWatching()
    {
        // Both the end of the look routine and CleanupEvents come here; whichever is second finds
        // nothing to do.
        if (betweenPlayerAndBallPose == null) return;

        Destroy(betweenPlayerAndBallPose.SceneObject);
        betweenPlayerAndBallPose = null;
        if (Opponent) Opponent.LookAtPlayer(null);
    }

    // ---- what becomes of the ball ----

    private void BounceZone_BotCaughtItem(PhysicsItem item, BaseCollectionZone zone)
    {
        if (manager.ItemGivenToBot is { } given && item.WorldItem.Data != given.WorldItem.Data)
        {
            Log.Warning("Bot should not have been able to catch that item!", this);
            return;
        }
        // The dot product is positive for a ball that comes nearer to the middle of the zone. One
        // that has just been thrown moves away from it and must not score.
        if (!GameRunning || item != Ball || isReady || Vector3.Dot(item.Velocity, zone.Transform.Position - item.Position) <= 0f) return; // it only leaves his hands

        SetScore(Score + 1);
        ThrowBall(item, isFirstThrow: false);
    }

    private void BallGrabbed(GrabbableItem ball, InteractionHandController hand)
    {
        if (grabBuzzerClip != null) AudioManager.Instance.Play(grabBuzzerClip, ball.Transform.Position);
        // Holding the ball instead of batting it ends the game, except with hand tracking.
        if (GameRunning && !Rig.IsUsingHandTracking) GameComplete();
    }

    private void FailZone_RespawnBall(PhysicsItem item, BaseCollectionZone zone)
    {
        // One loss can raise both events, out of the play area and into the kill zone. HoldReady
        // sets isReady, so the second doesn't start the wait anew.
        if (!GameRunning || item != Ball || isReady) return;

        Puff(item);
        item.PrimaryRigidbody.Halt();
        HoldReady();
        // The held ball follows the host; if he still tracked it, each would chase the other.
        Stop(trackBeachBallRoutine);
        Stop(waitAndThrowBallRoutine);
        waitAndThrowBallRoutine = Start(WaitAndThrowBall()).WaitForGuest();
    }

    private IEnumerator WaitAndThrowBall()
    {
        yield return Wait.Seconds(UntilNextThrow);

        // The ball is looked up after the wait: if it has gone meanwhile, ThrowBall ends the game.
        ThrowBall(Ball, isFirstThrow: false);
    }

    // ---- the end ----

    protected override void CleanUp(bool isCancelled)
    {
        CleanupEvents();
        RemoveBallsLater();
    }

    private void CleanupEvents()
    {
        isReady = false;
        Stop(trackBeachBallRoutine);
        Stop(waitAndThrowBallRoutine);
        StopWatching();
        Destroy(bounceTrigger);
        // With the ball gone there is nothing left on it to undo; what belongs to the host has
        // been dealt with above.
        if (Ball is not { HasRigidbody: true } ball) return;

        ball.PrimaryRigidbody.IsKinematic = false;
        ball.WorldItem.GrabbableItem.OnGrabbed -= BallGrabbed;
        ball.WorldItem.GrabbableItem.Enabled = true;
        Destroy(ball.Get<BattedBall>());
    }

    public override void RemoveBalls()
    {
        base.RemoveBalls();
        if (Ball is { } ball) Remove(ball);
        // From here on Ball is null, which also ends a loop that still waits on it.
        beachBallCopy = null;
    }
}
