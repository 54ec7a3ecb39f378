/*
 * Keeps the court supplied with balls and lets the host comment on the game. A collection zone
 * reports balls that come and go; when the last one leaves during a game, a new one is tossed in,
 * and arriving on the court orders one if none is there. The host speaks after a long time without
 * a point and, by chance, after a score.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

// There is always a ball on the court, as long as the host hands them out. He has something to say to what becomes of it.
public partial class BasketballGameController
{
    private const float UntilNewBall = 0.5f; // seconds

    [Authored] private TeleportZoneData gameplayZoneData;
    [Authored] private WorldItemData basketballData;

    /// <summary>Its variable "HasBasketball" says whether there are balls at all.</summary>
    [Authored] private BrainData SportsBotBrainData;
    [Authored] private SceneObjectTemplateSpawner ballTossSpawner;
    [Authored] private float tossForce = 3.5f; // m/s

    /// <summary>The court.</summary>
    [Authored] private BaseCollectionZone validBallArea;
    [Authored] private UniqueObjectData basketBotData;
    [Authored] private List<BotActionData> missVODataLines = [], scoreVODataLines = [];
    [Authored] private float timeUntilMissVO = 10f; // seconds without a point
    [Authored] private float chanceToSayLineOnPointScored = 1f;

    /// <summary>
    /// The first holds the basketballs lying in the zone, whoever brought them; the second holds
    /// those tossed in here, so that RemoveBalls can destroy them wherever they are.
    /// </summary>
    private readonly List<PhysicsItem> ballsInArea = [], ballsCurrentlyInPlay = [];
    /// <summary>
    /// May be missing, in which case Say keeps silent.
    /// </summary>
    private Bot basketBot;
    private float timeSinceLastScored;

    /// <summary>
    /// If the brain has no status yet, the answer is false and no ball is ordered.
    /// </summary>
    private bool HasBasketball =>
        BrainManager.Instance.GetBrainStatusFromBrainData(SportsBotBrainData, warnAboutMultiple: false)?.LocalVariableListStatus.GetBoolVariable("HasBasketball") == true;

    private void BallInZone(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.Data == basketballData) ballsInArea.Add(item);
    }

    private void BallNotInArea(PhysicsItem item, BaseCollectionZone zone)
    {
        // Remove comes first, so the count stays right outside a game as well. It gives false for
        // things that were never counted, and they bring no new ball; of two balls, only the
        // second to leave does.
        if (ballsInArea.Remove(item) && gameRunning && ballsInArea.Count == 0) SpawnBall();
    }

    private void SpawnBall()
    {
        var ball = ballTossSpawner.SpawnObject().Get<PhysicsItem>();
        ball.PrimaryRigidbody.Velocity = ballTossSpawner.Transform.Forward * tossForce;
        ballsCurrentlyInPlay.Add(ball);
    }

    private void SpawnBallIfMissing()
    {
        if (!HasBasketball || ballsInArea.Count > 0 || IsBallInHand()) return;

        // An order still waiting is dropped first, so arriving twice within half a second brings
        // one ball, not two.
        TimeManager.CancelInvoke(SpawnBall);
        TimeManager.Invoke(SpawnBall, UntilNewBall);
    }

    /// <summary>
    /// A held ball may be outside the zone, so ballsInArea alone could miss it.
    /// </summary>
    private bool IsBallInHand()
    {
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held && held.WorldItem.Data == basketballData) return true;
        return false;
    }

    private void HasTeleported(TeleportZone to, TeleportZone from)
    {
        if (to.TeleportZoneData == gameplayZoneData) SpawnBallIfMissing();
    }

    private void RemoveBalls()
    {
        foreach (var ball in ballsCurrentlyInPlay)
            if (ball) Destroy(ball.SceneObject);
        ballsCurrentlyInPlay.Clear();
    }

    // ---- the host ----

    private void FindHost() => basketBot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(basketBotData);

    /// <summary>
    /// Counts the time of one frame per call. With the limit at 10, a step from 9.99 to 10.01 makes
    /// the host speak and starts the count again.
    /// </summary>
    private void WaitForScore()
    {
        timeSinceLastScored += Time.Delta;
        if (timeSinceLastScored <= timeUntilMissVO) return;

        timeSinceLastScored = 0f;
        Say(missVODataLines);
    }

    private void Praise()
    {
        if (SharedRandom.Value < chanceToSayLineOnPointScored) Say(scoreVODataLines);
    }

    private void Say(List<BotActionData> lines)
    {
        // Without a host, or with an empty list, nothing is said; the random pick needs at least
        // one line.
        if (basketBot && lines.Count > 0) basketBot.PlayBotAction(null, MathUtils.Random(lines));
    }
}
