/*
 * Lets the guest throw balls into a goal that the host guards from a moving carrier. Prepare
 * starts the host's hopping and listens for his catches; Begin sends in two balls and makes him
 * reach for them. A ball earns the right to score on the guest's side and uses it up in the goal,
 * while a caught one is pushed back after a delay. CleanUpGame takes back what Prepare and Begin
 * set up, whether the game ends or the component is disabled.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Balls go over the net into the host's goal. He catches what he can, and pushes it back.</summary>
public class NetBallSport : SportController
{
    private const float NestSeconds = 0.3f, HopSeconds = 0.4f, LeastWait = 0.5f, LongestWait = 1f;
    private const float NimbleHands = 0.25f; // of how far he reaches
    private const float BetweenBalls = 0.5f, UntilPushedBack = 1f; // seconds

    // Set in the template. The host sits on a carrier that hops from spot to spot.
    [Authored] private UniqueObject opponentPosition;
    [Authored] private float opponentFloatHeight = 1f;
    [Authored] private Transform[] opponentPositions = [];

    /// <summary>The guest's side. A ball has to come from there to count.</summary>
    [Authored] private BaseCollectionZone playerAreaTrackingZone;
    [Authored] private BaseCollectionZone opponentGoal;
    [Authored] private WorldItemData ballData;
    [Authored] private SceneObjectTemplateSpawner spawner;
    [Authored] private float spawnForce = 3f; // m/s

    [Authored] private SceneObject existingHandballGO;

    /// <summary>
    /// The first list holds the balls on the guest's side now; the second, those that have been
    /// there since they last scored, even if they are in the air.
    /// </summary>
    private readonly List<PhysicsItem> ballsInPlayerZone = [], ballsThatCanScore = [];
    private Routine opponentMovementRoutine, tossBallRoutine;
    private bool isSetUp;

    protected override SceneObject BallToHold => existingHandballGO;

    protected override void OnEnabled()
    {
        ballsInPlayerZone.Clear();
        ballsThatCanScore.Clear();
        playerAreaTrackingZone.OnItemEnterTrigger += ItemEnteredPlayerZone;
        playerAreaTrackingZone.OnItemExitTrigger += ItemExitedPlayerZone;
        opponentGoal.OnItemEnterTrigger += PlayerScored;
    }

    protected override void OnDisabled()
    {
        playerAreaTrackingZone.OnItemEnterTrigger -= ItemEnteredPlayerZone;
        playerAreaTrackingZone.OnItemExitTrigger -= ItemExitedPlayerZone;
        opponentGoal.OnItemEnterTrigger -= PlayerScored;
        CleanUpGame();
        RemoveBalls();
    }

    protected override void Prepare()
    {
        isSetUp = true;
        Stop(opponentMovementRoutine);
        opponentMovementRoutine = Start(OpponentRandomMovement());
        Opponent.InventoryController.OnItemAdded += BotCaughtBall;
    }

    private IEnumerator OpponentRandomMovement()
    {
        var carrier = opponentPosition.Transform;
        Opponent.FloatAtHeight(null, opponentFloatHeight);
        manager.MoveBotOutOfWay(opponentPosition.UniqueObjectData);
        while (Opponent.LocomotionController.IsLocomoting) yield return null;

        Opponent.NestWithinObject(carrier, NestSeconds, Bot.NestTypes.LockPositionAndRotation);
        while (true)
        {
            carrier.MoveTo(MathUtils.Random(opponentPositions).Position, HopSeconds).Ease(Easing.QuadInOut);
            // The wait of 0.5 to 1 s is longer than the 0.4 s hop, so he rests for 0.1 to 0.6 s
            // before the next one.
            yield return Wait.Seconds(SharedRandom.Range(LeastWait, LongestWait));
        }
    }

    protected override void Begin()
    {
        SpawnBall();
        TimeManager.Invoke(SpawnBall, BetweenBalls);
        Opponent.InventoryController.SetRadiusMultiplier(NimbleHands);
        Opponent.ManuallyRegisterItemOfInterest(null, ballData);
    }

    private void SpawnBall() => MakeBall(spawner).PrimaryRigidbody.Velocity = spawner.Transform.Forward * spawnForce;

    private void ItemEnteredPlayerZone(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.Data != ballData) return;

        // A ball that goes in and out has one right to score, however often it comes back.
        if (!ballsThatCanScore.Contains(item)) ballsThatCanScore.Add(item);
        ballsInPlayerZone.Add(item);
    }

    private void ItemExitedPlayerZone(PhysicsItem item, BaseCollectionZone zone)
    {
        // The removal is tested first, so that the list stays right even when no game runs. When
        // one of two balls leaves, one is left and another is sent.
        if (ballsInPlayerZone.Remove(item) && ballsInPlayerZone.Count <= 1 && GameRunning) SpawnBall();
    }

    private void PlayerScored(PhysicsItem item, BaseCollectionZone zone)
    {
        // Remove stands last, so a ball loses its right only when it scores. It has to return to
        // the guest's side to count again.
        if (GameRunning && item.WorldItem.Data == ballData && ballsThatCanScore.Remove(item)) SetScore(Score + 1);
    }

    private void BotCaughtBall(WorldItem item)
    {
        // A new catch restarts the delay: after catches at 0 s and 0.6 s there is one push, at 1.6
        // s.
        Stop(tossBallRoutine);
        tossBallRoutine = Start(TossBallAfterDelay()).WaitForGuest();
    }

    private IEnumerator TossBallAfterDelay()
    {
        yield return Wait.Seconds(UntilPushedBack);

        Opponent.EjectInventory(null, new EjectionMethodInfo(EjectionMethodInfo.EjectTypes.PhysicsPush, 1f));
    }

    // ---- the end ----

    protected override void CleanUp(bool isCancelled)
    {
        CleanUpGame();
        RemoveBallsLater();
    }

    private void CleanUpGame()
    {
        // CleanUp and OnDisabled both lead here; the second call, or one without a Prepare, does
        // nothing.
        if (!isSetUp) return;

        isSetUp = false;
        TimeManager.CancelInvoke(SpawnBall);
        Stop(opponentMovementRoutine);
        Stop(tossBallRoutine);
        // The host may be gone already; the game's own routines are stopped by now in either case.
        if (!Opponent) return;

        Opponent.UnNest(null);
        Opponent.InventoryController.OnItemAdded -= BotCaughtBall;
        Opponent.ClearManuallyAddedItemsOfInterestFiltered(null, ballData);
    }

    /// <summary>
    /// A loose ball stays in the game. An attached one stays only if the host has it in his
    /// inventory, so one attached elsewhere drops out.
    /// </summary>
    protected override bool StaysInSport(PhysicsItem ball) =>
        ball.WorldItem.GetPropertyItem<AttachItem>() is not { IsAttached: true }
        || (Opponent && Opponent.InventoryController.GetCurrentContentsItems().Contains(ball.WorldItem));
}
