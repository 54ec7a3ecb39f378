/*
 * Runs a match from the push of the button to the victory. The button leads, after a short wait,
 * to StartMatch, which clears the table, sets the scores to zero, puts out the mallets, orders a
 * puck and starts PlayMatch. The goal zones raise the scores and order the next puck, while
 * PlayMatch merely watches the scores and calls EndGame at the threshold. Each way out of a match
 * goes through CleanUp, which also comes before each new one. Goals and zones count for nothing
 * unless the item is currentPuck, which a puck sets by calling SetCurrentPuck itself.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Ice hockey on a table, against a host.</summary>
/// <remarks>Here: the match. Beside it: how the host plays.</remarks>
public partial class IceHockeyTableController : MountainGameController, ILedFromAfar
{
    /// <summary>
    /// The wait between button and match, before each puck that is ordered, and between the last
    /// goal and the victory.
    /// </summary>
    private const float ShortWhile = 0.5f; // seconds

    // Set in the template.
    [Authored] private Collider iceCollider;
    [Authored] private int scoreThreshold = 3;

    /// <summary>Where mallets and pucks appear.</summary>
    [Authored] private SceneObjectTemplateSpawner playerHandleSpawner, botHandleSpawner, playerPuckSpawner;
    [Authored] private WorldItemData puckWID;

    /// <summary>In the first a puck counts for the player, in the second for the host.</summary>
    [Authored] private BaseCollectionZone playersGoal, botsGoal;

    /// <summary>The player's half, and all of the table.</summary>
    [Authored] private BaseCollectionZone playerPuckZone, tablePuckZone;
    [Authored] private SceneObject selfDestroyingPoofParticlePrefab;
    [Authored] private ParticleSystem scoringParticleEffect, victoryPFX;
    [Authored] private PushableButton startGameButton;
    [Authored] private SceneObject startGameButtonToggleObject;
    [Authored] private AudioSourceHelper victoryAudio;
    [Authored] private SoundClip humanVictoryAudio, botVictoryAudio;
    [Authored] private WorldItem myWorldItem;

    /// <summary>
    /// Null from a goal until the next puck has reported itself. In that time no zone event counts.
    /// </summary>
    private PuckController currentPuck;
    private int playerScore, botScore;
    private Routine gameRoutineHandle;

    public Collider IceCollider => iceCollider;
    public IceHockeyHandleController PlayerHandle { get; private set; }
    public IceHockeyHandleController BotHandle { get; private set; }

    /// <summary>Whoever points at the ice during a match wants their mallet there.</summary>
    public GrabbableItem Leader => PlayerHandle && PlayerHandle.IsActive ? PlayerHandle.Pickupable : null;

    protected override void OnCreated() => opponentBot = new(botUniqueData);

    protected override void OnEnabled()
    {
        playersGoal.OnItemEnterTrigger += PlayerScored;
        botsGoal.OnItemEnterTrigger += BotScored;
        startGameButton.OnButtonPushed += ButtonPushed;
        tablePuckZone.OnItemExitTrigger += PuckLeftTable;
        playerPuckZone.OnItemExitTrigger += ItemLeftPlayersHalf;
        playerPuckZone.OnItemEnterTrigger += ItemEnteredPlayersHalf;
    }

    protected override void OnDisabled()
    {
        playersGoal.OnItemEnterTrigger -= PlayerScored;
        botsGoal.OnItemEnterTrigger -= BotScored;
        startGameButton.OnButtonPushed -= ButtonPushed;
        tablePuckZone.OnItemExitTrigger -= PuckLeftTable;
        playerPuckZone.OnItemExitTrigger -= ItemLeftPlayersHalf;
        playerPuckZone.OnItemEnterTrigger -= ItemEnteredPlayersHalf;
        // Comes after the handlers are off, so that what the zones may report while the puck is
        // removed starts nothing new.
        GiveUp();
    }

    // ---- the selector ----
    public override void GameActivated()
    {
        ShowAim();
        opponentBot.Object.MoveToPosition(null, botIceHockeyPosition);
        opponentBot.Object.LookAtPlayer(null);
        ShowButton(true);
    }

    public override void GameDeactivated()
    {
        // The puck has to be gone before the table is cleared, or it would be among the things
        // looked at.
        GiveUp();
        ShowButton(false);
        ClearSides();
    }

    /// <summary>What guests have laid down there would fall to the floor, and be below the table when that comes up again.</summary>
    private void ClearSides()
    {
        var retrieval = ItemRetrievalManager.Instance;
        // Without a playspace for the guest's zone there is nowhere to bring things, and they
        // stay.
        if (retrieval.GetPlayspaceByTeleportZone(TeleportManager.Instance.CurrentZone) is not { } playspace) return;

        // Works on a copy, since bringing an item away can change the zone's own collection during
        // the loop. What is in a hand, inactive, doomed or kinematic is left alone.
        foreach (var entry in tablePuckZone.ActivePhysicsItemsTriggerInfo.ToArray())
            if (entry.PhysicsItem.Alive?.GrabbableItem is PickupableItem { IsActive: true, SceneObject.IsDoomed: false, IsCurrInHand: false, Rigidbody.IsKinematic: false } item)
                retrieval.BringTo(playspace, item);
    }

    public override void PlayerForfeit()
    {
        GiveUp();
        ShowButton(true);
        // These are the displays. The counts themselves go back to zero in StartMatch.
        sportsController.updatePlayerScore(0);
        sportsController.updateBotScore(0);
    }

    private void ShowAim() => sportsController.updateGameInfo("Ice Hockey", scoreThreshold);

    private void ShowButton(bool isShown)
    {
        // Poof does nothing at an inactive object, so the button has to be on before it, and gets
        // its final state after. One that is hidden already and is to stay so gives no puff.
        if (isShown) startGameButtonToggleObject.SetActive(true);
        Poof(startGameButtonToggleObject);
        startGameButtonToggleObject.SetActive(isShown);
    }

    private void Poof(SceneObject at)
    {
        // Reached from OnDisabled as well, through RemovePuck, and then an inactive table must
        // spawn nothing.
        if (IsActive && at.ActiveInHierarchy) SpawnUtils.SpawnFromTemplate(selfDestroyingPoofParticlePrefab, at.Transform.Position);
    }

    // ---- a match ----
    private void ButtonPushed(PushableButton button) => TimeManager.Invoke(StartMatch, ShortWhile);

    private void StartMatch()
    {
        // Ends a match that still runs, with its routines and pending calls, so that two of them
        // never count side by side.
        CleanUp();
        ShowAim(); // who won the last one was there till now
        // Has to happen before PlayMatch starts: with the last match's 3 still there, its loop
        // would end at once and declare a winner.
        botScore = playerScore = 0;
        sportsController.updateBotScore(botScore);
        sportsController.updatePlayerScore(playerScore);
        SpawnHandles();
        TimeManager.Invoke(SpawnNewPuck, ShortWhile);
        gameRoutineHandle = Start(PlayMatch());
        myWorldItem.Report(WorldEvents.OPENED);
    }

    /// <summary>
    /// Both mallets are made for the first match and used again in later ones, as CleanUp only
    /// hides them.
    /// </summary>
    public void SpawnHandles()
    {
        PlayerHandle = PutOut(PlayerHandle, playerHandleSpawner);
        BotHandle = PutOut(BotHandle, botHandleSpawner);
        // No hand grabs this one, so nothing else would set it at the start, and the sweeping
        // mallet would give way to the puck and not send it back.
        BotHandle.isHeld = true;
    }

    private static IceHockeyHandleController PutOut(IceHockeyHandleController handle, SceneObjectTemplateSpawner spawner)
    {
        if (!handle) handle = spawner.SpawnObject().Get<IceHockeyHandleController>();
        // Put in place while still hidden, with its speed set to zero, so that the jump from where
        // it was last doesn't count as a blow.
        handle.PutAt(spawner.Transform.Position);
        handle.SceneObject.SetActive(true);
        return handle;
    }

    /// <summary>
    /// Doesn't set currentPuck. The new puck does so when it starts, through SetCurrentPuck, and
    /// that removes the one before.
    /// </summary>
    public void SpawnNewPuck()
    {
        Poof(playerPuckSpawner.SceneObject);
        playerPuckSpawner.SpawnObject();
    }

    /// <summary>There is one puck on the table.</summary>
    public void SetCurrentPuck(PuckController newPuck)
    {
        // A puck reports itself again each time it lands flat on the ice. Without this test it
        // would destroy itself then.
        if (currentPuck != newPuck) RemovePuck();
        currentPuck = newPuck;
    }

    private void RemovePuck()
    {
        if (!currentPuck) return;

        Poof(currentPuck.SceneObject);
        Destroy(currentPuck.SceneObject);
        // Cleared at once, so that IsPuckInPlay turns down what the zones still report about the
        // removed puck.
        currentPuck = null;
    }

    /// <summary>
    /// Polls the scores, which the goal handlers change, once a frame.
    /// </summary>
    private IEnumerator PlayMatch()
    {
        ShowButton(false);
        StartSweep();
        while (playerScore < scoreThreshold && botScore < scoreThreshold) yield return null;

        // Lets the last goal be seen. The puck ordered by that goal falls into this time too, and
        // CleanUp cancels or removes it.
        yield return Wait.Seconds(ShortWhile);

        EndGame(playerScore >= scoreThreshold);
    }

    public void EndGame(bool playerVictory)
    {
        // Also stops the routine that calls this. The lines below still run, as they belong to the
        // same call.
        CleanUp();
        victoryPFX.Play();
        sportsController.updateVictoryAtLabel(playerVictory ? "Human\nWon!" : "GameBot\nWon!");
        victoryAudio.Play(playerVictory ? humanVictoryAudio : botVictoryAudio);
        myWorldItem.Report(playerVictory ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
        ShowButton(true);
    }

    private void GiveUp()
    {
        // Read before CleanUp, which stops the routine. A match that has ended by itself, or was
        // never begun, is not reported as interrupted.
        bool isOn = gameRoutineHandle is { IsRunning: true };
        CleanUp();
        if (isOn) myWorldItem.Report(WorldEvents.INTERRUPTED);
    }

    /// <summary>
    /// Can be called at any time, also before the first match, when there are neither mallets nor a
    /// puck.
    /// </summary>
    private void CleanUp()
    {
        // What was still to come belongs to the match that is over.
        TimeManager.CancelInvoke(StartMatch);
        // After a goal the next puck may be on its way, and would land on a table without a match.
        TimeManager.CancelInvoke(SpawnNewPuck);
        RemovePuck();
        if (PlayerHandle) PlayerHandle.SceneObject.SetActive(false);
        if (BotHandle) BotHandle.SceneObject.SetActive(false);
        StopPlaying();
        Stop(gameRoutineHandle);
    }

    // ---- goals ----
    private void PlayerScored(PhysicsItem item, BaseCollectionZone zone)
    {
        // Score clears currentPuck, so the same puck can't count twice, even if it touches the
        // zone again.
        if (!IsPuckInPlay(item)) return;

        sportsController.updatePlayerScore(++playerScore);
        Score(item, PlayerScoreClipDatas, chanceToCongratulate);
    }

    private void BotScored(PhysicsItem item, BaseCollectionZone zone)
    {
        if (!IsPuckInPlay(item)) return;

        sportsController.updateBotScore(++botScore);
        Score(item, BotScoreClipDatas, chanceToMock);
    }

    /// <summary>
    /// The kind alone isn't enough: a guest may have kept a puck from an earlier match and drop it
    /// into the goal.
    /// </summary>
    private bool IsPuckInPlay(PhysicsItem item) => item.WorldItem.Data == puckWID && currentPuck && item.SceneObject == currentPuck.SceneObject;

    private void Score(PhysicsItem puck, BotActionData[] lines, float chance)
    {
        scoringParticleEffect.Transform.Position = puck.Transform.Position;
        scoringParticleEffect.Play();
        // Must come before the puck is destroyed. If its going counted as leaving the table,
        // PuckLeftTable would spawn a second puck beside the one ordered below.
        currentPuck = null;
        Destroy(puck.SceneObject);
        TimeManager.Invoke(SpawnNewPuck, ShortWhile);
        // The host speaks only now and then, and with no lines set not at all, so no pick is made
        // from an empty array.
        if (lines.Length > 0 && SharedRandom.Value < chance) opponentBot.Object.PlayBotAction(null, MathUtils.Random(lines));
    }

    private void PuckLeftTable(PhysicsItem item, BaseCollectionZone zone)
    {
        // The lost puck stays the current one until the new one reports itself, and is then
        // destroyed by SetCurrentPuck.
        if (IsPuckInPlay(item)) SpawnNewPuck();
    }
}
