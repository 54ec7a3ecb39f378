/*
 * Tosses balls to the guest's side in an endless routine, which Begin starts and CleanUp stops;
 * the base class decides when both run. Zone events do the rest: a ball that enters the valid area
 * is listed and can't be grabbed until it leaves, and the scoring area counts only listed balls.
 * ballList is separate from the base's own list, which holds the balls made here until they are
 * removed.
 */
using System.Collections;
using QuillfenVR;

/// <summary>The host keeps tossing balls. Who hits one over the net, without holding it, scores.</summary>
public class VolleyballSport : SportController
{
    private static readonly Vector3 BeforeMiddle = new(0f, 0f, 0.1f);

    [Authored] private ScoringArea overTheNetArea;

    /// <summary>The guest's side. Balls there are for hitting.</summary>
    [Authored] private BaseCollectionZone validBallArea;
    [Authored] private BaseCollectionZone destructionZone;
    [Authored] private WorldItemData volleyballData;
    [Authored] private SceneObjectTemplateSpawner ballTossSpawner;
    [Authored] private float tossForce = 3.5f; // m/s
    [Authored] private FloatRange timeBetweenSpawningBalls;

    /// <summary>Beyond the net: where a mouse hand sends them.</summary>
    [Authored] private Transform strokeTarget;

    /// <summary>Those that have been on the guest's side.</summary>
    private readonly List<PhysicsItem> ballList = [];
    private Routine ballSpawningRoutine;

    protected override void OnEnabled()
    {
        overTheNetArea.trigger.OnItemEnterTrigger += Scored;
        validBallArea.OnItemEnterTrigger += BallInZone;
        validBallArea.OnItemExitTrigger += BallOutZone;
        destructionZone.OnItemEnterTrigger += DestructionZone_OnItemEnterTrigger;
    }

    protected override void OnDisabled()
    {
        overTheNetArea.trigger.OnItemEnterTrigger -= Scored;
        validBallArea.OnItemEnterTrigger -= BallInZone;
        validBallArea.OnItemExitTrigger -= BallOutZone;
        destructionZone.OnItemEnterTrigger -= DestructionZone_OnItemEnterTrigger;
        // Runs a second time after a finished game, once DeactivateSelf switches the object off.
        // RemoveBalls then cancels a delayed removal that is still pending and clears what is
        // left.
        CleanUp(isCancelled: true);
    }

    protected override void Prepare()
    {
        base.Prepare();
        Opponent.LookAtPlayer(null);
    }

    protected override void Begin()
    {
        KeepInView();
        ballSpawningRoutine = Start(SpawnBalls()).WaitForGuest();
    }

    private IEnumerator SpawnBalls()
    {
        while (true)
        {
            SpawnBall();
            yield return Wait.Seconds(timeBetweenSpawningBalls.Random());
        }
    }

    private void SpawnBall()
    {
        var ball = MakeBall(ballTossSpawner);
        if (ball.TryGet(out BattedBall batted)) batted.target = strokeTarget;
        // Has to come before Throw, which works out the velocity from this body.
        ball.PrimaryRigidbody.SetPose(Opponent.InventoryController.HandOverLocation, ball.Transform.Rotation);
        // With both draws at 0.5 the scatter is zero and the target lies 0.1 m along z from the
        // area's position. A first draw of 0.7 moves it 0.5 m along x.
        Throw(ball, validBallArea.Transform.Position + BeforeMiddle + Scatter(), tossForce);
    }

    private void Scored(PhysicsItem item, BaseCollectionZone zone)
    {
        // Being listed proves that the ball has been on the guest's side: one tossed straight into
        // the scoring area gives nothing.
        if (GameRunning && item.WorldItem.Data == volleyballData && ballList.Contains(item)) SetScore(Score + 1);
    }

    private void BallInZone(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.Data != volleyballData) return;

        // A ball may come in several times. One entry each is enough, and lets a single Remove
        // take it off the list.
        if (!ballList.Contains(item)) ballList.Add(item);
        item.GrabbableItem.Enabled = false;
    }

    private void BallOutZone(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.Data == volleyballData && item.GrabbableItem) item.GrabbableItem.Enabled = true;
    }

    private void DestructionZone_OnItemEnterTrigger(PhysicsItem item, BaseCollectionZone zone)
    {
        // Balls that never reached the valid area are left alone here. The base's list still names
        // the destroyed one, and RemoveBalls skips it.
        if (ballList.Remove(item)) Remove(item);
    }

    // ---- the end ----

    protected override void CleanUp(bool isCancelled)
    {
        Stop(ballSpawningRoutine);
        // Has to happen before the list is cleared: once the handlers are off, no exit event would
        // make these balls grabbable again.
        foreach (var ball in ballList)
            if (ball && ball.GrabbableItem) ball.GrabbableItem.Enabled = true; // the guest's own stays
        ballList.Clear();
        if (isCancelled) RemoveBalls();
        else RemoveBallsLater();
    }
}
