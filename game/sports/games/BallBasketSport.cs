/*
 * Tosses basketballs to the guest and gives a point when one enters the hoop's trigger from above
 * and leaves it below. Begin tosses two balls, and the exit event of validBallArea tosses another
 * when too few are left. The enter handler notes a ball that comes from above, the exit handler
 * turns that note into a point, and CheckBalls later lets the same ball count again.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Balls count that drop down through the hoop.</summary>
public class BallBasketSport : SportController
{
    private const float BetweenBalls = 0.5f; // seconds
    private const int FewestBalls = 2;

    [Authored] private BaseCollectionZone scoringArea, validBallArea;
    [Authored] private WorldItemData basketballData;
    [Authored] private SceneObjectTemplateSpawner ballTossSpawner;
    [Authored] private float tossForce = 3.5f; // m/s

    /// <summary>Seconds in which a ball that bounces on the rim doesn't count again.</summary>
    [Authored] private float timeBeforeRemovingBallsFromScoredList = 0.5f;

    private readonly List<PhysicsItem> ballList = new(20), ballsPassingThroughScoringTriggerCorrectly = new(20);
    private readonly List<BallThatScored> scoredBalls = new(20);
    private Routine ballCheckingRoutine;

    public readonly record struct BallThatScored(PhysicsItem Ball, float TimeScored);

    protected override void OnEnabled()
    {
        ballList.Clear();
        scoringArea.OnItemEnterTrigger += ScoreArea_OnItemEntered;
        scoringArea.OnItemExitTrigger += ScoreArea_OnItemExited;
        validBallArea.OnItemEnterTrigger += BallArea_OnItemEntered;
        validBallArea.OnItemExitTrigger += BallArea_OnItemExited;
    }

    protected override void OnDisabled()
    {
        scoringArea.OnItemEnterTrigger -= ScoreArea_OnItemEntered;
        scoringArea.OnItemExitTrigger -= ScoreArea_OnItemExited;
        validBallArea.OnItemEnterTrigger -= BallArea_OnItemEntered;
        validBallArea.OnItemExitTrigger -= BallArea_OnItemExited;
        TimeManager.CancelInvoke(SpawnBall);
        RemoveBalls();
    }

    protected override void Begin()
    {
        // A ball that was halfway through the hoop when the last game ended must not score in this
        // one.
        scoredBalls.Clear();
        ballsPassingThroughScoringTriggerCorrectly.Clear();
        SpawnBall();
        TimeManager.Invoke(SpawnBall, BetweenBalls);
        ballCheckingRoutine = Start(CheckBalls());
    }

    private void SpawnBall() => MakeBall(ballTossSpawner).PrimaryRigidbody.Velocity = ballTossSpawner.Transform.Forward * tossForce;

    // ---- the hoop ----

    private void ScoreArea_OnItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        // The centre of mass is held against the height of the zone's origin: with the zone at 3
        // m, a ball at 3.1 m is noted. One that comes up from 2.9 m is not, so its exit can't
        // score.
        if (Counts(item) && !ballsPassingThroughScoringTriggerCorrectly.Contains(item) && item.PrimaryRigidbody.WorldCenterOfMass.y > zone.Transform.Position.y)
            ballsPassingThroughScoringTriggerCorrectly.Add(item);
    }

    private void ScoreArea_OnItemExited(PhysicsItem item, BaseCollectionZone zone)
    {
        // Remove does its work inside the condition: a ball that leaves upwards loses its note
        // without scoring, and has to come in from above again.
        if (!Counts(item)
            || !ballsPassingThroughScoringTriggerCorrectly.Remove(item)
            || item.PrimaryRigidbody.WorldCenterOfMass.y >= zone.Transform.Position.y)
        {
            return;
        }

        scoredBalls.Add(new(item, Time.Now));
        AddScore(1);
    }

    private bool Counts(PhysicsItem item) => item.HasRigidbody && item.WorldItem.Data == basketballData && !scoredBalls.Exists(s => s.Ball == item);

    private IEnumerator CheckBalls()
    {
        while (true)
        {
            yield return Wait.Seconds(timeBeforeRemovingBallsFromScoredList * 0.5f);

            // With 0.5 s the list is checked every 0.25 s, so a ball can count again some 0.5 to
            // 0.75 s after its point.
            scoredBalls.RemoveAll(s => Time.Now > s.TimeScored + timeBeforeRemovingBallsFromScoredList);
        }
    }

    // ---- the guest's side ----

    private void BallArea_OnItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        if (GameRunning && item.WorldItem.Data == basketballData) ballList.Add(item);
    }

    private void BallArea_OnItemExited(PhysicsItem item, BaseCollectionZone zone)
    {
        if (!GameRunning || item.WorldItem.Data != basketballData) return;

        // The ball is taken off before the count: of two, one is left and a new one is tossed; of
        // three, two are left and none is.
        if (!ballList.Remove(item)) Log.Error("Tried to remove a ball that was never added! Something went terribly wrong.", this);
        else if (ballList.Count < FewestBalls) SpawnBall();
    }

    // ---- the end ----

    protected override void CleanUp(bool isCancelled)
    {
        // The second ball may still be due if the game ends within its first half second.
        TimeManager.CancelInvoke(SpawnBall);
        Stop(ballCheckingRoutine);
        RemoveBallsLater();
    }
}
